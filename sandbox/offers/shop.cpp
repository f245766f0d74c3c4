/*
 * Runs the general shop, whose state is a response1741 kept in the player's save. FollowShop
 * brings it up to date: it refills slots whose time is over, renews offers and withdraws looks
 * that he has come to own. The Buy handlers then check, take payment, give the goods and reply.
 * The stamp goods_of ties the two together: the save holds that of the current goods, the session
 * that of the goods its client has heard of, and BuySlot sells only when they agree. ShopOf,
 * TellShop and IsOnSale are for other code too.
 */
#include "sandbox/offers/shop.h"

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <random>
#include <utility>
#include <vector>

#include "config/shop_tables.h"
#include "proto/proto_Request/ShopRequest.pb.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/matches/battles.h"
#include "sandbox/player/boxes.h"
#include "sandbox/state.pb.h"

// The general shop: slots whose goods change, offers, coins and stamina.

namespace sandbox {
namespace {

using namespace Protocol;

using Place = Game::Cfg_Shop_JsonData;
enum ShopType { kCards = 1, kWardrobe, kExchange };

using Slots = google::protobuf::RepeatedPtrField<GeneralShop>;
using Offers = google::protobuf::RepeatedPtrField<ShopData>;

// Reads one number of a setting that holds a list. An index outside it gives 0, which matters
// because BuyCoins passes on the index that the client sent.
int Setting(const Change& change, const char* key, int index = 0) {
  const std::vector<int> numbers = Numbers(change.tables.Setting(key));
  return index >= 0 && index < static_cast<int>(numbers.size()) ? numbers[index] : 0;
}

/// The goods' row of Cfg_Award_Json.
int AwardOf(const Place& row, const GeneralShop& slot) {
  const auto& awards = slot.special() ? row.specialAwardIds : row.commonAwardIds;
  // The index was drawn when the slot was filled and is kept in the save, so it may point past a
  // list that has since become shorter; that gives 0.
  return slot.index() < static_cast<int>(awards.size()) ? awards[slot.index()] : 0;
}

// Only looks can be owned in this sense. Cards and money can be held and still be bought again.
bool Owns(const Change& change, int item) {
  return IsLook(KindOf(change.tables, item)) && Held(change.player, item);
}

/// Something for one place, that does not lie in another one; nothing when the player has all there is.
std::optional<GeneralShop> Fill(const Change& change, const Place& row, const Slots& others,
                                std::mt19937& random) {
  constexpr int kSpecialOnceIn = 6;
  GeneralShop slot;
  slot.set_shopid(row.id);
  slot.set_special(!row.specialAwardIds.empty() && random() % kSpecialOnceIn == 0);
  // A copy, because the goods that can't be laid out get weight 0 below.
  auto weights = slot.special() ? row.specialWeights : row.commonWeights;
  // Besides finding the item, this sets the slot's index. The loop leaves it at the last one
  // tried; the call with the drawn index sets it for good, so that call has to come last.
  const auto item_at = [&](int index) {
    slot.set_index(index);
    const auto items = ItemsOf(change.tables, AwardOf(row, slot));
    return items.empty() ? std::pair(0, 0) : items[0];
  };
  for (size_t i = 0; i < weights.size(); ++i) {
    const int item = item_at(static_cast<int>(i)).first;
    const bool lies_there =
        std::ranges::any_of(others, [&](const GeneralShop& each) { return each.bagitem().itemid() == item; });
    // Goods that lie elsewhere are left out only if the place has more than one kind, otherwise it
    // would stay empty. With weights 5, 3 and 2 and the second owned, 5, 0 and 2 remain, and the
    // first comes up 5 times in 7.
    if (!item || Owns(change, item) || (lies_there && weights.size() > 1)) weights[i] = 0;
  }
  // The draw needs at least one weight above 0. This also catches a place without weights.
  if (std::ranges::count(weights, 0) == std::ssize(weights)) return std::nullopt;
  const auto [item, count] = item_at(std::discrete_distribution<int>(weights.begin(), weights.end())(random));
  slot.mutable_bagitem()->set_itemid(item);
  slot.mutable_bagitem()->set_itemnum(count);
  return slot;
}

/// New goods, the first of which is marked.
void Refill(Change& change, ShopType type, Slots& slots, int mark) {
  // Emptied first, because Fill compares with what is in it: each place avoids only the goods laid
  // out before it in this round. A place for which Fill finds nothing gets no slot.
  slots.Clear();
  std::vector<const Place*> places;
  for (const Place& row : change.tables.Rows<Game::Cfg_Shop_JsonReader>())
    if (row.shopType == type) places.push_back(&row);
  // By id, so that the slots' order, and which one is marked, don't depend on the order of the
  // table.
  std::ranges::sort(places, {}, &Place::id);
  for (const Place* row : places)
    if (auto slot = Fill(change, *row, slots, change.servers.battles->Random())) *slots.Add() = *slot;
  if (!slots.empty()) change.Mark(mark, slots[0].shopid());
}

/// Offers last for a week or a month, and those that can be renewed come again after it.
void FollowOffers(Change& change) {
  constexpr int kWeekly = 1;  // canRefresh
  response1741& shop = *change.saved.mutable_shop();
  const Clock& clock = change.servers.clock;
  for (const auto& row : change.tables.Rows<Game::Cfg_Discount_JsonReader>()) {
    const int id = row.id, renews = row.canRefresh;
    const bool is_look = row.discountType == row.kLook;
    Offers& offers = is_look ? *shop.mutable_limittimeshop() : *shop.mutable_discounts();
    auto offer = std::ranges::find(offers, id, &ShopData::shopid);
    const bool is_new = offer == offers.end();
    // Left alone: an offer that is still running, and one that never renews, even after its end.
    // The latter stays in the save, or it would count as new and come back.
    if (!is_new && (!renews || offer->endtime() > change.Now())) continue;
    // Adding can invalidate iterators, so the new offer is found again from the end.
    if (is_new) offers.Add()->set_shopid(id), offer = std::prev(offers.end());
    offer->set_buycount(0);
    // Weekly offers end on Monday, other renewable ones with the month. One that doesn't renew
    // lasts lastTime days counted from clock.Midnight(), or has 0, which means no end.
    offer->set_endtime(renews == kWeekly ? clock.Monday()
                       : renews          ? clock.NextMonth()
                       : row.lastTime    ? clock.Midnight() + row.lastTime * Clock::kDay
                                         : 0);
    if (!is_look)
      change.Mark(DISCOUNT_SHOP, id);
    else if (is_new)  // the next month it is the same one
      change.Mark(LIMIT_TIME, id);
  }
}

/// A look that he has got elsewhere since it was laid out is not for him any more. False: there is none.
bool WithdrawOwned(Change& change) {
  response1741& shop = *change.saved.mutable_shop();
  bool has_any = false;
  for (Slots* slots : {shop.mutable_cardshops(), shop.mutable_collectionshops(), shop.mutable_rainbowshops()})
    for (GeneralShop& slot : *slots) {
      // Bought slots are skipped, so a look is withdrawn once and the next run returns false;
      // otherwise each run would send the shop again.
      if (slot.isbuy() || !Owns(change, slot.bagitem().itemid())) continue;
      const Place* row = change.tables.Row<Game::Cfg_Shop_JsonReader>(slot.shopid());
      // The slot stays in its place and looks sold out, with its purchases at the limit.
      slot.set_buytimes(row ? row->buyTimesLimit : 1);
      slot.set_isbuy(true);
      has_any = true;
    }
  return has_any;
}

void FollowShop(Change& change) {
  response1741& shop = *change.saved.mutable_shop();
  const Clock& clock = change.servers.clock;
  const auto is_over = [&](int64_t end) { return end <= change.Now(); };
  // Worked out before FollowOffers, which moves the end times on and so hides that an offer was
  // over.
  const bool offers_end = std::ranges::any_of(shop.discounts(), [&](const ShopData& offer) {
    const auto* row = change.tables.Row<Game::Cfg_Discount_JsonReader>(offer.shopid());
    return offer.endtime() && is_over(offer.endtime()) && row && row->canRefresh;
  });
  // Also taken before the times below are changed. In a new save they are 0, which counts as over,
  // so the first run fills the whole shop.
  const bool refills = is_over(shop.nextfreshtime()) || is_over(shop.collectionnextfreshtime()) ||
                       is_over(shop.rainbownextfreshtime()) || is_over(shop.limittimenextfreshtime());
  if (is_over(shop.nextfreshtime())) {
    shop.set_nextfreshtime(clock.Midnight());
    Refill(change, kCards, *shop.mutable_cardshops(), CARD_SHOP);
  }
  if (is_over(shop.collectionnextfreshtime())) {
    shop.set_collectionnextfreshtime(clock.Midnight());
    Refill(change, kWardrobe, *shop.mutable_collectionshops(), COLLECTION_SHOP);
  }
  if (is_over(shop.rainbownextfreshtime())) {
    shop.set_rainbownextfreshtime(clock.Monday());
    Refill(change, kExchange, *shop.mutable_rainbowshops(), RADINBOW);
  }
  if (is_over(shop.limittimenextfreshtime())) shop.set_limittimenextfreshtime(clock.NextMonth());
  FollowOffers(change);
  const bool withdraws = WithdrawOwned(change);
  if (!refills && !offers_end && !withdraws) return;
  // The stamp has to grow with each change, even twice within one tick of the clock: if it is 1000
  // and the time is still 1000, it becomes 1001. A withdrawal alone leaves it, since the other
  // goods are the same.
  if (refills || offers_end) change.saved.set_goods_of(std::max(change.Now(), change.saved.goods_of() + 1));
  // Only a client that has already heard of the shop is sent the new one; others get it when they
  // ask.
  const Session* session = change.servers.game.Find(change.player.actinfo().userid());
  if (session && session->goods_of) TellShop(change);
}
const Follows kFollowShop(FollowShop);

/// From the moment on at which his client has heard of them, he buys these goods.
void Knows(const Change& change) {
  if (Session* session = change.servers.game.Find(change.player.actinfo().userid()))
    asio::post(change.servers.game.Io(), [weak = session->weak_from_this(), of = change.saved.goods_of()] {
      if (const auto here = weak.lock())
        here->WhenHeard([weak, of] {
          if (const auto still = weak.lock()) still->goods_of = of;
        });
    });
}

void AnswerShop(Change& change, const request1741&) {
  change.Reply(ShopOf(change));
  Knows(change);
}
const Answers kTellShop(1741, AnswerShop);

int PriceOf(const Change& change, const Place& row, const GeneralShop& slot) {
  const int kind = KindOf(change.tables, slot.bagitem().itemid());
  if (kind == kItemCard) return Setting(change, "battleItemPrice");
  if (kind == kPickOfMany && row.shopType == kCards) {
    const bool subscribed = change.player.actinfo().subexpires() > change.servers.clock.NowMs();
    const int percent = subscribed ? Setting(change, "distillerMagicDustDiscount") : 100;
    // Adding 99 rounds up to a whole unit. Three cards at 7 with 90 percent come to 1890, and
    // (1890 + 99) / 100 is 19; at 100 percent it stays 21.
    return (Setting(change, "cardShopDustPrice") * slot.bagitem().itemnum() * percent + 99) / 100;
  }
  const auto& prices = slot.special() ? row.specialBuyNums : row.commonBuyNums;
  // The prices run parallel to the lists that AwardOf reads, so the same index fits both.
  return slot.index() < static_cast<int>(prices.size()) ? prices[slot.index()] : 0;
}

void BuySlot(Change& change, const request1742& request) {
  response1741& shop = *change.saved.mutable_shop();
  GeneralShop* slot = nullptr;
  for (Slots* slots : {shop.mutable_cardshops(), shop.mutable_collectionshops(), shop.mutable_rainbowshops()})
    for (GeneralShop& each : *slots)
      if (each.shopid() == request.shopid()) slot = &each;
  const Place* row = change.tables.Row<Game::Cfg_Shop_JsonReader>(request.shopid());
  const Session* session = change.servers.game.Find(change.player.actinfo().userid());
  // A slot's shopid is its place and stays the same after a refill, so the id alone could buy
  // goods that he has not seen. He is refused and sent the current shop, after which he can try
  // again.
  if (!session || session->goods_of != change.saved.goods_of()) {  // he has seen other goods
    change.Refuse(kGone);
    return TellShop(change);
  }
  constexpr int kForTicketHolders = 1;
  // Owns is asked again here, as he may have got the look since it was laid out.
  if (!slot || !row || slot->isbuy() || request.itemid() < 0 || Owns(change, slot->bagitem().itemid()) ||
      (row->goldPassExclusive == kForTicketHolders && !change.player.active().pstate()))
    return change.Fail(kStale);
  const auto cost = change.Pay(row->buyNeedItemId, PriceOf(change, *row, *slot));
  if (!cost) return change.Fail(kCannotPay);
  const auto haul = Claim(change, AwardOf(*row, *slot), request.itemid());
  if (!haul) return change.Fail(kStale);
  slot->set_buytimes(slot->buytimes() + 1);
  // A limit of 0 means no limit, and the slot never closes. With a limit of 3, the third purchase
  // closes it.
  slot->set_isbuy(row->buyTimesLimit && slot->buytimes() >= row->buyTimesLimit);
  response1742 reply;
  reply.set_shopid(request.shopid());
  *reply.mutable_cost() = *cost;
  *reply.mutable_cards() = haul->box ? haul->opened : haul->shown;
  reply.set_itemid(haul->box);
  reply.set_buytimes(slot->buytimes());
  change.MustHear(haul->awards);
  change.Reply(reply);
}
const Answers kBuySlot(1742, BuySlot);

/// Offers that cost real money come another way.
template <class Response>
void BuyOffer(Change& change, Offers& offers, int id) {
  // Shared by both kinds of offer, which differ only in their list and in the type of the reply.
  const auto offer = std::ranges::find(offers, id, &ShopData::shopid);
  const auto* row = change.tables.Row<Game::Cfg_Discount_JsonReader>(id);
  // 0 stands for an unknown row or an offer for real money; both are turned down below, before
  // anything is paid.
  const int currency = row ? Game::CurrencyOfOffer(row->buyType) : 0;
  if (offer == offers.end() || !currency || !IsOnSale(change, id)) return change.Fail(kStale);
  const auto cost = change.Pay(currency, row->buyParam);
  if (!cost) return change.Fail(kCannotPay);
  // Raised before the offer is copied into the reply, so that the client sees the new count.
  offer->set_buycount(offer->buycount() + 1);
  Response reply;
  ShopResult& result = *reply.mutable_shopresult();
  *result.mutable_shopdata() = *offer;
  *result.add_cost() = *cost;
  for (const int award : Numbers(row->award)) {
    const auto haul = Claim(change, award, kAnyChoice);
    if (!haul) return change.Fail(kStale);
    change.MustHear(haul->awards);
    // Each thing given is listed with the award it came from, as one offer can hold several
    // awards.
    for (const CAwardMsg& given : haul->awards) {
      AwardResult& line = *result.add_awards();
      line.set_awardid(award);
      *line.mutable_award() = given;
    }
  }
  change.Reply(reply);
}
void BuyGift(Change& change, const request1712& request) {
  BuyOffer<response1712>(change, *change.saved.mutable_shop()->mutable_discounts(), request.shopid());
}
const Answers kBuyGift(1712, BuyGift);
void BuyLook(Change& change, const request1715& request) {
  BuyOffer<response1715>(change, *change.saved.mutable_shop()->mutable_limittimeshop(), request.shopid());
}
const Answers kBuyLook(1715, BuyLook);

// Wraps a single award, for the Change method of this name takes a list.
void MustHear(Change& change, const CAwardMsg& award) {
  Change::Awards one;
  *one.Add() = award;
  change.MustHear(one);
}

void BuyCoins(Change& change, const request1740& request) {
  const int coins = Setting(change, "buyGoldNums", request.index());
  // An index outside the list gives 0 and is refused before he pays. A missing goldBonus also
  // reads as 0 and merely adds nothing.
  if (!coins) return change.Fail(kStale);
  const auto cost = change.Pay(kDiamonds, Setting(change, "goldPrices", request.index()));
  if (!cost) return change.Fail(kCannotPay);
  response1740 reply;
  *reply.mutable_cost() = *cost;
  *reply.mutable_award() = change.Give(kCoins, coins + Setting(change, "goldBonus", request.index()));
  MustHear(change, reply.award());
  change.Reply(reply);
}
const Answers kBuyCoins(1740, BuyCoins);

void BuyStamina(Change& change, const request1743&) {
  const auto cost = change.Pay(kDiamonds, Setting(change, "cheesePrice"));
  if (!cost) return change.Fail(kCannotPay);
  response1743 reply;
  *reply.mutable_cost() = *cost;
  *reply.mutable_cheese() = change.Give(kZest, Setting(change, "cheeseBuyNum"));
  MustHear(change, reply.cheese());
  change.Reply(reply);
}
const Answers kBuyStamina(1743, BuyStamina);

}  // namespace

response1741 ShopOf(const Change& change) {
  // A copy, so that ended offers vanish from what the client sees but stay in the save, where
  // FollowOffers needs them to renew an offer or to know that it was there before.
  response1741 shop = change.saved.shop();
  for (Offers* offers : {shop.mutable_discounts(), shop.mutable_limittimeshop()})
    offers->erase(std::remove_if(offers->begin(), offers->end(),
                                 [&](const ShopData& offer) {
                                   return offer.endtime() && offer.endtime() <= change.Now();
                                 }),
                  offers->end());
  return shop;
}

// The push and Knows belong together: without the second, the session keeps its old stamp and
// BuySlot would refuse the goods just sent.
void TellShop(Change& change) {
  change.Push(1741, ShopOf(change));
  Knows(change);
}

bool IsOnSale(const Change& change, int offer) {
  const auto* row = change.tables.Row<Game::Cfg_Discount_JsonReader>(offer);
  // Through ShopOf, so that an offer past its end is not found and counts as not on sale.
  const response1741 shop = ShopOf(change);
  for (const Offers* offers : {&shop.discounts(), &shop.limittimeshop()})
    for (const ShopData& each : *offers)
      if (each.shopid() == offer) {
        // atoi stops after the first number, so whether he owns the offer is judged by the first
        // item of its first award.
        const auto items = ItemsOf(change.tables, std::atoi(row ? row->award.c_str() : ""));
        return row && each.buycount() < row->buyLimit && (items.empty() || !Owns(change, items[0].first));
      }
  return false;
}

}  // namespace sandbox
