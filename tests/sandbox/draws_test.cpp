/*
 * Compares the odds shown to players with what a DrawPool really hands out, then draws cards as a
 * client would. The statistical test needs no server: it draws many times from one pool and counts
 * rarities. The Draws fixture keeps a server with one player, sends request 1713 and looks at
 * prices, history, refusals and marks. Pools that open with time or victories are tested by moving
 * the clock and raising the count of wins.
 */
#include "sandbox/offers/draws.h"

#include <map>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "proto/proto_Request/ShopRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/CommonResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/player/career.h"
#include "sandbox/state.pb.h"
#include "shop/draws/draw_odds.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kTickets = 120608;
// Unscoped, so that the values pass as plain pool numbers. 2 to 5 are the pools that take turns by
// the week.
enum Pool { kStanding = 1, kGilded = 6, kFirstWin = 16 };

class DrawOddsTest : public GameStage, public testing::WithParamInterface<int> {};

/// What players are told is what they get.
TEST_P(DrawOddsTest, AreTheOnesOnTheSheet) {
  Game::Singleton<Game::LoadConfigMgr>::Ref().LoadAll();
  const Tables tables(Data());
  const DrawPool pool(tables, GetParam());
  const Game::DrawOdds odds = Game::DrawOdds::Of(GetParam());
  constexpr int kDraws = 100'000;
  constexpr float kNear = 0.5f;  // of a hundred
  // A fixed seed makes each run draw the same cards, so the test cannot fail by chance now and
  // then.
  std::mt19937 random(7);
  std::map<int, int> drawn;
  // The test only reads since_epic; Draw itself counts it up and sets it back, which is why the
  // same variable goes into each call.
  int since_epic = 0, longest = 0;
  for (int i = 0; i < kDraws; ++i) {
    const int item = pool.Draw(random, since_epic);
    // Decides which table holds the rarity: kind 3 is looked up among the heroes, anything else
    // among the equipment.
    const bool is_hero = KindOf(tables, item) == 3;
    ++drawn[is_hero ? tables.Row<Game::Cfg_Hero_JsonReader>(item)->rare
                    : tables.Row<Game::Cfg_Equip_JsonReader>(item)->rare];
    longest = std::max(longest, since_epic);
  }
  // With 100,000 independent draws even a chance of one half strays by only about 0.16 points, so
  // half a point leaves room for luck but not for wrong odds.
  EXPECT_NEAR(drawn[3] * 100.f / kDraws, odds.EpicInAll, kNear);
  // The rest keeps its proportions.
  const float rest = 100 - odds.EpicInAll, told = odds.Rarity[0] + odds.Rarity[1];
  // Spreads what the epics leave over the other two rarities. If epics had 20 in all and the sheet
  // said 60 and 30, the remaining 80 would split into 53.3 and 26.7.
  EXPECT_NEAR(drawn[2] * 100.f / kDraws, rest * odds.Rarity[1] / told, kNear);
  EXPECT_NEAR(drawn[1] * 100.f / kDraws, rest * odds.Rarity[0] / told, kNear);
  // Zero means that the pool promises nothing. A promise within 10 draws allows 9 misses in a row,
  // and so many draws must reach that limit exactly, neither passing it nor falling short.
  if (odds.EpicHeroWithin) {
    EXPECT_EQ(longest, odds.EpicHeroWithin - 1);
  }
}
INSTANTIATE_TEST_SUITE_P(Pools, DrawOddsTest, testing::Values(kStanding, 2, kGilded, kFirstWin));

class Draws : public testing::Test {
 protected:
  Draws() { anna.Get<response2102>(2102); }  // the last thing that a login brings
  int Count(int item) {
    return servers.loop.Do([&] { return Held(*servers.accounts.Find(anna.id)->player, item); });
  }
  void Make(const std::function<void(Change&)>& work) {
    servers.loop.Do([&] { Change::Make(servers, anna.id, work); });
  }
  // Only sends, so that a test can break the connection before the answer is read.
  void Ask(int pool, DrawCardType type) {
    request1713 draw;
    draw.set_shopid(pool);
    draw.set_type(type);
    anna.Send(1713, draw);
  }
  response1713 Draw(int pool, DrawCardType type, int* errcode = nullptr) {
    Ask(pool, type);
    return anna.Get<response1713>(1713, errcode);
  }

  Sandbox servers{{.data = GameStage::Data()}};
  RawPlayer anna{servers, "anna"};
  // Members are initialised before the constructor's body runs, so this takes the login reply
  // first and the body then waits for the 2102 after it.
  const Shop shop = anna.Get<response1002>(1002).pyr().newshop();
};

// Seven tickets pay for seven cards and the three others cost 30 diamonds each, 90 together. A
// single card without tickets costs another 30, which makes 120 in the end.
TEST_F(Draws, TenWithSevenTicketsCostNinetyDiamondsEvenWhenTheAnswerIsLost) {
  Make([](Change& change) {
    change.Give(kTickets, 7);
    change.Give(kDiamonds, 500);
  });
  const int diamonds = Count(kDiamonds);
  const response1713 drawn = Draw(kStanding, DRAW_MORE);
  ASSERT_EQ(drawn.shopresult().awards_size(), 10);
  EXPECT_EQ(drawn.shopresult().shopdata().buycount(), 10);
  EXPECT_EQ(Count(kTickets), 0);
  EXPECT_EQ(Count(kDiamonds), diamonds - 90);

  anna.Settle();
  // The loop below waits until the server has received the second 1713. If the new login came
  // sooner, the request might be lost instead of its answer.
  Ask(kStanding, DRAW_ONE);
  while (std::ranges::count(servers.game.Received(), 1713) < 2) std::this_thread::yield();
  RawPlayer back(servers, "anna", 2);  // the connection breaks before the answer comes
  const Player after = back.Get<response1002>(1002).pyr();
  EXPECT_EQ(Count(kDiamonds), diamonds - 120);
  // Counts the two requests and not the 11 cards.
  EXPECT_EQ(after.newshop().drawcardtimes(), 2);
  EXPECT_EQ(back.Get<response1604>(1604).awards_size(), 1) << "he is told what he has missed";

  request1716 ask;
  ask.set_cardpooltype(2);
  back.Send(1716, ask);
  const response1716 history = back.Get<response1716>(1716);
  ASSERT_EQ(history.count(), 11);
  // Record 0 is the single card drawn last, so card i of the ten stands at 10 - i: the first of
  // them at 10, the last at 1.
  for (int i = 0; i < 10; ++i)  // the newest comes first
    EXPECT_EQ(history.drawcardrecords(10 - i).carditem().itemid(),
              drawn.shopresult().awards(i).award().originaward().bagitem().itemid());
  Make([&](Change& change) {
    EXPECT_EQ(CareerOf(servers, change.saved).collectionstats().callcount(), 11) << "cards";
  });
}

TEST_F(Draws, AreRefusedWithoutTicketsMoneyOrAnOpenPool) {
  // Pays away whatever he owns at that moment, so the test does not depend on the sum a new player
  // gets.
  Make([&](Change& change) { change.Pay(kDiamonds, Held(change.player, kDiamonds)); });
  // Only the first entry names std::pair; the braces after it take their type from there.
  for (const auto& [pool, type] :
       {std::pair{kStanding, DRAW_ONE}, {kGilded, DRAW_ONE}, {kGilded, DRAW_MORE}, {kFirstWin, DRAW_ONE}}) {
    int errcode = 0;
    Draw(pool, type, &errcode);
    EXPECT_NE(errcode, 0) << pool;
  }
  // Refused draws must leave no trace in the saved state either.
  EXPECT_EQ(servers.loop.Do([&] { return servers.accounts.Find(anna.id)->saved->draws_size(); }), 0);
}

TEST_F(Draws, ADaysFirstWinBringsOneForFreeAndItIsAHeroHeDoesNotKnow) {
  const auto has_lantern = [](const Shop& pools) {
    return std::ranges::count(pools.drawcards(), int{kFirstWin}, &ShopData::shopid) > 0;
  };
  // Stands in for a won battle by raising the counter inside a change, from which the server has
  // to notice the win itself.
  const auto win = [&] {
    Make([](Change& change) {
      change.player.mutable_newarena()->set_winbattlecount(change.player.newarena().winbattlecount() + 1);
    });
  };
  EXPECT_FALSE(has_lantern(shop));
  // Throws away the messages of the login, so that the shop and the marks read next are those sent
  // because of the win.
  anna.Forget();
  win();
  EXPECT_TRUE(has_lantern(anna.Get<response1711>(1711).shop()));
  EXPECT_TRUE(anna.Get<response2102>(2102).redpos().at(DRAW_CARD_SHOP).redpos().contains(kFirstWin));
  const response1713 drawn = Draw(kFirstWin, DRAW_ONE);
  ASSERT_EQ(drawn.shopresult().awards_size(), 1);
  EXPECT_EQ(drawn.shopresult().cost_size(), 0);
  const Role& hero = drawn.shopresult().awards(0).award().realaward().role();
  // The starting heroes are 1001 to 1004, so any number above them is new to him.
  EXPECT_GT(hero.rolecfgid(), 1004) << "he began with the first four";
  EXPECT_FALSE(anna.Get<response2102>(2102).redpos().at(DRAW_CARD_SHOP).redpos().contains(kFirstWin));

  win();
  servers.loop.Do([&] { servers.clock.Advance(Clock::kDay); });
  int errcode = 0;
  Draw(kFirstWin, DRAW_ONE, &errcode);
  EXPECT_NE(errcode, 0) << "the second win of a day brings none";
  // A win today and one tomorrow bring a draw each, and the unused one is kept. Hence two draws
  // succeed and the third is refused.
  win();
  servers.loop.Do([&] { servers.clock.Advance(Clock::kDay); });
  win();
  for (const bool is_lit : {true, true, false}) {  // yesterday's waits beside today's
    Draw(kFirstWin, DRAW_ONE, &errcode);
    EXPECT_EQ(errcode == 0, is_lit);
  }
}

TEST_F(Draws, AnotherNightBeginsEachMonday) {
  // Finds the one pool between 2 and 5 that is on offer, or 0 if there is none, which the first
  // check below rules out.
  const auto night = [](const Shop& pools) {
    for (const ShopData& pool : pools.drawcards())
      if (pool.shopid() >= 2 && pool.shopid() <= 5) return pool.shopid();
    return 0;
  };
  const int first = night(shop);
  EXPECT_GT(first, 0);
  int now = first;
  for (int week = 1; week <= 4; ++week) {
    // Forgets last week's shop, so that Get waits for the news of this one. Seven days contain
    // exactly one Monday, whatever day the test begins on.
    anna.Forget();
    // He stays, and hears of it at midnight.
    servers.loop.Do([&] { servers.clock.Advance(7 * Clock::kDay); });
    const int next = night(anna.Get<response1711>(1711).shop());
    // The turn goes 2, 3, 4, 5 and back to 2, so after four weeks the first pool is open again.
    EXPECT_EQ(next, now == 5 ? 2 : now + 1);
    now = next;
  }
  EXPECT_EQ(now, first);
}

}  // namespace
}  // namespace sandbox
