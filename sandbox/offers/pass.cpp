/*
 * Keeps a player's season ticket: his applause gives a level, and each level has rewards on two
 * tracks, claimed once each. Follows handlers move him to the current season and adapt him to a
 * changed level table, while Answers handlers serve his claims, bought levels and surprises. All
 * of them work on the player's Active message, whose allexp is a running total and whose awards
 * list is the record of claims. At a change of season, what is unclaimed must be given before that
 * message is cleared.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <string>

#include "config/item_tables.h"
#include "config/task_tables.h"
#include "proto/proto_Request/ActiveTaskRequest.pb.h"
#include "proto/proto_Response/ActiveTaskResponse.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/offers/tasks.h"
#include "sandbox/people/friends.h"
#include "sandbox/people/mail.h"
#include "sandbox/people/words.h"
#include "sandbox/player/boxes.h"
#include "sandbox/player/start_player.h"
#include "sandbox/state.pb.h"

// The season ticket: applause brings levels, levels bring rewards.

namespace sandbox {
namespace {

using namespace Protocol;

// 0 means that there is no such level, which BuyLevel takes as the end of the ticket.
int NeededFor(const Tables& tables, int level) {
  const auto* row = tables.Row<Game::Cfg_ActiveLevel_JsonReader>(level);
  return row ? row->needActiveExp : 0;
}

// needActiveExp is the total from the start of the season, not the step from the level before.
// With rows of 0, 100 and 250 for levels 1 to 3, 249 applause is level 2 and 250 is level 3. The
// rows may come in any order, and without a match the level is 1.
int LevelOf(const Change& change) {
  int level = 1;
  for (const auto& row : change.tables.Rows<Game::Cfg_ActiveLevel_JsonReader>())
    if (row.needActiveExp <= change.player.active().allexp()) level = std::max(level, row.activeLv);
  return level;
}

bool IsClaimed(const Active& pass, int level, int track) {
  return std::ranges::any_of(pass.awards(), [&](const ActiveRecord& claim) {
    return claim.activelv() == level && claim.awardtype() == track && claim.receivestate() == kClaimed;
  });
}

/// The reward of a level, if it can be claimed now.
const Game::Cfg_ActiveReward_JsonData* RewardOf(const Change& change, int level, int track) {
  const Active& pass = change.player.active();
  constexpr int kPaid = 2;
  // Both claim handlers and GiveWhatIsLeft rely on this one test, so a null covers a level not
  // reached, a paid track without a ticket and a reward already taken.
  if (level > LevelOf(change) || (track == kPaid && !pass.pstate()) || IsClaimed(pass, level, track))
    return nullptr;
  for (const auto& row : change.tables.Rows<Game::Cfg_ActiveReward_JsonReader>())
    if (row.season == pass.seasonid() && row.activeLv == level && row.awardType == track) return &row;
  return nullptr;
}

// ---- A new season ----

constexpr int kSurprise = 303;  // of Cfg_Award_Json: a pack with one card

/// A line for each kind of thing.
std::string ListOf(const Tables& tables, const Change::Awards& awards, const SavedAccount& reader) {
  // Summed by item, so that two rewards of 100 coins make one line of 200. For a converted look
  // the original is listed, not what he got in its place.
  std::map<int, int> goods;
  for (const CAwardMsg& award : awards) {
    const ConvertMsg& sold = award.convertmsg();  // a look that he had already
    const BagItem& gained = (sold.has_tooriginaward() ? sold.tooriginaward() : award.originaward()).bagitem();
    goods[gained.itemid()] += gained.itemnum();
  }
  constexpr Words kLine{"{}：{}\n", "{}: {}\n"};
  std::string list;
  for (const auto& [item, count] : goods)
    if (const auto* row = tables.Row<Game::Cfg_Item_JsonReader>(item))
      list += fmt::format(fmt::runtime(kLine.For(reader)),
                          TextFor(tables.Text(row->itemName_language), reader), count);
  return list;
}

constexpr Words kSeasonLetter[] = {{"上个赛季的奖励", "Last season's rewards"}};
const Sayings kSeasonWords(kSeasonLetter);

/// What the last season's ticket still held, boxes opened. He has it, and a letter tells what it was.
void GiveWhatIsLeft(Change& change) {
  response1604 push;
  push.set_isalert(1);  // the letter tells
  const auto give = [&](int award) {
    if (const auto haul = Claim(change, award, kAnyChoice)) push.mutable_awards()->MergeFrom(haul->awards);
  };
  bool has_chosen = false;
  for (int level = 1; level <= LevelOf(change); ++level)
    for (const int track : {1, 2}) {
      // Without a paid ticket, track 2 gives null at each level and is passed over.
      const auto* reward = RewardOf(change, level, track);
      if (!reward) continue;
      const auto offer = OfferOf(change.tables, *reward);
      // The first item on offer that he does not hold. The search runs anew for each level, after
      // the earlier gifts, so one already given counts as held.
      const auto lacks = std::ranges::find_if(
          offer, [&](const ItemRecord& line) { return !Has(change.player, line.itemid()); });
      // The last choice is money, for whoever lacks nothing.
      give(offer.empty() ? reward->commonAward
                         : (lacks == offer.end() ? offer.rbegin()->awardid() : lacks->awardid()));
      has_chosen |= lacks != offer.end();
    }
  // Neither this count nor the claimed levels are written back here. FollowSeason clears the whole
  // ticket right afterwards; without that, a second call would give everything again.
  for (int i = change.player.active().extraawardnum(); i > 0; --i) give(kSurprise);
  // Nothing was left, so there is neither a letter nor a push.
  if (push.awards().empty()) return;

  constexpr Words kText{
      "赛季结束了，你的季票上还有没领的奖励。它们已经是你的了：\n\n",
      "The season is over, and some rewards were still waiting on your ticket. They are yours already:\n\n"};
  constexpr Words kChoice{"\n可以挑的，替你拿了头一样你还没有的。",
                          "\nWhere you had a choice, you got the first you lacked."};
  Send(change, {.title = kSeasonLetter[0].english,
                .content = InBothLanguages([&](const SavedAccount& reader) {
                  return kText.For(reader) + ListOf(change.tables, push.awards(), reader) +
                         (has_chosen ? kChoice.For(reader) : "");
                })});
  change.Push(1604, push);
}

/// When the last level takes more than it did, whoever is beyond it keeps it and his extras.
void KeepLastLevel(Change& change) {
  constexpr int kInOldAccounts = 3300;
  Active& pass = *change.player.mutable_active();
  int last = 0;
  for (const auto& row : change.tables.Rows<Game::Cfg_ActiveLevel_JsonReader>())
    last = std::max(last, row.needActiveExp);
  // An account without a saved value counts as having had the old total. If the last level moves
  // from 3300 to 4000, a player with 3450 gets 4150 and is still 150 beyond it, while one with
  // 3200 keeps his 3200. Once the new total is saved, the difference is 0 and later runs change
  // nothing.
  const int before = change.saved.last_pass_level() ? change.saved.last_pass_level() : kInOldAccounts;
  if (last && pass.allexp() >= before) pass.set_allexp(Sum(pass.allexp(), last - before));
  change.saved.set_last_pass_level(last);
}
const Follows kKeepLastLevel(KeepLastLevel);

/// It begins from nothing, with tickets to be bought again.
void FollowSeason(Change& change) {
  Active& pass = *change.player.mutable_active();
  const int season = SeasonAt(change.tables, change.Now());
  // This makes the handler harmless to repeat: within a season it stops here.
  if (pass.seasonid() == season) return;
  const bool is_first = !pass.seasonid();
  if (!is_first) {
    FollowPassTasks(change);  // their applause belongs to the season in which he earned it
    GiveWhatIsLeft(change);
  }
  // Must be read before Clear, which wipes pstate along with the levels, claims and extras.
  const bool was_paid = pass.pstate();
  pass.Clear();
  if (was_paid) TellNewLooks(change);
  pass.set_seasonid(season);
  // Stays set until the client sends 2067, which KnowSeason answers. A player's first season has
  // nothing to announce, so it gets neither this nor the push.
  pass.set_resetprompt(!is_first);
  if (is_first) return;
  response2061 push;
  *push.mutable_active() = pass;
  change.Push(2061, push);
}
const Follows kFollowSeason(FollowSeason);

// ---- Levels ----

void Remember(Change& change, int level, int track) {
  // IsClaimed looks for just this record: level, track and kClaimed must all agree.
  ActiveRecord& claim = *change.player.mutable_active()->add_awards();
  claim.set_activelv(level);
  claim.set_awardtype(track);
  claim.set_receivestate(kClaimed);
}

// The first of two steps where a level has a choice: the reply then only lists the offer, nothing
// is recorded, and the client comes back with 2065. A plain reward is given at once.
void ClaimLevel(Change& change, const request2064& request) {
  const auto* row = RewardOf(change, request.activelv(), request.awardtype());
  if (!row) return change.Fail(kStale);
  response2064 reply;
  reply.set_activelv(request.activelv());
  reply.set_awardtype(request.awardtype());
  if (row->choiceAward1) {
    reply.set_rewardtype(kChooseItem);
    *reply.mutable_items() = OfferOf(change.tables, *row);
    return change.Reply(reply);
  }
  const auto haul = Claim(change, row->commonAward, 0);
  if (!haul) return change.Fail(kStale);
  // Recorded before the ticket is copied into the reply, so that the client sees the level as
  // claimed.
  Remember(change, request.activelv(), request.awardtype());
  reply.set_rewardtype(kGiven);
  *reply.mutable_awards() = haul->awards;
  change.MustHear(reply.awards());
  *reply.mutable_active() = change.player.active();
  change.Reply(reply);
}
const Answers kClaimLevel(2064, ClaimLevel);

void ClaimWithChoice(Change& change, const request2065& request) {
  const auto* row = RewardOf(change, request.activelv(), request.awardtype());
  if (!row) return change.Fail(kStale);
  const bool is_offer = row->choiceAward1;
  const int award = is_offer ? ChosenFrom(change.tables, *row, request.sitemid()) : row->commonAward;
  // sitemid has two uses. At a level with a choice it has already picked the award; otherwise the
  // award is fixed and it is handed to Claim as the choice within it.
  const auto haul = Claim(change, award, is_offer ? kAnyChoice : request.sitemid());
  if (!award || !haul) return change.Fail(kStale);
  Remember(change, request.activelv(), request.awardtype());
  response2065 reply;
  *reply.mutable_awards() = haul->awards;
  change.MustHear(reply.awards());
  *reply.mutable_active() = change.player.active();
  reply.set_activelv(request.activelv());
  reply.set_awardtype(request.awardtype());
  *reply.mutable_showawards() = haul->shown;
  *reply.mutable_secondawards() = haul->opened;
  reply.set_itemid(haul->box);
  change.Reply(reply);
}
const Answers kClaimWithChoice(2065, ClaimWithChoice);

void KnowSeason(Change& change, const request2067&) {
  change.player.mutable_active()->set_resetprompt(0);
  change.Reply(response2067());
}
const Answers kKnowSeason(2067, KnowSeason);

void BuyLevel(Change& change, const request2070&) {
  Active& pass = *change.player.mutable_active();
  // Looked up before paying, so that at the last level nothing is charged.
  const int needed = NeededFor(change.tables, LevelOf(change) + 1);
  if (!needed) return change.Fail(kLimitReached);
  const auto cost = change.Pay(kDiamonds, change.tables.Number("buyBattlePassLv"));
  if (!cost) return change.Fail(kCannotPay);
  // Set to the threshold, not raised by a step: with levels at 100 and 250, a player at 240 and
  // one at 100 pay the same and both end at 250.
  pass.set_allexp(needed);
  response2070 reply;
  *reply.mutable_active() = pass;
  *reply.mutable_consumeawards() = *cost;
  change.Reply(reply);
}
const Answers kBuyLevel(2070, BuyLevel);

// ---- Beyond the last level ----

void OfferSurprise(Change& change, const request2071&) {
  // Only a preview: the count goes down in TakeSurprises.
  if (change.player.active().extraawardnum() < 1) return change.Fail(kStale);
  response2071 reply;
  for (const auto& [item, count] : ItemsOf(change.tables, kSurprise)) {
    ItemRecord& line = *reply.add_showawards();
    line.set_itemid(item);
    line.set_itemnum(count);
    line.set_awardid(kSurprise);
  }
  change.Reply(reply);
}
const Answers kOfferSurprise(2071, OfferSurprise);

/// As many as a screen shows well: the Collector's Ticket can bring 25.
void TakeSurprises(Change& change, const request2072&) {
  constexpr int kAtOnce = 10;
  Active& pass = *change.player.mutable_active();
  // 25 extras thus take three requests, of 10, 10 and 5, and the reply says how many remain.
  const int taken = std::min(pass.extraawardnum(), kAtOnce);
  if (taken < 1) return change.Fail(kStale);
  pass.set_extraawardnum(pass.extraawardnum() - taken);
  response2072 reply;
  reply.set_extraawardnum(pass.extraawardnum());
  for (int i = 0; i < taken; ++i) reply.mutable_awards()->MergeFrom(change.GiveAward(kSurprise));
  change.MustHear(reply.awards());
  change.Reply(reply);
}
const Answers kTakeSurprises(2072, TakeSurprises);

}  // namespace
}  // namespace sandbox
