#pragma once

#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "foundation/extra.h"
#include "model/offers/active_task_model.h"
#include "model/offers/task_events.h"
#include "net/connection_events.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// The season ticket's tasks of the day, the week and the month. "taskTypeTabName" says with which it begins.
class UILobbyTaskLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<int> taskTypeTabName{"taskTypeTabName"};
  static constexpr const char* kRow = "UI_Lobby_BattlePassTaskItem_Prefab";

  void OnEnter(const IntentPtr& intent) override;
  void Start() override;

  void OnClickTaskType(engine::Toggle* toggle);
  void OnClickClose() { CloseSelf(); }

 private:
  using ActiveType = ActiveTaskModel::ActiveType;

  void Ask();
  void Refresh();
  void ShowTimeLeft(int64_t next);
  void BindRedPoints();
  void ForgetNew() const;  // the player sees this tab's tasks now
  void OnTaskDone();
  engine::Routine RefreshSoon();

  engine::Ref<engine::ListView> TaskList;
  engine::Ref<engine::Text> TextTime;
  engine::Ref<engine::Object> EmptyObj;
  std::vector<engine::Ref<engine::Toggle>> Tabs;  // day, week, month
  std::vector<engine::Ref<engine::Object>> RedPointTrans;

  ActiveType _curTaskType = ActiveType::Day;

  DESCRIBE(UILobbyTaskLayer, BaseDialogLayer, FIELDS(TaskList, TextTime, EmptyObj, Tabs, RedPointTrans),
           METHODS(OnClickTaskType, OnClickClose),
           EVENTS(Refresh, kWarOrderTasksTold, OnTaskDone, kWarOrderTaskDone, Ask, kReconnected))
};

}  // namespace Game
