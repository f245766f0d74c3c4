#pragma once

#include <array>
#include <chrono>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <string>

#include "sandbox/battle/records.h"
#include "sandbox/battle/room.h"

namespace Protocol {
class request1130;
class response1444;
}  // namespace Protocol

namespace sandbox {

class Sandbox;
class Session;

/// Battle types that the servers treat in their own way.
enum BattleKind { kTraining = 1, kFriendly = 3, kStandard = 5, kPeak = 6, kRanked = 7, kTrial = 9 };

/// All running battles: who sits in which, who looks on, and what comes of them. Whatever brings two players
/// together ends here, in Open(). On the loop only.
class Battles {
 public:
  using RoomPtr = std::shared_ptr<battle::Room>;
  using Guests = std::array<battle::Room::Guest, 2>;
  struct Place {
    RoomPtr room;
    int seat = battle::kNobody;  // he looks on
    bool IsPlaying() const { return seat != battle::kNobody; }
  };

  explicit Battles(Sandbox& servers);

  /// Begins a battle and tells everybody in it. `road`: Again when it takes the place of one.
  RoomPtr Open(Guests guests, int type, battle::Stream::Road road = battle::Stream::Road::New);
  /// Forgets one without a result.
  void Drop(const RoomPtr& room);
  /// Where a player is; null when he is in no battle. Holds until the next message.
  const Place* Find(int user) const;
  const Place* Find(Session& session) const;

  const battle::Rules& Rules();
  std::mt19937& Random() { return random_; }

  // What players ask for.
  void Watch(Session& session, const Protocol::request1130& request);
  void Replay(Session& session, const std::string& name);
  /// From one player to the other, or to everybody.
  void Relay(Session& session, int number, const google::protobuf::MessageLite& message, bool to_all = false);
  /// Somebody has signed in. He may have left a battle behind.
  void Return(Session& session, bool lost_connection);

 private:
  /// How a battle ended, for somebody who may not have heard it.
  struct Result {
    int number = 0;
    std::shared_ptr<google::protobuf::MessageLite> message;
    std::weak_ptr<Session> told;
    std::chrono::steady_clock::time_point at;
    bool MayBeUnheard() const;
  };

  void Send(const battle::Room& room, int seat, int number, const google::protobuf::MessageLite& body);
  void End(const RoomPtr& room, const battle::Room::Outcome& outcome);
  /// The result as one of them gets it, or somebody who looked on.
  Result ResultFor(int user, const Place& place, const battle::Room::Outcome& outcome);
  void AddStarsOfOther(const battle::Room& room, int seat, Protocol::response1444& result) const;
  void LeaveAudience(int user);
  Protocol::response1111 Snapshot(const battle::Room& room, battle::Stream::Road road) const;

  Sandbox& servers_;
  std::optional<battle::Rules> rules_;
  std::map<int, Place> places_;  // by user
  std::map<int, Result> results_;
  RoomPtr rivals_;  // two of them, for somebody who wants to watch
  std::mt19937 random_;
  battle::Records records_;
};

}  // namespace sandbox
