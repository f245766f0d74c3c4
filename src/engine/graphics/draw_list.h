#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/math.h"
#include "engine/graphics/sprite.h"

namespace engine {

/// How a mesh is coloured: a name the renderer knows, and its numbers. Shared ones are never changed;
/// a widget that animates one makes a copy first.
/// Names: "default", "grey", "additive", "tint" (replaces the colour, keeps alpha), "gradient" (params[0]
/// top, params[1] bottom colour, multiplied into the own one), "shine" (params[0].x position 0..1 of the
/// gleam), "shade" and after it "darken" (a shadow, see `CastShadow`), "blur" (params[0].xy step from sample
/// to sample, in pixels of the picture).
struct Material {
  std::string name = "default";
  Vec4 params[4] = {};
  TexturePtr second;  // "_MainTex": drawn as a whole in place of the drawable's own picture
};
using MaterialPtr = std::shared_ptr<Material>;
MaterialPtr MakeMaterial(std::string name, Vec4 first = Vec4(0), Vec4 second = Vec4(0));
/// Template attribute: `material="grey"`, `material="gradient #ffe9a0 #c06020"`, `material="shine 0.5"`.
bool Parse(std::string_view text, MaterialPtr& out);

struct Vertex {
  Vec4 position;    // clip space
  Vec2 uv;          // pixels of the texture, from its upper left corner
  uint32_t color;   // premultiplied RGBA, red in the lowest byte
  uint32_t effect;  // bytes: grey, additive, tint, unused
};

uint32_t PackColor(Color color);  // straight in, premultiplied out

/// Where drawables put their triangles: one list for the whole frame, already in drawing order, so whoever is
/// asked later lies on top. Neighbours with the same texture and material become one draw call.
class DrawList {
 public:
  struct Batch {
    TexturePtr texture;             // none: plain colour
    MaterialPtr material;           // none: what the vertices' effects can express
    bool has_effects = false;       // some vertices have one
    Rect clip;                      // in screen pixels; size 0: none
    float shrink = 1;               // pixels of the texture's usual copy on one of the screen
    float area = 0;                 // screen pixels it covers, roughly; plain colours only
    uint32_t first = 0, count = 0;  // indices
    uint32_t first_vertex = 0;      // its vertices reach to those of the next batch
  };

  // --- state, set before each drawable is asked
  /// From here on things are seen through this camera, in this part of the window.
  void SetView(const Mat4& view_projection, Rect pixels);
  /// Local units of what is drawn next. World units: `Mat4(1)`.
  void SetPlace(const Mat4& to_world);
  Color tint;         // of the groups above; alpha times alpha
  Rect clip;          // of the masks above, in screen pixels; size 0: none
  bool snaps = true;  // upright pictures stand on whole pixels; off for what moves slowly in the world
  const Mat4& ToWorld() const { return to_world_; }
  /// Screen pixels on one local unit, at the origin.
  float PixelsPerUnit() const { return pixels_per_unit_; }
  /// Neither turned nor seen in perspective: whole pixels make sense.
  bool Upright() const { return upright_; }
  Vec2 ToScreen(Vec2 local) const;
  /// Where the camera looks, in the world.
  Vec3 Forward() const;

  // --- drawing, in local units, y up
  /// `uv` in pixels of the texture. Colours straight; `tint` is applied here.
  void Quad(Rect local, Rect uv, const TexturePtr& texture, Color color,
            const MaterialPtr& material = nullptr);
  /// `local` is where the visible shape goes; shadow and outline of the picture reach beyond it.
  void Sprite(Rect local, const struct Sprite& sprite, Color color, const MaterialPtr& material = nullptr,
              bool sliced = true);
  /// Free triangles; colours straight, one each vertex.
  struct Point {
    Vec2 position;
    Vec2 uv;  // in pixels of the texture
    Color color;
  };
  void Triangles(std::span<const Point> points, std::span<const uint32_t> indices, const TexturePtr& texture,
                 const MaterialPtr& material = nullptr);
  /// The same in space; colours straight.
  struct SpacePoint {
    Vec3 position;
    Vec2 uv;
    Color color;
  };
  void Triangles(std::span<const SpacePoint> points, std::span<const uint32_t> indices,
                 const TexturePtr& texture, const MaterialPtr& material = nullptr);

  /// A convex sheet of plain colour whose edges are soft at any angle, by its corners in order.
  void Sheet(std::span<const Vec3> corners, Color color, const MaterialPtr& material = nullptr);

  /// Small pictures made for one pixel size, such as letters: corners in screen pixels from `origin`, y up.
  struct Stamp {
    Vec2 min, max;
    Rect uv;
    uint32_t top, bottom;  // colours, premultiplied, tint included
  };
  /// Exact on whole pixels where `pixels_per_unit`, for which they were made, is that of the place; elsewhere
  /// they are stretched and turned with it.
  void Stamps(std::span<const Stamp> stamps, Vec2 origin, float pixels_per_unit, const TexturePtr& texture,
              const MaterialPtr& material = nullptr);

  void Clear();
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<Batch> batches;

 private:
  struct Cell;
  Batch& Open(const TexturePtr& texture, const MaterialPtr& material, uint32_t effect, bool clipped,
              float shrink);
  /// Room for four corners, counter-clockwise from the lower left.
  Vertex* AddCorners();
  void Add(const Cell& cell, const TexturePtr& texture, const MaterialPtr& material, bool whole);
  /// The same by corners in clip space, each with its packed colour.
  void SoftSheet(std::span<const Vec4> corners, std::span<const uint32_t> colors,
                 const MaterialPtr& material);
  void Tray(Rect local, const struct Sprite& sprite, Color color, const MaterialPtr& material);
  template <class P>
  void Mesh(std::span<const P> points, std::span<const uint32_t> indices, const TexturePtr& texture,
            const MaterialPtr& material);

  Mat4 view_projection_{1}, to_world_{1}, to_clip_{1};
  Rect pixels_{{0, 0}, {1, 1}};
  float pixels_per_unit_ = 1;
  bool upright_ = true;
  bool even_ = true;  // as wide as high: neither squeezed nor stretched
};

}  // namespace engine
