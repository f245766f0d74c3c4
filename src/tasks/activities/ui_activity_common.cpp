/*
 * Draws the page of an activity, whose tasks are spread over tabs, and the rows on it. OnEnter
 * takes the activity from the bundle, a tab sets curIndex, and CreateListView builds the rows of
 * that page. A row clears itself, then takes its look from the status of its task and the dates on
 * which it is open. Taps on a row go to ActiveTaskController; when the message of a taken award
 * comes, the page finds its activity again and redraws.
 */
#include "tasks/activities/ui_activity_common.h"

#include <algorithm>

#include "cards/lineup/team_lineup_controller.h"
#include "config/guide_tables.h"
#include "config/item_tables.h"
#include "config/split.h"
#include "config/task_tables.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "shop/active_task_controller.h"
#include "ui/dialogs/doors.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UIActivityCommonTaskItem)
DESCRIBED(UIActivityCommon)

namespace {

using Status = ActivityModel::ActivityStatus;
using Opening = ActivityModel::ActivityOpnSta;
constexpr int kBattle = 18;  // a condition: the activity's own battle

/// What the guide says.
enum Occasion { kSomethingToDo = 1001, kSomethingToTake = 1002, kAllDone = 1003, kTaken = 3001 };

std::string Word(const char* key) {
  return LanguageMgr::LanguageUI(key);
}

/// An empty name leaves the template's own picture.
void SetOwnPicture(const engine::Ref<engine::Image>& image, const std::string& key) {
  if (!key.empty()) SetPicture(image, key);
}

// Place 0 is the first item of the award, any other place the second. The result is null if the
// award or the item has no row; count may have been written even then, so look at the result
// first.
const Cfg_Item_JsonData* ItemOf(int awardId, int place, int* count = nullptr) {
  const auto* award = Cfg_Award_JsonReader::GetConfig(awardId);
  if (!award) return nullptr;
  if (count) *count = place == 0 ? award->itemNum1 : award->itemNum2;
  return Cfg_Item_JsonReader::GetConfig(place == 0 ? award->itemId1 : award->itemId2);
}

}  // namespace

// ---------------------------------------------------------------- a task

void UIActivityCommonTaskItem::OnInitUIPath(const Cfg_EventConfig_JsonData* event) {
  // Has to run before SetTaskStats, which reads the pictures from this row. A null event is logged
  // and the usual pictures serve instead.
  _eventCfg = event;
  if (!event) engine::LogError("Init EventConfig is fail!!!");
}

void UIActivityCommonTaskItem::SetTaskStats(const ActivityModel::ActivityTask& task) {
  // Clears what an earlier task left in the row. It also zeroes _awardId, so the id must be set
  // after it, and before SetTaskStatus, where a lock may zero it again.
  Reset();
  _taskData = task;
  _awardId = task.taskCfg ? task.taskCfg->awardID : 0;
  SetTaskStatus();
}

void UIActivityCommonTaskItem::Reset() {
  for (const auto& part : {SkinMark, SkinMark2, LockObj, ChallengeObj, GlowObj, TakeObj})
    part->SetActive(false);
  AwardPanel->SetActive(true);
  ImgStamp->Object().SetActive(false);
  TextChallenge->SetText(Word("UI_CommonActivity_Tip06"));
  for (const auto& text : {TextTask, TextProgress, TextEnd, TextTime, TextLock}) text->SetText("");
  _awardId = 0;
  // Only SetNoneStatus turns this off, so finished and claimable tasks count as open whatever
  // their dates say.
  _taskIsOpen = true;
  Photo->SetActive(false);
}

void UIActivityCommonTaskItem::SetTaskStatus() {
  const bool is_battle = _taskData.taskCfg && _taskData.taskCfg->conType == kBattle;
  // The event's own picture comes first; an empty name falls back to the usual one.
  const auto back = [&](const char* usual, const std::string& of_event) {
    SetPicture(ImgBg, of_event.empty() ? usual : of_event.c_str());
  };
  // Takes the getter to be called on the event's row. Without a row the name is empty, which leads
  // to the fallback.
  const auto picture = [&](std::string (Cfg_EventConfig_JsonData::*which)() const) {
    return _eventCfg ? (_eventCfg->*which)() : std::string();
  };
  switch (_taskData.taskStats) {
    case Status::Finished:
      back("panel.sheet", picture(&Cfg_EventConfig_JsonData::taskCompletedImage));
      SetOwnPicture(ImgStamp, picture(&Cfg_EventConfig_JsonData::sealImage));
      ImgStamp->Object().SetActive(true);
      // A finished battle keeps its button, and OnClickChange looks at the kind of task, not at
      // its status.
      ChallengeObj->SetActive(is_battle);
      break;
    // Received means here that the award is ready to be taken, not that the player has it: the row
    // glows, and OnClickAward sends its request in this status alone.
    case Status::Received:
      back("panel.lamp", picture(&Cfg_EventConfig_JsonData::receiveImage));
      GlowObj->SetActive(true);
      TakeObj->SetActive(true);
      break;
    default:
      back("panel.sheet", picture(&Cfg_EventConfig_JsonData::unfinishedTaskImage));
      SetNoneStatus();
      // Replaces the unfinished picture set just above, since only SetNoneStatus finds out whether
      // the task is closed.
      if (!_taskIsOpen) SetPicture(ImgBg, "panel.slot");
  }
  // These two come last because they read _taskIsOpen and _awardId, which SetNoneStatus may have
  // changed.
  SetContentTxt();
  SetAwardIcon();
}

// Decides whether an unfinished task is open. Once the activity has started, the task's own dates
// count, the begin included and the end not; a date of 0 sets no bound. With 100 and 200, the task
// is locked at 99, open from 100 to 199 and over at 200.
void UIActivityCommonTaskItem::SetNoneStatus() {
  const auto* row = _taskData.taskCfg;
  const int64_t now = Singleton<TimeTools>::Ref().GetServerTime();
  // Without an award id, SetAwardIcon draws the picture of a locked task and ShowTips stays
  // silent. The cases that are over keep their id and write to TextEnd instead.
  const auto lock = [&](std::string words) {
    TextLock->SetText(std::move(words));
    _awardId = 0;
    _taskIsOpen = false;
  };
  switch (_taskData.ActivityStats) {
    case Opening::End:
      TextEnd->SetText(Word("UI_CommonActivity_Tip04"));
      _taskIsOpen = false;
      break;
    case Opening::Start:
      if (row && row->beginDate > 0 && now < row->beginDate) {
        lock(ActivityModel::GetTimeStr(Word("UI_CommonActivity_Tip02"), row->beginDate, true));
      } else if (row && row->endDate > 0 && now >= row->endDate) {
        TextEnd->SetText(Word("UI_CommonActivity_Tip01"));
        _taskIsOpen = false;
      }
      break;
    default:
      lock(Word("UI_CommonActivity_Tip03"));
  }
  if (_taskIsOpen && row)
    TextTime->SetText(ActivityModel::GetTimeStr(Word("UI_CommonActivity_Tip05"), row->endDate, false));
  // Set after the switch, when _taskIsOpen is final: a closed task shows the lock in place of its
  // award, whether it is yet to begin or over.
  LockObj->SetActive(!_taskIsOpen);
  AwardPanel->SetActive(_taskIsOpen);
  ChallengeObj->SetActive(_taskIsOpen && row && row->conType == kBattle);
}

void UIActivityCommonTaskItem::SetContentTxt() {
  const auto* row = _taskData.taskCfg;
  // A closed task keeps the empty texts from Reset; its reason already stands in TextLock or
  // TextEnd.
  if (!row || !_taskIsOpen) return;
  TextTask->SetText(row->taskDesc());
  if (row->conType == kBattle) return;  // its button stands there
  SetPicture(Scene, row->taskIcon);
  Photo->SetActive(true);
  TextProgress->SetText(Format(Word("UI_CommonActivity_Tip12"), _taskData.step, row->conPara1));
}

void UIActivityCommonTaskItem::SetAwardIcon() {
  // Hidden before the early return, so that a locked task shows no second award.
  Award2Obj->SetActive(false);
  if (_awardId == 0) {
    SetPicture(ImgAward, "UI_Lobby_Activity_Adventure_Mark");
    return TextAwardNum->SetText("");
  }
  // Tells whether there is an item at that place, by which the second frame is shown or hidden. A
  // count of 1 is left unwritten, while 5 is shown as "5".
  const auto show = [&](int place, const auto& image, const auto& number, const auto& mark) {
    int count = 0;
    const auto* item = ItemOf(_awardId, place, &count);
    if (!item) return false;
    SetPicture(image, item->icon);
    number->SetText(count > 1 ? std::to_string(count) : "");
    mark->SetActive(item->GetItemType() == ItemType::Skin);
    return true;
  };
  show(0, ImgAward, TextAwardNum, SkinMark);
  Award2Obj->SetActive(show(1, ImgAward2, TextAwardNum2, SkinMark2));
}

void UIActivityCommonTaskItem::ShowTips(int place) {
  if (_awardId == 0) return;
  if (const auto* item = ItemOf(_awardId, place)) UITools::ShowItemTips(item->itemName(), item->itemDesc());
}

void UIActivityCommonTaskItem::OnClickAward() {
  if (_taskData.taskStats == Status::Received)
    Singleton<ActiveTaskController>::Ref().OnReq2507(_taskData.activityId, _taskData.taskId, 0);
}

void UIActivityCommonTaskItem::OnClickChange() {
  if (!_taskData.taskCfg) return;
  const int activity = _taskData.activityId, task = _taskData.taskId;
  engine::LogInfo("OnClickChange =======ActivityId:{} , taskid:{} ", activity, task);
  if (_taskData.taskCfg->conType != kBattle) return;
  // Both ids are copied, because the lineup dialog may call this after the row has been given
  // another task.
  const auto fight = [=] { Singleton<ActiveTaskController>::Ref().OnReq2509(activity, task); };
  // The second of two values: whether the battle brings its own lineup.
  const std::vector<int> values = SplitInts(_taskData.taskCfg->conPara2);
  // Values of {7, 1} lead straight to the battle; {7, 0} or {7} open the choice of a lineup first,
  // which is handed the battle as its callback.
  if (values.size() < 2 || values[1] == 0)
    return TeamLineupController::ShowTeamLineupChooseDialog(TeamLineupModel::TeamLineupChooseType::TrialLevel,
                                                            fight, {}, _taskData.activityName);
  constexpr double kBetweenTaps = 1;
  const double now = engine::World::Get().Time.real_now;
  // Taps at 10.0 and 11.0 seconds count as one, since a gap of exactly one second is still
  // refused; 11.1 passes. Only the direct way to the battle is held back like this.
  if (now - clickTime <= kBetweenTaps) return;
  clickTime = now;
  fight();
}

// ---------------------------------------------------------------- the page

void UIActivityCommon::OnEnter(const BundlePtr& bundle) {
  // Without a bundle the page keeps the activity that it had.
  if (bundle) _activityItem = bundle->Get(kActivityItem);
  OnInitUI();
}

void UIActivityCommon::OnLeave() {
  Voice->StopVoice();
}

void UIActivityCommon::OnInitUI() {
  if (!_activityItem || _activityItem->activityTask.empty()) return;
  // First, because it sets curIndex, from which the list and the description are taken.
  ShowTab();
  OnRefreshUI();
  SetHeroVoice();
}

// Leaves curIndex alone, so a redraw after an award stays on the page the player was reading.
void UIActivityCommon::OnRefreshUI() {
  CreateListView();
  SetContentData();
  SetBtnShow();
}

// With 6 tasks, page 0 has 4, page 1 has 6 - 4 = 2, and page 2 would have -2, which is raised to
// 0.
int UIActivityCommon::GetCurItemCount(int index) const {
  const int page = index == -1 ? curIndex : index;
  const int count = _activityItem ? static_cast<int>(_activityItem->activityTask.size()) : 0;
  return count >= everyPageCount * (page + 1) ? everyPageCount : std::max(0, count - everyPageCount * page);
}

std::vector<UIActivityCommon::Task> UIActivityCommon::TasksOf(int page) const {
  if (!_activityItem || page < 0) return {};
  // The start is held at the end of the list, so that a page beyond the last is empty instead of
  // running out of range: with 6 tasks, page 2 starts at min(8, 6) = 6 and takes 0.
  const auto first = _activityItem->activityTask.begin() +
                     std::min<ptrdiff_t>(page * everyPageCount, std::ssize(_activityItem->activityTask));
  return {first, first + GetCurItemCount(page)};
}

// ---------------------------------------------------------------- page tabs

void UIActivityCommon::ShowTab() {
  // OnClickSwitchTab ignores the index already shown. Without this reset, a page entered again
  // with curIndex 0 would not be filled by the call at the end.
  curIndex = -1;
  // Rounded up: 4 tasks give (4 + 3) / 4 = 1 page, 5 give 2.
  const int pages =
      (static_cast<int>(_activityItem->activityTask.size()) + everyPageCount - 1) / everyPageCount;
  for (int i = 0; i < static_cast<int>(Tabs.size()); ++i)
    Tabs[static_cast<size_t>(i)]->Object().SetActive(pages > 1 && i < pages);
  // After the loop, because tabs that are not active are passed over.
  RefreshRedPoint();
  Heading->SetActive(pages <= 1);
  if (!Tabs.empty()) Tabs[0]->SetOnSilently(true);
  OnClickSwitchTab(0);
}

// Marks a tab when one of its tasks is new and available, or has an award waiting. Tabs and marks
// are paired by index, so the shorter list ends the loop.
void UIActivityCommon::RefreshRedPoint() {
  for (size_t i = 0; i < Tabs.size() && i < RedPoints.size(); ++i) {
    if (!Tabs[i]->Object().ActiveSelf()) continue;
    const bool news = std::ranges::any_of(TasksOf(static_cast<int>(i)), [](const Task& task) {
      return (task.isNewTask && task.IsAvailable()) || task.taskStats == Status::Received;
    });
    RedPointController::CreateRedPoint(RedPoints[i].Get(), RedPointType::Img, news);
  }
}

void UIActivityCommon::OnClickSwitchTab(int index) {
  if (index != curIndex) ClickTab(index);
}

void UIActivityCommon::ClickTab(int index) {
  // Set before the calls below, each of which works on the current page.
  curIndex = index;
  AsyncRedPoint();
  CreateListView();
  SetContentData();
}

// Reports the new tasks of the shown page as seen, and sends nothing if there are none. The marks
// on the tabs are drawn again when kActivityTaskMarksChanged arrives.
void UIActivityCommon::AsyncRedPoint() {
  std::vector<int> seen;
  for (const Task& task : TasksOf(curIndex))
    if (task.isNewTask) seen.push_back(task.taskId);
  if (!seen.empty())
    RedPointController::OnSyncStateRedPossProto(RedPosType::ActivityTask, _activityItem->id, seen);
}

// ---------------------------------------------------------------- what it shows

void UIActivityCommon::CreateListView() {
  TaskList->ClearSnapData();
  TaskList->ShowRows(GetCurItemCount(-1), [this](engine::ListView& list, int index) -> engine::Object* {
    // Read anew for each row, so that a row built later comes from the page shown at that moment.
    const std::vector<Task> tasks = TasksOf(curIndex);
    if (index < 0 || index >= static_cast<int>(tasks.size())) return nullptr;
    const Task& task = tasks[static_cast<size_t>(index)];
    const bool is_battle = task.taskCfg && task.taskCfg->conType == kBattle;
    engine::Object* row = list.NewItem(is_battle ? "UIActive_SpecTaskItem" : "UIActive_Common_TaskItem");
    if (auto* item = row ? row->Get<UIActivityCommonTaskItem>() : nullptr) {
      item->OnInitUIPath(_activityItem->eventCfg);
      item->SetTaskStats(task);
    }
    return row;
  });
  TaskList->ScrollToStart();
}

void UIActivityCommon::SetContentData() {
  const Cfg_EventConfig_JsonData& event = *_activityItem->eventCfg;
  const std::string parts[] = {event.part1(), event.part2(), event.part3(), event.part4(), event.part5()};
  TextName->SetText(_activityItem->name);
  // Each page has a text of its own: page 0 shows part1 and page 4 part5; a page beyond these
  // shows none.
  TextDesc->SetText(curIndex >= 0 && curIndex < static_cast<int>(std::size(parts)) ? parts[curIndex] : "");
  const std::string time = GetActivityTime();
  TextTime->SetText(time);
  TimeObj->SetActive(!time.empty());
  SetOwnPicture(ImgBg, event.floorImage());
  SetOwnPicture(ImgTitle, event.titleImage());
  SetOwnPicture(ImgFrame, event.describeFloorImage());
}

std::string UIActivityCommon::GetActivityTime() const {
  const Cfg_EventConfig_JsonData& event = *_activityItem->eventCfg;
  // An activity without any date has no time to show, and SetContentData hides the whole line for
  // the empty text.
  if (event.startDate == 0 && event.endDate == 0 && event.bufferDate == 0) return {};
  int days = 0, hours = 0, minutes = 0;
  TimeTools::Convert(event.endDate, days, hours, minutes);
  // Only the largest unit is written: 2 days and 5 hours give 2 with the word for days, 5 hours
  // and 30 minutes give 5 with that for hours. Less than a minute is shown as 1, not 0.
  const std::string left = days > 0 ? std::to_string(days) + Word("UI_CommonActivity_Tip16")
                           : hours > 0
                               ? std::to_string(hours) + Word("UI_CommonActivity_Tip17")
                               : std::to_string(std::max(1, minutes)) + Word("UI_CommonActivity_Tip18");
  return Format(Word("UI_CommonActivity_Tip15"), left);
}

void UIActivityCommon::SetBtnShow() {
  const int jump = _activityItem->eventCfg->jumpButton;
  // With a button below it the list is 70 shorter, 314 instead of 384.
  TaskList->Object().SetSize(jump == 0 ? engine::Vec2(474, 384) : engine::Vec2(474, 314));
  GotoObj->SetActive(jump != 0);
  TextGoto->SetText(Word("UI_CommonActivity_Tip08"));
  TipsObj->SetActive(!_activityItem->eventCfg->eventGuide().empty());
}

// A jump of -1 opens the purchase of diamonds and a positive one goes to ShowDraws. For 0 nothing
// happens, and SetBtnShow hides the button.
void UIActivityCommon::OnClickGoto() {
  const int jump = _activityItem ? _activityItem->eventCfg->jumpButton : 0;
  if (jump == -1)
    UITools::ShowBuyCurrencyDialog(UITools::CurrencyType::Diamond);
  else if (jump > 0)
    ShowDraws(jump);
}

void UIActivityCommon::OnClickTips() {
  if (_activityItem) UITools::ShowScrollDialog(_activityItem->name, _activityItem->eventCfg->eventGuide());
}

// ---------------------------------------------------------------- the guide

void UIActivityCommon::SetHeroVoice() {
  Voice->SetHeroIcon(_activityItem->eventCfg->roleImage());
  Voice->SetLayerType(_activityItem->eventCfg->triggerVoice);
  Voice->PlayHeroVoice(GetHeroVoiceCondition());
}

// A waiting award comes before everything else: one Received among finished tasks gives
// kSomethingToTake. kAllDone needs every task finished.
int UIActivityCommon::GetHeroVoiceCondition() const {
  const auto& tasks = _activityItem->activityTask;
  if (std::ranges::count(tasks, Status::Received, &Task::taskStats) > 0) return kSomethingToTake;
  const bool all =
      !tasks.empty() && std::ranges::count(tasks, Status::Finished, &Task::taskStats) == std::ssize(tasks);
  return all ? kAllDone : kSomethingToDo;
}

void UIActivityCommon::RefreshActivityAward(int activityId) {
  RefreshRedPoint();
  // The message comes for any activity, but only a visible page that shows this one goes on to
  // redraw.
  if (!_activityItem || !Object().Active() || activityId != _activityItem->id) return;
  // Fetched again so that the rows show the new status; if the activity is gone, the page stays as
  // drawn.
  _activityItem = Singleton<ActivityModel>::Ref().Find(activityId);
  if (!_activityItem) return;
  OnRefreshUI();
  Voice->PlayHeroVoice(kTaken);
}

}  // namespace Game
