/*
 * Draws sprites and textures over an object's rectangle. Image::Draw first fits the picture's
 * place, then draws it whole, as a round fan by DrawRound, or cut along one axis. Places count
 * upward but texture regions downward, so vertical shares are turned over on the way.
 */
#include "engine/ui/image.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/core/object.h"
#include "engine/ui/names.h"

namespace engine {

DESCRIBED(Image)
DESCRIBED(RawImage)
namespace {

constexpr float kTurn = 6.2831853f;

/// The part of a rectangle that a hand sweeps from the top on, clockwise: a fan about the centre.
void DrawRound(DrawList& out, const Sprite& sprite, Rect place, float share, Color color,
               const MaterialPtr& material) {
  const Vec2 center = place.Center(), half = place.size * 0.5f;
  const auto at = [&](float angle) {  // where the hand leaves the rectangle
    const Vec2 way(std::sin(angle), std::cos(angle));
    // Dividing by the longer side puts the point on the edge of a square from -1 to 1: an eighth
    // of a turn gives (1, 1), the corner.
    return way / std::max(std::abs(way.x), std::abs(way.y));
  };
  // At most the centre, the top, four corners and the end: 7 points and 5 triangles.
  std::array<DrawList::Point, 7> points;
  std::array<uint32_t, 15> triangles;
  size_t count = 0;
  const auto add = [&](Vec2 way) {
    const Vec2 part = Vec2(way.x, -way.y) * 0.5f + 0.5f;
    points[count++] = {center + way * half, sprite.region.min + part * sprite.region.size, color};
  };
  add({0, 0});
  const float end = share * kTurn;
  add(at(0));
  // Corners already passed must be points of their own, or the fan would cut them off. A share of
  // 0.25 passes one and makes two triangles.
  for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f})
    if (corner < share) add(at(corner * kTurn));
  add(at(end));
  for (uint32_t i = 0; i + 2 < count; ++i) {
    triangles[i * 3] = 0;
    triangles[i * 3 + 1] = i + 1;
    triangles[i * 3 + 2] = i + 2;
  }
  out.Triangles(std::span<const DrawList::Point>(points.data(), count), {triangles.data(), (count - 2) * 3},
                sprite.texture, material);
}

}  // namespace

bool Parse(std::string_view text, FillFrom& out) {
  return ParseName(text, {"left", "right", "bottom", "top", "round"}, out);
}

void Image::SetNativeSize() {
  if (sprite) Object().SetSize(sprite->VisibleSize());
}

void Image::Draw(DrawList& out) {
  const Color shown = ShownColor();
  const float share = std::clamp(fill, 0.f, 1.f);
  if (shown.a <= 0 || share <= 0) return;
  const SpritePtr& picture = override_sprite ? override_sprite : sprite;
  Rect place = Object().LocalRect();
  if (picture && (keep_shape || cover)) {
    // At least 1, as it is divided by next.
    const Vec2 natural = glm::max(picture->VisibleSize(), Vec2(1));
    const Vec2 scale = place.size / natural;
    // A 50 by 50 picture in 200 by 100 has scales 4 and 2: keep_shape makes it 100 by 100, cover
    // 200 by 200, standing out by 50 above and below. When both are set, cover wins.
    const Vec2 size = natural * (cover ? std::max(scale.x, scale.y) : std::min(scale.x, scale.y));
    // It stands where its object is held: figures on their feet.
    place.min += (place.size - size) * (cover ? Vec2(0.5f) : Object().Pivot());
    place.size = size;
  }
  if (share >= 1) {
    if (picture)
      out.Sprite(place, *picture, shown, material, !keep_shape && !cover);
    else
      out.Quad(place, {}, nullptr, shown, material);
    return;
  }
  if (fill_from == FillFrom::Round) {
    static const struct Sprite plain;
    const struct Sprite& drawn = picture && !picture->tray ? *picture : plain;
    return DrawRound(out, drawn, place, share, shown, material);
  }

  const int axis = fill_from == FillFrom::Left || fill_from == FillFrom::Right ? 0 : 1;
  const bool from_end = fill_from == FillFrom::Right || fill_from == FillFrom::Top;
  const float whole = place.size[axis];
  place.size[axis] *= share;
  // Of a width of 200, a quarter from the right is 50 wide and begins at 150.
  if (from_end) place.min[axis] += whole - place.size[axis];
  if (!picture) return out.Quad(place, {}, nullptr, shown, material);
  // What stretches keeps its rounded ends and gets shorter; a picture is cut.
  if (picture->tray || picture->border != Vec4(0)) return out.Sprite(place, *picture, shown, material);
  // Texture pixels per unit of the picture's size, as the two may differ.
  const Vec2 density = picture->region.size / glm::max(picture->size, Vec2(1));
  const Vec4& inset = picture->inset;
  Rect uv{picture->region.min + Vec2(inset.x, inset.y) * density, picture->VisibleSize() * density};
  const float pixels = uv.size[axis];
  uv.size[axis] *= share;
  // Filling from the bottom must skip the upper rows of the texture: a quarter of 64 begins at row
  // 48. From the top it begins at the first row.
  if (axis == 0 ? from_end : !from_end) uv.min[axis] += pixels - uv.size[axis];
  out.Quad(place, uv, picture->texture, shown, material);
}

void RawImage::SetNativeSize() {
  if (texture) Object().SetSize(uv.size * Vec2(texture->width, texture->height));
}

void RawImage::Draw(DrawList& out) {
  const Color shown = ShownColor();
  if (!texture || shown.a <= 0) return;
  const Vec2 whole(texture->width, texture->height);
  // uv counts from below: the upper half, from 0.5 to 1, begins at row 0 of the texture.
  const Rect part{{uv.min.x * whole.x, (1 - uv.Max().y) * whole.y}, uv.size * whole};
  out.Quad(Object().LocalRect(), part, texture, shown, material);
}

}  // namespace engine
