/*
 * Runs the draft tournament as a cycle of states in the player's NewPeak: an entry is free or has
 * to be paid, a run is played, its prize waits, and the claim leads back to the start.
 * FollowTournament offers the free entry of a new day, BuyEntry or EnterRun opens a run through
 * Begin, and ClaimPrize turns the wins noted in battleresult into a prize. The day on which the
 * free entry was last used is kept in the saved account, apart from the run. TellPool only reports
 * the cards and talents of the day.
 */
#include "sandbox/matches/tournament.h"

#include <algorithm>
#include <string>
#include <vector>

#include "config/rank_tables.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battle/draft.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/player/boxes.h"
#include "sandbox/state.pb.h"

// The draft tournament: entries, runs and their prizes. Their battles are those of drafts.cpp.

namespace sandbox {

using namespace Protocol;

namespace {

// The order counts: up to kNoEntry no run is open, and above it one is running or waits for its
// claim. Comparisons with kNoEntry rely on this.
enum RunState { kFreeEntry, kNoEntry, kRunning, kPrizeWaits };

bool HasFreeEntry(const Change& change) {
  return change.saved.free_draft_day() != change.servers.clock.Today();
}

void Begin(Change& change, int multiple, bool is_free) {
  NewPeak& run = *change.player.mutable_newpeak();
  // Any run begun while the free entry waits uses it up, a paid multiple too. This has to come
  // before the state is overwritten.
  if (run.currstate() == kFreeEntry) change.saved.set_free_draft_day(change.servers.clock.Today());
  run.set_currstate(kRunning);
  run.set_turnstate(is_free);
  run.set_currmultiple(multiple);
  // ClaimPrize counts the wins in this list, so those of an earlier run must not stay in it.
  run.clear_battleresult();
}

/// Each day brings one entry free of charge, to whoever has no run open.
void FollowTournament(Change& change) {
  NewPeak& run = *change.player.mutable_newpeak();
  run.set_nextrefreshtime(change.servers.clock.Midnight());
  // A run that is open or waits for its claim is left alone; its owner gets the free entry from
  // ClaimPrize if the day's is still unused.
  if (run.currstate() == kNoEntry && HasFreeEntry(change)) run.set_currstate(kFreeEntry);
  if (run.currstate() <= kNoEntry) run.set_turnstate(run.currstate() == kFreeEntry);  // of the next run
}
const Follows kFollowTournament(FollowTournament);

void BuyEntry(Change& change, const request1451& request) {
  struct Price {
    int item;
    const char* setting;
  };
  constexpr Price kPrices[] = {
      {kCoins, "duelModeGoldTicketPrice"}, {kDiamonds, "duelModeDiamondTicketPrice"}, {kArenaTickets, ""}};
  enum Kind { kForCoins, kForDiamonds, kForTickets };
  NewPeak& run = *change.player.mutable_newpeak();
  const std::vector<int> by_coins = Numbers(change.tables.Setting("duelModeMultiplyGoldAllow"));
  const int multiple = request.multiple(), kind = request.type();
  // The length of the list limits the multiple for all kinds of payment, but its values bind coins
  // alone. With 1, 1, 0 a triple entry can't be had for coins, though it can for diamonds or
  // tickets.
  const bool is_offered = multiple >= 1 && multiple <= static_cast<int>(by_coins.size()) &&
                          kind >= kForCoins && kind <= kForTickets &&
                          (kind > kForCoins || by_coins[multiple - 1]);
  if (!is_offered || run.currstate() > kNoEntry) return change.Fail(kStale);
  const std::vector<int> price = Numbers(change.tables.Setting(kPrices[kind].setting));
  // The free entry counts as one of the multiple: a triple run then costs two entries, and a
  // single one nothing.
  const int to_pay = multiple - (run.currstate() == kFreeEntry);
  response1451 reply;
  if (to_pay) {
    // An empty price list means one piece per entry. At a price of 150, two entries cost 300.
    // Begin comes only after the payment, so a refused one opens no run.
    const auto paid = change.Pay(kPrices[kind].item, to_pay * (price.empty() ? 1 : price[0]));
    if (!paid) return change.Fail(kCannotPay);
    *reply.add_awards() = *paid;
  }
  Begin(change, multiple, !to_pay);
  *reply.mutable_newpeak() = run;
  change.Reply(reply);
}
const Answers kBuyEntry(1451, BuyEntry);

void ClaimPrize(Change& change, const request1452& request) {
  NewPeak& run = *change.player.mutable_newpeak();
  if (run.currstate() != kPrizeWaits) return change.Fail(kStale);
  const int wins = static_cast<int>(std::ranges::count(run.battleresult(), 1));
  // Rows start at 1 for no win at all, so three wins take row 4.
  const auto* prize = change.tables.Row<Game::Cfg_PeakAward_JsonReader>(wins + 1);
  if (!prize) return change.Fail(kGone);
  const int tickets = std::max(1, run.currmultiple());  // each brings the whole prize
  response1452 reply;
  if (const auto offers = OffersOf(change.tables, change.player, prize->selectAward); !offers.empty()) {
    // The client names the offer's row or its item.
    const auto chosen = std::ranges::find_if(offers, [&](const ItemRecord& offer) {
      return offer.itemid() == request.itemid() || offer.awardselectid() == request.itemid();
    });
    // An offer has to be chosen before anything is given; a wrong choice leaves the prize waiting
    // for another try.
    if (chosen == offers.end()) return change.Fail(kStale);
    *reply.add_awards() = change.Give(chosen->itemid(), tickets * chosen->itemnum());
    reply.set_itemid(chosen->itemid());
  }
  // The award is given once per ticket, not multiplied, and MergeFrom appends the gains of each
  // round to the earlier ones. The chosen item above is one gift with its number multiplied: 2
  // tickets of 5 pieces make 10.
  for (int i = 0; i < tickets; ++i) reply.mutable_extawards()->MergeFrom(change.GiveAward(prize->award));
  // A run may be begun on one day and claimed on another, and then the new day's free entry is
  // there at once.
  run.set_currstate(HasFreeEntry(change) ? kFreeEntry : kNoEntry);
  run.clear_battleresult();
  *reply.mutable_newpeak() = run;
  change.MustHear(reply.awards());
  change.MustHear(reply.extawards());
  change.Reply(reply);
}
const Answers kClaimPrize(1452, ClaimPrize);

void TellPool(Change& change, const request1453&) {
  using battle::Draft;
  const int day = change.servers.clock.Today();
  const std::vector<int> pool = Draft::PoolOf(change.tables, day);
  response1453 reply;
  reply.mutable_cards()->Add(pool.begin(), pool.end());
  reply.set_cardlv(Draft::kLevel);
  // On other days the list of talents stays empty and the client gets the cards alone.
  if (Draft::IsDayOfTalents(change.tables, day))
    for (const auto& [hero, talent] : Draft::TalentsOf(change.tables, pool, day)) {
      HeroTalent& record = *reply.add_herotalents();
      record.set_heroid(hero);
      record.set_talentid(talent);
    }
  reply.set_refreshtime(change.servers.clock.Midnight());
  change.Reply(reply);
}
const Answers kTellPool(1453, TellPool);

}  // namespace

// A prize that waits bars the way until it has been claimed.
bool MayDraft(const Player& player) {
  const int state = player.newpeak().currstate();
  return state == kFreeEntry || state == kRunning;
}

// A run that is already open goes on unchanged, with its multiple and results.
void EnterRun(Change& change) {
  if (change.player.newpeak().currstate() == kFreeEntry) Begin(change, 1, true);
}

}  // namespace sandbox
