#include <algorithm>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "model/people/doing.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Request/PwdMatchRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Response/PwdMatchResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "protocol/friend_fight.h"
#include "sandbox/battle/guests.h"
#include "sandbox/change.h"
#include "sandbox/matches/battles.h"
#include "sandbox/people/friends.h"
#include "sandbox/people/people.h"
#include "sandbox/state.pb.h"

// Battles that two players arrange: friends, or people who know the same password.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kFriendlyTypes[] = {kFriendly,           kAnythingGoes,           kArenaOfFriends,
                                  kFriendlyByPassword, kAnythingGoesByPassword, kArenaByPassword,
                                  kTwinDraft,          kTwinDraftByPassword};
constexpr int kSecondsToAnswer = 30, kPasswordSeconds = 60;  // clocks that the players see
constexpr float kPersonComes = 6;                            // to somebody who waits alone
constexpr int kAtPassword = static_cast<int>(Game::Constant::EnumGameModelType::SearchMatching);

using Stage = FriendFight;

/// Both sides hear of every step. Whoever has lost his connection hears the latest one when he is back.
class Arrangements : public std::enable_shared_from_this<Arrangements> {
 public:
  explicit Arrangements(Sandbox& servers) : servers_(servers) {}

  void Invite(Session& session, const request1911& request);
  void Answer(Session& session, const request1912& request);
  void Choose(Session& session, const request1914& request);
  void EnterRoom(Session& session, const request3101& request);
  void Challenge(Session& session, const request3102& request);
  void TellStatus(Session& session, const request3103& request);

  void StartsAnew(int user);
  void ComesBack(Session& session);
  void Leaves(int user);

 private:
  struct Arrangement {
    int guest = 0;  // the invited one
    int type = 0;
    bool accepted = false;
    int clock = 0;               // of the one who waits; 0: nobody does
    std::map<int, int> lineups;  // chosen so far, by user; -1: the one in use
  };
  using Arranged = std::map<int, Arrangement>;  // by the user who has invited
  /// It lasts as long as the clock that he sees. While his connection is lost, nobody meets him there.
  struct PasswordRoom {
    int password = 0, until = 0;
    bool operator==(const PasswordRoom&) const = default;
  };
  struct Met {
    int password = 0, other = 0;
  };
  struct News {
    int number = 0, time = 0;
    std::shared_ptr<google::protobuf::MessageLite> message;
  };

  /// People who have come to a password stay with it until they play.
  int DoingByPassword(int user) {
    return Accounts::IsPerson(user) && !IsBusy(user) ? kAtPassword : DoingOf(servers_, user);
  }
  bool IsBusy(int user) { return !servers_.battles->IsFree(user) || Of(user) != arranged_.end(); }
  Arranged::iterator Of(int user) {
    return std::ranges::find_if(
        arranged_, [&](const auto& each) { return each.first == user || each.second.guest == user; });
  }

  void Tell(int user, Stage stage, int about, int type);
  template <class Message>
  void Tell(int user, int number, const Message& message);
  /// Nothing, or the stage that tells why not.
  std::optional<Stage> Arrange(int host, int guest, int type, bool by_password);
  /// Those who live here think for a moment, then accept, or not.
  void LetPersonAnswer(int host, int person, bool by_password);
  void StartChoosing(Arranged::iterator arranged);
  /// With the clock of the one who waits it is over, even if he has gone.
  void StartClock(int host);
  void Begin(Arranged::iterator arranged);
  void Cancel(int user, Stage stage);
  /// To somebody who answers what is over: he has not heard of it.
  void TellItIsOff(int user, int other, int type) {
    if (servers_.accounts.Find(other)) Tell(user, Stage::Cancel, other, type);
  }

  /// Somebody else who is here and waits with the same password; 0: nobody.
  int WaitsFor(int user, int password);
  /// Who has come to his password while his connection was lost waits there, too.
  bool FindsPartner(int user);
  /// One of those who live here, after a while.
  void LetPersonCome(int user);
  /// Nor does he hear any more whom he has met there.
  void LeaveRoom(int user);
  /// What `user` hears of the other one.
  response3101 Meet(int user, int other, int password);

  Sandbox& servers_;
  Arranged arranged_;
  std::map<int, PasswordRoom> rooms_;  // by who waits there
  std::map<int, Met> met_;             // by user: whom a password has brought, and may bring again
  std::map<int, News> latest_;         // by user
  int clocks_ = 0;                     // started so far
};

template <class Message>
void Arrangements::Tell(int user, int number, const Message& message) {
  if (Accounts::IsPerson(user)) return;
  latest_[user] = {number, servers_.clock.Now(), std::make_shared<Message>(message)};
  if (Session* session = servers_.game.Find(user)) session->Push(number, message);
}

void Arrangements::Tell(int user, Stage stage, int about, int type) {
  response1913 push;
  *push.mutable_friend_() = FriendOf(servers_, about, *servers_.accounts.Find(user)->saved);
  push.set_status(static_cast<int>(stage));
  push.set_battletype(type);
  Tell(user, 1913, push);
}

std::optional<Stage> Arrangements::Arrange(int host, int guest, int type, bool by_password) {
  if (host == guest || !servers_.accounts.Find(guest) ||
      std::ranges::find(kFriendlyTypes, type) == std::end(kFriendlyTypes))
    return Stage::NoFriend;
  const SavedAccount &me = *servers_.accounts.Find(host)->saved,
                     &other = *servers_.accounts.Find(guest)->saved;
  if (!by_password && (!me.follows().contains(guest) || !other.follows().contains(host)))
    return Stage::NoFriend;
  const auto theirs = arranged_.find(guest);
  if (theirs != arranged_.end() && theirs->second.guest == host && !theirs->second.accepted)
    return std::nullopt;  // both have asked at once: the first invitation stands
  const int state = by_password ? DoingByPassword(guest) : DoingOf(servers_, guest);
  if (IsBusy(host) || IsBusy(guest) || Game::IsInBattle(state)) return Stage::Fight;
  if (!state || (!by_password && !Game::MayBeChallenged(state))) return Stage::Refuse;
  arranged_[host] = {.guest = guest, .type = type};
  latest_.erase(host);  // what became of earlier ones
  StartClock(host);
  Tell(guest, Stage::Revice, host, type);
  if (Accounts::IsPerson(guest)) LetPersonAnswer(host, guest, by_password);
  return std::nullopt;
}

void Arrangements::LetPersonAnswer(int host, int person, bool by_password) {
  constexpr int kRefusals = 4;  // one in so many
  std::mt19937& random = servers_.battles->Random();
  const float seconds = 2 + static_cast<float>(random() % 4);
  const bool refuses = !by_password && random() % kRefusals == 0;
  servers_.loop.Later(
      seconds * servers_.battle_times.pace, [self = shared_from_this(), host, person, refuses] {
        const auto found = self->arranged_.find(host);
        if (found == self->arranged_.end() || found->second.guest != person || found->second.accepted) return;
        if (refuses)
          self->Cancel(person, Stage::Refuse);
        else
          self->StartChoosing(found);
      });
}

void Arrangements::StartChoosing(Arranged::iterator arranged) {
  auto& [host, arrangement] = *arranged;
  if (!servers_.battles->IsFree(host)) return Cancel(host, Stage::Fight);
  arrangement.accepted = true;
  arrangement.clock = 0;
  Tell(host, Stage::ChooseStart, arrangement.guest, arrangement.type);
  Tell(arrangement.guest, Stage::ChooseStart, host, arrangement.type);
  if (Accounts::IsPerson(arrangement.guest)) arrangement.lineups[arrangement.guest] = -1;
}

void Arrangements::StartClock(int host) {
  const int clock = arranged_.at(host).clock = ++clocks_;
  servers_.clock.Later(kSecondsToAnswer, [self = shared_from_this(), host, clock] {
    const auto found = self->arranged_.find(host);
    if (found != self->arranged_.end() && found->second.clock == clock) self->Cancel(host, Stage::TimeOver);
  });
}

void Arrangements::Begin(Arranged::iterator arranged) {
  const auto [host, arrangement] = *arranged;
  for (const int user : {host, arrangement.guest})  // somebody else may have found him meanwhile
    if (!Accounts::IsPerson(user) && !servers_.battles->IsFree(user)) return Cancel(user, Stage::Fight);
  arranged_.erase(arranged);
  Tell(host, Stage::MatchEnd, arrangement.guest, arrangement.type);
  Tell(arrangement.guest, Stage::MatchEnd, host, arrangement.type);
  const auto guest_of = [&](int user) {
    latest_.erase(user);
    return Accounts::IsPerson(user)
               ? GuestAs(servers_, user)
               : battle::GuestOf(*servers_.accounts.Find(user)->player, arrangement.lineups.at(user));
  };
  Battles::Guests guests{guest_of(host), guest_of(arrangement.guest)};
  if (arrangement.type == kFriendly || arrangement.type == kFriendlyByPassword) battle::MakeEven(guests);
  servers_.battles->Begin(std::move(guests), arrangement.type);
}

/// `user` has had enough of it; the other one hears why.
void Arrangements::Cancel(int user, Stage stage) {
  const auto mine = Of(user);
  if (mine == arranged_.end()) return;
  const int other = mine->first == user ? mine->second.guest : mine->first, type = mine->second.type;
  const bool accepted = mine->second.accepted;
  arranged_.erase(mine);
  latest_.erase(user);
  Tell(other, stage, user, type);
  // His own choice of a lineup may be opening this very moment, or still be open when he comes back.
  if (accepted || !servers_.game.Find(user)) Tell(user, stage, other, type);
}

// ---- Coming and going ----

/// His client no longer shows whom he waits for.
void Arrangements::StartsAnew(int user) {
  LeaveRoom(user);
  const auto mine = arranged_.find(user);
  if (mine != arranged_.end() && !mine->second.accepted) Cancel(user, Stage::Cancel);
}

void Arrangements::ComesBack(Session& session) {
  constexpr int kSecondsOfInterest = 60;
  const int me = session.UserId();
  if (const auto mine = Of(me); mine != arranged_.end() && mine->second.accepted) {
    auto& [host, arrangement] = *mine;
    if (!session.returns && arrangement.lineups.erase(me)) arrangement.clock = 0;  // he is asked anew
    // What he chose without a connection has not arrived.
    if (arrangement.lineups.contains(me)) return Tell(me, Stage::ChooseEnd, me, arrangement.type);
    return Tell(me, Stage::ChooseStart, host == me ? arrangement.guest : host, arrangement.type);
  }
  if (session.doing != kAtPassword) LeaveRoom(me);  // he had no connection to tell it
  if (FindsPartner(me)) return;
  if (rooms_.contains(me)) LetPersonCome(me);  // somebody may have come in vain
  const auto news = latest_.find(me);
  if (news == latest_.end()) return;
  if (servers_.clock.Now() - news->second.time <= kSecondsOfInterest)
    session.Push(news->second.number, *news->second.message);
  else
    latest_.erase(news);
}

void Arrangements::Leaves(int user) {
  // A lost connection may come back.
  servers_.loop.Later(kSecondsToAnswer * servers_.battle_times.pace, [self = shared_from_this(), user] {
    if (!self->servers_.game.Find(user)) self->Cancel(user, Stage::TimeOver);
  });
}

// ---- What players ask for ----

void Arrangements::Invite(Session& session, const request1911& request) {
  constexpr int kInvite = 1;
  const int me = session.UserId();
  session.Reply(response1911());
  if (request.status() != kInvite) {
    const auto chosen = Of(me);
    const bool waits = chosen != arranged_.end() && chosen->second.lineups.contains(me);
    return Cancel(me,
                  waits ? Stage::TimeOver : Stage::Cancel);  // his clock was faster than that of the servers
  }
  const auto mine = arranged_.find(me);
  if (mine != arranged_.end() && !mine->second.accepted)
    Cancel(me, Stage::Cancel);  // he has changed his mind
  if (const auto refused = Arrange(me, request.friendid(), request.battetype(), false))
    if (servers_.accounts.Find(request.friendid()))
      Tell(me, *refused, request.friendid(), request.battetype());
}

void Arrangements::Answer(Session& session, const request1912& request) {
  constexpr int kAccept = 1;
  const int me = session.UserId();
  session.Reply(response1912());
  if (request.status() != kAccept) return Cancel(me, Stage::Refuse);
  const auto mine = Of(me);
  if (mine == arranged_.end()) return TellItIsOff(me, request.friendid(), request.battetype());
  if (mine->second.guest == me && !mine->second.accepted) StartChoosing(mine);
}

void Arrangements::Choose(Session& session, const request1914& request) {
  const int me = session.UserId();
  const auto mine = Of(me);
  if (mine == arranged_.end()) {
    Tell(me, Stage::ChooseEnd, me, request.itype());
    return TellItIsOff(me, request.friendid(), request.itype());
  }
  if (!mine->second.accepted) return;
  Arrangement& arrangement = mine->second;
  arrangement.lineups[me] = request.lupidx();
  for (const int each : {mine->first, arrangement.guest}) Tell(each, Stage::ChooseEnd, me, arrangement.type);
  if (arrangement.lineups.size() == 2) return Begin(mine);
  StartClock(mine->first);
}

int Arrangements::WaitsFor(int user, int password) {
  for (const auto& [other, room] : rooms_)
    if (other != user && room.password == password && room.until >= servers_.clock.Now() &&
        servers_.game.Find(other))
      return other;
  return 0;
}

bool Arrangements::FindsPartner(int user) {
  const auto mine = rooms_.find(user);
  if (mine == rooms_.end() || mine->second.until < servers_.clock.Now()) return false;
  const int password = mine->second.password, other = WaitsFor(user, password);
  if (!other) return false;
  for (const auto& [one, met] : {std::pair(user, other), std::pair(other, user)}) {
    rooms_.erase(one);
    Tell(one, 3101, Meet(one, met, password));
  }
  return true;
}

void Arrangements::LetPersonCome(int user) {
  servers_.loop.Later(
      kPersonComes * servers_.battle_times.pace, [self = shared_from_this(), user, room = rooms_.at(user)] {
        // With others in the house, one of them may be on the way.
        const auto found = self->rooms_.find(user);
        if (found == self->rooms_.end() || found->second != room || room.until < self->servers_.clock.Now() ||
            !self->servers_.game.Find(user) || self->servers_.game.Sessions().size() > 1)
          return;
        const int person = FindPerson(self->servers_, Looking::ToPlay);
        if (!person) return;
        self->rooms_.erase(found);
        self->Tell(user, 3101, self->Meet(user, person, room.password));
      });
}

void Arrangements::LeaveRoom(int user) {
  rooms_.erase(user);
  if (const auto news = latest_.find(user); news != latest_.end() && news->second.number == 3101)
    latest_.erase(news);
}

response3101 Arrangements::Meet(int user, int other, int password) {
  constexpr int kMet = 2;
  met_[user] = {password, other};
  response3101 met;
  met.set_pwd(password);
  met.set_result(kMet);
  *met.mutable_player() = FriendOf(servers_, other, *servers_.accounts.Find(user)->saved);
  met.mutable_player()->set_status(DoingByPassword(other));
  return met;
}

void Arrangements::EnterRoom(Session& session, const request3101& request) {
  constexpr int kEnter = 1, kAlone = 1;
  const int me = session.UserId(), password = request.pwd();
  rooms_.erase(me);
  latest_.erase(me);
  met_.erase(me);
  response3101 reply;
  reply.set_pwd(password);
  if (request.op() != kEnter) return session.Reply(reply);
  for (const auto& [other, met] : met_)
    if (met.password == password && met.other == me && DoingOf(servers_, other) == kAtPassword)
      return session.Reply(Meet(me, other, password));
  if (const int other = WaitsFor(me, password)) {
    rooms_.erase(other);
    session.Reply(Meet(me, other, password));
    return Tell(other, 3101, Meet(other, me, password));
  }
  const int until = servers_.clock.Now() + kPasswordSeconds;
  rooms_[me] = {password, until};
  reply.set_result(kAlone);
  reply.set_timeout(until);
  session.Reply(reply);
  LetPersonCome(me);
}

void Arrangements::Challenge(Session& session, const request3102& request) {
  constexpr int kAsked = 1, kBackToHim = 2, kBackToThePassword = 3;
  const auto refused = Arrange(session.UserId(), request.targetuserid(), request.battletype(), true);
  response3102 reply;
  reply.set_result(!refused ? kAsked : refused == Stage::NoFriend ? kBackToThePassword : kBackToHim);
  session.Reply(reply);
}

void Arrangements::TellStatus(Session& session, const request3103& request) {
  response3103 reply;
  reply.set_userid(request.targetuserid());
  reply.set_status(DoingByPassword(request.targetuserid()));
  session.Reply(reply);
}

const Serves kFriendBattles([](Sandbox& servers) {
  const auto all = std::make_shared<Arrangements>(servers);
  const auto add = [&]<class Request>(int number, void (Arrangements::*handle)(Session&, const Request&)) {
    servers.game.OnPlayer<Request>(number, [all, handle](Session& session, const Request& request) {
      ((*all).*handle)(session, request);
    });
  };
  add(1911, &Arrangements::Invite);
  add(1912, &Arrangements::Answer);
  add(1914, &Arrangements::Choose);
  add(3101, &Arrangements::EnterRoom);
  add(3102, &Arrangements::Challenge);
  add(3103, &Arrangements::TellStatus);
  servers.game.AfterLogin([all](Session& session) {
    if (!session.returns) all->StartsAnew(session.UserId());
  });
  servers.game.AfterEntering([all](Session& session) { all->ComesBack(session); });
  servers.game.AfterLeaving([all](int user) { all->Leaves(user); });
  for (const int type : kFriendlyTypes)
    servers.battles->TellEndOf(
        type, 1920, [type](int, const Battles::Place& place, const battle::Room::Outcome& outcome, Change*) {
          constexpr int kAtOnce = 2;
          const auto result = std::make_shared<response1920>();
          for (const BattleShowLog& log : Battles::Statistics(*place.room, outcome))
            *result->add_showlogs() = log;
          result->set_endtype(outcome.gave_up ? kAtOnce : 1);
          result->set_battleresult(outcome.HasWon(place.side));
          result->set_battletype(type);
          return result;
        });
});

}  // namespace
}  // namespace sandbox
