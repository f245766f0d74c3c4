/*
 * Turns shapes given in local units into clip-space vertices, indices and batches for a renderer.
 * SetView comes first and SetPlace then sets the local space; the drawing calls that follow read
 * the place, clip, tint and snaps as they stand at that moment. Each shape reaches Open, which
 * extends the last batch or begins another, so batches keep the order of drawing. Upright pictures
 * are cut to the clip here and can share batches across masks, while slanted shapes leave the clip
 * to their batch. Clear empties the output for another round.
 */
#include "engine/graphics/draw_list.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string_view>
#include <unordered_map>

#include "engine/assets/tray_shape.h"
#include "engine/core/describe.h"

namespace engine {
namespace {

// Each effect fills a byte of its own in a vertex's effect word, and 0 means none. Being per
// vertex, different effects can share one batch.
constexpr uint32_t kGrey = 0xff, kAdditive = 0xff00, kTint = 0xff0000;

/// What a material asks of the vertices; what they can't express is left to the renderer.
uint32_t EffectOf(const Material* material) {
  if (!material) return 0;
  if (material->name == "grey") return kGrey;
  if (material->name == "additive") return kAdditive;
  if (material->name == "tint") return kTint;
  return 0;
}

// Materials with these names are kept in the batch and split batches by pointer. Others, such as
// "gradient", are worked into the vertices and leave the batch's material null.
bool NeedsShader(const Material* material) {
  static constexpr std::string_view kNames[] = {"shine", "blur", "hsv", "shade", "darken"};
  return material && std::ranges::find(kNames, material->name) != std::end(kNames);
}

Color Times(Color a, Vec4 b) {
  return {a.r * b.x, a.g * b.y, a.b * b.z, a.a * b.w};
}

/// The triangles of trays, kept by style and size: the same panels are drawn in every frame.
class TrayMeshes {
 public:
  // The reference stays good until a later Get empties the map; growing an unordered_map doesn't
  // move its entries.
  const std::vector<ColouredVertex>& Get(const std::shared_ptr<const TrayStyle>& style, Vec2 size,
                                         float pixel) {
    // Sizes count in 64ths of a unit, so that rounding noise finds the same mesh: 10.003 and 10
    // both give 640. The mesh keeps the exact size of whoever asked first.
    const Key key{style.get(), std::round(size.x * 64), std::round(size.y * 64), pixel};
    // Emptied before the lookup, so the entry about to be returned is never among those dropped.
    if (meshes_.size() > kMost) meshes_.clear();
    Entry& entry = meshes_[key];
    // A null style marks a fresh entry. Holding the style also keeps its address from being reused
    // by another one, which would then find the wrong mesh under the same key.
    if (!entry.style) entry = {style, TrayShape(size, *style, pixel)};
    return entry.mesh;
  }

 private:
  static constexpr size_t kMost = 500;
  struct Key {
    const TrayStyle* style;
    float width, height, pixel;
    bool operator==(const Key&) const = default;
  };
  struct Hash {
    size_t operator()(const Key& key) const {
      size_t hash = std::hash<const void*>()(key.style);
      for (float number : {key.width, key.height, key.pixel})
        hash = hash * 1000003 ^ std::hash<float>()(number);
      return hash;
    }
  };
  struct Entry {
    std::shared_ptr<const TrayStyle> style;
    std::vector<ColouredVertex> mesh;
  };
  std::unordered_map<Key, Entry, Hash> meshes_;
};

}  // namespace

MaterialPtr MakeMaterial(std::string name, Vec4 first, Vec4 second) {
  auto material = std::make_shared<Material>();
  material->name = std::move(name);
  material->params[0] = first;
  material->params[1] = second;
  return material;
}

// The first word is the name and the later ones fill params in order: a colour takes all four
// parts, a number only x. Empty text gives a null material and succeeds. Words beyond the last
// param are ignored, and after a failure `out` already holds the partly filled material.
bool Parse(std::string_view text, MaterialPtr& out) {
  std::vector<std::string> words;
  for (size_t at = 0; at < text.size();) {
    const size_t end = std::min(text.find(' ', at), text.size());
    if (end > at) words.emplace_back(text.substr(at, end - at));
    // May step one past the end of the text, which ends the loop.
    at = end + 1;
  }
  if (words.empty()) {
    out = nullptr;
    return true;
  }
  out = MakeMaterial(words[0]);
  for (size_t i = 1; i < words.size() && i <= std::size(out->params); ++i) {
    Vec4& param = out->params[i - 1];
    if (Color color; Parse(words[i], color))
      param = {color.r, color.g, color.b, color.a};
    else if (double number = 0; ParseText(words[i], number))
      param.x = static_cast<float>(number);
    else
      return false;
  }
  return true;
}

// Multiplies the colour by its alpha and puts red into the lowest byte. (1, 0.5, 0, 0.5) gives the
// bytes 128, 64, 0, 128, which is 0x80004080.
uint32_t PackColor(Color color) {
  const auto byte = [](float part) {
    return static_cast<uint32_t>(std::clamp(part, 0.0f, 1.0f) * 255.0f + 0.5f);
  };
  const float a = std::clamp(color.a, 0.0f, 1.0f);
  return byte(color.r * a) | byte(color.g * a) << 8 | byte(color.b * a) << 16 | byte(a) << 24;
}

/// An upright piece of a picture, in local units.
struct DrawList::Cell {
  Vec2 min, max;
  Vec2 uv_min, uv_max;  // at `min` and at `max`: v runs the other way
  // Packed and premultiplied colours of the two lower and the two upper corners.
  uint32_t bottom, top;
  bool stretches = false;  // a part of a nine-slice, whose size tells nothing of the whole picture's
};

// Goes before SetPlace, whose matrices build on this view. It also resets the place, so until the
// next SetPlace local units are world units.
void DrawList::SetView(const Mat4& view_projection, Rect pixels) {
  view_projection_ = view_projection;
  pixels_ = pixels;
  SetPlace(Mat4(1));
}

// Besides the matrices this works out how large a unit appears and whether the local axes lie
// along the screen's, which decides the path that Add, Tray and Stamps take.
void DrawList::SetPlace(const Mat4& to_world) {
  to_world_ = to_world;
  to_clip_ = view_projection_ * to_world;
  const Mat4& m = to_clip_;
  const float w = m[3][3];
  const Vec2 half = pixels_.size * 0.5f;
  // The origin lies at or behind the eye, where a size in pixels has no meaning. The slanted path
  // still works, since it leaves the division by w for later.
  if (w <= 0) {
    upright_ = false;
    pixels_per_unit_ = 1;
    return;
  }
  // The quotient rule at the local origin: how far the projected point moves, in pixels, for one
  // unit along x. With w = 1 and m[0][0] = 2 / 1560 on a picture 1560 pixels wide this is 1.
  const Vec2 across = (Vec2(m[0]) * w - Vec2(m[3]) * m[0][3]) / (w * w) * half;
  const Vec2 up = (Vec2(m[1]) * w - Vec2(m[3]) * m[1][3]) / (w * w) * half;
  const float wide = glm::length(across), high = glm::length(up);
  // Kept above zero because others divide by it, even when an object is scaled to nothing.
  pixels_per_unit_ = std::max(std::max(wide, high), 1e-4f);
  constexpr float kLevel = 1e-4f;
  even_ = std::abs(wide - high) <= 1e-3f * high;
  // Both axes must keep to their own screen axis and w must not change across the plane. A
  // mirrored or half-turned place passes too, a quarter turn doesn't.
  upright_ = std::abs(across.y) <= kLevel * wide && std::abs(up.x) <= kLevel * high &&
             std::abs(m[0][3]) <= 1e-6f * w && std::abs(m[1][3]) <= 1e-6f * w;
}

// Needs a w other than 0; the callers here ask only while `upright_` holds, which ensures it.
Vec2 DrawList::ToScreen(Vec2 local) const {
  const Vec4 clip_space = to_clip_ * Vec4(local, 0, 1);
  return pixels_.min + (Vec2(clip_space) / clip_space.w * 0.5f + 0.5f) * pixels_.size;
}

Vec3 DrawList::Forward() const {
  const Mat4& m = view_projection_;
  // The third row tells how clip depth grows along each world axis, so its direction is the one in
  // which depth grows fastest.
  return glm::normalize(Vec3(m[0][2], m[1][2], m[2][2]));
}

// Call it before adding vertices or indices, since a new batch begins at their present ends. Only
// the last batch is tried: joining an earlier one would change what covers what. The reference
// lasts until the next call.
DrawList::Batch& DrawList::Open(const TexturePtr& texture, const MaterialPtr& material, uint32_t effect,
                                bool clipped, float shrink) {
  const bool own_shader = NeedsShader(material.get());
  // Shapes that were already cut to the clip pass false, so they don't split batches when the mask
  // changes.
  const Rect wanted = clipped ? clip : Rect{};
  if (!batches.empty()) {
    Batch& last = batches.back();
    // Pictures shown at their size or smaller may share a copy, and the least shrunk decides: 3
    // joined to 1.5 leaves 1.5. Enlarged ones, below 1, join only at the same value.
    const bool same_copy = last.shrink == shrink || std::min(last.shrink, shrink) >= 1;
    if (last.texture == texture && last.has_effects == (effect != 0) && last.clip.min == wanted.min &&
        last.clip.size == wanted.size && (own_shader ? last.material == material : !last.material) &&
        same_copy) {
      last.shrink = std::min(last.shrink, shrink);
      return last;
    }
  }
  batches.push_back({texture, own_shader ? material : nullptr, effect != 0, wanted, shrink, 0,
                     static_cast<uint32_t>(indices.size()), 0, static_cast<uint32_t>(vertices.size())});
  return batches.back();
}

// Makes room for four corners, counter-clockwise from the lower left, as the triangles 0 1 2 and 0
// 2 3. The pointer lasts until `vertices` grows again, and counting the indices in the batch is
// left to the caller.
Vertex* DrawList::AddCorners() {
  const size_t first = vertices.size(), index = indices.size();
  vertices.resize(first + 4);
  indices.resize(index + 6);
  const auto corner = static_cast<uint32_t>(first);
  uint32_t* triangles = indices.data() + index;
  triangles[0] = triangles[3] = corner;
  triangles[1] = corner + 1;
  triangles[2] = triangles[4] = corner + 2;
  triangles[5] = corner + 3;
  return vertices.data() + first;
}

void DrawList::Add(const Cell& cell, const TexturePtr& texture, const MaterialPtr& material, bool whole) {
  const uint32_t effect = EffectOf(material.get());
  std::array<Vec4, 4> corners;  // counter-clockwise from the lower left
  Vec2 uv_min = cell.uv_min, uv_max = cell.uv_max;
  bool clipped = false;
  const float seen_height = std::max(std::abs(cell.max.y - cell.min.y) * pixels_per_unit_, 1e-3f);
  // Picture rows for each screen pixel, judged by height alone: 200 rows of detail 1 on 100 pixels
  // give 2.
  float shrink = texture ? std::abs(uv_max.y - uv_min.y) / texture->detail / seen_height : 1;
  // A stretched middle would pass for a greatly enlarged picture and ask for a larger copy, so
  // slices count as no less than 1.
  if (cell.stretches) shrink = std::max(shrink, 1.0f);
  if (upright_) {
    Vec2 from = ToScreen(cell.min), to = ToScreen(cell.max);
    // Edges are rounded rather than sizes, so neighbours that share an edge still meet. A piece
    // from 10.6 to 11.4 becomes 11 to 11 and is left out below.
    if (snaps) {
      from = glm::round(from);
      to = glm::round(to);
    }
    for (int axis = 0; axis < 2; ++axis) {
      // In a mirrored place the edges arrive swapped. Swapping the picture's coordinates along
      // with them keeps the picture mirrored, while the cuts below can rely on from < to.
      if (from[axis] > to[axis]) {
        std::swap(from[axis], to[axis]);
        std::swap(uv_min[axis], uv_max[axis]);
      }
    }
    const Vec2 seen = pixels_.Max();
    if (from.x >= to.x || from.y >= to.y || to.x <= pixels_.min.x || to.y <= pixels_.min.y ||
        from.x >= seen.x || from.y >= seen.y)
      return;
    // A clip without width means that there is none. It counts in the same screen pixels as `from`
    // and `to`.
    if (clip.size.x > 0) {
      const Vec2 cut_from = glm::max(from, clip.min), cut_to = glm::min(to, clip.Max());
      if (cut_from.x >= cut_to.x || cut_from.y >= cut_to.y) return;
      const Vec2 slope = (uv_max - uv_min) / (to - from);
      // uv_max goes first because both lines start from the old uv_min. An edge from 0 to 100 with
      // uv 0 to 50, cut to 20 and 60, has slope 0.5 and keeps uv 10 to 30.
      uv_max = uv_min + slope * (cut_to - from);
      uv_min = uv_min + slope * (cut_from - from);
      from = cut_from;
      to = cut_to;
    }
    const Vec2 a = (from - pixels_.min) / pixels_.size * 2.0f - 1.0f;
    const Vec2 b = (to - pixels_.min) / pixels_.size * 2.0f - 1.0f;
    corners = {Vec4(a, 0, 1), Vec4(b.x, a.y, 0, 1), Vec4(b, 0, 1), Vec4(a.x, b.y, 0, 1)};
  } else {
    Vec2 min = cell.min, max = cell.max;
    // Only for whole pictures: beyond the edge of a slice or a region lie other parts of the same
    // texture, which would show. The size tests keep the slope from dividing by zero.
    if (whole && texture && max.x != min.x && max.y != min.y) {
      // Pictures end in transparent lines outside their edge: showing one smooths slanted edges.
      const Vec2 beyond = Vec2(1.25f / pixels_per_unit_) * glm::sign(max - min);
      const Vec2 slope = (uv_max - uv_min) / (max - min);
      uv_min -= slope * beyond;
      uv_max += slope * beyond;
      min -= beyond;
      max += beyond;
    }
    corners = {to_clip_ * Vec4(min, 0, 1), to_clip_ * Vec4(max.x, min.y, 0, 1), to_clip_ * Vec4(max, 0, 1),
               to_clip_ * Vec4(min.x, max.y, 0, 1)};
    // Without a picture there are no transparent lines to smooth the edge, so SoftSheet builds the
    // soft edge from triangles and opens the batch itself.
    if (!texture) {
      const uint32_t colors[] = {cell.bottom, cell.bottom, cell.top, cell.top};
      return SoftSheet(corners, colors, material);
    }
    // A slanted rectangle cut by an upright one is no longer four corners, so the clip goes with
    // the batch.
    clipped = clip.size.x > 0;
  }

  Batch& batch = Open(texture, material, effect, clipped, shrink);
  // Counts the cell at its full size, including what the clip has cut away.
  const Vec2 seen_size = glm::abs(cell.max - cell.min) * pixels_per_unit_;
  batch.area += seen_size.x * seen_size.y;
  Vertex* vertex = AddCorners();
  vertex[0] = {corners[0], uv_min, cell.bottom, effect};
  vertex[1] = {corners[1], {uv_max.x, uv_min.y}, cell.bottom, effect};
  vertex[2] = {corners[2], uv_max, cell.top, effect};
  vertex[3] = {corners[3], {uv_min.x, uv_max.y}, cell.top, effect};
  batch.count += 6;
}

void DrawList::Quad(Rect local, Rect uv, const TexturePtr& own_texture, Color color,
                    const MaterialPtr& material) {
  // A material with a picture of its own replaces both the texture and the region asked for, and
  // is shown in full.
  const bool brings_picture = material && material->second;
  const TexturePtr& texture = brings_picture ? material->second : own_texture;
  if (brings_picture) uv = {Vec2(0), Vec2(texture->width, texture->height)};
  color.a *= tint.a;
  if (color.a <= 0) return;
  Color top = color, bottom = color;
  if (material && material->name == "gradient") {
    top = Times(color, material->params[0]);
    bottom = Times(color, material->params[1]);
  }
  // Tells Add whether it may reach beyond the edge. Rows of a picture count from its top, so the
  // lower corners below get the larger v.
  const bool whole = texture && uv.min == Vec2(0) && uv.size == Vec2(texture->width, texture->height);
  Add({local.min,
       local.Max(),
       {uv.min.x, uv.Max().y},
       {uv.Max().x, uv.min.y},
       PackColor(bottom),
       PackColor(top)},
      texture, material, whole);
}

void DrawList::Sprite(Rect local, const struct Sprite& sprite, Color color, const MaterialPtr& material,
                      bool sliced) {
  // Only tests the product and leaves the colour alone, because Quad and Tray apply the tint
  // themselves; applying it here as well would fade twice.
  if (color.a * tint.a <= 0) return;
  // Comes before the checks of the sprite, so a material's own picture is drawn even for a sprite
  // without a texture.
  if (material && material->second) return Quad(local, {}, nullptr, color, material);
  if (sprite.tray) return Tray(local, sprite, color, material);
  if (!sprite.texture || sprite.size.x <= 0 || sprite.size.y <= 0) return;

  Vec4 border = sliced ? sprite.border : Vec4(0);
  const bool slices = border != Vec4(0);
  // Insets and borders count from left, top, right, bottom.
  const Vec2 stretch = slices ? Vec2(1) : local.size / glm::max(sprite.VisibleSize(), Vec2(1));
  // Insets push the rectangle outwards. They grow with a plain picture, where twice the visible
  // size makes an inset of 5 count 10, but keep their size on a sliced one, as its borders do.
  local.min -= Vec2(sprite.inset.x, sprite.inset.w) * stretch;
  local.size += Vec2(sprite.inset.x + sprite.inset.z, sprite.inset.y + sprite.inset.w) * stretch;
  if (!slices) return Quad(local, sprite.region, sprite.texture, color, material);

  // Slices go straight to Add, which knows no tint, so it is applied here.
  color.a *= tint.a;
  Color top = color, bottom = color;
  const bool fades = material && material->name == "gradient";
  if (fades) {
    top = Times(color, material->params[0]);
    bottom = Times(color, material->params[1]);
  }
  // Texture pixels for one unit of the sprite: a region 200 wide for a size of 100 gives 2, and a
  // border of 10 then covers 20 of them.
  const Vec2 density = sprite.region.size / sprite.size;
  // A rectangle smaller than its borders shrinks them.
  const float fit = std::min({1.0f, local.size.x / std::max(border.x + border.z, 1e-3f),
                              local.size.y / std::max(border.y + border.w, 1e-3f)});
  const Vec2 from = local.min, to = local.Max();
  // Borders of 30 and 30 in a width of 40 have a fit of 2/3 and take 20 each, which leaves the
  // middle column no width. The texture coordinates below don't use the fit, so a shrunken border
  // still shows all of its picture.
  const float xs[4] = {from.x, from.x + border.x * fit, to.x - border.z * fit, to.x};
  const float ys[4] = {from.y, from.y + border.w * fit, to.y - border.y * fit, to.y};
  const Vec2 uv_from = sprite.region.min, uv_to = sprite.region.Max();
  const float us[4] = {uv_from.x, uv_from.x + border.x * density.x, uv_to.x - border.z * density.x, uv_to.x};
  // Runs from the region's last row to its first, since `ys` climbs from the bottom.
  const float vs[4] = {uv_to.y, uv_to.y - border.w * density.y, uv_from.y + border.y * density.y, uv_from.y};
  // The gradient spans the whole rectangle. Given the two end colours alone, each of the three
  // rows would start it anew.
  const auto color_at = [&](float y) {
    if (!fades) return PackColor(color);
    const float part = (y - from.y) / std::max(local.size.y, 1e-3f);
    return PackColor({bottom.r + (top.r - bottom.r) * part, bottom.g + (top.g - bottom.g) * part,
                      bottom.b + (top.b - bottom.b) * part, bottom.a + (top.a - bottom.a) * part});
  };
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      if (xs[column] >= xs[column + 1] || ys[row] >= ys[row + 1]) continue;
      Add({{xs[column], ys[row]},
           {xs[column + 1], ys[row + 1]},
           {us[column], vs[row]},
           {us[column + 1], vs[row + 1]},
           color_at(ys[row]),
           color_at(ys[row + 1]),
           true},
          sprite.texture, material, false);
    }
  }
}

void DrawList::Tray(Rect local, const struct Sprite& sprite, Color color, const MaterialPtr& material) {
  // Shared by all draw lists, and kept until the program ends.
  static TrayMeshes meshes;
  const float pixel = 1 / pixels_per_unit_;
  Vec2 size = local.size, upper_left = {local.min.x, local.Max().y};
  // Rounds the corner and the size to whole pixels, one at least: 50.3 units at 2 pixels each are
  // 100.6 pixels, drawn as 101, or 50.5 units. Rounded sizes also find their mesh again more
  // often.
  if (upright_ && snaps) {
    const Vec2 corner = ToScreen(upper_left);
    upper_left += (glm::round(corner) - corner) * pixel;
    size = glm::max(glm::round(size / pixel), Vec2(1)) * pixel;
  }
  const std::vector<ColouredVertex>& mesh = meshes.Get(sprite.tray, size, pixel);
  color.a *= tint.a;
  // Premultiplied, so the product with a mesh colour is premultiplied only if that colour is.
  const Vec4 wash(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
  const uint32_t effect = EffectOf(material.get());
  Batch& batch = Open(nullptr, material, effect, clip.size.x > 0, 1);
  batch.area += size.x * size.y / (pixel * pixel);
  // Affine: one corner and two steps give every point.
  const Vec4 corner = to_clip_ * Vec4(upper_left, 0, 1), right = to_clip_[0], down = -to_clip_[1];
  const auto first = static_cast<uint32_t>(vertices.size());
  vertices.resize(first + mesh.size());
  indices.resize(indices.size() + mesh.size());
  uint32_t* index = indices.data() + indices.size() - mesh.size();
  for (size_t i = 0; i < mesh.size(); ++i) {
    const Vec4 bytes = mesh[i].colour * wash * 255.0f + 0.5f;
    vertices[first + i] = {corner + right * mesh[i].position.x + down * mesh[i].position.y, Vec2(0),
                           static_cast<uint32_t>(bytes.r) | static_cast<uint32_t>(bytes.g) << 8 |
                               static_cast<uint32_t>(bytes.b) << 16 | static_cast<uint32_t>(bytes.a) << 24,
                           effect};
    // The mesh lists three vertices for each triangle without sharing them, so the indices just
    // count up.
    index[i] = first + static_cast<uint32_t>(i);
  }
  batch.count += static_cast<uint32_t>(mesh.size());
}

// Draws a convex polygon with a smoothed edge: an inner outline in full colour and an outer one
// that is fully transparent, joined by a ring about a pixel wide. Corners are in clip space, in
// either winding, and those after the eighth are ignored.
void DrawList::SoftSheet(std::span<const Vec4> corners, std::span<const uint32_t> colors,
                         const MaterialPtr& material) {
  constexpr size_t kMost = 8;
  const size_t count = std::min(corners.size(), kMost);
  Vec2 places[kMost];  // in pixels of the screen, from its middle
  const Vec2 half = pixels_.size * 0.5f;
  for (size_t i = 0; i < count; ++i) {
    // One corner behind the eye drops the whole sheet, as its projected place would be
    // meaningless.
    if (corners[i].w <= 0) return;  // behind the camera
    places[i] = Vec2(corners[i]) / corners[i].w * half;
  }
  float area = 0, around = 0;
  Vec2 outward[kMost];  // of the edge that begins at each corner
  for (size_t i = 0; i < count; ++i) {
    const Vec2 &a = places[i], &b = places[(i + 1) % count], way = b - a;
    const float length = glm::length(way);
    // The signed area is positive for counter-clockwise corners. `turned` uses the sign to make
    // the edge normals point outwards in both windings.
    area += (a.x * b.y - b.x * a.y) * 0.5f;
    around += length;
    outward[i] = length > 1e-4f ? Vec2(way.y, -way.x) / length : Vec2(0);
  }
  if (around < 1e-3f) return;
  const float turned = area < 0 ? -1.0f : 1.0f;
  // A strip of 100 by 0.4 pixels has area 40 and a perimeter of 200.8, so its inset is about 0.2,
  // half its thickness, and the inner edges don't cross.
  const float inset = std::min(0.5f, std::abs(area) / around);  // no more than what a thin one has

  const uint32_t effect = EffectOf(material.get());
  Batch& batch = Open(nullptr, material, effect, clip.size.x > 0, 1);
  batch.area += std::abs(area);
  const auto first = static_cast<uint32_t>(vertices.size());
  for (size_t i = 0; i < count; ++i) {
    const Vec2 &before = outward[(i + count - 1) % count], &after = outward[i];
    // Moving a corner by this moves both of its edges by one pixel: at a right angle the normals
    // (0, -1) and (1, 0) give (1, -1). The lower bound of 0.3 keeps sharp corners from shooting
    // far out.
    const Vec2 beyond = (before + after) * turned / std::max(1 + glm::dot(before, after), 0.3f);
    const auto moved = [&](float by) {
      // Back from pixels to clip space. Multiplying by the corner's own w keeps depth and
      // perspective as they were.
      const Vec2 place = (places[i] + beyond * by) / half * corners[i].w;
      return Vec4(place, corners[i].z, corners[i].w);
    };
    // Inner corners get even numbers and outer ones odd, on which the triangles below rely.
    vertices.push_back({moved(-inset), Vec2(0), colors[i], effect});
    vertices.push_back({moved(0.5f), Vec2(0), 0, effect});
  }
  const auto number = static_cast<uint32_t>(count);
  const auto triangle = [&](uint32_t a, uint32_t b, uint32_t c) {
    for (const uint32_t corner : {a, b, c}) indices.push_back(first + corner);
  };
  // A fan over the inner corners; for four of them 0 2 4 and 0 4 6. This is why the polygon has to
  // be convex.
  for (uint32_t i = 1; i + 1 < number; ++i) triangle(0, i * 2, i * 2 + 2);
  for (uint32_t i = 0; i < number; ++i) {
    const uint32_t here = i * 2, next = (i + 1) % number * 2;
    triangle(here, here + 1, next);
    triangle(next, here + 1, next + 1);
  }
  // The open batch always reaches to the end of `indices`, so this is right for a new batch and
  // for an extended one.
  batch.count = static_cast<uint32_t>(indices.size()) - batch.first;
}

void DrawList::Sheet(std::span<const Vec3> corners, Color color, const MaterialPtr& material) {
  std::array<Vec4, 8> places;
  std::array<uint32_t, 8> colors;
  const size_t count = std::min(corners.size(), places.size());
  color.a *= tint.a;
  // Corners have a depth of their own here, unlike the other flat shapes, and are placed by the
  // current SetPlace.
  for (size_t i = 0; i < count; ++i) places[i] = to_clip_ * Vec4(corners[i], 1);
  colors.fill(PackColor(color));
  SoftSheet({places.data(), count}, {colors.data(), count}, material);
}

template <class P>
void DrawList::Mesh(std::span<const P> points, std::span<const uint32_t> triangles, const TexturePtr& texture,
                    const MaterialPtr& material) {
  // Leaves before Open, so an empty mesh makes no batch.
  if (points.empty() || triangles.empty()) return;
  const uint32_t effect = EffectOf(material.get());
  Batch& batch = Open(texture, material, effect, clip.size.x > 0, 1);
  const auto first = static_cast<uint32_t>(vertices.size());
  for (const P& point : points) {
    Color color = point.color;
    color.a *= tint.a;
    Vec4 place;
    // Chosen at compile time, because a flat point lacks the third coordinate that the other
    // branch needs.
    if constexpr (std::is_same_v<P, Point>)
      place = to_clip_ * Vec4(point.position, 0, 1);
    else
      place = to_clip_ * Vec4(point.position, 1);
    vertices.push_back({place, point.uv, PackColor(color), effect});
  }
  for (uint32_t index : triangles)
    if (index < points.size()) indices.push_back(first + index);
  batch.count = static_cast<uint32_t>(indices.size()) - batch.first;
}

void DrawList::Triangles(std::span<const Point> points, std::span<const uint32_t> triangles,
                         const TexturePtr& texture, const MaterialPtr& material) {
  Mesh(points, triangles, texture, material);
}

void DrawList::Triangles(std::span<const SpacePoint> points, std::span<const uint32_t> triangles,
                         const TexturePtr& texture, const MaterialPtr& material) {
  Mesh(points, triangles, texture, material);
}

// Stamps are measured in pixels from `origin`, made for the scale `pixels_per_unit`. When the
// place shows just that scale, upright and unmirrored, they are laid out in screen pixels;
// otherwise they are scaled and turned like any other shape. Their packed colours go in as they
// come, without the tint.
void DrawList::Stamps(std::span<const Stamp> stamps, Vec2 origin, float pixels_per_unit,
                      const TexturePtr& texture, const MaterialPtr& material) {
  if (stamps.empty()) return;
  const uint32_t effect = EffectOf(material.get());
  const bool exact = upright_ && even_ &&
                     std::abs(pixels_per_unit_ - pixels_per_unit) < 1e-4f * pixels_per_unit &&
                     to_clip_[0][0] > 0 && to_clip_[1][1] > 0;
  const bool masked = clip.size.x > 0;
  // The exact path cuts each stamp itself, so only the other one needs the clip in its batch.
  Batch& batch = Open(texture, material, effect, masked && !exact, 1);
  const auto add = [&](const Vec4& a, const Vec4& b, const Vec4& c, const Vec4& d, Vec2 uv_min, Vec2 uv_max,
                       const Stamp& stamp) {
    Vertex* vertex = AddCorners();
    vertex[0] = {a, {uv_min.x, uv_max.y}, stamp.bottom, effect};
    vertex[1] = {b, uv_max, stamp.bottom, effect};
    vertex[2] = {c, {uv_max.x, uv_min.y}, stamp.top, effect};
    vertex[3] = {d, uv_min, stamp.top, effect};
  };
  if (exact) {
    // Only the origin is rounded, once for all stamps, so the distances between them stay as they
    // were laid out.
    const Vec2 start = snaps ? glm::round(ToScreen(origin)) : ToScreen(origin);
    // Folds the step from pixels to clip space into one product and one sum: for a picture 200
    // wide from 0, pixel 150 becomes 150 * 0.01 - 1 = 0.5.
    const Vec2 scale = 2.0f / pixels_.size, offset = -pixels_.min * scale - 1.0f;
    for (const Stamp& stamp : stamps) {
      Vec2 from = start + stamp.min, to = start + stamp.max;
      Vec2 uv_min = stamp.uv.min, uv_max = stamp.uv.Max();
      if (masked) {
        const Vec2 cut_from = glm::max(from, clip.min), cut_to = glm::min(to, clip.Max());
        if (cut_from.x >= cut_to.x || cut_from.y >= cut_to.y) continue;
        const Vec2 slope = stamp.uv.size / (to - from);
        // v runs downwards, so what is cut off at the top moves uv_min.y and what is cut off at
        // the bottom moves uv_max.y. With 20 rows on 20 pixels, losing the top 5 skips the first 5
        // rows.
        uv_min += Vec2(cut_from.x - from.x, to.y - cut_to.y) * slope;
        uv_max -= Vec2(to.x - cut_to.x, cut_from.y - from.y) * slope;
        from = cut_from;
        to = cut_to;
      }
      const Vec2 a = from * scale + offset, b = to * scale + offset;
      add(Vec4(a, 0, 1), Vec4(b.x, a.y, 0, 1), Vec4(b, 0, 1), Vec4(a.x, b.y, 0, 1), uv_min, uv_max, stamp);
    }
  } else {
    const Vec4 start = to_clip_ * Vec4(origin, 0, 1);
    // Clip-space steps for one stamp pixel: at 40 pixels per unit a stamp that begins at 20 starts
    // half a unit from the origin.
    const Vec4 right = to_clip_[0] / pixels_per_unit, up = to_clip_[1] / pixels_per_unit;
    for (const Stamp& stamp : stamps) {
      const Vec4 left_end = start + right * stamp.min.x, right_end = start + right * stamp.max.x;
      const Vec4 low = up * stamp.min.y, high = up * stamp.max.y;
      add(left_end + low, right_end + low, right_end + high, left_end + high, stamp.uv.min, stamp.uv.Max(),
          stamp);
    }
  }
  batch.count = static_cast<uint32_t>(indices.size()) - batch.first;
}

// The vectors keep their memory for the next filling. View, place, clip and tint stay as they are.
void DrawList::Clear() {
  vertices.clear();
  indices.clear();
  batches.clear();
}

}  // namespace engine
