// How the star road is shown for its pictures.

#include "arena/new_arena_controller.h"
#include "config/rank_tables.h"
#include "foundation/singleton.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

/// With so many stars; all rewards up to the first one that waits have been taken.
void Walk(int stars, int waiting) {
  Protocol::NewArena road;
  road.set_stars(stars);
  road.set_starlv(1);
  for (const auto& [id, step] : Cfg_ArenaStarTotal_JsonReader::DataInFile()) {
    if (step.totalStar <= stars) road.set_starlv(std::max(road.starlv(), step.lv));
    if (!step.awardCode) continue;
    Protocol::ArenaReward& reward = *road.add_rewards();
    reward.set_awardcode(step.awardCode);
    reward.set_receivestate(step.totalStar > stars ? -1 : step.lv >= waiting ? 0 : 1);
  }
  Singleton<NewArenaModel>::Ref().ParseNewArena(road);
}

const ShotOf kRoad("UI_Lobby_PVPNew_StarRewardLayer_Prefab", [] {
  Walk(23, 7);
  NewArenaController::ShowNewArenaStarRewardLayer();
});
const ShotOf kBegin("road.begin", [] {
  Walk(4, 2);
  NewArenaController::ShowNewArenaStarRewardLayer();
});

}  // namespace

}  // namespace Game
