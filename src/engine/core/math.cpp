/*
 * Converts between angles in degrees and quaternions, and reads colours and vectors from text.
 * ToEuler undoes the order of turns that FromEuler builds, and both take a short way when only z
 * turns. Colour names live in one table, so a name must be defined before text using it is parsed.
 */
#include "engine/core/math.h"

#include <charconv>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>
#include <map>
#include <string>

namespace engine {

const Color Color::White{1, 1, 1, 1};
const Color Color::Clear{0, 0, 0, 0};

Quat FromEuler(Vec3 degrees) {
  const Vec3 a = glm::radians(degrees);
  if (a.x == 0 && a.y == 0) return glm::angleAxis(a.z, Vec3(0, 0, 1));  // nearly always
  return glm::angleAxis(a.y, Vec3(0, 1, 0)) * glm::angleAxis(a.x, Vec3(1, 0, 0)) *
         glm::angleAxis(a.z, Vec3(0, 0, 1));
}

Vec3 ToEuler(Quat q) {
  Vec3 a(0);
  if (q.x == 0 && q.y == 0) {  // nearly always
    // Here w and z are the cosine and sine of half the angle. For 90 degrees both are 0.7071,
    // which gives atan2(1, 0).
    a.z = std::atan2(2 * q.w * q.z, 1 - 2 * q.z * q.z);
  } else {
    const glm::mat3 m = glm::mat3_cast(q);  // m[column][row]
    // Rounding can push the value just past 1, where asin gives NaN.
    const float sin_x = glm::clamp(-m[2][1], -1.0f, 1.0f);
    a.x = std::asin(sin_x);
    if (std::abs(sin_x) < 0.99999f) {
      a.y = std::atan2(m[2][0], m[2][2]);
      a.z = std::atan2(m[0][1], m[1][1]);
    } else {
      // With x near 90 or -90, y and z turn about the same axis: z stays 0 and y takes the whole
      // turn.
      a.y = std::atan2(-m[0][2], m[0][0]);
    }
  }
  a = glm::degrees(a);
  for (int i = 0; i < 3; ++i) {
    // -90 becomes 270, but rounding noise such as -0.00005 becomes 0 rather than almost 360.
    if (a[i] < -0.0001f) a[i] += 360;
    if (a[i] < 0) a[i] = 0;
  }
  return a;
}

namespace {

std::map<std::string, Color, std::less<>>& Names() {
  static std::map<std::string, Color, std::less<>> names{
      {"white", {1, 1, 1, 1}}, {"clear", {0, 0, 0, 0}}, {"black", {0, 0, 0, 1}}};
  return names;
}

}  // namespace

void DefineColor(std::string_view name, Color color) {
  Names()[std::string(name)] = color;
}

bool Parse(std::string_view text, Color& out) {
  if (!text.starts_with('#')) {
    const auto found = Names().find(text);
    if (found == Names().end()) return false;
    out = found->second;
    return true;
  }
  text.remove_prefix(1);
  uint32_t value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
  if (error != std::errc() || end != text.data() + text.size() || (text.size() != 6 && text.size() != 8))
    return false;
  // Without alpha the colour is opaque: ff8000 becomes ff8000ff.
  if (text.size() == 6) value = value << 8 | 0xff;
  out = {(value >> 24) / 255.0f, (value >> 16 & 255) / 255.0f, (value >> 8 & 255) / 255.0f,
         (value & 255) / 255.0f};
  return true;
}

}  // namespace engine

namespace glm {
namespace {

template <int N, class V>
bool Read(std::string_view text, V& out) {
  const char* at = text.data();
  const char* const end = at + text.size();
  for (int i = 0; i < N; ++i) {
    while (at != end && (*at == ' ' || *at == ',')) ++at;
    const auto [next, error] = std::from_chars(at, end, out[i]);
    // from_chars also accepts "inf" and "nan". On failure, numbers already read stay in out.
    if (error != std::errc() || !std::isfinite(out[i])) return false;
    at = next;
  }
  while (at != end && *at == ' ') ++at;
  return at == end;
}

}  // namespace

bool Parse(std::string_view text, vec2& out) {
  return Read<2>(text, out);
}
bool Parse(std::string_view text, vec3& out) {
  return Read<3>(text, out);
}
bool Parse(std::string_view text, vec4& out) {
  return Read<4>(text, out);
}
}  // namespace glm
