/*
 * Draws the shape as one wedge per corner, from the middle of the rectangle to the edge, with a
 * thin band around it that fades to nothing. Wedges share no points, so that each keeps the flat
 * shade of its own fold.
 */
#include "engine/ui/polygon.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/graphics/draw_list.h"

namespace engine {

DESCRIBED(Polygon)

namespace {

Color Folded(Color color, float light) {
  const float towards = light > 0 ? 1 : 0, share = std::abs(light);
  for (float* part : {&color.r, &color.g, &color.b}) *part += (towards - *part) * share;
  return color;
}

}  // namespace

void Polygon::Draw(DrawList& out) {
  // The last distance is counted but not read, as the final wedge wraps round to corner 0.
  const size_t corners = distances.empty() ? 0 : distances.size() - 1;
  if (corners < 3) return;
  const Rect rect = Object().LocalRect();
  const Vec2 middle = rect.min + rect.size * 0.5f;
  const float radius = std::min(rect.size.x, rect.size.y) * 0.5f, soft = 0.5f / out.PixelsPerUnit();
  const auto corner = [&](size_t i, float beyond) {
    const float angle = static_cast<float>(i) / static_cast<float>(corners) * 2 * std::numbers::pi_v<float>;
    const float distance = std::max(std::max(distances[i], 0.f) * radius + beyond, 0.f);
    return middle + Vec2(std::sin(angle), std::cos(angle)) * distance;
  };

  std::vector<DrawList::Point> points;
  std::vector<uint32_t> indices;
  for (size_t i = 0; i < corners; ++i) {
    const size_t next = (i + 1) % corners;
    const Color inner = Folded(ShownColor(), i < folds.size() ? folds[i] : 0), outer = inner.WithAlpha(0);
    const auto first = static_cast<uint32_t>(points.size());
    points.insert(points.end(), {{middle, {}, inner},
                                 {corner(i, -soft), {}, inner},
                                 {corner(next, -soft), {}, inner},
                                 {corner(i, soft), {}, outer},  // the edge fades out over a pixel
                                 {corner(next, soft), {}, outer}});
    // The first triangle fills the wedge; the other two make the band between its inner and outer
    // edge.
    for (const uint32_t point : {0, 1, 2, 1, 3, 4, 1, 4, 2}) indices.push_back(first + point);
  }
  out.Triangles(std::span<const DrawList::Point>(points), indices, nullptr, material);
}

}  // namespace engine
