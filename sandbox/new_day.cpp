/*
 * Brings an account up to date when the day or the month has changed since it was last looked at.
 * FollowDay compares the saved day with today and moves on the login count, sign-in pages and
 * weekly activities; FollowSeasons compares the saved months, files the old season away and mails
 * what was not taken. Both store the new date, so that running them again changes nothing.
 * WaitForMidnight makes an empty change for everybody who is here, so that they need not act
 * first.
 */
#include <algorithm>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/battles.h"
#include "sandbox/change.h"
#include "sandbox/mail.h"
#include "sandbox/people.h"
#include "sandbox/ranks.h"
#include "sandbox/serves.h"
#include "sandbox/state.pb.h"
#include "sandbox/words.h"

// What a new day, week or month brings to whoever is here.

namespace sandbox {
namespace {

using namespace Protocol;

/// A day that was missed only waits. After the last one of the week its first comes again.
void TurnPage(SignStats& stamps) {
  constexpr int kDays = 7;
  const int before = stamps.section() == SECOND_SECTION ? kDays : 0;
  // The first section has pages 1 to 7, the second 8 to 14. Page 3 turns to 4 and 7 to 1; in the
  // second section 14 gives (14 - 7) % 7 + 1 + 7 = 8.
  if (stamps.issign()) stamps.set_signid((stamps.signid() - before) % kDays + 1 + before);
  stamps.set_issign(false);
}

/// Activities without an end begin anew each week.
void BeginWeek(Change& change) {
  // Takes away the whole record with its progress; FollowActivities makes a new one with fresh
  // tasks while the activity runs. A row without an endDate counts as one without an end.
  auto& mine = *change.saved.mutable_activities()->mutable_common();
  for (const nlohmann::json& row : change.tables.Rows("Cfg_EventConfig_Json"))
    if (!row.value("endDate", 0)) mine.erase(row.value("eventId", 0));
}

void FollowDay(Change& change) {
  const Clock& clock = change.servers.clock;
  const int today = clock.Today(), last = change.saved.last_day();
  // Leaves before the day is stored, so a day on which he is not found still counts as new once he
  // is.
  if (last == today || !change.servers.game.Find(change.player.actinfo().userid())) return;
  change.saved.set_last_day(today);
  if (!last) return;  // his first one
  Base& base = *change.player.mutable_baseinfo();
  base.set_logindays(base.logindays() + 1);
  // He was last here before this Monday. Several missed weeks count as one.
  if (last < clock.ThisMonday()) {
    change.player.mutable_active()->set_weekexp(0);
    BeginWeek(change);
  }
  constexpr int kLongAway = 14, kToClaim = 7;
  // Opens the time in which WelcomeBack pays: last here on day 100, he gets it on day 114 but not
  // on day 113. It closes seven days from now.
  if (today - last >= kLongAway)
    change.player.mutable_actinfo()->set_comebackawardtime(change.Now() + kToClaim * Clock::kDay);
  // One page at most, however many days have passed.
  for (auto& [id, stamps] : *change.saved.mutable_activities()->mutable_sign_in()) TurnPage(stamps);
  // Tasks that were claimed yesterday can be claimed again, since ClaimActivity refuses those in
  // state HAVED_GET.
  for (auto& [id, pot] : *change.saved.mutable_activities()->mutable_distiller())
    for (ActivityTask& task : *pot.mutable_tasks()) task.set_state(DONT_GET);
}
const Follows kFollowDay(FollowDay);

using Past = google::protobuf::RepeatedPtrField<ArenaRecord>;

/// The newest comes first.
void Remember(Past& past, ArenaRecord record) {
  constexpr int kMost = 12;
  *past.Add() = std::move(record);
  // Moves the record just added to the front and keeps the order of the others, so the one removed
  // below is the oldest.
  std::rotate(past.begin(), past.end() - 1, past.end());
  if (past.size() > kMost) past.RemoveLast();
}

/// Ranks go by the month. Who was high up begins the next one a little higher. Adds to `left` what he has
/// earned and not taken.
void FollowSeason(Change& change, int mode, Ranking& ranking, Past& past, std::map<int, int>& left) {
  const Clock& clock = change.servers.clock;
  const std::string month = clock.Season();
  if (ranking.month() == month) return;
  if (!ranking.month().empty()) {
    // Has to be worked out before Clear, which wipes the score and the claims that it depends on.
    std::vector<int> awards{PrizeLeft(change.tables, mode, ranking)};
    for (const RankReward& reward : RewardsLeft(change.tables, mode, ranking)) awards.push_back(reward.award);
    for (const int award : awards)
      for (const auto& [item, count] : ItemsOf(change.tables, award)) left[item] += count;
    ArenaRecord record;
    record.set_score(ranking.score());
    record.set_segment(ranking.rank());
    record.set_winbattlecount(ranking.winbattlecount());
    record.set_month(ranking.month());
    Remember(past, std::move(record));
    const int score = ranking.score();
    ranking.Clear();
    ranking.set_lastmonthscore(score);
    // Whole numbers: 2401 becomes 1200. The best score starts from there too, and the rank is
    // looked up for the halved score. Months missed in between do not halve it again.
    ranking.set_score(score / 2);
    ranking.set_maxscore(ranking.score());
    ranking.set_rank(RankFor(change.tables, mode, ranking.score()));
  }
  // Also reached by a ranking without a month, which is new: it gets its dates and leaves no
  // record.
  ranking.set_month(month);
  ranking.set_nextseasonendtime(clock.NextMonth());
}

void FollowSeasons(Change& change) {
  if (Accounts::IsPerson(change.player.actinfo().userid()))
    return;  // those who live here have a season of their own
  // A copy, because FollowSeason overwrites the month. The arena wins have no month of their own
  // here and go by this one.
  const std::string last = change.player.standard().month();
  std::map<int, int> left;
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
  // Both modes add to the same map, so one letter holds everything: 3 of an item from one and 5
  // from the other arrive as 8.
  if (left.empty()) return;
  constexpr Words kTitle{"上个赛季的段位奖励", "Last season's rank rewards"};
  constexpr Words kText{
      "赛季结束了，你的段位还有奖励没领。都在这封信里，一样也没少。",
      "The season is over, and your ranks had earned more than you took. It is all in this letter."};
  Send(change, {.title = kTitle.For(change.saved),
                .content = kText.For(change.saved),
                .items = {left.begin(), left.end()}});
}
const Follows kFollowSeasons(FollowSeasons);

/// Whoever is here at midnight hears at once what the new day brings.
void WaitForMidnight(Sandbox& servers) {
  constexpr float kLater = 0.5f;
  // Half a second is added to the wait so that the clock already shows the new day; on the old one
  // FollowDay would find nothing to do.
  const int wait = servers.clock.Midnight() - servers.clock.Now();
  servers.clock.Later(static_cast<float>(wait) + kLater, [&servers] {
    LetPeopleClimb(servers);
    // The numbers are gathered first, so that the changes are not made while walking through the
    // sessions.
    std::vector<int> here;
    for (const std::shared_ptr<Session>& session : servers.game.Sessions())
      if (session->account) here.push_back(session->UserId());
    for (const int user : here) Change::Make(servers, user, [](Change&) {});
    // Sets the timer for the following midnight. It holds `servers` by reference, which therefore
    // has to outlive it.
    WaitForMidnight(servers);
  });
}
const Serves kMidnight(WaitForMidnight);

}  // namespace
}  // namespace sandbox
