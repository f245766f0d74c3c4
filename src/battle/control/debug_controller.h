#pragma once

namespace Game {

/// What the menu of a battle does: `Singleton<DebugController>`. Whatever ends the battle asks first.
class DebugController {
 public:
  void OnClickExit();       // gives up
  void OnClickExitWatch();  // leaves somebody else's battle
  void OnExitTrialMode();

  void OnClickWin();  // debug builds only
  void ShowFightLog();

  // For DebugModel, when its switches change.
  void DispatchShowFPS();
  void DispatchShowBattleUIChange();
};

}  // namespace Game
