#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/math.h"
#include "engine/graphics/sprite.h"

namespace engine {

/// How a mesh is coloured: a name the renderer knows, and its numbers. Shared ones are never changed;
/// a widget that animates one makes a copy first.
/// Names: "default", "grey", "additive", "gradient" (params[0] top, params[1] bottom colour),
/// "shine" (params[0].x position 0..1), "blur" (params[0].xy step), "tint" (replaces the colour, keeps
/// alpha).
struct Material {
  std::string name = "default";
  Vec4 params[4] = {};
  TexturePtr second;  // "_MainTex" where a material brings its own picture
};
using MaterialPtr = std::shared_ptr<Material>;

struct Vertex {
  Vec3 position;   // world space
  Vec2 uv;         // 0..1 in the texture
  uint32_t color;  // premultiplied RGBA, red in the lowest byte
};

uint32_t PackColor(Color color);  // straight in, premultiplied out

/// Where drawables put their triangles. One list a frame and camera, already in drawing order: whoever is
/// asked later lies on top. Neighbours with the same texture and material become one draw call.
class DrawList {
 public:
  struct Batch {
    TexturePtr texture;             // none: plain colour
    MaterialPtr material;           // none: default
    Rect clip;                      // in screen pixels; size 0: none
    uint32_t first = 0, count = 0;  // indices
  };

  /// State that the walk through the tree sets for each drawable.
  Mat4 to_world{1};
  Color tint;  // of the groups above; alpha times alpha
  Rect clip;   // of the masks above

  /// `uv` in pixels of the texture. Colours straight; `tint` is applied here.
  void Quad(Rect local, Rect uv, const TexturePtr& texture, Color color,
            const MaterialPtr& material = nullptr);
  void Sprite(Rect local, const struct Sprite& sprite, Color color, const MaterialPtr& material = nullptr,
              bool sliced = true);
  /// Free triangles in local space; colours straight, one each vertex.
  struct Point {
    Vec2 position;
    Vec2 uv;  // in pixels of the texture
    Color color;
  };
  void Triangles(std::span<const Point> points, std::span<const uint32_t> indices, const TexturePtr& texture,
                 const MaterialPtr& material = nullptr);

  void Clear();
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<Batch> batches;

 private:
  Batch& Open(const TexturePtr& texture, const MaterialPtr& material);
};

}  // namespace engine
