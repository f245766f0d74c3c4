/*
 * Holds the player's achievement chapters and works out how far each condition has come and which
 * prizes are due. The login handlers fill the model, and ParseBase has to precede the other
 * updates of BaseTaskInfo, because it creates that object and they drop their number without it.
 * Later changes overwrite the stored totals and are announced through MessageCenter, so listeners
 * read the new values back from the model. GetTaskCurNum gathers progress from these totals and
 * from the friend, card, item and battle models, while StateOf judges a task by the step in its
 * own record. The award functions at the end are static and turn configuration rows into something
 * to show or choose from.
 */
#include "model/offers/achieve_task_model.h"

#include <algorithm>

#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "config/split.h"
#include "config/task_tables.h"
#include "engine/core/log.h"
#include "foundation/constant.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/time_tools.h"
#include "model/battles/match_level_model.h"
#include "model/battles/new_arena_model.h"
#include "model/battles/peak_model.h"
#include "model/cards/card_model.h"
#include "model/people/friend_model.h"
#include "model/player/item_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

namespace {

// The battle types as plain ints, so that they can be compared with the mode numbers split out of
// configuration text and used as case labels.
enum Mode {
  kTraining = static_cast<int>(PVP::BattleType::Training),
  kStandard = static_cast<int>(PVP::BattleType::Standard),
  kPeak = static_cast<int>(PVP::BattleType::Peak),
  kRanked = static_cast<int>(PVP::BattleType::Ranking)
};

const AtLogin kBag("AchieveTaskModel.Init", [](const Protocol::response1002& reply) {
  AchieveTasks().ParseBase(reply.pyr().baseinfo());
  AchieveTasks().Init(reply.pyr().bagitems());
});
const AtLogin kPaid("AchieveTaskModel.ParseBaseCostMoney", [](const Protocol::response1002& reply) {
  AchieveTasks().ParseBaseCostMoney(reply.pyr().newshop().currencynum());
});
const AtLogin kDone("AchieveTaskModel.ParseAchieve", [](const Protocol::response1002& reply) {
  AchieveTasks().ParseAchieve(reply.pyr().tasks());
});
// Chapters have to go at logout because AddAchievementTasks never replaces one that is held: the
// next account would keep seeing the previous one's tasks. BaseTaskInfo, OwnAchieveItemPoint and
// AchieveTaskData are rebuilt by the login handlers.
const AtLogout kForgetAchieveTaskModel("AchieveTaskModel", [] { AchieveTasks().Clear(); });

// Takes the first number of a list and ignores the rest; text without numbers gives 0.
int Number(const std::string& text) {
  const std::vector<int> numbers = SplitInts(text);
  return numbers.empty() ? 0 : numbers[0];
}

// The result is borrowed from the arena or peak model, so use it at once and don't store it. It is
// null for training, for unknown modes and while that model has no season data.
const Protocol::Ranking* SeasonOf(int mode) {
  const NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  const auto& run = Singleton<PeakModel>::Ref().NewPeak;
  switch (mode) {
    case kStandard:
      return arena.standard.get();
    case kRanked:
      return arena.ranking.get();
    case kPeak:
      return run ? &run->ranking() : nullptr;
    default:
      return nullptr;
  }
}

// Looks up the better of two scores, so a rank earned last month still counts while this season's
// best is lower: with maxscore 1200 and lastmonthscore 1500, the rank of 1500 is returned. No
// season or no matching row gives 0.
int RankIn(int mode) {
  const Protocol::Ranking* season = SeasonOf(mode);
  if (!season) return 0;
  const auto reached =
      MatchLevelModel::GetRankDataFromPoint(std::max(season->maxscore(), season->lastmonthscore()), mode);
  return reached.cfgData ? reached.cfgData->rank : 0;
}

// Training has to be handled first: its wins are kept in newArena, and SeasonOf has no record for
// it.
int WinsIn(int mode) {
  const auto& arena = Singleton<NewArenaModel>::Ref().newArena;
  if (mode == kTraining) return arena ? arena->winBattleCount : 0;
  const Protocol::Ranking* season = SeasonOf(mode);
  return season ? season->winbattlecount() : 0;
}

// Adds up the card's wins over the listed modes: 4 in standard and 7 in ranked give 11 when both
// are named. An unknown mode adds 0, a mode named twice is counted twice, and a card without a
// record gives 0.
int WinsWith(int card, const std::string& modes) {
  const Protocol::Card* record = Singleton<CardModel>::Ref().GetCardInfo(card);
  if (!record) return 0;
  int wins = 0;
  for (const int mode : SplitInts(modes))
    wins += mode == kTraining   ? record->arenawincount()
            : mode == kStandard ? record->standardwincount()
            : mode == kPeak     ? record->peakwincount()
            : mode == kRanked   ? record->rankingwincount()
                                : 0;
  return wins;
}

}  // namespace

// Both settings are read once, so the global configuration must be loaded before the model is
// constructed.
AchieveTaskModel::AchieveTaskModel()
    : AchieveRewardTotalPoint(LoadConfigMgr::GetGlobalInt("achievementRewardTotalPoint")),
      AchieveRewardID(LoadConfigMgr::GetGlobalInt("achievementRewardId")) {}

// ---------------------------------------------------------------- the login

void AchieveTaskModel::ParseBase(const Protocol::Base& base) {
  // A new object replaces the old one at each call, so totalCostMoney is back at 0 until
  // ParseBaseCostMoney fills it in.
  BaseTaskInfo = std::make_unique<BaseTask>();
  BaseTaskInfo->loginDays = base.logindays();
  BaseTaskInfo->loginDate = base.logindate();
  BaseTaskInfo->taskPointTakeCount = base.taskpointtakecount();
  BaseTaskInfo->cardSwapCount = base.cardswapcount();
}

void AchieveTaskModel::Init(const google::protobuf::RepeatedPtrField<Protocol::BagItem>& bagItems) {
  // Starts from 0 so that a repeated login doesn't add to the old sum. The item may lie in several
  // stacks: 30 and 12 make 42.
  OwnAchieveItemPoint = 0;
  for (const Protocol::BagItem& stack : bagItems)
    if (stack.itemid() == Constant::AchieveItemID) OwnAchieveItemPoint += stack.itemnum();
}

void AchieveTaskModel::ParseBaseCostMoney(int count) {
  if (BaseTaskInfo) BaseTaskInfo->totalCostMoney = count;
}

void AchieveTaskModel::ParseAchieve(const Tasks& tasks) {
  // AddFinishTask appends without looking for duplicates, so the list has to be emptied first.
  AchieveTaskData.clear();
  for (const Protocol::Task& task : tasks) AddFinishTask(task);
}

// ---------------------------------------------------------------- chapters

void AchieveTaskModel::AddAchievementTasks(const Protocol::AchievementTask& record) {
  // try_emplace reports through its second member whether the chapter was new. Only then does
  // curChapter move, so a repeated record doesn't switch the chapter shown.
  if (!achievementTasks.try_emplace(record.chapter(), std::make_shared<Protocol::AchievementTask>(record))
           .second)
    return;
  curChapter = record.chapter();
}

void AchieveTaskModel::UpdateAchievementTask(const Protocol::AchievementTask& record) {
  const Chapter held = GetAchievementTaskByChapter(record.chapter());
  if (!held) return AddAchievementTasks(record);
  // Works on the held object itself, so everyone who shares the Chapter pointer sees the change.
  // Tasks are matched by id: those absent from the record stay as they are, and those only in the
  // record are not added.
  for (Protocol::Task& task : *held->mutable_tasks()) {
    const auto newer = std::ranges::find(record.tasks(), task.id(), &Protocol::Task::id);
    if (newer != record.tasks().end()) task = *newer;
  }
}

AchieveTaskModel::Chapter AchieveTaskModel::UpdateAchievementTask(int chapter, int taskId) {
  const Chapter held = GetAchievementTaskByChapter(chapter);
  if (!held) {
    engine::LogWarning("chapter :{} not found", chapter);
    return nullptr;
  }
  // State 1 is what StateOf reads as Received. The chapter is returned even if none of its tasks
  // has this id.
  for (Protocol::Task& task : *held->mutable_tasks())
    if (task.id() == taskId) task.set_state(1);
  return held;
}

AchieveTaskModel::Chapter AchieveTaskModel::GetAchievementTaskByChapter(int chapter) const {
  const auto held = achievementTasks.find(chapter);
  return held == achievementTasks.end() ? nullptr : held->second;
}

const Cfg_Task_JsonData* AchieveTaskModel::GetTask(int taskID) {
  return Cfg_Task_JsonReader::GetConfig(taskID);
}
const Cfg_CareerTask_JsonData* AchieveTaskModel::GetCareerTask(int chapter) {
  return Cfg_CareerTask_JsonReader::GetConfig(chapter);
}
int AchieveTaskModel::GetTaskCompleteStep(int taskID) {
  const auto* row = GetTask(taskID);
  return row ? row->conPara1 : 0;
}
// The two results are the values of AchieveAwardState::None and Available, which StateOf relies on
// when it casts them. With a target of 10, step 9 gives -1 and step 10 gives 0.
int AchieveTaskModel::GetTaskStatus(int step, int taskID) {
  return step < GetTaskCompleteStep(taskID) ? -1 : 0;
}

AchieveTaskModel::AchieveAwardState AchieveTaskModel::StateOf(const Protocol::Task& task) {
  // Must be tested before the steps: a claimed task has normally reached its target too and would
  // otherwise show as Available.
  if (task.state() == 1) return AchieveAwardState::Received;
  return static_cast<AchieveAwardState>(GetTaskStatus(task.step(), task.id()));
}

bool AchieveTaskModel::isExistFinishTaskList(int taskID) const {
  return std::ranges::any_of(AchieveTaskData, [&](const auto& task) { return task->id() == taskID; });
}
void AchieveTaskModel::AddFinishTask(const Protocol::Task& task) {
  AchieveTaskData.push_back(std::make_shared<const Protocol::Task>(task));
}

// ---------------------------------------------------------------- what conditions count

void AchieveTaskModel::OnRefreshCostMoney(int count) {
  if (!BaseTaskInfo) return;
  // The count is the new total, not an increase.
  BaseTaskInfo->totalCostMoney = count;
  MessageCenter::DispatchMessage(kAchievementsChanged);
}

void AchieveTaskModel::OnRefreshCardSwap(int count) {
  if (BaseTaskInfo) BaseTaskInfo->cardSwapCount = count;
  MessageCenter::DispatchMessage(kAchievementsChanged);
}

void AchieveTaskModel::OnAchPointAwardReceiveNum(int count) {
  if (BaseTaskInfo) BaseTaskInfo->taskPointTakeCount = count;
}

void AchieveTaskModel::OwnAchieveItemValueChange(int num) {
  // Replaces the stock with the full amount, as opposed to Init, which adds up stacks.
  OwnAchieveItemPoint = num;
  MessageCenter::DispatchMessage(kBouquetsChanged);
}

void AchieveTaskModel::MonitorAchieveTaskEvent(const Protocol::AwardMsg& award) {
  // The item stays null without a bag item or without a configuration row; the switch below then
  // sees ItemType::None and only roles or equipment in the message can count.
  const auto* item = award.has_bagitem() ? Cfg_Item_JsonReader::GetConfig(award.bagitem().itemid()) : nullptr;
  bool counts = award.has_role() || award.has_equip();
  switch (item ? item->GetItemType() : ItemType::None) {
    case ItemType::Hero:
    case ItemType::Equip:
    case ItemType::Battle:
    case ItemType::Skin:
    case ItemType::Emotion:
    case ItemType::CardBack:
    case ItemType::Monument:
    case ItemType::FlashCard:
    case ItemType::Avatar:
    case ItemType::AvatarFrame:
      counts = true;
      break;
    default:
      break;
  }
  // This item is recognised by its id, whatever its type. Its itemnum is taken as the new total,
  // and kBouquetsChanged goes out before the single kAchievementsChanged below.
  if (item && item->itemId == Constant::AchieveItemID) {
    OwnAchieveItemValueChange(award.bagitem().itemnum());
    counts = true;
  }
  if (counts) MessageCenter::DispatchMessage(kAchievementsChanged);
}

int AchieveTaskModel::GetTaskCurNum(const Cfg_Task_JsonData& row) const {
  // Reads one counter through a pointer to member and gives 0 as long as BaseTaskInfo doesn't
  // exist.
  const auto counted = [this](int BaseTask::* what) { return BaseTaskInfo ? (*BaseTaskInfo).*what : 0; };
  // The condition type decides how the other columns are read: mods is a single mode for RankTask
  // and SpecTypeWinBattle but a list for SpecCardWinBattle, where conPara3 is the card. A new
  // TaskType needs its own case here, or its progress stays 0.
  switch (static_cast<TaskType>(row.conType)) {
    case TaskType::FriendTask:
      return static_cast<int>(
          Singleton<FriendModel>::Ref().FindByTy(FriendModel::EnumFriendType::Friend).size());
    case TaskType::RankTask:
      return RankIn(Number(row.mods));
    case TaskType::CumulativeloginTask:
      return counted(&BaseTask::loginDays);
    case TaskType::CumulativeRecharge:
      return counted(&BaseTask::totalCostMoney);
    case TaskType::CardTotalLevelTask:
      return Singleton<CardModel>::Ref().GetTotalCardLv();
    case TaskType::CollectTask:
      return Singleton<ItemModel>::Ref().GetOwnedItemTypeTotalNum(static_cast<ItemType>(Number(row.conPara2)),
                                                                  row.conPara3);
    case TaskType::SpecCardWinBattle:
      return WinsWith(row.conPara3, row.mods);
    case TaskType::CardSwap:
      return counted(&BaseTask::cardSwapCount);
    case TaskType::SpecTypeWinBattle:
      return WinsIn(Number(row.mods));
    default:
      return 0;
  }
}

bool AchieveTaskModel::JudegeAchieveTaskAvavible() const {
  // Each prize taken raises the bar by one full portion: at 100 points a prize and 2 taken, 300
  // points are needed and 299 are too few. The check for a positive portion matters because a
  // portion of 0 would make a prize due at all times.
  return BaseTaskInfo && AchieveRewardTotalPoint > 0 &&
         OwnAchieveItemPoint >= AchieveRewardTotalPoint * (BaseTaskInfo->taskPointTakeCount + 1);
}

// ---------------------------------------------------------------- awards

AchieveTaskModel::AwardData AchieveTaskModel::GetAwardDataFromAwardID(int awardId) {
  // Lines whose item has no configuration row are passed over, so the result is the first item
  // that can be shown.
  for (const CfgAwardItem& line : Cfg_Award_JsonReader::BuildAwardItemList(awardId))
    if (const auto* item = Cfg_Item_JsonReader::GetConfig(line.id))
      return {item->icon, line.num, line.id, item->GetItemType()};
  return {};
}

AchieveTaskModel::AwardData AchieveTaskModel::GetSelectAwardFromSelectID(int selectId) {
  for (const auto* row : Cfg_SelectAward_JsonReader::GetSelectAwards(selectId))
    if (Cfg_Item_JsonReader::GetConfig(row->itemId)) return {row->selectIcon, row->itemNum, row->itemId};
  return {};
}

std::unique_ptr<google::protobuf::RepeatedPtrField<Protocol::ItemRecord>>
AchieveTaskModel::GetMultiSelectAwardItems(int selectAwardID) {
  // Null means that there is no group, while an empty list means that the group has nothing for
  // this player.
  if (selectAwardID < 1) return nullptr;
  // The order matters: these are the values 0, 1 and 2 that ownFilter is compared with.
  enum { kToAll, kToWhoLacksIt, kToOwners };
  auto offers = std::make_unique<google::protobuf::RepeatedPtrField<Protocol::ItemRecord>>();
  const int64_t now = Singleton<TimeTools>::Ref().GetServerTime();
  for (const auto* row : Cfg_SelectAward_JsonReader::GetSelectAwards(selectAwardID)) {
    if (!Cfg_Item_JsonReader::IsBeginData(row->itemId, now)) continue;
    const bool owned = Singleton<CardModel>::Ref().GetActiveBaseCardByItemID(row->itemId) != nullptr;
    // With filter 1 an owned card is left out, with filter 2 one that is not owned; other values
    // let the row through.
    if ((row->ownFilter == kToWhoLacksIt && owned) || (row->ownFilter == kToOwners && !owned)) continue;
    Protocol::ItemRecord& offer = *offers->Add();
    // Index and awardselectid both carry the id of the row, not its position, so gaps left by
    // skipped rows do no harm.
    offer.set_index(row->id);
    offer.set_itemid(row->itemId);
    offer.set_itemnum(row->itemNum);
    offer.set_awardselectid(row->id);
  }
  return offers;
}

}  // namespace Game
