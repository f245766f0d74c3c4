/*
 * Shows a scrolling list of log lines in a dialog and lets them be switched, cleared or copied.
 * One static flag picks the source: GetLog and Count both consult it, so a row and the count
 * belong to the same log. ShowRows builds the list, and each row fetches its own text through
 * GetLog while it is being filled. The flag and the battle lines are static, so they outlive a
 * single dialog.
 */
#include "battle/around/fight_log_layer.h"

#include <algorithm>

#include "engine/services/device.h"
#include "foundation/app_info.h"
#include "foundation/sys_log_manager.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(LogItem)
DESCRIBED(FightLogLayer)

namespace {

const ShotOf kFightLogShot("UI_FightLogLayer_Prefab", [] {
  FightLogLayer::IsShowSysLog = true;
  for (int turn = 1; turn <= 9; ++turn) {
    SysLogManager::SysLogList.push_back("OnRsp1112...");
    SysLogManager::SysLogList.push_back(
        "Choice of cards: nothing is offered to 10001, so the battle goes on without "
        "it, and this line is long enough to need a second one");
  }
  LayerManager::ShowLayer(LayerType::FightLogLayer, LayerKind::PopUp);
});

}  // namespace

void LogItem::OnUpdateItem(int index) {
  TextMsg->SetText(FightLogLayer::GetLog(index));
  // Measured after SetText, since the preferred width follows from the text just set.
  Object().SetWidth(TextMsg->PreferredWidth());
}

std::string FightLogLayer::GetLog(int index) {
  if (IsShowSysLog) return SysLogManager::GetLog(index);
  // An index past the end gives an empty string. OnEnter sizes the list by the longer of the two
  // logs, so a row can ask for more than this one holds.
  return index >= 0 && index < static_cast<int>(LogDataList.size()) ? LogDataList[static_cast<size_t>(index)]
                                                                    : "";
}

int FightLogLayer::Count() {
  return IsShowSysLog ? SysLogManager::GetLogMaxNum() : static_cast<int>(LogDataList.size());
}

void FightLogLayer::ClearLogData(bool IsClearSystemLog) {
  LogData.clear();
  LogDataList.clear();
  if (IsClearSystemLog) SysLogManager::ClearLog();
}

void FightLogLayer::Awake() {
  BaseDialogLayer::Awake();
  TextMsg->SetText(LogData);
}

void FightLogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  if (AppInfo::IsDebug()) SysLogManager::Collect();
  ShowRows(static_cast<int>(std::max(LogDataList.size(), SysLogManager::SysLogList.size())));
}

void FightLogLayer::ShowRows(int count) {
  LogView->InitListView(count, [](engine::ListView& list, int index) {
    engine::Object* row = list.NewItem("Item");
    // A missing row, or one without a LogItem, is handed back unfilled.
    if (auto* item = row ? row->Get<LogItem>() : nullptr) item->OnUpdateItem(index);
    return row;
  });
}

void FightLogLayer::SwitchSysLog() {
  IsShowSysLog = !IsShowSysLog;
  ShowRows(Count());
}

void FightLogLayer::ClearLog() {
  ClearLogData(true);
  TextMsg->SetText("");
  ShowRows(0);
}

void FightLogLayer::Copy() {
  std::string all;
  // Copies whichever log the flag selects; every line ends in a newline, the last one too.
  for (int i = 0; i < Count(); ++i) all += GetLog(i) + "\n";
  engine::Device::SetClipboard(all);
}

}  // namespace Game
