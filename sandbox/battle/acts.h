#pragma once

#include <array>
#include <vector>

#include "sandbox/battle/room.h"

namespace sandbox::battle {

/// One of the four battles that teach the game. Who plays stands in Cfg_NewerLevel_Json; what its lesson
/// needs is not left to chance: the player begins, and both sides hold what is named here. One thing at a
/// time: whoever is hit ducks in the last act only, and nobody hits harder for the fallen.
struct Act {
  std::vector<int> health;  // of the rivals, by place
  int anger = 0;            // of the player's first hero
  int extra_mana = 0;       // the player's, in his first turn
  bool ducks = false;
  std::vector<int> mine;    // cards: the opening hand, then the first that are drawn
  std::vector<int> theirs;  // the same, and they have no others

  static constexpr int kCount = 4;
  static const Act& Of(int level);
  /// For whoever begins it once more: weaker rivals, and his first hero gets angry sooner.
  Act Again(int times) const;
};

/// Player and rival of an act, in this order. The player plays with the row's own cards, whatever he has.
/// False when there is no such act.
bool CastOf(const Tables& tables, int level, std::array<Room::Guest, 2>& guests);

/// The battle as an act begins.
Battle BeginAct(const Rules& rules, const Act& act, const std::array<Lineup, 2>& lineups, uint64_t seed);

}  // namespace sandbox::battle
