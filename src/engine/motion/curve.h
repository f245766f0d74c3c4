#pragma once

#include <string_view>
#include <vector>

#include "engine/core/math.h"

namespace engine {

/// A drawn line over time: cubic Hermite pieces between keys, level outside of them.
struct Curve {
  struct Key {
    float time = 0;
    float value = 0;
    float in = 0;  // slope on the way in, in value per second
    float out = 0;
  };
  std::vector<Key> keys;  // by rising time

  Curve() = default;
  Curve(std::vector<Key> keys) : keys(std::move(keys)) {}
  /// A straight line.
  static Curve Line(float from_time, float from, float to_time, float to);

  bool Empty() const { return keys.empty(); }
  float Length() const { return keys.empty() ? 0 : keys.back().time; }
  /// 0 without keys.
  float At(float time) const;
};

/// Keys joined by ';', each "time value", "time value slope" or "time value in out". Without slopes the line
/// passes smoothly through the keys.
bool Parse(std::string_view text, Curve& out);

/// The keys of "time value; time value", whatever the values are; none when it cannot be read.
std::vector<std::pair<float, std::string_view>> SplitKeys(std::string_view text);

/// Colours over time, mixed between the keys.
struct ColorRamp {
  std::vector<std::pair<float, Color>> keys;
  Color At(float time) const;  // white without keys
};

/// "0 #ffffff; 0.5 lamp; 1 #ffffff00"
bool Parse(std::string_view text, ColorRamp& out);

}  // namespace engine
