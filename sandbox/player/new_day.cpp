#include <algorithm>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "config/guide_tables.h"
#include "config/task_tables.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/matches/battles.h"
#include "sandbox/matches/ranks.h"
#include "sandbox/offers/tasks.h"
#include "sandbox/people/mail.h"
#include "sandbox/people/people.h"
#include "sandbox/people/words.h"
#include "sandbox/player/notices.h"
#include "sandbox/serves.h"
#include "sandbox/state.pb.h"

// What a new day, week or month brings to whoever is here.

namespace sandbox {
namespace {

using namespace Protocol;

/// A day that was missed only waits. After the last one of the week its first comes again.
void TurnPage(SignStats& stamps) {
  constexpr int kDays = 7;
  const int before = stamps.section() == SECOND_SECTION ? kDays : 0;
  if (stamps.issign()) stamps.set_signid((stamps.signid() - before) % kDays + 1 + before);
  stamps.set_issign(false);
}

constexpr Words kLeftBehindLetter[] = {{"你落下的东西", "You left this behind"},
                                       {"这些是你挣来的，一直没领。都在这封信里，一样也没少。",
                                        "You had earned more than you took. It is all in this letter."}};
const Sayings kLeftBehindWords(kLeftBehindLetter);

/// What he has earned and not taken would be gone with the week or the month.
class LeftBehind {
 public:
  explicit LeftBehind(Change& change) : change_(change) {}
  void Add(int award) {
    for (const auto& [item, count] : ItemsOf(change_.tables, award)) items_[item] += count;
  }
  void Send() const {
    if (items_.empty()) return;
    sandbox::Send(change_, {.title = kLeftBehindLetter[0].english,
                            .content = kLeftBehindLetter[1].english,
                            .items = {items_.begin(), items_.end()}});
  }

 private:
  Change& change_;
  std::map<int, int> items_;
};

/// Activities without an end begin anew each week.
void BeginWeek(Change& change) {
  auto& mine = *change.saved.mutable_activities()->mutable_common();
  LeftBehind left(change);
  for (const auto& row : change.tables.Rows<Game::Cfg_EventConfig_JsonReader>()) {
    const auto activity = mine.find(row.eventId);
    if (activity == mine.end() || row.endDate) continue;
    for (const ActivityTask& task : activity->second.tasks())
      if (task.state() != HAVED_GET && task.finishnum() >= GoalOf(change.tables, task.taskid()))
        left.Add(change.tables.Row<Game::Cfg_Task_JsonReader>(task.taskid())->awardID);
    mine.erase(activity);
  }
  left.Send();
}

/// Who has lit the glue pot has paid for a gift a day: those of days that he has missed come by letter.
void CookOn(Change& change, int last) {
  const Clock& clock = change.servers.clock;
  LeftBehind left(change);
  for (auto& [id, pot] : *change.saved.mutable_activities()->mutable_distiller())
    for (ActivityTask& task : *pot.mutable_tasks()) {
      const int end = std::min(clock.Today(), clock.DayOf(static_cast<int>(pot.subexpires() / 1000)));
      for (int day = last + (task.state() == HAVED_GET); day < end; ++day)
        left.Add(change.tables.Row<Game::Cfg_Task_JsonReader>(task.taskid())->awardID);
      task.set_state(DONT_GET);
    }
  left.Send();
}

void FollowDay(Change& change) {
  const Clock& clock = change.servers.clock;
  const int today = clock.Today(), last = change.saved.last_day();
  if (last == today || !change.servers.game.Find(change.player.actinfo().userid())) return;
  change.saved.set_last_day(today);
  change.player.mutable_newarena()->set_firstwinst(change.saved.first_win_day() == today);
  if (!last) return;  // his first one
  Base& base = *change.player.mutable_baseinfo();
  base.set_logindays(base.logindays() + 1);
  if (last < clock.ThisMonday()) {
    change.player.mutable_active()->set_weekexp(0);
    BeginWeek(change);
  }
  constexpr int kLongAway = 14, kToClaim = 7;
  if (today - last >= kLongAway)
    change.player.mutable_actinfo()->set_comebackawardtime(change.Now() + kToClaim * Clock::kDay);
  for (auto& [id, stamps] : *change.saved.mutable_activities()->mutable_sign_in()) TurnPage(stamps);
  CookOn(change, last);
}
const Follows kFollowDay(FollowDay);

using Past = google::protobuf::RepeatedPtrField<ArenaRecord>;

/// The newest comes first.
void Remember(Past& past, ArenaRecord record) {
  constexpr int kMost = 12;
  *past.Add() = std::move(record);
  std::rotate(past.begin(), past.end() - 1, past.end());
  if (past.size() > kMost) past.RemoveLast();
}

/// Ranks go by the month. Who was high up begins the next one a little higher.
void FollowSeason(Change& change, int mode, Ranking& ranking, Past& past, LeftBehind& left) {
  const Clock& clock = change.servers.clock;
  const std::string month = clock.Season();
  if (ranking.month() == month) return;
  if (!ranking.month().empty()) {
    left.Add(PrizeLeft(change.tables, mode, ranking));
    if (mode != kRanked || IsOpen(change.saved, "peakModSwitch"))  // else he could have taken none
      for (const RankReward& reward : RewardsLeft(change.tables, mode, ranking)) left.Add(reward.award);
    ArenaRecord record;
    record.set_score(ranking.score());
    record.set_segment(ranking.rank());
    record.set_winbattlecount(ranking.winbattlecount());
    record.set_month(ranking.month());
    Remember(past, std::move(record));
    const int score = ranking.score();
    ranking.Clear();
    ranking.set_lastmonthscore(score);
    ranking.set_score(score / 2);
    ranking.set_maxscore(ranking.score());
    ranking.set_rank(RankFor(change.tables, mode, ranking.score()));
  }
  ranking.set_month(month);
  ranking.set_nextseasonendtime(clock.NextMonth());
}

void FollowSeasons(Change& change) {
  if (Accounts::IsPerson(change.player.actinfo().userid()))
    return;  // those who live here have a season of their own
  const std::string last = change.player.standard().month();
  LeftBehind left(change);
  FollowSeason(change, kRanked, *change.player.mutable_ranking(), *change.saved.mutable_past_ranked(), left);
  FollowSeason(change, kStandard, *change.player.mutable_standard(), *change.saved.mutable_past_standard(),
               left);
  if (last != change.player.standard().month() && !last.empty()) {
    ArenaRecord record;
    record.set_score(change.player.newpeak().monthtotalwins());
    record.set_month(last);
    Remember(*change.saved.mutable_past_arena(), std::move(record));
    change.player.mutable_newpeak()->set_monthtotalwins(0);
  }
  left.Send();
}
const Follows kFollowSeasons(FollowSeasons);

/// Whoever is here at midnight hears at once what the new day brings; and at Greenwich's, when the season
/// ticket turns.
void WaitForMidnight(Sandbox& servers) {
  constexpr float kLater = 0.5f;
  const int now = servers.clock.Now();
  const int wait = std::min(servers.clock.Midnight(), (now / Clock::kDay + 1) * Clock::kDay) - now;
  servers.clock.Later(static_cast<float>(wait) + kLater, [&servers] {
    LetPeopleClimb(servers);
    std::vector<int> here;
    for (const std::shared_ptr<Session>& session : servers.game.Sessions())
      if (session->account) here.push_back(session->UserId());
    for (const int user : here) Change::Make(servers, user, TellNotices);
    WaitForMidnight(servers);
  });
}
const Serves kMidnight(WaitForMidnight);

}  // namespace
}  // namespace sandbox
