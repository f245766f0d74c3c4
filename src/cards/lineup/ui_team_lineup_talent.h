#pragma once

#include <memory>

namespace Game {

struct BaseCard;

/// The talent that a hero uses in the current lineup: lets the player choose it, learn others and forget
/// them. A choice is saved at once.
struct UITeamLineupTalent {
  static void ShowTalentDialog(const std::shared_ptr<BaseCard>& baseCard);
};

}  // namespace Game
