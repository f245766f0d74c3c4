#pragma once

#include <array>

namespace Game {

/// What a draw from a pool brings, in percent: from the same settings by which the server draws.
struct DrawOdds {
  std::array<float, 3> Rarity{};  // common, rare, epic
  float EpicInAll = 0;            // with the epic hero that the pool promises
  int EpicHeroWithin = 0;         // so many draws; 0: no promise

  static DrawOdds Of(int pool);
};

}  // namespace Game
