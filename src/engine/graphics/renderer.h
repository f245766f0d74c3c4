#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/draw_list.h"
#include "engine/graphics/scene_painter.h"

namespace engine {

/// Draws with OpenGL ES 3. The window that made the context owns it; there is none in logic tests.
class Renderer {
 public:
  /// The context must be current. Null when it lacks what we need (logged).
  static std::unique_ptr<Renderer> Create();
  ~Renderer();
  /// The living one; none without graphics.
  static Renderer* Get();

  /// Draws the scene into the picture of the screen, which has the size `ScreenSize()`.
  void Draw(const World& world);
  /// Copies the picture of the screen into this part of the window (pixels). The rest shows `surround`.
  void Present(Vec2 window, Rect part);
  /// What lies around the picture of the screen in windows whose shape no screen adapts to.
  struct Surround {
    SpritePtr curtain;  // left of it, and mirrored on its right; none: all is black
    Color above, below, hem;
  };
  Surround surround;

  /// Over the whole of a render target, stretched.
  void Copy(const TexturePtr& from, const TexturePtr& to, const MaterialPtr& material = nullptr);
  const TexturePtr& Screen() const;  // a render target
  /// The device's next copy reads from the picture of the screen.
  void BindScreenToRead() const;
  /// Premultiplied RGBA, first row on top.
  std::vector<uint8_t> Read(const Texture& texture);

  struct Figures {
    size_t draw_calls = 0, vertices = 0, indices = 0, batches = 0;
  };
  const Figures& LastFrame() const;

 private:
  Renderer();
  void DrawSurround(Vec2 window, Rect part);
  struct Device;
  std::unique_ptr<Device> device_;
};

}  // namespace engine
