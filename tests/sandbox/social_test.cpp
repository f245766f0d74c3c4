/*
 * Lets several clients and the sandbox's own people follow, visit, applaud and answer each other,
 * and checks what each side is told. Ask covers a request and its direct answer; news that reaches
 * others, or comes later, is fetched with Get under its own number. Advance moves the clock on
 * which the sandbox's people act, and loop.Do reaches into accounts to prepare or inspect what no
 * message shows. One test opens the same folder twice to see what a restart makes of saved posts.
 */
#include <google/protobuf/any.pb.h>

#include <algorithm>
#include <filesystem>
#include <string>
#include <tuple>
#include <vector>

#include "net/client_socket.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/matches/battles.h"
#include "sandbox/people/people.h"
#include "sandbox/people/posts.h"
#include "sandbox/player/career.h"
#include "sandbox/state.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

// The clients are locals of the tests, so they are gone before the sandbox they are connected to.
class AmongOthers : public testing::Test {
 protected:
  // A different error code is reported as a failure, but the reply is still returned and the test
  // goes on. A refusal is tested by passing the code it should give.
  template <class Reply, class Request>
  static Reply Ask(RawPlayer& player, int number, const Request& request, int errcode = 0) {
    int given = 0;
    player.Send(number, request);
    // Takes the oldest message of this number, so none may be left unread from before, or it would
    // pass for the answer.
    Reply reply = player.Get<Reply>(number, &given);
    EXPECT_EQ(given, errcode) << number;
    return reply;
  }
  // Gives an empty post for an empty list, and also when the first entry is of another type, since
  // UnpackTo then leaves post as it was.
  static Tweet First(const google::protobuf::RepeatedPtrField<google::protobuf::Any>& posts) {
    Tweet post;
    if (!posts.empty()) posts[0].UnpackTo(&post);
    return post;
  }
  // Goes in one leap and doesn't wait for what comes of it; the tests do that themselves.
  void Advance(int seconds) {
    servers.loop.Do([&] { servers.clock.Advance(seconds); });
  }

  Sandbox servers{{.data = GameStage::Data()}};
};

TEST_F(AmongOthers, WhoCameWhileOneWasAwayIsMarkedUntilTheListIsRead) {
  auto anna = std::make_unique<RawPlayer>(servers, "anna");
  RawPlayer ben(servers, "ben");
  request1972 visitors;
  visitors.set_type(4);
  // Reads the list once before anybody has come, so that only the visit below can be new to her.
  Ask<response1972>(*anna, 1972, visitors);
  // Kept because the client is destroyed on the next line, while ben still needs her id.
  const int me = anna->id;
  anna = nullptr;
  Advance(5);
  request1608 visit;
  visit.set_userid(me);
  ben.Send(1608, visit);
  ben.Send(1608, visit);
  // Waits until the server has worked through both visits, for their answers are not fetched.
  ben.Settle();
  const auto marks = [&] {
    // Signs her in afresh, as the marks are looked for after a login. The new client is made
    // before the assignment lets go of the old one.
    anna = std::make_unique<RawPlayer>(servers, "anna");
    anna->Settle();
    int count = 0;
    while (anna->Heard(1973)) count += anna->Get<response1973>(1973).type() == 4;
    return count;
  };
  EXPECT_EQ(marks(), 1) << "he has come twice, but he is one";
  EXPECT_EQ(marks(), 1) << "and still unseen";
  Advance(5);
  // Reading the list is what takes the mark away: the next login brings none.
  EXPECT_EQ(Ask<response1972>(*anna, 1972, visitors).socialbeings(0).friendid(), ben.id);
  EXPECT_EQ(marks(), 0);
}

TEST_F(AmongOthers, BothSidesHearOfAFollowerAndPeopleFollowBack) {
  RawPlayer anna(servers, "anna"), ben(servers, "ben");
  ben.Get<response1002>(1002);
  request1902 follow;
  follow.add_friendids(ben.id);
  EXPECT_EQ(Ask<response1902>(anna, 1902, follow).status(), 1);
  const FriendOpt mine = anna.Get<response1910>(1910).friends(0),
                  his = ben.Get<response1910>(1910).friends(0);
  // The first number tells the sides apart: 1 for her who follows, 2 for him who is followed. The
  // last is 1 while only she follows, 3 as he sees it, and 2 further down, when a person has
  // followed her back.
  EXPECT_EQ(std::tuple(mine.ty(), mine.opt(), mine.friend_().followstat()), std::tuple(1, 1, 1));
  EXPECT_EQ(std::tuple(his.ty(), his.opt(), his.friend_().followstat()), std::tuple(2, 1, 3));
  EXPECT_EQ(his.friend_().name(), "anna");
  EXPECT_EQ(Ask<response1902>(anna, 1902, follow).status(), 2) << "already";

  request1975 applause;  // for no battle
  applause.set_userid(ben.id);
  Ask<response1975>(anna, 1975, applause, kGone);

  request1972 fans;
  fans.set_type(2);
  const response1972 list = Ask<response1972>(ben, 1972, fans);
  EXPECT_EQ(std::ranges::count(list.socialbeings(), anna.id, &Friend::friendid), 1);
  request1903 unfollow;
  unfollow.set_friendid(ben.id);
  Ask<response1903>(anna, 1903, unfollow);
  // Both sides hear of the end as well, with 2 where 1 stood for the beginning.
  EXPECT_EQ(anna.Get<response1910>(1910).friends(0).opt(), 2);
  EXPECT_EQ(ben.Get<response1910>(1910).friends(0).opt(), 2);

  constexpr int kPerson = Accounts::kFirstPerson + 8;  // one who has not taken notice of her
  // Replaces the entry in the request; adding one would ask for ben again.
  follow.set_friendids(0, kPerson);
  Ask<response1902>(anna, 1902, follow);
  // Takes the news of her own step out of the queue. Otherwise the check below would read it and
  // find 1, not 2.
  anna.Get<response1910>(1910);
  Advance(4);
  EXPECT_EQ(anna.Get<response1910>(1910).friends(0).friend_().followstat(), 2);
  RawPlayer again(servers, "anna");
  // Ben was given up, so the person is the first friend that her next login lists.
  EXPECT_EQ(again.Get<response1002>(1002).pyr().friends(0).friendid(), kPerson);
}

TEST_F(AmongOthers, WhatPeopleDoIsToldAsSoonAsTheyDoSomethingElse) {
  constexpr int kTurn = 300, kPerson = Accounts::kFirstPerson, kOther = kPerson + 1;
  RawPlayer anna(servers, "anna");
  request1902 follow;
  follow.add_friendids(kPerson);
  Ask<response1902>(anna, 1902, follow);
  // Nothing told yet. The value is kept from turn to turn, so a person who goes on doing the same
  // needs no new message.
  int told = -1;
  const auto is_told = [&] {
    // Settles once, then reads news until none is left. Others are told of too, so only the last
    // word about this person is kept.
    for (anna.Settle(); anna.Heard(1971);)
      if (const auto news = anna.Get<response1971>(1971); news.userid() == kPerson) told = news.status();
    return told == servers.loop.Do([&] { return DoingOf(servers, kPerson); });
  };
  for (int turn = 0; turn < 4; ++turn) {
    // Goes to the first second of the next turn, wherever the clock stands: at 40 seconds into a
    // turn it advances 261, at 0 it advances 301.
    servers.loop.Do([&] { servers.clock.Advance(kTurn + 1 - servers.clock.Now() % kTurn); });
    EXPECT_TRUE(is_told()) << told;
  }
  // The clock stays where it is, so if his doing changes now, it is because of the battle.
  servers.loop.Do(
      [&] { servers.battles->Open({GuestAs(servers, kPerson), GuestAs(servers, kOther)}, kStandard); });
  EXPECT_TRUE(is_told()) << "he plays";
  // Again without moving the clock: the battle ends within this call.
  servers.loop.Do([&] { Battles::RoomPtr(servers.battles->Find(kPerson)->room)->PlayOut(); });
  EXPECT_TRUE(is_told()) << "it is over";
  Advance(kTurn + 1);
  EXPECT_TRUE(is_told());
}

TEST_F(AmongOthers, VisitorsAreSeenInWhatTheyDoAndSay) {
  RawPlayer anna(servers, "anna"), ben(servers, "ben");
  ben.Get<response1002>(1002);
  request1608 visit;
  visit.set_userid(ben.id);
  // The visit is the only tie between the two, as neither follows the other.
  Ask<response1608>(anna, 1608, visit);
  ben.Settle();
  // Drops what the visit itself has brought him, so that the messages below come from what she
  // does next.
  ben.Forget();
  request1606 words;
  words.set_sign("Break a leg");
  anna.Send(1606, words);
  EXPECT_EQ(ben.Get<response1970>(1970).socialbeings(0).sign(), "Break a leg");
  request1605 shops;
  shops.set_ty(15);
  anna.Send(1605, shops);
  EXPECT_EQ(ben.Get<response1971>(1971).userid(), anna.id);
}

TEST_F(AmongOthers, AnOfferOfCardsStandsOnceWhomeverOneFollows) {
  const std::filesystem::path folder = testing::TempDir() + "twins";
  // Accounts left by an earlier run would bring posts and follows of their own.
  std::filesystem::remove_all(folder);
  const auto offers = [](RawPlayer& reader) {
    request1933 page;
    page.set_cricletype(FRIEND);
    const auto posts = Ask<response1933>(reader, 1933, page).tweets();
    std::vector<std::string> ids;
    SwapInfo offer;
    // Posts of other kinds don't unpack as an exchange and are passed over. An offer that stands
    // twice is listed twice, which is what the comparisons rely on.
    for (const auto& post : posts)
      if (post.UnpackTo(&offer)) ids.push_back(offer.tweetid());
    // Only which offers there are matters, not their order on the page.
    std::ranges::sort(ids);
    return ids;
  };
  // Lives outside the block, to be compared with what the second sandbox shows.
  std::vector<std::string> first;
  {
    Sandbox house({.data = GameStage::Data(), .accounts = folder});
    RawPlayer anna(house, "anna");
    anna.Get<response1002>(1002);
    // She follows one more person in each round, written straight into her record. The offers seen
    // first are the measure, and no later person may add to them.
    for (int person = Accounts::kFirstPerson; person < Accounts::kFirstPerson + 4; ++person) {
      house.loop.Do([&] {
        Change::Make(house, anna.id,
                     [&](Change& change) { (*change.saved.mutable_follows())[person].set_since(1); });
      });
      if (first.empty()) first = offers(anna);
      EXPECT_EQ(offers(anna), first) << person;
    }
    ASSERT_FALSE(first.empty());
    // Older servers published it again.
    house.loop.Do([&] {
      // Puts a second copy of the first offer among the posts of the next person, whom she follows
      // too, so she sees one more than before.
      Change::Make(house, Accounts::kFirstPerson + 1, [&](Change& change) {
        Publish(change, *FindPost(change, Accounts::kFirstPerson, first[0]));
      });
    });
    EXPECT_EQ(offers(anna).size(), first.size() + 1);
  }
  // The first sandbox is closed by now, so this one has only the folder to read from. The copy
  // must be gone, and nothing else with it.
  Sandbox house({.data = GameStage::Data(), .accounts = folder});
  RawPlayer anna(house, "anna");
  EXPECT_EQ(offers(anna), first);
}

TEST_F(AmongOthers, APostFindsApplauseAndAnAnswerInTheReadersLanguage) {
  RawPlayer anna(servers, "anna"), li(servers, "li");
  li.Get<response1002>(1002);
  request1011 language;
  language.set_languagestr("ChineseSimplified");
  li.Send(1011, language);
  // Waiting for this also makes sure that the language is set before li reads anything.
  EXPECT_EQ(li.Get<response1970>(1970).socialbeings(0).name(), "奥拉·芬奇");
  request1933 world;
  world.set_cricletype(WORLDCHANNEL);
  const Tweet english = First(Ask<response1933>(anna, 1933, world).tweets());
  const Tweet chinese = First(Ask<response1933>(li, 1933, world).tweets());
  EXPECT_EQ(english.tweetid(), chinese.tweetid());
  // In UTF-8 a byte below 128 is a plain ASCII letter, and one from 128 on belongs to a longer
  // character, such as a Chinese one. The cast is needed because char may be signed and such a
  // byte negative.
  EXPECT_LT(static_cast<unsigned char>(english.content()[0]), 128);
  EXPECT_GE(static_cast<unsigned char>(chinese.content()[0]), 128);

  request1608 orla;
  orla.set_userid(Accounts::kFirstPerson);
  EXPECT_EQ(Ask<response1608>(anna, 1608, orla).nickname(), "Orla Finch");
  const auto profile = Ask<response1608>(li, 1608, orla);
  EXPECT_EQ(profile.nickname(), "奥拉·芬奇");
  EXPECT_GE(static_cast<unsigned char>(profile.sign()[0]), 128) << profile.sign();
  request1617 names;
  names.add_userid(Accounts::kFirstPerson);
  EXPECT_EQ(Ask<response1617>(li, 1617, names).nickname(), "奥拉·芬奇");
  request1957 joins;
  joins.set_upuserid(Accounts::kFirstPerson);
  EXPECT_EQ(Ask<response1957>(li, 1957, joins).up().username(), "奥拉·芬奇");

  request1931 words;
  // Without any words the post is refused, and so is one of 201 characters.
  Ask<response1931>(anna, 1931, words, kStale);
  words.set_tweet(std::string(201, 'x'));
  Ask<response1931>(anna, 1931, words, kStale);
  words.set_tweet("Curtain up!");
  Ask<response1931>(anna, 1931, words);
  Tweet post;
  ASSERT_TRUE(anna.Get<response1934>(1934).tweet().UnpackTo(&post));
  EXPECT_EQ(post.nickname(), "anna");
  EXPECT_EQ(First(Ask<response1933>(li, 1933, world).tweets()).content(), "Curtain up!");

  request1939 applause;
  applause.set_userid(anna.id);
  applause.set_tweetid(post.tweetid());
  Ask<response1939>(li, 1939, applause);
  Ask<response1939>(li, 1939, applause, kStale);
  Advance(20);
  // Copied, because post is overwritten below by every change that is unpacked, also by those of
  // other posts.
  const std::string id = post.tweetid();
  for (int changes = 0; changes < 3;)  // others change, too
    changes += anna.Get<response1935>(1935).tweet().UnpackTo(&post) && post.tweetid() == id;
  // One from li and one from somebody of the sandbox, who also wrote the answer in the 20 seconds.
  // With li's applause these are the three changes awaited above.
  EXPECT_EQ(post.likes_size(), 2);
  ASSERT_EQ(post.replys_size(), 1);
  EXPECT_FALSE(post.replys(0).nickname().empty());

  request1936 down;
  down.set_tweetid(post.tweetid());
  // Only who wrote it can take it down; for li it is as if it weren't there.
  Ask<response1936>(li, 1936, down, kGone);
  Ask<response1936>(anna, 1936, down);
  EXPECT_NE(First(Ask<response1933>(li, 1933, world).tweets()).content(), "Curtain up!");
  // The post is gone by now, but both its likes still count for her, and the one given still
  // counts for li.
  servers.loop.Do([&] {
    const auto career = [&](int user) { return CareerOf(servers, *servers.accounts.Find(user)->saved); };
    EXPECT_EQ(career(anna.id).socialstats().tweetlikes(), 2) << "careers outlast posts";
    EXPECT_EQ(career(li.id).socialstats().givelikes(), 1);
  });
}

TEST_F(AmongOthers, WhoSaysItAgainAfterALostAnswerHasSaidItOnce) {
  request1931 words;
  words.set_tweet("Curtain up!");
  request1933 page;
  page.set_cricletype(WORLDCHANNEL);
  // Posts the words and counts how often they stand on the world page. The request is answered
  // with 0 whether or not it adds a post, so the count alone tells.
  const auto say = [&](RawPlayer& anna) {
    Ask<response1931>(anna, 1931, words);
    const auto shown = Ask<response1933>(anna, 1933, page);
    int said = 0;
    Tweet post;
    for (const auto& each : shown.tweets()) said += each.UnpackTo(&post) && post.content() == words.tweet();
    return said;
  };
  RawPlayer anna(servers, "anna");
  anna.Get<response1002>(1002);
  Advance(2);
  EXPECT_EQ(say(anna), 1);
  EXPECT_EQ(say(anna), 2) << "he means it";
  Advance(1);
  RawPlayer back(servers, "anna");
  back.Get<response1002>(1002);
  // The same words one second later over a new connection are taken for a repetition, so the count
  // stays at 2, unlike above, where she repeated them on one connection.
  EXPECT_EQ(say(back), 2);
  Tweet post;
  ASSERT_TRUE(back.Get<response1934>(1934).tweet().UnpackTo(&post)) << "it comes into her lists";

  request1932 answer;
  answer.set_tweetid(post.tweetid());
  answer.set_publisherid(back.id);
  answer.set_content("And again!");
  Ask<response1932>(back, 1932, answer);
  Advance(1);
  RawPlayer again(servers, "anna");
  again.Get<response1002>(1002);
  // The same holds for an answer that is sent again after a new login: the post keeps one.
  Ask<response1932>(again, 1932, answer);
  ASSERT_TRUE(again.Get<response1935>(1935).tweet().UnpackTo(&post));
  EXPECT_EQ(post.replys_size(), 1);
  // After a minute the same words are a new post, though this connection has not posted before.
  Advance(60);
  EXPECT_EQ(say(again), 3);
}

TEST_F(AmongOthers, AnAnswerToTheCompanyNamesWhomItAnswers) {
  RawPlayer anna(servers, "anna");
  anna.Get<response1002>(1002);
  request1933 page;
  page.set_cricletype(OFFICE);
  OfficeTweet post;
  // Fetches the page anew and overwrites post, so the checks after the answer see what the server
  // shows then.
  const auto look = [&] { return Ask<response1933>(anna, 1933, page).tweets(0).UnpackTo(&post); };
  ASSERT_TRUE(look());
  request1932 answer;
  answer.set_tweetid(post.tweetid());
  answer.set_publisherid(post.publisherid());
  answer.set_atid(kCompany + 2);
  answer.set_content("Me too!");
  Ask<response1932>(anna, 1932, answer);
  ASSERT_TRUE(look());
  EXPECT_EQ(post.replys(0).atid(), kCompany + 2);
  // She has chosen no language, so the name is expected in English.
  EXPECT_EQ(post.replys(0).atnickname(),
            servers.loop.Do([&] { return servers.tables.Text("Hero_1009_hero_name").en; }));
}

TEST_F(AmongOthers, HoweverManyFollowHimHeCanSignIn) {
  constexpr int kCrowd = 150;
  int latest = 0;
  servers.loop.Do([&] {
    const int anna = servers.accounts.Enter("anna").player->actinfo().userid();
    // Capitals make no difference to who somebody is: a second account would leave the fans with
    // the wrong one.
    EXPECT_EQ(servers.accounts.Enter("Anna").player->actinfo().userid(), anna) << "not somebody new";
    for (int i = 0; i < kCrowd; ++i) {
      const Accounts::Account& fan = servers.accounts.Enter("fan " + std::to_string(i));
      (*fan.saved->mutable_follows())[anna].set_since(i + 1);
      // Follow times run from 1 to 150, so the last fan made is the latest and has to head the
      // list.
      latest = fan.player->actinfo().userid();
    }
  });
  RawPlayer anna(servers, "anna");
  const auto fans = anna.Get<response1002>(1002).pyr().applyfriends();
  // The login carries only part of the crowd, to stay small; the count of the full list is asked
  // for separately.
  EXPECT_LT(fans.size(), kCrowd);
  EXPECT_EQ(fans[0].friendid(), latest);
  request1972 all;
  all.set_type(2);
  EXPECT_GE(Ask<response1972>(anna, 1972, all).count(), kCrowd) << "his list knows them all";
}

/// Whoever got a longer message would lose his line, and again as soon as he is back.
TEST_F(AmongOthers, HoweverManyAnswerTheCompanyItsPageReachesItsReaders) {
  servers.loop.Do([&] {
    for (const char* name : {"eve", "ed", "al"})
      for (const Post& post : CompanyPosts(servers))
        for (int i = 0; i < kMostAnswers; ++i) {
          // Written straight into the record, as many for each post and each of the three names as
          // kMostAnswers allows.
          Reply& answer = *(*servers.accounts.Enter(name).saved->mutable_company())[IdOf(post)].add_answers();
          answer.set_reviewercontent(std::string(600, 'x'));  // 200 characters of three bytes
          answer.set_time(i);
        }
  });
  RawPlayer anna(servers, "anna");
  request1933 page;
  page.set_cricletype(OFFICE);
  const auto told = Ask<response1933>(anna, 1933, page);
  // The whole reply has to fit into the buffer with which a client receives.
  EXPECT_LT(told.ByteSizeLong(), Game::ClientSocket::RECV_BUFFER_SIZE);
  OfficeTweet post;
  ASSERT_TRUE(told.tweets(0).UnpackTo(&post));
  // Times run from 0 to kMostAnswers - 1, so the last answer shown must carry the highest: what is
  // cut is cut from the older ones.
  EXPECT_EQ(post.replys().rbegin()->time(), kMostAnswers - 1) << "the latest are there";
}

}  // namespace
}  // namespace sandbox
