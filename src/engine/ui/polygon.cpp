#include "engine/ui/polygon.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/graphics/draw_list.h"

namespace engine {

void Polygon::Draw(DrawList& out) {
  const size_t corners = distances.empty() ? 0 : distances.size() - 1;
  if (corners < 3) return;
  const Rect rect = Object().LocalRect();
  const Vec2 middle = rect.min + rect.size * 0.5f;
  const float radius = std::min(rect.size.x, rect.size.y) * 0.5f, soft = 0.5f / out.PixelsPerUnit();
  const Color inner = ShownColor(), outer = inner.WithAlpha(0);

  std::vector<DrawList::Point> points{{middle, {}, inner}};
  std::vector<uint32_t> indices;
  for (size_t i = 0; i < corners; ++i) {
    const float angle = static_cast<float>(i) / static_cast<float>(corners) * 2 * std::numbers::pi_v<float>;
    const Vec2 way(std::sin(angle), std::cos(angle));
    const float distance = std::max(distances[i], 0.f) * radius;
    points.push_back({middle + way * std::max(distance - soft, 0.f), {}, inner});
    points.push_back({middle + way * (distance + soft), {}, outer});  // the edge fades out over a pixel
    const auto a = static_cast<uint32_t>(1 + 2 * i), b = static_cast<uint32_t>(1 + 2 * ((i + 1) % corners));
    indices.insert(indices.end(), {0, a, b, a, a + 1, b + 1, a, b + 1, b});
  }
  out.Triangles(std::span<const DrawList::Point>(points), indices, nullptr, material);
}

}  // namespace engine
