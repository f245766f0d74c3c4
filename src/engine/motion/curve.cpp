/*
 * Reads curves and colour ramps from text and gives their value at a time. Both Parse functions
 * refuse keys whose times do not rise strictly, and the two At functions rely on that order when
 * they look for a pair of keys and divide by the time between them. A text that is refused may
 * leave the keys before the refused part in the output.
 */
#include "engine/motion/curve.h"

#include <algorithm>
#include <charconv>

#include "engine/core/math.h"

namespace engine {

Curve Curve::Line(float from_time, float from, float to_time, float to) {
  const float slope = to_time > from_time ? (to - from) / (to_time - from_time) : 0;
  // The same slope at both keys makes the cubic piece straight: from (0, 0) to (2, 4) it is 2, and
  // At(1) gives 2.
  return Curve({{from_time, from, slope, slope}, {to_time, to, slope, slope}});
}

float Curve::At(float time) const {
  if (keys.empty()) return 0;
  if (time <= keys.front().time) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  // Times at or beyond either end have returned above, so next is neither the first key nor the
  // end, and a.time <= time < b.time keeps span above 0.
  const auto next =
      std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
  const Key& a = *(next - 1);
  const Key& b = *next;
  const float span = b.time - a.time;
  const float t = (time - a.time) / span;
  const float t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.out + (3 * t2 - 2 * t3) * b.value +
         (t3 - t2) * span * b.in;
}

bool Parse(std::string_view text, Curve& out) {
  out.keys.clear();
  std::vector<bool> smooth;
  while (!text.empty()) {
    const size_t end = std::min(text.find(';'), text.size());
    const std::string_view part = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    if (part.find_first_not_of(' ') == std::string_view::npos) continue;
    Vec2 plain;
    Vec3 sloped;
    Vec4 both;
    Curve::Key key;
    // smooth runs beside out.keys with one entry for each key; blank parts add to neither.
    smooth.push_back(Parse(part, plain));
    if (smooth.back())
      key = {plain.x, plain.y, 0, 0};
    else if (Parse(part, sloped))
      key = {sloped.x, sloped.y, sloped.z, sloped.z};
    else if (Parse(part, both))
      key = {both.x, both.y, both.z, both.w};
    else
      return false;
    if (!out.keys.empty() && key.time <= out.keys.back().time) return false;
    out.keys.push_back(key);
  }
  // Keys without slopes: the line between their neighbours gives the direction, level at highs and lows.
  auto& keys = out.keys;
  for (size_t i = 0; i < keys.size(); ++i) {
    if (!smooth[i]) continue;
    // An end key stands in for its missing neighbour: in "0 0; 1 2; 3 4" the slopes become 2, 4/3
    // and 1.
    const auto& before = keys[i ? i - 1 : i];
    const auto& after = keys[i + 1 < keys.size() ? i + 1 : i];
    // The product is 0 at both ends, so they are left out here. In "0 0; 1 5; 2 0" the middle key
    // turns and gets slope 0.
    const bool turns =
        (keys[i].value - before.value) * (after.value - keys[i].value) <= 0 && i && i + 1 < keys.size();
    const float slope =
        turns || after.time <= before.time ? 0 : (after.value - before.value) / (after.time - before.time);
    keys[i].in = keys[i].out = slope;
  }
  return true;
}

Color ColorRamp::At(float time) const {
  if (keys.empty()) return {};
  if (time <= keys.front().first) return keys.front().second;
  for (size_t i = 1; i < keys.size(); ++i) {
    if (time >= keys[i].first) continue;
    const Color &a = keys[i - 1].second, &b = keys[i].second;
    const float share = (time - keys[i - 1].first) / (keys[i].first - keys[i - 1].first);
    return {a.r + (b.r - a.r) * share, a.g + (b.g - a.g) * share, a.b + (b.b - a.b) * share,
            a.a + (b.a - a.a) * share};
  }
  return keys.back().second;
}

bool Parse(std::string_view text, ColorRamp& out) {
  out.keys.clear();
  for (const auto& [time, value] : SplitKeys(text)) {
    Color color;
    if (!Parse(value, color) || (!out.keys.empty() && time <= out.keys.back().first)) return false;
    out.keys.emplace_back(time, color);
  }
  // SplitKeys gives no keys for unreadable text as well as for empty text; only the latter passes.
  return !out.keys.empty() || text.empty();
}

// The values are views into the text, which has to outlive them.
std::vector<std::pair<float, std::string_view>> SplitKeys(std::string_view text) {
  std::vector<std::pair<float, std::string_view>> keys;
  while (!text.empty()) {
    const size_t end = std::min(text.find(';'), text.size());
    std::string_view part = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    part.remove_prefix(std::min(part.find_first_not_of(' '), part.size()));
    while (part.ends_with(' ')) part.remove_suffix(1);
    if (part.empty()) continue;
    float time = 0;
    const auto [number_end, error] = std::from_chars(part.data(), part.data() + part.size(), time);
    const size_t value = part.find_first_not_of(' ', static_cast<size_t>(number_end - part.data()));
    // When the number is all there is, value is npos, and this is tested before number_end is
    // read, as it then points past the part.
    if (error != std::errc() || value == part.npos || *number_end != ' ') return {};
    keys.emplace_back(time, part.substr(value));
  }
  return keys;
}

}  // namespace engine
