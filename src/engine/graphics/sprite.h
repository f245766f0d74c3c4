#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

namespace engine {

/// Pixels that drawing can use: premultiplied RGBA, first row on top. The renderer uploads them when they are
/// first drawn and again when `version` has changed; without a screen they just stay here.
struct Texture {
  std::string name;
  int width = 0, height = 0;    // of its largest copy: places in it count in these pixels
  float detail = 1;             // how many times larger that is than the usual copy, which `pixels` hold
  std::vector<uint8_t> pixels;  // empty for render targets
  uint32_t version = 1;
  bool render_target = false;
  bool smooth = true;
  mutable std::shared_ptr<void> on_device;  // the renderer's own copy
};
using TexturePtr = std::shared_ptr<Texture>;

struct TrayStyle;
struct PictureData;

/// A picture, or a part of one, as widgets show it. Sizes in design pixels.
struct Sprite {
  std::string name;  // stem of its file
  TexturePtr texture;
  Rect region;  // in pixels of the texture, from its upper left corner
  Vec2 size{0};
  Vec4 border{0};  // left, top, right, bottom: what a nine-slice keeps
  Vec4 inset{0};   // how far the visible shape stands inside
  Vec2 pivot{0.5f};
  float pixels_per_unit = 100;
  /// Set for panels, buttons, rows and fields: drawn as a shape of any size instead of from pixels.
  std::shared_ptr<const TrayStyle> tray;

  /// The size at which a widget shows it unstretched: without what reaches beyond the visible shape.
  Vec2 VisibleSize() const { return size - Vec2(inset.x + inset.z, inset.y + inset.w); }
};
using SpritePtr = std::shared_ptr<const Sprite>;

/// Finds a sprite by resource key, name or asset path; none and one log line when it is missing.
void SetSpriteSource(std::function<SpritePtr(std::string_view name)> source);
SpritePtr FindSprite(std::string_view name);
/// A sprite that is a whole picture of its own, such as a downloaded one.
SpritePtr MakeSprite(std::string name, int width, int height, std::vector<uint8_t> premultiplied);
/// A sprite from a picture of a bundle.
SpritePtr MakeSprite(std::string name, PictureData picture);
/// A sprite that shows a texture: a camera's target, a grab of the screen.
SpritePtr MakeSprite(std::string name, TexturePtr texture);
/// How many pixels of the screen one design pixel takes: at which scale to load pictures.
float PictureScale();

}  // namespace engine

namespace std {
/// Template attribute `sprite="panel.paper"`.
inline bool Parse(std::string_view text, engine::SpritePtr& out) {
  out = text.empty() ? nullptr : engine::FindSprite(text);
  return true;
}
}  // namespace std
