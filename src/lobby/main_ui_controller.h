#pragma once

#include "model/player/main_ui_model.h"
#include "model/player/player_events.h"
#include "model/player/red_point_events.h"
#include "ui/stack/bundle.h"

namespace Game {

/// Opens the lobby's screens and begins a game: `Singleton<MainUIController>`.
class MainUIController {
 public:
  // Bus events.
  static constexpr auto OnMatchingEvent = kMatching;
  static constexpr auto OnUnLockFuncEvent = kFunctionOpened;
  static constexpr auto OnSelectLobbyTypeEvent = kLobbyTypeChosen;
  static constexpr auto OnCreateMainUIRedPointEvent = kRedPointsCounted;

  /// The lobby itself; it takes the place of every other layer.
  void ShowMainUILayout();
  /// The open lobby changes to this mode.
  void ShowMainUILayout(MainUIModel::PVPType mode);

  // Its doors.
  void OnShowSelectLobbyDialog();  // of the modes
  void OnShowShopLayer();
  void OnShowCardPool(int drawShopId = 0);  // the draws, scrolled to this pool
  void OnShowCollect();
  /// Whether he would rate the game in its store.
  void OnShowGotoMarketDialog(Action gotoAction, Action callback);
  /// The rules of a mode.
  void OnShowLobbyTips(MainUIModel::PVPType mode);

  /// What the start button does in the chosen mode.
  void OnEnterGameScene();
  /// A standard or ranked match begins with the lineup.
  void OnEnterTeamLineupChoose();
  /// He went back from there.
  void OnViewWillDismiss();
};

}  // namespace Game
