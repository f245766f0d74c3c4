/*
 * Keeps the state of the battle pass: experience and level, the rewards of each level with their
 * claim records, and the daily, weekly and monthly tasks. ParseActive fills the season from the
 * login reply and rebuilds the reward list, and MonitorActiveTaskEvent later feeds in new
 * experience totals. Claim states are not stored for every level but derived by combining the
 * current level, the server's records and the reward list. The red point for the pass is counted
 * from those states, so it depends on both curActive and levelRewardList being up to date. Tasks
 * arrive separately through ParseActiveTaskData and have their own counts.
 */
#include "model/offers/active_task_model.h"

#include <algorithm>
#include <charconv>

#include "config/guide_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/task_tables.h"
#include "engine/services/settings.h"
#include "foundation/after_event.h"
#include "foundation/constant.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/time_tools.h"
#include "model/cards/team_lineup_model.h"
#include "model/offers/task_events.h"
#include "model/player/player_events.h"
#include "model/player/red_point_model.h"
#include "net/connection_events.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "publisher/sdk_manager.h"

namespace Game {

namespace {

const AtStart<ActiveTaskModel> kStartActiveTaskModel("ActiveTaskModel");
const AtLogout kForgetActiveTaskModel("ActiveTaskModel", [] { Singleton<ActiveTaskModel>::Ref().Clear(); });
const AtLogin kActive("ActiveTaskModel.ParseActive", [](const Protocol::response1002& reply) {
  if (reply.pyr().has_active()) Singleton<ActiveTaskModel>::Ref().ParseActive(reply.pyr().active());
});
// The level of -1 lifts the limit in GetRedPointNum, so the whole level table is counted. The
// three events are those that can change the result.
const RedPointLeaf kTicketRewards(
    RedPointConst::battlePass,
    [] { return RedPoint{RedPointType::Img, Singleton<ActiveTaskModel>::Ref().GetRedPointNum(-1)}; },
    kWarOrderMarksChanged, kWarOrderExpChanged, kWarOrderChanged);
// Sends the change event after a reconnection, as the red point above is tied to it too.
const AfterEvent kTicketAnew(kReconnected, [] { MessageCenter::DispatchMessage(kWarOrderChanged); });

constexpr int kEventTasks = 29;  // a condition that depends on the month's events

ActiveTaskModel::LevelRewardType TypeOf(const Cfg_ActiveReward_JsonData* row, int& count) {
  // Picks the reward that stands for a level and returns its amount through count, which is 0 if
  // there is none. The higher of the two award ids wins: commonAward 5 with choiceAward1 0 uses 5,
  // with choiceAward1 90 it uses 90. A row whose commonAward is not positive has no award here,
  // whatever its choice says. Only a skin makes the reward Big.
  count = 0;
  const auto* award = row && row->commonAward > 0
                          ? Cfg_Award_JsonReader::GetConfig(std::max(row->commonAward, row->choiceAward1))
                          : nullptr;
  if (!award || award->itemId1 <= 0) return ActiveTaskModel::LevelRewardType::Small;
  count = award->itemNum1;
  const auto* item = Cfg_Item_JsonReader::GetConfig(award->itemId1);
  return item && item->GetItemType() == ItemType::Skin ? ActiveTaskModel::LevelRewardType::Big
                                                       : ActiveTaskModel::LevelRewardType::Small;
}

}  // namespace

// ---------------------------------------------------------------- the season

void ActiveTaskModel::Clear() {
  // Without curActive the queries fall back to their neutral answers: no reward state, no red
  // points, nothing to claim.
  curActive.reset();
  curActiveTask.reset();
  lastTaskItemClickTime = 0;
}

void ActiveTaskModel::ParseActive(const Protocol::Active& active) {
  // An existing season is kept and not made anew, so that UpdateActiveData can compare the new
  // level with the old one. It also has to exist before that call, which does nothing without it.
  if (!curActive) curActive = Active();
  UpdateActiveData(active.allexp());
  Active& season = *curActive;
  season.awards.clear();
  for (const Protocol::ActiveRecord& record : active.awards())
    season.awards.push_back({record.activelv(), static_cast<AwardType>(record.awardtype()),
                             static_cast<AwardState>(record.receivestate())});
  // Being stable, the sort leaves records of the same level in the order in which the server sent
  // them.
  std::ranges::stable_sort(season.awards, {}, &Record::activeLv);
  season.payState = active.pstate();
  season.pState = active.pstate() > 0;
  season.resetTime = GetActiveSeasonEndData(active.seasonid());
  season.resetPrompt = active.resetprompt() == 1;
  season.month = active.seasonid();
  season.weekExp = active.weekexp();
  season.extraAwardNum = active.extraawardnum();
  // Has to follow every change of season, since reward states and indexes are worked out from this
  // list.
  CreateLevelRewardList(active.seasonid());
  if (season.pState) return;
  // Once the pass is bought, its lineups are new again.
  for (const int lineup : {TeamLineupModel::LineUpIndex6, TeamLineupModel::LineUpIndex7})
    engine::Settings::Delete(TeamLineupModel::SeenKey(lineup));
}

void ActiveTaskModel::UpdateActiveData(int totalExp) {
  if (!curActive) return;
  Active& season = *curActive;
  // The old values must be saved before the new ones overwrite them. The level comes next, because
  // lvExp is measured from where that level starts: if level 2 starts at 100 and level 3 at 250, a
  // total of 120 gives level 2 and lvExp 20.
  season.lastAllExp = season.allExp;
  season.lastLevel = season.level;
  season.lastLvExp = season.lvExp;
  season.allExp = totalExp;
  season.level = GetLevelFromExp(totalExp);
  season.lvExp = GetCurExpFromLevel(season.level, totalExp);
  // A previous level of 0 means that there is nothing to compare with, so the first fill reports
  // no level-up. The number reported is one below the level: reaching 5 sends 4.
  if (season.lastLevel != 0 && season.lastLevel != season.level)
    SDKManager::AddSDKEvents("reportBattlePasslevel", static_cast<float>(season.level - 1));
}

void ActiveTaskModel::MonitorActiveTaskEvent(const Protocol::AwardMsg& award) {
  if (!award.has_bagitem()) return;
  const Protocol::BagItem& item = award.bagitem();
  if (item.itemid() == Constant::ExtraCheeseAwardItemId)
    return UpdateActiveExtraCheeseConvert(item.itemnum());
  const auto* row = Cfg_Item_JsonReader::GetConfig(item.itemid());
  if (!row || row->GetItemType() != ItemType::ActiveTask) return;
  // The item's number is the new total of experience, not a gain. It is stored before the messages
  // go out, so that listeners find the new level.
  UpdateActiveData(item.itemnum());
  MessageCenter::DispatchMessage(kWarOrderExpChanged);
  MessageCenter::DispatchMessage(kWarOrderMarksChanged);
  MessageCenter::DispatchMessage(kWarOrderChanged);
}

void ActiveTaskModel::UpdateActiveExtraCheeseConvert(int count) {
  if (curActive) curActive->extraAwardNum = count;
}

void ActiveTaskModel::SetResetPromptState(bool invalid) {
  // The argument is the opposite of the stored flag: true switches the prompt off.
  if (curActive) curActive->resetPrompt = !invalid;
}

int64_t ActiveTaskModel::GetActiveSeasonEndData(int seasonId) {
  const auto* season = Cfg_ActiveSeason_JsonReader::GetConfig(seasonId);
  return season ? season->endDate : 0;
}

// ---------------------------------------------------------------- levels

int ActiveTaskModel::GetLevelFromExp(int exp) {
  auto& levels = Cfg_ActiveLevel_JsonReader::DataInFile();
  // Uses the number of rows as the key of the last one, which requires keys running from 1 without
  // gaps. Any total beyond the last threshold stays at the last level.
  const auto* last = Cfg_ActiveLevel_JsonReader::GetConfig(static_cast<int>(levels.size()));
  if (last && exp >= last->needActiveExp) return last->activeLv;
  // Relies on the rows coming in ascending order of needActiveExp. With thresholds 0, 100 and 250,
  // a total of 100 matches level 2 exactly, and 120 stops at level 3 and returns 2.
  for (const auto& [key, level] : levels) {
    if (level.needActiveExp == exp) return level.activeLv;
    if (level.needActiveExp > exp) return level.activeLv - 1;
  }
  return 1;
}

int ActiveTaskModel::GetCurExpFromLevel(int level, int exp) {
  const auto* row = Cfg_ActiveLevel_JsonReader::GetConfig(level);
  return row ? exp - row->needActiveExp : 0;
}

int ActiveTaskModel::GetLevelUpExp(int level) {
  const auto* row = Cfg_ActiveLevel_JsonReader::GetConfig(level);
  // The thresholds are running totals, so the cost of one level is the difference from the row
  // before: with 100 for level 2 and 250 for level 3, level 3 costs 150. Level 1 has no
  // predecessor and gives its own threshold.
  if (!row) return 0;
  const auto* before = level > 1 ? Cfg_ActiveLevel_JsonReader::GetConfig(level - 1) : nullptr;
  return row->needActiveExp - (before ? before->needActiveExp : 0);
}

float ActiveTaskModel::GetActiveProgress(int lv, int& outLvExp, int& outPreTotalExp) {
  // Both out parameters are also inputs and must be set by the caller. If outLvExp covers the span
  // passed in, that span is taken off; then outPreTotalExp receives the span of the next level.
  // With lv 2, 130 and 100 passed in and a next span of 150, they become 30 and 150 and the result
  // is 0.2. A span below 1, as after the last level, gives 0 and avoids the division.
  const int span = GetLevelUpExp(lv + 1);
  if (outLvExp >= outPreTotalExp) outLvExp -= outPreTotalExp;
  outPreTotalExp = span;
  return span < 1 ? 0 : static_cast<float>(outLvExp) / static_cast<float>(span);
}

// ---------------------------------------------------------------- what they bring

int ActiveTaskModel::CreateLevelRewardList(int season) {
  levelRewardList.clear();
  const auto* table = Cfg_ActiveReward_JsonReader::Get<Cfg_ActiveReward_JsonReader>();
  if (!table) return 0;
  // At least one of the two rows must be present, since the level is read from it. The list keeps
  // pointers into the configuration table, so the table has to outlive it.
  const auto add = [&](const Cfg_ActiveReward_JsonData* normal, const Cfg_ActiveReward_JsonData* paid) {
    ActiveLevelReward& made = levelRewardList.emplace_back();
    made.level = (normal ? normal : paid)->activeLv;
    made.normalReward = normal;
    made.forPayReward = paid;
    made.normallevelRewardType = TypeOf(normal, made.param1);
    made.forPaylevelRewardType = TypeOf(paid, made.param2);
  };
  const auto [normal, paid] = table->GetSortedAwardsCfgs(season);
  auto left = normal.begin();
  auto right = paid.begin();
  // Merges two lists that must each be sorted by activeLv, so that a level found in both becomes
  // one entry. Normal levels 1, 2, 4 and paid levels 2, 3 give entries 1, 2, 3, 4, where only 2
  // has both sides, provided that both rows are valid.
  while (left != normal.end() || right != paid.end()) {
    if (right == paid.end() || (left != normal.end() && (*left)->activeLv < (*right)->activeLv)) {
      add(*left++, nullptr);
    } else if (left == normal.end() || (*right)->activeLv < (*left)->activeLv) {
      add(nullptr, *right++);
    } else {
      if (Cfg_ActiveReward_JsonReader::IsAwardValid(*left) &&
          Cfg_ActiveReward_JsonReader::IsAwardValid(*right))
        add(*left, *right);
      // Both sides move on even when the pair was not added; otherwise the loop would never end.
      ++left;
      ++right;
    }
  }
  return static_cast<int>(levelRewardList.size());
}

int ActiveTaskModel::GetLevelRewardIndex(int level) const {
  // The result is a position in levelRewardList, not a level, and -1 if the level has no entry.
  const auto found = std::ranges::find(levelRewardList, level, &ActiveLevelReward::level);
  return found == levelRewardList.end() ? -1 : static_cast<int>(found - levelRewardList.begin());
}

const Cfg_ActiveReward_JsonData* ActiveTaskModel::FindLevelReward(int level, AwardType type) const {
  const int index = GetLevelRewardIndex(level);
  if (index < 0) return nullptr;
  return type == AwardType::Normal ? levelRewardList[index].normalReward
                                   : levelRewardList[index].forPayReward;
}

const ActiveTaskModel::Record* ActiveTaskModel::FindRecord(int level, AwardType type) const {
  // The pointer leads into curActive->awards and is void once ParseActive refills that list.
  if (!curActive) return nullptr;
  const auto found = std::ranges::find_if(curActive->awards, [&](const Record& record) {
    return record.activeLv == level && record.awardType == type;
  });
  return found == curActive->awards.end() ? nullptr : &*found;
}

ActiveTaskModel::AwardState ActiveTaskModel::GetLevelRewardState(int level, AwardType type) const {
  // The order decides: a level not yet reached is None, then a record from the server has the last
  // word, and only without one is the state derived. It is then CanReceived if the reward exists
  // and its side is open, which for the paid side requires pState.
  if (!curActive || level > curActive->level) return AwardState::None;
  if (const Record* record = FindRecord(level, type)) return record->receiveState;
  const bool open = type == AwardType::Normal || curActive->pState;
  return open && FindLevelReward(level, type) ? AwardState::CanReceived : AwardState::None;
}

bool ActiveTaskModel::ExistsAwards(int level, AwardType type) const {
  const Record* record = FindRecord(level, type);
  return record && record->receiveState == AwardState::Received;
}

bool ActiveTaskModel::Unclaimed(const ActiveLevelReward& reward, AwardType type) const {
  // The paid side counts only for a player who has paid. A record that exists but isn't Received
  // still leaves the reward unclaimed.
  const bool there =
      type == AwardType::Normal ? reward.normalReward != nullptr : IsPaid() && reward.forPayReward;
  return there && !ExistsAwards(reward.level, type);
}

bool ActiveTaskModel::ExistsAwardItem(int level, AwardType type) const {
  return curActive && std::ranges::any_of(levelRewardList, [&](const ActiveLevelReward& reward) {
           return reward.level <= level && Unclaimed(reward, type);
         });
}

bool ActiveTaskModel::ExistsAwardItem(int level) const {
  return ExistsAwardItem(level, AwardType::Normal) || ExistsAwardItem(level, AwardType::ForPay);
}

int ActiveTaskModel::GetLatestRewardLevel() const {
  // Gives a position in levelRewardList: the first reached entry with something left to claim. If
  // all is claimed, it is the entry at the current level's place, so level 12 of 50 entries gives
  // 11; the outer max keeps level 0 or an empty list from giving -1.
  if (!curActive || curActive->awards.empty()) return 0;
  const auto first = std::ranges::find_if(levelRewardList, [&](const ActiveLevelReward& reward) {
    return reward.level <= curActive->level &&
           (Unclaimed(reward, AwardType::Normal) || Unclaimed(reward, AwardType::ForPay));
  });
  if (first != levelRewardList.end()) return static_cast<int>(first - levelRewardList.begin());
  return std::max(0, std::min(static_cast<int>(levelRewardList.size()), curActive->level) - 1);
}

bool ActiveTaskModel::IsReachMaxRewardLevel() const {
  return GetLatestRewardLevel() >= static_cast<int>(levelRewardList.size());
}

int ActiveTaskModel::GetRedPointNum(int level) const {
  if (!curActive) return 0;
  // Starts with the extra awards, which belong to no level, and adds one for each side of a level
  // that can be claimed, so one level can add 2.
  int count = curActive->extraAwardNum;
  for (const auto& [key, row] : Cfg_ActiveLevel_JsonReader::DataInFile()) {
    for (const AwardType type : {AwardType::Normal, AwardType::ForPay})
      count += GetLevelRewardState(row.activeLv, type) == AwardState::CanReceived;
    if (level >= 0 && row.activeLv > level) break;
  }
  return count;
}

// ---------------------------------------------------------------- its tasks

void ActiveTaskModel::ParseActiveTaskData(const Protocol::ActiveTasks& tasks) {
  if (!curActiveTask) curActiveTask = DailyTasks();
  // Every call replaces all the tasks, so a type that is missing from the message ends up without
  // any.
  curActiveTask->warOrderTaskDic.clear();
  const auto parse = [&](ActiveType type, const auto& sets) {
    for (const Protocol::ActiveTask& set : sets) {
      // The type serves as an index here, so each ActiveType needs a slot in nextTaskResetTime.
      // With several sets of one type, the last one's time remains.
      curActiveTask->nextTaskResetTime[static_cast<size_t>(type)] = set.nextrefreshtime();
      for (const Protocol::Task& task : set.tasks()) {
        const auto* row = Cfg_Task_JsonReader::GetConfig(task.id());
        // Leaving out tasks without a row keeps taskData non-null, which GetTaskRedNumByTaskType
        // depends on.
        if (!row) continue;
        if (row->conType == kEventTasks) {
          int percent = 0;
          std::from_chars(row->conPara2.data(), row->conPara2.data() + row->conPara2.size(), percent);
          // Writes the computed target into the shared table row, so everyone who reads conPara1
          // of this task gets it. This must be done before the red points are counted, as they
          // compare the step with it.
          row->conPara1 = GetTaskFromEventConfig(percent, row->conPara3);
        }
        curActiveTask->warOrderTaskDic[type].push_back(
            {task.id(), type, AwardState::None, static_cast<AwardState>(task.state()), task.step(), row});
      }
    }
  };
  parse(ActiveType::Day, tasks.daytasks());
  parse(ActiveType::Week, tasks.weektasks());
  parse(ActiveType::Month, tasks.monthtasks());
}

void ActiveTaskModel::RefreshActiveTaskData(int taskID, ActiveType taskType) {
  if (!curActiveTask) return;
  if (const auto tasks = curActiveTask->warOrderTaskDic.find(taskType);
      tasks != curActiveTask->warOrderTaskDic.end())
    std::erase_if(tasks->second, [&](const WarOrderTask& task) { return task.taskId == taskID; });
}

int ActiveTaskModel::GetTaskRedNumByTaskType(ActiveType type) const {
  if (!curActiveTask) return 0;
  const auto tasks = curActiveTask->warOrderTaskDic.find(type);
  // The answer is 1 or 0 and not the number of finished tasks; GetTaskRedNumLocal therefore ranges
  // from 0 to 3.
  return tasks != curActiveTask->warOrderTaskDic.end() &&
         std::ranges::any_of(tasks->second,
                             [](const WarOrderTask& task) { return task.step >= task.taskData->conPara1; });
}

int ActiveTaskModel::GetTaskRedNumLocal() const {
  return GetTaskRedNumByTaskType(ActiveType::Day) + GetTaskRedNumByTaskType(ActiveType::Week) +
         GetTaskRedNumByTaskType(ActiveType::Month);
}

int ActiveTaskModel::GetTaskFromEventConfig(int percent, int step) {
  // Guards the division by step below.
  if (step == 0) return 0;
  const TimeTools& clock = Singleton<TimeTools>::Ref();
  int count = 0;
  for (const auto& [id, event] : Cfg_EventConfig_JsonReader::DataInFile())
    if (event.monthly != 0 && clock.IsCurMonth(event.startDate))
      count += static_cast<int>(event.taskID.size());
  // Takes the percentage of the count and rounds it down to a multiple of step: 50 percent of 30
  // tasks is 15, and with a step of 4 that is 3.75 steps, cut to 3, so the target is 12. A share
  // smaller than one step gives 0.
  return step * static_cast<int>(static_cast<float>(percent) / 100 * static_cast<float>(count) /
                                 static_cast<float>(step));
}

}  // namespace Game
