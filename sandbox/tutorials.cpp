/*
 * Runs the teaching battles from the request that starts one to the message that tells how it
 * ended. The player's list of tutorial records is the shared state: Start counts an attempt in the
 * record of its level, and a first win adds the record of the next level. End is called by the
 * battles when a room of type kTutorial is over and builds message 2202. Skipping pushes the same
 * message, but adds the record after the last level at once.
 */
#include <algorithm>
#include <array>
#include <memory>
#include <string>

#include "proto/proto_Request/TutorialRequest.pb.h"
#include "proto/proto_Response/TutorialResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/battle/guests.h"
#include "sandbox/battles.h"
#include "sandbox/sandbox.h"
#include "sandbox/serves.h"

// The four battles in which new players learn the game.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kGone = 200002;
// The levels are 1 to 4. Winning level 4 adds a record for 5, so that number means that everything
// is done, and skipping writes the same one.
constexpr int kLevels = 4, kAllDone = kLevels + 1;
constexpr int kRivalsMistakes = 70;

// Adds the record when the player has none for this level. Asking twice therefore never makes a
// duplicate, and a new record starts with a num of zero.
Tutorial& RecordOf(Player& player, int level) {
  for (Tutorial& record : *player.mutable_tutorials())
    if (record.tutorialid() == level) return record;
  Tutorial& made = *player.add_tutorials();
  made.set_tutorialid(level);
  return made;
}

// Null when the tables have no such level. Start refuses the request then, and End gives no award.
const nlohmann::json* RowOf(const Tables& tables, int level) {
  for (const nlohmann::json& row : tables.Rows("Cfg_NewerLevel_Json"))
    if (row.value("id", 0) == level) return &row;
  return nullptr;
}

/// The row's own cards, whatever the player has.
battle::Lineup LineupOf(const nlohmann::json& row) {
  battle::Lineup lineup;
  const auto heroes = row.value("lineUpHeroes", std::vector<int>());
  const auto equipment = row.value("lineUpEquips", std::vector<int>());
  const auto items = row.value("lineUpItems", std::vector<int>());
  // A list in the row may be shorter or longer than the lineup. Places beyond its end keep their
  // default, and surplus entries are dropped.
  for (size_t i = 0; i < lineup.members.size(); ++i) {
    if (i < heroes.size()) lineup.members[i].hero = heroes[i];
    if (i < equipment.size()) lineup.members[i].equipment = equipment[i];
  }
  std::copy_n(items.begin(), std::min(items.size(), lineup.items.size()), lineup.items.begin());
  return lineup;
}

void Start(Sandbox& servers, Session& session, const request2201& request) {
  const nlohmann::json* row = RowOf(servers.tables, request.tutorialid());
  // Tested before anything is written, so that a refused start neither adds a record nor counts as
  // an attempt.
  if (!row || !servers.battles->IsFree(session.UserId())) return session.Fail(kGone);
  Tutorial& record = RecordOf(session.Player(), request.tutorialid());
  // Counts battles begun, not battles won. Fill adds these numbers up for the battle count.
  record.set_num(record.num() + 1);
  servers.accounts.Save(*session.account);
  response2201 reply;
  *reply.mutable_tutorial() = record;
  session.Reply(reply);

  battle::Room::Guest player = battle::GuestOf(session.Player());
  player.lineup = LineupOf(*row);
  // End reads the level back from the rival's id, so the number given here has to agree with the
  // level of the row.
  battle::Room::Guest rival = battle::RivalFor(player, servers.tables, servers.battles->Random(), 0,
                                               row->value("npcId", request.tutorialid()));
  rival.mistakes = kRivalsMistakes;
  servers.battles->Open({player, rival}, kTutorial);
}

/// Everything that an outcome says of the account.
void Fill(const Player& player, response2202& result) {
  *result.mutable_tutorials() = player.tutorials();
  *result.mutable_lups() = player.lineups();
  for (const Tutorial& record : player.tutorials())
    result.set_battlecount(result.battlecount() + record.num());
}

// The outcome is written for each battle, the account's progress only when the place is still
// playing. The rival sits at 1 - seat, as there are two seats, 0 and 1.
std::shared_ptr<response2202> End(Sandbox& servers, int user, const Battles::Place& place,
                                  const battle::Room::Outcome& outcome) {
  constexpr int kAtOnce = 2;
  const auto result = std::make_shared<response2202>();
  const bool won = outcome.HasWon(place.seat);
  result->set_res(won);
  result->set_endtype(outcome.gave_up ? kAtOnce : 1);
  if (!place.IsPlaying()) return result;
  Player& player = *servers.accounts.Find(user)->player;
  // The rivals of these battles have the numbers of their levels.
  const int level = std::stoi(place.room->Words().seat(1 - place.seat).id);
  const auto is_next = [&](const Tutorial& record) { return record.tutorialid() > level; };
  // A record above this level shows that it was won before or skipped. With records 1 and 2, a win
  // in level 2 adds record 3 and gives the award; a second win finds record 3 and gives nothing.
  // After a skip, record 5 blocks the awards of all four levels.
  if (won && std::ranges::none_of(player.tutorials(), is_next)) {
    RecordOf(player, level + 1);
    if (const nlohmann::json* row = RowOf(servers.tables, level))
      *result->mutable_awards() = GiveAward(player, servers.tables, row->value("certainReward", 0));
  }
  // Comes after the new record is made, so that the client hears at once of the level that has
  // just opened. The battle count is added onto the result, which must therefore be a fresh one.
  Fill(player, *result);
  return result;
}

const Serves kTutorials([](Sandbox& servers) {
  servers.game.OnPlayer<request2201>(
      2201, [&servers](Session& session, const request2201& request) { Start(servers, session, request); });
  servers.game.OnPlayer<request2203>(2203, [&servers](Session& session, const request2203&) {
    constexpr int kSkipped = 1;
    // Only a running tutorial is dropped. A battle of another type goes on, though the skip is
    // still recorded.
    if (const Battles::Place* place = servers.battles->Find(session);
        place && place->IsPlaying() && place->room->Type() == kTutorial)
      servers.battles->Drop(Battles::RoomPtr(place->room));
    RecordOf(session.Player(), kAllDone);
    servers.accounts.Save(*session.account);
    // The empty reply answers the request itself. The new state follows as a push of 2202, the
    // message that also ends a battle.
    session.Reply(response2203());
    response2202 result;
    result.set_skiptype(kSkipped);
    Fill(session.Player(), result);
    session.Push(2202, result);
  });
  servers.battles->TellEndOf(
      kTutorial, 2202,
      [&servers](int user, const Battles::Place& place, const battle::Room::Outcome& outcome) {
        return End(servers, user, place, outcome);
      });
});

}  // namespace
}  // namespace sandbox
