/*
 * Pairs players who ask for a battle. A request stores a wish and starts a timer; when it runs
 * out, the wish is taken out and leads to a battle with a waiting player of the same type, to one
 * longer wait, or to a battle with a rival. One Matching object, shared by the two handlers at the
 * end and by the pending timers, holds the wishes. A timer carries the ticket of its wish and does
 * nothing once that wish is gone or replaced.
 */
#include <algorithm>
#include <map>
#include <memory>
#include <random>

#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battle/guests.h"
#include "sandbox/change.h"
#include "sandbox/matches/battles.h"
#include "sandbox/matches/tournament.h"
#include "sandbox/people/people.h"
#include "sandbox/state.pb.h"

// Finding somebody to play against.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kStart = 1;
constexpr float kPatience = 6;  // seconds more, while somebody else is in the house

/// Ranked play and the arena open on the star road; the arena's tournament also needs an entry.
bool MayPlay(const Accounts::Account& account, int type) {
  if (type == kPeak) return IsOpen(*account.saved, "duelModeSwitch") && MayDraft(*account.player);
  return type == kTraining || type == kStandard ||
         (type == kRanked && IsOpen(*account.saved, "peakModSwitch"));
}

class Matching : public std::enable_shared_from_this<Matching> {
 public:
  explicit Matching(Sandbox& servers) : servers_(servers) {}

  void Handle(Session& session, const request1443& request) {
    const int me = session.UserId(), type = request.battletype();
    response1443 reply;
    reply.set_itype(request.itype());
    reply.set_battletype(type);
    if (request.itype() != kStart) {
      // A battle may have begun before this cancel arrived, with the wish already used up;
      // havebattle then tells him so.
      waiting_.erase(me);
      reply.set_havebattle(!servers_.battles->IsFree(me));
      return session.Reply(reply);
    }
    if (!servers_.battles->IsFree(me) || !MayPlay(*session.account, type)) return session.Fail(kStale);
    // Asking again replaces the wish: if ticket 5 is waiting and he asks anew, the timer of 5
    // finds ticket 6 and stops.
    const int ticket = ++last_ticket_;
    waiting_[me] = {type, ticket};
    session.Reply(reply);
    Wait(me, std::uniform_real_distribution<float>(2, 4)(servers_.battles->Random()));
  }
  /// Whoever signs in anew looks for nobody: his client has begun anew, too.
  void Forget(int user) { waiting_.erase(user); }

 private:
  struct Wish {
    int type = 0;
    int ticket = 0;  // so that an older wait ends nothing
    bool is_patient = false;
  };

  // The wish must be in waiting_ before this call, since its ticket is read here; otherwise
  // operator[] would make an empty one.
  void Wait(int user, float seconds) {
    servers_.loop.Later(seconds * servers_.battle_times.pace,
                        [self = shared_from_this(), user, ticket = waiting_[user].ticket] {
                          const auto found = self->waiting_.find(user);
                          if (found == self->waiting_.end() || found->second.ticket != ticket) return;
                          self->Meet(user);
                        });
  }

  /// Whoever wants the same becomes the opponent, else a rival.
  void Meet(int user) {
    // Taking the wish out first keeps the search below from finding the user as his own opponent.
    const Wish wish = waiting_.extract(user).mapped();
    const int type = wish.type;
    const auto is_gone = [this](int who) {
      return !servers_.game.Find(who) || !servers_.battles->IsFree(who);
    };
    if (is_gone(user)) return;
    std::erase_if(waiting_, [&](const auto& who) { return is_gone(who.first); });
    const auto guest_of = [&](int who) { return battle::GuestOf(*servers_.accounts.Find(who)->player); };
    const auto begin = [&](const Battles::Guests& guests) {
      for (const battle::Room::Guest& each : guests)
        if (type == kPeak && !each.seat.is_ai) Change::Make(servers_, each.seat.Number(), EnterRun);
      servers_.battles->Begin(guests, type);
    };
    const battle::Room::Guest guest = guest_of(user);
    const auto other =
        std::ranges::find_if(waiting_, [&](const auto& who) { return who.second.type == type; });
    const auto may_come = [&](const std::shared_ptr<Session>& session) {
      return session->account && session->UserId() != user && !is_gone(session->UserId());
    };
    // may_come accepts anybody signed in and free, whatever he wants, since he may still ask. The
    // wish goes back with its old ticket, whose timer has already run, and marked patient, so this
    // longer wait happens once.
    if (other == waiting_.end() && !wish.is_patient &&
        std::ranges::any_of(servers_.game.Sessions(), may_come)) {
      waiting_[user] = {type, wish.ticket, true};
      return Wait(user, kPatience);
    }
    if (other == waiting_.end()) {
      const int wins = servers_.accounts.Find(user)->player->newarena().winbattlecount();
      begin({guest, RivalOf(servers_, guest, wins, type)});
    } else {
      // Extracting the opponent also ends his own wait: his timer will find no wish.
      const int opponent = waiting_.extract(other).key();
      begin({guest, guest_of(opponent)});
    }
  }

  Sandbox& servers_;
  // Ordered by user, so among equal wishes Meet takes the lowest user number, not whoever has
  // waited longest.
  std::map<int, Wish> waiting_;  // by user
  int last_ticket_ = 0;
};

const Serves kMatching([](Sandbox& servers) {
  const auto matching = std::make_shared<Matching>(servers);
  servers.game.OnPlayer<request1443>(
      1443, [matching](Session& session, const request1443& request) { matching->Handle(session, request); });
  servers.game.AfterLogin([matching](Session& session) { matching->Forget(session.UserId()); });
});

}  // namespace
}  // namespace sandbox
