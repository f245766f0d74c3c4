/*
 * Keeps the player's star road and the standard and ranked seasons, and works out which of their
 * rewards can be claimed. At login the old state has to go first; then the records that the reply
 * holds are parsed into their own fields. Parsing matches a record with the config tables: the
 * road builds its reward list once and gives it new statuses with later records, while a season's
 * list is rebuilt each time. The red points read those statuses, so they show what the last parse
 * or refresh left. The count of wins in a row lives apart, in the device settings.
 */
#include "model/battles/new_arena_model.h"

#include <algorithm>
#include <cstdlib>

#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "engine/core/log.h"
#include "engine/services/settings.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/time_tools.h"
#include "model/battles/arena_events.h"
#include "model/battles/match_level_model.h"
#include "model/cards/card_events.h"
#include "model/player/player_model.h"
#include "model/player/red_point_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

namespace {

constexpr const char* kWinsInARow = "TaskSeriesWinNum";

const AtStart<NewArenaModel> kStartNewArenaModel("NewArenaModel");
// Has to run before the three parsers below: run after them, it would throw away what they have
// just stored.
const AtLogin kClearNewArenaModel("NewArenaModel.Clear", [](const Protocol::response1002&) {
  Singleton<NewArenaModel>::Ref().Clear();
});
// A reply without this season stores nothing, so after the clearing `standard` stays empty, which
// is how the model says that the mode is not open.
const AtLogin kStandardSeason("NewArenaModel.ParseStandard", [](const Protocol::response1002& reply) {
  if (reply.pyr().has_standard()) Singleton<NewArenaModel>::Ref().ParseStandard(reply.pyr().standard());
});
const AtLogin kRankedSeason("NewArenaModel.ParseRanking", [](const Protocol::response1002& reply) {
  if (reply.pyr().has_ranking()) Singleton<NewArenaModel>::Ref().ParseRanking(reply.pyr().ranking());
});
const AtLogin kStarRoad("NewArenaModel.ParseNewArena", [](const Protocol::response1002& reply) {
  if (reply.pyr().has_newarena()) Singleton<NewArenaModel>::Ref().ParseNewArena(reply.pyr().newarena());
});

// What waits to be claimed.
const RedPointLeaf kRewards[] = {
    {RedPointConst::starReward,
     [] {
       // The road may be missing, so it is tested before it is asked; a reward that is found
       // counts as true.
       const auto& arena = Singleton<NewArenaModel>::Ref().newArena;
       return RedPoint{RedPointType::Img, arena && arena->GetAvailableStarReward()};
     },
     kStarsChanged, kStarsWon, kArenaTold, kStarRewardTaken, kStarRewardChosen},
    {RedPointConst::rankingReward,
     [] { return RedPoint{RedPointType::Img, Singleton<NewArenaModel>::Ref().HasReward()}; }, kArenaTold,
     kStarRewardChosen, kSeasonRewardTaken},
    {RedPointConst::standardReward,
     [] { return RedPoint{RedPointType::Img, Singleton<NewArenaModel>::Ref().HasStandardReward()}; },
     kArenaTold, kStarRewardChosen, kSeasonRewardTaken},
};

bool AnyAvailable(const std::vector<NewArenaModel::DuelReward>& rewards) {
  return std::ranges::any_of(
      rewards, [](const auto& reward) { return reward.status == NewArenaModel::RewardStatus::Available; });
}

// Puts the user id in front, so that players who share a device keep separate values: user 42 gets
// "42TaskSeriesWinNum". The account must be known by then, or the key belongs to another id.
std::string KeyOf(const std::string& name) {
  return std::to_string(Singleton<PlayerModel>::Ref().AccountInfo.userId) + name;
}

}  // namespace

// Lists the rewards and the functions that the table ties to star levels, all with status None
// until a record arrives. Rows that need 0 stars earn nothing and are left out. Without the table
// both lists stay empty, and the lookups below then find nothing.
NewArenaModel::NewArena::NewArena() {
  const auto* table = Cfg_ArenaStarTotal_JsonReader::Get<Cfg_ArenaStarTotal_JsonReader>();
  if (!table) return;
  for (const Cfg_ArenaStarTotal_JsonData* row : table->ListData) {
    if (row->totalStar == 0) continue;
    starRewards.push_back(std::make_shared<StarReward>(StarReward{row}));
    if (row->unlock > 0)
      starUnlocks.push_back({row->lv, row->totalStar, static_cast<StarUnlockFuncType>(row->unlock)});
  }
}

// Takes the first available one in the list. RefreshStarRewards withdraws the others, so after it
// there is at most one to find.
std::shared_ptr<NewArenaModel::StarReward> NewArenaModel::NewArena::GetAvailableStarReward() const {
  const auto found = std::ranges::find(starRewards, StarRewardStatus::Available,
                                       [](const auto& reward) { return reward->status; });
  return found == starRewards.end() ? nullptr : *found;
}

// Wants the exact number of stars of a row; a number between two rows finds nothing.
std::shared_ptr<NewArenaModel::StarReward> NewArenaModel::NewArena::GetStarRewardByStar(int totalStar) const {
  const auto found =
      std::ranges::find(starRewards, totalStar, [](const auto& reward) { return reward->cfg->totalStar; });
  return found == starRewards.end() ? nullptr : *found;
}

// Takes over the server's statuses, then leaves one reward at most on offer among those the record
// names. Rewards that it does not name keep the status they had. With levels 3, 2 and 5 all
// available, in the order of their award codes, 3 is offered first, 2 displaces it, and 5 is set
// to None, so 2 remains.
void NewArenaModel::NewArena::RefreshStarRewards(
    const google::protobuf::RepeatedPtrField<Protocol::ArenaReward>& rewards) {
  std::vector<const Protocol::ArenaReward*> sorted;
  for (const Protocol::ArenaReward& reward : rewards) sorted.push_back(&reward);
  // Sorts pointers, not the records, because the message is const; equal codes keep the server's
  // order.
  std::ranges::stable_sort(sorted, {}, [](const auto* reward) { return reward->awardcode(); });

  std::shared_ptr<StarReward> lowest;  // of those that the server would pay out, only this one is offered
  for (const Protocol::ArenaReward* record : sorted) {
    const auto found = std::ranges::find(starRewards, record->awardcode(),
                                         [](const auto& reward) { return reward->cfg->awardCode; });
    if (found == starRewards.end()) continue;
    StarReward& reward = **found;
    // The clamp keeps the cast inside the enum: a state of 2 becomes Received, and -3 becomes
    // None.
    reward.status = static_cast<StarRewardStatus>(std::clamp(record->receivestate(), -1, 1));
    // Comes before the choice of the lowest, so the function of a level gets the server's own
    // status even when its reward is withdrawn below.
    RefreshStarUnlockStatus(reward.cfg->lv, reward.status);
    if (reward.status != StarRewardStatus::Available) continue;
    if (!lowest) {
      lowest = *found;
    } else if (reward.cfg->lv >= lowest->cfg->lv) {
      // A code that comes twice finds the same reward again; without this test it would withdraw
      // itself and nothing would be offered.
      if (*found != lowest) reward.status = StarRewardStatus::None;
    } else {
      lowest->status = StarRewardStatus::None;
      lowest = *found;
    }
  }
}

// Makes every function up to this level available, apart from those already received, which must
// not fall back.
void NewArenaModel::NewArena::RefreshStarUnlockAvailabel(int lv) {
  for (StarUnlockFunc& function : starUnlocks)
    if (function.starLv <= lv && function.status != StarRewardStatus::Received)
      function.status = StarRewardStatus::Available;
}

// Received is final here: a later record with a lower status does not lock the function again.
void NewArenaModel::NewArena::RefreshStarUnlockStatus(int lv, StarRewardStatus status) {
  const auto found = std::ranges::find(starUnlocks, lv, &StarUnlockFunc::starLv);
  if (found != starUnlocks.end() && found->status != StarRewardStatus::Received) found->status = status;
}

// Being available is not enough; the function opens once its status is Received.
bool NewArenaModel::NewArena::JudegeStarUnlock(StarUnlockFuncType type) const {
  const StarUnlockFunc* function = GetStarUnlockData(type);
  return function && function->status == StarRewardStatus::Received;
}

// The pointer leads into `starUnlocks`, which is filled in the constructor and not resized later,
// so it holds as long as the road itself, that is until Clear.
const NewArenaModel::StarUnlockFunc* NewArenaModel::NewArena::GetStarUnlockData(
    StarUnlockFuncType type) const {
  const auto found = std::ranges::find(starUnlocks, type, &StarUnlockFunc::unlockType);
  return found == starUnlocks.end() ? nullptr : &*found;
}

void NewArenaModel::Clear() {
  newArena.reset();
  newArenaRank.reset();
  ranking.reset();
  standard.reset();
  starNumOfArenaReward = 0;
  saveArenaRewardType = AreanRewardType::None;
  duelRewards.clear();
  standardRewards.clear();
}

// Updates the road in place, so the pointer it returns stays the same from record to record until
// Clear. The first record finds a new road, so the last level and stars are 0.
NewArenaModel::NewArena* NewArenaModel::ParseNewArena(const Protocol::NewArena& record) {
  if (!newArena) newArena = std::make_unique<NewArena>();
  NewArena& road = *newArena;
  // The old values must be saved before the new ones overwrite them: with 40 stars stored and 45
  // in the record, `lastStar` becomes 40 and `star` 45.
  road.lastStarLv = road.starLv;
  road.lastStar = road.star;
  road.starLv = std::max(record.starlv(), 1);
  road.star = record.stars();
  road.RefreshStarRewards(record.rewards());
  // Must follow the rewards: they can set a function to None, and this raises it again if its
  // level has been reached.
  road.RefreshStarUnlockAvailabel(record.starlv());
  road.firstWinSt = static_cast<FirstWinStatus>(record.firstwinst());
  road.winBattleCount = record.winbattlecount();
  road.firstWinNextRefreshTime = record.firstwinnextrefreshtime();
  return &road;
}

// Changes the number of stars alone; `lastStar`, the level and the reward statuses wait for the
// next full record.
void NewArenaModel::ParseNewArenaStars(int stars) {
  if (newArena) newArena->star = stars;
}

// Stores a fresh copy instead of changing the old one, so whoever still holds the earlier pointer
// keeps the earlier record.
NewArenaModel::RankingPtr NewArenaModel::ParseRanking(const Protocol::Ranking& record) {
  ranking = std::make_shared<Protocol::Ranking>(record);
  ParseDuelRewards(duelRewards, *ranking, MatchLevelModel::kRanked);
  return ranking;
}

NewArenaModel::RankingPtr NewArenaModel::ParseStandard(const Protocol::Ranking& record) {
  standard = std::make_shared<Protocol::Ranking>(record);
  ParseDuelRewards(standardRewards, *standard, MatchLevelModel::kStandard);
  return standard;
}

bool NewArenaModel::HasReward() const {
  return AnyAvailable(duelRewards);
}
bool NewArenaModel::HasStandardReward() const {
  return AnyAvailable(standardRewards);
}

// Goes through the five slots of an award and skips those without an id or with an item that the
// table lacks, so the list can be shorter than five. An unknown award gives an empty list.
std::vector<NewArenaModel::DuelRewardItem> NewArenaModel::CreateDuelRewardItemList(int awardId) {
  std::vector<NewArenaModel::DuelRewardItem> items;
  const auto* award = Cfg_Award_JsonReader::GetConfig(awardId);
  if (!award) return items;
  const std::pair<int, int> parts[] = {{award->itemId1, award->itemNum1},
                                       {award->itemId2, award->itemNum2},
                                       {award->itemId3, award->itemNum3},
                                       {award->itemId4, award->itemNum4},
                                       {award->itemId5, award->itemNum5}};
  for (const auto& [id, num] : parts)
    if (const auto* item = id > 0 ? Cfg_Item_JsonReader::GetConfig(id) : nullptr)
      items.push_back({item->itemId, item->icon, num});
  return items;
}

// Rebuilds the list for the record's month and mode, then sets the statuses. The list is emptied
// first, so without the table nothing of an older season remains.
void NewArenaModel::ParseDuelRewards(std::vector<DuelReward>& rewards, const Protocol::Ranking& record,
                                     int battleType) {
  rewards.clear();  // month, player or language may be others
  auto* table = Cfg_RankReward_JsonReader::Get<Cfg_RankReward_JsonReader>();
  if (!table) return;
  const size_t dash = record.month().find('-');
  // The month is the number after the first dash: "2024-07" gives 7. Without a dash the current
  // month is used.
  const int month =
      dash == std::string::npos ? TimeTools::GetCurMonth() : std::atoi(record.month().c_str() + dash + 1);
  for (const auto* row : table->GetRankRewardListFromMonth(month, battleType)) {
    const auto* rank = Cfg_Rank_JsonReader::GetConfig(row->rankId);
    // The rank supplies the name, the icon and the threshold, so a row without one cannot be shown
    // or earned.
    if (!rank) {
      engine::LogWarning("rank reward {} is for rank {}, which does not exist", row->id, row->rankId);
      continue;
    }
    rewards.push_back(
        {row->id, rank->rank, rank->rankName(), rank->rankIconBig, CreateDuelRewardItemList(row->award)});
  }
  RefreshDuelRewards(rewards, record);
}

void NewArenaModel::RefreshDuelRewards(std::vector<DuelReward>& rewards, const Protocol::Ranking& record) {
  for (DuelReward& reward : rewards) RefreshRewardStatus(reward, record);
}

// A reward that was taken is recognised by its row id and stays Received. Otherwise the best score
// of the season decides, not the present one, and a higher rank includes the lower ones: with rank
// 5 reached, rewards for ranks 3 and 5 are available and one for rank 7 is not. If a table, the
// row or the rank is missing, it is UnAvailable.
void NewArenaModel::RefreshRewardStatus(DuelReward& reward, const Protocol::Ranking& record) {
  const auto& taken = record.seasonrewards();
  // Tested first, because a taken reward also passes the test of rank below and would be offered
  // again.
  if (std::ranges::any_of(taken, [&](const auto& item) { return item.index() == reward.id; })) {
    reward.status = NewArenaModel::RewardStatus::Received;
    return;
  }
  auto* ranks = Cfg_Rank_JsonReader::Get<Cfg_Rank_JsonReader>();
  const auto* row = Cfg_RankReward_JsonReader::GetConfig(reward.id);
  const auto* reached = ranks && row ? ranks->GetRankTotalPoint(record.maxscore(), row->mods).first : nullptr;
  reward.status = reached && reached->rank >= reward.rank ? NewArenaModel::RewardStatus::Available
                                                          : NewArenaModel::RewardStatus::UnAvailable;
}

// Refills the same object, so a pointer from an earlier call shows the new list. The player's own
// entry becomes null when the reply has none.
NewArenaModel::NewArenaRank* NewArenaModel::ParseNewArenaRank(const Protocol::response1442& reply) {
  if (!newArenaRank) newArenaRank = std::make_unique<NewArenaRank>();
  newArenaRank->selfRank =
      reply.has_selfrank() ? std::make_shared<Protocol::NewArenaRank>(reply.selfrank()) : nullptr;
  newArenaRank->ranks.clear();
  for (const Protocol::NewArenaRank& rank : reply.ranks())
    newArenaRank->ranks.push_back(std::make_shared<Protocol::NewArenaRank>(rank));
  newArenaRank->months.assign(reply.months().begin(), reply.months().end());
  newArenaRank->battleType = reply.battletype();
  return newArenaRank.get();
}

// Other modes leave the count as it is: they neither add to a series nor break it.
void NewArenaModel::SetContinuousField(bool isWin, int battleType) {
  using PVP::BattleType;
  const auto type = static_cast<BattleType>(battleType);
  if (type == BattleType::Training || type == BattleType::Standard || type == BattleType::Peak ||
      type == BattleType::Ranking)
    RecordTaskOpenBattleWinCount(isWin);
}

// A win adds 1 to the stored count, so 2 becomes 3. A defeat sets it to 0, and so does a win while
// the task function is not in use.
void NewArenaModel::RecordTaskOpenBattleWinCount(bool isWin) {
  const bool counts =
      isWin && Singleton<PlayerModel>::Ref().GetFunctionState(PlayerModel::FunctionType::Func_TaskSwitch) ==
                   PlayerModel::FunctionState::Used;
  engine::Settings::SetInt(KeyOf(kWinsInARow), counts ? GetBattleWinCount(kWinsInARow) + 1 : 0);
}

int NewArenaModel::GetBattleWinCount(const std::string& name) const {
  return engine::Settings::GetInt(KeyOf(name));
}

// Fills `star` whatever the answer is. A record with a rank below 1 counts as closed, just like no
// record.
bool NewArenaModel::IsRankingUnavailable(int& star) const {
  star = LoadConfigMgr::GetGlobalInt("rankModeUnlock");
  return !ranking || ranking->rank() < 1;
}

// Any type other than standard gets the ranked list. The reference is to the live list, whose
// elements go when the season is parsed again.
const std::vector<NewArenaModel::DuelReward>& NewArenaModel::GetRewardDataByBattleType(int battleType) const {
  return battleType == MatchLevelModel::kStandard ? standardRewards : duelRewards;
}

// Empties the list of taken rewards in the ranked record; the statuses in `duelRewards` stay until
// they are refreshed.
void NewArenaModel::ClearSeasonReward() {
  if (ranking) ranking->clear_seasonrewards();
}

}  // namespace Game
