#include <algorithm>
#include <memory>
#include <string>

#include "config/guide_tables.h"
#include "proto/proto_Request/TutorialRequest.pb.h"
#include "proto/proto_Response/TutorialResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battle/acts.h"
#include "sandbox/battle/guests.h"
#include "sandbox/change.h"
#include "sandbox/matches/battles.h"
#include "sandbox/player/start_player.h"
#include "sandbox/state.pb.h"

// The four battles in which new players learn the game.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kActEnds = 2202;

Tutorial& RecordOf(Player& player, int level) {
  for (Tutorial& record : *player.mutable_tutorials())
    if (record.tutorialid() == level) return record;
  Tutorial& made = *player.add_tutorials();
  made.set_tutorialid(level);
  return made;
}

/// The highest act that he may play; the one after the last says that he is through.
int ReachedBy(const Player& player) {
  int level = 1;
  for (const Tutorial& record : player.tutorials()) level = std::max(level, record.tutorialid());
  return level;
}

void LeaveAct(Battles& battles, int user) {
  if (const Battles::Place* place = battles.Find(user);
      place && place->IsPlaying() && place->room->Type() == kTutorial)
    battles.Drop(Battles::RoomPtr(place->room));
}

/// An act begins anew whenever it is asked for: whoever comes back may have lost the old one, and how that
/// ended no longer matters.
void Start(Change& change, const request2201& request) {
  const int level = request.tutorialid(), me = change.player.actinfo().userid();
  Battles& battles = *change.servers.battles;
  LeaveAct(battles, me);
  Battles::Guests guests{battle::GuestOf(change.player)};
  if (level > ReachedBy(change.player) || !battles.IsFree(me) ||
      !battle::CastOf(change.tables, level, guests))
    return change.Fail(kGone);
  auto& unheard = *change.saved.mutable_unheard();
  unheard.erase(std::remove_if(unheard.begin(), unheard.end(),
                               [](const Unheard& note) { return note.number() == kActEnds; }),
                unheard.end());
  Tutorial& record = RecordOf(change.player, level);
  record.set_num(record.num() + 1);
  response2201 reply;
  *reply.mutable_tutorial() = record;
  change.Reply(reply);
  battles.OpenAct(std::move(guests), battle::Act::Of(level).Again(record.num() - 1));
}
const Answers kStartAct(2201, Start);

/// Everything that an outcome says of the account.
void Fill(const Player& player, response2202& result) {
  *result.mutable_tutorials() = player.tutorials();
  *result.mutable_lups() = player.lineups();
  for (const Tutorial& record : player.tutorials())
    result.set_battlecount(result.battlecount() + record.num());
}

std::shared_ptr<response2202> End(const Player& player, const Battles::Place& place,
                                  const battle::Room::Outcome& outcome, Change* change) {
  constexpr int kAtOnce = 2;
  const auto result = std::make_shared<response2202>();
  const bool won = outcome.HasWon(place.side);
  result->set_res(won);
  result->set_endtype(outcome.gave_up ? kAtOnce : 1);
  if (!change) {  // he only watches, but takes the lineups for his own
    Fill(player, *result);
    return result;
  }
  // The rivals of these battles have the numbers of their levels.
  const int level = place.room->Words().seat(1 - place.seat).Number();
  if (won && ReachedBy(change->player) <= level) {
    RecordOf(change->player, level + 1);
    if (const auto* row = change->tables.Row<Game::Cfg_NewerLevel_JsonReader>(level))
      *result->mutable_awards() = change->GiveAward(row->certainReward);
  }
  Fill(change->player, *result);
  return result;
}

void Skip(Change& change, const request2203&) {
  constexpr int kSkipped = 1;
  LeaveAct(*change.servers.battles, change.player.actinfo().userid());
  RecordOf(change.player, kTutorialDone);
  change.Reply(response2203());
  response2202 result;
  result.set_skiptype(kSkipped);
  Fill(change.player, result);
  change.Push(kActEnds, result);
}
const Answers kSkip(2203, Skip);

const Serves kTutorials([](Sandbox& servers) {
  servers.battles->TellEndOf(kTutorial, kActEnds,
                             [&servers](int user, const Battles::Place& place,
                                        const battle::Room::Outcome& outcome, Change* change) {
                               return End(*servers.accounts.Find(user)->player, place, outcome, change);
                             });
});

}  // namespace
}  // namespace sandbox
