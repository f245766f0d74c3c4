#pragma once

#include <memory>
#include <string>

namespace Protocol {
class FightingADuel;
}

namespace Game {

/// A battle of two players as others hear of it: in posts, and by the code that lets them watch it.
struct FightingADuelModel {
  using Duel = std::shared_ptr<const Protocol::FightingADuel>;

  /// The battle that has just ended, told from the player's side.
  static Duel OfThisBattle();
  /// What one sends to a friend: the code, and who played. Empty when the battle cannot be watched.
  static std::string GenerateALink(const Protocol::FightingADuel& duel);
};

}  // namespace Game
