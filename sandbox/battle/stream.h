#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sandbox/battle/rules.h"

namespace google::protobuf {
class Any;
}
namespace Protocol {
class BCard;
class BCell;
class BTeam;
class response1111;
}  // namespace Protocol

namespace sandbox::battle {

/// Who sits at a side, as all the others see him.
struct Seat {
  std::string id;  // the player's in decimal; a rival's row of Cfg_ArenaNPC_Json
  std::string name, avatar, signature;
  bool is_ai = false;
  int rank = 0;
  std::vector<int> collects;  // items: emojis, card back, monument
  std::map<int, int> skins;   // of heroes; others wear the ordinary one
  std::map<int, int> foils;   // of heroes, equipment and items: the foil's item
  int tried = 0;              // the hero whom a trial is about: clients hear of him first

  int Number() const { return std::stoi(id); }
};

/// What happens in a battle, in the words of the protocol. Everybody gets the same: both players, watchers
/// and the record.
///
/// Names: a hero is "10001_1002" (seat, hero), a card "skill31", a state "s14". His super skill is
/// "skill10001_1002": it stays his wherever he goes.
class Stream {
 public:
  using Packed = google::protobuf::RepeatedPtrField<google::protobuf::Any>;
  /// How the battle comes to a client.
  enum class Join { New = 1, Again, Watched };

  Stream(const Rules& rules, std::array<Seat, 2> seats) : rules_(rules), seats_(std::move(seats)) {}

  /// The battle as it stands. `ends`: the opening's end or the turn's, in seconds of the server's clock.
  Protocol::response1111 Snapshot(const Battle& battle, Join join, int ends) const;
  /// Appends what `Apply` has told.
  void Tell(const Battle& after, const Events& events, Packed& packed) const;
  /// Appends the choice that is open, which whoever comes in the middle of it has to hear after the snapshot.
  void TellOffer(const Battle& battle, Packed& packed) const;
  /// What a player wants; nothing when it cannot be read. It may still be refused.
  std::optional<Intention> Read(const google::protobuf::Any& wish, int side, const Battle& battle) const;

  const Seat& seat(int side) const { return seats_[side]; }
  std::string CellId(const Battle& battle, int cell) const;  // empty: nobody
  int CellOf(const Battle& battle, std::string_view id) const;

 private:
  friend class Teller;
  std::string CardId(const Battle& battle, uint16_t uid) const;
  std::optional<uint16_t> CardOf(const Battle& battle, std::string_view id) const;
  void Write(const Battle& battle, const Card& card, int ty, Protocol::BCard& record) const;
  /// What lies there, but not what will be drawn next.
  template <class Pile>
  void WriteLibrary(const Battle& battle, const Pile& pile,
                    google::protobuf::RepeatedPtrField<Protocol::BCard>& records) const;
  void WriteHero(const Battle& battle, int cell, Protocol::BCell& record) const;
  void Write(const Battle& battle, int side, int ends, Protocol::BTeam& team) const;
  template <class Record>
  void WriteEffects(const State& state, Record& record) const;

  const Rules& rules_;
  std::array<Seat, 2> seats_;
};

}  // namespace sandbox::battle
