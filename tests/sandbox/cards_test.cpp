/*
 * Plays requests about heroes, equipment, looks and comments against a running Sandbox and checks
 * both the answers and the account behind them. The fixture builds a new server and a logged-in
 * player for each test. Requests go out over that player's connection, while gifts and lookups run
 * on the server's loop through servers.loop.Do, past the protocol. A refusal comes back as an
 * error code beside the reply. Awards for levels arrive later and unasked, which is why the tests
 * move the clock by hand.
 */
#include <gtest/gtest.h>

#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/CardCommentRequest.pb.h"
#include "proto/proto_Request/HeroRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/CardCommentResponse.pb.h"
#include "proto/proto_Response/HeroResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kOdo = 1001, kOdosStones = 5001, kIlka = 1003, kCrown = 2001, kFeathers = 120611;

/// What players do with their cards, asked of the real server.
class Cards : public testing::Test {
 protected:
  // Waits for the login reply, so that a test's own requests come after it.
  Cards() { player.Get<response1002>(1002); }

  void Give(int item, int count) {
    servers.loop.Do(
        [&] { Change::Make(servers, player.id, [&](Change& change) { change.Give(item, count); }); });
  }
  // What look returns should be a value and no pointer into the Player: the loop goes on changing
  // the account after this call.
  template <class Look>
  auto Saved(Look look) {
    return servers.loop.Do([&] { return look(*servers.accounts.Find(player.id)->player); });
  }
  // The free function has to be named with its namespace, because inside the class the plain name
  // finds this member.
  int Held(int item) {
    return Saved([&](const Player& one) { return sandbox::Held(one, item); });
  }
  // Requests name a hero by owner and card: player 10007 and hero 1001 give "10007_1001".
  std::string UidOf(int hero) { return std::to_string(player.id) + "_" + std::to_string(hero); }

  // Fits messages whose reply bears the number of the request. What the server tells unasked, such
  // as 1604, needs a Get of its own.
  template <class Reply, class Request>
  Reply Ask(int number, const Request& request, int* errcode = nullptr) {
    player.Send(number, request);
    return player.Get<Reply>(number, errcode);
  }
  // Buys a single level; more of them take more calls, each with its own price.
  response1301 Raise(int hero, int* errcode = nullptr) {
    request1301 request;
    request.set_roleuid(UidOf(hero));
    return Ask<response1301>(1301, request, errcode);
  }

  /// What it has brought is told by itself once his client has shown it.
  response1604 Watch(RawPlayer& who) {
    // The wait is longer than 2 seconds and at most 3: the test with three levels advances by 2
    // between them and nothing is told yet.
    constexpr int kRise = 3;
    // Settling comes first, since not having heard something proves little while messages may
    // still be on their way.
    who.Settle();
    EXPECT_FALSE(who.Heard(1604));
    servers.loop.Do([&] { servers.clock.Advance(kRise); });
    return who.Get<response1604>(1604);
  }

  // Must be declared before player, who connects to it. Members are destroyed in reverse, so the
  // connection goes before its server does.
  Sandbox servers{{.data = GameStage::Data(), .clock_stands_at = 1800471600}};
  RawPlayer player{servers, "Ada"};
};

TEST_F(Cards, ALookThatIsHisAlreadyBringsWardrobeCoins) {
  constexpr int kRoseGold = 10171;
  Give(kRoseGold, 1);
  const int coins = Held(kWardrobeCoins);
  // Calls the free function on the stored player, because the fixture's Give drops the award
  // message that is checked below.
  const CAwardMsg again = servers.loop.Do(
      [&] { return sandbox::Give(*servers.accounts.Find(player.id)->player, servers.tables, kRoseGold, 1); });
  EXPECT_EQ(Held(kRoseGold), 1);
  EXPECT_GT(Held(kWardrobeCoins), coins);
  // The award names the new total of coins and not the amount added.
  EXPECT_EQ(again.convertmsg().torealaward().bagitem().itemnum(), Held(kWardrobeCoins)) << "and is told so";
}

TEST_F(Cards, ALevelIsPaidOnceInCopiesAndCoins) {
  Give(kOdo, 3);
  const int coins = Held(kCoins);
  const response1301 risen = Raise(kOdo);
  EXPECT_EQ(risen.role().rolelv(), 2);
  ASSERT_EQ(risen.cost_size(), 2);
  // A cost tells what is left, not what was taken: 3 copies were given and 1 remains.
  EXPECT_EQ(risen.cost(0).realaward().bagitem().itemnum(), 1);
  EXPECT_GT(Watch(player).awards_size(), 0);
  EXPECT_LT(Held(kCoins), coins + 1000);
  // Read again after the first level has been paid and its awards were told, so only the refused
  // attempt could still move the sum.
  const int left = Held(kCoins);

  int refused = 0;
  Raise(kOdo, &refused);
  EXPECT_EQ(refused, kCannotPay) << "one copy is too few for the next";
  EXPECT_EQ(Held(kOdo), 1);
  EXPECT_EQ(Held(kCoins), left) << "nothing is taken for nothing";
}

// Every level starts the wait anew. With levels at 0, 2 and 4 seconds, a wait of 3 counted from
// the first would have ended at 3; instead Watch has heard nothing at 4 and gets a single message
// at 7.
TEST_F(Cards, WhatLevelsBringIsToldOnceAfterTheLastOfThem) {
  Give(kOdo, 20);
  const int stones = Held(kOdosStones);
  Raise(kOdo);
  servers.loop.Do([&] { servers.clock.Advance(2); });
  Raise(kOdo);
  servers.loop.Do([&] { servers.clock.Advance(2); });
  EXPECT_EQ(Raise(kOdo).awards_size(), 0);
  const response1604 told = Watch(player);
  int gained = 0;
  for (const CAwardMsg& award : told.awards()) {
    if (award.originaward().bagitem().itemid() != kOdosStones) continue;
    gained += award.originaward().bagitem().itemnum();
    // originaward holds the amount of one award, realaward the total. The amounts add up to the
    // whole gain, yet each entry must show the stock as it is after the last level.
    EXPECT_EQ(award.realaward().bagitem().itemnum(), Held(kOdosStones));
  }
  EXPECT_GT(gained, 0);
  EXPECT_EQ(gained, Held(kOdosStones) - stones);
  player.Settle();
  // The same name logs in once more. Neither the login nor the half day after it may repeat awards
  // that were heard.
  RawPlayer again(servers, "Ada");
  servers.loop.Do([&] { servers.clock.Advance(Clock::kDay / 2); });
  again.Settle();
  EXPECT_FALSE(again.Heard(1604));
}

TEST_F(Cards, WhatALevelBringsIsToldOnceToWhoHasLostHisLineMeanwhile) {
  constexpr int kLostLine = 2;
  Give(kOdo, 3);
  Raise(kOdo);
  RawPlayer again(servers, "Ada", kLostLine);
  // The clock has not been moved since the level, so somebody who reconnects is told without the
  // usual wait.
  EXPECT_GT(again.Get<response1604>(1604).awards_size(), 0);
  // 10 seconds are well past the wait of 3, so a timer left over from the level would have shown
  // itself by now.
  servers.loop.Do([&] { servers.clock.Advance(10); });
  again.Settle();
  EXPECT_FALSE(again.Heard(1604));
}

TEST_F(Cards, EquipmentRisesLikeHeroes) {
  Give(kCrown, 2);
  request1303 request;
  request.set_equipid(kCrown);
  const response1303 risen = Ask<response1303>(1303, request);
  EXPECT_EQ(risen.equip().equiplv(), 2);
  // The reply for heroes has a field for costs; this one lists them among its awards.
  EXPECT_EQ(risen.awards_size(), 2) << "the costs";
  EXPECT_EQ(Held(kCrown), 0);
}

TEST_F(Cards, OnlySurplusCopiesAreTraded) {
  Give(kOdo, 7);
  request1305 request;
  request.set_itemid(kOdo);
  int refused = 0;
  Ask<response1305>(1305, request, &refused);
  EXPECT_EQ(refused, kStale) << "he can still use them";

  servers.loop.Do([&] {
    Change::Make(servers, player.id, [&](Change& change) {
      // Writes level 10 straight into all roles instead of paying for nine levels. From then on
      // the 7 copies are surplus.
      for (Role& role : *change.player.mutable_roles()) role.set_rolelv(10);
    });
  });
  const ConvertMsg traded = Ask<response1305>(1305, request).convertmsg();
  EXPECT_EQ(traded.originaward().bagitem().itemnum(), 7);
  EXPECT_EQ(traded.realaward().bagitem().itemnum(), 0);
  // 5 feathers for a copy, so 7 copies make 35. originaward says what was handed in and realaward
  // what is left of it.
  EXPECT_EQ(traded.torealaward().bagitem().itemnum(), 35);
  EXPECT_EQ(Held(kFeathers), 35);
}

TEST_F(Cards, LooksAreBoughtBeforeTheyAreWorn) {
  constexpr int kSkin = 10031, kFoil = 6302, kSkinKind = 5;
  // Returns the costume the reply shows on the hero; callers who expect a refusal look at errcode
  // instead.
  const auto wear = [&](int* errcode) {
    request1304 request;
    request.set_roleuid(UidOf(kIlka));
    request.set_skin(kSkin);
    return Ask<response1304>(1304, request, errcode).role().skin();
  };
  const auto buy = [&](int item, int price, int kind, int* errcode) {
    request1611 request;
    request.set_itemid(item);
    request.set_consume(price);
    request.set_itype(kind);
    return Ask<response1611>(1611, request, errcode);
  };
  int error = 0;
  wear(&error);
  EXPECT_EQ(error, kStale);
  buy(kSkin, 1, kSkinKind, &error);
  // The costume is paid in item 120601, which he gets only on the next line.
  EXPECT_EQ(error, kCannotPay);
  Give(120601, 1000);
  const response1611 bought = buy(kSkin, 1, kSkinKind, &error);
  EXPECT_EQ(bought.award().realaward().role().skins(0), kSkin);
  buy(kSkin, 1, kSkinKind, &error);
  EXPECT_EQ(error, kStale) << "a double tap pays once";
  EXPECT_EQ(wear(&error), kSkin);

  const auto put_on = [&](int card, int* errcode) {
    request1612 request;
    request.set_target(card);
    request.set_itemid(kFoil);
    return Ask<response1612>(1612, request, errcode);
  };
  Give(kFoil, 1);
  put_on(kOdo, &error);
  EXPECT_EQ(error, kStale) << "it is another card's";
  EXPECT_EQ(put_on(kIlka, &error).itemid(), kFoil);
  EXPECT_EQ(Saved([](const Player& one) {
              for (const Role& role : one.roles())
                if (role.rolecfgid() == kIlka) return role.flashcard();
              // Says that the hero was not found, and fails the comparison with kFoil. It has to
              // be an int like flashcard(), or the lambda's return type could not be deduced.
              return 0;
            }),
            kFoil);
}

TEST_F(Cards, NobodyWearsWhatHeDoesNotOwn) {
  request1613 request;
  for (const int item : {6102, 6101, 120600, 999}) request.add_mycollects(item);
  const response1613 worn = Ask<response1613>(1613, request);
  ASSERT_EQ(worn.mycollects_size(), 2);
  // Two of the four items remain, and the first is 6101 although 6102 was asked for before it.
  EXPECT_EQ(worn.mycollects(0), 6101);
}

TEST_F(Cards, EverybodyMaySayOneThingAboutEachCard) {
  const auto write = [&](const char* words, int* errcode) {
    request4000 request;
    request.set_cardid(kOdo);
    request.set_comment(words);
    return Ask<response4000>(4000, request, errcode).cardcomment();
  };
  int error = 0;
  // A comment goes by the id of its author, so the like below can name it with player.id.
  EXPECT_EQ(write("Folds well.", &error).commentid(), player.id);
  write("Twice?", &error);
  EXPECT_EQ(error, kStale);

  RawPlayer reader(servers, "Ben");
  reader.Get<response1002>(1002);
  request4004 like;
  like.set_cardid(kOdo);
  like.set_commentid(player.id);
  like.set_operation(true);
  // Waits for the answer each time, so the second like meets one that is already counted.
  for (int i = 0; i < 2; ++i) {
    reader.Send(4004, like);
    reader.Get<response4004>(4004);
  }
  request4005 page;
  page.set_cardid(kOdo);
  page.set_cardtype(LASTEST);
  reader.Send(4005, page);
  const response4005 latest = reader.Get<response4005>(4005);
  // Stops the test here if the page is empty, because the lines below read its first entry.
  ASSERT_GT(latest.cardcomments_size(), 0);
  EXPECT_EQ(latest.cardcomments(0).comment(), "Folds well.");
  EXPECT_EQ(latest.cardcomments(0).likes(), 1) << "liked twice";
  // Depends on who reads: it is Ben who asks, and Ben who liked it.
  EXPECT_TRUE(latest.cardcomments(0).islike());
}

}  // namespace
}  // namespace sandbox
