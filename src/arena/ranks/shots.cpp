// How the ladder of a season is shown for its pictures.

#include "arena/new_arena_controller.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/battles/match_level_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

void Climb(int score, int taken) {
  Protocol::Ranking season;
  season.set_month("2026-12");
  season.set_score(score);
  season.set_maxscore(score);
  season.set_rank(score >= 23 ? 6 : 3);
  season.set_nextseasonendtime(static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime()) + 9 * 86400 +
                               8 * 3600 + 60);
  for (int rank = 1; rank <= taken; ++rank) season.add_seasonrewards()->set_index(51200 + rank);
  Singleton<NewArenaModel>::Ref().ParseStandard(season);
  LayerManager::ShowLayer(LayerType::UI_RankDes_Dialog_Prefab, LayerKind::DialogTapOutside,
                          Bundle().Put(MatchLevelModel::BattleTypeKey, MatchLevelModel::kStandard));
}

const ShotOf kLadder("UI_RankDesTips_Prefab", [] { Climb(10, 2); });
const ShotOf kTop("ranks.top", [] { Climb(25, 5); });

}  // namespace

}  // namespace Game
