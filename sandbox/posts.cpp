/*
 * Keeps players' posts, with their answers and applause, in the account of each author, and serves
 * the requests to list, write, answer, applaud and remove them. Each handler stands next to an
 * Answers constant that pairs it with its request number. Handlers find a stored post with
 * FindPost, change it in place and send out copies made by Shown, which adds current names and the
 * reader's wording. The people who live here have no process of their own: their posts are made up
 * when somebody opens a page, and their reactions come from timers set by Write.
 */
#include "sandbox/posts.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>
#include <vector>

#include "foundation/utility.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/state.pb.h"
#include "sandbox/swaps.h"
#include "sandbox/words.h"

// What players tell each other. Those who live here write every few minutes, and read what others write.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kSecondsBetweenPosts = 240;
constexpr int kPage = 10;
constexpr int kKept = 20;      // of each player
constexpr int kApplauded = 6;  // conType of Cfg_Task_Json

constexpr Words kPosts[] = {
    {"十连胜！猫头鹰还欠我一枚硬币。", "Ten wins in a row! The owl owes me a coin."},
    {"今晚一起排位吗？我带了新折好的鹤。", "Ranked play tonight, anyone? I've folded a new crane."},
    {"还有谁把两枚硬币留到最后一回合？", "Who else keeps two coins for the last turn?"},
    {"第一次七连胜，手都在抖。", "My first seven in a row. My hands are still shaking."},
    {"头盔一年只摘一次，就是今天。", "The helmet comes off once a year. Today was the day."},
    {"灯笼补好了，欢迎来台前坐坐。", "The lanterns are mended. Come and sit by the stage."},
    {"第十一场输了。第十一场不提也罢。", "Lost the eleventh. We don't talk about the eleventh."},
    {"先举盾，再提问。", "Shield first, questions later."},
    {"求教：对面全是法师怎么办？", "Help: what does one do against nothing but mages?"},
    {"今晚前排太棒了。谢谢你们，不管你们是谁！",
     "The front row was magnificent. Thank you, whoever you are!"},
    {"收藏差最后一张银卡，谁愿意换？", "One silver card to go. Would anybody swap?"},
    {"新阵容，老毛病：紧张。祝我手气好。", "New lineup, old nerves. Wish me a good hand."}};
const Sayings kTheirPosts(kPosts);

constexpr Words kAnswers[] = {{"说得好！", "Well said!"},
                              {"坐后排的也听见了。", "We heard you in the back row."},
                              {"下一场我请喝茶。", "Tea is on me after the next one."},
                              {"抄进我的剧本里了。", "That goes into my prompt book."}};
const Sayings kTheirAnswers(kAnswers);

int UserOf(const Accounts::Account& account) {
  return account.player->actinfo().userid();
}

/// Of somebody who may have left since.
template <class Record>
void SignAs(const Accounts::Account* author, Record& record) {
  // Without an account the record keeps whatever name and picture it already has.
  if (!author) return;
  record.set_nickname(author->player->actinfo().nickname());
  record.set_avatar(author->player->baseinfo().avatar());
}

int AuthorOf(const Post& post) {
  return With(post, [](const auto& record) { return record.publisherid(); });
}
int TimeOf(const Post& post) {
  return With(post, [](const auto& record) { return record.time(); });
}

void Answer(Change& change, Post& post, const std::string& words, int whom = 0) {
  Reply& answer = *With(post, [](auto& record) {
    constexpr int kMostAnswers = 100;  // the page that lists it must reach its readers
    // The oldest answer makes room for the new one, so the list stays at 100.
    if (record.replys_size() >= kMostAnswers) record.mutable_replys()->DeleteSubrange(0, 1);
    return record.add_replys();
  });
  answer.set_replyid(IdOf(post) + "_" + std::to_string(change.servers.clock.NowMs()));
  answer.set_time(change.Now());
  answer.set_reviewerid(change.player.actinfo().userid());
  answer.set_reviewercontent(words);
  // Naming nobody, or somebody who is gone, still leaves a complete answer, only without an
  // addressee. The addressee's name is stored as it is now; Shown does not renew it.
  const Accounts::Account* addressee = whom ? change.servers.accounts.Find(whom) : nullptr;
  if (!addressee) return;
  answer.set_atid(whom);
  answer.set_atnickname(addressee->player->actinfo().nickname());
}

// ---- Those who live here ----

/// Whatever they would have written by now.
void LetPeopleWrite(Change& change) {
  std::vector<int> people;
  for (const Accounts::Account* account : change.servers.accounts.All())
    if (Accounts::IsPerson(UserOf(*account))) people.push_back(UserOf(*account));
  if (people.empty()) return;
  constexpr int kWritten = std::size(kPosts);
  const int newest = change.Now() / kSecondsBetweenPosts;
  // Time is cut into slots of 240 seconds, and the last twelve, 48 minutes, are gone through. At
  // time 2400000 the newest slot is 10000: it gets text 10000 % 12 = 4, and among seven people
  // author 50000 % 7 = 6. Since the id comes from author and slot, a second visit finds the post
  // and skips it.
  for (int number = newest - kWritten + 1; number <= newest; ++number) {
    const int author = people[static_cast<size_t>(number) * 5 % people.size()];
    const std::string id = std::to_string(author) + "_" + std::to_string(number);
    const auto& written = change.servers.accounts.Find(author)->saved->moments();
    if (std::ranges::count(written, id, IdOf)) continue;
    Post post;
    Tweet& tweet = *post.mutable_tweet();
    tweet.set_tweetid(id);
    tweet.set_time(number * kSecondsBetweenPosts);
    tweet.set_publisherid(author);
    // The English text is stored; Shown asks Sayings for the reader's wording.
    tweet.set_content(kPosts[number % kWritten].english);
    Publish(change.Of(author).saved, std::move(post));
  }
}

/// One of them applauds a new post, then another one answers.
void LetPeopleRead(Sandbox& servers, int author, const std::string& id) {
  constexpr float kUntilApplause = 6, kUntilAnswer = 14;
  constexpr int kPeople = 12;
  const int seed = servers.clock.Now();
  // The timer runs after this request is over, so it copies the id and looks the post up again; if
  // that was taken down meanwhile, nothing happens. Change::Make acts for the chosen person, so
  // change.player in the reaction is that person and not the author.
  const auto react = [&](float seconds, int who, void (*how)(Change&, Post&)) {
    servers.clock.Later(seconds, [=, &servers] {
      Change::Make(servers, Accounts::kFirstPerson + who % kPeople, [&](Change& change) {
        Post* post = FindPost(change, author, id);
        if (!post) return;
        how(change, *post);
        TellChanged(change, *post, WORLDCHANNEL);
      });
    });
  };
  react(kUntilApplause, seed, [](Change& change, Post& post) {
    With(post, [&](auto& record) { record.add_likes(change.player.actinfo().userid()); });
  });
  // An offset of 5 among 12 people makes the second person differ from the first: seed 100 gives
  // places 4 and 9. The answer follows from the post's time, so time 1003 picks the last of the
  // four.
  react(kUntilAnswer, seed + 5, [](Change& change, Post& post) {
    Answer(change, post, kAnswers[static_cast<size_t>(TimeOf(post)) % std::size(kAnswers)].english);
  });
}

// ---- Reading ----

bool IsIn(int circle, const Accounts::Account& author, const SavedAccount& reader) {
  const bool is_mine = UserOf(author) == reader.player().actinfo().userid();
  // Friends means those the reader follows, and himself; they need not follow him. A circle other
  // than these three shows nothing.
  if (circle == FRIEND) return is_mine || reader.follows().contains(UserOf(author));
  return circle == WORLDCHANNEL || (circle == MINE && is_mine);
}

void ShowPage(Change& change, const request1933& request) {
  // New posts are written before the pointers below are collected, because Publish shifts the
  // entries of a list.
  LetPeopleWrite(change);
  if (request.cricletype() == FRIEND) LetPeopleOffer(change);
  std::vector<const Post*> all;
  for (const Accounts::Account* account : change.servers.accounts.All())
    if (IsIn(request.cricletype(), *account, change.saved))
      for (const Post& post : account->saved->moments())
        if (!post.has_swap() || request.cricletype() != WORLDCHANNEL) all.push_back(&post);  // among friends
  // Newest first, and the id settles equal times, so that the order is the same from page to page.
  std::ranges::sort(all, std::greater(),
                    [](const Post* post) { return std::pair(TimeOf(*post), IdOf(*post)); });
  response1933 reply;
  reply.set_page(request.page());
  reply.set_cricletype(request.cricletype());
  reply.set_count(static_cast<int>(all.size()));
  // Pages count from 0, and a negative one is read as 0. With 23 posts, page 2 shows the last
  // three and page 5 is empty, while the count stays 23 on each.
  const size_t from = static_cast<size_t>(std::max(0, request.page())) * kPage;
  for (size_t i = from; i < std::min(from + kPage, all.size()); ++i)
    *reply.add_tweets() = Shown(change.servers, *all[i], change.saved);
  change.Reply(reply);
}
const Answers kShowPage(1933, ShowPage);

// ---- Writing ----

bool IsTooLong(const Change& change, const std::string& words) {
  // Empty words are refused here too; a text of exactly the permitted length passes.
  return words.empty() || Game::Utility::CalculatePlaces(words) >
                              std::atoi(change.tables.Setting("maxCharFriendGroupMoment").c_str());
}

void Write(Change& change, const request1931& request) {
  if (IsTooLong(change, request.tweet())) return change.Fail(kStale);
  const int me = change.player.actinfo().userid();
  Post post;
  Tweet& tweet = *post.mutable_tweet();
  tweet.set_tweetid(std::to_string(me) + "_" + std::to_string(change.servers.clock.NowMs()));
  tweet.set_time(change.Now());
  tweet.set_publisherid(me);
  tweet.set_content(request.tweet());
  // Publish gets a copy, since the post is still needed for the news and the timers below.
  Publish(change.saved, post);
  change.Reply(response1931());
  response1934 news;
  news.set_cricletype(FRIEND);  // the player's client enters it in his other circles by itself
  *news.mutable_tweet() = Shown(change.servers, post, change.saved);
  change.Push(1934, news);
  TellFollowers(change, post);
  LetPeopleRead(change.servers, me, IdOf(post));
}
const Answers kWrite(1931, Write);

void Comment(Change& change, const request1932& request) {
  Post* post = FindPost(change, request.publisherid(), request.tweetid());
  if (!post) return change.Fail(kGone);
  if (IsTooLong(change, request.content())) return change.Fail(kStale);
  Answer(change, *post, request.content(), request.atid());
  response1932 reply;
  reply.set_tweetid(request.tweetid());
  change.Reply(reply);
  TellChanged(change, *post, request.cricletype());
}
const Answers kComment(1932, Comment);

void Applaud(Change& change, const request1939& request) {
  Post* post = FindPost(change, request.userid(), request.tweetid());
  if (!post) return change.Fail(kGone);
  const int me = change.player.actinfo().userid();
  const bool is_new = With(*post, [me](auto& record) {
    // One applause for each player: a second one fails below and does not count towards the task.
    if (std::ranges::count(record.likes(), me)) return false;
    record.add_likes(me);
    return true;
  });
  if (!is_new) return change.Fail(kStale);
  change.Did(kApplauded);
  response1939 reply;
  reply.set_userid(me);
  reply.set_tweetid(request.tweetid());
  reply.set_cricletype(request.cricletype());
  change.Reply(reply);
  TellChanged(change, *post, request.cricletype());
}
const Answers kApplaud(1939, Applaud);

void TakeDown(Change& change, const request1936& request) {
  auto& posts = *change.saved.mutable_moments();
  // Only the player's own list is searched, so the id of somebody else's post ends in kGone.
  const auto post = std::ranges::find(posts, request.tweetid(), IdOf);
  if (post == posts.end()) return change.Fail(kGone);
  posts.erase(post);
  response1936 reply;
  reply.set_cricletype(request.cricletype());
  reply.set_tweetid(request.tweetid());
  change.Reply(reply);
}
const Answers kTakeDown(1936, TakeDown);

/// His own words, or others' under his own post.
void TakeBack(Change& change, const request1937& request) {
  const int me = change.player.actinfo().userid();
  Post* post = FindPost(change, request.publisherid(), request.tweetid());
  if (!post) return change.Fail(kGone);
  auto& answers = *With(*post, [](auto& record) { return record.mutable_replys(); });
  const auto answer = std::ranges::find(answers, request.replyid(), &Reply::replyid);
  // Somebody who may not remove the answer gets the same failure as for one that does not exist.
  if (answer == answers.end() || (answer->reviewerid() != me && AuthorOf(*post) != me))
    return change.Fail(kGone);
  answers.erase(answer);
  response1937 reply;
  reply.set_tweetid(request.tweetid());
  reply.set_replyid(request.replyid());
  reply.set_cricletype(request.cricletype());
  change.Reply(reply);
}
const Answers kTakeBack(1937, TakeBack);

}  // namespace

std::string IdOf(const Post& post) {
  return With(post, [](const auto& record) { return record.tweetid(); });
}

void Publish(SavedAccount& author, Post post) {
  // The new post is added at the end and turned to the front: c, b, a and then d become d, c, b,
  // a. The last entry is thus the one that goes when there are more than kKept. The turn moves
  // contents between entries, so a pointer from FindPost must not be used after it.
  auto& posts = *author.mutable_moments();
  *posts.Add() = std::move(post);
  std::rotate(posts.begin(), posts.end() - 1, posts.end());
  if (posts.size() > kKept) posts.RemoveLast();
}

Post* FindPost(Change& change, int author, const std::string& id) {
  if (!change.servers.accounts.Find(author)) return nullptr;
  // The result points into the saved account, so what a handler does to it is stored.
  auto& posts = *change.Of(author).saved.mutable_moments();
  const auto post = std::ranges::find(posts, id, IdOf);
  return post == posts.end() ? nullptr : &*post;
}

// The post comes by value: names and wording go into the copy, and the stored one stays the same
// for other readers. As names are looked up each time, a new nickname also appears on old posts
// and answers.
google::protobuf::Any Shown(Sandbox& servers, Post post, const SavedAccount& reader) {
  google::protobuf::Any any;
  With(post, [&](auto& record) {
    SignAs(servers.accounts.Find(record.publisherid()), record);
    // Not every kind of post has a text of its own, so this is compiled only for those that do.
    if constexpr (requires { record.content(); }) record.set_content(Sayings::For(record.content(), reader));
    for (Reply& reply : *record.mutable_replys()) {
      SignAs(servers.accounts.Find(reply.reviewerid()), reply);
      reply.set_reviewercontent(Sayings::For(reply.reviewercontent(), reader));
    }
    any.PackFrom(record);
  });
  return any;
}

void TellChanged(Change& change, const Post& post, int circle) {
  const int me = change.player.actinfo().userid(), author = AuthorOf(post);
  // The one who acted and the author each get a copy in their own wording; when they are the same
  // player, one message is enough.
  for (const int reader : {me, author}) {
    response1935 news;
    news.set_cricletype(circle);
    *news.mutable_tweet() = Shown(change.servers, post, change.Of(reader).saved);
    change.Tell(reader, 1935, news);
    if (me == author) break;
  }
}

void TellFollowers(Change& change, const Post& post) {
  const int author = AuthorOf(post);
  for (const auto& session : change.servers.game.Sessions()) {
    // Sessions without an account are passed over. Followers who are not connected find the post
    // when they open the page.
    if (!session->account || !session->account->saved->follows().contains(author)) continue;
    response1934 news;
    news.set_cricletype(FRIEND);
    *news.mutable_tweet() = Shown(change.servers, post, *session->account->saved);
    change.Tell(session->UserId(), 1934, news);
  }
}

void MovePosts(SavedAccount& account) {
  // Old posts go behind those already there, in their old order. The old field is then cleared, so
  // Complete can call this each time without doubling them.
  for (Tweet& old : *account.mutable_posts()) *account.add_moments()->mutable_tweet() = std::move(old);
  account.clear_posts();
}

}  // namespace sandbox
