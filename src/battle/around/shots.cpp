// How the screens around a battle are shown for their pictures.

#include "app/battle_samples.h"
#include "arena/new_arena_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "foundation/singleton.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

/// The end of a practice battle.
void Result(bool won) {
  BeginSampleBattle();
  PvpSceneModel& battle = Singleton<PvpSceneModel>::Ref();
  Protocol::GameResult result;
  (*result.mutable_excas())[720] = 85;
  result.set_killroles(won ? 4 : 2);
  result.set_wingold(won ? 200 : 40);
  result.set_firstwingold(won ? 60 : 0);
  result.set_battlebonusgold(won ? 40 : 0);
  if (!won)
    for (const int fallen : {0, 1, 3}) battle.GetMyTeam()->Roles[fallen]->SetStatus(PVP::RoleStatus::Die);
  battle.SetBattleGameResult(result, {});
  battle.SetBattleResult(won, false, PVP::BattleType::Training);
  PVP::Stage::Screens().Show(PVP::Screen::Result,
                             {{"IsWin", won}, {"BattleType", static_cast<int>(PVP::BattleType::Training)}});
}

const ShotOf kMatching("UI_Lobby_Match_Prefab",
                       [] { NewArenaController::ShowPVPMatchLayer(PVP::BattleType::Standard); });
const ShotOf kVictory("UI_Battle_ResultLayer_Prefab", [] { Result(true); }, 4);
const ShotOf kDefeat("battle.defeat", [] { Result(false); }, 4);

}  // namespace

}  // namespace Game
