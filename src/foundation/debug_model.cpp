#include "foundation/debug_model.h"

#include "foundation/message_center.h"

namespace Game {

bool DebugModel::Set(bool& field, bool show) {
  if (field == show) return false;
  field = show;
  if (RefreshBattle) RefreshBattle();
  return true;
}

void DebugModel::SetIsShowBattleUI(bool show) {
  if (Set(ms_IsShowBattleUI, show)) MessageCenter::DispatchMessage(DebugModel::ShowBattleUIChange);
}

void DebugModel::SetIsShowFPS(bool show) {
  if (ms_IsShowFPS == show) return;
  ms_IsShowFPS = show;
  MessageCenter::DispatchMessage(DebugModel::ShowFPSChange);
}

}  // namespace Game
