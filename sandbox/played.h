#pragma once

#include <vector>

namespace Protocol {
class Player;
class response1444;
}  // namespace Protocol

namespace sandbox {

class Tables;

/// A battle as an account remembers it.
struct PlayedBattle {
  int type = 0;  // a battle type: 5 standard, 7 ranked
  bool won = false;
  int felled = 0;                      // heroes of the other side
  bool first_win = false;              // of the day
  int now = 0;                         // by the world's clock
  std::vector<int> heroes, equipment;  // his own
};

/// The only door for results of battles: stars, points, records, coins and applause. Fills all of the result
/// that concerns the account.
void Played(Protocol::Player& player, const Tables& tables, const PlayedBattle& battle,
            Protocol::response1444& result);

/// For a result that is told late: all totals become those of now.
void BringUpToDate(Protocol::response1444& result, const Protocol::Player& player, const Tables& tables);

}  // namespace sandbox
