#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/graphics/atlas.h"
#include "engine/graphics/sprite.h"

namespace engine {

struct PackedCopy;

/// Where the device keeps the pixels of a texture: place = pixel * scale + offset, from 0 to 1.
struct DevicePlace {
  uint32_t id = 0;  // 0: it has none
  Vec2 scale{0}, offset{0};
  float presence = 1;  // below: it fades in, since it had been missed
};

/// The pixels of a picture as its bundle has them, a tenth of their size; the usual copy first. With these
/// its texture gives up the unpacked ones as soon as the device has them; they are unpacked again when the
/// atlas asks for them, and larger ones when the picture is shown that large.
void KeepPacked(Texture& texture, std::vector<PackedCopy> packed);
/// The same for one that nobody has drawn so far.
void GiveUpPixels(Texture& texture);
/// Of any texture but a render target.
std::vector<uint8_t> PixelsOf(const Texture& texture);

/// The renderer's side of all textures. Small pictures go into the atlas, in a copy of about the size at
/// which they are shown; large ones and render targets get a texture of their own.
class DeviceTextures {
 public:
  DeviceTextures();
  ~DeviceTextures();  // the context is still current

  /// For what the atlas will want later. Takes longer than a frame may while something moves.
  void MakeSparePages();
  /// `shrink`: pixels of its usual copy on one of the screen.
  DevicePlace Find(const Texture& texture, float shrink);
  DevicePlace White();
  /// The frame buffer that draws into a render target; 0 when the texture is none.
  uint32_t FrameBuffer(const Texture& texture);
  /// Brings what `Find` and the texts have added to the atlas onto the device.
  void CopyUploads();

 private:
  Atlas::SpotPtr white_;
  uint32_t white_resets_ = 0;
};

}  // namespace engine
