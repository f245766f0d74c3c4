#pragma once

#include <string_view>

namespace Game {

/// Orders texts as readers of the player's language expect it: Chinese by its sounds, case and accents last.
/// Below 0: `a` comes first; 0: they read the same.
int CompareTexts(std::string_view a, std::string_view b);

}  // namespace Game
