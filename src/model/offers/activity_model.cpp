/*
 * Turns the server's activity records into a list of shared items, each tied to its event row, and
 * derives claim states, lobby pictures and badge counts from it. A new list is emptied, filled by
 * the Parse methods, which find or make their item through CreateActivityItem, and then ordered by
 * InitActiviyConfig, which also rebuilds the lobby lists. Later messages change the items in
 * place, so holders of a pointer see the change. Until SetInitActivity is called, the claim count
 * comes from RedPointModel instead of the list.
 */
#include "model/offers/activity_model.h"

#include <algorithm>

#include "config/guide_tables.h"
#include "config/item_tables.h"
#include "config/task_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/offers/task_events.h"
#include "model/player/player_events.h"
#include "model/player/player_model.h"
#include "model/player/red_point_events.h"
#include "model/player/red_point_model.h"
#include "net/login_data.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

namespace {

// In seconds, as is the server time they are compared with. Expiry times given in milliseconds are
// divided by 1000 before they meet it.
constexpr int64_t kDay = 86400, kHour = 3600;

const AtLogin kClearActivityModel("ActivityModel.Clear", [](const Protocol::response1002&) {
  Singleton<ActivityModel>::Ref().Clear();
});
const RedPointLeaf kMarks(
    RedPointConst::active,
    [] {
      const ActivityModel& model = Singleton<ActivityModel>::Ref();
      // What can be claimed goes before what is new: with 2 due and 5 new the mark says 2, with
      // none due it says 5. A negative count is shown as 0 and still keeps the new ones back.
      const int due = model.GetActivityRedNum();
      return RedPoint{RedPointType::Img, due != 0 ? std::max(due, 0) : model.GetActivityNewRedNum()};
    },
    kActivitiesChanged, kActivityAwardTaken, kSignInChanged, kActivityTaskMarksChanged, kFunctionsOpened,
    kMarksChanged);
const RedPointSeen kSeen(RedPosType::ActivityTask, [](int activityId, const std::vector<int>& taskIds) {
  Singleton<ActivityModel>::Ref().RemoveNewActivityTask(activityId, taskIds);
});

int64_t Now() {
  return Singleton<TimeTools>::Ref().GetServerTime();
}

// The result points into the message, so it must not outlive it.
const Protocol::ActivityTask* FindTask(const ActivityModel::ServerTasks& tasks, int taskId) {
  const auto found = std::ranges::find_if(tasks, [&](const auto& task) { return task.taskid() == taskId; });
  return found == tasks.end() ? nullptr : &*found;
}

// Without a record the defaults stand: day 1, still to be signed, section unknown. Such an item
// therefore counts as one to be claimed in GetActivityRedNum.
ActivityModel::SignStats Read(const Protocol::SignStats* record) {
  if (!record) return {};
  return {0, record->signid(), record->issign() ? 2 : 1, record->section()};
}

}  // namespace

bool ActivityModel::ActivityTask::IsAvailable() const {
  // ActivityStats dates from the last parse, while beginDate is held against the clock at each
  // call. A task can thus become available without a new message.
  return ActivityStats == ActivityOpnSta::Start && taskCfg && Now() >= taskCfg->beginDate;
}

ActivityModel::ActivityItem::ActivityItem(const Cfg_EventConfig_JsonData& event)
    : id(event.eventId),
      name(event.name()),
      activityType(static_cast<ActivityType>(event.eventType)),
      sort(event.sort),
      curTaskId(event.taskID.empty() ? 0 : event.taskID.front()),
      eventCfg(&event) {
  for (const int taskId : event.taskID) {
    // Tasks without a row are dropped here, so taskCfg is set in each entry of activityTask and
    // the other methods read it unchecked. The list may be shorter than event.taskID.
    const auto* row = Cfg_Task_JsonReader::GetConfig(taskId);
    if (!row) continue;
    ActivityTask& task = activityTask.emplace_back();
    task.activityId = id;
    task.activityName = name;
    task.taskId = taskId;
    task.preTaskId = GetPreTaskId(&event, taskId);
    // A task without a predecessor starts as unlocked; the others wait until ParseCommonActivity
    // finds them in a message.
    task.ActivityStats = GetActivityStatus(event, task.preTaskId < 1);
    task.taskCfg = row;
  }
}

void ActivityModel::Clear() {
  ActivityList.clear();
  ActivityLobbyIcons.clear();
  ActivityLobbyIds.clear();
  _initServerActivityData = false;
}

ActivityModel::Item ActivityModel::Find(int activityId) const {
  const auto found = std::ranges::find(ActivityList, activityId, [](const Item& item) { return item->id; });
  return found == ActivityList.end() ? nullptr : *found;
}

ActivityModel::Item ActivityModel::CreateActivityItem(int activityId) {
  // A second record for the same activity lands on the item already there, so one item can carry
  // sign-in, tasks and magic together.
  if (Item known = Find(activityId)) return known;
  const auto* event = Cfg_EventConfig_JsonReader::GetConfig(activityId);
  return event ? ActivityList.emplace_back(std::make_shared<ActivityItem>(*event)) : nullptr;
}

void ActivityModel::ParseActivityMagiclimbec(int activityId, const Protocol::MagicLimbec& magic) {
  const Item item = CreateActivityItem(activityId);
  if (!item) return;
  item->magic = std::make_shared<Protocol::MagicLimbec>(magic);
  // The status is built anew each time, and the early returns below leave it at None.
  item->curStatus = ActivityStatus::None;
  if (magic.tasks().empty()) return;
  const Protocol::ActivityTask& today = magic.tasks(0);
  item->curTaskId = today.taskid();
  // The check for an empty list also protects front() below. Once subexpires has passed there is
  // nothing to claim, whatever the task's state.
  if (item->activityTask.empty() || Now() >= magic.subexpires() / 1000) return;
  // The server's numbers differ from this enum: its 1 means claimed, which is Finished, or 2,
  // here. Its 0 covers both unfinished and claimable, so the count decides: with conPara1 at 3, a
  // finishnum of 3 gives Received and 2 gives None.
  if (today.state() == 1)
    item->curStatus = ActivityStatus::Finished;
  else if (today.state() == 0)
    item->curStatus = today.finishnum() >= item->activityTask.front().taskCfg->conPara1
                          ? ActivityStatus::Received
                          : ActivityStatus::None;
  else
    item->curStatus = static_cast<ActivityStatus>(today.state());
}

void ActivityModel::ParseCommonActivity(int activityId, const Protocol::CommonActivity& commonAct) {
  const Item item = CreateActivityItem(activityId);
  if (!item) return;
  for (ActivityTask& task : item->activityTask) {
    const Protocol::ActivityTask* told = FindTask(commonAct.tasks(), task.taskId);
    // Being named in the message is what unlocks a task. One left out keeps its step and marks,
    // and only its opening state is worked out again.
    task.ActivityStats = GetActivityStatus(*item->eventCfg, told != nullptr);
    if (!told) continue;
    task.isNewTask = told->taskstate();
    // Capped for display: 12 done of 10 asked gives 10.
    task.step = std::min(told->finishnum(), task.taskCfg->conPara1);
    if (told->state() == 0 && told->finishnum() >= task.taskCfg->conPara1)
      task.taskStats = ActivityStatus::Received;
    else if (told->state() == 1)
      task.taskStats = ActivityStatus::Finished;
  }
}

void ActivityModel::ParseSignActivity(int activityId, const Protocol::SignStats* signStats) {
  if (const Item item = CreateActivityItem(activityId))
    item->signStats = std::make_shared<SignStats>(Read(signStats));
}

void ActivityModel::RefreshSignActivity(const Protocol::SignStats& signStats) {
  const SignStats fresh = Read(&signStats);
  for (const Item& item : ActivityList) {
    // The item is found by its section, as no activity id is read from the record. The first match
    // takes the update and the search ends.
    if (!item->signStats || item->signStats->section != fresh.section) continue;
    item->signStats->signId = fresh.signId;
    item->signStats->signStats = fresh.signStats;
    return;
  }
}

void ActivityModel::ParseActivityAwardState(int activityId, int taskId) {
  const Item item = Find(activityId);
  if (!item) return;
  // The claimed task may be the item's current one, an entry of its list, or both, so each place
  // is updated on its own.
  if (item->curTaskId == taskId) item->curStatus = ActivityStatus::Finished;
  const auto task = std::ranges::find(item->activityTask, taskId, &ActivityTask::taskId);
  if (task != item->activityTask.end()) task->taskStats = ActivityStatus::Finished;
}

void ActivityModel::RemoveNewActivityTask(int activityId, const std::vector<int>& taskIds) {
  const Item item = Find(activityId);
  if (!item) return;
  for (ActivityTask& task : item->activityTask)
    if (std::ranges::count(taskIds, task.taskId) > 0) task.isNewTask = false;
}

void ActivityModel::InitActiviyConfig() {
  // Stable, so activities with the same sort value keep the order in which they were parsed.
  std::ranges::stable_sort(ActivityList, {}, [](const Item& item) { return item->sort; });
  ActivityLobbyIcons.clear();
  ActivityLobbyIds.clear();
  for (const Item& item : ActivityList) {
    std::string picture = item->eventCfg->addIcon();
    if (picture.empty() || item->eventCfg->broadcast != 1) continue;
    // Both lists grow together: the same index must mean the same activity in each.
    ActivityLobbyIcons.push_back(std::move(picture));
    ActivityLobbyIds.push_back(item->id);
  }
}

ActivityModel::ActivityOpnSta ActivityModel::GetActivityStatus(const Cfg_EventConfig_JsonData& event,
                                                               bool preTaskFinish) {
  // An event without dates is always on, and only the previous task can hold it back. Otherwise
  // the end is exclusive: with dates 100 to 200, 199 is Start and 200 is End, even when the
  // previous task is not done.
  if (event.startDate == 0 && event.endDate == 0 && event.bufferDate == 0)
    return preTaskFinish ? ActivityOpnSta::Start : ActivityOpnSta::None;
  const int64_t now = Now();
  if (preTaskFinish && event.startDate <= now && now < event.endDate) return ActivityOpnSta::Start;
  return now >= event.endDate ? ActivityOpnSta::End : ActivityOpnSta::None;
}

bool ActivityModel::GetPreTaskStatus(int preTaskId, const ServerTasks* tasks) {
  if (preTaskId < 1) return true;
  if (!tasks) return false;
  const auto* row = Cfg_Task_JsonReader::GetConfig(preTaskId);
  // A task missing from a filled table cannot be asked for and counts as done. If the table itself
  // is empty, nothing is known and the answer is no.
  if (!row) return !Cfg_Task_JsonReader::DataInFile().empty();
  const Protocol::ActivityTask* told = FindTask(*tasks, preTaskId);
  return told && told->finishnum() >= row->conPara1;
}

int ActivityModel::GetPreTaskId(const Cfg_EventConfig_JsonData* event, int taskId) {
  if (!event || event->sequenceUnlock == 0) return 0;
  // With tasks 11, 12, 13 in sequence, 12 gives 11, while 11 and an unknown id give 0.
  const auto place = std::ranges::find(event->taskID, taskId);
  return place == event->taskID.end() || place == event->taskID.begin() ? 0 : *(place - 1);
}

int ActivityModel::GetActivityTaskAwardId(int activityId, int taskId) const {
  const Item item = Find(activityId);
  if (!item) return 0;
  const auto task = std::ranges::find(item->activityTask, taskId, &ActivityTask::taskId);
  return task == item->activityTask.end() ? 0 : task->taskCfg->awardID;
}

std::pair<const Cfg_Item_JsonData*, int> ActivityModel::GetAwardData(int awardId) {
  for (const CfgAwardItem& award : Cfg_Award_JsonReader::BuildAwardItemList(awardId))
    if (const auto* item = Cfg_Item_JsonReader::GetConfig(award.id)) return {item, award.num};
  return {};
}

std::string ActivityModel::GetTimeStr(const std::string& str, int64_t time, bool isSingle) {
  // Parts are rounded down: 90000 seconds left are 1 day and 1 hour, or just 1 day when single.
  // With less than an hour left the text says 0 hours.
  const int64_t left = time - Now();
  if (time == 0 || left < 0) return {};
  const int64_t days = left / kDay, hours = left % kDay / kHour;
  if (!isSingle) return Format(str, days, hours);
  return (left < kDay ? Format(LanguageMgr::LanguageUI("UI_CommonActivity_Tip14"), hours)
                      : Format(LanguageMgr::LanguageUI("UI_CommonActivity_Tip13"), days)) +
         str;
}

int ActivityModel::GetActivityRedNum() const {
  if (!_initServerActivityData)
    return Singleton<RedPointModel>::Ref().GetRedPointNumByRedPosType(RedPosType::Activity);
  int count = 0;
  for (const Item& item : ActivityList) {
    // A sign-in adds at most 1 and its tasks are not looked at. For other items a curStatus of
    // Received counts each task in the list.
    if (item->signStats)
      count += item->signStats->signStats == 1;
    else
      count += static_cast<int>(std::ranges::count_if(item->activityTask, [&](const ActivityTask& task) {
        return task.taskStats == ActivityStatus::Received || item->curStatus == ActivityStatus::Received;
      }));
  }
  return count;
}

int ActivityModel::GetActivityNewRedNum() const {
  if (!_initServerActivityData)
    return Singleton<RedPointModel>::Ref().GetRedPointNumByRedPossType(RedPosType::ActivityTask);
  int count = 0;
  for (const Item& item : ActivityList)
    count += static_cast<int>(std::ranges::count_if(
        item->activityTask, [](const ActivityTask& task) { return task.isNewTask && task.IsAvailable(); }));
  return count;
}

int64_t SubscribedFor() {
  // subExpires is in milliseconds and the server time in seconds. The result turns negative after
  // the end.
  return Singleton<PlayerModel>::Ref().AccountInfo.subExpires / 1000 -
         Singleton<TimeTools>::Ref().GetServerTime();
}

}  // namespace Game
