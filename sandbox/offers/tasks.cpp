/*
 * Keeps the steps of a player's tasks, pays their awards and answers the client's requests about
 * them. Steps rise in two ways: CountForTasks adds events as they are reported, while ReadProgress
 * looks up totals that the account already holds. Both go through ForEachTask, so the career
 * chapter and the season ticket's sets move together. A claim has to pass IsReady; a finished
 * chapter then gives way to the next, and a set whose time is over is paid out and drawn anew by
 * FollowPassTasks.
 */
#include "sandbox/offers/tasks.h"

#include <algorithm>
#include <random>
#include <vector>

#include "config/task_tables.h"
#include "proto/proto_Request/ActiveTaskRequest.pb.h"
#include "proto/proto_Request/TaskRequest.pb.h"
#include "proto/proto_Response/ActiveTaskResponse.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/TaskResponse.pb.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/matches/battles.h"
#include "sandbox/matches/ranks.h"
#include "sandbox/people/friends.h"
#include "sandbox/state.pb.h"

// What players are asked to do: the chapters of their career, and the season ticket's tasks. Those of
// activities count the same way.

namespace sandbox {
namespace {

using namespace Protocol;

using TaskRow = Game::Cfg_Task_JsonData;

const TaskRow* RowOf(const Tables& tables, int task) {
  return tables.Row<Game::Cfg_Task_JsonReader>(task);
}
Feat FeatOf(const TaskRow& row) {
  return static_cast<Feat>(row.conType);
}
// The row is looked up first because GoalOf gives 0 for an unknown task, and step 0 would then
// pass as done. Callers read the award from the row right afterwards and rely on this check. A
// known task with goal 0 is ready from the start.
bool IsReady(const Tables& tables, const Task& task) {
  return RowOf(tables, task.id()) && task.state() != kClaimed && task.step() >= GoalOf(tables, task.id());
}

// ---- What the account tells ----

const Ranking* Season(const Player& player, int mode) {
  if (mode == kStandard) return &player.standard();
  if (mode == kPeak) return &player.newpeak().ranking();
  return mode == kRanked ? &player.ranking() : nullptr;
}

int RankIn(const Player& player, const Tables& tables, int mode) {
  const Ranking* season = Season(player, mode);
  return season ? RankFor(tables, mode, std::max(season->maxscore(), season->lastmonthscore())) : 0;
}

// Adds up over the modes listed in the row: 4 standard wins and 3 peak wins with the card make 7
// when both are listed. Modes not named here add nothing.
int WinsWith(const Player& player, int card, const std::string& modes) {
  int wins = 0;
  for (const Card& each : player.cards())
    if (each.cardid() == card)
      for (const int mode : Numbers(modes))
        wins += mode == kTraining   ? each.arenawincount()
                : mode == kStandard ? each.standardwincount()
                : mode == kPeak     ? each.peakwincount()
                : mode == kRanked   ? each.rankingwincount()
                                    : 0;
  return wins;
}

/// How far a task is that the account itself tells; -1 for those that are counted. The client computes the
/// same.
int Progress(Sandbox& servers, const SavedAccount& account, const TaskRow& row) {
  const Tables& tables = servers.tables;
  const Player& player = account.player();
  const int mode = std::atoi(row.mods.c_str());
  switch (FeatOf(row)) {
    case Feat::Friends:
      return CountFriends(servers, account);
    case Feat::Rank:
      return RankIn(player, tables, mode);
    case Feat::Visits:
      return player.baseinfo().logindays();
    case Feat::MoneySpent:
      return player.newshop().currencynum();
    case Feat::CardLevels: {
      int levels = 0;
      for (const Role& role : player.roles()) levels += role.rolestate() ? 0 : role.rolelv();
      for (const Equip& equip : player.equips()) levels += equip.equiplv();
      return levels;
    }
    case Feat::Cards:
      return static_cast<int>(
          std::ranges::count(player.cards(), std::atoi(row.conPara2.c_str()), &Card::cardtype));
    case Feat::WinsWithCard:
      return WinsWith(player, row.conPara3, row.mods);
    case Feat::Swaps:
      return player.baseinfo().cardswapcount();
    case Feat::Wins:
      if (mode == kTraining) return player.newarena().winbattlecount();
      return Season(player, mode) ? Season(player, mode)->winbattlecount() : 0;
    default:
      return -1;
  }
}

template <class Work>
void ForEachTask(SavedAccount& account, Work work) {
  // Visits the current chapter and every set of the three periods. Chapters already moved to the
  // saved list are left out, so their steps stay as they were.
  for (Task& task : *account.mutable_player()->mutable_achievementtask()->mutable_tasks()) work(task);
  ActiveTasks& pass = *account.mutable_pass_tasks();
  for (auto* set : {pass.mutable_daytasks(), pass.mutable_weektasks(), pass.mutable_monthtasks()})
    for (ActiveTask& each : *set)
      for (Task& task : *each.mutable_tasks()) work(task);
}

void ReadProgress(Change& change) {
  ForEachTask(change.saved, [&](Task& task) {
    const TaskRow* row = RowOf(change.tables, task.id());
    const int progress = row ? Progress(change.servers, change.saved, *row) : -1;
    // The step is capped at the goal and never falls: with goal 10 and step 7, a progress of 4
    // leaves 7, and 12 gives 10. Counted tasks and unknown rows come as -1 and are passed over.
    if (progress >= 0)  // a rank that he has reached counts, also once the season has taken it back
      task.set_step(std::max(task.step(), std::min(progress, GoalOf(change.tables, task.id()))));
  });
}

// ---- The chapters of a career ----

void FollowCareer(Change& change) {
  AchievementTask& chapter = *change.player.mutable_achievementtask();
  // An account without a chapter begins at the first. This has to happen before ReadProgress, or
  // the new tasks would keep step 0 until the next call.
  if (!chapter.chapter()) chapter = ChapterOf(change.tables, 1);
  ReadProgress(change);
  // Progress gives -1 for WholeChapter, so its step is set here from the claimed tasks beside it.
  // Three claimed make step 3; tasks that are merely finished do not count.
  const auto claimed = std::ranges::count(chapter.tasks(), kClaimed, &Task::state);
  for (Task& task : *chapter.mutable_tasks()) {
    const TaskRow* row = RowOf(change.tables, task.id());
    if (row && FeatOf(*row) == Feat::WholeChapter && task.state() != kClaimed)
      task.set_step(static_cast<int>(claimed));
  }
}
const Follows kFollowCareer(FollowCareer);

void TellChapter(Change& change, const request2701& request) {
  response2701 reply;
  // Finished chapters are searched first and the current one last, so the current one wins if both
  // carry the number. A chapter not yet reached is in neither place and ends in kGone.
  for (const AchievementTask& chapter : change.saved.chapters())
    if (chapter.chapter() == request.chapter()) *reply.mutable_achievementtask() = chapter;
  if (change.player.achievementtask().chapter() == request.chapter())
    *reply.mutable_achievementtask() = change.player.achievementtask();
  if (!reply.has_achievementtask()) return change.Fail(kGone);
  change.Reply(reply);
}
const Answers kTellChapter(2701, TellChapter);

void ClaimAchievement(Change& change, const request2702& request) {
  AchievementTask& chapter = *change.player.mutable_achievementtask();
  const auto task = std::ranges::find(*chapter.mutable_tasks(), request.taskid(), &Task::id);
  if (chapter.chapter() != request.chapter() || task == chapter.mutable_tasks()->end() ||
      !IsReady(change.tables, *task))
    return change.Fail(kStale);
  // From here on IsReady says no, so a repeated request earns nothing.
  task->set_state(kClaimed);
  const TaskRow& row = *RowOf(change.tables, task->id());
  response2702 reply;
  reply.set_chapter(request.chapter());
  reply.set_taskid(request.taskid());
  *reply.mutable_awards() = change.GiveAward(row.awardID);
  change.MustHear(reply.awards());
  change.Reply(reply);
  if (FeatOf(row) != Feat::WholeChapter) return;
  // Only a claimed WholeChapter task opens the next chapter: from 3 it asks for 4. If there is no
  // such row, chapter() is 0 and the last chapter stays in place with its claims.
  if (const AchievementTask next = ChapterOf(change.tables, chapter.chapter() + 1); next.chapter()) {
    *change.saved.add_chapters() = chapter;
    // chapter refers to the account's own message, so the copy above must be taken before this
    // overwrites it.
    chapter = next;
  }
}
const Answers kClaimAchievement(2702, ClaimAchievement);

// ---- The season ticket's tasks ----

struct Period {
  ActiveType type;
  int count;  // of the tasks in a set
};
constexpr Period kPeriods[] = {{DAY, 3}, {WEEK, 3}, {MONTH, 3}};

int EndOf(ActiveType period, const Clock& clock) {
  if (period == DAY) return clock.Midnight();
  return period == WEEK ? clock.Monday() : clock.NextMonth();
}

// Whatever is neither DAY nor WEEK ends up as the month, so a number from a client must be checked
// before it comes here.
google::protobuf::RepeatedPtrField<ActiveTask>& SetsOf(ActiveTasks& tasks, ActiveType period) {
  if (period == DAY) return *tasks.mutable_daytasks();
  return period == WEEK ? *tasks.mutable_weektasks() : *tasks.mutable_monthtasks();
}

/// Some of the tasks that the period has; those with more weight come more often.
ActiveTask Draw(const Tables& tables, const Period& period, unsigned seed) {
  constexpr int kFirst = 2000, kLast = 2999;
  std::vector<const TaskRow*> rows;
  for (const TaskRow& row : tables.Rows<Game::Cfg_Task_JsonReader>())
    if (row.id > kFirst && row.id <= kLast && row.group == period.type && row.weight > 0)
      rows.push_back(&row);
  // For a given table the seed alone decides the draw. FollowPassTasks makes it from the period's
  // end and the user id, so the same player gets the same set for the same period.
  std::mt19937 random(seed);
  ActiveTask set;
  while (!rows.empty() && set.tasks_size() < period.count) {
    // Weights are rebuilt each round since a drawn row leaves the list, which keeps a task from
    // coming twice. Weights 10 and 30 give the first row one chance in four; once it is drawn, the
    // second is certain. With fewer rows than count the set is simply smaller.
    std::vector<int> weights;
    for (const TaskRow* row : rows) weights.push_back(row->weight);
    const auto drawn = rows.begin() + std::discrete_distribution<int>(weights.begin(), weights.end())(random);
    set.add_tasks()->set_id((*drawn)->id);
    rows.erase(drawn);
  }
  return set;
}

}  // namespace

void FollowPassTasks(Change& change) {
  bool is_ready = false;
  response1604 push;
  push.set_isalert(1);  // only the ticket shows it
  for (const Period& period : kPeriods) {
    auto& sets = SetsOf(*change.saved.mutable_pass_tasks(), period.type);
    if (sets.empty() || sets[0].nextrefreshtime() <= change.Now()) {
      const int end = EndOf(period.type, change.servers.clock);
      for (const ActiveTask& set : sets)  // what he has done counts, though he has not said so
        for (const Task& task : set.tasks())
          if (IsReady(change.tables, task))
            push.mutable_awards()->MergeFrom(change.GiveAward(RowOf(change.tables, task.id())->awardID));
      // Must follow the payment above, which still reads the old tasks. Afterwards exactly one set
      // is left, the one that sets[0] means from here on.
      sets.Clear();
      *sets.Add() = Draw(change.tables, period, end + change.player.actinfo().userid());
      sets[0].set_nextrefreshtime(end);
      change.Mark(BATTLE_PASS_TASK, period.type);
    }
    for (const Task& task : sets[0].tasks()) is_ready |= IsReady(change.tables, task);
  }
  if (!push.awards().empty()) change.Push(1604, push);
  if (is_ready)
    change.Mark(BATTLE_PASS_TASK_AWARD, 0);
  else
    change.Unmark(BATTLE_PASS_TASK_AWARD, 0);
}

namespace {

const Follows kFollowPassTasks(FollowPassTasks);

void TellPassTasks(Change& change, const request2068&) {
  response2068 reply;
  *reply.mutable_activetasks() = change.saved.pass_tasks();
  change.Reply(reply);
}
const Answers kTellPassTasks(2068, TellPassTasks);

/// What is claimed leaves the list.
void ClaimPassTask(Change& change, const request2069& request) {
  if (request.activetype() < DAY || request.activetype() > MONTH) return change.Fail(kStale);
  auto& sets = SetsOf(*change.saved.mutable_pass_tasks(), static_cast<ActiveType>(request.activetype()));
  for (ActiveTask& set : sets) {
    const auto task = std::ranges::find(*set.mutable_tasks(), request.taskid(), &Task::id);
    if (task == set.mutable_tasks()->end() || !IsReady(change.tables, *task)) continue;
    // Taking the task out is what stops a second claim. The iterator is spent afterwards, so the
    // award is found through the request's id.
    set.mutable_tasks()->erase(task);
    response2069 reply;
    reply.set_activetype(request.activetype());
    reply.set_taskid(request.taskid());
    *reply.mutable_awards() = change.GiveAward(RowOf(change.tables, request.taskid())->awardID);
    change.MustHear(reply.awards());
    return change.Reply(reply);
  }
  change.Fail(kStale);
}
const Answers kClaimPassTask(2069, ClaimPassTask);

}  // namespace

int GoalOf(const Tables& tables, int task) {
  const TaskRow* row = RowOf(tables, task);
  return row ? row->conPara1 : 0;
}

AchievementTask ChapterOf(const Tables& tables, int number) {
  AchievementTask chapter;
  const auto* row = tables.Row<Game::Cfg_CareerTask_JsonReader>(number);
  // chapter() stays 0 here, and by that callers notice that there is no such chapter.
  if (!row) return chapter;
  chapter.set_chapter(number);
  for (const int task : {row->taskID1, row->taskID2, row->taskID3, row->taskID4})
    if (task) chapter.add_tasks()->set_id(task);
  return chapter;
}

void CountForTasks(Change& change, Feat feat, int times) {
  // Gives the new step for a matching task, at most the goal, and the old one for all others: step
  // 4 with 3 more and goal 5 becomes 5. Returning the old step lets both loops store the result
  // without a check of their own.
  const auto count = [&](int task, int step) {
    const TaskRow* row = RowOf(change.tables, task);
    return row && FeatOf(*row) == feat ? std::min(step + times, row->conPara1) : step;
  };
  ForEachTask(change.saved, [&](Task& task) { task.set_step(count(task.id(), task.step())); });
  // Activities have their own kind of task, with finishnum in place of step, so ForEachTask does
  // not reach them.
  for (auto& [id, activity] : *change.saved.mutable_activities()->mutable_common())
    for (ActivityTask& task : *activity.mutable_tasks())
      task.set_finishnum(count(task.taskid(), task.finishnum()));
}

}  // namespace sandbox
