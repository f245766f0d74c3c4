/*
 * Plays a battle from start to end in one call, without clients. For the side whose move it is,
 * Think chooses, Apply changes the state and lists the events, and the stream turns these into the
 * message kept beside the new state. Replay joins those messages into one.
 */
#include "sandbox/battle/recorded.h"

#include <google/protobuf/any.pb.h>

#include <random>
#include <string>

#include "proto/proto_Share/BattleData.pb.h"
#include "sandbox/battle/balance.h"
#include "sandbox/battle/think.h"

namespace sandbox::battle {

namespace {

constexpr int kMostPlays = 1000;  // no battle lasts so long; a broken one ends here

}  // namespace

RecordedBattle Record(const Rules& rules, unsigned seed, int level, int mistakes) {
  std::mt19937 random(seed);
  // Both lineups come from the one generator, so the second depends on the numbers that the first
  // has used up.
  const Lineup first = AnyLineup(rules, random, level);
  const std::array lineups{first, AnyLineup(rules, random, level)};
  RecordedBattle record{.seats = {Seat{.id = "10001", .name = "Maren"}, Seat{.id = "101", .is_ai = true}}};
  const Stream stream(rules, record.seats);
  Battle now = Begin(rules, lineups, seed, static_cast<int>(seed % 2));
  record.start = stream.Snapshot(now, Stream::Join::New, 0);
  record.start.set_battletype(1);
  record.start.set_battleid(std::to_string(seed));
  while (now.phase != Phase::Over && record.plays.size() < kMostPlays) {
    // In the opening side 0 settles its hand first, then side 1.
    const int side = now.phase == Phase::Opening ? (now.sides[0].ready ? 1 : 0) : now.turn;
    Events events;
    now = Apply(rules, now, Think(rules, now, side, mistakes), &events);
    RecordedBattle::Play& play = record.plays.emplace_back();
    play.after = now;
    stream.Tell(now, events, *play.told.mutable_srvevents());
  }
  return record;
}

Protocol::response1140 RecordedBattle::Replay() const {
  Protocol::response1140 replay;
  *replay.mutable_rsp1111() = start;
  for (const Play& play : plays) replay.mutable_srvevents()->MergeFrom(play.told.srvevents());
  // Without plays or a winner, as when kMostPlays cuts a battle off, winteamid stays unset.
  if (!plays.empty() && plays.back().after.winner != kNobody)
    replay.set_winteamid(seats[plays.back().after.winner].Number());
  return replay;
}

}  // namespace sandbox::battle
