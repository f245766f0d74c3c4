#pragma once

#include <string>
#include <vector>

namespace Protocol {
class Player;
class Ranking;
}  // namespace Protocol

namespace sandbox {

class Tables;

/// The rank of so many points in the ladder of a battle type, from 1.
int RankFor(const Tables& tables, int battle_type, int points);
/// What a player has reached there in this season.
int RankIn(int battle_type, const Protocol::Player& player);
/// As the ranks show them: whoever has no point yet has his first star.
int StarsFor(const Protocol::Ranking& season);

/// What a rank brings in one of the months.
struct RankReward {
  int id, award;  // rows of Cfg_RankReward_Json and Cfg_Award_Json
  int rank, points;
};
std::vector<RankReward> RankRewards(const Tables& tables, int battle_type, int month);
/// Reached in this season and not taken yet.
std::vector<RankReward> RewardsLeft(const Tables& tables, int battle_type, const Protocol::Ranking& season);
/// For the rank in which the season before ended, as long as nobody has taken it; a row of Cfg_Award_Json, or
/// 0.
int PrizeLeft(const Tables& tables, int battle_type, const Protocol::Ranking& season);

}  // namespace sandbox
