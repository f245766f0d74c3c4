#pragma once

#include <algorithm>
#include <array>
#include <asio.hpp>
#include <functional>
#include <memory>
#include <random>
#include <span>
#include <string>
#include <vector>

#include "proto/proto_Response/BattleResponse.pb.h"
#include "sandbox/battle/pace.h"
#include "sandbox/battle/stream.h"
#include "sandbox/battle/times.h"
#include "sandbox/servers/clock.h"

namespace sandbox {
class Tables;
}

namespace sandbox::battle {

/// One running battle: its two seats, who looks on, its clocks and its record. The rival, when there is one,
/// plays by itself. On the loop only.
class Room : public std::enable_shared_from_this<Room> {
 public:
  struct Guest {
    Seat seat;
    Lineup lineup;
    // Of whoever plays by himself: see Think and ThinkAhead.
    int mistakes = 0;  // in a hundred plays
    int looks = 0;     // to the end of the battle; 0: he only thinks of the next play
    // Of a player, so that he meets others who are neither too good nor the same again.
    std::vector<int> met;  // rivals of his last battles, the latest first
    int won = 5;           // of the last ten
  };
  struct Tally {
    int damage = 0, healing = 0, shielded = 0;
  };
  struct Outcome {
    int winner = 0;
    bool gave_up = false;
    std::array<Tally, kCells> heroes;
    std::array<Tally, 2> items;
    std::array<int, 2> felled{};                 // heroes of the other side
    std::array<int, 2> cards{}, super_skills{};  // played
    std::array<int, 2> mana{};                   // spent
    std::array<int, 2> standing{};               // heroes at the end

    bool HasWon(int seat) const { return winner == seat; }
  };
  /// To a seat, or to all who look on: kNobody.
  using Send = std::function<void(int seat, int number, const google::protobuf::MessageLite& body)>;
  using Answer = std::function<void(const Protocol::response1112& events)>;

  Room(Loop& loop, const sandbox::Clock& clock, const Rules& rules, const Tables& tables,
       std::array<Guest, 2> guests, int battle_type, Times times, unsigned seed);

  /// Set both before Start.
  Send send;
  std::function<void(const Outcome& outcome)> over;
  /// May be set: hears each wish as soon as it is done, before anybody else hears what came of it. With
  /// lineups and seed they are the whole battle.
  std::function<void(const Intention& wish)> note;

  /// Before Start: in place of what chance has dealt.
  void SetOut(const Battle& battle) { now_ = battle; }
  void Start(std::string id, Stream::Join join = Stream::Join::New);
  /// Instead of Start: does the wishes of a battle again that former servers have left behind. Its turn
  /// begins anew. False when the rules have changed, and it would not be the same battle: `standings` tell
  /// how it stood at its beginning and after each wish.
  bool GoOn(std::string id, std::span<const Intention> wishes, std::span<const uint64_t> standings);
  /// A seat wants something. The answer comes at once, empty or with a refusal when it is not to be.
  void Wish(int seat, const google::protobuf::Any& wish, const Answer& answer);
  void GiveUp(int seat);
  /// Whoever is awaited has let all his time pass.
  void TimeOut();
  /// After Start: both sides play by themselves, each as well as its guest does, at once and to the end.
  void PlayOut();
  /// He would rather not hear what the heroes say at the beginning. True when both wouldn't.
  bool WantsToSkip(int seat);
  /// A hero's super skill is ready, or no longer (no cell): the other one sees it.
  void Aim(int seat, const std::string& cell);
  Protocol::response1122 AimOf(int seat) const;
  /// For trials: something else changes the battle, in the seat's own turn. Then everybody hears how it
  /// stands now, save the seat itself when it `knows`. Only while IsTurnOf(seat).
  void Change(int seat, const std::function<void(Battle&)>& change, bool knows = false);
  /// The same for an item that comes into his hand.
  void Lend(int seat, int item);
  /// For somebody who comes in the middle of it.
  Protocol::response1111 Snapshot(Stream::Join join) const;
  /// All of it, to be seen again; without result.
  const Protocol::response1140& Record() const { return record_; }

  const std::string& Id() const { return id_; }
  int Type() const { return type_; }
  const Battle& Now() const { return now_; }
  const Stream& Words() const { return stream_; }
  bool IsOver() const { return now_.phase == Phase::Over; }
  bool IsTurnOf(int seat) const { return now_.phase == Phase::Turn && now_.turn == seat; }
  const std::array<Guest, 2>& Guests() const { return guests_; }
  float Show() const;  // seconds until all has been seen

 private:
  using Clock = std::chrono::steady_clock;

  void Do(const Intention& wish, int asker, const Answer& answer);
  Events Act(const Intention& wish, Protocol::response1112& told);
  void Open();
  void Count(const Events& events);
  void Continue();
  void SetClock(int seconds);
  bool Awaits(int side) const;
  Intention WishOf(int side) const;
  void LetRivalPlay();
  void RivalPlays();
  void Hint(int side, const Intention& wish);
  void Comment(int winner);
  void After(asio::steady_timer& timer, float seconds, void (Room::*then)());

  const sandbox::Clock& world_;  // for what clients are told
  const Rules& rules_;
  Stream stream_;
  std::array<Guest, 2> guests_;
  const int type_;
  const Times times_;
  const Pace pace_;

  std::string id_;
  Battle now_;
  Protocol::response1140 record_;
  Outcome outcome_;
  int use_side_ = 0;
  std::mt19937 random_;
  Clock::time_point seen_;     // when the clients will have shown what they have been told
  int ends_ = 0;               // the running turn, or the opening
  std::array<int, 2> idle_{};  // turns let pass, one after the other
  int plays_ = 0;              // in this turn
  bool has_hinted_ = false;
  std::array<bool, 2> wants_to_skip_{};
  std::array<std::string, 2> aims_;  // cells of heroes whose super skill is ready
  asio::steady_timer clock_, rival_;
};

}  // namespace sandbox::battle
