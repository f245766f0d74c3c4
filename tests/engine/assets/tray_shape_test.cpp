/*
 * Rebuilds single points of the picture from the triangles of TrayShape and checks the lit rims,
 * the cut corners and the sharpness of straight edges.
 */
#include "engine/assets/tray_shape.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

/// What a screen shows at a point: the triangles over it, laid on nothing.
glm::vec4 ColourAt(const std::vector<ColouredVertex>& shape, glm::vec2 point) {
  const auto side = [](glm::vec2 a, glm::vec2 b, glm::vec2 c) {
    return (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
  };
  glm::vec4 colour(0);
  for (std::size_t i = 0; i + 2 < shape.size(); i += 3) {
    const auto &a = shape[i], &b = shape[i + 1], &c = shape[i + 2];
    const float area = side(a.position, b.position, c.position);
    // A triangle without area covers nothing, and dividing by it would give no usable weights.
    if (area == 0) continue;
    // Dividing by the signed area makes the weights positive inside for either winding.
    const float at_a = side(b.position, c.position, point) / area;
    const float at_b = side(c.position, a.position, point) / area;
    const float at_c = 1 - at_a - at_b;
    if (at_a < 0 || at_b < 0 || at_c < 0) continue;
    const glm::vec4 on_top = a.colour * at_a + b.colour * at_b + c.colour * at_c;
    // Colours count as already multiplied by their alpha, so the upper one is added as it is.
    colour = on_top + colour * (1 - on_top.a);
  }
  return colour;
}

TEST(TrayShape, IsLitFromAboveAndSunkOnesFromBelow) {
  TrayStyle style;
  style.colour = {0.5f, 0.4f, 0.3f, 1};
  for (const bool sunk : {false, true}) {
    style.sunk = sunk;
    const auto shape = TrayShape({200, 100}, style);
    EXPECT_NEAR(ColourAt(shape, {100.3f, 50.4f}).r, 0.5f, 0.001f);
    const float above = ColourAt(shape, {100.3f, 2.2f}).r, below = ColourAt(shape, {100.3f, 97.7f}).r;
    EXPECT_EQ(above > below, !sunk);
  }
}

TEST(TrayShape, CutsAFifthOfTheHeightOffEachCorner) {
  TrayStyle style;
  style.cut = 0;
  style.shadow = 0;
  const auto shape = TrayShape({300, 100}, style);
  // A fifth of 100 is 20: 8 + 9 = 17 falls into the cut, 12 + 11.5 = 23.5 does not.
  EXPECT_EQ(ColourAt(shape, {8, 9}).a, 0);
  EXPECT_EQ(ColourAt(shape, {292, 91}).a, 0);
  EXPECT_NEAR(ColourAt(shape, {12, 11.5f}).a, 1, 0.001f);
}

TEST(TrayShape, StraightEdgesOnWholePixelsStaySharp) {
  TrayStyle style;
  style.shadow = 0;
  const auto shape = TrayShape({60, 60}, style);
  // The soft rim runs from half a pixel inside the edge to half a pixel outside, so pixel centres
  // get all or nothing.
  EXPECT_NEAR(ColourAt(shape, {0.501f, 30.2f}).a, 1, 0.01f);
  EXPECT_NEAR(ColourAt(shape, {-0.499f, 30.2f}).a, 0, 0.01f);
}

}  // namespace
}  // namespace engine
