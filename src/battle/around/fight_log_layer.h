#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// One line of the log; as wide as its text.
struct LogItem : engine::ListItem {
  void OnUpdateItem(int index) override;

  engine::Ref<engine::Text> TextMsg;
  DESCRIBE(LogItem, ListItem, FIELDS(TextMsg))
};

/// What testers may read: the log of the battle, or that of the whole client.
class FightLogLayer : public BaseDialogLayer {
 public:
  inline static bool IsShowSysLog = false;  // stays as it was chosen
  inline static std::string LogData;        // stands above the lines
  inline static std::vector<std::string> LogDataList;

  /// The battle's own lines are not kept.
  static void AddFightLog(std::string_view) {}
  static std::string GetLog(int index);
  static void ClearLogData(bool IsClearSystemLog);

  void Awake() override;
  void OnEnter(const IntentPtr& intent) override;
  void SwitchSysLog();
  void ClearLog();
  void Copy();  // to the clipboard
  void Close() { CloseSelf(); }

 private:
  static int Count();
  void ShowRows(int count);

  engine::Ref<engine::Text> TextMsg;
  engine::Ref<engine::ListView> LogView;

  DESCRIBE(FightLogLayer, BaseDialogLayer, FIELDS(TextMsg, LogView),
           METHODS(SwitchSysLog, ClearLog, Copy, Close))
};

}  // namespace Game
