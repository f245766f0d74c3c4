/*
 * Buys in the shop through a client's messages and checks the outcome in the account behind it.
 * The fixture signs anna in, fills her purse and keeps the list she was shown; Buy and Look talk
 * over her connection, while Make, Count and Everything work inside the server's loop. What can be
 * bought depends on the list her client has worked through, so tests that renew the list or move
 * the clock let her settle before they expect a purchase to succeed.
 */
#include "sandbox/offers/shop.h"

#include <algorithm>
#include <limits>
#include <set>
#include <string>

#include "proto/proto_Request/ShopRequest.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/state.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

/// Somebody with a full purse looks at the shop.
class Shop : public testing::Test {
 protected:
  // The login is answered before her account is changed, and the list is fetched last, when the
  // purse is full.
  Shop() {
    anna.Get<response1002>(1002);
    Change::Awards ignored;
    Make([](Change& change) {
      change.Give(kCoins, 100000);
      change.Give(kDiamonds, 10000);
    });
    shop = Look();
  }

  // Do comes back only when the work is done, so the work may write into the caller's locals, as
  // Look does with its result.
  void Make(const std::function<void(Change&)>& work) {
    servers.loop.Do([&] { Change::Make(servers, anna.id, work); });
  }
  int Count(int item) {
    return servers.loop.Do([&] { return Held(*servers.accounts.Find(anna.id)->player, item); });
  }
  // Her whole player record as bytes: two equal results mean that nothing in it has changed
  // between them.
  std::string Everything() {
    return servers.loop.Do([&] { return servers.accounts.Find(anna.id)->player->SerializeAsString(); });
  }
  response1741 Look() {
    anna.Send(1741, request1741());
    // This may be an earlier message of the same number, so it only keeps the queue short; the
    // result is built from the account below.
    anna.Get<response1741>(1741);
    anna.Settle();
    response1741 now;  // what was told on the way may still lie before it
    Make([&](Change& change) { now = ShopOf(change); });
    return now;
  }
  // Gives back the error code, 0 for a purchase that went through. The reply is handed out after a
  // refusal, too.
  int Buy(int place, int choice = 0, response1742* bought = nullptr) {
    request1742 request;
    request.set_shopid(place);
    request.set_itemid(choice);
    int errcode = 0;
    anna.Send(1742, request);
    const auto reply = anna.Get<response1742>(1742, &errcode);
    if (bought) *bought = reply;
    return errcode;
  }
  /// Day by day: who says nothing for half a minute is gone.
  void Advance(int seconds) {
    // A day and a half is taken as one day and then half a day, and she speaks after each step.
    for (; seconds > 0; seconds -= Clock::kDay) {
      servers.loop.Do([&] { servers.clock.Advance(std::min(seconds, Clock::kDay)); });
      anna.Settle();
    }
  }

  // Declared before anna, who connects to it: members are made in this order and destroyed in the
  // reverse one.
  Sandbox servers{{.data = GameStage::Data()}};
  RawPlayer anna{servers, "anna"};
  response1741 shop;
};

TEST_F(Shop, WhatIsBoughtIsWhatWasSeenAlsoAtMidnight) {
  // The items in the order of their places, so the same goods in another order count as a
  // different list.
  const auto goods = [](const response1741& told) {
    std::string all;
    for (const GeneralShop& place : told.cardshops()) all += std::to_string(place.bagitem().itemid()) + " ";
    return all;
  };
  const int coins = Count(kCoins);
  // Whether the purchase comes before or after the news, an older list buys nothing.
  servers.loop.Do([&] { servers.accounts.Find(anna.id)->saved->mutable_shop()->set_nextfreshtime(1); });
  // The renewed list still arrives, as Get finds it below, but her client goes on buying from the
  // old one until it has settled.
  anna.is_deaf = true;
  EXPECT_EQ(Buy(1), kGone);
  EXPECT_EQ(Count(kCoins), coins);
  const auto told = anna.Get<response1741>(1741);
  anna.is_deaf = false;
  EXPECT_EQ(Buy(1), kGone) << "her client has not worked through the news yet";
  anna.Settle();
  EXPECT_GT(told.nextfreshtime(), 1);
  EXPECT_NE(goods(told), goods(shop));
  response1742 bought;
  EXPECT_EQ(Buy(1, 0, &bought), 0);
  ASSERT_GT(bought.cards_size(), 0);
  // A pack gives its contents in place of itself, so the comparison is left out for it. Place 1 in
  // a request is cardshops(0) in the list.
  constexpr int kPack = 7003;  // is opened at once
  if (const int item = told.cardshops(0).bagitem().itemid(); item != kPack)
    EXPECT_EQ(bought.cards(0).award().originaward().bagitem().itemid(), item);
}

TEST_F(Shop, ALookThatHeGotElsewhereIsNotOfferedAnyMore) {
  int place = 0;
  Make([&](Change& change) {
    for (GeneralShop& slot : *change.saved.mutable_shop()->mutable_collectionshops())
      if (IsLook(KindOf(change.tables, slot.bagitem().itemid()))) {
        // The first look found is enough. If there is none, place stays 0 and the assertion below
        // stops the test.
        place = slot.shopid();
        change.Give(slot.bagitem().itemid(), 1);
        return;
      }
  });
  ASSERT_GT(place, 0);
  const response1741 told = anna.Get<response1741>(1741);  // by itself
  const auto slot = std::ranges::find(told.collectionshops(), place, &GeneralShop::shopid);
  ASSERT_NE(slot, told.collectionshops().end());
  EXPECT_TRUE(slot->isbuy());
  EXPECT_EQ(Buy(1), 0) << "all else stays as he has seen it";
}

TEST_F(Shop, WhoHasLostHisConnectionBuysWhatHeStillSees) {
  constexpr int kLost = 2;
  RawPlayer again(servers, "anna", kLost);
  // The test asks for no list here: it waits until one is there and worked through, so that the
  // purchase is made from it.
  again.Get<response1741>(1741);
  again.Settle();
  request1742 request;
  request.set_shopid(1);
  again.Send(1742, request);
  int errcode = 0;
  again.Get<response1742>(1742, &errcode);
  EXPECT_EQ(errcode, 0);
}

TEST_F(Shop, NoTwoPlacesHoldTheSame) {
  for (int day = 0; day < 20; ++day) {
    std::set<int> items;
    for (const GeneralShop& place : shop.cardshops()) items.insert(place.bagitem().itemid());
    // One item may be there twice: of eight places, seven different items are enough.
    EXPECT_GE(static_cast<int>(items.size()), shop.cardshops_size() - 1) << "only packs may lie there twice";
    Advance(Clock::kDay);
    shop = Look();
  }
}

TEST_F(Shop, GlitterBecomesCopiesOfTheChosenCard) {
  // 302 and 305 are choices sent with the purchase, while 1002 is the card that is counted
  // afterwards.
  constexpr int kGlitter = 8, kRunaForGlitter = 302, kRuna = 1002, kTiboForGlitter = 305;
  EXPECT_EQ(Buy(kGlitter), kStale) << "nothing was chosen";
  EXPECT_EQ(Buy(kGlitter, -1), kStale);
  EXPECT_EQ(Buy(kGlitter, kTiboForGlitter), kStale) << "whom he doesn't have";
  // Counted after the refusals, so the differences below are those of a single purchase: 500 coins
  // less and five copies more, told as one entry.
  const int coins = Count(kCoins), copies = Count(kRuna);
  response1742 bought;
  EXPECT_EQ(Buy(kGlitter, kRunaForGlitter, &bought), 0);
  EXPECT_EQ(Count(kCoins), coins - 500);
  EXPECT_EQ(Count(kRuna), copies + 5);
  EXPECT_EQ(bought.cards_size(), 1);
}

TEST_F(Shop, SomeGoodsAreForTicketHolders) {
  constexpr int kForHolders = 7;
  EXPECT_EQ(Buy(kForHolders), kStale);
  // Set straight in the record; the same place then sells to her without a new look at the list.
  Make([](Change& change) { change.player.mutable_active()->set_pstate(1); });
  EXPECT_EQ(Buy(kForHolders), 0);
}

TEST_F(Shop, OffersComeAgainAndNewcomersParcelsDoNot) {
  constexpr int kTrunk = 2, kMondayMoney = 4, kNewcomer = 1;
  // An offer that is missing from the list counts like one that has been bought: neither can be
  // had.
  const auto offered = [&](int id) {
    for (const ShopData& offer : shop.discounts())
      if (offer.shopid() == id) return offer.buycount() == 0;
    return false;
  };
  request1712 request;
  request.set_shopid(kMondayMoney);
  int errcode = 0;
  anna.Send(1712, request);
  const auto bought = anna.Get<response1712>(1712, &errcode);
  EXPECT_EQ(errcode, 0);
  EXPECT_EQ(bought.shopresult().shopdata().buycount(), 1);
  anna.Send(1712, request);
  anna.Get<response1712>(1712, &errcode);
  EXPECT_EQ(errcode, kStale);
  shop = Look();
  EXPECT_FALSE(offered(kMondayMoney));
  EXPECT_TRUE(offered(kNewcomer) && offered(kTrunk));
  // A full week takes in every weekday, whichever day the test is run on.
  Advance(7 * Clock::kDay);
  shop = Look();
  EXPECT_TRUE(offered(kMondayMoney));
  Advance(40 * Clock::kDay);
  shop = Look();
  EXPECT_FALSE(offered(kNewcomer));
  EXPECT_TRUE(offered(kTrunk));
}

TEST_F(Shop, ForgedNumbersWinNothing) {
  const std::string before = Everything();
  constexpr int kOdd[] = {
      -1, 0, 9, 10, 99, 345, 1 << 20, std::numeric_limits<int>::max(), std::numeric_limits<int>::min()};
  for (const int number : kOdd) {
    request1712 offer;
    offer.set_shopid(number);
    anna.Send(1712, offer);
    request1715 look;
    look.set_shopid(number);
    anna.Send(1715, look);
    request1740 coins;
    // Index 0 is left out for this message, and -5 is sent in its place.
    coins.set_index(number == 0 ? -5 : number);
    anna.Send(1740, coins);
    EXPECT_NE(Buy(number), 0) << number;
  }
  // Each round ends with Buy, which waits for its answer, so the messages sent before it have been
  // worked through as well.
  EXPECT_EQ(Everything(), before);
  constexpr int kLook = 3, kGift = 4;
  int errcode = 0;
  request1712 offer;
  offer.set_shopid(kLook);  // each by the message of the other
  anna.Send(1712, offer);
  anna.Get<response1712>(1712, &errcode);
  EXPECT_EQ(errcode, kStale);
  request1715 look;
  look.set_shopid(kGift);
  anna.Send(1715, look);
  anna.Get<response1715>(1715, &errcode);
  EXPECT_EQ(errcode, kStale);
  EXPECT_EQ(Everything(), before);
}

}  // namespace
}  // namespace sandbox
