/*
 * Checks what a player finds over weeks and months of play, with a sandbox whose clock the tests
 * move themselves. A test prepares the account through Make or sends messages as the player, lets
 * days pass, and then compares what the account and its letters hold. The fixed start makes
 * Mondays and month ends fall alike in each run. The last two tests need no fixture: one plays
 * through whole lives, the other only walks the game's tables.
 */
#include "sandbox/evenings/evenings.h"

#include <google/protobuf/any.pb.h>

#include <algorithm>
#include <functional>
#include <map>
#include <set>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/rank_tables.h"
#include "config/task_tables.h"
#include "proto/proto_Request/ActivityRequest.pb.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Request/CommonRequest.pb.h"
#include "proto/proto_Request/RankRequest.pb.h"
#include "proto/proto_Response/ActiveTaskResponse.pb.h"
#include "proto/proto_Response/ActivityResponse.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/RankRespose.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/battle/guests.h"
#include "sandbox/change.h"
#include "sandbox/matches/played.h"
#include "sandbox/matches/ranks.h"
#include "sandbox/offers/tasks.h"
#include "sandbox/people/people.h"
#include "sandbox/state.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

/// So many days later, for whoever is here.
void Pass(Sandbox& servers, int days) {
  for (int day = 0; day < days; ++day) servers.loop.Do([&] { servers.clock.Advance(Clock::kDay); });
}

/// Somebody who comes every evening, for two months.
class EachEvening : public testing::Test {
 protected:
  // Do is waited for: callers pass lambdas that fill their locals by reference and read them on
  // the very next line.
  void Make(const std::function<void(Change&)>& work) {
    servers.loop.Do([&] { Change::Make(servers, anna.id, work); });
  }
  /// Today's stamp.
  bool Stamp(int choice = 0) {
    // True if a 2505 came back. Forget goes first, or the 2505 of an earlier stamp would count for
    // this one; Settle gives the answer time to arrive before Heard looks for it.
    request2507 request;
    request.set_activityid(1);
    request.set_selectid(choice);
    anna.Forget();
    anna.Send(2507, request);
    anna.Settle();
    return anna.Heard(2505);
  }

  /// The trunk of day seven lets him choose.
  int AnyChoice() {
    // Item 7006 names a group in para1, and the first choice with that selectId is taken. Without
    // one the result is 0, the same as no choice in Stamp.
    return servers.loop.Do([&] {
      const int group = servers.tables.Row<Game::Cfg_Item_JsonReader>(7006)->para1;
      for (const auto& row : servers.tables.Rows<Game::Cfg_SelectAward_JsonReader>())
        if (row.selectId == group) return row.itemId;
      return 0;
    });
  }

  static constexpr int kFirst = 1800471600;  // 20 January 2027, a Wednesday
  Sandbox servers{{.data = GameStage::Data(), .clock_stands_at = kFirst}};
  RawPlayer anna{servers, "anna"};
};

TEST_F(EachEvening, HasSomethingToDoToClaimAndToLookForwardTo) {
  // lit adds up the finishnum of the activities' tasks, and weeks counts the days on which it
  // fell. With day 0 a Wednesday, the Mondays are days 5, 12 and so on up to 54: eight in sixty
  // days, so there is none to spare.
  int festivals = 0, weeks = 0, last_lit = 0;
  for (int day = 0; day < 60; ++day) {
    int to_do = 0, to_claim = 0, ahead = 0, lit = 0;
    Make([&](Change& change) {
      const int now = change.Now();
      for (const ActiveTask& set : change.saved.pass_tasks().daytasks()) {
        to_do += set.tasks_size();
        ahead += set.nextrefreshtime() > now;
      }
      for (const auto& [id, stamps] : change.saved.activities().sign_in()) {
        to_claim += !stamps.issign();
        festivals += stamps.section() == SECOND_SECTION;
        // Tomorrow's place in a round of seven: signid 3 looks up row 4, signid 7 goes back to row
        // 1.
        ahead += change.tables.Row<Game::Cfg_SignInReward_JsonReader>(stamps.signid() % 7 + 1) != nullptr;
      }
      for (const auto& [id, activity] : change.saved.activities().common())
        for (const ActivityTask& task : activity.tasks()) lit += task.finishnum();
      // Comes after the counting, so the figures show what she found on arriving. It also gives
      // the tasks progress that a Monday can take back.
      change.Did(Feat::Battle);
    });
    EXPECT_GE(to_do, 3) << "day " << day;
    EXPECT_GE(to_claim, 1) << "day " << day;
    EXPECT_GE(ahead, 2) << "day " << day;
    weeks += lit < last_lit;
    last_lit = lit;
    // A day that takes no stamp without a choice is tried again with one. Once the first request
    // is answered, || leaves out the second.
    EXPECT_TRUE(Stamp() || Stamp(AnyChoice())) << "day " << day;
    servers.loop.Do([&] { servers.clock.Advance(Clock::kDay); });
  }
  EXPECT_GE(festivals, 20);
  EXPECT_GE(weeks, 8) << "the lanterns are lit anew each Monday";
}

TEST_F(EachEvening, AStampWaitsForWhoMissesADayAndIsPaidOnce) {
  EXPECT_TRUE(Stamp());
  EXPECT_FALSE(Stamp());
  for (int day = 0; day < 3; ++day) servers.loop.Do([&] { servers.clock.Advance(Clock::kDay); });
  Make([](Change& change) {
    // Two days were missed and this is the third, yet the stamp that waits is number 2, not 4: the
    // row stands still without her.
    EXPECT_EQ(change.saved.activities().sign_in().at(1).signid(), 2);
    EXPECT_FALSE(change.saved.activities().sign_in().at(1).issign());
  });
}

TEST_F(EachEvening, WhatWasSeenIsNotNewAgain) {
  request2102 seen;
  (*(*seen.mutable_redpos())[ACTIVITY_TASK].mutable_redposs())[3].add_taskid(3001);
  anna.Send(2102, seen);
  anna.Settle();
  Make([](Change& change) {
    for (const ActivityTask& task : change.saved.activities().common().at(3).tasks())
      EXPECT_EQ(task.taskstate(), task.taskid() != 3001);
  });
}

TEST_F(EachEvening, WhatTheWeekHasEarnedIsNotLostWithIt) {
  int applause = 0;
  Make([&](Change& change) {
    // Thirty rounds of each feat, from 1 up to and including kLastCounted, get tasks done that
    // nobody claims. The letters below must make good for them.
    for (int i = 0; i < 30; ++i)
      for (int feat = 1; feat <= static_cast<int>(kLastCounted); ++feat) change.Did(static_cast<Feat>(feat));
    applause = change.player.active().allexp();
  });
  Pass(servers, 7);
  Make([&](Change& change) {
    EXPECT_GT(change.player.active().allexp(), applause) << "the tasks of the season ticket";
    std::map<int, int> due, sent;
    for (const int task : {3001, 3002, 3003, 3004})
      for (const auto& [item, count] :
           ItemsOf(change.tables, change.tables.Row<Game::Cfg_Task_JsonReader>(task)->awardID))
        due[item] += count;
    for (const Mail& mail : change.player.mails())
      if (mail.title() == "You left this behind")
        for (const BagItem& item : mail.attachment()) sent[item.itemid()] += item.itemnum();
    EXPECT_EQ(sent, due) << "lanterns";
  });
}

TEST_F(EachEvening, ALastLevelThatTakesMoreIsNotLost) {
  const int now = servers.loop.Do(
      [&] { return servers.tables.Row<Game::Cfg_ActiveLevel_JsonReader>(10)->needActiveExp; });
  Make([&](Change& change) {
    // These 150 points beyond the old total of 3300 have to come out as 150 beyond what level 10
    // needs today.
    change.player.mutable_active()->set_allexp(3300 + 150);  // as accounts have it that took 3300
    change.saved.clear_last_pass_level();
  });
  // The second visit shows that the points are moved once and not again with each change.
  for (int visit = 0; visit < 2; ++visit)
    Make([&](Change& change) { EXPECT_EQ(change.player.active().allexp(), now + 150); });
}

TEST_F(EachEvening, WhatRanksHaveEarnedComesByLetterWhenTheMonthEnds) {
  Make([](Change& change) {
    change.Open("peakModSwitch");
    change.player.mutable_standard()->set_maxscore(12);  // the fourth rank
    change.player.mutable_standard()->set_score(9);
    change.player.mutable_ranking()->set_lastmonthscore(7);  // the third one, a month ago
    change.player.mutable_newpeak()->set_monthtotalwins(5);
  });
  request1449 first;
  first.set_module(2);
  first.set_battletype(5);
  // The id carries the month: a Month() of 1 gives 50101. What is claimed by hand here must not
  // come by letter as well.
  first.set_id(50001 + 100 * servers.loop.Do([&] { return servers.clock.Month(); }));
  anna.Send(1449, first);
  int refused = -1;
  anna.Get<response1449>(1449, &refused);
  EXPECT_EQ(refused, 0);

  std::map<int, int> due;
  servers.loop.Do([&] {
    for (const int award : {402, 403, 404, /*ranked:*/ 401, /*and its prize:*/ 403})
      for (const auto& [item, count] : ItemsOf(servers.tables, award)) due[item] += count;
  });
  // The division drops the part of a day, so one is added to get past the month's end: with 11
  // days and some hours left, 12 days pass.
  Pass(servers,
       servers.loop.Do([&] { return (servers.clock.NextMonth() - servers.clock.Now()) / Clock::kDay + 1; }));
  Make([&](Change& change) {
    std::map<int, int> sent;
    for (const Mail& mail : change.player.mails())
      if (mail.title() == "You left this behind")
        for (const BagItem& item : mail.attachment()) sent[item.itemid()] += item.itemnum();
    EXPECT_EQ(sent, due);
    // The month's figures move on: the score of 9 takes the place of the 7 before it, and the five
    // wins go to past_arena while their counter returns to 0.
    EXPECT_EQ(change.player.standard().lastmonthscore(), 9) << "its prize waits in the lobby";
    EXPECT_EQ(change.player.newpeak().monthtotalwins(), 0);
    EXPECT_EQ(change.saved.past_arena(0).score(), 5);
  });
}

/// What the lists say today.
TEST_F(EachEvening, ThoseWhoLiveHereClimbEveryMonthAnew) {
  const auto points = [&](const std::string& month) {
    request3000 request;
    request.set_ranktype(STANDARD_RANK);
    request.set_month(month);
    anna.Send(3000, request);
    const response3000 reply = anna.Get<response3000>(3000);
    EXPECT_EQ(reply.months_size(), 3);
    std::vector<int> all;
    for (const NewArenaRank& row : reply.ranks()) all.push_back(row.score());
    return all;
  };
  const auto season = [&](int ago) { return servers.loop.Do([&] { return servers.clock.Season(ago); }); };
  servers.loop.Do([&] { servers.clock.Advance(servers.clock.NextMonth() - servers.clock.Now() + 60); });
  // A round takes 31 days. With a February of 28 days first, the rounds begin on the 1st, the 4th
  // and the 4th of three months in a row: early enough that the leader still climbs by a point a
  // day below the tops of the two finished months.
  for (int month = 0; month < 3; ++month) {
    const std::vector<int> first = points(season(0));
    Pass(servers, 1);
    const std::vector<int> second = points(season(0));
    EXPECT_GT(second[0], 8);
    EXPECT_EQ(second[0], first[0] + 1);
    for (const int ago : {1, 2}) EXPECT_GT(points(season(ago))[0], second[0]);
    Pass(servers, 30);
  }
}

TEST_F(EachEvening, TheFirstRivalStandsNoHigher) {
  constexpr int kStandard = 5;
  servers.loop.Do([&] {
    // Half a day before the month ends, those who live here have had their time to climb, so a
    // rival of rank 1 is hardest to find. One draw could be luck, hence twenty.
    servers.clock.Advance(servers.clock.NextMonth() - servers.clock.Now() - Clock::kDay / 2);
    for (int i = 0; i < 20; ++i) {
      const battle::Room::Guest me = battle::GuestOf(*servers.accounts.Find(anna.id)->player);
      const int rival = RivalOf(servers, me, /*wins=*/0, kStandard).seat.Number();
      ASSERT_TRUE(Accounts::IsPerson(rival));
      EXPECT_EQ(RankIn(kStandard, *servers.accounts.Find(rival)->player), 1);
    }
  });
}

TEST_F(EachEvening, ADaysFirstWinIsStillToComeAfterMidnight) {
  const auto is_won = [&] {
    return servers.loop.Do([&] { return servers.accounts.Find(anna.id)->player->newarena().firstwinst(); });
  };
  Make([&](Change& change) {
    response1444 result;
    change.saved.set_first_win_day(change.servers.clock.Today());
    Played(change.saved, change.tables, {.type = 5, .won = true, .first_win = true}, result);
  });
  EXPECT_EQ(is_won(), 1);
  Pass(servers, 1);
  EXPECT_EQ(is_won(), 0);
}

TEST_F(EachEvening, ACardsLeadersHaveWonTheirStarsInThatMonth) {
  constexpr int kStandard = 5, kOdo = 1001;
  Make([&](Change& change) {
    response1444 result;
    Played(change.saved, change.tables,
           {.type = kStandard, .won = true, .now = change.Now(), .heroes = {kOdo}}, result);
  });
  const auto stars = [&](int ago) {
    request3000 request;
    request.set_ranktype(HERO_RANK);
    request.set_rankid(kOdo);
    request.set_month(servers.loop.Do([&] { return servers.clock.Season(ago); }));
    anna.Send(3000, request);
    const response3000 reply = anna.Get<response3000>(3000);
    EXPECT_GT(reply.ranks_size(), 1) << "others play, too";
    return reply.selfrank().star();
  };
  EXPECT_EQ(stars(0), 1);
  // Thirty days from the 20th cross one month's end and no more, so the star is found one season
  // back and the present list starts from 0.
  Pass(servers, 30);
  EXPECT_EQ(stars(0), 0);
  EXPECT_EQ(stars(1), 1);
}

/// A life in short, with the same figures as `sandbox --evenings`.
TEST(SixtyEvenings, GivesWhatIsDueAndBringsSomethingNew) {
  for (const bool buys : {false, true}) {
    const Evenings life(GameStage::Data(), {.buys = buys, .seed = 1}, 12);
    EXPECT_TRUE(life.refused.empty()) << life.Text();
    EXPECT_LE(life.LongestWait(), buys ? 3 : 2) << life.Text();
  }
}

TEST(SixtyEvenings, EachCardAndTalentHasASource) {
  const Tables tables(GameStage::Data());
  std::set<int> given;
  // A std::function, because the lambda calls itself for packs within packs. It keeps no note of
  // what is already open, so the tables must hold no pack that leads back to itself.
  const std::function<void(int)> open = [&](int award) {
    constexpr int kPickOfMany = 20, kPack = 23, kPickOne = 24;
    for (const auto& [item, count] : ItemsOf(tables, award)) {
      given.insert(item);
      // para1 reads differently by kind: in a pack it is an award to be opened in turn, in a pick
      // it is the selectId whose rows are the choices. Each choice counts as given, but is not
      // opened any further.
      const int kind = KindOf(tables, item), inside = tables.Row<Game::Cfg_Item_JsonReader>(item)->para1;
      if (kind == kPack) open(inside);
      if (kind == kPickOfMany || kind == kPickOne)
        for (const auto& row : tables.Rows<Game::Cfg_SelectAward_JsonReader>())
          if (row.selectId == inside) given.insert(row.itemId);
    }
  };
  // These six tables are the sources that count. An item that can be had only in some other way
  // fails the checks below.
  for (const auto& row : tables.Rows<Game::Cfg_ArenaStarTotal_JsonReader>()) open(row.commonAward);
  for (const auto& row : tables.Rows<Game::Cfg_SignInReward_JsonReader>()) open(row.award);
  for (const auto& row : tables.Rows<Game::Cfg_ActiveReward_JsonReader>()) open(row.commonAward);
  for (const auto& row : tables.Rows<Game::Cfg_RankReward_JsonReader>()) open(row.award);
  for (const auto& row : tables.Rows<Game::Cfg_HeroLvUp_JsonReader>()) open(row.levelUpAward);
  for (const auto& row : tables.Rows<Game::Cfg_Task_JsonReader>()) open(row.awardID);

  for (const auto& item : tables.Rows<Game::Cfg_Item_JsonReader>())
    if (item.GetItemType() == Game::ItemType::Battle)
      EXPECT_TRUE(given.contains(item.itemId) || item.itemId <= 3002) << item.itemId;
  for (const auto& hero : tables.Rows<Game::Cfg_Hero_JsonReader>())
    if (hero.selectable) EXPECT_TRUE(given.contains(hero.talentStoneConsume)) << hero.hero_id;
}

}  // namespace
}  // namespace sandbox
