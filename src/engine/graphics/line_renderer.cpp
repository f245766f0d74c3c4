/*
 * Builds a ribbon with two vertices for each point, set apart at right angles to both the line and
 * the view, and hands it over as one mesh in world units. Width, colour and picture advance by the
 * point's index, not by the length covered.
 */
#include "engine/graphics/line_renderer.h"

#include "engine/core/object.h"

namespace engine {

DESCRIBED(LineRenderer)

void LineRenderer::Draw(DrawList& out) {
  // A single point would also make `part` divide by 0.
  if (points.size() < 2) return;
  std::vector<Vec3> line = points;
  if (!in_world)
    for (Vec3& point : line) point = Object().LocalToWorld(point);
  out.SetPlace(Mat4(1));

  const Rect picture = sprite ? sprite->region : Rect{};
  std::vector<DrawList::SpacePoint> edges;
  std::vector<uint32_t> triangles;
  Vec3 side(0);
  for (size_t i = 0; i < line.size(); ++i) {
    // Inner points use the way between both neighbours, the ends that to their only one.
    const Vec3 way = line[std::min(i + 1, line.size() - 1)] - line[i > 0 ? i - 1 : 0];
    const Vec3 across = glm::cross(way, out.Forward());
    if (glm::length(across) > 1e-6f) side = glm::normalize(across);  // standing still: as before
    const float part = static_cast<float>(i) / static_cast<float>(line.size() - 1);
    const Vec3 reach = side * (start_width + (end_width - start_width) * part) * 0.5f;
    const Color tone{color.r + (end_color.r - color.r) * part, color.g + (end_color.g - color.g) * part,
                     color.b + (end_color.b - color.b) * part, color.a + (end_color.a - color.a) * part};
    const float u = picture.min.x + picture.size.x * part;
    edges.push_back({line[i] + reach, {u, picture.min.y}, tone});
    edges.push_back({line[i] - reach, {u, picture.Max().y}, tone});
    if (i == 0) continue;
    // For i = 1 this is 2, giving the triangles 0, 1, 2 and 2, 1, 3.
    const auto last = static_cast<uint32_t>(2 * i);
    for (uint32_t corner : {last - 2, last - 1, last, last, last - 1, last + 1}) triangles.push_back(corner);
  }
  out.Triangles(edges, triangles, sprite ? sprite->texture : nullptr, material);
}

}  // namespace engine
