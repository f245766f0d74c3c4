#pragma once

#include "foundation/base_model.h"
#include "foundation/extra.h"
#include "protocol/battle_type.h"

namespace Game {

struct Cfg_Rank_JsonData;

/// The ladders of ranks: `Singleton<MatchLevelModel>`.
class MatchLevelModel : public BaseModel {
 public:
  static constexpr Extra<int> BattleTypeKey{"BattleType"};  // tells a screen whose ranks it shows
  // The modes that have ranks, as tables and records count them.
  static constexpr int kStandard = static_cast<int>(PVP::BattleType::Standard);
  static constexpr int kRanked = static_cast<int>(PVP::BattleType::Ranking);

  struct RankData {
    const Cfg_Rank_JsonData* cfgData = nullptr;  // the rank reached; none for a mode without ranks
    int needPoint = 0;                           // points that it spans; 0: the highest
    int currPoint = 0;                           // reached in it, from 1
  };
  /// `mode`: a battle type.
  static RankData GetRankDataFromPoint(int point, int mode);
};

}  // namespace Game
