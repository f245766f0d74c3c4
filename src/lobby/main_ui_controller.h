#pragma once

#include "model/main_ui_model.h"

namespace Game {

/// Opens the lobby's screens and begins a game: `Singleton<MainUIController>`.
class MainUIController {
 public:
  // Bus events.
  /// Int match type (NewArenaModel::MatchType), int battle type, bool: a battle was found already.
  static constexpr const char* OnMatchingEvent = "MainUIController.OnMatchingEvent";
  static constexpr const char* OnUnLockFuncEvent = "MainUIController.OnUnLockFuncEvent";  // int function

  /// The lobby itself; it takes the place of every other layer.
  void ShowMainUILayout();
  /// What the start button does in the chosen mode.
  void OnEnterGameScene();
  /// A standard or ranked match begins with the lineup.
  void OnEnterTeamLineupChoose();
};

}  // namespace Game
