#pragma once

#include <array>
#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "protocol/battle_type.h"
#include "sandbox/battle/journal.h"
#include "sandbox/battle/records.h"
#include "sandbox/battle/room.h"

namespace Protocol {
class BattleRecord;
class BattleShowLog;
class request1130;
class response1444;
}  // namespace Protocol

namespace sandbox::battle {
struct Act;
}

namespace sandbox {

class Change;
class Sandbox;
class Session;

/// Battle types that the servers treat in their own way, as plain numbers of the messages.
enum BattleKind {
  kTraining = static_cast<int>(PVP::BattleType::Training),
  kFriendly = static_cast<int>(PVP::BattleType::PVPFriend),
  kTutorial = static_cast<int>(PVP::BattleType::PVPTutorial),
  kStandard = static_cast<int>(PVP::BattleType::Standard),
  kPeak = static_cast<int>(PVP::BattleType::Peak),
  kRanked = static_cast<int>(PVP::BattleType::Ranking),
  kTrial = static_cast<int>(PVP::BattleType::Trial),
  // Arranged, like friendly ones: with a friend, or with whoever knows the same password.
  kAnythingGoes = static_cast<int>(PVP::BattleType::UnlimitVs),
  kArenaOfFriends = static_cast<int>(PVP::BattleType::ArenaVs),
  kFriendlyByPassword = static_cast<int>(PVP::BattleType::Psw_FairVs),
  kAnythingGoesByPassword = static_cast<int>(PVP::BattleType::Psw_UnlimitVs),
  kArenaByPassword = static_cast<int>(PVP::BattleType::Psw_ArenaVs),
  kTwinDraft = static_cast<int>(PVP::BattleType::Arena2Vs),
  kTwinDraftByPassword = static_cast<int>(PVP::BattleType::Psw_Arena2Vs),
};

/// All running battles: who sits in which, who looks on, and what comes of them. Whatever brings two players
/// together ends here, in Open(). On the loop only.
class Battles {
 public:
  using RoomPtr = std::shared_ptr<battle::Room>;
  using Guests = std::array<battle::Room::Guest, 2>;
  struct Place {
    RoomPtr room;
    int seat = battle::kNobody;  // he looks on
    int side = seat;             // that he sees as his own
    bool IsPlaying() const { return seat != battle::kNobody; }
  };

  /// What somebody is told when his battle is over, or one that he has watched: then there is no `change`.
  using Telling = std::function<std::shared_ptr<google::protobuf::MessageLite>(
      int user, const Place& place, const battle::Room::Outcome& outcome, Change* change)>;

  explicit Battles(Sandbox& servers);

  /// Battles of this type end with a message of their own; the others are rated.
  void TellEndOf(int type, int number, Telling telling) { ends_[type] = {number, std::move(telling)}; }
  /// What everybody has done, hero by hero.
  static std::vector<Protocol::BattleShowLog> Statistics(const battle::Room& room,
                                                         const battle::Room::Outcome& outcome);

  /// Goes on with the battles and drafts that former servers have left behind.
  void GoOn();
  /// Begins a battle and tells everybody in it. `join`: Again when it takes the place of one, `before`.
  RoomPtr Open(Guests guests, int type, battle::Stream::Join join = battle::Stream::Join::New,
               const RoomPtr& before = nullptr);
  /// The same for an act of the tutorial, which leaves the player all the time he wants.
  RoomPtr OpenAct(Guests guests, const battle::Act& act);
  /// A battle among those who live here that is over at once. What else they play goes on.
  void PlayOut(Guests guests, int type);
  /// The same, but in some modes both first choose their cards from one pool.
  void Begin(Guests guests, int type);
  /// Neither plays nor prepares a battle.
  bool IsFree(int user) const;
  /// Forgets one without a result.
  void Drop(const RoomPtr& room);
  /// Where a player is; null when he is in no battle. Holds until the next message.
  const Place* Find(int user) const;
  const Place* Find(Session& session) const;

  /// Hear of every battle as profiles will keep it: when it begins, still without a winner, and when it is
  /// over.
  std::vector<std::function<void(const Protocol::BattleRecord& line)>> news;

  std::function<void(Guests guests, int type)> draft;
  std::function<bool(int user)> drafts;  // right now
  std::function<void()> go_on_drafting;

  const battle::Rules& Rules();
  std::mt19937& Random() { return random_; }

  // What players ask for.
  void Watch(Session& session, const Protocol::request1130& request);
  void Replay(Session& session, const std::string& name);
  /// From one player to the other, or to everybody.
  void Relay(Session& session, int number, const google::protobuf::MessageLite& message, bool to_all = false);
  /// Somebody has signed in. He may have left a battle behind.
  void Return(Session& session, Change& change, bool lost_connection);

 private:
  using Message = std::shared_ptr<google::protobuf::MessageLite>;

  void Send(const battle::Room& room, int seat, int number, const google::protobuf::MessageLite& body);
  RoomPtr Furnish(Guests guests, int type, unsigned seed);
  void End(const RoomPtr& room, const battle::Room::Outcome& outcome);
  void Announce(Protocol::BattleRecord line);
  void Pay(const std::map<int, Place>& players, const battle::Room::Outcome& outcome);
  /// How it ended for him, and the number of that message.
  std::pair<int, Message> ResultFor(int user, const Place& place, const battle::Room::Outcome& outcome,
                                    Change* change);
  std::shared_ptr<Protocol::response1444> Rate(int user, const Place& place,
                                               const battle::Room::Outcome& outcome);
  void AddStarsOfOther(const battle::Room& room, int seat, Protocol::response1444& result) const;
  void LeaveAudience(int user);
  /// Somebody who lives here plays against another one, for those who want to watch.
  RoomPtr OpenFor(int person);
  Protocol::response1111 WithAudience(const battle::Room& room, Protocol::response1111 start) const;
  /// Somebody comes in the middle of a battle.
  void LetIn(Session& session, const battle::Room& room, battle::Stream::Join join) const;

  Sandbox& servers_;
  std::optional<battle::Rules> rules_;
  std::map<int, std::pair<int, Telling>> ends_;    // by battle type; with the number of the message
  std::map<int, Place> places_;                    // by user
  std::map<int, std::pair<int, Message>> unseen_;  // how it ended for those who looked on and lost their line
  std::map<const battle::Room*, battle::Journal> journals_;
  std::mt19937 random_;
  battle::Records records_;
};

}  // namespace sandbox
