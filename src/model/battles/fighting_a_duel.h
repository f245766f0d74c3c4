#pragma once

#include <memory>
#include <string>

namespace Protocol {
class BattleRecord;
class FightingADuel;
}  // namespace Protocol

namespace Game {

/// A battle of two players as others hear of it: in posts, and by the code that lets them watch it.
struct FightingADuelModel {
  using Duel = std::shared_ptr<const Protocol::FightingADuel>;

  /// One of the battles that a profile lists, told from the side of `viewer`.
  static Duel OfRecord(const Protocol::BattleRecord& record, int viewer);
  /// What one sends to a friend: the code, and who played. Empty when the battle cannot be watched.
  static std::string GenerateALink(const Protocol::FightingADuel& duel);
};

}  // namespace Game
