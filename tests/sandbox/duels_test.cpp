/*
 * Follows a posted duel from the offer over the fight to the recording, with players who lose
 * their connections on the way. The fixture's helpers post, accept and read duels through the
 * protocol, while Does and a few direct changes set up the server's state on its loop. Reading
 * goes through the world channel, whose posts are packed in Any messages, so a duel's status is
 * seen as other players see it. Further tests cover the duels found there by a newcomer, a rival
 * for a lonely player, and the recordings of a rich one.
 */
#include <google/protobuf/any.pb.h>

#include <algorithm>
#include <chrono>
#include <set>
#include <thread>

#include "foundation/constant.h"
#include "proto/proto_Request/BattleRequest.pb.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "sandbox/change.h"
#include "sandbox/matches/battles.h"
#include "sandbox/state.pb.h"
#include "tests/patience.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;
using Doing = Game::Constant::EnumGameModelType;

// kOver counts on from kRuns and is therefore 4.
enum { kWaits = 1, kRuns = 3, kOver };  // FightingADuel.status

class PostedDuels : public testing::Test {
 protected:
  // Whether a duel can be accepted depends on what its author is doing. The player must be
  // connected, because the entry that Find returns is written to at once.
  void Does(const RawPlayer& who, Doing what) {
    servers.loop.Do([&] { servers.game.Find(who.id)->doing = static_cast<int>(what); });
  }
  // Returns the id by which the duel is read, accepted and taken down. The words come last, so
  // most callers can leave them out.
  static std::string Post(RawPlayer& who, int* errcode = nullptr, const char* words = "Who dares?") {
    request1950 offer;
    offer.set_status(1);
    offer.set_battetype(3);
    offer.set_content(words);
    who.Send(1950, offer);
    return who.Get<response1950>(1950, errcode).tweetid();
  }
  // Returns the error code itself, 0 for success, as the tests care about nothing else in the
  // reply. The request has to name the author beside the post.
  int Accept(RawPlayer& who, const RawPlayer& author, const std::string& id) {
    request1951 answer;
    answer.set_tweetid(id);
    answer.set_publisherid(author.id);
    answer.set_status(1);
    who.Send(1951, answer);
    int errcode = 0;
    who.Get<response1951>(1951, &errcode);
    return errcode;
  }
  /// As anybody reads it.
  static FightingADuel Read(RawPlayer& reader, const std::string& id) {
    // Fetches the page anew on each call. UnpackTo is false for posts of another type, which are
    // passed over. If the duel is not on the page, the result is an empty message whose status is
    // none of the values above.
    request1933 world;
    world.set_cricletype(WORLDCHANNEL);
    reader.Send(1933, world);
    const auto page = reader.Get<response1933>(1933);
    FightingADuel duel;
    for (const auto& post : page.tweets())
      if (post.UnpackTo(&duel) && duel.tweetid() == id) return duel;
    return {};
  }

  Sandbox servers{{.data = GameStage::Data()}};
};

TEST_F(PostedDuels, AreFoughtWatchedAndSeenAgainThroughLostConnections) {
  // Held by pointer, so that the test can drop their connections and log them in again; Carl stays
  // throughout.
  auto anna = std::make_unique<RawPlayer>(servers, "anna"), ben = std::make_unique<RawPlayer>(servers, "ben");
  RawPlayer carl(servers, "carl");
  for (RawPlayer* each : {anna.get(), ben.get(), &carl}) each->Get<response1002>(1002);
  const std::string id = Post(*anna);
  int errcode = 0;
  Post(*anna, &errcode);
  EXPECT_EQ(errcode, kStale) << "one at a time";
  // Closes the old connection first. Assigning the new player directly would build it while the
  // old one was still connected.
  anna = nullptr;
  anna = std::make_unique<RawPlayer>(servers, "anna", 2);
  EXPECT_TRUE(anna->Get<response1002>(1002).pyr().duels().empty()) << "her client would take it down";
  EXPECT_EQ(anna->Get<response1950>(1950).tweetid(), id) << "also when she has not heard the first reply";
  EXPECT_EQ(Read(carl, id).status(), kWaits);

  // She cannot accept her own duel.
  EXPECT_EQ(Accept(*anna, *anna, id), kStale);
  Does(*anna, Doing::Shop);
  EXPECT_EQ(Accept(*ben, *anna, id), kStale) << "nobody is called away from the till";
  Does(*anna, Doing::StandardModeIdle);  // in the lobby
  // Costume numbers follow from the hero: 1001 wears 10011. The lineup can thus be checked without
  // knowing which heroes were chosen.
  const auto costume = [](int hero) { return hero * 10 + 1; };
  servers.loop.Do([&] {
    for (Role& role : *servers.accounts.Find(anna->id)->player->mutable_roles())
      role.set_skin(costume(role.rolecfgid()));
  });
  EXPECT_EQ(Accept(*ben, *anna, id), 0);
  EXPECT_EQ(anna->Get<response1952>(1952).tweetid(), id);
  const std::string battle = anna->Get<response1111>(1111).battleid();
  ben = nullptr;
  ben = std::make_unique<RawPlayer>(servers, "ben", 2);
  // He has not read his own 1111 before the break, and must be led back into the same battle
  // instead of a new one.
  EXPECT_EQ(ben->Get<response1111>(1111).battleid(), battle);
  EXPECT_EQ(Accept(carl, *anna, id), kStale) << "taken";

  const FightingADuel running = Read(carl, id);
  EXPECT_EQ(running.status(), kRuns);
  EXPECT_EQ(running.reviewernickname(), "ben");
  EXPECT_EQ(running.reviewerlineup_size(), 4);
  for (const ShowLineupMember& hero : running.publisherlineup())
    EXPECT_EQ(hero.skin(), costume(hero.rolecfgid())) << "as he was dressed";
  // A spectator names the player and not the battle, and is answered with the same 1111 that the
  // fighters get.
  request1130 look;
  look.set_lookuserid(anna->id);
  look.set_ty(1);
  carl.Send(1130, look);
  EXPECT_EQ(carl.Get<response1111>(1111).battleid(), battle);

  request1113 give_up;
  give_up.set_op(1);
  anna->Send(1113, give_up);
  EXPECT_TRUE(ben->Get<response1920>(1920).battleresult());
  // The status may not have changed yet when the result is out, so the page is read up to 100 more
  // times. Each reading waits for its reply, which gives the server time.
  FightingADuel over = Read(carl, id);
  for (int i = 0; i < 100 && over.status() != kOver; ++i)
    over = Read(carl, id);  // the film is kept a little later
  EXPECT_EQ(over.status(), kOver);
  EXPECT_EQ(over.winner(), ben->id);

  request1938 code;
  code.set_userid(ben->id);
  code.set_battleid(over.tvid());
  carl.Send(1938, code);
  // The recording is told from the side of the player who was asked for: Ben comes first here,
  // although Anna posted the duel.
  EXPECT_EQ(carl.Get<response1938>(1938).fightinfo().publisherid(), ben->id);
  request1140 again;
  // A longer battle id that ends with the same tvid has to lead to the same recording.
  again.set_battleid("7_123_" + over.tvid());
  carl.Send(1140, again);
  EXPECT_EQ(carl.Get<response1140>(1140).winteamid(), ben->id);
  request1931 share;
  share.set_tweet("That was close.");
  share.set_tweettype(BATTLE);
  share.set_userid(anna->id);
  share.set_battleid(over.tvid());
  ben->Send(1931, share);
  Tweet post;
  ASSERT_TRUE(ben->Get<response1934>(1934).tweet().UnpackTo(&post));
  EXPECT_EQ(post.battlemsgs().winner(), ben->id);

  // Empties the battle records of both players. The code must go on working, so the recording
  // cannot depend on those lists.
  servers.loop.Do([&] {  // they have fought many others since
    for (const int user : {anna->id, ben->id}) servers.accounts.Find(user)->player->clear_brs();
  });
  code.set_userid(anna->id);
  carl.Send(1938, code);
  const FightingADuel old = carl.Get<response1938>(1938).fightinfo();
  EXPECT_EQ(old.nickname() + " and " + old.reviewernickname(), "anna and ben");
}

TEST_F(PostedDuels, ThereIsOneToAcceptOneToWatchAndOneToSeeAgainOnTheFirstEvening) {
  RawPlayer anna(servers, "anna");
  // A multiset, so that two duels of the same status would be noticed.
  std::multiset<int> duels;
  for (const bool is_first : {true, false}) {
    if (!is_first) anna.Settle();  // they begin once she has read of them
    request1933 world;
    world.set_cricletype(WORLDCHANNEL);
    anna.Send(1933, world);
    const auto page = anna.Get<response1933>(1933);
    // Only the second reading counts. The first is there to set the duels going, and Settle gives
    // them time to begin.
    duels.clear();
    FightingADuel duel;
    for (const auto& post : page.tweets())
      if (post.UnpackTo(&duel)) duels.insert(duel.status());
  }
  EXPECT_EQ(duels, (std::multiset<int>{kWaits, kRuns, kOver}));
}

TEST_F(PostedDuels, SomebodyWhoLivesHereComesToALonelyPlayer) {
  RawPlayer anna(servers, "anna");
  anna.Get<response1002>(1002);
  Does(anna, Doing::ArenaIdle);
  Post(anna);
  servers.loop.Do([&] { servers.clock.Advance(60); });
  // The underscore comes from protobuf, because friend is a C++ keyword.
  const int rival = anna.Get<response1952>(1952).friend_().friendid();
  // Nobody else is logged in, so the one who accepts must be one of the server's own people.
  EXPECT_TRUE(Accounts::IsPerson(rival));
  EXPECT_FALSE(anna.Get<response1111>(1111).battleid().empty());
}

TEST_F(PostedDuels, WhatTheClientProposesToWriteIsReadInEveryLanguage) {
  RawPlayer anna(servers, "anna");
  // The server knows this Chinese sentence as one of the client's own and shows the reader an
  // English one in its place.
  const std::string id = Post(anna, nullptr, "来一场“好友对战·公平赛”吧，谁敢上台？");
  EXPECT_EQ(Read(anna, id).content(), "Who dares to join me? (Friendly: Fair Play)");
}

TEST_F(PostedDuels, WhatWasLeftOpenIsKnownToTheNextLogin) {
  auto anna = std::make_unique<RawPlayer>(servers, "anna");
  const std::string id = Post(*anna);
  anna = nullptr;
  // An ordinary login, unlike the reconnection above: here the open duel does come with the
  // player's data, and can be taken down by its id.
  RawPlayer again(servers, "anna");
  ASSERT_EQ(again.Get<response1002>(1002).pyr().duels_size(), 1);
  request1955 down;
  down.set_tweetid(id);
  again.Send(1955, down);
  EXPECT_EQ(again.Get<response1955>(1955).tweetid(), id);
  // The post is gone from the page, so Read gives back its empty message.
  EXPECT_EQ(Read(again, id).tweetid(), "");
}

TEST(RichPlayer, HasRecordsThatCanBeWatched) {
  Sandbox rich{{.data = GameStage::Data(), .rich = {"Rich"}}};
  // Counts the records that have no recording yet, on the loop, because the server may still be
  // filling them in.
  const auto unseen = [&] {
    return rich.loop.Do([&] {
      return std::ranges::count(rich.accounts.Find("Rich")->player->brs(), "", &BattleRecord::tvid);
    });
  };
  // The recordings are made after the start, so the test asks again until none is lacking or its
  // patience ends. The check after it then fails with the number still open.
  const auto end = std::chrono::steady_clock::now() + kPatience;
  while (unseen() > 0 && std::chrono::steady_clock::now() < end) std::this_thread::yield();
  EXPECT_EQ(unseen(), 0);
}

}  // namespace
}  // namespace sandbox
