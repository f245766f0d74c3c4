/*
 * Sorts the rows of task and battle pass tables into lists and builds the comments under an
 * official post. The constructors register callbacks that split rows into main and weekly tasks,
 * or free and paid rewards, as pointers into the rows. GetSortedAwardsCfgs then filters those
 * lists by season and level limit, while GetOfficialCommentList reads its table anew on each call.
 */
#include "config/task_tables.h"

#include <algorithm>

#include "config/reader_entry.h"

namespace Game {

DESCRIBED(Cfg_Task_JsonData)
DESCRIBED(Cfg_MainTask_JsonData)
DESCRIBED(Cfg_CareerTask_JsonData)
DESCRIBED(Cfg_DailyCycleTask_JsonData)
DESCRIBED(Cfg_Activity_JsonData)
DESCRIBED(Cfg_ActivityConfig_JsonData)
DESCRIBED(Cfg_ActivityCon_JsonData)
DESCRIBED(Cfg_ActiveSeason_JsonData)
DESCRIBED(Cfg_ActiveLevel_JsonData)
DESCRIBED(Cfg_ActiveReward_JsonData)
DESCRIBED(Cfg_SignInReward_JsonData)
DESCRIBED(Cfg_OfficialCircle_JsonData)

Cfg_MainTask_JsonReader::Cfg_MainTask_JsonReader() {
  finishInitCallback.push_back([this] {
    for (const auto& [id, row] : Rows()) {
      (row.position == 0 ? mainConfigs : weeklyConfigs).push_back(&row);
      // The weekly count is the highest position, not the number of rows: rows at positions 1, 1
      // and 2 give 2. Main tasks sit at 0 and don't change it.
      maxWeeklyPosition = std::max(maxWeeklyPosition, row.position);
    }
  });
}

int Cfg_ActiveSeason_JsonReader::GetActiveLevelLimit(int season) {
  const Cfg_ActiveSeason_JsonData* row = GetConfig(season);
  return row ? row->activeLevelLimit : 0;
}

Cfg_ActiveReward_JsonReader::Cfg_ActiveReward_JsonReader() {
  finishInitCallback.push_back([this] {
    for (const auto& [id, row] : Rows()) (row.awardType == 1 ? normalCfgs : forPayCfgs).push_back(&row);
  });
}

auto Cfg_ActiveReward_JsonReader::GetSortedAwardsCfgs(int month) const -> std::pair<Rewards, Rewards> {
  // An unknown season has limit 0, which drops every reward above level 0.
  const int limit = Cfg_ActiveSeason_JsonReader::GetActiveLevelLimit(month);
  const auto pick = [&](const Rewards& all) {
    Rewards rewards;
    for (const auto* row : all)
      if (row->season == month && row->activeLv <= limit) rewards.push_back(row);
    // The sort isn't stable, so rewards of the same level may come in any order.
    std::ranges::sort(rewards, {}, &Cfg_ActiveReward_JsonData::activeLv);
    return rewards;
  };
  return {pick(normalCfgs), pick(forPayCfgs)};
}

std::vector<OfficialComment> Cfg_OfficialCircle_JsonReader::GetOfficialCommentList(int groupId, int atId) {
  std::vector<OfficialComment> comments;
  for (const auto& [id, row] : DataInFile()) {
    // `atId` is left out so that the post isn't listed as its own comment. For group 5, rows of
    // groups 4, 5, 5, 6 are skipped, taken, taken, and end the loop; this relies on ascending
    // groupID.
    if (row.groupID < groupId || row.display == 0 || id == atId) continue;
    if (row.groupID > groupId) break;
    OfficialComment comment{row.startTime,     GetOfficialId(id), 0,
                            row.speaker(),     row.content(),     row.portrait + "_" + row.portraitFrame,
                            row.interviewee(), row.sort};
    // The addressee stays 0 unless the row names an interviewee; then it is `atId` moved into the
    // official range, 7 becoming 100000007.
    if (!comment.addresseeName.empty()) comment.addressee = GetOfficialId(atId);
    comments.push_back(std::move(comment));
  }
  std::ranges::sort(comments, {}, &OfficialComment::order);
  return comments;
}

static const CfgReaders kTaskTables{
    CFG_READER(Task),           CFG_READER(MainTask),     CFG_READER(CareerTask),
    CFG_READER(DailyCycleTask), CFG_READER(Activity),     CFG_READER(ActivityConfig),
    CFG_READER(ActivityCon),    CFG_READER(ActiveSeason), CFG_READER(ActiveLevel),
    CFG_READER(ActiveReward),   CFG_READER(SignInReward), CFG_READER(OfficialCircle)};

}  // namespace Game
