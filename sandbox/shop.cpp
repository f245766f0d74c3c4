/*
 * Keeps the shop in change.saved and sells from it. FollowShop renews slots whose time is over and
 * adds missing offers; the handlers work on what it has left there. A slot remembers only which
 * entry of its table row was drawn, so AwardOf and PriceOf look up goods and price again at the
 * purchase. The purchases share one order: check, Pay, hand over through Claim or Give, then Reply
 * with cost and goods.
 */
#include <algorithm>
#include <cstdlib>
#include <random>
#include <vector>

#include "proto/proto_Request/ShopRequest.pb.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/battles.h"
#include "sandbox/boxes.h"
#include "sandbox/change.h"
#include "sandbox/state.pb.h"

// The general shop: slots whose goods change, offers, coins and stamina.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kCoins = 120600, kDiamonds = 120601, kStamina = 120604;
enum ShopType { kCards = 1, kWardrobe, kExchange };

using Slots = google::protobuf::RepeatedPtrField<GeneralShop>;
using Offers = google::protobuf::RepeatedPtrField<ShopData>;

// With "3;5;8", index 1 gives 5, while 3 or -1 gives 0. The index may come straight from a
// request, so both ends are checked.
int Setting(const Change& change, const char* key, int index = 0) {
  const std::vector<int> numbers = Numbers(change.tables.Setting(key));
  return index >= 0 && index < static_cast<int>(numbers.size()) ? numbers[index] : 0;
}

/// The goods' row of Cfg_Award_Json.
int AwardOf(const nlohmann::json& row, const GeneralShop& slot) {
  // The index was drawn from the weights, so awards, weights and prices of a row must stay in the
  // same order. Reordering them in the table changes what slots already filled will sell.
  const auto awards = row.value(slot.special() ? "specialAwardIds" : "commonAwardIds", std::vector<int>());
  return slot.index() < static_cast<int>(awards.size()) ? awards[slot.index()] : 0;
}

GeneralShop Fill(const Tables& tables, const nlohmann::json& row, std::mt19937& random) {
  constexpr int kSpecialOnceIn = 6;
  GeneralShop slot;
  slot.set_shopid(row.value("id", 0));
  // One in six is special, but only where the row has special awards. Other rows draw no number
  // here, so the table's content shifts what the same seed gives later rows.
  slot.set_special(row.contains("specialAwardIds") && !row["specialAwardIds"].empty() &&
                   random() % kSpecialOnceIn == 0);
  const auto weights = row.value(slot.special() ? "specialWeights" : "commonWeights", std::vector<int>());
  // Weights 10 and 30 choose index 1 three times out of four. Without weights the index stays 0,
  // the first entry.
  if (!weights.empty())
    slot.set_index(std::discrete_distribution<int>(weights.begin(), weights.end())(random));
  // Only the first item of the award is shown in the slot. PriceOf goes by this item, too.
  const auto items = ItemsOf(tables, AwardOf(row, slot));
  if (!items.empty()) {
    slot.mutable_bagitem()->set_itemid(items[0].first);
    slot.mutable_bagitem()->set_itemnum(items[0].second);
  }
  return slot;
}

// Starts from nothing, so the purchase counts of the old slots go as well. Sorting puts the lowest
// shopid first, which FollowShop relies on when it marks a card slot.
void Refill(Change& change, ShopType type, Slots& slots) {
  slots.Clear();
  for (const nlohmann::json& row : change.tables.Rows("Cfg_Shop_Json"))
    if (row.value("shopType", 0) == type)
      *slots.Add() = Fill(change.tables, row, change.servers.battles->Random());
  std::ranges::sort(slots, {}, &GeneralShop::shopid);
}

void FollowShop(Change& change) {
  response1741& shop = *change.saved.mutable_shop();
  const Clock& clock = change.servers.clock;
  constexpr int kLooks = 1;  // the offers that are no gift packs
  // A new shop has 0 as each of its times, so all four parts are due at once. After a long absence
  // each is renewed once, not once for every period missed.
  if (shop.nextfreshtime() <= change.Now()) {
    shop.set_nextfreshtime(clock.Midnight());
    Refill(change, kCards, *shop.mutable_cardshops());
    if (!shop.cardshops().empty()) change.Mark(CARD_SHOP, shop.cardshops(0).shopid());
  }
  if (shop.collectionnextfreshtime() <= change.Now()) {
    shop.set_collectionnextfreshtime(clock.Monday());
    Refill(change, kWardrobe, *shop.mutable_collectionshops());
  }
  if (shop.rainbownextfreshtime() <= change.Now()) {
    shop.set_rainbownextfreshtime(clock.Monday());
    Refill(change, kExchange, *shop.mutable_rainbowshops());
  }
  // Must come before the loop below, which fills the emptied list again and gives the looks this
  // new time as their end.
  if (shop.limittimenextfreshtime() <= change.Now()) {
    shop.set_limittimenextfreshtime(clock.NextMonth());
    shop.clear_limittimeshop();
  }
  for (const nlohmann::json& row : change.tables.Rows("Cfg_Discount_Json")) {
    const int id = row.value("id", 0);
    const bool is_look = row.value("discountType", 0) == kLooks;
    Offers& offers = is_look ? *shop.mutable_limittimeshop() : *shop.mutable_discounts();
    // An offer already there keeps its buycount. The looks lose theirs when their list is cleared
    // above; nothing here clears the discounts, so their counts go on.
    if (std::ranges::count(offers, id, &ShopData::shopid)) continue;
    ShopData& offer = *offers.Add();
    offer.set_shopid(id);
    if (is_look) offer.set_endtime(shop.limittimenextfreshtime());
  }
}
const Follows kFollowShop(FollowShop);

void TellShop(Change& change, const request1741&) {
  change.Reply(change.saved.shop());
}
const Answers kTellShop(1741, TellShop);

// The order matters: a battle item has one price whatever its number, and a pick of many in the
// card shop is paid by the piece, so 3 at a dust price of 10 cost 30. Everything else takes the
// price at the slot's index. The currency is the caller's choice.
int PriceOf(const Change& change, const nlohmann::json& row, const GeneralShop& slot) {
  constexpr int kBattleItem = 6, kPickOfMany = 20;
  const int kind = KindOf(change.tables, slot.bagitem().itemid());
  if (kind == kBattleItem) return Setting(change, "battleItemPrice");
  if (kind == kPickOfMany && row.value("shopType", 0) == kCards)
    return Setting(change, "cardShopDustPrice") * slot.bagitem().itemnum();
  const auto prices = row.value(slot.special() ? "specialBuyNums" : "commonBuyNums", std::vector<int>());
  return slot.index() < static_cast<int>(prices.size()) ? prices[slot.index()] : 0;
}

void BuySlot(Change& change, const request1742& request) {
  response1741& shop = *change.saved.mutable_shop();
  GeneralShop* slot = nullptr;
  // One id serves all three shops, since their slots come from the same table and each row goes
  // into the shop of its shopType.
  for (Slots* slots : {shop.mutable_cardshops(), shop.mutable_collectionshops(), shop.mutable_rainbowshops()})
    for (GeneralShop& each : *slots)
      if (each.shopid() == request.shopid()) slot = &each;
  const nlohmann::json* row = change.tables.Row("Cfg_Shop_Json", request.shopid());
  if (!slot || !row || slot->isbuy()) return change.Fail(kStale);
  const auto cost = change.Pay(row->value("buyNeedItemId", kCoins), PriceOf(change, *row, *slot));
  if (!cost) return change.Fail(kCannotPay);
  const auto haul = Claim(change, AwardOf(*row, *slot), request.itemid());
  if (!haul) return change.Fail(kStale);
  slot->set_buytimes(slot->buytimes() + 1);
  // isbuy means sold out, not bought once: with a limit of 3 it is set by the third purchase. A
  // row without a limit sells once.
  slot->set_isbuy(slot->buytimes() >= row->value("buyTimesLimit", 1));
  response1742 reply;
  reply.set_shopid(request.shopid());
  *reply.mutable_cost() = *cost;
  *reply.mutable_cards() = haul->box ? haul->opened : haul->shown;
  reply.set_itemid(request.itemid());
  reply.set_buytimes(slot->buytimes());
  change.Reply(reply);
}
const Answers kBuySlot(1742, BuySlot);

/// Offers that cost real money come another way.
template <class Response>
void BuyOffer(Change& change, Offers& offers, int id) {
  enum BuyType { kMoney = 1, kForDiamonds };
  // Looks only in the list that the handler passes, so a gift request can't buy a look. A row
  // without buyLimit counts as 0 and is never sold.
  const auto offer = std::ranges::find(offers, id, &ShopData::shopid);
  const nlohmann::json* row = change.tables.Row("Cfg_Discount_Json", id);
  if (offer == offers.end() || !row || offer->buycount() >= row->value("buyLimit", 0) ||
      row->value("buyType", 0) == kMoney)
    return change.Fail(kStale);
  const auto cost =
      change.Pay(row->value("buyType", 0) == kForDiamonds ? kDiamonds : kCoins, row->value("buyParam", 0));
  if (!cost) return change.Fail(kCannotPay);
  // Raised before the offer is copied into the reply, so that the client sees the new count.
  offer->set_buycount(offer->buycount() + 1);
  Response reply;
  ShopResult& result = *reply.mutable_shopresult();
  *result.mutable_shopdata() = *offer;
  *result.add_cost() = *cost;
  // An offer may hold several awards, as in "3;5". Each is claimed by itself, and each thing given
  // gets a line with the number of the award it came from.
  for (const int award : Numbers(row->value("award", ""))) {
    const auto haul = Claim(change, award, kAnyChoice);
    if (!haul) return change.Fail(kStale);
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

void BuyCoins(Change& change, const request1740& request) {
  // The same index reads three parallel lists: with amounts "100;500" and bonuses "0;50", index 1
  // gives 550. An index outside the amounts yields 0 and is refused before anything is paid.
  const int coins = Setting(change, "buyGoldNums", request.index());
  if (!coins) return change.Fail(kStale);
  const auto cost = change.Pay(kDiamonds, Setting(change, "goldPrices", request.index()));
  if (!cost) return change.Fail(kCannotPay);
  response1740 reply;
  *reply.mutable_cost() = *cost;
  *reply.mutable_award() = change.Give(kCoins, coins + Setting(change, "goldBonus", request.index()));
  change.Reply(reply);
}
const Answers kBuyCoins(1740, BuyCoins);

void BuyStamina(Change& change, const request1743&) {
  const auto cost = change.Pay(kDiamonds, Setting(change, "cheesePrice"));
  if (!cost) return change.Fail(kCannotPay);
  response1743 reply;
  *reply.mutable_cost() = *cost;
  *reply.mutable_cheese() = change.Give(kStamina, Setting(change, "cheeseBuyNum"));
  change.Reply(reply);
}
const Answers kBuyStamina(1743, BuyStamina);

}  // namespace
}  // namespace sandbox
