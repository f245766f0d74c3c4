#pragma once

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <vector>

namespace engine {

/// The one shape of all controls: a sheet with cut corners and a folded rim, lit from the upper left.
/// Lengths are design pixels, colours red, green, blue, alpha from 0 to 1, not premultiplied.
struct TrayStyle {
  glm::vec4 colour{1};
  float cut = 8;      // corner; 0 takes a fifth of the height, as buttons do
  float rim = 5;      // 0 draws a flat sheet; one pixel less on shapes under 50 high
  float shadow = 5;   // how far down it falls; 0 for none
  float drop = 0;     // how far the whole sheet sits below its place: pressed buttons
  bool sunk = false;  // rim lit from below: fields and pressed buttons

  glm::vec4 line{0};  // thin trim inside the rim; alpha 0 for none
  float line_inset = 12;
  float line_width = 2;

  glm::vec4 glow{0};  // flat sheets of light around what is selected; alpha 0 for none

  bool operator==(const TrayStyle&) const = default;
};

struct ColouredVertex {
  glm::vec2 position;
  glm::vec4 colour;  // premultiplied
};

/// Three vertices to a triangle, in drawing order. The sheet fills (0, 0) to `size`, y pointing down; shadow
/// and glow reach beyond. `pixel` is the length of one screen pixel in design pixels: slanted edges are
/// softened over that width, straight ones on whole pixels stay sharp.
std::vector<ColouredVertex> TrayShape(glm::vec2 size, const TrayStyle& style, float pixel = 1);

}  // namespace engine
