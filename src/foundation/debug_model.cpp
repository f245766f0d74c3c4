/*
 * Stores the display switches and reports real changes only: battle parts through the
 * RefreshBattle callback, the other two as messages.
 */
#include "foundation/debug_model.h"

#include "foundation/message_center.h"

namespace Game {

void DebugModel::Set(bool& field, bool show, Shown what) {
  if (field == show) return;
  // Stored before the callback, which can then read the new state.
  field = show;
  if (RefreshBattle) RefreshBattle(what);
}

void DebugModel::SetIsShowBattleUI(bool show) {
  if (ms_IsShowBattleUI == show) return;
  ms_IsShowBattleUI = show;
  MessageCenter::DispatchMessage(DebugModel::ShowBattleUIChange);
}

void DebugModel::SetIsShowFPS(bool show) {
  if (ms_IsShowFPS == show) return;
  ms_IsShowFPS = show;
  MessageCenter::DispatchMessage(DebugModel::ShowFPSChange);
}

}  // namespace Game
