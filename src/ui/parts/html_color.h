#pragma once

#include <string_view>

#include "engine/core/math.h"

namespace Game {

/// "#rgb", "#rrggbb", "#rrggbbaa" or one of the common English names. False, with `out` clear, for others.
bool ParseHtmlColor(std::string_view text, engine::Color& out);

}  // namespace Game
