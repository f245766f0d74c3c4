/*
 * Turns a total of points into the rank reached, the points up to the next rank and the position
 * within it, where the threshold counts as 1.
 */
#include "model/battles/match_level_model.h"

#include "config/rank_tables.h"

namespace Game {

MatchLevelModel::RankData MatchLevelModel::GetRankDataFromPoint(int point, int mode) {
  const auto* ladders = Cfg_Rank_JsonReader::Get<Cfg_Rank_JsonReader>();
  if (!ladders) return {};
  const auto [reached, next] = ladders->GetRankTotalPoint(point, mode);
  if (!reached || !next) return {};
  return {reached, next->totalPoint - reached->totalPoint, point - reached->totalPoint + 1};
}

}  // namespace Game
