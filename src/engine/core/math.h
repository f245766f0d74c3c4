#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <string_view>

// Space: x to the right, y up, z away from the viewer. Angles in degrees; a rotation given as three angles
// turns about z first, then x, then y. One unit of world space is 100 design pixels.

namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Mat4 = glm::mat4;
using Quat = glm::quat;

struct Rect {
  Vec2 min{0};
  Vec2 size{0};
  Vec2 Max() const { return min + size; }
  Vec2 Center() const { return min + size * 0.5f; }
  bool Contains(Vec2 point) const {
    return point.x >= min.x && point.y >= min.y && point.x < min.x + size.x && point.y < min.y + size.y;
  }
};

Quat FromEuler(Vec3 degrees);
Vec3 ToEuler(Quat rotation);  // each angle in [0, 360)

/// Straight (not premultiplied) colour, each part from 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  static const Color White;
  static const Color Clear;
};

}  // namespace engine

namespace glm {
/// "1 2", "1 2 3": numbers joined by blanks or commas.
bool Parse(std::string_view text, vec2& out);
bool Parse(std::string_view text, vec3& out);
bool Parse(std::string_view text, vec4& out);
}  // namespace glm

namespace engine {
/// "#rrggbb", "#rrggbbaa" or a colour of the theme by its name.
bool Parse(std::string_view text, Color& out);
/// Gives names to colours; the theme does it once.
void DefineColor(std::string_view name, Color color);
}  // namespace engine
