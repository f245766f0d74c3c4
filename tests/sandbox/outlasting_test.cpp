/*
 * Ends the servers in the middle of battles, drafts and payments and checks what their successors
 * make of the folder left behind. The fixture owns that folder and builds one Sandbox after
 * another on it with Restart. A test plays through RawPlayer, restarts, connects a new RawPlayer
 * and compares what it hears with what was noted before. Rewrite changes the kept steps before a
 * restart, so that they no longer lead to the same battle. The servers' own state is read and
 * changed on their loop.
 */
#include <google/protobuf/any.pb.h>
#include <unistd.h>

#include <fstream>
#include <regex>

#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Request/BattleRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Share/BattleData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/battle/guests.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/matches/battles.h"
#include "sandbox/state.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

/// Servers that end in the middle of something, as if they had been killed, and others that take their place.
class Outlasting : public testing::Test {
 protected:
  Outlasting() { Restart(); }
  // The servers go first, so that nothing of theirs still uses the folder when it is removed.
  ~Outlasting() override {
    servers.reset();
    std::filesystem::remove_all(folder);
  }

  void Restart() {
    // Without this the new servers would be built on the folder while the old ones still ran,
    // since the assignment below destroys the old ones only after make_unique has returned.
    servers.reset();
    servers = std::make_unique<Sandbox>(
        Sandbox::Options{.data = GameStage::Data(), .accounts = folder, .battle_times = {.pace = 0}});
  }
  /// A battle against a rival, some turns old.
  std::string Fight(RawPlayer& player, int turns = 3) {
    request1443 match;
    match.set_itype(1);
    match.set_battletype(kTraining);
    player.Send(1443, match);
    const std::string id = player.Get<response1111>(1111).battleid();
    Want(player, DiscardEvent());
    // With three turns he waits three times for his own and ends two, so the battle is left
    // standing in his third. HasFailure ends the waiting once something has gone wrong, instead of
    // looping forever.
    for (int i = 0; i < turns; ++i) {
      while (player.Get<response1117>(1117).teamid() != std::to_string(player.id) && !HasFailure()) continue;
      if (i + 1 < turns) Want(player, EndRoundEvent());
    }
    return id;
  }
  // The event travels as an Any, which carries its type along, so one request serves for every
  // kind of wish.
  template <class Wish>
  static void Want(RawPlayer& player, const Wish& wish) {
    request1112 request;
    request.add_clntevents()->PackFrom(wish);
    player.Send(1112, request);
  }
  /// All that has happened in his battle.
  std::string Story(int user) {
    // Serialized so that two moments can be compared as a whole. Somebody without a battle gives
    // an empty string, so a test should make sure that the story isn't empty before it trusts that
    // two are equal.
    return servers->loop.Do([&] {
      const Battles::Place* place = servers->battles->Find(user);
      response1140 record = place ? place->room->Record() : response1140();
      record.clear_rsp1111();  // names the time
      return record.SerializeAsString();
    });
  }
  // The two seats are 0 and 1, so 1 - seat is the other one. The user must be in a battle, as the
  // place is used without a check.
  void LetRivalGiveUp(int user) {
    servers->loop.Do([&] {
      const Battles::Place place = *servers->battles->Find(user);
      place.room->GiveUp(1 - place.seat);
    });
  }
  int Coins(int user) {
    return servers->loop.Do([&] { return Held(*servers->accounts.Find(user)->player, kCoins); });
  }
  // Counts what the store keeps, not the rooms in memory.
  size_t Running() {
    return servers->loop.Do([&] { return servers->store.Running().size(); });
  }
  /// Changes what is kept of running battles and drafts; what is found nowhere comes at the end.
  void Rewrite(const std::string& found, const std::string& instead) {
    // Only an empty pattern adds to the end; one that matches nowhere leaves the steps as they
    // were, and one that matches often is replaced everywhere. Each record is forgotten first and
    // then written back as a single step.
    servers->loop.Do([&] {
      for (const auto& [name, steps] : servers->store.Running()) {
        servers->store.Forget(name);
        servers->store.AddStep(
            name, found.empty() ? steps + instead : std::regex_replace(steps, std::regex(found), instead));
      }
    });
  }

  // Matches the notes of how a battle stood. Taking them out leaves steps that can't be checked.
  static constexpr char kStanding[] = "standings: \\d+";
  // The process number keeps test programs that run at the same time out of each other's folders.
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("wendmark_outlasting_" + std::to_string(getpid()));
  std::unique_ptr<Sandbox> servers;
};

TEST_F(Outlasting, ABattleGoesOnWhereItWas) {
  auto anna = std::make_unique<RawPlayer>(*servers, "anna");
  const int id = anna->id;
  constexpr char kWords[] = "To the last lamp!";
  anna->Settle();
  // Set before the battle begins, so that the words must appear in it and still be there after a
  // restart.
  servers->loop.Do([&] { servers->accounts.Find(id)->player->mutable_baseinfo()->set_signature(kWords); });
  const std::string battle = Fight(*anna), story = Story(id);
  // Guards the comparisons below, which two empty stories would pass as well.
  EXPECT_GT(story.size(), 1000);
  // Tries both ways to come back. The second round also restarts servers that had themselves taken
  // the battle over, so going on must work more than once.
  for (const int reconnect : {1, 2}) {
    Restart();
    anna = std::make_unique<RawPlayer>(*servers, "anna", reconnect);
    EXPECT_TRUE(anna->Get<response1002>(1002).waitbattle());
    const response1111 now = anna->Get<response1111>(1111);
    EXPECT_EQ(now.battleid(), battle);
    EXPECT_EQ(now.teamid(), std::to_string(id));
    EXPECT_EQ(std::ranges::count(now.teams(), kWords, &BTeam::signature), 1);
    // The turn must have more than 50 left on the servers' clock, so a restart doesn't cost him
    // his time.
    EXPECT_GT(now.roundendtime(), servers->loop.Do([&] { return servers->clock.Now(); }) + 50);
    EXPECT_EQ(Story(id), story);
  }
  // It can be played on, and ends like any other.
  Want(*anna, EndRoundEvent());
  while (anna->Get<response1117>(1117).teamid() != std::to_string(id) && !HasFailure()) continue;
  // Still kept while it is being played and gone once it has ended; otherwise the next servers
  // would take up a finished battle.
  EXPECT_EQ(Running(), 1);
  LetRivalGiveUp(id);
  EXPECT_EQ(anna->Get<response1444>(1444).battleresult(), 1);
  anna->Settle();
  EXPECT_EQ(Running(), 0);
}

TEST_F(Outlasting, FoilsAreSeenInBattlesAndAfterThem) {
  auto anna = std::make_unique<RawPlayer>(*servers, "anna");
  const int id = anna->id;
  servers->loop.Do([&] {
    Player& player = *servers->accounts.Find(id)->player;
    // Three different numbers, so that a foil which landed on the wrong kind of card would show.
    for (Role& role : *player.mutable_roles()) role.set_flashcard(6301);
    for (Equip& equipment : *player.mutable_equips()) equipment.set_flashcard(6303);
    for (BagItem& item : *player.mutable_bagitems()) item.set_flashcard(6304);
  });
  const auto expect_foils = [&](const response1111& battle) {
    // The teams may come in either order, so his own is found by its id.
    const BTeam& mine = battle.teams(battle.teams(0).teamid() == std::to_string(id) ? 0 : 1);
    for (const BCell& hero : mine.cells()) {
      EXPECT_EQ(hero.flashcard(), 6301);
      for (const Equip& equipment : hero.equips()) EXPECT_EQ(equipment.flashcard(), 6303);
    }
    // Without any items the loop below would check nothing and still pass.
    EXPECT_GT(mine.bagitems_size(), 0);
    for (const BagItem& item : mine.bagitems()) EXPECT_EQ(item.flashcard(), 6304);
  };
  Fight(*anna);
  const auto now = [&] {
    return servers->loop.Do([&] { return servers->battles->Find(id)->room->Record().rsp1111(); });
  };
  expect_foils(now());
  Restart();
  // now looks servers up at each call, so this asks the new ones, whose room was rebuilt from the
  // kept steps.
  expect_foils(now());
}

TEST_F(Outlasting, ADraftGoesOnWhereItWas) {
  auto anna = std::make_unique<RawPlayer>(*servers, "anna");
  const int id = anna->id;
  servers->loop.Do([&] {
    Change::Make(*servers, id, [&](Change& change) {
      const battle::Room::Guest me = battle::GuestOf(change.player);
      battle::Room::Guest rival = battle::RivalFor(me, servers->tables, servers->battles->Random());
      // Differs from the level 1 that both sides must have when the battle starts, so a level
      // carried over from the guest would be noticed.
      rival.lineup.player_level = 12;
      servers->battles->Begin({me, rival}, kPeak);
    });
  });
  const response1470 dealt = anna->Get<response1470>(1470);
  ASSERT_FALSE(dealt.cards().empty());
  PeakStage stage = dealt.stage();
  request1471 pick;
  pick.set_state(2);
  // Waits until the turn is his, then takes all picks heard so far, the rival's too. After that
  // stage is the latest one and the next 1471 can be the answer to his own pick.
  const auto until_my_turn = [&] {
    while (anna->Get<response1473>(1473).userid() != id && !HasFailure()) continue;
    while (anna->Heard(1471)) stage = anna->Get<response1471>(1471).stage();
  };
  // Offers the dealt cards from the first on until one is accepted. Those that are already taken
  // are simply refused, so nothing has to be remembered between picks. refused starts at 1 to let
  // the loop begin.
  const auto choose = [&](int picks) {
    for (; picks > 0 && !HasFailure(); --picks) {
      until_my_turn();
      int refused = 1;
      for (auto card = dealt.cards().begin(); refused && card != dealt.cards().end(); ++card) {
        pick.set_carid(*card);
        anna->Send(1471, pick);
        const response1471 told = anna->Get<response1471>(1471, &refused);
        if (!refused) stage = told.stage();
      }
    }
  };
  const auto restart = [&] {
    Rewrite("", "ends: 7");  // long ago
    Restart();
    anna = std::make_unique<RawPlayer>(*servers, "anna");
  };
  choose(4);
  // Brings stage up to date with the rival's last pick; the comparison after the restart would
  // fail against an older one.
  until_my_turn();
  restart();
  const response1470 again = anna->Get<response1470>(1470);
  EXPECT_EQ(again.stage().SerializeAsString(), stage.SerializeAsString());
  EXPECT_TRUE(std::ranges::equal(again.cards(), dealt.cards()));
  // Six more after the four before the restart make ten, and then the lineups are shown.
  choose(6);
  const PeakStage chosen = anna->Get<response1480>(1480).stage();
  const int before = servers->loop.Do([&] { return servers->clock.Now(); });
  restart();
  const response1480 lineups = anna->Get<response1480>(1480);
  EXPECT_EQ(lineups.stage().left().SerializeAsString(), chosen.left().SerializeAsString());
  // The kept record was made to say that the time ended at 7, so an end merely read back would
  // fail here. before was taken ahead of the restart.
  EXPECT_GE(lineups.endtime(), before + 9) << "he has time to look at them";
  request1481 ready;
  ready.set_state(2);
  anna->Send(1481, ready);
  const response1111 start = anna->Get<response1111>(1111);
  EXPECT_EQ(start.battletype(), kPeak);
  // The rival came with level 12, yet both must show 1.
  for (const BTeam& side : start.teams())
    EXPECT_EQ(side.playerlv(), 1) << "items do what they said when they were chosen, and no more for others";
  EXPECT_EQ(Running(), 1);
}

TEST_F(Outlasting, ABattleThatWouldBeAnotherOneEndsWithALetterForBoth) {
  // One way to spoil the kept steps, as a pattern and its replacement for Rewrite.
  struct Case {
    const char* name;
    std::string found, instead;  // in what the servers have left behind; found nowhere: at its end
  };
  // The $1 puts back what the brackets matched: "hero: 1001 level: 3" becomes "hero: 1001 level:
  // 9". The last case leaves a wish without its closing brace, as a write that was cut off would.
  for (const Case& each :
       {Case{"a hero has other health", "(hero: \\d+ level): \\d+", "$1: 9"},
        Case{"other hands are dealt", "seed: \\d+", "seed: 7"},
        Case{"the last wish did less", "\\d+\\s*$", "7"},
        Case{"a card is gone", "", "wishes { card: 9999 } standings: 7"},
        Case{"nobody has noted how it stood", kStanding, ""}, Case{"its end is torn", "", "wishes { tor"}}) {
    SCOPED_TRACE(each.name);
    auto anna = std::make_unique<RawPlayer>(*servers, "anna"),
         ben = std::make_unique<RawPlayer>(*servers, "ben");
    const std::array users{anna->id, ben->id};
    const int letters = anna->Get<response1002>(1002).pyr().mails_size();
    servers->loop.Do([&] {
      const auto guest_of = [&](int user) { return battle::GuestOf(*servers->accounts.Find(user)->player); };
      servers->battles->Open({guest_of(users[0]), guest_of(users[1])}, kRanked);
      // Gives her a post about a running duel. It has to go together with the battle, which is
      // checked at the end.
      Change::Make(*servers, users[0], [&](Change& change) {
        constexpr int kRuns = 3;
        FightingADuel& duel = *change.saved.add_moments()->mutable_duel();
        duel.set_publisherid(users[0]);
        duel.set_status(kRuns);
        duel.set_time(change.Now());
      });
    });
    Want(*anna, DiscardEvent());
    Want(*ben, DiscardEvent());
    // Reads only her messages, which name whoever has the turn, and lets that player end it.
    for (int turn = 0; turn < 3; ++turn)
      Want(anna->Get<response1117>(1117).teamid() == std::to_string(anna->id) ? *anna : *ben,
           EndRoundEvent());
    // Waits for the turn after the third end, so that the servers have dealt with all three before
    // the steps are rewritten.
    anna->Get<response1117>(1117);
    const std::array coins{Coins(users[0]), Coins(users[1])};
    Rewrite(each.found, each.instead);
    // The first restart ends the battle and writes the letters; the second must not write them
    // again.
    Restart();
    Restart();
    EXPECT_EQ(Running(), 0);
    anna = std::make_unique<RawPlayer>(*servers, "anna");
    ben = std::make_unique<RawPlayer>(*servers, "ben", /*reconnect=*/2);  // he still looks at the stage
    ben->Get<response1120>(1120);
    for (RawPlayer* player : {anna.get(), ben.get()}) {
      const response1002 login = player->Get<response1002>(1002);
      EXPECT_FALSE(login.waitbattle());
      // Has to hold before the next line, which takes the new letter at index letters: with three
      // before, that is mails(3).
      ASSERT_EQ(login.pyr().mails_size(), letters + 1);
      EXPECT_EQ(login.pyr().mails(letters).title(), "The curtain fell too soon");
      EXPECT_TRUE(servers->loop.Do([&] { return servers->battles->IsFree(player->id); }));
    }
    // A battle that ended this way neither pays nor costs anything.
    EXPECT_EQ((std::array{Coins(users[0]), Coins(users[1])}), coins);
    servers->loop.Do([&] {
      EXPECT_TRUE(servers->accounts.Find(users[0])->saved->moments().empty()) << "a post says that it runs";
    });
  }
}

TEST_F(Outlasting, AnEndIsPaidOnceAndToldUntilItIsHeard) {
  // reconnect 2 stands for a client that still has the battle open and is told the result; 1 is
  // one started anew, which finds a letter instead.
  struct Case {
    const char* name;
    bool restarts;
    int reconnect;
  };
  for (const Case& each :
       {Case{"cut at the last blow", false, 2}, Case{"cut, and the servers restarted", true, 2},
        Case{"started anew", false, 1}, Case{"all started anew", true, 1}}) {
    SCOPED_TRACE(each.name);
    auto anna = std::make_unique<RawPlayer>(*servers, "anna");
    const int id = anna->id, letters = anna->Get<response1002>(1002).pyr().mails_size();
    Fight(*anna, 1);
    // He still receives the result below, but the servers must go on treating it as unheard.
    anna->is_deaf = true;
    anna->Settle();
    const int before = Coins(id);
    LetRivalGiveUp(id);
    anna->Get<response1444>(1444);
    anna->Settle();  // a heartbeat proves nothing
    anna.reset();
    const int after = Coins(id);
    EXPECT_GT(after, before);
    if (each.restarts) Restart();
    // New servers must not pay again for a battle whose end was already paid.
    EXPECT_EQ(Coins(id), after);

    // Coins spent in between tell today's total from the one at the battle's end: if he had 100
    // then, the result must now say 93.
    servers->loop.Do([&] { Change::Make(*servers, id, [](Change& change) { change.Pay(kCoins, 7); }); });
    anna = std::make_unique<RawPlayer>(*servers, "anna", each.reconnect);
    const response1002 login = anna->Get<response1002>(1002);
    EXPECT_FALSE(login.waitbattle());
    anna->Settle();
    EXPECT_EQ(anna->Heard(1444), each.reconnect == 2);
    if (each.reconnect == 2) {
      const response1444 result = anna->Get<response1444>(1444);
      EXPECT_EQ(result.battleresult(), 1);
      EXPECT_EQ(result.endtype(), 2);
      ASSERT_GT(result.awards_size(), 0);
      EXPECT_EQ(result.awards(0).realaward().bagitem().itemnum(), after - 7) << "today's total";
      EXPECT_EQ(login.pyr().mails_size(), letters);
    } else {
      ASSERT_EQ(login.pyr().mails_size(), letters + 1);
      const std::string& letter = login.pyr().mails(letters).content();
      EXPECT_NE(letter.find("you beat"), std::string::npos) << letter;
      EXPECT_NE(letter.find("60 applause"), std::string::npos) << "with the bonus: " << letter;
    }
    // Neither the repeated result nor the letter has paid a second time.
    EXPECT_EQ(Coins(id), after - 7);

    // This time the result or the letter has reached him, so even a client that comes back to the
    // stage hears nothing more of it.
    anna = std::make_unique<RawPlayer>(*servers, "anna", 2);
    anna->Get<response1120>(1120);
    EXPECT_FALSE(anna->Heard(1444));
  }
}

/// Those had a file for each account and each battle, and could fall between a payment and the end of its
/// battle. None of them noted how a battle stood.
TEST_F(Outlasting, WhatOlderVersionsHaveKeptIsTakenOver) {
  for (const bool was_paid : {false, true}) {
    auto anna = std::make_unique<RawPlayer>(*servers, "anna");
    const int letters = anna->Get<response1002>(1002).pyr().mails_size();
    const std::string battle = Fight(*anna);
    servers->loop.Do([&] {
      if (!was_paid) return;
      // Marks the battle as paid although it is still kept as running, which is the fall between
      // payment and end.
      Change::Make(*servers, anna->id, [&](Change& change) { change.saved.set_paid_battle(battle); });
    });
    const int coins = Coins(anna->id);
    Rewrite(kStanding, "");
    // The store is opened by hand below, so the servers must have let go of it.
    servers.reset();
    {
      // Writes the kept records out in the old form: a text file for each account, and one for
      // each battle in a folder of its own. The torn wish at the end keeps the battle from going
      // on. The block closes the store before its file is removed.
      const Store store(folder);
      store.Read([&](int account, const std::string& record) {
        std::ofstream(folder / (std::to_string(account) + ".txt")) << record;
      });
      std::filesystem::create_directory(folder / "running");
      for (const auto& [name, steps] : store.Running())
        std::ofstream(folder / "running" / name) << steps << "wishes { tor";
    }
    // Only the old files are left now, so whatever the next servers know must come from them.
    std::filesystem::remove(folder / "kept.db");
    Restart();
    EXPECT_EQ(Running(), 0);
    EXPECT_FALSE(std::filesystem::exists(folder / "running"));
    anna = std::make_unique<RawPlayer>(*servers, "anna");
    // The bool counts as 0 or 1: one letter more if the battle wasn't paid, none if it was.
    EXPECT_EQ(anna->Get<response1002>(1002).pyr().mails_size(), letters + !was_paid);
    EXPECT_EQ(Coins(anna->id), coins);
    // Wipes everything, so that the second round begins with a new account instead of the one
    // taken over.
    servers.reset();
    std::filesystem::remove_all(folder);
    Restart();
  }
}

}  // namespace
}  // namespace sandbox
