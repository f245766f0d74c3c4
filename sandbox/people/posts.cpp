/*
 * Stores, shows and changes the posts of players and of those who live here. A post lies in the
 * moments of its author's saved account, newest first, while likes and answers to the company's
 * posts lie in the account of whoever gave them. The handlers look a post up with PostOf or
 * FindPost, check the request, change the saved record, reply, and then send the new state to the
 * sessions through TellChanged, TellNew or Unpublish. Names, pictures and texts are put in by
 * Shown for each reader at the moment of sending, and that touches only a copy.
 */
#include "sandbox/people/posts.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "config/task_tables.h"
#include "foundation/utility.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/offers/tasks.h"
#include "sandbox/people/pages.h"
#include "sandbox/people/swaps.h"
#include "sandbox/people/words.h"
#include "sandbox/state.pb.h"

// What players tell each other. Those who live here write every few minutes, and read what others write.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kPostsPage = 10;
// Publish drops the oldest post beyond these. What one person writes within the window of
// LetPeopleWrite has to fit into his 20, because that function looks for the ids and would write a
// dropped post again.
constexpr int kKept = 100, kKeptOfPeople = 20;  // of each player, and of those who live here

int UserOf(const Accounts::Account& account) {
  return account.player->actinfo().userid();
}

/// Of somebody who may have left since.
template <class Record>
void SignAs(const Accounts::Account* author, const SavedAccount& reader, Record& record) {
  // Without an account the record keeps the name and picture it came with.
  if (!author) return;
  record.set_nickname(Sayings::For(author->player->actinfo().nickname(), reader));
  record.set_avatar(author->player->baseinfo().avatar());
}

/// The one who has answered it.
template <class Record>
void SignAsOther(const Accounts::Account* other, const SavedAccount& reader, Record& record) {
  if (!other) return;
  record.set_reviewernickname(Sayings::For(other->player->actinfo().nickname(), reader));
  record.set_revieweravatar(other->player->baseinfo().avatar());
}

/// As they were called in the battle; where only its post remembers that, as they are today.
void NameBoth(Sandbox& servers, FightingADuel& duel, const SavedAccount& reader) {
  // Names kept with the battle win, even if the player is called something else today. Only an
  // empty name is looked up in the account, and the picture is replaced along with it.
  duel.set_nickname(Sayings::For(duel.nickname(), reader));
  duel.set_reviewernickname(Sayings::For(duel.reviewernickname(), reader));
  if (duel.nickname().empty()) SignAs(servers.accounts.Find(duel.publisherid()), reader, duel);
  if (duel.reviewernickname().empty()) SignAsOther(servers.accounts.Find(duel.reviewerid()), reader, duel);
}

/// One of the company's writers; none when it is somebody else.
const Game::Cfg_OfficialCircle_JsonData* WriterOf(const Tables& tables, int user) {
  // The company's writers have numbers above kCompany, and the rest is the row in the table:
  // kCompany + 3 is row 3.
  return user > kCompany ? tables.Row<Game::Cfg_OfficialCircle_JsonReader>(user - kCompany) : nullptr;
}

Reply NewAnswer(const Change& change, const std::string& post, const std::string& words, int whom) {
  Reply answer;
  answer.set_replyid(post + "_" + std::to_string(change.servers.clock.NowMs()));
  answer.set_time(change.Now());
  answer.set_reviewerid(change.player.actinfo().userid());
  answer.set_reviewercontent(words);
  // An addressee who is neither an account nor a writer is left out, and the answer is saved as
  // one to the post itself.
  if (change.servers.accounts.Find(whom) || WriterOf(change.tables, whom)) answer.set_atid(whom);
  return answer;
}

template <class List>
void Add(List& answers, Reply answer) {
  // A full list loses its oldest answer, at the front, before the new one is added at the end, so
  // it does not grow past kMostAnswers.
  if (answers.size() >= kMostAnswers) answers.DeleteSubrange(0, 1);
  *answers.Add() = std::move(answer);
}

/// Of a player or of the company.
std::optional<Post> PostOf(Change& change, int author, const std::string& id) {
  // The caller gets a copy, good for checks and for sending. Changes have to go through FindPost
  // or the reader's own company entry, and PostOf has to be called again to see them.
  if (author <= kCompany) {
    const Post* post = FindPost(change, author, id);
    return post ? std::optional(*post) : std::nullopt;
  }
  for (Post& post : CompanyPosts(change.servers))
    if (IdOf(post) == id) return std::move(post);
  return std::nullopt;
}

// ---- Reading ----

bool IsIn(int circle, const Accounts::Account& author, const SavedAccount& reader) {
  const int me = reader.player().actinfo().userid();
  // His own posts show in each circle but OFFICE and GUILD. Posts of others show in FRIEND if
  // ReadsOffersOf allows it, in WORLDCHANNEL without condition, and in no other circle.
  if (UserOf(author) == me) return circle != OFFICE && circle != GUILD;
  return circle == FRIEND ? ReadsOffersOf(reader, *author.saved) : circle == WORLDCHANNEL;
}

void ShowPosts(Change& change, const request1933& request) {
  LetPeopleWrite(change);
  if (request.cricletype() == FRIEND && request.page() == 0) change.Untell(1934);  // it is on this page
  if (request.cricletype() == FRIEND) LetPeopleOffer(change);
  LetPeopleDuel(change);
  std::vector<Post> company;
  if (request.cricletype() == OFFICE) company = CompanyPosts(change.servers);
  // These point into company and into the saved accounts. Whatever adds posts has to run before
  // this, as the LetPeople calls above do, since adding or removing one later would leave wrong
  // pointers.
  std::vector<const Post*> all;
  for (const Post& post : company) all.push_back(&post);
  // A post with a swap is shown by the rule for friends even when the world circle is asked for.
  for (const Accounts::Account* account : change.servers.accounts.All())
    if (IsIn(request.cricletype(), *account, change.saved))
      for (const Post& post : account->saved->moments())
        if (!post.has_swap() || IsIn(FRIEND, *account, change.saved)) all.push_back(&post);
  // Newest first. Posts of the same second are ordered by their ids, compared as text, so that the
  // order is the same on each request and pages do not shift.
  std::ranges::sort(all, std::greater(),
                    [](const Post* post) { return std::pair(TimeOf(*post), IdOf(*post)); });
  response1933 reply;
  reply.set_page(request.page());
  reply.set_cricletype(request.cricletype());
  std::vector<std::string> ids;
  // In the order of all, because the entries that TurnTo gives back are used as places in that
  // list.
  for (const Post* post : all) ids.push_back(IdOf(*post));
  const Page page =
      TurnTo(change, "posts " + std::to_string(request.cricletype()), request.page(), kPostsPage, ids);
  reply.set_count(page.count);
  for (const size_t i : page.entries) *reply.add_tweets() = Shown(change.servers, *all[i], change.saved);
  change.Reply(reply);
}
const Answers kShowPosts(1933, ShowPosts);

// ---- Writing ----

/// What he said just before his line was lost: nobody has told him that it arrived, and he says it again.
bool IsRepeated(const Change& change, int said) {
  constexpr int kSoon = 60;
  const Session* session = change.servers.game.Find(change.player.actinfo().userid());
  // Words said at 1000 and again at 1030 are a repetition if his session began at 1010. If it
  // began at 990, he was connected all the time and means to say them twice. From 60 seconds on,
  // the same words count as new.
  return session && said < session->since && change.Now() - said < kSoon;
}

void TellNews(Change& change, const Post& post, const SavedAccount& reader) {
  response1934 news;
  news.set_cricletype(FRIEND);  // his client enters it in his other circles by itself
  *news.mutable_tweet() = Shown(change.servers, post, reader);
  change.Tell(reader.player().actinfo().userid(), 1934, news);
}

void WritePost(Change& change, const request1931& request) {
  if (IsNoPost(change, request.tweet())) return change.Fail(kStale);
  // A post without a tweet yields an empty one here. It cannot match, as IsNoPost has already
  // refused empty words.
  for (const Post& last : change.saved.moments())
    if (last.tweet().content() == request.tweet() && last.tweet().battlemsgs().tvid() == request.battleid() &&
        IsRepeated(change, last.tweet().time())) {
      // He gets the reply of a first success, but nothing is saved a second time and his followers
      // hear nothing.
      change.Reply(response1931());
      return TellNews(change, last, change.saved);  // that was lost, too
    }
  Post post;
  Tweet& tweet = *post.mutable_tweet();
  if (request.tweettype() == BATTLE || request.tweettype() == QEI_CUO) {
    // FindBattle writes into the new post directly. If it fails, that post is dropped before
    // anything has been saved.
    if (!FindBattle(change.servers, request.userid(), request.rightid(), request.battleid(),
                    *tweet.mutable_battlemsgs()))
      return change.Fail(kGone);
    tweet.set_tweettype(request.tweettype());
  }
  tweet.set_tweetid(NewPostId(change));
  tweet.set_time(change.Now());
  tweet.set_publisherid(change.player.actinfo().userid());
  tweet.set_content(request.tweet());
  // Hands over a copy: post and the reference tweet are still used below.
  Publish(change, post);
  change.Reply(response1931());
  TellNew(change, post);
  LetPeopleRead(change.servers, tweet.publisherid(), tweet.tweetid());
}
const Answers kWritePost(1931, WritePost);

void Comment(Change& change, const request1932& request) {
  const std::optional<Post> post = PostOf(change, request.publisherid(), request.tweetid());
  if (!post) return change.Fail(kGone);
  if (IsNoPost(change, request.content())) return change.Fail(kStale);
  response1932 reply;
  reply.set_tweetid(request.tweetid());
  const int me = change.player.actinfo().userid();
  const auto repeated = [&](const Reply& last) {
    return last.reviewerid() == me && last.reviewercontent() == request.content() &&
           IsRepeated(change, last.time());
  };
  // A repeated answer is not added, yet the reply and the news below still go out, since he may
  // have missed both.
  if (With(*post, [&](const auto& record) { return std::ranges::none_of(record.replys(), repeated); })) {
    Reply answer = NewAnswer(change, request.tweetid(), request.content(), request.atid());
    // Answers to the company go into the writer's own account under the id of the post, others
    // into the record of the post's author. FindPost needs no check here, because PostOf has just
    // found the same post.
    if (request.publisherid() > kCompany)
      Add(*(*change.saved.mutable_company())[request.tweetid()].mutable_answers(), std::move(answer));
    else
      With(*FindPost(change, request.publisherid(), request.tweetid()),
           [&](auto& record) { Add(*record.mutable_replys(), std::move(answer)); });
  }
  change.Reply(reply);
  // Looked up again, because the copy in post dates from before the answer.
  TellChanged(change, *PostOf(change, request.publisherid(), request.tweetid()), request.cricletype());
}
const Answers kComment(1932, Comment);

void ApplaudPost(Change& change, const request1939& request) {
  const std::optional<Post> post = PostOf(change, request.userid(), request.tweetid());
  if (!post) return change.Fail(kGone);
  const int me = change.player.actinfo().userid();
  // One like for each player. A second request is answered like the first if his session is marked
  // as returning, and fails otherwise; in neither case is a like added or the feat counted again.
  if (With(*post, [me](const auto& record) { return std::ranges::count(record.likes(), me) > 0; })) {
    const Session* session = change.servers.game.Find(me);
    if (!session || !session->returns) return change.Fail(kStale);  // else his lost line may have kept it
  } else {
    if (request.userid() > kCompany)
      (*change.saved.mutable_company())[request.tweetid()].set_likes_it(true);
    else
      With(*FindPost(change, request.userid(), request.tweetid()),
           [me](auto& record) { record.add_likes(me); });
    change.Did(Feat::Applause);
  }
  response1939 reply;
  reply.set_userid(me);
  reply.set_tweetid(request.tweetid());
  reply.set_cricletype(request.cricletype());
  change.Reply(reply);
  TellChanged(change, *PostOf(change, request.userid(), request.tweetid()), request.cricletype());
}
const Answers kApplaudPost(1939, ApplaudPost);

/// For whoever has its code.
void ShowBattle(Change& change, const request1938& request) {
  response1938 reply;
  if (!FindBattle(change.servers, request.userid(), request.rightid(), request.battleid(),
                  *reply.mutable_fightinfo()))
    return change.Fail(kGone);
  NameBoth(change.servers, *reply.mutable_fightinfo(), change.saved);
  change.Reply(reply);
}
const Answers kShowBattle(1938, ShowBattle);

void TakeDown(Change& change, const request1936& request) {
  // Looks only through his own posts, so nobody takes down another's. The check also has to come
  // before Unpublish, which sends its news even for an id it does not find.
  if (!std::ranges::count(change.saved.moments(), request.tweetid(), IdOf)) return change.Fail(kGone);
  response1936 reply;
  reply.set_cricletype(request.cricletype());
  reply.set_tweetid(request.tweetid());
  change.Reply(reply);
  Unpublish(change, request.tweetid());
}
const Answers kTakeDown(1936, TakeDown);

/// His own words, or others' under his own post.
void TakeBack(Change& change, const request1937& request) {
  const int me = change.player.actinfo().userid();
  const bool is_company = request.publisherid() > kCompany;
  Post* post = is_company ? nullptr : FindPost(change, request.publisherid(), request.tweetid());
  if (!post && !is_company) return change.Fail(kGone);
  // For the company these are just the answers he wrote himself, from his own account. For a
  // player's post they are the answers of everybody, so the test below has to tell whose they are.
  auto& answers = is_company ? *(*change.saved.mutable_company())[request.tweetid()].mutable_answers()
                             : *With(*post, [](auto& record) { return record.mutable_replys(); });
  const auto answer = std::ranges::find(answers, request.replyid(), &Reply::replyid);
  // Under a player's post, either the writer of the answer or the author of the post may remove
  // it. The check for the end comes first, since answer points to nothing then.
  if (answer == answers.end() || (answer->reviewerid() != me && request.publisherid() != me))
    return change.Fail(kGone);
  answers.erase(answer);
  response1937 reply;
  reply.set_tweetid(request.tweetid());
  reply.set_replyid(request.replyid());
  reply.set_cricletype(request.cricletype());
  change.Reply(reply);
  // The company's post may be gone although his answer to it was still saved. Then the answer is
  // removed and no news is sent.
  if (const std::optional<Post> now = PostOf(change, request.publisherid(), request.tweetid()))
    TellChanged(change, *now, request.cricletype());
}
const Answers kTakeBack(1937, TakeBack);

}  // namespace

// Posts hold records of several kinds. With passes on the one inside, so the lambda has to compile
// for each kind, and each needs a field of this name. This also serves as a projection for
// searches by id.
std::string IdOf(const Post& post) {
  return With(post, [](const auto& record) { return record.tweetid(); });
}

int AuthorOf(const Post& post) {
  return With(post, [](const auto& record) { return record.publisherid(); });
}
int TimeOf(const Post& post) {
  return With(post, [](const auto& record) { return record.time(); });
}

std::string NewPostId(const Change& author) {
  const std::string user = std::to_string(author.player.actinfo().userid()) + "_";
  // Counts up while the id is taken: if user 7 already has 7_5000 at that millisecond, the next
  // post becomes 7_5001. Requests find a post by this id, so it must be unique among those of its
  // author.
  int64_t time = author.servers.clock.NowMs();
  while (std::ranges::count(author.saved.moments(), user + std::to_string(time), IdOf)) ++time;
  return user + std::to_string(time);
}

// Words exactly at the limit still pass.
bool IsNoPost(const Change& change, const std::string& words) {
  return words.empty() ||
         Game::Utility::CalculatePlaces(words) > change.tables.Number("maxCharFriendGroupMoment");
}

/// A post goes. Its likes and answers stay in the careers of those who have written them, and of its author.
static void CountForCareers(Change& author, const Post& post) {
  const auto stats_of = [&](int user) {
    // Those who live here and users without an account get no counts; the null pointer makes the
    // callers skip them.
    const bool plays = !Accounts::IsPerson(user) && author.servers.accounts.Find(user);
    return plays ? author.Of(user).saved.mutable_career()->mutable_socialstats() : nullptr;
  };
  With(post, [&](const auto& record) {
    // A post with 4 likes and 2 answers by one player adds 4 to its author, 1 to each who liked it
    // and 2 to the one who answered. It has to run once for each post, while the post is still
    // there.
    if (auto* stats = stats_of(record.publisherid()))
      stats->set_tweetlikes(stats->tweetlikes() + record.likes_size());
    for (const int user : record.likes())
      if (auto* stats = stats_of(user)) stats->set_givelikes(stats->givelikes() + 1);
    for (const Reply& answer : record.replys())
      if (auto* stats = stats_of(answer.reviewerid())) stats->set_tweetreplys(stats->tweetreplys() + 1);
  });
}

void Publish(Change& author, Post post) {
  auto& posts = *author.saved.mutable_moments();
  *posts.Add() = std::move(post);
  // Brings the new post from the end to the front: B, A, C becomes C, B, A. Pointers from FindPost
  // must not be used after this, as the places now hold other posts.
  std::rotate(posts.begin(), posts.end() - 1, posts.end());
  // Each call adds one post, so dropping one is enough to get back to the limit. The last is the
  // oldest, and it is counted before it goes.
  if (posts.size() <= (Accounts::IsPerson(author.player.actinfo().userid()) ? kKeptOfPeople : kKept)) return;
  CountForCareers(author, posts[posts.size() - 1]);
  posts.RemoveLast();
}

void Unpublish(Change& author, const std::string& id) {
  auto& posts = *author.saved.mutable_moments();
  if (const auto post = std::ranges::find(posts, id, IdOf); post != posts.end()) {
    CountForCareers(author, *post);
    posts.erase(post);
  }
  // Goes to each session with an account, the author's included, in whatever circle the post was
  // seen.
  response1936 news;
  news.set_cricletype(FRIEND);
  news.set_tweetid(id);
  for (const auto& session : author.servers.game.Sessions())
    if (session->account) author.Tell(session->UserId(), 1936, news);
}

// Whoever follows somebody reads those he follows; whoever follows nobody reads those who follow
// him. With his first follow, his followers drop out of this circle unless he follows them, too.
bool ReadsOffersOf(const SavedAccount& reader, const SavedAccount& author) {
  return reader.follows().empty() ? author.follows().contains(reader.player().actinfo().userid())
                                  : reader.follows().contains(author.player().actinfo().userid());
}

// The pointer leads into the saved account, so changes through it are kept. It holds only until
// posts of this author are added or removed.
Post* FindPost(Change& change, int author, const std::string& id) {
  if (!change.servers.accounts.Find(author)) return nullptr;
  auto& posts = *change.Of(author).saved.mutable_moments();
  const auto post = std::ranges::find(posts, id, IdOf);
  return post == posts.end() ? nullptr : &*post;
}

// post is taken by value: names and texts for this reader are written into the copy, and the saved
// post stays as it was. Each reader therefore needs a call of his own.
google::protobuf::Any Shown(Sandbox& servers, Post post, const SavedAccount& reader) {
  google::protobuf::Any any;
  With(post, [&](auto& record) {
    SignAs(servers.accounts.Find(record.publisherid()), reader, record);
    // Decided at compile time: only kinds of records with a second party have these fields. The
    // name saved there is kept if his account is gone, and replaced by today's otherwise.
    if constexpr (requires { record.revieweravatar(); }) {
      record.set_reviewernickname(Sayings::For(record.reviewernickname(), reader));
      SignAsOther(servers.accounts.Find(record.reviewerid()), reader, record);
    }
    if constexpr (requires { record.battlemsgs(); })
      if (record.has_battlemsgs()) NameBoth(servers, *record.mutable_battlemsgs(), reader);
    if constexpr (requires { record.content(); }) record.set_content(Sayings::For(record.content(), reader));
    for (Reply& reply : *record.mutable_replys()) {
      SignAs(servers.accounts.Find(reply.reviewerid()), reader, reply);
      // Writers of the company come first, with their name in the reader's language. If neither a
      // writer nor an account is found, the name saved with the answer stays.
      if (const auto* writer = WriterOf(servers.tables, reply.atid()))
        reply.set_atnickname(TextFor(servers.tables.Text(writer->speaker_language), reader));
      else if (const Accounts::Account* addressee = servers.accounts.Find(reply.atid()))
        reply.set_atnickname(Sayings::For(addressee->player->actinfo().nickname(), reader));
      reply.set_reviewercontent(Sayings::For(reply.reviewercontent(), reader));
    }
    // Any keeps the name of the message type with the bytes, so one list can carry the different
    // kinds of posts.
    any.PackFrom(record);
  });
  return any;
}

// Goes to each session with an account, whether or not that player has the post on his page, and
// to the one who made the change as well.
void TellChanged(Change& change, const Post& post, int circle) {
  for (const auto& session : change.servers.game.Sessions()) {
    if (!session->account) continue;
    response1935 news;
    news.set_cricletype(circle);
    *news.mutable_tweet() = Shown(change.servers, post, *session->account->saved);
    change.Tell(session->UserId(), 1935, news);
  }
}

void TellNew(Change& author, const Post& post) {
  TellNews(author, post, author.saved);
  TellFollowers(author, post);
}

// Reaches only those who are connected now; others get the post when ShowPosts next makes up their
// page.
void TellFollowers(Change& change, const Post& post) {
  const int author = AuthorOf(post);
  for (const auto& session : change.servers.game.Sessions())
    if (session->account && session->account->saved->follows().contains(author))
      TellNews(change, post, *session->account->saved);
}

// Keeps the order and puts the old posts behind whatever moments holds already. Clearing the old
// list makes a second call do nothing, where otherwise emptied posts would be added.
void MovePosts(SavedAccount& account) {
  for (Tweet& old : *account.mutable_posts()) *account.add_moments()->mutable_tweet() = std::move(old);
  account.clear_posts();
}

}  // namespace sandbox
