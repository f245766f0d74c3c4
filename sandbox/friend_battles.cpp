/*
 * Lets two players agree on a battle, through an invitation or a shared password, and starts it
 * once both have chosen a lineup. An arrangement is stored under its host, waits for the guest to
 * accept, gathers one lineup from each side and is erased as its battle begins; the stages go to
 * the clients as push 1913. Passwords live in a map of their own and merely bring two people
 * together: a challenge makes the arrangement afterwards. Rivals, who have no account, accept by a
 * timer. One shared object holds this state for its message handlers.
 */
#include <algorithm>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Request/PwdMatchRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Response/PwdMatchResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battle/guests.h"
#include "sandbox/battles.h"
#include "sandbox/sandbox.h"
#include "sandbox/serves.h"

// Battles that two players arrange: friends, or people who know the same password.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kFairByPassword = 12;
// Arrange turns away any other type, and the end message 1920 is registered for each of these.
constexpr int kFriendlyTypes[] = {kFriendly, 10, 11, kFairByPassword, 13, 14, 16, 17};
constexpr int kPasswordSeconds = 60;
// Multiplied by the pace before use: with a pace of 0.5 the delay is 3.
constexpr float kRivalComes = 6;  // to somebody who waits alone
constexpr int kAtHome = 8;        // a game state

// How far an arrangement has come: response1913.status.
enum Stage {
  // These numbers go to the client as they are, from 1 up to 9 for kStarts, so their order is
  // fixed. None is 0, which Arrange returns for success.
  kInvited = 1,
  kTakenBack,
  kAccepted,
  kRefused,
  kInAFight,
  kNoFriend,
  kChoose,
  kHasChosen,
  kStarts
};

// Has to be owned by a shared_ptr: the timers call shared_from_this, which keeps the object alive
// until they have run.
class Arrangements : public std::enable_shared_from_this<Arrangements> {
 public:
  explicit Arrangements(Sandbox& servers) : servers_(servers) {}

  void Invite(Session& session, const request1911& request);
  void Answer(Session& session, const request1912& request);
  void Choose(Session& session, const request1914& request);
  void EnterRoom(Session& session, const request3101& request);
  void Challenge(Session& session, const request3102& request);
  void TellStatus(Session& session, const request3103& request);

 private:
  struct Arrangement {
    int guest = 0;  // the invited one; a rival's row of Cfg_ArenaNPC_Json
    int type = 0;
    bool accepted = false;
    // One entry for each side, so two of them mean that both have chosen. Choosing again
    // overwrites one's own.
    std::map<int, int> lineups;  // chosen so far, by user
  };
  using Arranged = std::map<int, Arrangement>;  // by the user who has invited

  bool IsRival(int user) const { return servers_.accounts.Find(user) == nullptr; }
  /// What somebody is doing; 0 when he is away.
  int StatusOf(int user) const {
    if (IsRival(user)) return kAtHome;
    const Session* session = servers_.game.Find(user);
    // A session whose doing is 0 counts as 1, since 0 would mean that he is away.
    return session ? std::max(1, session->doing) : 0;
  }
  bool IsBusy(int user) const { return !servers_.battles->IsFree(user) || Of(user) != arranged_.end(); }
  Arranged::const_iterator Of(int user) const {
    return std::ranges::find_if(
        arranged_, [&](const auto& each) { return each.first == user || each.second.guest == user; });
  }
  Arranged::iterator Of(int user) {
    // A guest is not a key of the map, so the const version searches all of it; the key it finds
    // then leads to an iterator that may be changed.
    const auto found = std::as_const(*this).Of(user);
    return found == arranged_.end() ? arranged_.end() : arranged_.find(found->first);
  }

  Friend FriendOf(int user) const;
  void Tell(int user, Stage stage, int about, int type);
  /// 0, or the stage that tells why not.
  int Arrange(int host, int guest, int type);
  void StartChoosing(Arranged::iterator arranged);
  void Begin(Arranged::iterator arranged);

  Sandbox& servers_;
  // A player is in one of these at most, as host or as guest, because Arrange turns away whoever
  // is busy. A rival may be the guest of several hosts at once.
  Arranged arranged_;
  // Nobody waits under two passwords: EnterRoom first removes whatever he has here.
  std::map<int, int> rooms_;  // password: who waits there
};

// Accounts are looked up first, then the rivals' table. A number found in neither keeps just its
// id and status.
Friend Arrangements::FriendOf(int user) const {
  Friend record;
  record.set_friendid(user);
  record.set_status(StatusOf(user));
  if (const Accounts::Account* account = servers_.accounts.Find(user)) {
    const Player& player = *account->player;
    record.set_name(player.actinfo().nickname());
    record.set_lv(player.baseinfo().playerlv());
    record.set_avatarid(player.baseinfo().avatar());
    record.set_arenarank(player.ranking().rank());
    record.set_stars(player.newarena().stars());
    return record;
  }
  for (const nlohmann::json& row : servers_.tables.Rows("Cfg_ArenaNPC_Json")) {
    if (row.value("id", 0) != user) continue;
    record.set_name(servers_.tables.Text(row.value("name_language", "")));
    // Portrait 12 becomes the avatar "12_0".
    record.set_avatarid(std::to_string(row.value("portrait", 0)) + "_0");
    record.set_lv(1);
  }
  return record;
}

// Without a session nothing is sent, so callers may tell a rival or somebody who has left without
// asking first.
void Arrangements::Tell(int user, Stage stage, int about, int type) {
  Session* session = servers_.game.Find(user);
  if (!session) return;
  response1913 push;
  *push.mutable_friend_() = FriendOf(about);
  push.set_status(stage);
  push.set_battletype(type);
  session->Push(1913, push);
}

int Arrangements::Arrange(int host, int guest, int type) {
  // Nothing tells this class when a client leaves, so stale arrangements are cleared here, before
  // IsBusy looks at them. Otherwise somebody whose partner has gone would still count as busy.
  std::erase_if(arranged_, [this](const auto& each) {
    return !StatusOf(each.first) || !StatusOf(each.second.guest);  // one of them has left
  });
  if (host == guest || std::ranges::find(kFriendlyTypes, type) == std::end(kFriendlyTypes)) return kNoFriend;
  if (!StatusOf(guest)) return kRefused;
  // A rival is not asked whether he is busy, so several hosts can invite the same one.
  if (IsBusy(host) || (!IsRival(guest) && IsBusy(guest))) return kInAFight;
  arranged_[host] = {.guest = guest, .type = type};
  Tell(guest, kInvited, host, type);
  if (IsRival(guest))
    servers_.loop.Later(servers_.battle_times.pace, [self = shared_from_this(), host, guest] {
      // The invitation may have been taken back or replaced since. It is looked up anew by host
      // and guest, as an iterator kept from before could be invalid by now.
      const auto found = self->arranged_.find(host);
      if (found != self->arranged_.end() && found->second.guest == guest && !found->second.accepted)
        self->StartChoosing(found);
    });
  return 0;
}

void Arrangements::StartChoosing(Arranged::iterator arranged) {
  auto& [host, arrangement] = *arranged;
  arrangement.accepted = true;
  Tell(host, kChoose, arrangement.guest, arrangement.type);
  Tell(arrangement.guest, kChoose, host, arrangement.type);
  // A rival sends no choice. This entry stands in for it, so that the host's own choice makes two;
  // Begin never reads the 0.
  if (IsRival(arrangement.guest)) arrangement.lineups[arrangement.guest] = 0;
}

void Arrangements::Begin(Arranged::iterator arranged) {
  // A copy, not a reference, because the next line erases the original. From there on neither side
  // counts as arranged, whether the battle begins or not.
  const auto [host, arrangement] = *arranged;
  arranged_.erase(arranged);
  // Both sides are checked in turn. The first one found away or occupied ends it, and the other
  // one hears of that.
  for (const auto& [one, other] : {std::pair{host, arrangement.guest}, {arrangement.guest, host}}) {
    if (StatusOf(one) && servers_.battles->IsFree(one)) continue;
    return Tell(other, kRefused, one, arrangement.type);  // he has found something else meanwhile
  }
  Tell(host, kStarts, arrangement.guest, arrangement.type);
  Tell(arrangement.guest, kStarts, host, arrangement.type);
  const auto guest_of = [&](int user) {
    // Throws if the user has no lineup, so Begin may be called only when both have chosen, as
    // Choose makes sure.
    return battle::GuestOf(*servers_.accounts.Find(user)->player, arrangement.lineups.at(user));
  };
  const battle::Room::Guest first = guest_of(host);
  // A rival is made to go with the host's guest, which is why that one is built first.
  Battles::Guests guests{first, IsRival(arrangement.guest)
                                    ? battle::RivalFor(first, servers_.tables, servers_.battles->Random(),
                                                       battle::kSeasoned, arrangement.guest)
                                    : guest_of(arrangement.guest)};
  if (arrangement.type == kFriendly || arrangement.type == kFairByPassword) battle::MakeEven(guests);
  servers_.battles->Begin(std::move(guests), arrangement.type);
}

// ---- What players ask for ----

void Arrangements::Invite(Session& session, const request1911& request) {
  constexpr int kInvite = 1;
  const int me = session.UserId();
  // The reply is empty in any case; how it went comes as a push of 1913.
  session.Reply(response1911());
  if (request.status() == kInvite) {
    const auto mine = arranged_.find(me);
    // An accepted arrangement stays. Arrange then finds the host busy and he is told kInAFight.
    if (mine != arranged_.end() && !mine->second.accepted) arranged_.erase(mine);  // he has changed his mind
    const int refused = Arrange(me, request.friendid(), request.battetype());
    if (refused) Tell(me, static_cast<Stage>(refused), request.friendid(), request.battetype());
    return;
  }
  // Any other status takes the arrangement back, and either side may do so.
  const auto mine = Of(me);
  if (mine == arranged_.end()) return;
  const int other = mine->first == me ? mine->second.guest : mine->first;
  Tell(other, kTakenBack, me, mine->second.type);
  arranged_.erase(mine);
}

void Arrangements::Answer(Session& session, const request1912& request) {
  constexpr int kAccept = 1;
  const int me = session.UserId();
  session.Reply(response1912());
  const auto mine = Of(me);
  if (mine == arranged_.end()) return;
  if (request.status() == kAccept) {
    // Only the guest can accept, and only once: a second message must not start the choosing
    // again.
    if (mine->second.guest == me && !mine->second.accepted) StartChoosing(mine);
    return;
  }
  const int other = mine->first == me ? mine->second.guest : mine->first;
  Tell(other, kRefused, me, mine->second.type);
  arranged_.erase(mine);
}

void Arrangements::Choose(Session& session, const request1914& request) {
  const int me = session.UserId();
  const auto mine = Of(me);
  if (mine == arranged_.end() || !mine->second.accepted) return;
  Arrangement& arrangement = mine->second;
  arrangement.lineups[me] = request.lupidx();
  for (const int each : {mine->first, arrangement.guest}) Tell(each, kHasChosen, me, arrangement.type);
  // Begin erases the arrangement, so nothing here may use it afterwards.
  if (arrangement.lineups.size() == 2) Begin(mine);
}

void Arrangements::EnterRoom(Session& session, const request3101& request) {
  constexpr int kEnter = 1, kAlone = 1, kMet = 2;
  const int me = session.UserId(), password = request.pwd();
  // This also is how one leaves: any other op has nothing more to do. It keeps a player from
  // meeting himself and guarantees that whoever is found below still has a session.
  std::erase_if(rooms_,
                [&](const auto& room) { return room.second == me || !servers_.game.Find(room.second); });
  response3101 reply;
  reply.set_pwd(password);
  if (request.op() != kEnter) return session.Reply(reply);
  // The entry is taken out, so a third player with the same password begins to wait anew.
  if (const auto found = rooms_.extract(password)) {
    reply.set_result(kMet);
    *reply.mutable_player() = FriendOf(found.mapped());
    // The same message serves twice: first with the one who waited, then with the one who came.
    session.Reply(reply);
    *reply.mutable_player() = FriendOf(me);
    return servers_.game.Find(found.mapped())->Push(3101, reply);
  }
  rooms_[password] = me;
  reply.set_result(kAlone);
  reply.set_timeout(servers_.clock.Now() + kPasswordSeconds);
  session.Reply(reply);
  servers_.loop.Later(kRivalComes * servers_.battle_times.pace, [self = shared_from_this(), me, password] {
    // With others in the house, one of them may be on the way.
    const auto found = self->rooms_.find(password);
    Session* waiting = self->servers_.game.Find(me);
    // He may have left, met somebody or changed his password since; then no rival is sent.
    if (found == self->rooms_.end() || found->second != me || !waiting) return;
    if (self->servers_.game.Sessions().size() > 1) return;
    // As with two players, this is only the meeting. The battle needs a Challenge, in which the
    // rival is recognised by his missing account.
    self->rooms_.erase(found);
    response3101 met;
    met.set_result(kMet);
    met.set_pwd(password);
    const battle::Room::Guest player = battle::GuestOf(waiting->Player());
    const battle::Room::Guest rival =
        battle::RivalFor(player, self->servers_.tables, self->servers_.battles->Random());
    *met.mutable_player() = self->FriendOf(std::stoi(rival.seat.id));
    waiting->Push(3101, met);
  });
}

void Arrangements::Challenge(Session& session, const request3102& request) {
  constexpr int kAsked = 1, kBackToHim = 2, kBackToThePassword = 3;
  const int refused = Arrange(session.UserId(), request.targetuserid(), request.battletype());
  response3102 reply;
  // Success gives 1 and kInAFight gives 2; kRefused and kNoFriend both give 3.
  reply.set_result(!refused ? kAsked : refused == kInAFight ? kBackToHim : kBackToThePassword);
  session.Reply(reply);
}

void Arrangements::TellStatus(Session& session, const request3103& request) {
  response3103 reply;
  reply.set_userid(request.targetuserid());
  reply.set_status(StatusOf(request.targetuserid()));
  session.Reply(reply);
}

const Serves kFriendBattles([](Sandbox& servers) {
  // Each handler holds a share of this object, so it lives as long as one of them is registered.
  const auto all = std::make_shared<Arrangements>(servers);
  // The type of the request is deduced from the method, so a number cannot be tied to a method
  // that takes another message.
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
  for (const int type : kFriendlyTypes)
    servers.battles->TellEndOf(
        type, 1920, [type](int, const Battles::Place& place, const battle::Room::Outcome& outcome) {
          constexpr int kAtOnce = 2;
          const auto result = std::make_shared<response1920>();
          for (const BattleShowLog& log : Battles::Statistics(*place.room, outcome))
            *result->add_showlogs() = log;
          result->set_endtype(outcome.gave_up ? kAtOnce : 1);
          result->set_battleresult(outcome.HasWon(place.seat));
          result->set_battletype(type);
          return result;
        });
});

}  // namespace
}  // namespace sandbox
