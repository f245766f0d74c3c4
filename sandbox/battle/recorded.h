#pragma once

#include <array>
#include <vector>

#include "proto/proto_Response/BattleResponse.pb.h"
#include "sandbox/battle/stream.h"

namespace sandbox::battle {

/// A whole battle as a client is told of it, made at once and without any connection.
struct RecordedBattle {
  struct Play {
    Protocol::response1112 told;
    Battle after;
  };

  std::array<Seat, 2> seats;
  Protocol::response1111 start;  // the opening hands still lie open
  std::vector<Play> plays;       // the first two settle them

  /// The same as somebody gets it who wants to see a battle again.
  Protocol::response1140 Replay() const;
};

/// Chance lineups of one level, both sides played by rivals who make so many mistakes in a hundred plays; one
/// that makes nothing else plays anything legal. The same arguments always give the same battle. The seats
/// are "10001", who begins when `seed` is even, and "101".
RecordedBattle Record(const Rules& rules, unsigned seed, int level = 1, int mistakes = 20);

}  // namespace sandbox::battle
