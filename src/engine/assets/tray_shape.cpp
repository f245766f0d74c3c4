/*
 * Builds the triangles of a tray from its style, back to front: glow, shadow, rim, face and trim,
 * so that each layer covers what it overlaps of the earlier ones. `TrayShape` derives every layer
 * from one `Sheet` by moving or insetting it, and `Painter` turns these into octagons and appends
 * their triangles to a single list. Colours stay straight alpha until a vertex is stored, where
 * they are premultiplied. The order of the painter's calls is the drawing order.
 */
#include "engine/assets/tray_shape.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <glm/common.hpp>
#include <glm/vec3.hpp>

namespace engine {
namespace {

using Octagon = std::array<glm::vec2, 8>;

// A corner cut moves by this much of the distance that its neighbouring edges move: 2 - sqrt(2).
constexpr float kCutSlope = 0.586f;
const glm::vec4 kShadow{0.141f, 0.102f, 0.149f, 0.38f};

/// A rectangle with its corners cut off, clockwise from the left end of the top edge.
struct Sheet {
  glm::vec2 from, to;
  float cut;

  // A negative `by` grows the sheet and its cut. A cut of 8 becomes about 5.07 at an inset of 5
  // and about 15.03 at -12, which keeps the slanted edges as far away as the straight ones.
  Sheet Inset(float by) const { return {from + by, to - by, std::max(0.0f, cut - kCutSlope * by)}; }
  Sheet Moved(float down) const { return {from + glm::vec2(0, down), to + glm::vec2(0, down), cut}; }
  Octagon Corners() const {
    // Limited to half the shorter side, or corners would cross: on a 40 by 12 sheet a cut of 8
    // becomes 6, and the left and right edges shrink to points.
    const float k = std::min(cut, std::min(to.x - from.x, to.y - from.y) / 2);
    return {{{from.x + k, from.y},
             {to.x - k, from.y},
             {to.x, from.y + k},
             {to.x, to.y - k},
             {to.x - k, to.y},
             {from.x + k, to.y},
             {from.x, to.y - k},
             {from.x, from.y + k}}};
  }
};

// Only red, green and blue are mixed; the alpha of `to` is ignored.
glm::vec4 Mix(glm::vec4 from, glm::vec4 to, float part) {
  return glm::vec4(glm::mix(glm::vec3(from), glm::vec3(to), part), from.a);
}

glm::vec4 Lit(glm::vec4 colour, float part) {
  return Mix(colour, {1.0f, 0.953f, 0.839f, 1}, part);
}

/// Shade falls towards plum, never towards grey.
glm::vec4 Shaded(glm::vec4 colour, float part) {
  // Green falls fastest and blue slowest: white shaded by 0.4 gives 0.632, 0.552, 0.656. The floor
  // grows with `part`, so black is lifted slightly.
  const glm::vec3 fall{0.92f, 1.12f, 0.86f};
  const glm::vec3 floor = glm::vec3(36, 26, 38) / 255.0f * part;
  return glm::vec4(glm::max(floor, glm::vec3(colour) * (1.0f - part * fall)), colour.a);
}

class Painter {
 public:
  explicit Painter(float pixel) : half_(pixel / 2) {}

  // `first` belongs to a and b, `second` to c and d, so the colour runs from edge ab to edge cd.
  void Quad(glm::vec2 a, glm::vec2 b, glm::vec2 c, glm::vec2 d, glm::vec4 first, glm::vec4 second) {
    Triangle(a, b, c, first, first, second);
    Triangle(a, c, d, first, second, second);
  }

  /// A flat sheet whose outline fades over one screen pixel: straight edges between pixels do not show it.
  void Fill(const Sheet& sheet, glm::vec4 colour) {
    // Full colour ends half a pixel inside the outline and reaches zero half a pixel outside. An
    // edge on a whole pixel thus has both limits on pixel centres and looks sharp.
    const Octagon inner = sheet.Inset(half_).Corners();
    for (int i = 1; i < 7; ++i) Triangle(inner[0], inner[i], inner[i + 1], colour, colour, colour);
    Fade(inner, sheet.Inset(-half_).Corners(), colour);
  }

  /// The folded edge of a sheet, one colour to a side. Its inner edge is left hard: the sheet covers it.
  void Rim(const Sheet& sheet, float width, const std::array<glm::vec4, 8>& sides) {
    const Octagon outer = sheet.Inset(half_).Corners(), gone = sheet.Inset(-half_).Corners();
    // Reaches half a pixel further in than the rim's width, to where the face drawn over it has
    // its full colour; otherwise the face's fading edge would show a gap.
    const Octagon inner = sheet.Inset(width + half_).Corners();
    for (int i = 0; i < 8; ++i) {
      const int next = (i + 1) % 8;
      Quad(outer[i], outer[next], inner[next], inner[i], sides[i], sides[i]);
      Quad(outer[i], outer[next], gone[next], gone[i], sides[i], glm::vec4(glm::vec3(sides[i]), 0));
    }
  }

  void Line(const Sheet& middle, float width, glm::vec4 colour) {
    // For a width of 2 and a pixel of 1, the line is solid to 0.5 on both sides of its middle and
    // gone at 1.5. A line thinner than a pixel has no solid part, just the two fades.
    const float solid = std::max(0.0f, width / 2 - half_), gone = width / 2 + half_;
    const Octagon outer = middle.Inset(-solid).Corners(), inner = middle.Inset(solid).Corners();
    for (int i = 0; i < 8; ++i) {
      const int next = (i + 1) % 8;
      Quad(outer[i], outer[next], inner[next], inner[i], colour, colour);
    }
    Fade(outer, middle.Inset(-gone).Corners(), colour);
    Fade(inner, middle.Inset(gone).Corners(), colour);
  }

  // Moves the list out, so it comes after all drawing.
  std::vector<ColouredVertex> Take() { return std::move(vertices_); }

 private:
  void Fade(const Octagon& full, const Octagon& gone, glm::vec4 colour) {
    for (int i = 0; i < 8; ++i) {
      const int next = (i + 1) % 8;
      Quad(full[i], full[next], gone[next], gone[i], colour, glm::vec4(glm::vec3(colour), 0));
    }
  }

  void Triangle(glm::vec2 a, glm::vec2 b, glm::vec2 c, glm::vec4 at_a, glm::vec4 at_b, glm::vec4 at_c) {
    for (auto [position, colour] : {std::pair(a, at_a), std::pair(b, at_b), std::pair(c, at_c)}) {
      vertices_.push_back({position, glm::vec4(glm::vec3(colour) * colour.a, colour.a)});
    }
  }

  float half_;
  std::vector<ColouredVertex> vertices_;
};

}  // namespace

std::vector<ColouredVertex> TrayShape(glm::vec2 size, const TrayStyle& style, float pixel) {
  // Low shapes cap the rim at 4: a rim of 5 becomes 4, one of 3 stays.
  const float rim = size.y < 50 ? std::min(style.rim, 4.0f) : style.rim;
  // A height of 60 gives a cut of 12; a height of 30 would give 6 and is raised to 8.
  const float cut = style.cut > 0 ? style.cut : std::max(8.0f, std::round(size.y / 5));
  const Sheet sheet = Sheet{{0, 0}, size, cut}.Moved(style.drop);
  const glm::vec4 colour = style.colour;
  Painter painter(pixel);

  if (style.glow.a > 0) {
    // Widest and faintest first, so that the stronger, narrower sheets lie on top.
    for (auto [reach, strength] : {std::pair(12.0f, 0.14f), {8.0f, 0.22f}, {4.0f, 1.0f}}) {
      painter.Fill(sheet.Inset(-reach), glm::vec4(glm::vec3(style.glow), style.glow.a * strength));
    }
  }
  if (style.shadow > 0) {
    Sheet shadow = sheet.Moved(style.shadow);
    // Under an opaque sheet 100 high with a cut of 20, the shadow starts at 60: its own top
    // corners end at 80, just where the sheet's lower cuts begin. A translucent sheet would reveal
    // the missing part, so it keeps the whole shadow.
    if (colour.a >= 1)
      shadow.from.y = std::max(shadow.from.y, sheet.to.y - 2 * cut);  // the sheet hides the rest
    painter.Fill(shadow, kShadow);
  }
  if (rim > 0) {
    // From the top edge clockwise, corners between the edges.
    std::array<glm::vec4, 8> sides{Lit(colour, 0.45f),    Mix(Lit(colour, 0.2f), Shaded(colour, 0.1f), 0.4f),
                                   Shaded(colour, 0.2f),  Shaded(colour, 0.4f),
                                   Shaded(colour, 0.36f), Shaded(colour, 0.16f),
                                   Lit(colour, 0.22f),    Lit(colour, 0.55f)};
    // Half a turn of the eight sides: the top edge takes the shade of the bottom one and the
    // bottom edge the light of the top.
    if (style.sunk) std::ranges::rotate(sides, sides.begin() + 4);
    painter.Rim(sheet, rim, sides);
  }
  painter.Fill(sheet.Inset(rim), colour);
  if (style.line.a > 0) {
    Sheet trim = sheet.Inset(style.line_inset);
    // Replaces the cut that `Inset` worked out: a sheet cut of 20 gives 15 here, whatever the
    // line's inset.
    trim.cut = std::max(1.0f, cut - 5);
    painter.Line(trim, style.line_width, style.line);
  }
  return painter.Take();
}

}  // namespace engine
