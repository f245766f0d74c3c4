/*
 * Draws a row of diamonds centred in the rectangle, the current one larger and in its own colour;
 * a current index outside the range leaves them all alike.
 */
#include "engine/ui/page_dots.h"

#include <array>

#include "engine/core/object.h"

namespace engine {

DESCRIBED(PageDots)

void PageDots::Draw(DrawList& out) {
  const Rect rect = Object().LocalRect();
  const Vec2 center = rect.Center();
  for (int i = 0; i < count; ++i) {
    const bool now = i == current;
    const float radius = now ? 8 : 6;
    // Half the row's length is taken off each place to centre it: three marks 26 apart stand at
    // -26, 0 and 26.
    const Vec2 at =
        center + Vec2((static_cast<float>(i) - static_cast<float>(count - 1) * 0.5f) * distance, 0);
    Color shown = now ? current_color : color;
    shown.a *= Shown();
    const std::array<DrawList::Point, 4> points{{{at + Vec2(-radius, 0), {}, shown},
                                                 {at + Vec2(0, radius), {}, shown},
                                                 {at + Vec2(radius, 0), {}, shown},
                                                 {at + Vec2(0, -radius), {}, shown}}};
    static constexpr std::array<uint32_t, 6> kTriangles{0, 1, 2, 0, 2, 3};
    out.Triangles(points, kTriangles, nullptr, material);
  }
}

}  // namespace engine
