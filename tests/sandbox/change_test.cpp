/*
 * Checks that changes to accounts happen wholly or not at all, and that they are stored, announced
 * and read again. Work is handed to Change::Make, which runs on the loop of a Sandbox that each
 * test sets up for itself. Tests about storage share a temporary folder between two servers in
 * turn, or put account texts there before a server starts. Others follow awards and marks for new
 * things until the client has confirmed them. The WorldClock tests need no player and look at days
 * and at timers when time is skipped.
 */
#include "sandbox/change.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <limits>

#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/CommonRequest.pb.h"
#include "proto/proto_Request/MailRequest.pb.h"
#include "proto/proto_Response/ActivityResponse.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/CommonResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/MailResponse.pb.h"
#include "sandbox/awards.h"
#include "sandbox/items.h"
#include "sandbox/people/mail.h"
#include "sandbox/state.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kTibo = 1005;

class ChangeTest : public testing::Test {
 protected:
  // Runs after the test body, when the servers declared there are gone and no longer use the
  // folder. A folder that was never made is no error for remove_all.
  ~ChangeTest() override { std::filesystem::remove_all(folder); }
  // Takes the server as an argument, since the tests build theirs with different options and one
  // of them needs two in a row.
  void Make(Sandbox& servers, int user, const std::function<void(Change&)>& work) {
    servers.loop.Do([&] { Change::Make(servers, user, work); });
  }
  int Count(Sandbox& servers, int user, int item) {
    return servers.loop.Do([&] { return Held(*servers.accounts.Find(user)->player, item); });
  }

  // The process id keeps test programs that run side by side apart. Tests within one process get
  // the same path, so each has to leave it empty.
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("wendmark_change_" + std::to_string(getpid()));
};

TEST_F(ChangeTest, ATapTwicePaysOnceAndItIsStillThereAfterwards) {
  // Both outlive the block below, whose end shuts the first server down. The second one can know
  // them only from the folder.
  int id = 0, coins = 0;
  {
    Sandbox servers({.data = GameStage::Data(), .accounts = folder});
    RawPlayer anna(servers, "anna");
    anna.Get<response1002>(1002);
    id = anna.id;
    coins = Count(servers, id, kCoins);
    Make(servers, id,
         [](Change& change) { Send(change, {.title = "Hello", .items = {{kCoins, 70}, {kTibo, 1}}}); });
    request1802 take;
    take.set_mailid(anna.Get<response1804>(1804).mail(0).mailid());
    // Sent twice before any answer is read, as a quick double tap would do. The first gets the
    // awards, the second kStale.
    anna.Send(1802, take);
    anna.Send(1802, take);
    int errcode = 0;
    const response1802 taken = anna.Get<response1802>(1802, &errcode);
    EXPECT_EQ(errcode, 0);
    ASSERT_EQ(taken.awards_size(), 2);
    // realaward names the stock after the award, hence the coins from before plus 70.
    EXPECT_EQ(taken.awards(0).realaward().bagitem().itemnum(), coins + 70);
    EXPECT_EQ(taken.awards(1).realaward().role().rolecfgid(), kTibo);
    anna.Get<response1802>(1802, &errcode);
    EXPECT_EQ(errcode, kStale);
  }
  Sandbox servers({.data = GameStage::Data(), .accounts = folder});
  const Player player = RawPlayer(servers, "anna").Get<response1002>(1002).pyr();
  ASSERT_EQ(player.mails_size(), 2) << "with the welcome";
  // The mail has to remember across the restart that its items were taken, or they could be
  // claimed again.
  EXPECT_EQ(player.mails(1).attachmentstatus(), 2);
  EXPECT_EQ(Count(servers, id, kCoins), coins + 70);
}

TEST_F(ChangeTest, WhatFailsChangesNothingForAnybody) {
  Sandbox servers({.data = GameStage::Data()});
  RawPlayer anna(servers, "anna"), ben(servers, "ben");
  const int coins = Count(servers, anna.id, kCoins);
  Make(servers, anna.id, [&](Change& change) {
    EXPECT_TRUE(change.Pay(kCoins, 100));
    // Reaches a second player within the same change, so his gift has to vanish together with her
    // payment.
    change.Of(ben.id).Give(kCoins, 100);
    EXPECT_FALSE(change.Pay(kDiamonds, 1000000));
    // Comes after both players were touched: 100 coins paid and 100 given must be undone, not
    // merely left out.
    change.Fail(kCannotPay);
  });
  EXPECT_EQ(Count(servers, anna.id, kCoins), coins);
  // Ben is held against Anna's sum, which works because both begin with the same number of coins.
  EXPECT_EQ(Count(servers, ben.id, kCoins), coins);
}

TEST_F(ChangeTest, AmountsStopAtTheirLargest) {
  constexpr int kMost = std::numeric_limits<int>::max();
  Sandbox servers({.data = GameStage::Data()});
  const int anna = RawPlayer(servers, "anna").id;
  // The second round starts from a stock that is already 2147483647. Adding as much again would
  // overflow an int, so the sum has to be capped.
  for (int i = 0; i < 2; ++i)
    Make(servers, anna, [=](Change& change) {
      EXPECT_EQ(change.Give(kCoins, kMost).realaward().bagitem().itemnum(), kMost);
    });
}

// The change holds a payment of 10 diamonds and a gift of 70 coins, but only the gift is told
// again. Two logins get it, the first without confirming it; the third login gets nothing.
TEST_F(ChangeTest, AwardsOfALostAnswerAreToldAgainUntilTheyAreHeard) {
  Sandbox servers({.data = GameStage::Data()});
  auto anna = std::make_unique<RawPlayer>(servers, "anna");
  // The test can still read what a deaf player is sent, but the server must go on treating it as
  // unheard.
  anna->is_deaf = true;
  anna->Settle();
  const int id = anna->id, coins = Count(servers, id, kCoins);
  Make(servers, id, [](Change& change) {
    Change::Awards awards;
    *awards.Add() = *change.Pay(kDiamonds, 10);
    *awards.Add() = change.Give(kCoins, 70);
    change.MustHear(awards);
  });
  // Changes the stock between the award and its repetition. The amount told stays 70, while the
  // total must be brought up to date: 70 + 5 = 75 more than at first.
  Make(servers, id, [](Change& change) { change.Give(kCoins, 5); });
  for (const bool is_deaf : {true, false}) {
    // The new player is built before the old one is destroyed, so this login arrives while the
    // earlier connection still stands.
    anna = std::make_unique<RawPlayer>(servers, "anna");
    anna->is_deaf = is_deaf;
    const response1604 told = anna->Get<response1604>(1604);
    ASSERT_EQ(told.awards_size(), 1);
    EXPECT_EQ(told.awards(0).originaward().bagitem().itemnum(), 70);
    EXPECT_EQ(told.awards(0).realaward().bagitem().itemnum(), coins + 75);
    anna->Settle();
  }
  anna = std::make_unique<RawPlayer>(servers, "anna");
  anna->Settle();
  EXPECT_FALSE(anna->Heard(1604));
}

TEST_F(ChangeTest, NewCardsCallUntilTheyAreSeen) {
  Sandbox servers({.data = GameStage::Data()});
  RawPlayer anna(servers, "anna");
  anna.Get<response1441>(1441);  // unasked, with functions and activities
  anna.Get<response1616>(1616);
  anna.Get<response2506>(2506);
  // Drops the messages of the login, which include a 2102, so that the next Get waits for the one
  // caused by the new card.
  anna.Forget();
  Make(servers, anna.id, [](Change& change) { change.Give(kTibo, 1); });
  EXPECT_TRUE(anna.Get<response2102>(2102).redpos().at(COLLECTION).redpos().contains(kTibo));
  // The client answers with the same kind of message, naming the marks it has shown.
  request2102 seen;
  (*(*seen.mutable_redpos())[COLLECTION].mutable_redpos())[kTibo] = 3;
  anna.Send(2102, seen);
  const RedPosMessage left = anna.Get<response2102>(2102).redpos().at(COLLECTION);
  // The entry for the collection stays in the answer even when no card is left in it; at() relies
  // on that.
  EXPECT_TRUE(left.redpos().empty());
  EXPECT_EQ(left.redposvalue(), MAP_VALUE) << "0 would count as one";
}

TEST_F(ChangeTest, WhatHeHadAlreadyIsNotNewWhenItComesAgain) {
  constexpr int kCostumes[] = {10051, 10011}, kBack = 6102;
  Sandbox servers({.data = GameStage::Data()});
  // Enters the account directly, as this test needs no connection.
  const int anna = servers.loop.Do([&] { return servers.accounts.Enter("anna").player->actinfo().userid(); });
  Make(servers, anna, [&](Change& change) {
    // A reference into the saved state, so it follows both the gifts and the clearing below.
    const auto& marks = change.saved.red_points();
    for (const int item : {kCostumes[0], kCostumes[1], kBack}) change.Give(item, 1);
    // Marks for costumes sit in the nested redposs, those for card backs directly in redpos.
    EXPECT_EQ(marks.at(SKIN).redposs_size(), 2);
    EXPECT_TRUE(marks.at(CARD_BG).redpos().contains(kBack));
    change.saved.clear_red_points();
    for (const int item : {kCostumes[0], kCostumes[1], kBack}) change.Give(item, 1);
    EXPECT_TRUE(marks.empty()) << "a second one brings money";
  });
}

TEST_F(ChangeTest, AHerosOtherLinesStayNewWhenTheFirstWasHeard) {
  Sandbox servers({.data = GameStage::Data()});
  RawPlayer anna(servers, "anna");
  Make(servers, anna.id, [](Change& change) {
    for (const int line : {0, 1}) change.Mark(VOICE, kTibo, line);
  });
  request2102 heard;
  (*(*heard.mutable_redpos())[VOICE].mutable_redposs())[kTibo].add_taskid(0);
  // Without this, Get could return an earlier 2102 that still has both lines.
  anna.Forget();
  anna.Send(2102, heard);
  EXPECT_THAT(anna.Get<response2102>(2102).redpos().at(VOICE).redposs().at(kTibo).taskid(),
              testing::ElementsAre(1));
}

TEST_F(ChangeTest, AnAccountFromEarlierDaysIsRead) {
  std::filesystem::create_directories(folder);
  // The older form has the player's fields at the top, without the "player { }" around them that
  // the tests below write.
  std::ofstream(folder / "10007.txt") << R"(actinfo { uuid: "old" userId: 10007 nickname: "Old Hand" }
bagitems { itemid: 120600 itemnum: 123 })";
  // Cannot be read as an account, but its number is taken all the same: the next new player must
  // get an id above 10009.
  std::ofstream(folder / "10009.txt") << "torn";
  Sandbox servers({.data = GameStage::Data(), .accounts = folder});
  RawPlayer old(servers, "old"), fresh(servers, "fresh");
  EXPECT_EQ(old.id, 10007);
  const Player player = old.Get<response1002>(1002).pyr();
  EXPECT_EQ(player.actinfo().nickname(), "Old Hand");
  // The text has no lineups, so reading it must also fill in what a player needs by now.
  EXPECT_EQ(player.lineups_size(), 7);
  EXPECT_EQ(Count(servers, old.id, kCoins), 123);
  EXPECT_GT(fresh.id, 10009) << "the torn file would be written over";
}

/// 14 characters of any alphabet, also where others hold a copy of them. What was typed at the door still
/// opens it.
TEST_F(ChangeTest, LongNamesFromEarlierDaysAreCut) {
  // Each fox is one character but 4 bytes in UTF-8. Cutting to 14 must therefore leave 56 bytes;
  // counting bytes would leave three and a half foxes.
  const auto foxes = [](int count) {
    std::string name;
    for (int i = 0; i < count; ++i) name += "🦊";
    return name;
  };
  std::filesystem::create_directories(folder);
  // Names of 20 and 18 foxes both shrink to the same 14. The second account has to differ, so it
  // gives up one more for a digit: 13 foxes and "2".
  for (const auto& [id, name] : {std::pair(10001, foxes(20)), std::pair(10002, foxes(18))})
    std::ofstream(folder / (std::to_string(id) + ".txt"))
        << "player { actinfo { uuid: '" << name << "' userId: " << id << " nickname: '" << name << "' } }";
  // Ben's battle record carries a copy of the first player's long name, which has to be cut there
  // as well.
  std::ofstream(folder / "10003.txt") << R"(player { actinfo { uuid: "ben" userId: 10003 nickname: "ben" }
brs { tvid: "7" lineups { userId: 10001 nickName: ")"
                                      << foxes(20) << R"(" } } })";
  Sandbox servers({.data = GameStage::Data(), .accounts = folder});
  // Logs in with the uncut names, which must still lead to accounts 10001 and 10002.
  RawPlayer first(servers, foxes(20)), second(servers, foxes(18)), ben(servers, "ben");
  EXPECT_EQ(first.id, 10001);
  EXPECT_EQ(second.id, 10002);
  EXPECT_EQ(first.Get<response1002>(1002).pyr().actinfo().nickname(), foxes(14));
  EXPECT_EQ(second.Get<response1002>(1002).pyr().actinfo().nickname(), foxes(13) + "2");
  EXPECT_EQ(ben.Get<response1002>(1002).pyr().brs(0).lineups(0).nickname(), foxes(14));
}

// Puts unfamiliar blocks both inside the player and beside it. They must not spoil the rest: id
// and coins are still read.
TEST_F(ChangeTest, AnAccountFromAnotherVersionIsReadWithoutWhatIsUnknownHere) {
  std::filesystem::create_directories(folder);
  std::ofstream(folder / "10007.txt") << R"(player {
  actinfo { uuid: "new" userId: 10007 nickname: "Guest" }
  bagitems { itemid: 120600 itemnum: 123 }
  carpets { colour: "red" }
}
gardens { key: 3 value: { flower: ROSE } }
last_day: 20000)";
  Sandbox servers({.data = GameStage::Data(), .accounts = folder});
  EXPECT_EQ(RawPlayer(servers, "new").id, 10007);
  EXPECT_EQ(Count(servers, 10007, kCoins), 123);
}

TEST(WorldClock, DaysBeginWhereTheServersRun) {
  // POSIX counts these offsets westward, so "CST-8" lies 8 hours ahead of UTC. It is set before
  // the clock is built.
  setenv("TZ", "CST-8", 1);
  tzset();
  Loop loop;
  const Clock clock(loop, Clock::Place::Here);
  constexpr int kNewYear = 1'798'732'800;  // 2027-01-01 there, a Friday
  const int day = clock.DayOf(kNewYear);
  // One second before midnight still belongs to the day before, so the border is exact.
  EXPECT_EQ(clock.DayOf(kNewYear - 1), day - 1);
  EXPECT_EQ(clock.BeginOf(day), kNewYear);
  // Midnight means the coming one: always later than now, and at most a day away.
  EXPECT_GT(clock.Midnight(), clock.Now());
  EXPECT_LE(clock.Midnight() - clock.Now(), Clock::kDay);
  // TZ holds for the whole process, so it is taken away again before other tests run.
  unsetenv("TZ");
  tzset();
}

// The timer for 200 is set first and the one for 100 second, which sets another for 50 later when
// it runs. Skipping 300 has to run them by due time, 100, 150, 200, including the one that was
// added on the way, and each must see the clock at its own moment.
TEST(WorldClock, SkipsTimeAndLetsHappenWhatWasDue) {
  Loop loop;
  Clock clock(loop);
  loop.Do([&] {
    std::vector<int> happened;
    const int start = clock.Now();
    clock.Later(200, [&] { happened.push_back(clock.Now() - start); });
    clock.Later(100, [&] {
      happened.push_back(clock.Now() - start);
      clock.Later(50, [&] { happened.push_back(clock.Now() - start); });
    });
    clock.Advance(300);
    EXPECT_EQ(happened, (std::vector{100, 150, 200}));
    EXPECT_GE(clock.Now() - start, 300);
  });
  // The clock is destroyed before the loop, so the loop is stopped while both still exist.
  loop.Stop();
}

}  // namespace
}  // namespace sandbox
