#pragma once

#include <algorithm>
#include <glm/gtc/noise.hpp>

#include "engine/core/math.h"

namespace engine {

/// Smooth noise from 0 to 1 over the plane, 0.5 at whole numbers: for what trembles or drifts.
inline float Noise(float x, float y) {
  return std::clamp(0.5f + 0.5f * glm::perlin(Vec2(x, y)), 0.0f, 1.0f);
}

}  // namespace engine
