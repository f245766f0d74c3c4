/*
 * Shows the season's tasks for one period at a time, with the time left until they reset. The
 * chosen tab is kept in _curTaskType, which is at once the tab's index, the index of the reset
 * time and the key of the task list. Start sends a request whose answer sets up the red points;
 * the rows are drawn by Refresh from what ActiveTasks() holds, on entry, on a tab change and on
 * the events bound in DESCRIBE.
 */
#include "shop/ticket/ui_lobby_task_layer.h"

#include <algorithm>
#include <string_view>

#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "shop/active_task_controller.h"
#include "shop/ticket/active_task_item.h"
#include "ui/parts/object_tools.h"
#include "ui/parts/red_point_controller.h"

namespace Game {

DESCRIBED(UILobbyTaskLayer)

namespace {

// In the order of RedPointTrans, since BindRedPoints pairs the two by index.
constexpr std::string_view kPlaces[] = {RedPointConst::taskDay, RedPointConst::taskWeek,
                                        RedPointConst::taskMonth};

}  // namespace

void UILobbyTaskLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const int first = intent ? intent->Extras().Get(taskTypeTabName) : 0;
  // The number comes from the caller and indexes Tabs on the next line, so it is brought into
  // range: with three tabs, 7 becomes 2 and -1 becomes 0.
  _curTaskType = static_cast<ActiveType>(std::clamp(first, 0, static_cast<int>(Tabs.size()) - 1));
  Tabs[static_cast<size_t>(_curTaskType)]->SetOnSilently(true);
  Refresh();
}

void UILobbyTaskLayer::Start() {
  BaseDialogLayer::Start();
  Ask();
}

void UILobbyTaskLayer::Ask() {
  Singleton<ActiveTaskController>::Ref().OnReq2068({this, [this] {
                                                      BindRedPoints();
                                                      ForgetNew();
                                                    }});
}

void UILobbyTaskLayer::BindRedPoints() {
  for (size_t i = 0; i < RedPointTrans.size() && i < std::size(kPlaces); ++i)
    RedPointController::CreateRedPoint(RedPointTrans[i].Get(), kPlaces[i]);
}

void UILobbyTaskLayer::ForgetNew() const {
  if (!Singleton<RedPointModel>::Ref().GetRedPosListFromType(RedPosType::BattlePassTask).empty())
    RedPointController::OnSyncStateRedPosProto(RedPosType::BattlePassTask, static_cast<int>(_curTaskType));
}

void UILobbyTaskLayer::OnClickTaskType(engine::Toggle* toggle) {
  // A toggle that was switched off is ignored, so only the newly chosen one sets the type, through
  // the number in its GameObjectData.
  const auto* data = toggle && toggle->IsOn() ? toggle->Get<GameObjectData>() : nullptr;
  if (!data) return;
  _curTaskType = static_cast<ActiveType>(data->IntValue);
  Refresh();
  ForgetNew();
}

void UILobbyTaskLayer::Refresh() {
  if (!ActiveTasks().curActiveTask) return;
  ShowTimeLeft(ActiveTasks().curActiveTask->nextTaskResetTime[static_cast<size_t>(_curTaskType)]);
  const auto& kinds = ActiveTasks().curActiveTask->warOrderTaskDic;
  const auto tasks = kinds.find(_curTaskType);
  // A type without an entry is treated like one with an empty list.
  EmptyObj->SetActive(tasks == kinds.end() || tasks->second.empty());
  engine::FillList<ActiveTaskItem>(
      *TaskList, tasks == kinds.end() ? std::vector<ActiveTaskModel::WarOrderTask>() : tasks->second,
      [](ActiveTaskItem& row, const ActiveTaskModel::WarOrderTask& task) { row.OnInit(task); }, kRow);
  TaskList->ScrollToStart();
}

void UILobbyTaskLayer::ShowTimeLeft(int64_t next) {
  int days = 0, hours = 0, minutes = 0;
  TimeTools::Convert(next, days, hours, minutes);
  const auto words = [](const char* key, int number) { return Format(LanguageMgr::LanguageUI(key), number); };
  // Only the largest unit above zero is shown: 2 days 5 hours gives 2 with the days text, 0 days 3
  // hours gives 3 with the hours text, and no time left gives 0 minutes.
  TextTime->SetText(days > 0    ? words("UI_Lobby_BattlePassTask_Prefab_5", days)
                    : hours > 0 ? words("UI_Lobby_BattlePassTask_Prefab_6", hours)
                                : words("UI_Lobby_BattlePassTask_Prefab_8", minutes));
}

void UILobbyTaskLayer::OnTaskDone() {
  if (ActiveTasks().GetTaskRedNumLocal() == 0)
    RedPointController::OnSyncStateRedPosProto(RedPosType::BattlePassTaskAward, 0);
  Run(RefreshSoon());
}

engine::Routine UILobbyTaskLayer::RefreshSoon() {
  co_await engine::RealSeconds(1);  // while its applause flies
  // Reads _curTaskType after the wait, so a tab chosen meanwhile is the one redrawn.
  Refresh();
}

}  // namespace Game
