#pragma once

#include <vector>

namespace Protocol {
class Player;
class response1444;
}  // namespace Protocol

namespace sandbox {

class SavedAccount;
class Tables;

/// A battle as an account remembers it.
struct PlayedBattle {
  int type = 0;  // a battle type: 5 standard, 7 ranked
  bool won = false;
  int felled = 0;                             // heroes of the other side
  bool first_win = false;                     // of the day
  int now = 0;                                // by the world's clock
  std::vector<int> heroes, equipment, items;  // with which he has played; a draft also lends some
};

/// The only door for results of battles: stars, points, records, coins and applause. Fills all of the result
/// that concerns the account.
void Played(SavedAccount& account, const Tables& tables, const PlayedBattle& battle,
            Protocol::response1444& result);

/// Cards of older accounts have lost their records of single seasons, and took drafts for other battles. What
/// they have won is known; how often they have lost is concluded from his latest battles.
void RecallWins(Protocol::Player& player, int season);

/// For a result that is told late: all totals become those of now.
void BringUpToDate(Protocol::response1444& result, const Protocol::Player& player, const Tables& tables);

}  // namespace sandbox
