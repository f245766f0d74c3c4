/*
 * Indexes the rank, star and reward tables once their rows are read, and tells where a score or a
 * number of stars stands on its ladder. The constructors only register callbacks; these run after
 * reading and group pointers to the rows by mode, rank or win count, so the rows must stay where
 * they are while the indexes are in use. Star totals and ranks by points share one search for the
 * step reached and the next, while the arena ladder is walked separately because it also counts
 * stars within a rank.
 */
#include "config/rank_tables.h"

#include <algorithm>

#include "config/reader_entry.h"
#include "engine/core/log.h"

namespace Game {

DESCRIBED(Cfg_ArenaRank_JsonData)
DESCRIBED(Cfg_ArenaRank_JsonReader::Stars)
DESCRIBED(Cfg_ArenaStar_JsonData)
DESCRIBED(Cfg_ArenaStarTotal_JsonData)
DESCRIBED(Cfg_ArenaStarLvUp_JsonData)
DESCRIBED(Cfg_ArenaTask_JsonData)
DESCRIBED(Cfg_ArenaNPC_JsonData)
DESCRIBED(Cfg_Rank_JsonData)
DESCRIBED(Cfg_RankReward_JsonData)
DESCRIBED(Cfg_PeakAward_JsonData)
DESCRIBED(Cfg_DuelModeRankReward_JsonData)

namespace {

/// Where a value stands among steps in ascending order: the step reached and the one behind it.
template <class Steps, class Bound>
std::pair<size_t, size_t> Place(const Steps& steps, int value, Bound bound) {
  // The steps must not be empty, or this wraps round to a huge index. GetArenaStarTotal tests for
  // that first.
  const size_t last = steps.size() - 1;
  // Below 1 the first step counts as reached and the second as next; a single step serves as both.
  if (value < 1) return {0, std::min<size_t>(1, last)};
  size_t next = 0;
  while (next < steps.size() && value >= bound(*steps[next])) ++next;
  // With bounds 1, 10 and 20, a value of 12 stops at index 2 and gives {1, 2}, while 25 passes all
  // and gives {2, 2}. A value of 1 or more below the first bound gives {0, 0}.
  if (next == steps.size()) return {last, last};
  return {next > 0 ? next - 1 : 0, next};
}

}  // namespace

Cfg_ArenaRank_JsonReader::Cfg_ArenaRank_JsonReader() {
  finishInitCallback.push_back([this] {
    for (const auto& [id, row] : Rows()) {
      // Mode 1 goes to the arena ladder, every other mode to the peak one.
      Ladder& ladder = row.mode == 1 ? arena_ : peak_;
      // The highest rank must be above 0 to be taken; if there is none, max stays null and
      // GetStarNumAndGrade returns an empty result.
      if (row.rank > (ladder.max ? ladder.max->rank : 0)) ladder.max = &row;
      if (!ladder.min || row.rank < ladder.min->rank) ladder.min = &row;
      ladder.ranks[row.rank] = &row;
    }
  });
}

const Cfg_ArenaRank_JsonData* Cfg_ArenaRank_JsonReader::GetRankData(int rank, int mode) const {
  const auto& ranks = Of(mode).ranks;
  if (const auto found = ranks.find(rank); found != ranks.end()) return found->second;
  engine::LogWarning("{}ArenaRank Table Error! Rank:{} do not contain data.", mode == 1 ? "" : "Peak", rank);
  return nullptr;
}

Cfg_ArenaRank_JsonReader::Stars Cfg_ArenaRank_JsonReader::GetStarNumAndGrade(int Score, int mode) const {
  const Ladder& ladder = Of(mode);
  if (!ladder.min || !ladder.max) return {};
  Stars stars{0, 0, ladder.min->rank};
  int base = 0;
  // Counts on ranks coming in ascending order with rising totalPoint. With ranks 1, 2, 3 at 0, 10,
  // 30 points, a score of 12 passes 1 and 2 and stops at 3: Grade is 2, StarNum 12 - 10 + 1 = 3,
  // and StarNumMax below becomes 30 - 10 = 20.
  for (const auto& [rank, row] : ladder.ranks) {
    if (Score < row->totalPoint) {
      stars.StarNum = Score - base + 1;
      break;
    }
    stars.Grade = rank;
    base = row->totalPoint;
  }
  // No row follows the top rank to break off the loop, so its stars are counted here and
  // StarNumMax stays 0. In the example a score of 30 gives one star.
  if (stars.Grade == ladder.max->rank) {
    stars.StarNum = Score - ladder.max->totalPoint + 1;
    return stars;
  }
  const auto* own = GetRankData(stars.Grade, mode);
  // The next rank is looked up by number, so ranks have to be consecutive; at a gap StarNumMax
  // stays 0 and a warning is logged.
  const auto* next = own ? GetRankData(stars.Grade + 1, mode) : nullptr;
  if (next) stars.StarNumMax = next->totalPoint - own->totalPoint;
  return stars;
}

Cfg_ArenaStarTotal_JsonReader::Cfg_ArenaStarTotal_JsonReader() {
  finishInitCallback.push_back([this] {
    for (const auto& [id, row] : Rows()) ListData.push_back(&row);
    // Place needs ascending bounds, and the rows do not come ordered by totalStar.
    std::ranges::sort(ListData, {}, &Cfg_ArenaStarTotal_JsonData::totalStar);
  });
}

Cfg_ArenaStarTotal_JsonReader::Step Cfg_ArenaStarTotal_JsonReader::GetArenaStarDataFromLv(int lv) const {
  for (Step step : ListData)
    if (step->lv == lv) return step;
  return nullptr;
}

Cfg_ArenaStarTotal_JsonReader::Step Cfg_ArenaStarTotal_JsonReader::FindStep(int lv) {
  const auto* table = Get<Cfg_ArenaStarTotal_JsonReader>();
  return table ? table->GetArenaStarDataFromLv(lv) : nullptr;
}

std::pair<Cfg_ArenaStarTotal_JsonReader::Step, Cfg_ArenaStarTotal_JsonReader::Step>
Cfg_ArenaStarTotal_JsonReader::GetArenaStarTotal(int star) const {
  if (ListData.empty()) return {};
  auto [reached, next] =
      Place(ListData, star, [](const Cfg_ArenaStarTotal_JsonData& row) { return row.totalStar; });
  // Moves the next step on to the first one whose reward is open. With steps at 10, 20 and 30 and
  // 12 stars, next is 20, but 30 if only that one is open. Without the hook, or with nothing open,
  // the plain next step stays.
  if (star >= 1 && next != reached)
    for (size_t i = next; i < ListData.size(); ++i)
      if (HasOpenReward && HasOpenReward(ListData[i]->totalStar)) {
        next = i;
        break;
      }
  return {ListData[reached], ListData[next]};
}

float Cfg_ArenaStarLvUp_JsonReader::GetStarLvUpProgress(int star, int starLv) {
  const auto* own = GetConfig(starLv);
  const auto* next = GetConfig(starLv + 1);
  // No higher level means the bar is full.
  if (!next) return 1;
  // Keeps the division below from a zero or negative span. From 10 to 30 stars, 15 gives 5 / 20 =
  // 0.25.
  if (!own || next->star <= own->star) return 0;
  return std::clamp(static_cast<float>(star - own->star) / static_cast<float>(next->star - own->star), 0.0f,
                    1.0f);
}

Cfg_Rank_JsonReader::Cfg_Rank_JsonReader() {
  finishInitCallback.push_back([this] {
    // The lists keep the order of the rows and are not sorted, so within a mode totalPoint must
    // rise in that order for Place to work.
    for (const auto& [id, row] : Rows()) DicData[row.mods].push_back(&row);
  });
}

std::pair<Cfg_Rank_JsonReader::Rank, Cfg_Rank_JsonReader::Rank> Cfg_Rank_JsonReader::GetRankTotalPoint(
    int point, int mode) const {
  const auto ladder = DicData.find(mode);
  if (ladder == DicData.end()) return {};
  const auto [reached, next] =
      Place(ladder->second, point, [](const Cfg_Rank_JsonData& row) { return row.totalPoint; });
  return {ladder->second[reached], ladder->second[next]};
}

Cfg_Rank_JsonReader::Rank Cfg_Rank_JsonReader::GetRankJsonDataFromRank(int rank, int mode) const {
  const auto ladder = DicData.find(mode);
  if (ladder != DicData.end())
    for (Rank row : ladder->second)
      if (row->rank == rank) return row;
  return nullptr;
}

const std::vector<Cfg_Rank_JsonReader::RankModeBigRank>* Cfg_Rank_JsonReader::GetBigRankFromMods(
    int mode) const {
  const auto found = DicModeBigRank.find(mode);
  if (found != DicModeBigRank.end()) return &found->second;
  engine::LogError("Rank Table is error!!!");
  return nullptr;
}

Cfg_RankReward_JsonReader::Cfg_RankReward_JsonReader() {
  finishInitCallback.push_back([this] {
    for (const auto& [id, row] : Rows()) dicItemlist[row.mods].push_back(&row);
  });
}

std::vector<const Cfg_RankReward_JsonData*> Cfg_RankReward_JsonReader::GetRankRewardListFromMonth(
    int month, int mods) const {
  std::vector<const Cfg_RankReward_JsonData*> rewards;
  if (const auto found = dicItemlist.find(mods); found != dicItemlist.end())
    for (const auto* row : found->second)
      if (row->month == month) rewards.push_back(row);
  return rewards;
}

Cfg_PeakAward_JsonReader::Cfg_PeakAward_JsonReader() {
  finishInitCallback.push_back([this] {
    // Of several rows with the same winCount the last one read stays.
    for (const auto& [id, row] : Rows()) winCountToPeakAwardData[row.winCount] = &row;
  });
}

const Cfg_PeakAward_JsonData* Cfg_PeakAward_JsonReader::GetPeakAwardDataByWinNum(int winNum) const {
  // Exact matches only: with rows for 3 and 6 wins, 5 gives null.
  const auto found = winCountToPeakAwardData.find(winNum);
  return found == winCountToPeakAwardData.end() ? nullptr : found->second;
}

static const CfgReaders kRankTables{CFG_READER(ArenaRank),      CFG_READER(ArenaStar),
                                    CFG_READER(ArenaStarTotal), CFG_READER(ArenaStarLvUp),
                                    CFG_READER(ArenaTask),      CFG_READER(ArenaNPC),
                                    CFG_READER(Rank),           CFG_READER(RankReward),
                                    CFG_READER(PeakAward),      CFG_READER(DuelModeRankReward)};

}  // namespace Game
