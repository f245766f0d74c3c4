#pragma once

#include <string>

#include "sandbox/battle/room.h"

namespace Protocol {
class BattleRecord;
class CareerData;
}  // namespace Protocol

namespace sandbox {

class Change;
class SavedAccount;
class Sandbox;

// What profiles tell of a career.

/// A battle is over; `seat`: his own.
void CountBattle(Change& change, const Protocol::BattleRecord& line, int seat,
                 const battle::Room::Outcome& outcome);
/// He looks on at a battle, or sees it again.
void CountWatched(Change& change, const std::string& battle);

/// All of it.
Protocol::CareerData CareerOf(Sandbox& servers, const SavedAccount& owner);

}  // namespace sandbox
