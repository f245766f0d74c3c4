#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battles.h"
#include "sandbox/change.h"
#include "sandbox/ranks.h"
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

/// Activities without an end begin anew each week.
void BeginWeek(Change& change) {
  auto& mine = *change.saved.mutable_activities()->mutable_common();
  for (const nlohmann::json& row : change.tables.Rows("Cfg_EventConfig_Json"))
    if (!row.value("endDate", 0)) mine.erase(row.value("eventId", 0));
}

void FollowDay(Change& change) {
  const Clock& clock = change.servers.clock;
  const int today = clock.Today(), last = change.saved.last_day();
  if (last == today || !change.servers.game.Find(change.player.actinfo().userid())) return;
  change.saved.set_last_day(today);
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
  for (auto& [id, pot] : *change.saved.mutable_activities()->mutable_distiller())
    for (ActivityTask& task : *pot.mutable_tasks()) task.set_state(DONT_GET);
}
const Follows kFollowDay(FollowDay);

/// Ranks go by the month. Who was high up begins the next one a little higher.
void FollowSeason(Change& change, int mode, Ranking& ranking,
                  google::protobuf::RepeatedPtrField<ArenaRecord>& past) {
  const Clock& clock = change.servers.clock;
  const std::string month = clock.Season();
  if (ranking.month() == month) return;
  if (!ranking.month().empty()) {
    constexpr int kMost = 12;
    ArenaRecord& record = *past.Add();
    record.set_score(ranking.score());
    record.set_segment(ranking.rank());
    record.set_winbattlecount(ranking.winbattlecount());
    record.set_month(ranking.month());
    for (int i = past.size() - 1; i > 0; --i) past.SwapElements(i, i - 1);  // the newest comes first
    if (past.size() > kMost) past.RemoveLast();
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
  FollowSeason(change, kRanked, *change.player.mutable_ranking(), *change.saved.mutable_past_ranked());
  FollowSeason(change, kStandard, *change.player.mutable_standard(), *change.saved.mutable_past_standard());
}
const Follows kFollowSeasons(FollowSeasons);

/// Whoever is here at midnight hears at once what the new day brings.
void WaitForMidnight(Sandbox& servers) {
  constexpr float kLater = 0.5f;
  const int wait = servers.clock.Midnight() - servers.clock.Now();
  servers.clock.Later(static_cast<float>(wait) + kLater, [&servers] {
    std::vector<int> here;
    for (const std::shared_ptr<Session>& session : servers.game.Sessions())
      if (session->account) here.push_back(session->UserId());
    for (const int user : here) Change::Make(servers, user, [](Change&) {});
    WaitForMidnight(servers);
  });
}
const Serves kMidnight(WaitForMidnight);

}  // namespace
}  // namespace sandbox
