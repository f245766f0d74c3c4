/*
 * Opens the lobby's layers and begins a game in the chosen mode. The controller has no fields: the
 * mode lives in MainUIModel::CurrentSelectLobby, written by ShowMainUILayout(mode) and read again
 * when a game starts. Normal goes through the choice of a lineup and sends request 1443 from its
 * callback, Rank sends that request at once, and Arena is left to PeakController. The other doors
 * just pass on to a layer or a helper.
 */
#include "lobby/main_ui_controller.h"

#include "arena/new_arena_controller.h"
#include "arena/peak_controller.h"
#include "cards/lineup/team_lineup_controller.h"
#include "engine/core/log.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "lobby/service/score_in_market.h"
#include "model/player/reports.h"
#include "ui/dialogs/doors.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

void MainUIController::ShowMainUILayout() {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Main_Prefab, LayerKind::RootScreen);
}

void MainUIController::ShowMainUILayout(MainUIModel::PVPType mode) {
  Singleton<MainUIModel>::Ref().CurrentSelectLobby = mode;  // all who hear of it ask for it
  MessageCenter::DispatchMessage(OnSelectLobbyTypeEvent, static_cast<int>(mode));
}

// ---------------------------------------------------------------- doors

void MainUIController::OnShowSelectLobbyDialog() {
  LayerManager::ShowLayer(LayerType::UI_MainLobbyType_Dialog_Prefab, LayerKind::Screen);
}

void MainUIController::OnShowShopLayer() {
  ShowShop();
}

void MainUIController::OnShowCardPool(int drawShopId) {
  ShowDraws(drawShopId);
}

void MainUIController::OnShowCollect() {
  ShowCollection();
}

void MainUIController::OnShowGotoMarketDialog(Action gotoAction, Action callback) {
  // Nothing is called here: both actions travel in the bundle, and the layer finds them under the
  // two keys of UILobbyMainScoreDialog.
  LayerManager::ShowLayer(LayerType::ScoreInMarketLayer, LayerKind::PopUp,
                          Bundle()
                              .Put(UILobbyMainScoreDialog::kCloseAction, std::move(callback))
                              .Put(UILobbyMainScoreDialog::kGotoMarketAction, std::move(gotoAction)));
}

void MainUIController::OnShowLobbyTips(MainUIModel::PVPType mode) {
  // Indexed by the number of the mode, so the order must follow PVPType. A new mode needs its
  // entry at the matching place.
  static constexpr std::string_view kRules[] = {"UI_Lobby_PVP_Idle_Info", "UI_Lobby_PVP_WheelSel_Info",
                                                "UI_Lobby_PVP_PeakRank_Info"};
  const auto place = static_cast<size_t>(mode);
  // The cast turns a negative mode into a huge number, so this one check covers both ends; with
  // three entries only 0 to 2 pass.
  if (place >= std::size(kRules)) return;
  // The key itself names the title and the key with "Content" the text: UI_Lobby_PVP_Idle_Info and
  // UI_Lobby_PVP_Idle_InfoContent.
  UITools::ShowScrollDialog(LanguageMgr::LanguageUI(kRules[place]),
                            LanguageMgr::LanguageUI(std::string(kRules[place]) + "Content"));
}

// ---------------------------------------------------------------- a game

void MainUIController::OnEnterGameScene() {
  const auto mode = Singleton<MainUIModel>::Ref().CurrentSelectLobby;
  static constexpr std::string_view kNames[] = {"Normal", "Arena", "Rank"};
  const auto place = static_cast<size_t>(mode);
  // A mode outside the table is logged with an empty name instead of being read past the end.
  engine::LogUsual("OnEnterGameScene curLobbyType:{}", place < std::size(kNames) ? kNames[place] : "");
  NewArenaController& arena = Singleton<NewArenaController>::Ref();
  switch (mode) {
    case MainUIModel::PVPType::Normal:
      // This returns as soon as the choice of a lineup is open, so the report below counts the
      // press of the start button, not a match that has begun.
      OnEnterTeamLineupChoose();
      ReportDoing(Constant::EnumGameModelType::StandardModeMatch);
      break;
    case MainUIModel::PVPType::Rank:
      // Ranked games skip the lineup screen and ask for a match directly.
      arena.OnReq1443(NewArenaModel::MatchType::BeginMatch, PVP::BattleType::Ranking);
      ReportDoing(Constant::EnumGameModelType::RankMatch);
      break;
    case MainUIModel::PVPType::Arena:
      Singleton<PeakController>::Ref().RotationStarButtonFunc();
      ReportDoing(Constant::EnumGameModelType::ArenaMatch);
      break;
    // An unknown mode starts nothing and reports nothing.
    default:
      break;
  }
}

void MainUIController::OnEnterTeamLineupChoose() {
  const auto mode = Singleton<MainUIModel>::Ref().CurrentSelectLobby;
  const int type = MainUIModel::GetBattleTypeFromLobbyType(mode);
  // Zero means that this mode has no battle type to ask for, so no screen opens either.
  if (type == 0) return;
  // Holds the type by value: the dialog may call it long after this method has returned, and a
  // later change of mode must not alter the request.
  const auto match = [type] {
    Singleton<NewArenaController>::Ref().OnReq1443(NewArenaModel::MatchType::BeginMatch,
                                                   static_cast<PVP::BattleType>(type));
  };
  // Without the screen to choose one, the lineup in use fights.
  if (LayerType::TeamLineupChooseDialog.Path().empty()) return match();
  // The first callback begins the match, the second runs when the player goes back and closes the
  // dialog through OnViewWillDismiss.
  TeamLineupController::ShowTeamLineupChooseDialog(mode == MainUIModel::PVPType::Normal
                                                       ? TeamLineupModel::TeamLineupChooseType::PreGroup
                                                       : TeamLineupModel::TeamLineupChooseType::Peak,
                                                   match, [this] { OnViewWillDismiss(); });
}

void MainUIController::OnViewWillDismiss() {
  ReportStep(1206);
  LayerManager::Close(LayerType::TeamLineupChooseDialog);
}

}  // namespace Game
