#include <google/protobuf/empty.pb.h>

#include <set>
#include <thread>

#include "proto/proto_Request/ActiveTaskRequest.pb.h"
#include "proto/proto_Request/ActivityRequest.pb.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/RankRequest.pb.h"
#include "proto/proto_Request/ShopRequest.pb.h"
#include "proto/proto_Request/TaskRequest.pb.h"
#include "proto/proto_Response/ActiveTaskResponse.pb.h"
#include "proto/proto_Response/ActivityResponse.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/RankRespose.pb.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "proto/proto_Response/TaskResponse.pb.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/people/people.h"
#include "sandbox/state.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

class GameWorld : public testing::Test {
 protected:
  int Count(const RawPlayer& player, int item) {
    return servers.loop.Do([&] { return Held(*servers.accounts.Find(player.id)->player, item); });
  }
  /// Sends and waits for the answer; 0, or its error code.
  template <class Reply, class Request>
  static int Ask(RawPlayer& player, int number, const Request& request, Reply& reply, int answered = 0) {
    int errcode = 0;
    player.Send(number, request);
    reply = player.Get<Reply>(answered ? answered : number, &errcode);
    return errcode;
  }

  static constexpr int kNoon = 1800446400;  // in the middle of a week and of a month, which bring prizes
  Sandbox servers{{.data = GameStage::Data(), .rich = {"rich"}, .clock_stands_at = kNoon}};
};

TEST_F(GameWorld, MidnightRenewsTasksAndTheSignIn) {
  RawPlayer anna(servers, "anna");
  anna.Get<response1002>(1002);
  request2507 stamp;
  stamp.set_activityid(1);
  response2505 stamped;
  EXPECT_EQ(Ask(anna, 2507, stamp, stamped, 2505), 0);
  EXPECT_TRUE(stamped.signdata().issign());
  EXPECT_GT(stamped.awards_size(), 0);
  response2507 refused;
  EXPECT_EQ(Ask(anna, 2507, stamp, refused), kStale);
  anna.Forget();  // the stamp is a task, too

  response2068 today, tomorrow;
  Ask(anna, 2068, request2068(), today);
  ASSERT_EQ(today.activetasks().daytasks_size(), 1);
  EXPECT_EQ(today.activetasks().daytasks(0).tasks_size(), 3);
  EXPECT_EQ(today.activetasks().weektasks(0).tasks_size(), 3);
  anna.Forget();
  servers.loop.Do([&] { servers.clock.Advance(servers.clock.Midnight() - servers.clock.Now() + 1); });
  SignStats stamps;  // unasked
  ASSERT_TRUE(anna.Get<response2506>(2506).activitys().at(1).UnpackTo(&stamps));
  EXPECT_EQ(stamps.signid(), 2);
  EXPECT_FALSE(stamps.issign());
  Ask(anna, 2068, request2068(), tomorrow);
  EXPECT_EQ(tomorrow.activetasks().daytasks(0).nextrefreshtime(),
            today.activetasks().daytasks(0).nextrefreshtime() + Clock::kDay);
}

TEST_F(GameWorld, TheFirstNameIsFreeTheNextOneIsNot) {
  RawPlayer anna(servers, "anna"), ben(servers, "ben");
  ben.Get<response1002>(1002);
  const int diamonds = Count(anna, kDiamonds);
  request1602 rename;
  response1602 renamed;
  rename.set_nickname("ben");
  EXPECT_EQ(Ask(anna, 1602, rename, renamed), kNameTaken);
  rename.set_nickname("Anna of Lamp Street");
  EXPECT_EQ(Ask(anna, 1602, rename, renamed), kStale) << "too long";
  rename.set_nickname("Annabel");
  EXPECT_EQ(Ask(anna, 1602, rename, renamed), 0);
  EXPECT_EQ(renamed.cd().count(), 0);
  EXPECT_EQ(Count(anna, kDiamonds), diamonds);
  rename.set_nickname("Anna");
  EXPECT_EQ(Ask(anna, 1602, rename, renamed), 0);
  EXPECT_EQ(Count(anna, kDiamonds), diamonds - 100);
  EXPECT_EQ(renamed.cost().realaward().bagitem().itemnum(), diamonds - 100);
}

TEST_F(GameWorld, AVisitIsNoticedAndALikeCountsOnce) {
  RawPlayer anna(servers, "anna"), rich(servers, "rich");
  rich.Get<response1002>(1002);
  request1608 visit;
  visit.set_userid(rich.id);
  response1608 profile;
  ASSERT_EQ(Ask(anna, 1608, visit, profile), 0);
  EXPECT_EQ(profile.favouritecardid(), 1001);
  EXPECT_GE(profile.records_size(), 10);
  EXPECT_EQ(profile.careerdata().battledata_size(), 20);
  EXPECT_EQ(profile.rankrecords_size(), 3);
  EXPECT_FALSE(profile.islike());
  rich.Get<google::protobuf::Empty>(1973);
  request1619 like;
  like.set_likeid(rich.id);
  response1619 liked;
  EXPECT_EQ(Ask(anna, 1619, like, liked), 0);
  EXPECT_EQ(liked.likenum(), profile.likes() + 1);
  EXPECT_EQ(Ask(anna, 1619, like, liked), kStale);
}

TEST_F(GameWorld, ACareerCountsTimeHereAndCoinsEarned) {
  const auto career = [&] {
    RawPlayer ben(servers, "ben");
    request1608 visit;
    visit.set_userid(
        servers.loop.Do([&] { return servers.accounts.Enter("anna").player->actinfo().userid(); }));
    response1608 profile;
    Ask(ben, 1608, visit, profile);
    return profile.careerdata();
  };
  const int before = career().collectionstats().gold();
  {
    RawPlayer anna(servers, "anna");
    anna.Settle();
    servers.loop.Do([&] {
      servers.clock.Advance(90 * 60);
      Change::Make(servers, anna.id, [](Change& change) { change.Give(kCoins, 70); });
      Change::Make(servers, anna.id, [](Change& change) { change.Pay(kCoins, 500); });
    });
    EXPECT_EQ(career().battlestats().onlinetime(), 90);
  }
  while (servers.loop.Do([&] { return !servers.game.Sessions().empty(); })) std::this_thread::yield();
  servers.loop.Do([&] { servers.clock.Advance(Clock::kDay); });
  EXPECT_EQ(career().battlestats().onlinetime(), 90) << "he was away";
  EXPECT_EQ(career().collectionstats().gold(), before + 70);
}

TEST_F(GameWorld, TheRichPlayerHasSomethingToClaimOnceEverywhere) {
  RawPlayer rich(servers, "rich");
  const Player player = rich.Get<response1002>(1002).pyr();
  for (const Lineup& lineup : player.lineups()) {
    std::set<std::string> heroes;
    for (const LineupMember& member : lineup.members()) heroes.insert(member.roleuid());
    EXPECT_EQ(heroes.size(), 4u) << lineup.name();
    EXPECT_FALSE(heroes.contains(""));
  }

  request1446 star;
  star.set_module(1);
  star.set_param(6);
  response1446 starred;
  EXPECT_EQ(Ask(rich, 1446, star, starred), kStale) << "one after the other";
  star.set_param(5);
  EXPECT_EQ(Ask(rich, 1446, star, starred), 0);
  EXPECT_GT(starred.awards_size(), 0);
  star.set_param(6);
  EXPECT_EQ(Ask(rich, 1446, star, starred), kStale) << "the step before it has a higher code";
  star.set_param(11);
  EXPECT_EQ(Ask(rich, 1446, star, starred), 0);
  star.set_param(6);
  EXPECT_EQ(Ask(rich, 1446, star, starred), 0);
  ASSERT_EQ(starred.items_size(), 3) << "he may choose";
  request1447 choose;
  choose.set_module(1);
  choose.set_param(6);
  response1447 chosen;
  choose.set_sitemid(1020);
  EXPECT_EQ(Ask(rich, 1447, choose, chosen), kStale) << "not on offer";
  choose.set_sitemid(starred.items(1).itemid());
  EXPECT_EQ(Ask(rich, 1447, choose, chosen), 0);
  EXPECT_EQ(chosen.awards(0).originaward().bagitem().itemid(), choose.sitemid());

  request2064 level;
  level.set_activelv(3);
  level.set_awardtype(1);
  response2064 levelled;
  EXPECT_EQ(Ask(rich, 2064, level, levelled), 0);
  EXPECT_EQ(levelled.active().awards_size(), 4);
  EXPECT_EQ(Ask(rich, 2064, level, levelled), kStale);
  level.set_activelv(9);
  EXPECT_EQ(Ask(rich, 2064, level, levelled), kStale) << "not reached";

  request2702 achievement;
  achievement.set_chapter(2);
  response2702 achieved;
  int ready = 0;
  for (const Task& task : player.achievementtask().tasks()) {
    achievement.set_taskid(task.id());
    ready += Ask(rich, 2702, achievement, achieved) == 0;
  }
  EXPECT_GE(ready, 1);

  response2068 tasks;
  Ask(rich, 2068, request2068(), tasks);
  request2069 task;
  task.set_taskid(tasks.activetasks().daytasks(0).tasks(0).id());
  response2069 done;
  EXPECT_EQ(Ask(rich, 2069, task, done), 0);
  EXPECT_EQ(Ask(rich, 2069, task, done), kStale);

  request1449 season;
  season.set_battletype(5);
  season.set_id(50000 + servers.loop.Do([&] { return servers.clock.Month(); }) * 100 + 2);
  response1449 rewarded;
  EXPECT_EQ(Ask(rich, 1449, season, rewarded), 0);
  EXPECT_EQ(Ask(rich, 1449, season, rewarded), kStale);
}

TEST_F(GameWorld, RankedPlayIsNewsOnceItHasOpened) {
  RawPlayer anna(servers, "anna");
  anna.Get<response1002>(1002);
  servers.loop.Do([&] {
    Change::Make(servers, anna.id, [](Change& change) { change.player.mutable_newarena()->set_stars(5); });
  });
  const auto is_news = [&] {
    return servers.loop.Do([&] {
      const auto& marks = servers.accounts.Find(anna.id)->saved->red_points();
      return marks.contains(RANKING) && marks.at(RANKING).redpos().contains(0);
    });
  };
  request1446 step;
  step.set_module(1);
  for (const int code : {2, 3, 4}) {
    EXPECT_FALSE(is_news());
    step.set_param(code);
    response1446 reply;
    EXPECT_EQ(Ask(anna, 1446, step, reply), 0) << code;
  }
  EXPECT_TRUE(is_news());
}

TEST_F(GameWorld, GoodsAreSoldOnceForTheirPrice) {
  RawPlayer anna(servers, "anna");
  response1741 shop;
  Ask(anna, 1741, request1741(), shop);
  anna.Settle();  // she buys what she has heard of
  EXPECT_EQ(shop.cardshops_size(), 8);
  EXPECT_EQ(shop.collectionshops_size(), 4);
  EXPECT_EQ(shop.rainbowshops_size(), 4);
  const int64_t now = servers.loop.Do([&] { return servers.clock.Now(); });
  for (const int64_t end : {shop.nextfreshtime(), shop.collectionnextfreshtime(), shop.rainbownextfreshtime(),
                            shop.limittimenextfreshtime()})
    EXPECT_GT(end, now);
  const int coins = Count(anna, kCoins);
  request1742 buy;
  buy.set_shopid(1);
  response1742 bought;
  EXPECT_EQ(Ask(anna, 1742, buy, bought), 0);
  EXPECT_GT(bought.cards_size(), 0);
  EXPECT_EQ(bought.cost().realaward().bagitem().itemnum(), Count(anna, kCoins));
  EXPECT_LT(Count(anna, kCoins), coins);
  EXPECT_EQ(Ask(anna, 1742, buy, bought), kStale);
  buy.set_shopid(101);
  EXPECT_EQ(Ask(anna, 1742, buy, bought), kCannotPay) << "she has no wardrobe coins";
}

TEST_F(GameWorld, TheListsAreFullOfPeople) {
  RawPlayer rich(servers, "rich");
  request3000 list;
  list.set_ranktype(STANDARD_RANK);
  response3000 ranks;
  Ask(rich, 3000, list, ranks);
  ASSERT_GE(ranks.ranks_size(), 12);
  EXPECT_GE(ranks.ranks(0).score(), ranks.ranks(1).score());
  EXPECT_EQ(ranks.ranks(ranks.selfrank().order() - 1).userid(), rich.id);
  list.set_month(ranks.months(1));
  Ask(rich, 3000, list, ranks);
  EXPECT_GE(ranks.ranks_size(), 12) << "last month, too";
}

TEST_F(GameWorld, TheCareersOfPeopleAddUp) {
  int holders = 0, all = 0;
  servers.loop.Do([&] {
    for (const Accounts::Account* person : servers.accounts.All()) {
      if (!Accounts::IsPerson(person->player->actinfo().userid())) continue;
      const BattleStats& stats = person->saved->career().battlestats();
      SCOPED_TRACE(person->player->actinfo().nickname());
      EXPECT_GT(stats.usecards(), stats.killroles());
      EXPECT_GT(stats.damage(), stats.usecards());
      EXPECT_LE(stats.alllivewincount() + stats.onelivewincount(),
                person->player->newarena().winbattlecount());
      holders += person->player->active().pstate() > 0;
      ++all;
    }
  });
  EXPECT_GT(holders, 0);
  EXPECT_LT(holders, all);
}

TEST_F(GameWorld, TheTicketsOfPeopleBeginAnewWithTheSeason) {
  servers.loop.Do([&] {
    constexpr int kHolder = Accounts::kFirstPerson + 3;
    Active& ticket = *servers.accounts.Find(kHolder)->player->mutable_active();
    ticket.set_allexp(900);
    for (const int left : {900, 0}) {
      LetPeopleClimb(servers);
      EXPECT_EQ(ticket.allexp(), left);
      EXPECT_TRUE(ticket.pstate());
      servers.clock.Advance(31 * Clock::kDay);
    }
  });
}

}  // namespace
}  // namespace sandbox
