/*
 * Sends the servers the calls of a payment service and checks what the player receives for them.
 * Pay hands the message straight to the page's handler on the servers' loop and returns the HTTP
 * status. After that the tests wait for messages on anna's connection or look into her account. An
 * order's id decides whether a payment counts, so tests that pay several times use a new id each
 * time unless the repetition is the point.
 */
#include <nlohmann/json.hpp>

#include "foundation/constant.h"
#include "proto/proto_Request/ActivityRequest.pb.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Response/ActiveTaskResponse.pb.h"
#include "proto/proto_Response/ActivityResponse.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/MailResponse.pb.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/state.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

class Payments : public testing::Test {
 protected:
  // Takes the login's reply, so that the login is done before the first payment.
  Payments() { anna.Get<response1002>(1002); }

  /// As the publisher tells it.
  int Pay(int recharge, int shop, const char* order, int user = 0) {
    // User 0 stands for anna, whose id is only known once she has logged in.
    const nlohmann::json told = {
        {"userId", user ? user : anna.id}, {"rechargeId", recharge}, {"shopId", shop}, {"orderId", order}};
    return servers.loop.Do(
        [&] { return servers.centre.pages.at("/usercenter/pay")({.body = "data=" + told.dump()}).status; });
  }

  Sandbox servers{{.data = GameStage::Data()}};
  RawPlayer anna{servers, "anna"};
};

TEST_F(Payments, BringDiamondsOnceAndTheFirstTimeMore) {
  constexpr int kDiamonds = 120601;
  const auto diamonds = [&] {
    return servers.loop.Do([&] { return Held(*servers.accounts.Find(anna.id)->player, kDiamonds); });
  };
  const int before = diamonds();
  EXPECT_EQ(Pay(1, 0, "a"), 200);
  const response1714 goods = anna.Get<response1714>(1714);
  EXPECT_EQ(goods.rechargeid(), 1);
  ASSERT_EQ(goods.awards_size(), 1);
  EXPECT_EQ(goods.awards(0).realaward().bagitem().itemnum(), before + 120);
  EXPECT_EQ(anna.Get<response1730>(1730).totalcurrencynum(), 99);
  // Answered with 200 like the first time, but it may bring nothing: 120 for the first order and
  // 60 for "b" make the 180 below, while a repetition that counted would make 240.
  EXPECT_EQ(Pay(1, 0, "a"), 200);  // told again
  EXPECT_EQ(Pay(1, 0, "b"), 200);
  const response1730 second = anna.Get<response1730>(1730);
  EXPECT_EQ(second.currencynum(), 99);
  EXPECT_EQ(second.totalcurrencynum(), 198);
  EXPECT_EQ(diamonds(), before + 180);
  servers.loop.Do([&] { servers.accounts.Find(anna.id)->saved->set_paid(500); });  // by an older version
  // What was paid before is added to the orders since: 500 + 2 * 99 = 698.
  EXPECT_EQ(RawPlayer(servers, "anna").Get<response1002>(1002).pyr().newshop().currencynum(), 698);
}

TEST_F(Payments, AreKnownAgainForeverAndInAnybodysName) {
  RawPlayer ben(servers, "ben");
  const auto paid = [&](int user) {
    return servers.loop.Do([&] { return servers.accounts.Find(user)->player->newshop().currencynum(); });
  };
  // Puts 299 orders after the first, so that a memory for the latest few would have lost it.
  for (int order = 0; order < 300; ++order) Pay(1, 0, std::to_string(order).c_str());
  const int before = paid(anna.id);
  EXPECT_EQ(Pay(1, 0, "0"), 200);
  // The id counts for everybody: ben gets nothing for an order that was anna's.
  EXPECT_EQ(Pay(1, 0, "0", ben.id), 200);
  EXPECT_EQ(paid(anna.id), before);
  EXPECT_EQ(paid(ben.id), 0);
}

TEST_F(Payments, BringTheSeasonTicket) {
  RawPlayer ben(servers, "ben");
  // Her visit makes ben somebody who must be told when her ticket changes.
  request1608 visit;
  visit.set_userid(ben.id);
  anna.Send(1608, visit);
  anna.Get<response1608>(1608);
  EXPECT_EQ(Pay(-1000, 0, "a"), 200);
  EXPECT_EQ(ben.Get<response1970>(1970).socialbeings(0).activestate(), 1) << "he has her among his visitors";
  EXPECT_EQ(anna.Get<response2066>(2066).active().pstate(), 1);
  EXPECT_EQ(Pay(-1001, 0, "b"), 200);
  const Active grand = anna.Get<response2066>(2066).active();
  EXPECT_EQ(grand.pstate(), 2);
  EXPECT_GT(grand.allexp(), 0);
}

TEST_F(Payments, BringFiveLevelsWhereverTheTicketIs) {
  // Experience before and after the purchase, and the extra awards that come with it.
  struct Case {
    int before, after, extras;
  };
  int order = 0;
  // Five levels aren't worth the same everywhere: 500 from 0 or 20, but 5100 from 2400 and 5000
  // from 3450, where extra awards come as well.
  for (const Case& row : {Case{0, 500, 0}, Case{20, 520, 0}, Case{2400, 7500, 20}, Case{3450, 8450, 25}}) {
    servers.loop.Do([&] {
      Change::Make(servers, anna.id, [&](Change& change) {
        // Each row sets the ticket back, so that its extras are counted from zero and the state of
        // the row before plays no part.
        Active& pass = *change.player.mutable_active();
        pass.set_allexp(row.before);
        pass.set_extraawardnum(0);
        pass.set_pstate(0);
      });
    });
    // The id grows with each row, as a repeated one would be ignored.
    Pay(-1001, 0, std::to_string(++order).c_str());
    const Active pass = anna.Get<response2066>(2066).active();
    EXPECT_EQ(pass.allexp(), row.after);
    EXPECT_EQ(pass.extraawardnum(), row.extras) << "from " << row.before;
  }
}

TEST_F(Payments, LightTheGluePotBeforeTheEyesOfWhoeverLooksAtIt) {
  constexpr int kGluePot = 12;
  request1605 looks;
  looks.set_ty(static_cast<int>(Game::Constant::EnumGameModelType::ActivityIdle));
  anna.Send(1605, looks);
  anna.Send(2506, request2506());
  anna.Get<response2506>(2506);
  // Drops the answer to her own request, so the next 2506 can only be one that the payment sent
  // without being asked.
  anna.Forget();
  EXPECT_EQ(Pay(kGluePot, 0, "a"), 200);
  EXPECT_FALSE(anna.Get<response2506>(2506).activitys().empty());

  servers.loop.Do([&] { servers.clock.Advance(Clock::kDay); });
  anna.Forget();
  anna.Send(2506, request2506());
  const response2506 next_day = anna.Get<response2506>(2506);
  // The activities are packed as Any, so the pot is found by its type and not by its id.
  MagicLimbec pot;
  for (const auto& [id, any] : next_day.activitys())
    if (any.Is<MagicLimbec>()) any.UnpackTo(&pot);
  ASSERT_EQ(pot.tasks_size(), 1);
  EXPECT_EQ(pot.tasks(0).time(), servers.clock.Midnight()) << "when it is ready again";

  // He is away until it has long gone out. What it has cooked since waits in a letter.
  servers.loop.Do([&] { servers.game.CloseAll(); });
  // Longer than the pot burns: he is away for 40 days, but the letter holds only 29 days' worth,
  // 29 * 15 = 435.
  servers.loop.Do([&] { servers.clock.Advance(40 * Clock::kDay); });
  RawPlayer back(servers, "anna");
  const Player anew = back.Get<response1002>(1002).pyr();
  constexpr int kDust = 120610, kADay = 15;
  const auto brings_all = [](const Mail& letter) {
    return std::ranges::any_of(letter.attachment(), [](const BagItem& item) {
      return item.itemid() == kDust && item.itemnum() == 29 * kADay;
    });
  };
  // Exactly one letter with the whole sum, not one for each day.
  EXPECT_EQ(std::ranges::count_if(anew.mails(), brings_all), 1);
}

/// What can't be delivered ends as diamonds of the same worth, in a letter.
TEST_F(Payments, BuyTheirOwnOfferAsOftenAsItIsThere) {
  constexpr int kNewcomersParcel = 1, kBigTrunk = 2, kItsRecharge = 20, kDiamonds = 120601, kQueen = 1011;
  const auto held = [&](int item) {
    return servers.loop.Do([&] { return Held(*servers.accounts.Find(anna.id)->player, item); });
  };
  const auto letters = [&] {
    return servers.loop.Do([&] { return servers.accounts.Find(anna.id)->player->mails_size(); });
  };
  // Taken before the first payment, as the later checks all count from here.
  const int diamonds = held(kDiamonds), mails = letters();
  EXPECT_EQ(Pay(kItsRecharge, kNewcomersParcel, "a"), 200);
  EXPECT_EQ(anna.Get<response1714>(1714).awards_size(), 1);
  EXPECT_EQ(held(kDiamonds), diamonds + 300);
  EXPECT_EQ(letters(), mails);

  int order = 0;
  // Five payments that can't be delivered: the parcel a second time, two offers with recharge 1,
  // no offer and an unknown one. They are still answered with 200, since the money has been paid.
  for (const auto& [recharge, shop] : {std::pair{kItsRecharge, kNewcomersParcel},
                                       {1, kBigTrunk},
                                       {1, kNewcomersParcel},
                                       {kItsRecharge, 0},
                                       {kItsRecharge, 777}}) {
    EXPECT_EQ(Pay(recharge, shop, ("b" + std::to_string(++order)).c_str()), 200);
    EXPECT_EQ(anna.Get<response1714>(1714).awards_size(), 0);
    const Mail letter = anna.Get<response1804>(1804).mail(0);
    ASSERT_EQ(letter.attachment_size(), 1);
    EXPECT_EQ(letter.attachment(0).itemnum(), 60);
    // One more letter for each order, so none is lost or sent twice.
    EXPECT_EQ(letters(), mails + order);
  }
  // The diamonds in the letters aren't his until he takes them, so he holds only the 300 that came
  // with the parcel.
  EXPECT_EQ(held(kDiamonds), diamonds + 300);
  EXPECT_EQ(held(kQueen), 0);
}

TEST_F(Payments, OfNobodyOrNothingAreRefused) {
  // A user or recharge that doesn't exist is refused with 400, unlike the unknown offer above,
  // which ends in a letter. So is a body that can't be parsed.
  EXPECT_EQ(Pay(1, 0, "a", 4), 400);
  EXPECT_EQ(Pay(777, 0, "a"), 400);
  EXPECT_EQ(
      servers.loop.Do([&] { return servers.centre.pages.at("/usercenter/pay")({.body = "data=["}).status; }),
      400);
}

}  // namespace
}  // namespace sandbox
