#pragma once

#include "model/main_ui_model.h"
#include "model/player_events.h"

namespace Game {

/// Opens the lobby's screens and begins a game: `Singleton<MainUIController>`.
class MainUIController {
 public:
  // Bus events.
  static constexpr auto OnMatchingEvent = kMatching;
  static constexpr auto OnUnLockFuncEvent = kFunctionOpened;

  /// The lobby itself; it takes the place of every other layer.
  void ShowMainUILayout();
  /// What the start button does in the chosen mode.
  void OnEnterGameScene();
  /// A standard or ranked match begins with the lineup.
  void OnEnterTeamLineupChoose();
};

}  // namespace Game
