/*
 * Keeps the road of star rewards in step with the player's stars and hands out its rewards and
 * those of a ranked or standard season. FollowRoad gives every reward of the table a state in the
 * player's NewArena, and the two star claims accept just the one that NextReward picks from these
 * states. A step that offers a choice takes two requests: 1446 shows the offer and leaves the
 * reward open, 1447 brings the chosen item and closes it. ClaimSeason works apart from the road,
 * on the Ranking record of the battle type.
 */
#include <algorithm>
#include <string>

#include "config/rank_tables.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/matches/battles.h"
#include "sandbox/matches/ranks.h"
#include "sandbox/player/boxes.h"

// Rewards for stars, and for the ranks of a season.

namespace sandbox {
namespace {

using namespace Protocol;

enum State { kNotEarned = -1, kToClaim };
constexpr int kRankedPlay = 3;  // what a step of the road unlocks

// Steps without a reward carry code 0, so 0 finds nothing instead of the first of them.
const Game::Cfg_ArenaStarTotal_JsonData* RowOf(const Tables& tables, int code) {
  for (const auto& row : tables.Rows<Game::Cfg_ArenaStarTotal_JsonReader>())
    if (code && row.awardCode == code) return &row;
  return nullptr;
}

// The level only rises: it becomes the highest lv whose totalStar is reached and stays there if
// stars are lost. A reward still unclaimed does go back to kNotEarned then, while a claimed one
// keeps its state.
void FollowRoad(Change& change) {
  NewArena& road = *change.player.mutable_newarena();
  road.set_starlv(std::max(1, road.starlv()));
  for (const auto& row : change.tables.Rows<Game::Cfg_ArenaStarTotal_JsonReader>()) {
    const bool is_earned = row.totalStar <= road.stars();
    if (is_earned) road.set_starlv(std::max(road.starlv(), row.lv));
    if (!row.awardCode) continue;
    auto reward = std::ranges::find(*road.mutable_rewards(), row.awardCode, &ArenaReward::awardcode);
    if (reward == road.mutable_rewards()->end()) {
      road.add_rewards()->set_awardcode(row.awardCode);
      // Adding an element may move the storage of the list, so the iterator is taken anew from its
      // end.
      reward = road.mutable_rewards()->end() - 1;
    }
    if (reward->receivestate() != kClaimed) reward->set_receivestate(is_earned ? kToClaim : kNotEarned);
  }
}
const Follows kFollowRoad(FollowRoad);

/// The reward with this code, when it is the next one to be claimed: that of the lowest step. Codes tell
/// nothing of their order.
ArenaReward* NextReward(Change& change, int module, int code) {
  constexpr int kStarRoad = 1;
  ArenaReward* next = nullptr;
  int lowest = 0;
  for (ArenaReward& reward : *change.player.mutable_newarena()->mutable_rewards()) {
    const auto* row = RowOf(change.tables, reward.awardcode());
    const int step = row ? row->lv : 0;
    // Steps without a row, and rewards unearned or claimed, are passed over. With steps 4, 2 and 3
    // to claim, next goes from 4 to 2 and stays there.
    if (!step || reward.receivestate() != kToClaim || (next && step > lowest)) continue;
    next = &reward;
    lowest = step;
  }
  // A code for a later step gives null, which makes the caller refuse; so steps are claimed in
  // order. The pointer leads into the player's own data, and setting a state through it is what
  // closes the reward.
  return module == kStarRoad && next && next->awardcode() == code ? next : nullptr;
}

void ClaimStar(Change& change, const request1446& request) {
  ArenaReward* reward = NextReward(change, request.module(), request.param());
  const auto* row = RowOf(change.tables, request.param());
  if (!reward || !row) return change.Fail(kStale);
  response1446 reply;
  reply.set_module(request.module());
  // An unlock goes before a choice, and a choice before the common award; a row that has several
  // of them brings just the first here.
  if (const int function = row->unlock) {
    constexpr const char* kFunctions[] = {"", "taskSwitch", "duelModeSwitch", "peakModSwitch"};
    // The clamp keeps the index within the four names. As an unlock of 0 never gets here, the
    // first name only fills the place.
    change.Open(kFunctions[std::clamp(function, 1, 3)]);
    if (function == kRankedPlay) change.Mark(RANKING, 0);  // the choice of modes shows how its lock falls
    reply.set_rewardtype(kUnlocked);
    reply.set_unlock(function);
  } else if (row->choiceAward1) {
    reply.set_rewardtype(kChooseItem);
    *reply.mutable_items() = OfferOf(change.tables, *row);
  } else {
    const auto haul = Claim(change, row->commonAward, 0);
    if (!haul) return change.Fail(kStale);
    reply.set_rewardtype(kGiven);
    *reply.mutable_awards() = haul->awards;
  }
  // A reward with a choice stays kToClaim, or NextReward would not find it again for request 1447.
  // The state is set before the road is copied into the reply, so the client sees it closed.
  if (reply.rewardtype() != kChooseItem) reward->set_receivestate(kClaimed);
  *reply.mutable_newarena() = change.player.newarena();
  *reply.mutable_rank() = change.player.ranking();
  change.MustHear(reply.awards());
  change.Reply(reply);
}
const Answers kClaimStar(1446, ClaimStar);

void ClaimStarWithChoice(Change& change, const request1447& request) {
  ArenaReward* reward = NextReward(change, request.module(), request.param());
  const auto* row = RowOf(change.tables, request.param());
  if (!reward || !row) return change.Fail(kStale);
  const bool is_offer = row->choiceAward1;
  const int award = is_offer ? ChosenFrom(change.tables, *row, request.sitemid()) : row->commonAward;
  // For an offer the item has already decided which award it is, so Claim is not asked to match it
  // again. Otherwise the item is the choice within the common award.
  auto haul = Claim(change, award, is_offer ? kAnyChoice : request.sitemid());
  // Without a named item a claim that brings nothing still succeeds with an empty haul, so the
  // reward can be closed and the next step is not blocked for good.
  if (!haul && !request.sitemid()) haul = Claim(change, award, kAnyChoice).value_or(Haul());  // he has it all
  if (!award || !haul) return change.Fail(kStale);
  reward->set_receivestate(kClaimed);
  response1447 reply;
  *reply.mutable_awards() = haul->awards;
  *reply.mutable_newarena() = change.player.newarena();
  *reply.mutable_rank() = change.player.ranking();
  reply.set_itemid(haul->box);
  *reply.mutable_showawards() = haul->shown;
  *reply.mutable_secondawards() = haul->opened;
  change.MustHear(reply.awards());
  change.Reply(reply);
}
const Answers kClaimStarWithChoice(1447, ClaimStarWithChoice);

void ClaimSeason(Change& change, const request1449& request) {
  const int type = request.battletype();
  if (type != kStandard && type != kRanked) return change.Fail(kStale);
  Ranking& season = type == kRanked ? *change.player.mutable_ranking() : *change.player.mutable_standard();
  int award = 0;
  // An id asks for the reward of one rank, 0 for the prize of the month before. An id that is not
  // among the rewards left keeps award at 0 and is refused below.
  if (request.id()) {
    for (const RankReward& reward : RewardsLeft(change.tables, type, season))
      if (reward.id == request.id()) award = reward.award;
    ItemRecord& claimed = *season.add_seasonrewards();
    claimed.set_index(request.id());
    claimed.set_receive(kClaimed);
  } else {
    // PrizeLeft reads monthrewardst, so it has to be asked before the next line changes that mark.
    award = PrizeLeft(change.tables, type, season);
    season.set_monthrewardst(kClaimed);
  }
  if (!award) return change.Fail(kStale);
  response1449 reply;
  reply.set_battletype(type);
  *reply.mutable_awards() = change.GiveAward(award);
  *reply.mutable_ranking() = season;
  change.MustHear(reply.awards());
  change.Reply(reply);
}
const Answers kClaimSeason(1449, ClaimSeason);

}  // namespace
}  // namespace sandbox
