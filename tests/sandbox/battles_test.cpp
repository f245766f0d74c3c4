/*
 * Plays whole battles against a Sandbox running in the test, from the search for a rival to the
 * result, the replay and what the account keeps. RawPlayer clients send numbered requests and wait
 * for numbered responses, while servers.loop.Do reads or changes what no message shows. A battle
 * begins with a 1111, takes wishes and tells events through 1112, names the side to move in 1117
 * and in most modes ends with a 1444. Waiting messages pile up at a player, so tests call Forget
 * before a step whose answer could be mistaken for an older one.
 */
#include "sandbox/matches/battles.h"

#include <google/protobuf/any.pb.h>

#include <optional>
#include <random>
#include <set>

#include "foundation/constant.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/BattleRequest.pb.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Request/GameLevelRequest.pb.h"
#include "proto/proto_Request/PwdMatchRequest.pb.h"
#include "proto/proto_Request/TutorialRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Response/GameLevelResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/PwdMatchResponse.pb.h"
#include "proto/proto_Response/TutorialResponse.pb.h"
#include "proto/proto_Share/BattleData.pb.h"
#include "sandbox/battle/guests.h"
#include "sandbox/battle/refit.h"
#include "sandbox/change.h"
#include "sandbox/matches/ranks.h"
#include "sandbox/people/people.h"
#include "sandbox/player/boxes.h"
#include "sandbox/player/start_player.h"
#include "sandbox/state.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

/// Players who speak with the real server, and no client that would make up for its mistakes.
class BattleServer : public testing::Test {
 protected:
  using Packed = google::protobuf::RepeatedPtrField<google::protobuf::Any>;

  // Without a pace the server doesn't pause, which keeps most tests quick. Tests that need a
  // pause, to let somebody join, look on or see a warning, raise it before the battle in question
  // begins.
  BattleServer() { servers.battle_times.pace = 0; }

  // Returns as soon as the search is confirmed, not when the battle begins, so the caller still
  // has to wait for the 1111. The two switches are written straight into the account, which must
  // therefore exist already.
  void Match(RawPlayer& player, int type) {
    servers.loop.Do([&] {  // stars have opened everything
      auto& functions = *servers.accounts.Find(player.id)->saved->mutable_functions();
      functions["duelModeSwitch"] = functions["peakModSwitch"] = 2;
    });
    request1443 request;
    request.set_itype(1);
    request.set_battletype(type);
    player.Send(1443, request);
    EXPECT_EQ(player.Get<response1443>(1443).battletype(), type);
  }
  // Packs one wish into a 1112 and doesn't wait. The server's events come back under the same
  // number, so the next 1112 may be the answer or something older.
  template <class Wish>
  static void Want(RawPlayer& player, const Wish& wish) {
    request1112 request;
    request.add_clntevents()->PackFrom(wish);
    player.Send(1112, request);
  }
  // Gives the first event of the wanted type and ignores those behind it. UnpackTo refuses an Any
  // that holds another type, so one variable can serve for the whole search.
  template <class Event>
  static std::optional<Event> Find(const Packed& events) {
    Event found;
    for (const google::protobuf::Any& event : events)
      if (event.UnpackTo(&found)) return found;
    return std::nullopt;
  }
  /// Waits until one side's turn has begun.
  static void UntilTurnOf(RawPlayer& player, const std::string& team) {
    // Turns of the other side are read and dropped on the way. The check for a failure ends the
    // loop when the awaited turn doesn't come; otherwise it would go round forever.
    while (player.Get<response1117>(1117).teamid() != team)
      if (testing::Test::HasFailure()) return;
  }
  // An empty DiscardEvent names no card to give back. If the rival begins, his first turn is
  // passed over, so afterwards it is this player's turn either way.
  void BeginOpening(RawPlayer& player) {
    Want(player, DiscardEvent());
    UntilTurnOf(player, std::to_string(player.id));
  }
  // With op 1 the player gives up and loses. With op 2 he asks to win at once, which works for
  // testers only; the last test shows both cases.
  static void Leave(RawPlayer& player, int op = 1) {
    request1113 request;
    request.set_op(op);
    player.Send(1113, request);
  }
  /// A running battle, in the player's turn.
  response1111 Fight(RawPlayer& player, int type = kTraining) {
    Match(player, type);
    const response1111 start = player.Get<response1111>(1111);
    BeginOpening(player);
    return start;
  }

  // Each test has its own fixture and so its own server with fresh accounts. Players are local to
  // a test's body and are gone before the server is.
  Sandbox servers{{.data = GameStage::Data()}};
};

// Follows one ranked battle through all its stages: search, refused wishes, a turn, giving up,
// applause and replay. The pace has to leave time for ben's request, or anna might be given
// another rival.
TEST_F(BattleServer, TwoWhoWantTheSamePlayEachOther) {
  servers.battle_times.pace = 0.2f;  // so that the second one comes in time
  RawPlayer anna(servers, "anna"), ben(servers, "ben");
  Match(anna, kRanked);
  Match(ben, kRanked);
  const response1111 start = anna.Get<response1111>(1111);
  EXPECT_EQ(ben.Get<response1111>(1111).battleid(), start.battleid());
  ASSERT_EQ(start.teams_size(), 2);
  for (const BTeam& team : start.teams()) {
    EXPECT_FALSE(team.isai());
    EXPECT_EQ(team.cells_size(), 4);
    EXPECT_GE(team.initskills_size(), 3);
    EXPECT_GE(team.rank(), 1);
    EXPECT_GE(team.mycollects_size(), 3);
  }
  Want(anna, DiscardEvent());
  Want(ben, DiscardEvent());
  // Who begins isn't fixed, so the test learns it from the first 1117 and from then on speaks of
  // the active and the other player.
  const std::string first = anna.Get<response1117>(1117).teamid();
  RawPlayer& active = first == std::to_string(anna.id) ? anna : ben;
  RawPlayer& other = &active == &anna ? ben : anna;

  // Not his turn; then a card that he doesn't have.
  other.Forget();
  Want(other, EndRoundEvent());
  EXPECT_EQ(Find<ErrEvent>(other.Get<response1112>(1112).srvevents())->ty(), 2);
  active.Forget();
  UseCardEvent nonsense;
  nonsense.set_cardid("skill999");
  Want(active, nonsense);
  EXPECT_EQ(Find<ErrEvent>(active.Get<response1112>(1112).srvevents())->ty(), 6);
  // He has already read the refusal of his own wish, so a 1112 found here could only be the one
  // meant for the active player. Refusals go to whoever asked.
  EXPECT_FALSE(other.Heard(1112));

  Want(active, EndRoundEvent());
  const response1112 told = active.Get<response1112>(1112);
  // Both sides must get the very same events, so the serialized bytes are compared instead of
  // single fields.
  EXPECT_EQ(other.Get<response1112>(1112).SerializeAsString(), told.SerializeAsString());
  EXPECT_EQ(Find<TurnEvent>(told.srvevents())->teamid(), std::to_string(other.id));

  Leave(active);
  const response1444 lost = active.Get<response1444>(1444), won = other.Get<response1444>(1444);
  EXPECT_EQ(lost.battleresult(), 0);
  EXPECT_EQ(won.battleresult(), 1);
  // An endtype of 2 goes with a battle that ended because one side gave up; the test of whoever
  // vanishes expects the same.
  EXPECT_EQ(won.endtype(), 2);
  EXPECT_EQ(won.ranking().score(), 1);
  EXPECT_EQ(won.result().star_size(), 2);
  EXPECT_EQ(won.showlogs_size(), 10);
  EXPECT_EQ(won.newarena().winbattlecount(), 1);

  active.Send(1121, request1121());
  EXPECT_EQ(active.Get<response1121>(1121).teamid(), std::to_string(active.id))
      << "he has sent it before he heard that it is over, and waits for it";

  // Applause for the rival, once.
  request1975 applause;
  applause.set_userid(other.id);
  // The first applause is answered with 0 and the second with kStale, so the count read below must
  // be 1 and not 2.
  for (const int answer : {0, int{kStale}}) {
    int errcode = 0;
    active.Send(1975, applause);
    active.Get<response1975>(1975, &errcode);
    EXPECT_EQ(errcode, answer);
  }
  EXPECT_EQ(servers.loop.Do([&] { return servers.accounts.Find(other.id)->saved->seen().respect(); }), 1);

  // Both accounts name the battle, so that it can be seen again.
  const std::string kept = servers.loop.Do([&] {
    const Player& player = *servers.accounts.Find(other.id)->player;
    EXPECT_EQ(player.brs_size(), 1);
    // A wrong winner gives an empty id, which then fails the comparison with the battle's id
    // below.
    return player.brs(0).winnerid() == other.id ? player.brs(0).tvid() : "";
  });
  EXPECT_EQ(kept, start.battleid());
  request1140 again;
  // The request puts two more parts before the kept id, and the record must be found all the same.
  again.set_battleid("1_1700000000_" + kept);
  active.Send(1140, again);
  const response1140 record = active.Get<response1140>(1140);
  EXPECT_EQ(record.winteamid(), other.id);
  // The field reconnect tells why a start is sent: 1 here for a replay, 2 for a player who gets
  // his running battle again, 3 for somebody who looks on.
  EXPECT_EQ(record.rsp1111().reconnect(), 1);
  EXPECT_TRUE(Find<StartFightEvent>(record.srvevents()));
}

// Leaves the rival nothing to do but use super skills, then checks that each blow is announced,
// stays visible for a while and only then falls. The pace must be above zero, or there would be no
// pause to measure.
TEST_F(BattleServer, ARivalsSuperSkillIsSeenComing) {
  servers.battle_times.pace = 0.1f;
  RawPlayer anna(servers, "anna");
  Fight(anna);
  // One message sent to anna: its number, the op if it is a 1122 and otherwise 0, and the moment
  // it was sent.
  struct Line {
    int number, op;
    std::chrono::steady_clock::time_point time;
  };
  std::vector<Line> told;
  servers.loop.Do([&] {
    const Battles::Place place = *servers.battles->Find(anna.id);
    place.room->Change(place.seat, [&](battle::Battle& now) {
      battle::Side& rival = now.sides[1 - place.seat];
      // With hand, library and used pile all empty, the rival has no card to play and none to
      // draw.
      rival.hand.clear();
      for (auto* pile : {&rival.library, &rival.used}) pile->clear();
      // The heroes of both sides lie in one array, seat 0 first, so a hero's index is seat *
      // kPlaces + place. If anna has seat 0, the rival's heroes begin at kPlaces.
      for (int i = 0; i < battle::kPlaces; ++i)
        now.heroes[(1 - place.seat) * battle::kPlaces + i].anger = battle::kFullAnger;
    });
    // Puts a recorder before the room's own send. The former function is kept in the capture and
    // called afterwards, so the players still get their messages.
    place.room->send = [&, me = place.seat, send = place.room->send](int seat, int number, const auto& body) {
      // Bodies of other types give a null pointer here and are noted with op 0, so a search for op
      // 1 can't stop at them.
      const auto* aim = dynamic_cast<const response1122*>(&body);
      if (seat == me) told.push_back({number, aim ? aim->op() : 0, std::chrono::steady_clock::now()});
      send(seat, number, body);
    };
  });
  Want(anna, EndRoundEvent());
  UntilTurnOf(anna, std::to_string(anna.id));
  servers.loop.Do([&] {
    // Looks at three messages in a row: op 1 shows the aim, op 2 takes it away and the 1112 brings
    // the blow. The check that follows makes sure that all three exist before they are indexed.
    const auto ready = std::ranges::find(told, 1, &Line::op);
    ASSERT_LT(ready + 2, told.end());
    EXPECT_EQ(ready[1].op, 2);
    EXPECT_GE(ready[1].time - ready->time, std::chrono::milliseconds(40)) << "nobody has seen it";
    EXPECT_EQ(ready[2].number, 1112) << "then the blow falls";
  });
}

// The aim shown by the active player belongs to the state of the battle: whoever reconnects is
// told of it again, and it is withdrawn when the turn runs out.
TEST_F(BattleServer, WhoeverComesBackSeesWhichSuperSkillIsReady) {
  servers.battle_times.pace = 0.2f;
  std::array names{"anna", "ben"};
  std::array<std::unique_ptr<RawPlayer>, 2> players;
  for (const int i : {0, 1}) players[i] = std::make_unique<RawPlayer>(servers, names[i]);
  for (const auto& player : players) Match(*player, kRanked);
  for (const auto& player : players) {
    player->Get<response1111>(1111);
    Want(*player, DiscardEvent());
  }
  // The comparison serves as an index: 0 if the first player has the turn, 1 if he hasn't. One
  // player's 1117 is enough, as both are told the same.
  const int active = players[0]->Get<response1117>(1117).teamid() != std::to_string(players[0]->id);
  RawPlayer& aims = *players[active];
  // A reference to the pointer in the array, so that the connection behind it can be replaced
  // below.
  std::unique_ptr<RawPlayer>& other = players[1 - active];
  request1122 ready;
  ready.set_op(1);
  ready.set_cellid("his hero");
  aims.Send(1122, ready);
  EXPECT_EQ(other->Get<response1122>(1122).cellid(), "his hero");
  // Closes the old connection before the new one is made. With make_unique alone, the new player
  // would log in while the old one was still connected.
  other = nullptr;
  other = std::make_unique<RawPlayer>(servers, names[1 - active], 2);
  EXPECT_EQ(other->Get<response1122>(1122).cellid(), "his hero");
  // Ends the turn as the clock would, without waiting for it.
  servers.loop.Do([&] { servers.battles->Find(aims.id)->room->TimeOut(); });
  EXPECT_EQ(other->Get<response1122>(1122).op(), 2) << "his turn has passed";
}

// A battle outlives its player's connection. She comes back once while it runs and gets its state,
// once after its end and gets the result, and a last time when nothing is left to tell.
TEST_F(BattleServer, KeepsTheBattleOfWhoeverVanishes) {
  auto anna = std::make_unique<RawPlayer>(servers, "anna");
  const response1111 start = Fight(*anna);
  // The new connection is made before the old one is destroyed, so this also covers a login that
  // takes over from a session still open.
  anna = std::make_unique<RawPlayer>(servers, "anna", 2);
  EXPECT_TRUE(anna->Get<response1002>(1002).waitbattle());
  const response1111 now = anna->Get<response1111>(1111);
  EXPECT_EQ(now.battleid(), start.battleid());
  EXPECT_EQ(now.reconnect(), 2);
  EXPECT_EQ(now.teamid(), std::to_string(anna->id));
  EXPECT_GT(now.roundendtime(), 0);

  // This time it ends without her.
  anna.reset();
  servers.loop.Do([&] {
    // Her id is written out because the player object that knew it is gone.
    const Battles::Place place = *servers.battles->Find(10001);
    // The other seat gives up, so she wins without being there.
    place.room->GiveUp(1 - place.seat);
  });
  anna = std::make_unique<RawPlayer>(servers, "anna", 2);
  EXPECT_FALSE(anna->Get<response1002>(1002).waitbattle());
  const response1444 result = anna->Get<response1444>(1444);
  EXPECT_EQ(result.battleresult(), 1);
  EXPECT_EQ(result.endtype(), 2);
  // The result counts as delivered once she has settled. Without this the next login could bring
  // the 1444 again instead of the 1120, as the test of the onlooker's lost line shows.
  anna->Settle();
  anna = std::make_unique<RawPlayer>(servers, "anna", 2);
  anna->Get<response1120>(1120);
}

// With no time for opening, turn or choice, each wait runs out at once and the battle reaches its
// end although anna never sends a wish.
TEST_F(BattleServer, ABattleThatNobodyPlaysEnds) {
  servers.battle_times = {.pace = 0, .opening = 0, .turn = 0, .choice = 0};
  RawPlayer anna(servers, "anna");
  Match(anna, kStandard);
  const response1444 result = anna.Get<response1444>(1444);
  EXPECT_EQ(result.battleresult(), 0);
  EXPECT_GE(result.ranking().rank(), 1);
}

// While a choice is open the turn must neither end on request nor run out, and afterwards it goes
// on for the same player. She is handed one card that offers a choice.
TEST_F(BattleServer, AChoiceMayLastAsLongAsTheTurnThatGoesOnAfterIt) {
  servers.battle_times.choice = 1;
  RawPlayer anna(servers, "anna");
  Fight(anna);
  const auto place = [&] { return *servers.battles->Find(anna.id); };
  servers.loop.Do([&] {
    place().room->Change(place().seat, [&](battle::Battle& now) {
      // The mana lets her pay for the card, and the empty hand makes it the only one, so that
      // nowskills(0) below is sure to be this card.
      now.sides[place().seat].mana = 6;
      now.sides[place().seat].hand.clear();
      EXPECT_TRUE(battle::Hand(servers.battles->Rules(), now, place().seat, 3003));
    });
  });
  // The change to the battle makes the server send its state again, and from there the test learns
  // the uid of the new card.
  const response1111 now = anna.Get<response1111>(1111);
  const BTeam& mine = now.teams(now.teams(0).isai() ? 1 : 0);
  ASSERT_EQ(mine.nowskills_size(), 1);
  anna.Forget();
  UseCardEvent card;
  card.set_cardid(mine.nowskills(0).uid());
  Want(anna, card);
  const auto offer = Find<ShowChooseCardEvent>(anna.Get<response1112>(1112).srvevents());
  ASSERT_TRUE(offer);
  // Asked to end the turn while the offer is open, the server answers with an empty list: no
  // error, but no TurnEvent either.
  EndRoundEvent hasty;
  hasty.set_teamid(mine.teamid());
  Want(anna, hasty);
  EXPECT_TRUE(anna.Get<response1112>(1112).srvevents().empty()) << "the offer says it all";
  // Longer than the choice time of 1 set above, so a clock running for the choice would have
  // chosen for her by now.
  std::this_thread::sleep_for(std::chrono::milliseconds(1200));  // no clock has told her to hurry
  ChooseCardEvent choice;
  // Takes the third card, since the first could also have been chosen without regard to her
  // answer.
  choice.add_cardids(offer->cards(2).uid());
  Want(anna, choice);
  const auto chosen = Find<ShowChooseOneEvent>(anna.Get<response1112>(1112).srvevents());
  EXPECT_EQ(chosen->cards(0).uid(), offer->cards(2).uid());
  EXPECT_EQ(anna.Get<response1117>(1117).teamid(), mine.teamid());
  EXPECT_TRUE(servers.loop.Do([&] { return place().room->IsTurnOf(place().seat); }));
}

// States on a rival's hero act at the turn, but their effect must be credited to the heroes who
// caused them. Two states with different sources show that the log keeps them apart.
TEST_F(BattleServer, TheAccountNamesWhoseTearsAndGlueWorkedAtTheTurn) {
  RawPlayer anna(servers, "anna");
  Fight(anna);
  const auto [tearer, gluer] = servers.loop.Do([&] {
    const auto& place = *servers.battles->Find(anna.id);
    // Indexes of each side's first hero in the common array. For seat 0, mine is 0 and theirs is
    // kPlaces; for seat 1 it is the other way round.
    const int8_t mine = place.seat * battle::kPlaces, theirs = (1 - place.seat) * battle::kPlaces;
    const battle::Rules& rules = servers.battles->Rules();
    place.room->Change(place.seat, [&](battle::Battle& now) {
      battle::Hero& rival = now.heroes[theirs];
      // Takes away some health first to leave room for healing, of which 3 points are expected in
      // the log.
      rival.health -= 10;
      rival.states.push_back({.kind = *rules.StateOf(508), .from = mine, .turns = 2});
      rival.states.push_back(
          {.kind = *rules.StateOf(509), .from = static_cast<int8_t>(mine + 1), .turns = 2});
    });
    const auto& words = place.room->Words();
    // The log names heroes by cell id and not by index, so the ids are fetched here while the
    // battle still runs.
    return std::pair(words.CellId(place.room->Now(), mine), words.CellId(place.room->Now(), mine + 1));
  });
  EndRoundEvent end;
  end.set_teamid(std::to_string(anna.id));
  Want(anna, end);
  UntilTurnOf(anna, std::to_string(anna.id));
  Leave(anna);
  const response1444 result = anna.Get<response1444>(1444);
  const auto line = [&](const std::string& cell) {
    return *std::ranges::find(result.showlogs(), cell, &BattleShowLog::cellid);
  };
  EXPECT_EQ(line(tearer).dam(), 3);
  EXPECT_EQ(line(gluer).heal(), 3);
}

// While anna plays, ben sends thousands of random requests and two others send broken raw bytes.
// Her battle must go on as if nothing had happened.
TEST_F(BattleServer, GarbageDisturbsNobody) {
  RawPlayer anna(servers, "anna"), ben(servers, "ben");
  Fight(anna);
  // A fixed seed makes the same sequence on each run, so a failure can be repeated.
  std::mt19937 random(7);
  const auto any = [&](int most) { return std::uniform_int_distribution<int>(0, most)(random); };
  const std::vector<int> numbers = servers.loop.Do([&] { return servers.game.Numbers(); });
  for (int i = 0; i < 4000; ++i) {
    std::string body;
    // Of three equally likely cases, 0 gives up to 30 random bytes, 1 gives three small numbers,
    // and 2 mixes small numbers with extreme ones.
    if (const int size = any(2)) {  // fields of small or absurd numbers, which most requests can read
      const std::string huge("\xff\xff\xff\xff\x07"), tiny("\x80\x80\x80\x80\xf8\xff\xff\xff\xff\x01");
      for (int field = 1; field <= 3; ++field) {
        // The tag of a protobuf field that holds a plain number: the field's number shifted by
        // three, with wire type 0. Fields 1, 2 and 3 give 8, 16 and 24.
        body += static_cast<char>(field << 3);
        // A value from 0 to 40 fits into a single byte. In case 2 about half of the fields are
        // small, a quarter huge and a quarter tiny.
        body += size == 1 || any(1) ? std::string(1, static_cast<char>(any(40))) : any(1) ? huge : tiny;
      }
    } else {
      for (int length = any(30); length > 0; --length) body += static_cast<char>(any(255));
    }
    // The numbers come from the game itself, so the bodies reach real handlers instead of being
    // turned away for an unknown number.
    ben.SendBytes(numbers[any(static_cast<int>(numbers.size()) - 1)], body);
  }
  // The length is given because the text begins with zero bytes, at which a plain C string would
  // end: 4 bytes and the 7 letters make 11.
  RawPlayer(servers, "carl").SendRaw(std::string("\0\0\0\x08garbage", 11));
  RawPlayer(servers, "dora").SendRaw(std::string("\xff\xff\xff\xff", 4));
  ben.Send(1123, request1123());

  anna.Forget();
  // A whole round, ended by her and then by her rival, proves that the battle still works.
  Want(anna, EndRoundEvent());
  UntilTurnOf(anna, std::to_string(anna.id));
  EXPECT_FALSE(anna.Heard(1123));
}

// Somebody who looks on gets the start, the events and the result as seen from the side he has
// chosen, but no awards. Ben follows anna and cara follows her rival, so the same end must look
// different to them.
TEST_F(BattleServer, OthersMayLookOn) {
  RawPlayer anna(servers, "anna"), ben(servers, "ben"), cara(servers, "cara");
  const response1111 start = Fight(anna);
  request1130 watch;
  watch.set_ty(1);
  watch.set_lookuserid(anna.id);
  ben.Send(1130, watch);
  EXPECT_EQ(ben.Get<response1130>(1130).lookuserid(), anna.id);
  const response1111 seen = ben.Get<response1111>(1111);
  EXPECT_EQ(seen.battleid(), start.battleid());
  EXPECT_EQ(seen.reconnect(), 3);
  EXPECT_EQ(anna.Get<response1130>(1130).name(), "ben");
  const int rival = std::stoi(start.teams(start.teams(0).isai() ? 0 : 1).teamid());
  watch.set_lookuserid(rival);
  cara.Send(1130, watch);
  EXPECT_EQ(cara.Get<response1130>(1130).lookuserid(), rival);
  // Set back to anna for ben's second request below, which has to be refused once her battle is
  // over.
  watch.set_lookuserid(anna.id);

  anna.Forget();
  Want(anna, EndRoundEvent());
  EXPECT_EQ(ben.Get<response1112>(1112).SerializeAsString(),
            anna.Get<response1112>(1112).SerializeAsString());
  Leave(anna);
  const response1444 result = ben.Get<response1444>(1444);
  EXPECT_EQ(result.awards_size(), 0);
  EXPECT_FALSE(result.battleresult());
  EXPECT_TRUE(cara.Get<response1444>(1444).battleresult()) << "she has watched the other one";

  int refusal = 0;
  ben.Send(1130, watch);
  ben.Get<response1130>(1130, &refusal);
  EXPECT_EQ(refusal, kGone) << "her battle is over";

  // Those who live here play as well, each against another one.
  const int person = servers.loop.Do([&] {
    while (!FindPerson(servers, Looking::ToWatch)) servers.clock.Advance(300);
    // Only the server's clock is moved, in steps of 300, until somebody has a battle to watch, so
    // the test needn't wait for it.
    return FindPerson(servers, Looking::ToWatch);
  });
  watch.set_lookuserid(person);
  ben.Send(1130, watch);
  EXPECT_EQ(ben.Get<response1130>(1130).lookuserid(), person);
  const response1111 theirs = ben.Get<response1111>(1111);
  EXPECT_EQ(theirs.teams(0).teamid(), std::to_string(person));
  EXPECT_TRUE(Accounts::IsPerson(std::stoi(theirs.teams(1).teamid())));
  watch.set_ty(2);
  ben.Send(1130, watch);
  EXPECT_EQ(ben.Get<response1130>(1130).ty(), 2);
}

// The name and motto shown come in the language of whoever looks on, and the rank comes from the
// ladder in which the battle is played.
TEST_F(BattleServer, ThePostersOfThoseWhoLiveHereFitTheBattleAndWhoLooksOn) {
  constexpr int kOrla = Accounts::kFirstPerson;
  RawPlayer li(servers, "li");
  li.Get<response1002>(1002);
  servers.battle_times.pace = 1;  // or it may be over before li looks
  servers.loop.Do([&] {
    servers.accounts.Find(li.id)->saved->set_language("ChineseSimplified");
    Player& orla = *servers.accounts.Find(kOrla)->player;
    // The two ladders get different ranks, 2 and 5, so a mix-up would show. The battle is
    // kStandard, so 5 is expected.
    orla.mutable_ranking()->set_rank(2);
    orla.mutable_standard()->set_rank(5);
    servers.battles->Open({GuestAs(servers, kOrla), GuestAs(servers, kOrla + 1)}, kStandard);
  });
  request1130 watch;
  watch.set_lookuserid(kOrla);
  watch.set_ty(1);
  li.Send(1130, watch);
  const response1111 battle = li.Get<response1111>(1111);
  EXPECT_EQ(battle.teams(0).nickname(), "奥拉·芬奇");
  EXPECT_EQ(battle.teams(0).signature(), "我只是进来躲雨的。");
  EXPECT_EQ(battle.teams(0).rank(), 5) << "in this ladder";
}

TEST_F(BattleServer, NewcomersMeetNobodyFarAboveThemEvenLateInASeason) {
  RawPlayer anna(servers, "anna");
  anna.Get<response1002>(1002);
  servers.loop.Do([&] {
    while (servers.clock.Day() < 28) servers.clock.Advance(24 * 3600);
    // Has to come after the clock was moved, so that the ranks are those of a late day; early in a
    // season nobody might be far above a newcomer.
    LetPeopleClimb(servers);
    // Asks for a rival twenty times, since a single fitting one could be luck.
    for (int i = 0; i < 20; ++i) {
      const Player& player = *servers.accounts.Find(anna.id)->player;
      const battle::Room::Guest rival = RivalOf(servers, battle::GuestOf(player), 0, kStandard);
      EXPECT_LE(RankIn(kStandard, *servers.accounts.Find(rival.seat.Number())->player), 2) << rival.seat.name;
      // The first letter is left out so that the words are found both at the beginning of a
      // sentence and within one.
      EXPECT_NE(rival.seat.signature.find("hree heroes"), std::string::npos) << rival.seat.name;
    }
  });
}

// PlayOut brings the battle to its end within the call, so what he does can be checked immediately
// afterwards. The check before it makes sure that he wasn't idle all along.
TEST_F(BattleServer, ARivalWhoLivesHereStaysForAWord) {
  constexpr int kIdle = static_cast<int>(Game::Constant::EnumGameModelType::Idle);
  servers.loop.Do([&] {
    while (!FindPerson(servers, Looking::ToWatch)) servers.clock.Advance(300);
    const int person = FindPerson(servers, Looking::ToWatch), rival = FindPerson(servers, Looking::ToPlay);
    EXPECT_NE(DoingOf(servers, person), kIdle);
    servers.battles->PlayOut({GuestAs(servers, person), GuestAs(servers, rival)}, kStandard);
    EXPECT_EQ(DoingOf(servers, person), kIdle) << "neither away nor in the next battle";
  });
}

// The server remembers who was looking on. He comes back to a running battle, to one that ended in
// his absence, and to one whose result was sent but never confirmed.
TEST_F(BattleServer, WhoLooksOnAndLosesHisLineComesBack) {
  RawPlayer anna(servers, "anna");
  const response1111 start = Fight(anna);
  auto ben = std::make_unique<RawPlayer>(servers, "ben");
  const auto ben_returns = [&] {
    ben = nullptr;
    ben = std::make_unique<RawPlayer>(servers, "ben", 2);
  };
  request1130 watch;
  watch.set_ty(1);
  watch.set_lookuserid(anna.id);
  ben->Send(1130, watch);
  EXPECT_EQ(ben->Get<response1111>(1111).battleid(), start.battleid());
  ben_returns();
  const response1111 again = ben->Get<response1111>(1111);
  EXPECT_EQ(again.battleid(), start.battleid());
  EXPECT_EQ(again.reconnect(), 3);
  // A 1120 tells a returning player that nothing waits for him, so it mustn't come while there is
  // a battle or a result to show.
  EXPECT_FALSE(ben->Heard(1120));

  // The line below waits until only anna's session is left. Otherwise the battle could end while
  // the server still took ben for present.
  ben = nullptr;
  while (servers.loop.Do([&] { return servers.game.Sessions().size(); }) > 1) std::this_thread::yield();
  Leave(anna);
  ben = std::make_unique<RawPlayer>(servers, "ben", 2);
  EXPECT_FALSE(ben->Get<response1444>(1444).battleresult()) << "she has given up";
  EXPECT_FALSE(ben->Heard(1120));

  // His line breaks as it ends: he was told, but never heard it.
  Fight(anna);
  ben->Send(1130, watch);
  ben->Get<response1111>(1111);
  Leave(anna);
  // Her result proves that the battle is over before ben's connection is cut.
  anna.Get<response1444>(1444);
  ben_returns();
  ben->Get<response1444>(1444);
  EXPECT_FALSE(ben->Heard(1120));
  // Now he has confirmed the result, so the next login brings the 1120.
  ben->Settle();
  ben_returns();
  ben->Get<response1120>(1120);
}

// A password room outlives a lost connection, and two who meet there can challenge each other. The
// closed session must be gone before she logs in again, so that she really returns to a room kept
// without her.
TEST_F(BattleServer, APasswordBringsTwoTogether) {
  auto waits = std::make_unique<RawPlayer>(servers, "anna");
  RawPlayer ben(servers, "ben");
  request3101 room;
  room.set_op(1);
  room.set_pwd(123456);
  waits->Send(3101, room);
  EXPECT_EQ(waits->Get<response3101>(3101).result(), 1);
  waits->Settle();
  waits = nullptr;  // a lost connection
  while (servers.loop.Do([&] { return servers.game.Sessions().size(); }) > 1) std::this_thread::yield();
  RawPlayer anna(servers, "anna", 2);
  ben.Send(3101, room);
  EXPECT_EQ(ben.Get<response3101>(3101).player().friendid(), anna.id);
  EXPECT_EQ(anna.Get<response3101>(3101).player().name(), "ben");
  request1605 looks;
  looks.set_ty(static_cast<int>(Game::Constant::EnumGameModelType::SearchMatching));
  anna.Send(1605, looks);
  anna.Settle();
  ben.Send(3101, room);
  EXPECT_EQ(ben.Get<response3101>(3101).player().friendid(), anna.id)
      << "he had closed it; she is still there";

  // The challenge passes through several steps: 3102 asks, a 1913 with status 1 tells anna, her
  // 1912 accepts, and a 1913 with status 7 calls on both to send their lineups by 1914. Then the
  // battle starts.
  request3102 challenge;
  challenge.set_targetuserid(anna.id);
  challenge.set_battletype(13);
  ben.Send(3102, challenge);
  EXPECT_EQ(ben.Get<response3102>(3102).result(), 1);
  EXPECT_EQ(anna.Get<response1913>(1913).status(), 1);
  request1912 accept;
  accept.set_friendid(ben.id);
  accept.set_status(1);
  anna.Send(1912, accept);
  for (RawPlayer* player : {&anna, &ben}) {
    EXPECT_EQ(player->Get<response1913>(1913).status(), 7);
    request1914 lineup;
    lineup.set_lupidx(2);
    player->Send(1914, lineup);
  }
  const response1111 start = anna.Get<response1111>(1111);
  EXPECT_EQ(start.battletype(), 13);
  EXPECT_EQ(ben.Get<response1111>(1111).battleid(), start.battleid());
  Leave(anna);
  // Battles among friends report their end by 1920 and not by 1444.
  EXPECT_EQ(anna.Get<response1920>(1920).battleresult(), 0);
  EXPECT_EQ(ben.Get<response1920>(1920).battleresult(), 1);
}

// Nobody else is connected, yet a second 3101 brings her a rival. He needs no 1912 to accept: the
// challenge leads straight to status 7.
TEST_F(BattleServer, WhoeverWaitsAloneMeetsARival) {
  RawPlayer anna(servers, "anna");
  request3101 room;
  room.set_op(1);
  room.set_pwd(1);
  anna.Send(3101, room);
  EXPECT_EQ(anna.Get<response3101>(3101).result(), 1);
  const response3101 met = anna.Get<response3101>(3101);
  EXPECT_NE(met.player().name(), "");
  request3102 challenge;
  challenge.set_targetuserid(met.player().friendid());
  challenge.set_battletype(12);
  anna.Send(3102, challenge);
  EXPECT_EQ(anna.Get<response1913>(1913).status(), 7);
  anna.Send(1914, request1914());
  EXPECT_EQ(anna.Get<response1111>(1111).battletype(), 12);
}

// A rival who lives on the server must look like a person: he isn't marked as AI, appears among
// her recent opponents, can be followed and has records of his battles.
TEST_F(BattleServer, WhoeverHasBeatenHimCanBeFoundAndFollowed) {
  RawPlayer anna(servers, "anna");
  const response1111 start = Fight(anna, kStandard);
  // The comparison serves as an index: if team 0 is anna's it gives 1, otherwise 0, which is the
  // rival's team in both cases.
  const BTeam& rival = start.teams(start.teams(0).teamid() == std::to_string(anna.id));
  const int id = std::stoi(rival.teamid());
  EXPECT_FALSE(rival.isai());
  Leave(anna);
  const response1444 result = anna.Get<response1444>(1444);
  EXPECT_EQ(result.result().star(1).cardoriginalstars().count(rival.cells(0).heroid()), 1);

  request1972 rivals;
  rivals.set_type(3);
  anna.Send(1972, rivals);
  EXPECT_EQ(anna.Get<response1972>(1972).socialbeings(0).friendid(), id);
  request1902 follow;
  follow.add_friendids(id);
  anna.Send(1902, follow);
  EXPECT_EQ(anna.Get<response1902>(1902).status(), 1);
  // The lambda returns a copy of the list, as the response it comes from ends with the call.
  const auto battles_of = [&](int user) {
    request1608 profile;
    profile.set_userid(user);
    anna.Send(1608, profile);
    return anna.Get<response1608>(1608).records();
  };
  // The newest record is the last one. She has given up, so he has won it.
  EXPECT_EQ(battles_of(id).rbegin()->winnerid(), id);
  constexpr int kOne = Accounts::kFirstPerson + 4, kOther = kOne + 1;
  const auto plays = [&] { return servers.loop.Do([&] { return !servers.battles->IsFree(kOne); }); };
  // Keeps the battle opened next running while the profiles are read; with no pace it could be
  // over before the last check.
  servers.battle_times.pace = 1;
  servers.loop.Do(
      [&] { servers.battles->Open({GuestAs(servers, kOne), GuestAs(servers, kOther)}, kStandard); });
  EXPECT_TRUE(plays());
  for (const int other : {kOne, kOther, kOther + 1})
    EXPECT_GE(battles_of(other).size(), 1) << "others have played before, too";
  EXPECT_TRUE(plays()) << "and go on with what they are playing";
}

// In a trial, equipment, cards, talents and order can change during the battle, and the changes
// must survive a restart. Equipment is answered with a whole new state, a card for the hand with
// events only.
TEST_F(BattleServer, ATrialChangesWhileItRuns) {
  RawPlayer anna(servers, "anna");
  request1501 trial;
  trial.set_cfgid(1011);
  trial.set_skinid(10110);
  anna.Send(1501, trial);
  response1111 now = anna.Get<response1111>(1111);
  EXPECT_EQ(now.battletype(), 9);
  // Reads whatever now holds at the time of the call, so each new 1111 assigned to it is seen at
  // once. References obtained earlier shouldn't be kept across such an assignment.
  const auto mine = [&]() -> const BTeam& { return now.teams(now.teams(0).isai() ? 1 : 0); };
  EXPECT_EQ(mine().cells(0).heroid(), 1011);
  EXPECT_EQ(mine().cells(0).skin(), 10110);
  BeginOpening(anna);

  request1505 card;
  card.set_itemid(2012);
  anna.Send(1505, card);
  EXPECT_EQ(anna.Get<response1505>(1505).roleuid(), mine().cells(0).roleuid());
  now = anna.Get<response1111>(1111);
  EXPECT_EQ(now.reconnect(), 2);
  EXPECT_EQ(mine().cells(0).equips(0).equipid(), 2012);
  // Noted before anything is added to the hand: the card 3005 and the change of talent bring one
  // each, hence hand + 2 further down.
  const int hand = mine().nowskills_size();
  card.set_itemid(3005);
  anna.Forget();
  anna.Send(1505, card);
  EXPECT_EQ(anna.Get<response1505>(1505).roleuid(), "");
  const response1112 lent = anna.Get<response1112>(1112);
  EXPECT_EQ(Find<CardGroupEvent>(lent.srvevents())->cards(0).cardid(), 3005);
  // The library is as large as before, so the lent card wasn't drawn from it.
  EXPECT_EQ(Find<CardLibEvent>(lent.srvevents())->num(), mine().cardnum());

  request1507 talent;
  talent.set_rolecfgid(1011);
  talent.set_talentid(10112);
  anna.Send(1507, talent);
  EXPECT_EQ(anna.Get<response1507>(1507).talentid(), 10112);
  now = anna.Get<response1111>(1111);
  EXPECT_EQ(mine().cells(0).talentid(), 10112);
  EXPECT_EQ(mine().nowskills_size(), hand + 2);
  int refusal = 0, held = mine().nowskills_size();
  // The refused attempt is counted too. Starting with 6 cards, four requests fill the hand to 10,
  // the fifth is refused and held ends at 11.
  for (; !refusal && held <= 10; ++held) {
    anna.Send(1505, card);
    anna.Get<response1505>(1505, &refusal);
  }
  EXPECT_EQ(refusal, kHandFull);
  EXPECT_EQ(held, 11);

  request1506 order;
  // Swaps the first two heroes and leaves the others in place.
  for (const int i : {1, 0, 2, 3}) order.add_roleuids(mine().cells(i).roleuid());
  anna.Send(1506, order);
  EXPECT_EQ(anna.Get<response1506>(1506).roleuids(1), mine().cells(0).roleuid());
  talent.set_rolecfgid(mine().cells(1).heroid());
  // A talent's id is the hero's with one digit behind it, so hero 1012 would give 10121.
  talent.set_talentid(talent.rolecfgid() * 10 + 1);
  anna.Send(1507, talent);
  anna.Get<response1507>(1507);
  EXPECT_FALSE(anna.Heard(1111)) << "what he has been answered is all";

  RawPlayer ben(servers, "ben");
  request1130 watch;
  watch.set_ty(1);
  watch.set_lookuserid(anna.id);
  ben.Send(1130, watch);
  now = ben.Get<response1111>(1111);
  EXPECT_EQ(mine().cells(0).heroid(), 1011) << "he stays the one whom it is about";
  // The new order changes his place and not his index: he is still the first cell, but stands at
  // position 2.
  EXPECT_EQ(mine().cells(0).pos(), 2);
  const std::string watched = now.battleid();
  anna.Send(1504, request1504());
  now = anna.Get<response1111>(1111);
  EXPECT_EQ(now.reconnect(), 2);
  EXPECT_GT(mine().initskills_size(), 0);
  // The restart opens another battle with a new id, and those looking on have to be moved along
  // with the player.
  EXPECT_NE(now.battleid(), watched);
  EXPECT_EQ(now.lookusers_size(), 1);
  EXPECT_EQ(ben.Get<response1111>(1111).battleid(), now.battleid()) << "the audience stays";
  EXPECT_EQ(mine().cells(0).equips(0).equipid(), 2012) << "what he has been lent stays his";
  EXPECT_EQ(mine().cells(0).talentid(), 10112);
  Leave(anna);
  EXPECT_EQ(anna.Get<response1502>(1502).res(), 0);
}

// Goes through a tournament run: choosing cards in turn, setting the lineup, three losses, the
// prize, and a second run bought with a ticket.
TEST_F(BattleServer, BothChooseFromOnePoolBeforeATournamentBattle) {
  RawPlayer anna(servers, "anna");
  Match(anna, kPeak);  // the day's first entry is free
  const response1470 dealt = anna.Get<response1470>(1470);
  ASSERT_EQ(dealt.cards_size(), 24);
  request1471 pick;
  pick.set_state(2);
  PeakStage stage = dealt.stage();
  std::set<int> taken;
  // Each side ends with 4 heroes, 4 pieces of equipment and 2 items, which makes 10 picks a side
  // and 20 in all.
  for (int picks = 0; picks < 20 && !HasFailure(); ++picks) {
    if (anna.Get<response1473>(1473).userid() == anna.id)
      for (const int card : dealt.cards()) {  // the server takes the first one that may be taken
        pick.set_carid(card);
        anna.Send(1471, pick);
      }
    int refused = 0;
    response1471 told;
    // Since she offers all the cards in her turn, many answers are refusals. They are skipped,
    // also those left over from an earlier pick, until one tells of a card really taken.
    do told = anna.Get<response1471>(1471, &refused);
    while (refused && !HasFailure());
    // Both choose from one pool, so no card may be taken twice, whoever takes it.
    EXPECT_TRUE(taken.insert(told.scardid()).second);
    stage = told.stage();
  }
  for (const Peak& side : {stage.left(), stage.right()}) {
    EXPECT_EQ(side.roles_size(), 4);
    EXPECT_EQ(side.equips_size(), 4);
    EXPECT_EQ(side.items_size(), 2);
  }
  ASSERT_EQ(stage.left().userid(), anna.id);

  EXPECT_EQ(anna.Get<response1480>(1480).stage().stage(), 2);
  request1481 lineup;
  lineup.set_state(2);
  // Puts the fourth hero first, so that the start below shows whether her order was respected.
  for (const int i : {3, 0, 1, 2})
    lineup.mutable_linedata()->add_members()->set_roleuid(stage.left().roles(i).roleuid());
  anna.Send(1481, lineup);
  const response1111 start = anna.Get<response1111>(1111);
  EXPECT_EQ(start.battletype(), kPeak);
  EXPECT_EQ(start.teams(0).cells(0).heroid(), stage.left().roles(3).rolecfgid());

  // Three losses end the run.
  for (int losses = 1; losses <= 3 && !HasFailure(); ++losses) {
    // The first loss ends the battle that is already running. The later ones are opened directly,
    // without going through the choice of cards again.
    if (losses > 1) {
      servers.loop.Do([&] {
        const battle::Room::Guest me = battle::GuestOf(*servers.accounts.Find(anna.id)->player);
        servers.battles->Open({me, battle::RivalFor(me, servers.tables, servers.battles->Random())}, kPeak);
      });
      anna.Get<response1111>(1111);
    }
    Leave(anna);
    const NewPeak run = anna.Get<response1444>(1444).newpeak();
    EXPECT_EQ(run.battleresult_size(), losses);
    // The state is 2 while the run goes on and 3 once its prize can be fetched. After one or two
    // losses it stays 2, with the third it becomes 3, and fetching the prize sets it to 1.
    EXPECT_EQ(run.currstate(), losses < 3 ? 2 : 3);
  }
  anna.Send(1452, request1452());
  const response1452 prize = anna.Get<response1452>(1452);
  EXPECT_EQ(prize.extawards_size(), 1);
  EXPECT_EQ(prize.newpeak().currstate(), 1);

  request1451 ticket;
  ticket.set_multiple(2);
  anna.Send(1451, ticket);
  const response1451 bought = anna.Get<response1451>(1451);
  // The price is told as an award with a negative number.
  EXPECT_EQ(bought.awards(0).originaward().bagitem().itemnum(), -1000);
  EXPECT_EQ(bought.newpeak().currstate(), 2);

  // Each ticket brings the whole prize, also its hero.
  request1452 hero;
  servers.loop.Do([&] {
    Player& player = *servers.accounts.Find(anna.id)->player;
    // Seven wins are written into the run instead of being played, and state 3 makes its prize
    // ready to be fetched.
    for (int wins = 0; wins < 7; ++wins) player.mutable_newpeak()->add_battleresult(1);
    player.mutable_newpeak()->set_currstate(3);
    constexpr int kHeroes = 3;
    hero.set_itemid(OffersOf(servers.tables, player, kHeroes).at(0).itemid());
  });
  anna.Send(1452, hero);
  // The ticket was bought with a multiple of 2, so the chosen hero comes twice.
  EXPECT_EQ(anna.Get<response1452>(1452).awards(0).originaward().bagitem().itemnum(), 2);
}

// The acts have to be played in order, each may be begun anew, and they leave no battle records
// behind. Anna must be a tester, since the acts are won by Leave with op 2.
TEST_F(BattleServer, FourActsTeachTheGame) {
  RawPlayer anna(servers, "anna"), ben(servers, "ben");
  servers.accounts.testers.insert("anna");
  servers.loop.Do([&] { BeginWithTutorial(*servers.accounts.Find(anna.id)->player); });
  request2201 level;
  level.set_tutorialid(2);
  anna.Send(2201, level);
  int errcode = 0;
  anna.Get<response2201>(2201, &errcode);
  EXPECT_NE(errcode, 0) << "the first one comes first";
  for (int number = 1; number <= 4; ++number) {
    level.set_tutorialid(number);
    for (int tries = 1; tries <= 2; ++tries) {  // who has been cut off asks again, and it begins anew
      anna.Send(2201, level);
      EXPECT_EQ(anna.Get<response2201>(2201).tutorial().num(), tries);
      const response1111 start = anna.Get<response1111>(1111);
      EXPECT_EQ(start.battletype(), 4);
      EXPECT_EQ(start.reconnect(), 1);
      EXPECT_EQ(start.teams(0).teamid(), std::to_string(anna.id)) << "the player begins";
    }
    if (number == 1) {
      request1130 watch;
      watch.set_ty(1);
      watch.set_lookuserid(anna.id);
      ben.Send(1130, watch);
      ben.Get<response1111>(1111);
    }
    Leave(anna, 2);
    const response2202 result = anna.Get<response2202>(2202);
    EXPECT_EQ(result.res(), 1);
    EXPECT_GE(result.awards_size(), 1);
    // The list counts from 0, so the entry at this index is the act after the one just won: after
    // act 1, tutorials(1) has id 2.
    EXPECT_EQ(result.tutorials(number).tutorialid(), number + 1);
    EXPECT_EQ(result.lups_size(), 7);
    // Each act was begun twice and both attempts count, so after act 3 the number is 6.
    EXPECT_EQ(result.battlecount(), 2 * number);
  }
  // Ben looked on in the first act only. He gets its result too, but with his own lineups and not
  // with anna's.
  EXPECT_EQ(ben.Get<response2202>(2202).lups_size(), 7) << "who has watched keeps his own lineups";
  const auto& player = *servers.accounts.Find(anna.id)->player;
  EXPECT_FALSE(IsInTutorial(player));
  EXPECT_EQ(player.brs_size(), 0) << "acts count for nothing else";
}

// The same request is sent twice. At first it is answered but the battle goes on, as the next
// round proves; once her name is among the testers, it wins.
TEST_F(BattleServer, OnlyTestersWinAtOnce) {
  RawPlayer anna(servers, "anna");
  Fight(anna);
  Leave(anna, 2);
  anna.Get<response1113>(1113);
  Want(anna, EndRoundEvent());
  UntilTurnOf(anna, std::to_string(anna.id));
  servers.loop.Do([&] { servers.accounts.testers.insert("anna"); });
  Leave(anna, 2);
  EXPECT_EQ(anna.Get<response1444>(1444).battleresult(), 1);
}

}  // namespace
}  // namespace sandbox
