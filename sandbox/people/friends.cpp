/*
 * Keeps the follow relation between accounts and answers the client's requests about it. A follow
 * is stored with the follower alone; fans and friendships are worked out by looking into the
 * follow maps of the other accounts, so one edit changes what both players see. The handlers
 * change the maps first, then send list news to both sides through Tell and Mark, whose records
 * are built from the maps as they then are. Following and unfollowing also ask whether an author's
 * offers can still be read, and withdraw from the client those that cannot.
 */
#include "sandbox/people/friends.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/people/pages.h"
#include "sandbox/people/people.h"
#include "sandbox/people/posts.h"
#include "sandbox/people/words.h"
#include "sandbox/player/profile.h"
#include "sandbox/state.pb.h"

// Who follows whom. Both sides hear of every change, each in his own lists.

namespace sandbox {

using namespace Protocol;

namespace {

// The numbers go out as list types in 1910 and 1973, come in with 1972 and are the keys of
// lists_read(), so they must keep their values.
enum List { kFollows = 1, kFans, kChallengers, kVisitors };
enum Option { kAdd = 1, kRemove };

// True if both maps hold the other one. A followed id that has no account any more makes it false,
// and is tested before the account is looked into.
bool AreFriends(Sandbox& servers, const SavedAccount& account, int user) {
  const Accounts::Account* other = servers.accounts.Find(user);
  return other && account.follows().contains(user) &&
         other->saved->follows().contains(account.player().actinfo().userid());
}

}  // namespace

// Goes through the player's own follows and asks each one whether he follows back: of three
// followed players with two following back, it counts 2. Fans whom he does not follow cannot be
// friends and need no look.
int CountFriends(Sandbox& servers, const SavedAccount& account) {
  return static_cast<int>(std::ranges::count_if(
      account.follows(), [&](const auto& follow) { return AreFriends(servers, account, follow.first); }));
}

// `user` must have an account, since what Find returns is dereferenced at once. The lists here
// therefore drop ids without one before they come to this.
Friend FriendOf(Sandbox& servers, int user, const SavedAccount& viewer) {
  const SavedAccount& account = *servers.accounts.Find(user)->saved;
  const Player& player = account.player();
  Friend record;
  record.set_friendid(user);
  // Texts and relation depend on `viewer`, so a record made for one reader must not be sent to
  // another.
  record.set_name(Sayings::For(player.actinfo().nickname(), viewer));
  record.set_sign(Sayings::For(player.baseinfo().signature(), viewer));
  record.set_avatarid(player.baseinfo().avatar());
  record.set_lv(player.baseinfo().playerlv());
  record.set_arenarank(player.ranking().rank());
  record.set_stars(player.newarena().stars());
  record.set_score(player.ranking().score());
  record.set_activestate(player.active().pstate());
  record.set_status(DoingOf(servers, user));
  record.set_offlinetime(AwaySince(servers, user));
  record.set_friendcount(CountFriends(servers, account));
  const bool is_followed = viewer.follows().contains(user);
  const bool is_fan = account.follows().contains(viewer.player().actinfo().userid());
  // Strangers are 0, followed 1, both 2 and fans 3. The test for both has to come first: if
  // is_followed were asked before it, friends would show as merely followed.
  enum { kStrangers, kFollowed, kBoth, kFan };
  record.set_followstat(is_followed && is_fan ? kBoth : is_followed ? kFollowed : is_fan ? kFan : kStrangers);
  record.set_attention(is_followed);
  return record;
}

// Builds the three lists anew from empty. A friend stands in neither of the other two, but a rival
// who is not a friend can be a fan as well and then stands in both.
void ListFriends(Sandbox& servers, const SavedAccount& account, Player& shown) {
  const int me = account.player().actinfo().userid();
  shown.clear_friends();
  shown.clear_recentopponents();
  shown.clear_applyfriends();
  for (const auto& [user, follow] : account.follows())
    if (AreFriends(servers, account, user)) *shown.add_friends() = FriendOf(servers, user, account);
  for (const int user : account.rivals())
    if (servers.accounts.Find(user) && !AreFriends(servers, account, user))
      *shown.add_recentopponents() = FriendOf(servers, user, account);
  // The latest ones: a login that grows with his fame would once be too long for his client.
  constexpr int kMostFans = 100;
  // The time comes first in the pair, so the descending sort puts the latest fans in front and the
  // limit cuts off the oldest. Fans of the same second are ordered by the higher id.
  std::vector<std::pair<int, int>> fans;  // since when, and who
  for (const Accounts::Account* fan : servers.accounts.All()) {
    const int user = fan->player->actinfo().userid();
    const auto follow = fan->saved->follows().find(me);
    if (follow != fan->saved->follows().end() && !account.follows().contains(user))
      fans.emplace_back(follow->second.since(), user);
  }
  std::ranges::sort(fans, std::greater());
  for (const auto& [since, user] : fans)
    if (shown.applyfriends_size() < kMostFans) *shown.add_applyfriends() = FriendOf(servers, user, account);
}

namespace {

/// `reader` has somebody more, or less, in one of his lists.
void Tell(Change& change, int reader, List list, Option option, int about) {
  // The record shows the relation as it is at this moment and from the reader's side, so a caller
  // must have changed the follow maps already. Otherwise followstat would be that of before.
  response1910 news;
  FriendOpt& entry = *news.add_friends();
  entry.set_ty(list);
  entry.set_opt(option);
  *entry.mutable_friend_() = FriendOf(change.servers, about, change.Of(reader).saved);
  change.Tell(reader, 1910, news);
}

/// One of `reader`'s lists has news.
void Mark(Change& change, int reader, List list) {
  // Carries nothing but the type of the list. The entry itself comes with Tell, or when the client
  // asks with 1972.
  response1973 news;
  news.set_type(list);
  change.Tell(reader, 1973, news);
}

// `since` is when the user came into the list: the start of the follow, the latest battle or the
// latest visit.
struct Entry {
  int since, user;
};

/// One of the player's lists, newest first.
std::vector<Entry> Read(Change& change, int which) {
  // Fans need a walk through all accounts; the other lists stand in the player's own maps. A type
  // that is none of the four leaves the list empty.
  std::vector<Entry> list;
  const auto add_all = [&](const auto& times) {
    for (const auto& [user, time] : times) list.push_back({time, user});
  };
  if (which == kFollows)
    for (const auto& [user, follow] : change.saved.follows()) list.push_back({follow.since(), user});
  if (which == kFans)
    for (const Accounts::Account* account : change.servers.accounts.All()) {
      const auto follow = account->saved->follows().find(change.player.actinfo().userid());
      if (follow != account->saved->follows().end())
        list.push_back({follow->second.since(), account->player->actinfo().userid()});
    }
  if (which == kChallengers) add_all(change.saved.challengers());
  if (which == kVisitors) add_all(change.saved.visitors());
  // Maps may still hold users without an account, and FriendOf could not make a record of them.
  std::erase_if(list, [&](const Entry& entry) { return !change.servers.accounts.Find(entry.user); });
  // The id settles equal times, so the order is the same at each call: (100, 7), (90, 8), (100, 9)
  // become 9, 7, 8.
  std::ranges::sort(list, [](const Entry& one, const Entry& other) {
    return std::pair(one.since, one.user) > std::pair(other.since, other.user);
  });
  return list;
}

// A list that was not read yet counts as read at 0, so whatever has a later time in it is new.
int LastRead(const SavedAccount& account, List list) {
  const auto read = account.lists_read().find(list);
  return read == account.lists_read().end() ? 0 : read->second;
}

/// The player no longer reads what `author` offers.
void DropOffersOf(Change& change, const SavedAccount& author) {
  // One message goes out for each post with a swap; other posts stay on the client as they are.
  for (const Post& post : author.moments()) {
    if (!post.has_swap()) continue;
    response1936 gone;
    gone.set_cricletype(FRIEND);
    gone.set_tweetid(IdOf(post));
    change.Push(1936, gone);
  }
}

// Returns false, with nobody told, if he follows `user` already; the date of the old follow stays.
bool Follow(Change& change, int user) {
  const int me = change.player.actinfo().userid();
  if (change.saved.follows().contains(user)) return false;
  // These have to be gathered before the follow is entered, because ReadsOffersOf judges the
  // account as it is now. Asked again afterwards, it shows whose offers he could read until now
  // and no longer can.
  std::vector<const SavedAccount*> read;
  for (const Accounts::Account* other : change.servers.accounts.All())
    if (ReadsOffersOf(change.saved, *other->saved)) read.push_back(other->saved.get());
  (*change.saved.mutable_follows())[user].set_since(change.Now());
  for (const SavedAccount* author : read)
    if (!ReadsOffersOf(change.saved, *author)) DropOffersOf(change, *author);
  // Each side hears of it in his own list. The mark goes to the one who is followed, as the player
  // himself knows what he has just done.
  Tell(change, me, kFollows, kAdd, user);
  Tell(change, user, kFans, kAdd, me);
  Mark(change, user, kFans);
  return true;
}

/// Those who live here are polite.
void FollowBack(Sandbox& servers, int person, int user) {
  // Real players decide for themselves, so the call ends at once for them. The ids are captured by
  // value, as the work is done after this function has returned.
  constexpr float kSeconds = 3;
  if (!Accounts::IsPerson(person)) return;
  servers.clock.Later(kSeconds, [&servers, person, user] {
    Change::Make(servers, person, [user](Change& change) {
      // Within the three seconds the user may have changed his mind, so his map is asked again. A
      // person who follows him already needs no test here: Follow returns without doing anything.
      if (change.servers.accounts.Find(user)->saved->follows().contains(change.player.actinfo().userid()))
        Follow(change, user);
    });
  });
}

/// Also whom he had followed just before the servers ended.
const Serves kFollowBack([](Sandbox& servers) {
  // Runs through everybody he follows at each login. Real players are sorted out by FollowBack,
  // and persons who follow him already by Follow, so repeating it changes nothing for them.
  servers.game.AfterLogin([&servers](Session& session) {
    for (const auto& [person, follow] : session.account->saved->follows())
      FollowBack(servers, person, session.UserId());
  });
});

// An unknown id is no failure: the reply then holds no friend.
void LookUp(Change& change, const request1901& request) {
  response1901 reply;
  if (change.servers.accounts.Find(request.friendid()))
    *reply.add_friends()->mutable_friend_() = FriendOf(change.servers, request.friendid(), change.saved);
  change.Reply(reply);
}
const Answers kLookUp(1901, LookUp);

void AskToFollow(Change& change, const request1902& request) {
  // The client reads these numbers: kDone is 1, kYourself 5, and kHisIsFull jumps to 7.
  enum { kDone = 1, kAlready, kNobody, kFull, kYourself, kHisIsFull = 7 };
  // Of several ids the first one counts. An empty request gives 0, which goes through the same
  // tests as an id.
  const int user = request.friendids().empty() ? 0 : request.friendids(0);
  const int most = change.tables.Number("friendMaxNumber");
  const Accounts::Account* other = change.servers.accounts.Find(user);
  response1902 reply;
  // The first reason that fits is told. kNobody must stand before the last test, which looks into
  // `other`. The limit counts friends, not follows: if the table said 50, a player with 49 friends
  // and 200 one-sided follows could go on, and one with 50 friends would get kFull.
  reply.set_status(user == change.player.actinfo().userid()              ? kYourself
                   : !other                                              ? kNobody
                   : change.saved.follows().contains(user)               ? kAlready
                   : CountFriends(change.servers, change.saved) >= most  ? kFull
                   : CountFriends(change.servers, *other->saved) >= most ? kHisIsFull
                                                                         : kDone);
  if (reply.status() == kHisIsFull) reply.set_noticeparams(other->player->actinfo().nickname());
  if (reply.status() == kDone) Follow(change, user);
  change.Reply(reply);
  if (reply.status() == kDone) FollowBack(change.servers, user, change.player.actinfo().userid());
}
const Answers kAskToFollow(1902, AskToFollow);

void Unfollow(Change& change, const request1903& request) {
  const int me = change.player.actinfo().userid(), user = request.friendid();
  // If he did not follow `user`, nothing is erased and nobody is told, but the client still gets
  // its reply. A follow of somebody without an account is erased silently.
  if (change.saved.mutable_follows()->erase(user) && change.servers.accounts.Find(user)) {
    Tell(change, me, kFollows, kRemove, user);
    Tell(change, user, kFans, kRemove, me);
    const SavedAccount& author = *change.servers.accounts.Find(user)->saved;
    // Asked after the erase, so that the answer holds for the new state; an author whose offers
    // remain readable keeps them on the client.
    if (!ReadsOffersOf(change.saved, author)) DropOffersOf(change, author);
  }
  change.Reply(response1903());
}
const Answers kUnfollow(1903, Unfollow);

/// Whoever follows a player has asked for his friendship.
void AnswerFans(Change& change, const request1904& request) {
  // Accepting means following back, and ids that do not follow the player are passed over. With
  // another status nothing changes, and the fan goes on following.
  constexpr int kAccept = 1;
  if (request.status() == kAccept)
    for (const int user : request.friendids())
      if (const Accounts::Account* fan = change.servers.accounts.Find(user);
          fan && fan->saved->follows().contains(change.player.actinfo().userid()))
        Follow(change, user);
  change.Reply(response1904());
}
const Answers kAnswerFans(1904, AnswerFans);

void Ignore(Change& change, const request1908&) {
  change.Reply(response1908());
}
const Answers kIgnore(1908, Ignore);

// Nobody waits for these answers.
const Answers kPeakRanking(1915, +[](Change& change, const request1915&) { change.Reply(response1921()); });
const Answers kUnused(1921, +[](Change& change, const request1921&) { change.Reply(response1921()); });

void ShowList(Change& change, const request1972& request) {
  constexpr int kPage = 20;
  const std::vector<Entry> list = Read(change, request.type());
  // Opening the first page counts as reading the list. Unknown types come back empty from Read, so
  // they leave no keys in lists_read().
  if (request.page() == 0 && !list.empty())
    (*change.saved.mutable_lists_read())[request.type()] = change.Now();

  response1972 reply;
  reply.set_type(request.type());
  reply.set_page(request.page());
  // The time is part of the id: a visitor who comes again turns from "7 since 100" into "7 since
  // 200" and so counts as another entry for TurnTo.
  std::vector<std::string> ids;
  for (const Entry& entry : list)
    ids.push_back(std::to_string(entry.user) + " since " + std::to_string(entry.since));
  const Page page = TurnTo(change, "people " + std::to_string(request.type()), request.page(), kPage, ids);
  reply.set_count(page.count);
  for (const size_t i : page.entries)
    *reply.add_socialbeings() = FriendOf(change.servers, list[i].user, change.saved);
  change.Reply(reply);
}
const Answers kShowList(1972, ShowList);

/// Applause for the rival of the latest battle, once. Both get the same message: it names who applauds.
void Applaud(Change& change, const request1975& request) {
  // The rival must stand in the lineups of the last battle record. That there is a record at all
  // is tested before rbegin() is dereferenced.
  const int me = change.player.actinfo().userid(), rival = request.userid();
  const auto& battles = change.player.brs();
  if (rival == me || !change.servers.accounts.Find(rival) || battles.empty() ||
      !std::ranges::count(battles.rbegin()->lineups(), rival, &BattleRecordLineup::userid))
    return change.Fail(kGone);
  // The battle's tvid is remembered, so a second applause for it ends here before anything is
  // counted. The next battle has another one and opens the way again.
  if (change.saved.applauded() == battles.rbegin()->tvid()) return change.Fail(kStale);
  change.saved.set_applauded(battles.rbegin()->tvid());
  SocialStats& stats = *change.saved.mutable_career()->mutable_socialstats();
  stats.set_givelikes(stats.givelikes() + 1);
  Seen& seen = *change.Of(rival).saved.mutable_seen();
  seen.set_respect(seen.respect() + 1);
  response1975 news;
  *news.mutable_social() = FriendOf(change.servers, me, change.Of(rival).saved);
  change.Reply(news);
  change.Tell(rival, 1975, news);
}
const Answers kApplaud(1975, Applaud);

}  // namespace

// Goes by sessions, as there is nobody else to hear it. A session may have no account yet, which
// is tested before Knows looks into it. Each reader gets a record of his own, made for his
// language and relation.
void TellNewLooks(Change& change) {
  const int me = change.player.actinfo().userid();
  for (const auto& session : change.servers.game.Sessions()) {
    if (!session->account || session->UserId() == me || !Knows(*session->account->saved, change.saved))
      continue;
    response1970 news;
    *news.add_socialbeings() = FriendOf(change.servers, me, *session->account->saved);
    change.Tell(session->UserId(), 1970, news);
  }
}

// There is one entry for each rival, so another battle with him renews the time. No mark follows,
// unlike with visitors.
void NoteRival(Change& change, int user) {
  (*change.saved.mutable_challengers())[user] = change.Now();
  Tell(change, change.player.actinfo().userid(), kChallengers, kAdd, user);
}

// Each look counts as a visit, but the mark comes once until the list is read. With the list read
// at 100, a last visit at 90 makes him new again, while one at 120 has been marked already. A
// first visitor starts with 0 and is new. The comparison must come before `last` is overwritten.
void NoteVisitor(Change& change, int user) {
  change.saved.mutable_seen()->set_visits(change.saved.seen().visits() + 1);
  const int me = change.player.actinfo().userid();
  int& last = (*change.saved.mutable_visitors())[user];
  const bool is_new = last <= LastRead(change.saved, kVisitors);  // or he counts already
  last = change.Now();
  Tell(change, me, kVisitors, kAdd, user);
  if (is_new) Mark(change, me, kVisitors);
}

// Sends one mark for each new entry, not one for each list: read at 100, with fans since 90, 110
// and 120, it makes two.
void MarkLists(Change& change) {
  for (const List list : {kFans, kVisitors})  // he has met his rivals himself
    for (const Entry& entry : Read(change, list))
      if (entry.since > LastRead(change.saved, list)) Mark(change, change.player.actinfo().userid(), list);
}

}  // namespace sandbox
