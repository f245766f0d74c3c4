/*
 * Keeps duels inside the posts of their authors and carries them from challenge to result. A
 * challenge enters through Offer or PostFor, a rival takes it up with TakeUp, BeginSoon starts the
 * battle from the loop, and Follow copies the battle's records back into the post. The shared
 * state is the duel's status in the saved posts: delayed steps that write to a post look it up
 * again and change it only if it still has the status they expect. The static Answers and Serves
 * objects tie these functions to requests and to the servers.
 */
#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>
#include <vector>

#include "foundation/constant.h"
#include "model/people/doing.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battle/guests.h"
#include "sandbox/change.h"
#include "sandbox/matches/battles.h"
#include "sandbox/people/friends.h"
#include "sandbox/people/people.h"
#include "sandbox/people/posts.h"
#include "sandbox/people/words.h"
#include "sandbox/state.pb.h"

// Battles in posts: a challenge to everybody, the battle that comes of it, and its record.

namespace sandbox {
namespace {

using namespace Protocol;
using battle::Room;

// TakeUp moves a duel from kWaits to kChoosing, and Follow moves it on to kRuns or kOver. The one
// way back is in BeginSoon, from kChoosing to kWaits, when one of the two is no longer free.
enum Status { kWaits = 1, kChoosing, kRuns, kOver };                               // FightingADuel.status
enum { kPosted = 1, kWithdrawn };                                                  // 1950.status
// Follow checks this list too, so a type that is missing here can neither be offered nor have its
// posts brought up to date.
constexpr int kTypes[] = {kFriendly, kAnythingGoes, kArenaOfFriends, kTwinDraft};  // that players may offer

// PostFor computes an index from 0 to 3 into this table: 0 and 2 are for open challenges, 1 and 3
// for those with a rival. Keep the order and the count in step with it.
constexpr Words kChallenges[] = {
    {"四位英雄，绝不留情。谁敢来？", "Four heroes, no mercy. Who dares?"},
    {"新阵容想见见世面。来一场？", "My new lineup wants to see the world. A round?"},
    {"输的人给灯添油！", "The loser fills the lamps!"},
    {"热身赛，轻轻打。大概吧。", "Just to warm up. I'll be gentle. Probably."},
};
const Sayings kTheirChallenges(kChallenges);

/// What the client proposes to write under a challenge or a battle is a saying, too.
void KnowProposals(const Tables& tables) {
  using Language = Game::Cfg_Language_JsonData;
  const Language& of_battles = tables.Text("UI_Common_Share_FightMoment_Prefab_3");
  Sayings::Know(of_battles.en, of_battles.zh);
  constexpr const char* kKinds[] = {"common_battleType_vs_standard",
                                    "common_battleType_vs_standard_unlimited", "common_battleType_vs_arena",
                                    "common_battleType_vs_arena2"};
  for (const char* kind : kKinds) {
    // The pointer to member picks one language for all the texts of a proposal. The kind goes into
    // the match format, and the result of that into the invitation.
    const auto proposal = [&](std::string Language::* language) {
      const auto text = [&](const char* key) { return tables.Text(key).*language; };
      // The formats come from tables, so they cannot be checked at compile time; fmt throws if one
      // does not fit its single argument.
      const std::string match = fmt::format(fmt::runtime(text("common_vs_match_format")), text(kind));
      return fmt::format(fmt::runtime(text("UI_Friend_Invition_Content")), match);
    };
    Sayings::Know(proposal(&Language::en), proposal(&Language::zh));
  }
}

bool Waits(const Post& post) {
  return post.has_duel() && post.duel().status() == kWaits;
}

/// The part of an id that names the record.
std::string_view NumberOf(std::string_view battle) {
  // "a_b_17" gives "17". Without an underscore rfind returns npos, npos + 1 wraps to 0, and the
  // whole id comes back; "a_" gives an empty view. The view points into the caller's string, which
  // must outlive it.
  return battle.substr(battle.rfind('_') + 1);
}

// ---- A battle as a post tells it ----

template <class Members, class Items>
void ShowLineup(const BattleRecordLineup& lineup, Members& members, Items& items) {
  // The lists run parallel to roleids and may be shorter; what is missing stays unset in the shown
  // member.
  for (int i = 0; i < lineup.roleids_size(); ++i) {
    ShowLineupMember& shown = *members.Add();
    shown.set_rolecfgid(lineup.roleids(i));
    if (i < lineup.equipids_size()) shown.set_equipid(lineup.equipids(i));
    if (i < lineup.herotalents_size()) shown.set_talentid(lineup.herotalents(i).talentid());
    if (i < lineup.skins_size()) shown.set_skin(lineup.skins(i));
  }
  // Members are appended but items are replaced, so a target that already holds members has to be
  // cleared first.
  items = lineup.itemids();
}

FightingADuel DuelOf(const BattleRecord& line, int publisher) {
  FightingADuel duel;
  duel.set_time(line.time());
  duel.set_battletype(line.ty());
  duel.set_status(kOver);
  duel.set_winner(line.winnerid());
  duel.set_tvid(line.tvid());
  duel.set_tweettype(BATTLE);
  // Without two sides there is nobody to name, and the duel keeps only what the record itself
  // says.
  if (line.lineups_size() < 2) return duel;
  // The publisher's side is shown first wherever it stands in the record. With lineups of users 10
  // and 20 and publisher 20, first is 1 and the other side is 1 - 1 = 0. A publisher who is in
  // neither also gets lineup 1.
  const int first = line.lineups(0).userid() == publisher ? 0 : 1;
  const BattleRecordLineup &mine = line.lineups(first), &theirs = line.lineups(1 - first);
  duel.set_publisherid(mine.userid());
  duel.set_nickname(mine.nickname());
  duel.set_avatar(mine.avatar());
  ShowLineup(mine, *duel.mutable_publisherlineup(), *duel.mutable_publisherlineupitem());
  duel.set_reviewerid(theirs.userid());
  duel.set_reviewernickname(theirs.nickname());
  duel.set_revieweravatar(theirs.avatar());
  ShowLineup(theirs, *duel.mutable_reviewerlineup(), *duel.mutable_reviewerlineupitem());
  return duel;
}

// ---- From the challenge to the battle ----

/// Nobody is torn out of a purchase.
bool MayBegin(Sandbox& servers, int user) {
  using State = Game::Constant::EnumGameModelType;
  if (!servers.battles->IsFree(user)) return false;
  const int state = DoingOf(servers, user);
  // For those who live here it is enough to be free of battles; a player's present state must
  // allow a challenge as well.
  return Accounts::IsPerson(user) ||
         (Game::MayBeChallenged(state) && state != static_cast<int>(State::BattlePass));
}

// Gives a pointer into the saved post, so writing through it changes the post. It is null if the
// post is gone, holds no duel or has reached another status.
FightingADuel* FindDuel(Change& change, int author, const std::string& id, Status status) {
  Post* post = FindPost(change, author, id);
  return post && post->has_duel() && post->duel().status() == status ? post->mutable_duel() : nullptr;
}

/// Both play with the lineups they use.
Battles::Guests GuestsFor(Sandbox& servers, int author, int rival, int type) {
  const auto guest_of = [&](int user) {
    return Accounts::IsPerson(user) ? GuestAs(servers, user)
                                    : battle::GuestOf(*servers.accounts.Find(user)->player);
  };
  Battles::Guests guests{guest_of(author), guest_of(rival)};
  // Evening out needs both guests at once, so it comes after the pair is built.
  if (type == kFriendly) battle::MakeEven(guests);
  return guests;
}

/// `rival` takes it up. False when one of the two cannot play now; then it waits on.
bool TakeUp(Change& change, int author, const std::string& id, int rival) {
  FightingADuel* duel = FindDuel(change, author, id, kWaits);
  // All checks come before the first write, so a refusal leaves the duel as it was. A second taker
  // fails here as well, because FindDuel no longer finds the duel waiting.
  if (!duel || rival == author || !MayBegin(change.servers, author) || !MayBegin(change.servers, rival))
    return false;
  // This reserves the duel until the battle begins, and Follow recognises a duel in this status by
  // its reviewer.
  duel->set_status(kChoosing);
  duel->set_reviewerid(rival);
  return true;
}

response1950 Posted(const FightingADuel& duel) {
  response1950 news;
  news.set_status(kPosted);
  news.set_time(duel.time());
  news.set_tweetid(duel.tweetid());
  return news;
}

/// With the news of another duel, a client forgets that its own still waits.
void RemindOfDuel(Change& change) {
  const auto post = std::ranges::find_if(change.saved.moments(), Waits);
  if (post != change.saved.moments().end()) change.Push(1950, Posted(post->duel()));
}

/// After everybody has heard of it.
void BeginSoon(Sandbox& servers, int author, const std::string& id, int rival, int type) {
  // The ids are captured by value because the caller's change and strings may be gone when this
  // runs; only the servers are held by reference.
  servers.loop.Later(0, [=, &servers] {
    // TakeUp has checked this already, but either of them may have entered another battle since
    // then.
    const bool begins = servers.battles->IsFree(author) && servers.battles->IsFree(rival);
    if (begins) servers.battles->Begin(GuestsFor(servers, author, rival, type), type);
    Change::Make(servers, author, [&](Change& change) {
      // If the battle cannot begin, the challenge is open again for others. A post that was
      // removed or has moved on in the meantime is left alone.
      if (FightingADuel* duel = begins ? nullptr : FindDuel(change, author, id, kChoosing)) {
        duel->set_status(kWaits);
        TellChanged(change, *FindPost(change, author, id), WORLDCHANNEL);
      }
      RemindOfDuel(change);
      RemindOfDuel(change.Of(rival));
    });
  });
}

// Only the author needs this news: a player who accepts gets his reply from Accept, and those who
// live here have no client to tell.
void TellStart(Change& change, int author, int rival, const FightingADuel& duel) {
  constexpr int kStarts = 9;
  if (Accounts::IsPerson(author)) return;
  response1952 news;
  *news.mutable_friend_() = FriendOf(change.servers, rival, change.Of(author).saved);
  news.set_status(kStarts);
  news.set_tweetid(duel.tweetid());
  news.set_battletype(duel.battletype());
  change.Tell(author, 1952, news);
}

/// Friends come first; somebody who lives here has time, too.
void LetPersonComeTo(Sandbox& servers, int author, const std::string& id, float least = 0.1f) {
  const float seconds = servers.game.Sessions().size() > 1 ? 90 : 12;
  constexpr float kMost = 5;  // between two looks: nobody may come all day
  // The pace may shrink the wait, and least is its floor. With 12 seconds and a pace of 0.001 the
  // product is 0.012, so the looks come after 0.1, 0.2, 0.4, 0.8, 1.6, 3.2 and then every 5
  // seconds.
  servers.clock.Later(std::max(least, seconds * servers.battle_times.pace), [=, &servers] {
    // Without a session of the author the looks end here; TellDuel starts them again.
    if (!servers.game.Find(author)) return;
    bool still_waits = false;
    Change::Make(servers, author, [&](Change& change) {
      const FightingADuel* duel = FindDuel(change, author, id, kWaits);
      if (!duel) return;
      // Set before the search, so that finding nobody leads to another look, while a duel that is
      // gone or taken ends the looks.
      still_waits = true;
      const int person = FindPerson(servers, Looking::ToPlay);
      if (!person || !TakeUp(change, author, id, person)) return;
      still_waits = false;
      // The pointer from before TakeUp still holds, as TakeUp changes fields of the same duel and
      // moves no posts.
      TellStart(change, author, person, *duel);
      TellChanged(change, *FindPost(change, author, id), WORLDCHANNEL);
      BeginSoon(servers, author, id, person, duel->battletype());
    });
    if (still_waits) LetPersonComeTo(servers, author, id, std::min(2 * least, kMost));
  });
}

/// Posts follow the battles that they are about.
void Follow(Sandbox& servers, const BattleRecord& line) {
  if (std::ranges::find(kTypes, line.ty()) == std::end(kTypes)) return;
  for (const BattleRecordLineup& side : line.lineups()) {
    const int author = side.userid();
    const Accounts::Account* account = servers.accounts.Find(author);
    if (!account) continue;
    // Built anew for each side, so that each author sees his own lineup as the publisher's.
    const FightingADuel now = DuelOf(line, author);
    const auto is_about_it = [&](const Post& post) {
      const FightingADuel& duel = post.duel();
      // A running duel is known by its tvid. One that is still choosing has none yet, so its rival
      // must do; duels that wait or are over never match.
      return post.has_duel() && (duel.status() == kRuns       ? duel.tvid() == line.tvid()
                                 : duel.status() == kChoosing ? duel.reviewerid() == now.reviewerid()
                                                              : false);
    };
    // Avoids a change for accounts without such a post, and lets the search below be dereferenced
    // without a check.
    if (std::ranges::none_of(account->saved->moments(), is_about_it)) continue;
    Change::Make(servers, author, [&](Change& change) {
      Post& post = *std::ranges::find_if(*change.saved.mutable_moments(), is_about_it);
      FightingADuel& duel = *post.mutable_duel();
      // A record without a winner counts as a battle that still goes on. The tvid stored below
      // lets the next record find this post again.
      duel.set_status(line.winnerid() ? kOver : kRuns);
      duel.set_winner(line.winnerid());
      duel.set_tvid(line.tvid());
      *duel.mutable_publisherlineup() = now.publisherlineup();
      *duel.mutable_publisherlineupitem() = now.publisherlineupitem();
      *duel.mutable_reviewerlineup() = now.reviewerlineup();
      *duel.mutable_reviewerlineupitem() = now.reviewerlineupitem();
      TellChanged(change, post, WORLDCHANNEL);
    });
  }
}

// ---- What players ask for ----

void Withdraw(Change& change, const std::string& id) {
  const auto& posts = change.saved.moments();
  const auto post = std::ranges::find(posts, id, IdOf);
  // Only a waiting challenge can go. An unknown id, or a duel that somebody has taken up, is
  // passed over silently, and the callers answer the same either way.
  if (post != posts.end() && Waits(*post)) Unpublish(change, id);
}

// The publisher and the id come from the change, so it must be the author's own; that is why
// PostFor passes his.
Post NewDuel(const Change& change, int type, const std::string& words) {
  Post post;
  FightingADuel& duel = *post.mutable_duel();
  duel.set_tweetid(NewPostId(change));
  duel.set_time(change.Now());
  duel.set_publisherid(change.player.actinfo().userid());
  duel.set_content(words);
  duel.set_battletype(type);
  duel.set_status(kWaits);
  duel.set_tweettype(BATTLE);
  return post;
}

void Offer(Change& change, const request1950& request) {
  // Any status other than kPosted counts as a withdrawal.
  if (request.status() != kPosted) {
    Withdraw(change, request.tweetid());
    response1950 reply;
    reply.set_status(kWithdrawn);
    reply.set_tweetid(request.tweetid());
    return change.Reply(reply);
  }
  // One waiting challenge per player: searches with Waits take the first they find.
  if (IsNoPost(change, request.content()) || std::ranges::any_of(change.saved.moments(), Waits) ||
      std::ranges::find(kTypes, request.battetype()) == std::end(kTypes))
    return change.Fail(kStale);
  const Post post = NewDuel(change, request.battetype(), Sayings::InEnglish(request.content()));
  Publish(change, post);
  change.Reply(Posted(post.duel()));
  TellNew(change, post);
  LetPersonComeTo(change.servers, post.duel().publisherid(), post.duel().tweetid());
}
const Answers kOffer(1950, Offer);

void Accept(Change& change, const request1951& request) {
  const int me = change.player.actinfo().userid(), author = request.publisherid();
  if (!TakeUp(change, author, request.tweetid(), me)) return change.Fail(kStale);
  // TakeUp has just found this post, so the pointer needs no check.
  const Post& post = *FindPost(change, author, request.tweetid());
  response1951 reply;
  reply.set_tweetid(request.tweetid());
  change.Reply(reply);
  TellStart(change, author, me, post.duel());
  TellChanged(change, post, WORLDCHANNEL);
  BeginSoon(change.servers, author, request.tweetid(), me, post.duel().battletype());
}
const Answers kAccept(1951, Accept);

void ChooseLineup(Change& change, const request1953& request) {  // they play with those in use
  // No battle waits for this choice: BeginSoon was scheduled when the duel was taken up.
  response1953 reply;
  reply.set_tweetid(request.tweetid());
  change.Reply(reply);
}
const Answers kChooseLineup(1953, ChooseLineup);

void TakeDown(Change& change, const request1955& request) {
  Withdraw(change, request.tweetid());
  response1955 reply;
  reply.set_tweetid(request.tweetid());
  change.Reply(reply);
}
const Answers kTakeDown(1955, TakeDown);

/// Posts of battles that ended with the former servers.
void DropForsaken(Sandbox& servers) {
  const auto is_forsaken = [&](const Post& post) {
    const FightingADuel& duel = post.duel();
    // A battle that was about to begin or running must keep its publisher busy; if he is free, no
    // record will come to finish the post. Posts without a duel read as status 0 and stay.
    return (duel.status() == kChoosing || duel.status() == kRuns) &&
           servers.battles->IsFree(duel.publisherid());
  };
  for (const Accounts::Account* account : servers.accounts.All()) {
    if (std::ranges::none_of(account->saved->moments(), is_forsaken)) continue;
    Change::Make(servers, account->player->actinfo().userid(), [&](Change& change) {
      auto& posts = *change.saved.mutable_moments();
      posts.erase(std::remove_if(posts.begin(), posts.end(), is_forsaken), posts.end());
    });
  }
}

// ---- Those who live here ----

bool IsOfPeople(const FightingADuel& duel) {
  // A reviewer of 0 means that nobody has come yet, so an open challenge counts too.
  return Accounts::IsPerson(duel.publisherid()) &&
         (!duel.reviewerid() || Accounts::IsPerson(duel.reviewerid()));
}

/// Somebody posts a challenge; `rival` has taken it up already. Returns its id.
std::string PostFor(Change& change, int author, int rival, int time) {
  Change& his = change.Of(author);
  // The minute and the author choose one of two pairs, and a rival the second of the pair. Author
  // 7 at time 600 gives 7 + 10 = 17, 17 % 2 * 2 = 2, and with a rival index 3.
  const size_t words = static_cast<size_t>(author + time / 60) % 2 * 2 + (rival ? 1 : 0);
  Post post = NewDuel(his, kFriendly, kChallenges[words].english);
  post.mutable_duel()->set_time(time);
  // This skips the checks of TakeUp, so the caller must have made sure that both are free.
  if (rival) {
    post.mutable_duel()->set_status(kChoosing);
    post.mutable_duel()->set_reviewerid(rival);
  }
  // Copied now, because the post is moved away on the next line.
  const std::string id = post.duel().tweetid();
  Publish(his, std::move(post));
  return id;
}

const Serves kFollow([](Sandbox& servers) {
  KnowProposals(servers.tables);
  servers.battles->news.push_back([&servers](const BattleRecord& line) { Follow(servers, line); });
  servers.loop.Later(0, [&servers] { DropForsaken(servers); });  // once the battles of former ones go on
  // Who leaves no longer waits, unless he is back soon.
  servers.game.AfterLeaving([&servers](int user) {
    constexpr float kPatience = 30;
    servers.loop.Later(kPatience * servers.battle_times.pace, [&servers, user] {
      // Whoever has a session again by now keeps his challenge.
      if (servers.game.Find(user)) return;
      const auto& posts = servers.accounts.Find(user)->saved->moments();
      const auto post = std::ranges::find_if(posts, Waits);
      if (post == posts.end()) return;
      Change::Make(servers, user, [id = IdOf(*post)](Change& change) { Withdraw(change, id); });
    });
  });
});

}  // namespace

bool FindBattle(Sandbox& servers, int user, int other, const std::string& tvid, FightingADuel& found) {
  const std::string_view number = NumberOf(tvid);
  // An empty number would match records that have no tvid.
  if (number.empty()) return false;
  // The user's own account comes first, and within an account the records come before the posts. A
  // record is turned to show the user's side first; a post is handed out as its publisher sees it.
  for (const int id : {user, other}) {
    const Accounts::Account* account = servers.accounts.Find(id);
    if (!account) continue;
    for (const BattleRecord& line : account->player->brs())
      if (NumberOf(line.tvid()) == number) {
        found = DuelOf(line, user);
        return true;
      }
    for (const Post& post : account->saved->moments())
      if (post.has_duel() && post.duel().status() == kOver && NumberOf(post.duel().tvid()) == number) {
        found = post.duel();
        return true;
      }
  }
  return false;
}

void LetPeopleDuel(Change& change) {
  Sandbox& servers = change.servers;
  constexpr int kBetween = 600, kInSight = 3600;  // older ones lie far below the latest words
  int waiting = 0, latest = 0;
  for (const Accounts::Account* account : servers.accounts.All()) {
    for (const Post& post : account->saved->moments()) {
      if (!post.has_duel() || !IsOfPeople(post.duel())) continue;
      // Adds 1 for a challenge younger than an hour. Older ones do not count, so a new one may be
      // posted although they still wait.
      waiting += post.duel().status() == kWaits && change.Now() - post.duel().time() < kInSight;
      if (post.duel().status() != kWaits) latest = std::max(latest, post.duel().time());
    }
  }
  // A little earlier than the latest words: those stay on top.
  const int now = LatestWords(change.Now());
  if (!waiting)
    if (const int author = FindPerson(servers, Looking::ToPlay)) PostFor(change, author, 0, now - 100);
  // If the last duel was at 9500 and it is now 10000, 500 is less than 600 and nothing new starts.
  // With no duel at all latest is 0, and this lets the first ones through.
  if (change.Now() - latest < kBetween) return;
  const auto play = [&](int ago, bool is_over) {
    const int one = FindPerson(servers, Looking::ToWatch), other = FindPerson(servers, Looking::ToPlay, one);
    if (!one || !other || !servers.battles->IsFree(one) || !servers.battles->IsFree(other)) return;
    const std::string id = PostFor(change, one, other, now - ago);
    // Here the battle begins like that of a player; the other branch plays it out in one go.
    if (!is_over) return BeginSoon(servers, one, id, other, kFriendly);
    servers.loop.Later(0, [=, &servers] {  // keeps nobody from the next one
      servers.battles->PlayOut(GuestsFor(servers, one, other, kFriendly), kFriendly);
    });
  };
  // The older post comes first, so that the record of a finished battle lies below the one that is
  // just starting.
  if (!latest) play(1500, true);  // on the first evening
  play(30, false);
}

void ListDuels(const SavedAccount& account, Player& shown) {
  for (const Post& post : account.moments())
    if (Waits(post)) *shown.add_duels() = post.duel();
}

void TellDuel(Change& change) {
  const auto post = std::ranges::find_if(change.saved.moments(), Waits);
  if (post == change.saved.moments().end()) {
    // The client is told even when nothing waits, so that it does not go on showing an old
    // challenge.
    response1950 none;
    none.set_status(kWithdrawn);
    return change.Push(1950, none);
  }
  change.Push(1950, Posted(post->duel()));
  // The looks for a rival stopped if the author was away, so they start afresh here.
  LetPersonComeTo(change.servers, post->duel().publisherid(), post->duel().tweetid());
}

}  // namespace sandbox
