/*
 * Carries out offers of cards: requests 1940 to 1943 open, take, collect and withdraw them, and
 * FollowSwaps lets time take one that no player took. A player's offer stands twice, as a SwapInfo
 * among his swaps and as a copy in his post; PostStatus carries the status from the first to the
 * second. TakeSwap and FollowSwaps both finish such an offer through Close, which leaves the
 * publisher's new cards waiting until Collect. The kOwnOffer count stays 1 from Offer until
 * Collect or Withdraw and bars a second offer meanwhile. LetPeopleOffer puts up posts without a
 * SwapInfo behind them.
 */
#include "sandbox/people/swaps.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/people/people.h"
#include "sandbox/people/posts.h"
#include "sandbox/state.pb.h"

// Cards that players exchange. Whoever offers some lays them aside; the taker has his cards at once, the
// other collects his. Everybody gives as many copies as the rarity of his own card asks for.

namespace sandbox {
namespace {

using namespace Protocol;

// kOpen must stay 0: Offer and LetPeopleOffer set no status and rely on the default of the field.
// The taker's own record starts at kCollected, as nothing waits for him.
enum SwapStatus { kOpen, kSwapTaken, kCollected };
constexpr std::string_view kOwnOffer = "Card_Swap_Limit";  // 1 while one is open, or waits to be collected
// Ordered by rarity, so rarity 1 finds the first. MayGive uses the same name for the count and for
// the setting that limits it.
constexpr std::array<std::string_view, 3> kDayCounts = {
    "friendCopperCardExchangeCount", "friendSilverCardExchangeCount", "friendGoldCardExchangeCount"};

// Roles with a nonzero state are left out. LetPeopleOffer picks by position in this list, so
// another order would change what is offered.
std::vector<int> OwnCards(const Player& player) {
  std::vector<int> cards;
  for (const Role& role : player.roles())
    if (!role.rolestate()) cards.push_back(role.rolecfgid());
  for (const Equip& equip : player.equips()) cards.push_back(equip.equipid());
  return cards;
}

bool Owns(const Change& change, int card) {
  return std::ranges::count(OwnCards(change.player), card) > 0;
}

// The setting holds one number for each rarity, beginning with rarity 1. A rarity of 0, or one
// beyond the list, leaves the number of copies at its default of 0.
BagItem Copies(const Tables& tables, int item) {
  const std::vector<int> copies = Numbers(tables.Setting("friendCardChangeNum"));
  const auto rarity = static_cast<size_t>(RarityOf(tables, item));
  BagItem cards;
  cards.set_itemid(item);
  if (rarity > 0 && rarity <= copies.size()) cards.set_itemnum(copies[rarity - 1]);
  return cards;
}

// Even a mere look adds a record, with count 0, when there is none yet.
CoolDown& Count(Change& change, std::string_view what) {
  for (CoolDown& each : *change.player.mutable_cools())
    if (each.what() == what) return each;
  CoolDown& made = *change.player.add_cools();
  made.set_what(std::string(what));
  return made;
}

// An unchanged count sends nothing and keeps its old end time. The end at midnight matters for
// kDayCounts alone: FollowSwaps does not reset kOwnOffer.
void SetCount(Change& change, std::string_view what, int count) {
  CoolDown& counted = Count(change, what);
  if (counted.count() == count) return;
  counted.set_count(count);
  counted.set_nexttime(change.servers.clock.Midnight());
  response1944 news;
  *news.mutable_swapcool() = counted;
  change.Push(1944, news);
}

// Rarity 0 must be refused before the lookup, since 0 - 1 would be no valid index. With a limit of
// 3, a count of 2 still passes and a count of 3 does not.
bool MayGive(Change& change, int item) {
  const int rarity = RarityOf(change.tables, item);
  if (!rarity) return false;
  const std::string key(kDayCounts[static_cast<size_t>(rarity) - 1]);
  return Count(change, key).count() < change.tables.Number(key);
}

/// One more is done, in which he gave this card. What was taken while he was away counts for its own day.
void CountSwap(Change& change, int item, int time) {
  const std::string_view key =
      kDayCounts[static_cast<size_t>(std::max(1, RarityOf(change.tables, item))) - 1];
  const Clock& clock = change.servers.clock;
  // An offer taken at 23:59 but seen to after midnight leaves today's count alone, though it still
  // adds to the total below.
  if (clock.DayOf(time) == clock.Today()) SetCount(change, key, Count(change, key).count() + 1);
  Base& base = *change.player.mutable_baseinfo();
  base.set_cardswapcount(base.cardswapcount() + 1);
}

/// Somebody who lives here takes an offer after one to three minutes.
int TakenAt(const SwapInfo& offer) {
  // Depends on the offer's time alone, so asking again gives the same moment. An offer made at
  // 1000 is taken at 1000 + 60 + 40 = 1100; the wait runs from 60 to 179 seconds.
  return offer.time() + 60 + offer.time() % 120;
}

/// Nobody's message may come when it is time.
void AwaitTaker(Change& change, const SwapInfo& offer) {
  const int left = std::max(0, TakenAt(offer) - change.Now());
  // The callback keeps the author's id instead of the change or the offer, which may be gone when
  // it runs. The extra half second puts it past the moment that FollowSwaps compares with.
  change.servers.clock.Later(static_cast<float>(left) + 0.5f,
                             [&servers = change.servers, author = offer.publisherid()] {
                               Change::Make(servers, author, [](Change&) {});  // FollowSwaps sees to it
                             });
}

SwapInfo* FindOwn(Change& change, std::string_view id) {
  for (SwapInfo& swap : *change.player.mutable_swaps())
    if (swap.tweetid() == id) return &swap;
  return nullptr;
}

void Keep(Change& change, const SwapInfo& swap) {
  constexpr int kKept = 30;
  auto& swaps = *change.player.mutable_swaps();
  *swaps.Add() = swap;
  // Searched after the addition, which may invalidate iterators. New records go to the end, so
  // this finds the oldest collected one. Open and taken ones are not dropped, even if the list
  // then outgrows kKept.
  const auto old = std::ranges::find(swaps, int{kCollected}, &SwapInfo::status);
  if (swaps.size() > kKept && old != swaps.end()) swaps.erase(old);
}

/// Its post shows how far it has come.
void PostStatus(Change& author, const SwapInfo& offer) {
  Post* found = FindPost(author, offer.publisherid(), offer.tweetid());
  if (!found || !found->has_swap()) return;
  SwapInfo& shown = *found->mutable_swap();
  shown.set_status(offer.status());
  shown.set_reviewerid(offer.reviewerid());
  shown.set_reviewernickname(offer.reviewernickname());
}

/// Nobody can take it any more, and whoever reads it sees that. The taker has his cards already.
void End(Change& author, const SwapInfo& offer) {
  // Has to come before the copies are made below, or the readers would still get the old status.
  PostStatus(author, offer);
  const Post* ended = FindPost(author, offer.publisherid(), offer.tweetid());
  if (!ended) return;
  for (const auto& session : author.servers.game.Sessions()) {
    if (!session->account) continue;
    Post post = *ended;
    // Only in the taker's copy: the stored post may say kSwapTaken, which is true for the
    // publisher but not for him.
    if (session->UserId() == offer.reviewerid()) post.mutable_swap()->set_status(kCollected);
    response1935 news;
    news.set_cricletype(FRIEND);
    *news.mutable_tweet() = Shown(author.servers, std::move(post), *session->account->saved);
    author.Tell(session->UserId(), 1935, news);
  }
}

/// Somebody has taken this player's offer.
void Close(Change& author, SwapInfo& offer, int taker, int time) {
  // The status and the taker must be set before End, which copies them into the post. The time is
  // when the offer was taken, which may lie on an earlier day than now.
  const Accounts::Account* account = author.servers.accounts.Find(taker);
  offer.set_status(kSwapTaken);
  offer.set_reviewerid(taker);
  if (account) offer.set_reviewernickname(account->player->actinfo().nickname());
  CountSwap(author, offer.publisheritem().itemid(), time);
  End(author, offer);
}

// ---- What the player does ----

void Offer(Change& change, const request1940& request) {
  const int mine = request.swapoutitemid(), wanted = request.swapinitemid();
  // Whatever can fail comes before anything is kept or published. Pay is the last of these steps,
  // so a refused offer costs no cards.
  if (mine == wanted || !Owns(change, mine) || !Owns(change, wanted)) return change.Fail(kStale);
  if (Count(change, kOwnOffer).count() || !MayGive(change, mine)) return change.Fail(kLimitReached);
  const BagItem cards = Copies(change.tables, mine);
  const auto paid = change.Pay(mine, cards.itemnum());
  if (!paid) return change.Fail(kCannotPay);
  const int me = change.player.actinfo().userid();
  SwapInfo offer;
  // The user and the milliseconds make up the id: user 7 at 5000 gives 7_5000. Record and post
  // share it, and FindOwn and FindPost rely on that.
  offer.set_tweetid(std::to_string(me) + "_" + std::to_string(change.servers.clock.NowMs()));
  offer.set_time(change.Now());
  offer.set_publisherid(me);
  offer.set_tweettype(SWQP_CARD);
  *offer.mutable_publisheritem() = cards;
  *offer.mutable_revieweritem() = Copies(change.tables, wanted);
  Keep(change, offer);
  Post post;
  *post.mutable_swap() = offer;
  Publish(change, post);

  response1940 reply;
  *reply.add_items() = *paid;
  *reply.mutable_info() = offer;
  change.Reply(reply);
  SetCount(change, kOwnOffer, 1);
  response1934 news;
  news.set_cricletype(FRIEND);
  *news.mutable_tweet() = Shown(change.servers, post, change.saved);
  change.Push(1934, news);
  TellFollowers(change, post);
  AwaitTaker(change, offer);
}
const Answers kOffer(1940, Offer);

void TakeSwap(Change& change, const request1941& request) {
  const int author = request.publisherid(), me = change.player.actinfo().userid();
  const Accounts::Account* who = change.servers.accounts.Find(author);
  // His own offers are ruled out, and so are those of authors whose offers he may not read,
  // whatever id the client sends.
  const Post* post = author != me && who && ReadsOffersOf(change.saved, *who->saved)
                         ? FindPost(change, author, request.tweetid())
                         : nullptr;
  if (!post || !post->has_swap() || post->swap().status() != kOpen) return change.Fail(kGone);
  // A copy, because Close and End write to the post itself. The two references below point into
  // this copy and use the taker's view: what the reviewer hands over is what he gives.
  SwapInfo swap = post->swap();
  const BagItem &gives = swap.revieweritem(), &gets = swap.publisheritem();
  if (!Owns(change, gets.itemid())) return change.Fail(kStale);
  // An offer of his own that is open or not yet collected also keeps him from taking one.
  if (Count(change, kOwnOffer).count() || !MayGive(change, gives.itemid())) return change.Fail(kLimitReached);
  const auto paid = change.Pay(gives.itemid(), gives.itemnum());
  if (!paid) return change.Fail(kCannotPay);
  response1941 reply;
  *reply.add_items1() = *paid;
  *reply.add_items2() = change.Give(gets.itemid(), gets.itemnum());
  CountSwap(change, gives.itemid(), change.Now());
  reply.set_cardswapcount(change.player.baseinfo().cardswapcount());
  reply.set_tweetid(swap.tweetid());
  change.MustHear(reply.items2());

  if (const Accounts::Account* account = change.servers.accounts.Find(author))
    swap.set_nickname(account->player->actinfo().nickname());
  swap.set_status(kCollected);
  swap.set_reviewerid(me);
  Change& other = change.Of(author);
  // A player's offer has a record in his account, and Close updates it so that he can collect. An
  // offer from LetPeopleOffer has none, so End marks the post straight from this copy.
  if (SwapInfo* offer = FindOwn(other, swap.tweetid()))
    Close(other, *offer, me, change.Now());
  else
    End(other, swap);
  // The record keeps the offer's id in the taker's account, where LetPeopleOffer looks before it
  // puts up the same offer again.
  Keep(change, swap);
  change.Reply(reply);
}
const Answers kTakeSwap(1941, TakeSwap);

void Collect(Change& change, const request1942&) {
  response1942 reply;
  std::string ids;
  for (SwapInfo& swap : *change.player.mutable_swaps()) {
    if (swap.status() == kOpen) AwaitTaker(change, swap);  // the servers may have begun anew since
    if (swap.status() != kSwapTaken) continue;
    swap.set_status(kCollected);
    PostStatus(change, swap);
    *reply.add_items() = change.Give(swap.revieweritem().itemid(), swap.revieweritem().itemnum());
    ids += (ids.empty() ? "" : ";") + swap.tweetid();
  }
  reply.set_tweetid(ids);
  reply.set_cardswapcount(change.player.baseinfo().cardswapcount());
  // If nothing was taken, an offer may still be open, and clearing the count would allow a second
  // one beside it.
  if (!reply.items().empty()) {
    change.MustHear(reply.items());
    SetCount(change, kOwnOffer, 0);
  }
  change.Reply(reply);
}
const Answers kCollect(1942, Collect);

void Withdraw(Change& change, const request1943& request) {
  auto& swaps = *change.player.mutable_swaps();
  const int me = change.player.actinfo().userid();
  const auto offer = std::ranges::find(swaps, request.tweetid(), &SwapInfo::tweetid);
  const bool is_old = offer == swaps.end();  // its post may outlast it
  // His swaps also hold offers that he took from others, so a record found by id must be checked
  // for its publisher. Without a record, a post of his own is enough.
  if (is_old ? !FindPost(change, me, request.tweetid()) : offer->publisherid() != me)
    return change.Fail(kGone);
  if (!is_old && offer->status() == kSwapTaken) return change.Fail(kStale);  // he has cards to collect first
  response1943 reply;
  if (is_old || offer->status() == kCollected) {  // only its post goes
    change.Reply(reply);
    return Unpublish(change, request.tweetid());
  }
  // The cards go back before the erasure, which ends the iterator's validity. From there on the id
  // comes from the request.
  reply.set_tweetid(request.tweetid());
  *reply.add_items() = change.Give(offer->publisheritem().itemid(), offer->publisheritem().itemnum());
  swaps.erase(offer);
  change.MustHear(reply.items());
  change.Reply(reply);
  Unpublish(change, request.tweetid());
  SetCount(change, kOwnOffer, 0);
}
const Answers kWithdraw(1943, Withdraw);

// ---- What time does ----

/// One of those who live here and read his offers: they wait for a friend.
int TakerOf(const Change& change, int time) {
  std::vector<int> readers;
  for (const Accounts::Account* account : change.servers.accounts.All())
    if (const int id = account->player->actinfo().userid();
        Accounts::IsPerson(id) && ReadsOffersOf(*account->saved, change.saved))
      readers.push_back(id);
  // The time of the offer picks the reader: 1000 with three readers gives 1000 % 3 = 1, the
  // second. Without readers PersonBy chooses, which also avoids a division by zero.
  return readers.empty() ? PersonBy(time) : readers[static_cast<size_t>(time) % readers.size()];
}

void FollowSwaps(Change& change) {
  // Must run before Close below, or a swap of today would be added to yesterday's count. SetCount
  // finds the record at hand and adds none, so the loop stays valid.
  for (CoolDown& count : *change.player.mutable_cools())
    if (count.count() && count.nexttime() <= change.Now() && std::ranges::count(kDayCounts, count.what()))
      SetCount(change, std::string(count.what()), 0);
  const auto due = [&](const SwapInfo& offer) {
    return offer.status() == kOpen && TakenAt(offer) <= change.Now();
  };
  // One offer is enough for each run, since kOwnOffer does not let a player have two open.
  const auto offer = std::ranges::find_if(*change.player.mutable_swaps(), due);
  if (offer == change.player.mutable_swaps()->end()) return;
  Close(change, *offer, TakerOf(change, offer->time()), TakenAt(*offer));
}
const Follows kFollowSwaps(FollowSwaps);

/// By anybody: whom the player follows now says nothing about who has published it.
bool IsOffered(Sandbox& servers, const std::string& id) {
  return std::ranges::any_of(servers.accounts.All(), [&](const Accounts::Account* account) {
    return std::ranges::count(account->saved->moments(), id, IdOf) > 0;
  });
}

/// Accounts of older versions may hold one offer under several names. What was taken stays.
void DropTwins(Sandbox& servers) {
  std::set<std::string> known;
  // Posts that are no longer open claim their ids first. If an id is taken in one account and open
  // in two others, the second pass removes both open ones.
  for (const bool is_open : {false, true})
    for (const Accounts::Account* account : servers.accounts.All()) {
      auto& posts = *account->saved->mutable_moments();
      posts.erase(std::remove_if(posts.begin(), posts.end(),
                                 [&](const Post& post) {
                                   return post.has_swap() && (post.swap().status() == kOpen) == is_open &&
                                          !known.insert(IdOf(post)).second;
                                 }),
                  posts.end());
    }
}
const Serves kDropTwins(DropTwins);

}  // namespace

void LetPeopleOffer(Change& change) {
  constexpr int kEachDay = 2;
  std::vector<int> people;
  for (const auto& [user, follow] : change.saved.follows())
    if (Accounts::IsPerson(user)) people.push_back(user);
  const std::vector<int> cards = OwnCards(change.player);
  if (people.empty() || cards.size() < 2) return;
  // A protobuf map has no fixed order; sorted, the same day picks the same authors. On day 10 with
  // three people these are 10 % 3 = 1 and 11 % 3 = 2.
  std::ranges::sort(people);
  const int me = change.player.actinfo().userid(), today = change.servers.clock.Today();
  for (int number = 0; number < kEachDay; ++number) {
    const int author = people[static_cast<size_t>(today + number) % people.size()];
    // The same player, day and number give the same id, so repeated calls in a day add nothing: a
    // taken offer is found among his swaps, one still up among the posts.
    const std::string id = fmt::format("swap_{}_{}_{}", me, today, number);
    if (FindOwn(change, id) || IsOffered(change.servers, id)) continue;
    // The first one asks for something that he can spare.
    std::vector<int> asked = cards;
    // Copies may give 0 for a card, hence the minimum of one held. The second offer may ask for
    // cards that he has too few of.
    if (number == 0)
      std::erase_if(asked, [&](int card) {
        return Held(change.player, card) < std::max(1, Copies(change.tables, card).itemnum());
      });
    if (asked.empty()) continue;
    const int wanted = asked[static_cast<size_t>(today) * 7 % asked.size()];
    int given = cards[static_cast<size_t>(today + number) * 5 % cards.size()];
    // On day 10 with four cards, all of them asked, 70 % 4 and 50 % 4 both pick index 2, so
    // cards[0] is given instead, or cards[1] if the first is the wanted one. This needs the two
    // cards checked for above.
    if (given == wanted) given = cards[cards[0] == wanted ? 1 : 0];
    Post post;
    SwapInfo& offer = *post.mutable_swap();
    offer.set_tweetid(id);
    offer.set_time(change.Now());
    offer.set_publisherid(author);
    offer.set_tweettype(SWQP_CARD);
    *offer.mutable_publisheritem() = Copies(change.tables, given);
    *offer.mutable_revieweritem() = Copies(change.tables, wanted);
    Publish(change.Of(author), std::move(post));
  }
}

}  // namespace sandbox
