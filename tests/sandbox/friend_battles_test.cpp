/*
 * Lets raw connections invite each other, choose lineups and meet by password, and checks what
 * each side hears when somebody leaves, returns or acts too late. An invitation (1911) is answered
 * (1912), both send a choice (1914), and the battle starts (1111); the steps between are heard as
 * the status of a 1913. Two kinds of time are at work: the pace scales how long somebody gone is
 * waited for, while the clock, moved by hand, ends invitations. Hear and Meets take the next
 * message of their kind, so tests must read the news in order.
 */
#include <array>
#include <future>

#include "foundation/constant.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/BattleRequest.pb.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Request/PwdMatchRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/PwdMatchResponse.pb.h"
#include "protocol/friend_fight.h"
#include "sandbox/battle/guests.h"
#include "sandbox/matches/battles.h"
#include "sandbox/people/people.h"
#include "sandbox/state.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

using Stage = FriendFight;
constexpr int kFair = 3;

class FriendBattles : public testing::Test {
 protected:
  using State = Game::Constant::EnumGameModelType;
  // At a pace of 0, somebody whose connection ends is taken for gone at once. Tests in which a
  // player returns and finds his place kept raise it first.
  FriendBattles() { servers.battle_times.pace = 0; }

  void MakeFriends(int one, int other) {
    // Following has to go both ways. operator[] alone enters the id, with an empty value, and
    // leaves an entry that is already there as it is.
    servers.loop.Do([&] {
      (*servers.accounts.Find(one)->saved->mutable_follows())[other];
      (*servers.accounts.Find(other)->saved->mutable_follows())[one];
    });
  }
  static void Invite(RawPlayer& host, int guest, int status = 1) {
    request1911 invitation;
    invitation.set_friendid(guest);
    invitation.set_status(status);
    invitation.set_battetype(kFair);
    host.Send(1911, invitation);
  }
  static void Accept(RawPlayer& guest) {
    request1912 answer;
    answer.set_status(1);
    guest.Send(1912, answer);
  }
  static constexpr int kStandard = 5;
  static void Enter(RawPlayer& player) {
    request3101 room;
    room.set_op(1);
    room.set_pwd(123456);
    player.Send(3101, room);
  }
  // Empty while nobody else is there; a further 3101 brings the name once somebody comes.
  static std::string Meets(RawPlayer& player) { return player.Get<response3101>(3101).player().name(); }
  void BeginsAnother(RawPlayer& player) {
    request1443 search;
    search.set_itype(1);
    search.set_battletype(kStandard);
    player.Send(1443, search);
    player.Get<response1111>(1111);
  }
  /// He hears no news before he has screens to show them.
  void ComesBack(std::unique_ptr<RawPlayer>& player, const std::string& name, bool restarts = false,
                 State doing = State::StandardModeIdle) {
    // The old connection must end before the new one begins. Assigning the new player directly
    // would build it first, while the old one was still there.
    player = nullptr;
    player = std::make_unique<RawPlayer>(servers, name, restarts ? 1 : 2);
    player->Settle();
    // Neither kind of news may come before 1605 tells what he is doing. That request is only sent
    // here, so a test that needs it to have taken effect calls Settle afterwards.
    EXPECT_FALSE(player->Heard(1913) || player->Heard(3101));
    request1605 looks;
    looks.set_ty(static_cast<int>(doing));
    player->Send(1605, looks);
  }
  static Stage Hear(RawPlayer& player) { return static_cast<Stage>(player.Get<response1913>(1913).status()); }

  Sandbox servers{{.data = GameStage::Data()}};
};

TEST(FairPlay, IsFairForItemsToo) {
  // Each guest brings one of the higher figures, a player level of 12 or a card of level 4.
  // Handing over either lineup whole would lose the other's figure, so each figure has to be
  // evened out by itself.
  std::array<battle::Room::Guest, 2> guests;
  guests[1].lineup.player_level = 12;  // theirs
  guests[0].lineup.members[0] = {.hero = 1001, .level = 4};
  battle::MakeEven(guests);
  for (const battle::Room::Guest& guest : guests) {
    EXPECT_EQ(guest.lineup.player_level, 12);
    EXPECT_EQ(guest.lineup.members[0].level, 4);
  }
}

TEST_F(FriendBattles, OnlyFriendsAndOnlyWhoIsFree) {
  RawPlayer anna(servers, "anna"), ben(servers, "ben");
  ben.Get<response1002>(1002);
  Invite(anna, ben.id);
  EXPECT_EQ(Hear(anna), Stage::NoFriend);
  MakeFriends(anna.id, ben.id);
  servers.loop.Do([&] { servers.game.Find(ben.id)->doing = 15; });  // he is paying for something
  Invite(anna, ben.id);
  EXPECT_EQ(Hear(anna), Stage::Refuse);
  EXPECT_FALSE(ben.Heard(1913));
}

TEST_F(FriendBattles, WhoeverComesBackMissesNoStep) {
  servers.battle_times.pace = 1;  // nobody takes him for gone at once
  auto anna = std::make_unique<RawPlayer>(servers, "anna"), ben = std::make_unique<RawPlayer>(servers, "ben");
  ben->Get<response1002>(1002);
  MakeFriends(anna->id, ben->id);
  Invite(*anna, ben->id);
  EXPECT_EQ(Hear(*ben), Stage::Revice);
  for (const bool restarts : {false, true}) {
    ComesBack(ben, "ben", restarts);
    EXPECT_EQ(Hear(*ben), Stage::Revice);
  }
  Accept(*ben);
  EXPECT_EQ(Hear(*anna), Stage::ChooseStart);
  for (const bool restarts : {false, true}) {
    ComesBack(ben, "ben", restarts);
    EXPECT_EQ(Hear(*ben), Stage::ChooseStart);
  }
  anna->Send(1914, request1914());
  EXPECT_EQ(Hear(*ben), Stage::ChooseEnd);
  // Anna has chosen and Ben has not, so a mere break puts him back to choosing and her back to
  // waiting. Only her restart takes her back to the choice, which is why she sends 1914 again
  // below.
  ComesBack(ben, "ben");
  EXPECT_EQ(Hear(*ben), Stage::ChooseStart) << "he may have chosen in vain";
  ComesBack(anna, "anna");
  EXPECT_EQ(Hear(*anna), Stage::ChooseEnd);
  ComesBack(anna, "anna", true);
  EXPECT_EQ(Hear(*anna), Stage::ChooseStart) << "she no longer sees whom she waits for";
  for (const auto& player : {anna.get(), ben.get()}) player->Send(1914, request1914());
  EXPECT_EQ(anna->Get<response1111>(1111).battleid(), ben->Get<response1111>(1111).battleid());
}

TEST_F(FriendBattles, WhoNeverComesBackLeavesNobodyWaiting) {
  RawPlayer anna(servers, "anna");
  auto ben = std::make_unique<RawPlayer>(servers, "ben");
  ben->Get<response1002>(1002);
  MakeFriends(anna.id, ben->id);
  Invite(*ben, anna.id);
  EXPECT_EQ(Hear(anna), Stage::Revice);
  ben = nullptr;
  EXPECT_EQ(Hear(anna), Stage::TimeOver);
}

TEST_F(FriendBattles, HearWhetherAnInvitationWasTakenBackOrHasWaitedInVain) {
  RawPlayer anna(servers, "anna"), ben(servers, "ben");
  ben.Get<response1002>(1002);
  MakeFriends(anna.id, ben.id);
  Invite(anna, ben.id);
  EXPECT_EQ(Hear(ben), Stage::Revice);
  Invite(anna, ben.id, 2);
  EXPECT_EQ(Hear(ben), Stage::Cancel);
  Invite(anna, ben.id);
  EXPECT_EQ(Hear(ben), Stage::Revice);
  const auto pass = [this](int seconds) { servers.loop.Do([&] { servers.clock.Advance(seconds); }); };
  pass(30);
  EXPECT_EQ(Hear(ben), Stage::TimeOver);

  Invite(anna, ben.id);
  EXPECT_EQ(Hear(ben), Stage::Revice);
  Accept(ben);
  for (RawPlayer* player : {&anna, &ben}) EXPECT_EQ(Hear(*player), Stage::ChooseStart);
  // No time runs while neither has chosen. Anna's choice starts it: 100 seconds before that change
  // nothing, 30 seconds after it end the wait.
  pass(100);
  EXPECT_FALSE(ben.Heard(1913)) << "nobody waits";
  anna.Send(1914, request1914());
  // Hearing this also proves that her choice was taken in before the clock moves, so the 30
  // seconds count from it.
  EXPECT_EQ(Hear(ben), Stage::ChooseEnd);
  pass(30);
  EXPECT_EQ(Hear(ben), Stage::TimeOver);
}

TEST_F(FriendBattles, NobodyMeetsWhoHasGoneFromHisPassword) {
  servers.battle_times.pace = 1;  // none of those who live here comes
  RawPlayer anna(servers, "anna");
  auto ben = std::make_unique<RawPlayer>(servers, "ben");
  Enter(*ben);
  EXPECT_EQ(Meets(*ben), "");
  // The servers notice the closed connection in their own time. If Anna entered before the
  // sessions were down to hers alone, she might still meet Ben.
  ben = nullptr;
  while (servers.loop.Do([&] { return servers.game.Sessions().size(); }) > 1) std::this_thread::yield();
  Enter(anna);
  EXPECT_EQ(Meets(anna), "");
  ComesBack(ben, "ben", false, State::SearchMatching);
  EXPECT_EQ(Meets(*ben), "anna");
  EXPECT_EQ(Meets(anna), "ben");
}

TEST_F(FriendBattles, AreNotArrangedWithWhoeverHasLeftHisPasswordUnheard) {
  servers.battle_times.pace = 1;
  auto anna = std::make_unique<RawPlayer>(servers, "anna"), ben = std::make_unique<RawPlayer>(servers, "ben");
  Enter(*ben);
  EXPECT_EQ(Meets(*ben), "");
  ComesBack(ben, "ben");
  // He has come back idle, which means that he has left the password. ComesBack does not wait
  // until that is taken in, and Anna must not enter before it is.
  ben->Settle();
  Enter(*anna);
  EXPECT_EQ(Meets(*anna), "") << "he had no connection when he left it";

  anna = nullptr;
  anna = std::make_unique<RawPlayer>(servers, "anna");
  Enter(*ben);
  EXPECT_EQ(Meets(*ben), "") << "she starts the game anew, and has no screens yet";
  Enter(*anna);
  EXPECT_EQ(Meets(*anna), "ben");
  EXPECT_EQ(Meets(*ben), "anna");
  ComesBack(ben, "ben", true);
  ben->Settle();
  EXPECT_FALSE(ben->Heard(3101)) << "that was before";
}

TEST_F(FriendBattles, WhoeverWaitsAloneGetsCompanyThoughHisLineWasLostJustThen) {
  servers.battle_times.pace = 0.05f;
  const auto until_somebody_came = [this] {
    std::promise<void> came;
    // Ten times the pace is 0.5 here, time enough for somebody to come. The timer refers to a
    // local promise, so the wait has to stay before the return.
    servers.loop.Do([&] { servers.loop.Later(10 * servers.battle_times.pace, [&] { came.set_value(); }); });
    came.get_future().wait();
  };
  auto anna = std::make_unique<RawPlayer>(servers, "anna");
  Enter(*anna);
  EXPECT_EQ(Meets(*anna), "");
  anna = nullptr;
  until_somebody_came();
  // Twice, because the first return is dropped without having read the news. Word of her company
  // has to survive that and reach the second.
  for (int i = 0; i < 2; ++i) ComesBack(anna, "anna", false, State::SearchMatching);
  EXPECT_NE(Meets(*anna), "");
  until_somebody_came();
  EXPECT_FALSE(anna->Heard(3101)) << "one is enough";
}

TEST_F(FriendBattles, WhoseLineIsLostForTooLongHearsThatItIsOff) {
  RawPlayer anna(servers, "anna");
  auto ben = std::make_unique<RawPlayer>(servers, "ben");
  ben->Get<response1002>(1002);
  MakeFriends(anna.id, ben->id);
  Invite(anna, ben->id);
  Accept(*ben);
  EXPECT_EQ(Hear(anna), Stage::ChooseStart);
  ben = nullptr;
  EXPECT_EQ(Hear(anna), Stage::TimeOver);
  ComesBack(ben, "ben");
  EXPECT_EQ(Hear(*ben), Stage::TimeOver);
  request1914 late;
  late.set_friendid(anna.id);
  ben->Send(1914, late);
  EXPECT_EQ(Hear(*ben), Stage::ChooseEnd) << "his client closes the lineup now";
  EXPECT_EQ(Hear(*ben), Stage::Cancel);
}

TEST_F(FriendBattles, WhenBothAskAtOnceTheFirstInvitationStands) {
  RawPlayer anna(servers, "anna"), ben(servers, "ben");
  ben.Get<response1002>(1002);
  MakeFriends(anna.id, ben.id);
  Invite(anna, ben.id);
  EXPECT_EQ(Hear(ben), Stage::Revice);
  Invite(ben, anna.id);
  request3102 by_password;
  by_password.set_targetuserid(anna.id);
  by_password.set_battletype(kFair);
  ben.Send(3102, by_password);
  // Both requests went over Ben's connection, one after the other. With this answer the crossing
  // invitation before it is dealt with too, so the silence checked next means something.
  EXPECT_EQ(ben.Get<response3102>(3102).result(), 1);
  EXPECT_FALSE(ben.Heard(1913)) << "and nobody is said to be busy";
  Accept(ben);
  EXPECT_EQ(Hear(anna), Stage::ChooseStart);
}

TEST_F(FriendBattles, DontTakeThePlaceOfOneThatHasBegunMeanwhile) {
  RawPlayer anna(servers, "anna"), ben(servers, "ben");
  MakeFriends(anna.id, ben.id);
  Invite(anna, ben.id);
  EXPECT_EQ(Hear(ben), Stage::Revice);
  Accept(ben);
  for (RawPlayer* player : {&anna, &ben}) EXPECT_EQ(Hear(*player), Stage::ChooseStart);
  BeginsAnother(anna);
  // Ben may hear ChooseEnd more than once, so he reads on until something else tells him that the
  // matter is settled. Only then does it make sense to look at which battle Anna is in.
  for (RawPlayer* player : {&anna, &ben}) player->Send(1914, request1914());
  while (Hear(ben) == Stage::ChooseEnd) continue;
  const auto* place = servers.loop.Do([&] { return servers.battles->Find(anna.id); });
  ASSERT_TRUE(place);
  EXPECT_EQ(place->room->Type(), kStandard);
  EXPECT_FALSE(ben.Heard(1111));
}

TEST_F(FriendBattles, DontDisturbWhoeverNoLongerWaitsForAnAnswer) {
  servers.battle_times.pace = 1;  // nobody takes her for gone at once
  auto anna = std::make_unique<RawPlayer>(servers, "anna");
  RawPlayer ben(servers, "ben");
  ben.Get<response1002>(1002);
  MakeFriends(anna->id, ben.id);
  Invite(*anna, ben.id);
  EXPECT_EQ(Hear(ben), Stage::Revice);
  ComesBack(anna, "anna", true);
  EXPECT_EQ(Hear(ben), Stage::Cancel);

  Invite(*anna, ben.id);
  EXPECT_EQ(Hear(ben), Stage::Revice);
  // Set through the loop, as the servers are already at work with players by now. Tests write the
  // pace directly only while nobody has connected yet.
  servers.loop.Do([&] { servers.battle_times.pace = 0; });
  BeginsAnother(*anna);
  Accept(ben);
  EXPECT_EQ(Hear(ben), Stage::Fight);
  anna->Settle();
  EXPECT_FALSE(anna->Heard(1913));
}

TEST_F(FriendBattles, ThoseWhoLiveHerePlayTheirOwnLineupOrRefuse) {
  RawPlayer anna(servers, "anna");
  anna.Get<response1002>(1002);
  int refusals = 0;
  for (int tries = 0; tries < 40; ++tries) {
    const int person = servers.loop.Do([&] { return FindPerson(servers, Looking::ToPlay); });
    MakeFriends(anna.id, person);
    Invite(anna, person);
    // A refusal is no failure: another person is looked for, up to 40 times. The first who accepts
    // ends the test with the return below, so FAIL is reached only after 40 refusals.
    if (Hear(anna) == Stage::Refuse) {
      ++refusals;
      continue;
    }
    // Only Anna sends a choice; the battle starts all the same, with the lineup the other one
    // brings.
    anna.Send(1914, request1914());
    const response1111 start = anna.Get<response1111>(1111);
    const BTeam& theirs = start.teams(start.teams(0).teamid() == std::to_string(person) ? 0 : 1);
    EXPECT_EQ(theirs.teamid(), std::to_string(person));
    EXPECT_FALSE(theirs.isai()) << "or nobody could follow him";
    EXPECT_EQ(theirs.cells_size(), 4);
    request1113 give_up;
    give_up.set_op(1);
    anna.Send(1113, give_up);
    EXPECT_EQ(anna.Get<response1920>(1920).battleresult(), 0);
    RawPlayer again(servers, "anna");
    EXPECT_EQ(servers.loop.Do([&] { return servers.accounts.Find(again.id)->saved->rivals(0); }), person);
    return;
  }
  FAIL() << "nobody wants to play; " << refusals << " have refused";
}

}  // namespace
}  // namespace sandbox
