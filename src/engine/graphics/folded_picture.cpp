/*
 * Draws a sprite as up to four flat pieces, left and right of the middle, below and above the fold
 * across. Each corner is first bent over that fold and then shut around the middle, so
 * neighbouring pieces keep meeting at their edges. The same two angles decide the shade and
 * whether picture or bare paper shows.
 */
#include "engine/graphics/folded_picture.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine {

DESCRIBED(FoldedPicture)

namespace {

// Blue falls slowest: light 0.5 leaves 0.5 of red, 0.475 of green and 0.575 of blue.
Color Shaded(Color color, float light) {
  // Shade falls towards plum, never grey.
  return {color.r * light, color.g * light * (0.9f + 0.1f * light), color.b * (0.15f + 0.85f * light),
          color.a};
}

}  // namespace

void FoldedPicture::Draw(DrawList& out) {
  static const MaterialPtr bare = MakeMaterial("tint");
  if (!sprite) return;
  const Vec2 size = sprite->size / sprite->pixels_per_unit, half = size * 0.5f;
  // A waist beyond the picture lands on its edge; one part then has no height and is skipped
  // below.
  const float fold = std::clamp(waist, -half.y, half.y);
  const float bent = glm::radians(bow), shut = glm::radians(close);
  const Rect& region = sprite->region;

  // The lower part first: the upper one hangs before it.
  for (const bool upper : {false, true}) {
    const float from = upper ? fold : -half.y, to = upper ? half.y : fold;
    if (to - from < 1e-4f) continue;
    // Past 90 degrees the upper part has turned over: at 120 the cosine is -0.5 and its back
    // shows.
    const bool shows_back = upper && std::cos(bent) < 0;
    const float lean = upper ? 0.72f + 0.28f * std::abs(std::cos(bent)) : 1;
    for (const float side : {-1.0f, 1.0f}) {
      const auto place = [&](float x, float y) {
        const float over = upper ? y - fold : 0;
        const Vec3 bowed(x, (upper ? fold : y) + over * std::cos(bent), -over * std::sin(bent));
        return Vec3(bowed.x * std::cos(shut) + side * bowed.z * std::sin(shut), bowed.y,
                    bowed.z * std::cos(shut) - std::abs(bowed.x) * std::sin(shut));
      };
      const auto uv = [&](float x, float y) {
        return region.min + region.size * Vec2(x / size.x + 0.5f, 0.5f - y / size.y);
      };
      const float light = lean * (1 - (side > 0 ? 0.35f : 0.12f) * std::abs(std::sin(shut)));
      const Color tone = shows_back ? Shaded(back, (side > 0 ? 1.0f : 0.84f) * light) : Shaded(color, light);
      std::array<DrawList::SpacePoint, 4> corners;
      size_t next = 0;
      for (const Vec2& corner :
           {Vec2(0, from), Vec2(side * half.x, from), Vec2(side * half.x, to), Vec2(0, to)})
        corners[next++] = {place(corner.x, corner.y), uv(corner.x, corner.y), tone};
      constexpr std::array<uint32_t, 6> kTriangles{0, 1, 2, 0, 2, 3};
      out.Triangles(corners, kTriangles, sprite->texture, shows_back ? bare : material);
    }
  }
}

}  // namespace engine
