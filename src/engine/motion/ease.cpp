/*
 * Computes easing from one formula for each family and finds an ease by its name. Both depend on
 * the order of the enum: after Linear it goes in threes of in, out and in-out, so the position of
 * an ease alone gives its family and direction.
 */
#include "engine/motion/ease.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kBack = 1.70158f;  // overshoots by a tenth

// In the order of Ease, since Parse turns the position found into the value.
constexpr std::string_view kEaseNames[] = {
    "Linear",    "InSine",     "OutSine",    "InOutSine",    "InQuad",    "OutQuad",    "InOutQuad",
    "InCubic",   "OutCubic",   "InOutCubic", "InQuart",      "OutQuart",  "InOutQuart", "InQuint",
    "OutQuint",  "InOutQuint", "InExpo",     "OutExpo",      "InOutExpo", "InCirc",     "OutCirc",
    "InOutCirc", "InElastic",  "OutElastic", "InOutElastic", "InBack",    "OutBack",    "InOutBack",
    "InBounce",  "OutBounce",  "InOutBounce"};

/// The family's "in" member; the others are its mirror images.
float In(int family, float t) {
  switch (family) {
    case 0:
      return 1 - std::cos(t * kPi / 2);
    case 1:
      return t * t;
    case 2:
      return t * t * t;
    case 3:
      return t * t * t * t;
    case 4:
      return t * t * t * t * t;
    case 5:
      // At 0 the power would still be 2^-10, about 0.001, so 0 is given outright.
      return t <= 0 ? 0 : std::exp2(10 * (t - 1));
    case 6:
      return 1 - std::sqrt(std::max(0.0f, 1 - t * t));
    case 7:
      return t <= 0 ? 0 : t >= 1 ? 1 : -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * kPi / 0.3f);
    case 8:
      // Runs below 0 first, about -0.088 at t = 0.5, and comes to 1 at t = 1.
      return t * t * ((kBack + 1) * t - kBack);
    default: {
      // Four pieces of one parabola, shifted so that they meet at 1 where u is 1/d, 2/d and 2.5/d.
      float u = 1 - t;  // written as the "out" bounce, read backwards
      constexpr float n = 7.5625f, d = 2.75f;
      float out;
      if (u < 1 / d)
        out = n * u * u;
      else if (u < 2 / d)
        u -= 1.5f / d, out = n * u * u + 0.75f;
      else if (u < 2.5f / d)
        u -= 2.25f / d, out = n * u * u + 0.9375f;
      else
        u -= 2.625f / d, out = n * u * u + 0.984375f;
      return 1 - out;
    }
  }
}

}  // namespace

float ApplyEase(Ease ease, float t) {
  t = std::clamp(t, 0.0f, 1.0f);
  if (ease == Ease::Linear || t == 0 || t == 1) return t;
  // OutQuad is 5, so index is 4, family 1 and the rest 1: the square mirrored, 0.75 at t = 0.5.
  const int index = static_cast<int>(ease) - 1;
  const int family = index / 3;
  switch (index % 3) {
    case 0:
      return In(family, t);
    case 1:
      return 1 - In(family, 1 - t);
    default:
      // Two copies at half size: InOutQuad gives 0.125 at 0.25 and 0.875 at 0.75.
      return t < 0.5f ? In(family, 2 * t) / 2 : 1 - In(family, 2 - 2 * t) / 2;
  }
}

bool Parse(std::string_view text, Ease& out) {
  const auto* found = std::find(std::begin(kEaseNames), std::end(kEaseNames), text);
  if (found == std::end(kEaseNames)) return false;
  out = static_cast<Ease>(found - kEaseNames);
  return true;
}

}  // namespace engine
