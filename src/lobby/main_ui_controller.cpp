#include "lobby/main_ui_controller.h"

#include "arena/new_arena_controller.h"
#include "engine/core/log.h"
#include "foundation/singleton.h"
#include "lobby/player_controller.h"
#include "ui/stack/layer_manager.h"

namespace Game {

void MainUIController::ShowMainUILayout() {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Main_Prefab,
                          Intent::ACTION_ROOT_LAYER | Intent::ACTION_MASK_ALL);
}

void MainUIController::OnEnterGameScene() {
  const auto mode = Singleton<MainUIModel>::Ref().CurrentSelectLobby;
  engine::LogWarning("OnEnterGameScene curLobbyType:{}", static_cast<int>(mode));
  NewArenaController& arena = Singleton<NewArenaController>::Ref();
  PlayerController& player = Singleton<PlayerController>::Ref();
  switch (mode) {
    case MainUIModel::PVPType::Normal:
      OnEnterTeamLineupChoose();
      player.OnReq1605(Constant::EnumGameModelType::StandardModeMatch);
      break;
    case MainUIModel::PVPType::Rank:
      arena.OnReq1443(NewArenaModel::MatchType::BeginMatch, PVP::BattleType::Ranking);
      player.OnReq1605(Constant::EnumGameModelType::RankMatch);
      break;
    default:
      break;
  }
}

void MainUIController::OnEnterTeamLineupChoose() {
  const int type = MainUIModel::GetBattleTypeFromLobbyType(Singleton<MainUIModel>::Ref().CurrentSelectLobby);
  if (type == 0) return;
  // The lineup in use fights.
  Singleton<NewArenaController>::Ref().OnReq1443(NewArenaModel::MatchType::BeginMatch,
                                                 static_cast<PVP::BattleType>(type));
}

}  // namespace Game
