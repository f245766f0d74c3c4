/*
 * Runs the card draws from the opening of a pool to the list of what came out of it. FollowPools
 * keeps the player's list of open pools in step with the table, and Draw accepts just the pools on
 * that list. Draw takes the payment, lets a DrawPool choose each card, gives it and records it.
 * The records and the count towards a promised epic hero are kept by pool type, so pools of one
 * type share them; TellDraws reads the records page by page.
 */
#include "sandbox/offers/draws.h"

#include <algorithm>
#include <iterator>

#include "config/item_tables.h"
#include "config/shop_tables.h"
#include "proto/proto_Request/ShopRequest.pb.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/matches/battles.h"
#include "sandbox/offers/tasks.h"
#include "sandbox/state.pb.h"

// Card draws: which pools are open, what they give, and what was drawn.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kEpic = 3;
constexpr int kFirstWin = 16;  // the free pool that a day's first win opens

}  // namespace

// ---------------------------------------------------------------- chances

DrawPool::DrawPool(const Tables& tables, int pool) : odds_(Numbers(tables.Setting("drawOdds"))) {
  // One weight for each rarity, the highest first: index 0 stands for rarity 3 and index 2 for
  // rarity 1. Missing weights become 0 and further ones are dropped.
  odds_.resize(kEpic);
  if (const auto* row = tables.Row<Game::Cfg_DrawShop_JsonReader>(pool)) {
    featured_ = row->upItems;
    epic_hero_within_ = row->ensureGoldDraw;
    // The last weight is that of rarity 1, so such a pool gives rarity 2 or better.
    if (row->ensureSilverDraw == 1) odds_.back() = 0;
  }
  // Items without a rarity or a positive weight stay out, so any list that is picked from has
  // weights above zero.
  for (const auto& item : tables.Rows<Game::Cfg_Item_JsonReader>())
    if (const int rarity = RarityOf(tables, item.itemId); rarity && item.dropWeightPara > 0)
      cards_.push_back({item.itemId, rarity, item.dropWeightPara, item.itemType == kHeroCard});
}

bool DrawPool::IsFeatured(int item) const {
  return std::ranges::count(featured_, item) > 0;
}

// Returns the item, or 0 if the pool has no fitting card, and then leaves `since_epic` as it was.
// If `known` is given, the card is a hero, one not in that list if the rarity has any.
int DrawPool::Draw(std::mt19937& random, int& since_epic, const std::vector<int>* known) const {
  // With a promise within 10, nine draws without an epic hero make the tenth one: 9 + 1 >= 10.
  const bool is_promised = epic_hero_within_ && since_epic + 1 >= epic_hero_within_;
  const int rarity =
      is_promised ? kEpic : kEpic - std::discrete_distribution<int>(odds_.begin(), odds_.end())(random);
  const auto pick = [&](auto may_come) -> const Card* {
    std::vector<const Card*> featured, others;
    for (const Card& card : cards_)
      if (card.rarity == rarity && may_come(card))
        (IsFeatured(card.item) ? featured : others).push_back(&card);
    // Featured cards as a group have an even chance against all the others, whatever their number;
    // weights matter only within the group. If one group is empty, the other is used.
    if (others.empty() || (!featured.empty() && random() % 2)) others.swap(featured);
    if (others.empty()) return nullptr;
    std::vector<int> weights;
    for (const Card* card : others) weights.push_back(card->weight);
    return others[std::discrete_distribution<size_t>(weights.begin(), weights.end())(random)];
  };
  const Card* card = nullptr;
  if (known)
    card = pick([&](const Card& each) { return each.is_hero && !std::ranges::count(*known, each.item); });
  // The second try drops the wish for an unknown hero but still insists on a hero if one was
  // promised or `known` was given. An ordinary draw takes any card of the rarity.
  if (!card) card = pick([&](const Card& each) { return each.is_hero || !(is_promised || known); });
  if (!card) return 0;
  // An epic card that is no hero does not end the wait; it counts as one more draw.
  since_epic = card->is_hero && card->rarity == kEpic ? 0 : since_epic + 1;
  return card->item;
}

namespace {

// ---------------------------------------------------------------- pools

/// When it closes; 0: never, -1: it is closed now. Some pools come again after so many weeks.
int EndOf(const Game::Cfg_DrawShop_JsonData& row, int now) {
  constexpr int kWeek = 7 * Clock::kDay;
  const int length = row.duration * Clock::kDay;
  if (!length) return 0;
  // Counts whole rounds from beginDate. With 7 days open every 2 weeks, day 15 lies in the round
  // that began on day 14 and closes on day 21; on day 10 the pool is closed. A refreshType of 0
  // makes a round as long as the opening, so one follows straight on another.
  const int again = std::max(length, row.refreshType * kWeek);
  const int start = now - (now - row.beginDate) % again;
  return now >= row.beginDate && now < start + length ? start + length : -1;
}

/// The first win of a day lights a lantern. It waits until it is opened, in the free pool.
void LightLantern(Change& change) {
  const int wins = change.player.newarena().winbattlecount(), today = change.servers.clock.Today();
  if (wins <= change.saved.wins_known()) return;
  // Stored before the day is checked, so that further wins today do not light a lantern tomorrow.
  // Going from 4 wins to 6 lights one, not two.
  change.saved.set_wins_known(wins);
  if (change.saved.lantern_day() == today) return;
  change.saved.set_lantern_day(today);
  change.saved.set_lanterns(change.saved.lanterns() + 1);
}

void FollowPools(Change& change) {
  Shop& shop = *change.player.mutable_newshop();
  // Has to come first, as the loop below asks for lanterns before it opens the free pool.
  LightLantern(change);
  google::protobuf::RepeatedPtrField<ShopData> open;
  bool is_new = false;
  for (const auto& row : change.tables.Rows<Game::Cfg_DrawShop_JsonReader>()) {
    const int id = row.id, end = EndOf(row, change.Now());
    // Number and end must both match. A pool that comes again has a later end, so it is made anew
    // and its buycount starts from zero.
    const auto known = std::ranges::find_if(
        shop.drawcards(), [&](const ShopData& pool) { return pool.shopid() == id && pool.endtime() == end; });
    if (known != shop.drawcards().end()) {
      *open.Add() = *known;
    } else if (end >= 0 && (id != kFirstWin || change.saved.lanterns())) {
      ShopData& pool = *open.Add();
      pool.set_shopid(id);
      pool.set_endtime(end);
      is_new = true;
      // Pools that stay open for good get no mark, except the free one.
      if (end || id == kFirstWin) change.Mark(DRAW_CARD_SHOP, id);
    }
  }
  // Compares the old list with the new one and so has to run before the swap. It goes by number
  // alone: a pool that has come again keeps its mark.
  for (const ShopData& pool : shop.drawcards())
    if (!std::ranges::count(open, pool.shopid(), &ShopData::shopid))
      change.Unmark(DRAW_CARD_SHOP, pool.shopid());
  // No pool was added, so the same size means that none has gone either.
  const bool has_changed = is_new || open.size() != shop.drawcards_size();
  shop.mutable_drawcards()->Swap(&open);
  if (!has_changed || open.empty()) return;  // the first login tells them
  response1711 news;
  *news.mutable_shop() = shop;
  change.Push(1711, news);
}
const Follows kFollowPools(FollowPools);

void TellPools(Change& change, const request1711&) {
  response1711 reply;
  *reply.mutable_shop() = change.player.newshop();
  change.Reply(reply);
}
const Answers kTellPools(1711, TellPools);

// ---------------------------------------------------------------- drawing

Draws& DrawsOf(SavedAccount& saved, int type) {
  for (Draws& draws : *saved.mutable_draws())
    if (draws.pool_type() == type) return draws;
  Draws& made = *saved.add_draws();
  made.set_pool_type(type);
  return made;
}

/// Takes the tickets, and so much money for each that is missing.
bool Pay(Change& change, const Game::Cfg_DrawShop_JsonData& row, bool many, ShopResult& result) {
  // Single draws and draws of ten each have their own ticket and number of tickets.
  const int ticket = many ? row.drawConsumeId : row.singDrawConsumeId;
  const int need = many ? row.drawConsumeNum : row.singDrawConsumeNum;
  // Without a ticket in the table a single draw is free, and a draw of ten is not offered.
  if (!ticket) return !many;
  // Uses up the tickets before any money: if 10 are needed, 7 are held and the price is 150, he
  // pays 7 tickets and 3 * 150 = 450 of the other item.
  const int held = std::min(need, std::max(0, Held(change.player, ticket)));
  const int missing = need - held;
  if (missing && !row.drawItemPrice) return false;
  for (const auto& [item, count] :
       {std::pair{ticket, held}, {row.drawItemPriceType, missing * row.drawItemPrice}}) {
    if (!count) continue;
    const auto paid = change.Pay(item, count);
    if (!paid) return false;
    *result.add_cost() = *paid;
  }
  return true;
}

void Draw(Change& change, const request1713& request) {
  constexpr int kTen = 10, kSureOfHeroes = 2;
  const int id = request.shopid(), times = request.type() == DRAW_MORE ? kTen : 1;
  const auto* row = change.tables.Row<Game::Cfg_DrawShop_JsonReader>(id);
  Shop& shop = *change.player.mutable_newshop();
  auto& pools = *shop.mutable_drawcards();
  const auto pool = std::ranges::find(pools, id, &ShopData::shopid);
  if (!row || pool == pools.end()) return change.Fail(kStale);
  // The whole request has to fit: with a limit of 10 and 1 bought, ten more are refused but a
  // single one is not.
  if (pool->buycount() + times > row->buyLimit) return change.Fail(kLimitReached);
  response1713 reply;
  ShopResult& result = *reply.mutable_shopresult();
  if (!Pay(change, *row, times > 1, result)) return change.Fail(kCannotPay);

  const DrawPool cards(change.tables, id);
  Draws& draws = DrawsOf(change.saved, row->cardPoolType);
  // Cards owned before this request. Each one drawn is added below, so a second copy within the
  // same ten is not marked as new.
  std::vector<int> known;
  for (const Card& card : change.player.cards()) known.push_back(card.cardid());
  // Carried from card to card, so a promise can fall due in the middle of ten, and stored after
  // the last.
  int since_epic = draws.since_epic();
  Change::Awards given;
  for (int i = 0; i < times; ++i) {
    // The first card of his first two requests is a hero. drawcardtimes counts requests, not
    // cards, so a draw of ten uses up one of the two.
    const bool is_sure = i == 0 && shop.drawcardtimes() < kSureOfHeroes;
    const int item = cards.Draw(change.servers.battles->Random(), since_epic, is_sure ? &known : nullptr);
    if (!item) return change.Fail(kGone);
    AwardResult& award = *result.add_awards();
    award.set_awardid(item);  // each card has an award of its own number
    *award.mutable_award() = *given.Add() = change.Give(item, 1);

    DrawCardRecord& record = *draws.add_records();
    record.mutable_carditem()->set_itemid(item);
    record.mutable_carditem()->set_itemnum(1);
    record.set_isup(cards.IsFeatured(item));
    record.set_isnew(!std::ranges::count(known, item));
    record.set_drawtime(change.servers.clock.NowMs());
    known.push_back(item);
    // Run backwards, this brings the new record from the end to the front and moves the others
    // back by one. `record` must not be used after it, as its place may hold another.
    std::rotate(draws.mutable_records()->rbegin(), std::next(draws.mutable_records()->rbegin()),
                draws.mutable_records()->rend());
  }
  constexpr int kMostRecords = 500;
  // The newest stand in front, so what is cut off at the end are the oldest of this pool type.
  if (const int over = draws.records_size() - kMostRecords; over > 0)
    draws.mutable_records()->DeleteSubrange(kMostRecords, over);
  draws.set_since_epic(since_epic);
  CollectionStats& career = *change.saved.mutable_career()->mutable_collectionstats();
  // Counts cards, starting from the number of requests if that is higher: a callcount of 0 with 3
  // earlier requests becomes 13 after a draw of ten. It needs drawcardtimes as it was before this
  // request.
  career.set_callcount(std::max(career.callcount(), shop.drawcardtimes()) + times);
  shop.set_drawcardtimes(shop.drawcardtimes() + 1);
  pool->set_buycount(pool->buycount() + times);
  *result.mutable_shopdata() = *pool;
  if (id == kFirstWin) {
    // Comes after the copy into the reply, because `pool` is no longer valid then. If lanterns are
    // left, FollowPools opens the free pool again with a buycount of zero.
    pools.erase(pool);
    change.saved.set_lanterns(std::max(0, change.saved.lanterns() - 1));
    change.Unmark(DRAW_CARD_SHOP, id);
  }
  change.Did(Feat::CardDrawn, times);
  change.MustHear(given);
  change.Reply(reply);
}
const Answers kDraw(1713, Draw);

void TellDraws(Change& change, const request1716& request) {
  constexpr int kPage = 50;
  const auto known = std::ranges::find(change.saved.draws(), request.cardpooltype(), &Draws::pool_type);
  // Somebody who has not drawn from this type gets an empty page and a count of 0.
  const Draws& draws = known == change.saved.draws().end() ? Draws::default_instance() : *known;
  response1716 reply;
  reply.set_cardpooltype(request.cardpooltype());
  reply.set_pageindex(request.pageindex());
  // The number of all records kept, not of those on this page.
  reply.set_count(draws.records_size());
  // Page 2 begins at record 100 and a negative page is read as the first. The product is worked
  // out in 64 bits, as a very high page number would overflow an int.
  for (int64_t i = int64_t{kPage} * std::max(0, request.pageindex());
       i < draws.records_size() && reply.drawcardrecords_size() < kPage; ++i)
    *reply.add_drawcardrecords() = draws.records(static_cast<int>(i));
  change.Reply(reply);
}
const Answers kTellDraws(1716, TellDraws);

}  // namespace
}  // namespace sandbox
