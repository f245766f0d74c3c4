#pragma once

#include <vector>

#include "model/cards/team_lineup_model.h"

namespace Protocol {
class FightingADuel;
class Peak;
}  // namespace Protocol

namespace Game {

/// A lineup to look at, the player's own or anybody's. LineupBoard draws it. 0 is nothing everywhere: an
/// empty place, a level that nobody has told.
struct ShownLineup {
  struct Hero {
    int id = 0, level = 0, skin = 0, talent = 0;
    int equipment = 0, equipmentLevel = 0;
  };
  std::vector<Hero> heroes;  // in their places
  std::vector<int> items;
  bool isMine = false;  // of the player's collection: stars and tasks belong to it

  ShownLineup() = default;
  explicit ShownLineup(const TeamLineupModel::TeamLineup& lineup);
  explicit ShownLineup(const TeamLineupModel::LineUpInfo& lineup);
  /// A side of the draft.
  explicit ShownLineup(const Protocol::Peak& side);
  enum class Side { Publisher, Reviewer };
  ShownLineup(const Protocol::FightingADuel& duel, Side side);
};

}  // namespace Game
