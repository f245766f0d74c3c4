/*
 * Finds the rewards that wait in a copy of the account and claims them one request at a time.
 * TakeAll drives most of it: each method gets the same copy, picks out what is ready and
 * unclaimed, and passes it to Take, which notes success or refusal. Where a reward offers a
 * choice, PickFrom ranks the items by Wish. Friends are handled apart, once an evening from
 * MakeFriends, and drafts also between battles.
 */
#include <algorithm>
#include <vector>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/rank_tables.h"
#include "config/task_tables.h"
#include "proto/proto_Request/ActiveTaskRequest.pb.h"
#include "proto/proto_Request/ActivityRequest.pb.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Request/MailRequest.pb.h"
#include "proto/proto_Request/TaskRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/evenings/regular.h"
#include "sandbox/items.h"
#include "sandbox/matches/battles.h"
#include "sandbox/matches/ranks.h"
#include "sandbox/offers/tasks.h"
#include "sandbox/player/boxes.h"
#include "sandbox/state.pb.h"

// What waits for a regular, and how he takes it.

namespace sandbox {

using namespace Protocol;

namespace {

/// How much he wants something; the lowest comes first.
int Wish(const Tables& tables, const SavedAccount& saved, int item) {
  // The order of the names is the order of preference, as the values are compared: a stone for a
  // hero without talents (0) beats a new card (1), which beats a stone for a second talent (2).
  enum { kFirstTalent, kSomethingNew, kSecondTalent, kMoreOfTheSame };
  const Player& player = saved.player();
  if (KindOf(tables, item) != kTalentStones) return Has(player, item) ? kMoreOfTheSame : kSomethingNew;
  // The first hero who uses this stone and has a talent free decides. If there is none, the stone
  // is worth no more than a copy.
  for (const Role& role : player.roles())
    if (const auto* hero = tables.Row<Game::Cfg_Hero_JsonReader>(role.rolecfgid());
        hero && hero->talentStoneConsume == item && !role.rolestate() && role.talents_size() < 2)
      return role.talents().empty() ? kFirstTalent : kSecondTalent;
  return kMoreOfTheSame;
}

}  // namespace

int Regular::PickFrom(const Offers& offers, const SavedAccount& saved) const {
  // The first of equally wanted offers wins, so the same account makes the same choice. Without
  // offers the answer is 0, which callers read as no choice.
  const auto best = std::ranges::min_element(
      offers, {}, [&](const ItemRecord& offer) { return Wish(tables_, saved, offer.itemid()); });
  return best == offers.end() ? 0 : best->itemid();
}

// Looks for the first box in the award that lets him choose, and judges by what is inside; the
// other items need no decision.
int Regular::PickFrom(int award, const SavedAccount& saved) const {
  for (const auto& [item, count] : ItemsOf(tables_, award))
    if (const int kind = KindOf(tables_, item); kind == kPickOfMany || kind == kPickOne)
      return PickFrom(OffersOf(tables_, saved.player(), tables_.Row<Game::Cfg_Item_JsonReader>(item)->para1),
                      saved);
  return 0;
}

void Regular::TakeStamps(const SavedAccount& saved) {
  for (const auto& [id, stamps] : saved.activities().sign_in()) {
    const auto* day = tables_.Row<Game::Cfg_SignInReward_JsonReader>(stamps.signid());
    if (stamps.issign() || !day) continue;
    request2507 request;
    request.set_activityid(id);
    // 0 when the day's award holds no box, and then the request carries no choice.
    request.set_selectid(PickFrom(day->award, saved));
    // The answer may come under 2505 rather than the number of the request; without it Settle
    // would miss the code and report a refusal.
    Take("stamp " + std::to_string(stamps.signid()), 2507, request, 2505);
  }
}

void Regular::TakeLetters(const SavedAccount& saved) {
  constexpr int kToTake = 1;
  for (const Mail& mail : saved.player().mails()) {
    // A letter without an attachment has nothing to claim, and one with another status isn't
    // waiting.
    if (mail.attachment().empty() || mail.attachmentstatus() != kToTake) continue;
    request1802 request;
    request.set_mailid(mail.mailid());
    Take("letter " + mail.title(), 1802, request);
  }
}

void Regular::TakeForTasks(const SavedAccount& saved) {
  // State 1 rules a task out even though its steps still reach the goal, or it would be claimed
  // again in each round.
  const auto is_done = [&](const Task& task) {
    return task.state() != 1 && task.step() >= GoalOf(tables_, task.id());
  };
  const AchievementTask& chapter = saved.player().achievementtask();
  for (const Task& task : chapter.tasks()) {
    if (!is_done(task)) continue;
    request2702 request;
    request.set_chapter(chapter.chapter());
    request.set_taskid(task.id());
    Take("achievement " + std::to_string(task.id()), 2702, request);
  }
  const ActiveTasks& ticket = saved.pass_tasks();
  // The three periods have lists of the same shape and share one request, in which only the period
  // differs.
  for (const auto& [period, sets] : {std::pair(DAY, &ticket.daytasks()), std::pair(WEEK, &ticket.weektasks()),
                                     std::pair(MONTH, &ticket.monthtasks())})
    for (const ActiveTask& set : *sets)
      for (const Task& task : set.tasks()) {
        if (!is_done(task)) continue;
        request2069 request;
        request.set_activetype(period);
        request.set_taskid(task.id());
        Take("task " + std::to_string(task.id()), 2069, request);
      }
  // Tasks of events are of another type, with their own count and state, but follow the same rule:
  // goal reached and not yet collected.
  const auto take_from = [&](int activity, const auto& tasks) {
    for (const ActivityTask& task : tasks) {
      if (task.state() == HAVED_GET || task.finishnum() < GoalOf(tables_, task.taskid())) continue;
      request2507 request;
      request.set_activityid(activity);
      request.set_taskid(task.taskid());
      Take("event " + std::to_string(task.taskid()), 2507, request);
    }
  };
  for (const auto& [id, activity] : saved.activities().common()) take_from(id, activity.tasks());
  // Tasks of the pot count only while it is paid for. An end equal to now is already over, which
  // agrees with SpendMoney, where he renews at that same moment.
  const int64_t now = servers_.loop.Do([&] { return servers_.clock.NowMs(); });
  for (const auto& [id, pot] : saved.activities().distiller())
    if (pot.subexpires() > now) take_from(id, pot.tasks());
}

void Regular::TakeForStars(const SavedAccount& saved) {
  constexpr int kStarRoad = 1, kToTake = 0;
  // Claims one reward a call, the one that needs the fewest stars. With rewards waiting at 30 and
  // 50 stars he takes 30 now, and 50 when TakeAll comes round with a new copy.
  const Game::Cfg_ArenaStarTotal_JsonData* row = nullptr;  // one after the other, as the road shows them
  for (const auto& step : tables_.Rows<Game::Cfg_ArenaStarTotal_JsonReader>())
    for (const ArenaReward& reward : saved.player().newarena().rewards())
      if (reward.awardcode() == step.awardCode && reward.receivestate() == kToTake &&
          (!row || step.totalStar < row->totalStar))
        row = &step;
  if (!row) return;
  const int next = row->awardCode;
  const Offers offers = OfferOf(tables_, *row);
  // A choice offered by the step itself goes before one from a box in its common award.
  const int pick = offers.empty() ? PickFrom(row->commonAward, saved) : PickFrom(offers, saved);
  const std::string what = "star reward " + std::to_string(next);
  // There are two requests: 1446 takes the reward as it is, 1447 also names the chosen item.
  // TakeFromTicket makes the same distinction with 2064 and 2065.
  if (!pick) {
    request1446 request;
    request.set_module(kStarRoad);
    request.set_param(next);
    return Take(what, 1446, request);
  }
  request1447 request;
  request.set_module(kStarRoad);
  request.set_param(next);
  request.set_sitemid(pick);
  Take(what, 1447, request);
}

void Regular::TakeFromTicket(const SavedAccount& saved) {
  constexpr int kPaid = 2;
  const Active& ticket = saved.player().active();
  // Looks the row up without a check, so each level with a reward this season must also be in the
  // table of levels.
  const auto needed = [&](int level) {
    return tables_.Row<Game::Cfg_ActiveLevel_JsonReader>(level)->needActiveExp;
  };
  for (const auto& row : tables_.Rows<Game::Cfg_ActiveReward_JsonReader>()) {
    if (row.season != ticket.seasonid()) continue;
    const int level = row.activeLv, track = row.awardType;
    // Level and track together identify a claim, because the same level can have a reward on both
    // tracks.
    const bool is_taken = std::ranges::any_of(ticket.awards(), [&](const ActiveRecord& claim) {
      return claim.activelv() == level && claim.awardtype() == track;
    });
    // Experience is compared with the whole sum gathered, and the paid track stays closed until
    // the ticket has been bought.
    if (is_taken || needed(level) > ticket.allexp() || (track == kPaid && !ticket.pstate())) continue;
    const Offers offers = OfferOf(tables_, row);
    const int pick = offers.empty() ? PickFrom(row.commonAward, saved) : PickFrom(offers, saved);
    const std::string what = "ticket level " + std::to_string(track) + "." + std::to_string(level);
    if (pick) {
      request2065 request;
      request.set_activelv(level);
      request.set_awardtype(track);
      request.set_sitemid(pick);
      Take(what, 2065, request);
    } else {
      request2064 request;
      request.set_activelv(level);
      request.set_awardtype(track);
      Take(what, 2064, request);
    }
  }
  while (Saved().player().active().extraawardnum() > 0) Take("surprise", 2072, request2072());
}

void Regular::TakeForRanks(const SavedAccount& saved) {
  // Both ladders work alike, so one request serves for each: first without an id for last season's
  // prize, then with the id of each rank reward.
  for (const int ladder : {kStandard, kRanked}) {
    const Ranking& season = ladder == kRanked ? saved.player().ranking() : saved.player().standard();
    request1449 request;
    request.set_module(2);
    request.set_battletype(ladder);
    if (season.lastmonthscore() > 0 && !season.monthrewardst()) Take("prize of last season", 1449, request);
    for (const RankReward& reward : RewardsLeft(tables_, ladder, season)) {
      request.set_id(reward.id);
      const std::string what = "rank " + std::to_string(reward.id);
      Take(what, 1449, request);
      // A rank counts only if it was never refused. `refused` is kept over the evenings, so one
      // refusal keeps this reward out of `best_rank` for good.
      if (!refused.contains(what)) best_rank = std::max(best_rank, reward.rank);
    }
  }
}

void Regular::TakeForDraft(const SavedAccount& saved) {
  constexpr int kPrizeWaits = 3;
  const NewPeak& run = saved.player().newpeak();
  if (run.currstate() != kPrizeWaits) return;
  const auto wins = static_cast<int>(std::ranges::count(run.battleresult(), 1));
  // Rows begin at 1 for no wins: 0 wins lead to row 1, and 5 wins to row 6.
  const auto* prize = tables_.Row<Game::Cfg_PeakAward_JsonReader>(wins + 1);
  request1452 request;
  request.set_itemid(PickFrom(OffersOf(tables_, saved.player(), prize->selectAward), saved));
  Take("prize of a draft", 1452, request);
}

/// He brings whoever wants to come, and is thanked for it.
void Regular::TakeForFriends() {
  // Asked before the copy is fetched, so that whatever the servers update on this request is
  // already in it.
  Ask(1956, request1956());
  const SavedAccount saved = Saved();
  for (const CallUpRole& role : saved.call_up().downroles()) {
    if (role.bindstate() != APPLY) continue;
    request1959 request;
    request.set_userid(role.userid());
    Take("follower", 1959, request);
  }
  for (const CallUpAward& gift : saved.call_up().awards()) {
    if (gift.awardstate() != CallUpAward::FINSHED) continue;
    request1958 request;
    request.set_awardid(gift.awardid());
    Take("thanks for friends " + std::to_string(gift.awardid()), 1958, request);
  }
}

// Goes round until a round brings nothing, since one reward may lead to another, such as a task
// finished by a claim or the next step of the star road. The flag is cleared first because Take
// also sets it elsewhere. Refusals don't set it, so a reward that is refused can't keep this loop
// going.
void Regular::TakeAll() {
  do {
    has_taken_ = false;
    const SavedAccount saved = Saved();
    TakeStamps(saved);
    TakeLetters(saved);
    TakeForTasks(saved);
    TakeForStars(saved);
    TakeFromTicket(saved);
    TakeForRanks(saved);
    TakeForDraft(saved);
  } while (has_taken_);
}

}  // namespace sandbox
