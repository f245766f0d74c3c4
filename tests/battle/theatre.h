#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "battle/core/battle_types.h"
#include "engine/core/object.h"
#include "tests/battle/refereed_battle.h"

/// The whole client in a battle: its scene, heroes, cards and dialogs. Only drawing and connection are
/// missing: what the server says comes from a RefereedBattle, at once. Needs a world with the game's bundles
/// and tables.
class Theatre {
 public:
  using Join = RefereedBattle::Join;

  explicit Theatre(const sandbox::battle::Rules& rules);
  ~Theatre();

  /// A new battle, seen up to the opening hands. False when something stands still.
  bool Begin(unsigned seed, Join join = Join::New);
  /// A battle of old, from its opening hands to its result.
  bool SeeAgain(unsigned seed);
  /// Both sides exchange any cards; the first turn begins.
  bool SettleHands();
  /// Somebody does anything, and it is seen to its end.
  bool Play();

  /// The same, but the player acts with his finger: cards are dragged, heroes and buttons tapped. False also
  /// when the client does not let him do what the rules allow.
  bool SettleByHand();
  /// Only that: he has yet to confirm.
  bool Mark(const RefereedBattle::Intention& exchange);
  bool PlayByHand();

  /// Tells the client what follows from `wish`; the replay has yet to begin.
  void Tell(const RefereedBattle::Intention& wish);
  /// The super skill of this rival is ready; empty: none is.
  void Aim(const std::string& cell);
  /// The connection was lost, and the client comes back into the battle.
  void ComeBack();
  /// So was its scene.
  void SignInAgain();
  /// The battle is over: presses the way on of whatever follows, until its scene is left. False when nothing
  /// leads on.
  bool GoHome();
  /// As in a rehearsal: the player's heroes change places, or all begins again, in the running scene.
  void Rearrange(const std::array<int, 4>& order);
  bool BeginAgain(unsigned seed);
  /// Leaves the battle, whatever plays.
  void Leave();
  /// From now on anything may happen while the battle is seen: lost connections, closed dialogs, frames that
  /// hang, a device that sleeps. `Pictures`: they vanish, and motions are cut.
  enum class Ghosts { None, Life, Pictures };
  void Haunt(Ghosts by = Ghosts::Pictures) { ghosts_ = by; }

  /// The server forgets, repeats, mixes up and breaks some of what it tells. The client then knows what it
  /// can, until it comes back.
  void Garble(bool garble) { garbled_ = garble; }

  /// Frames until all that the client was told has been seen. False when it stands still: a minute is more
  /// than anything takes.
  bool Watch();
  void Frame();
  bool IsQuiet() const;

  /// Where server and client differ, or what stands still; empty when all is well.
  std::string Trouble() const;
  RefereedBattle& battle() { return *battle_; }

  std::function<void()> each_frame;  // after it
  float frame = 1 / 30.f;            // seconds
  int opening = 30;                  // seconds to choose the opening hand
  int result_type = 1;               // the kind of battle that its end speaks of
  double watched = 0;                // seconds of the game, all in all

 private:
  bool WatchUntil(bool (Theatre::*there)() const, float seconds);
  bool Stands() const;
  void SetClock();
  void TellResult(bool at_once = false);
  void Disturb();
  void Mix(RefereedBattle::Packed& told);

  /// True once the client has asked the server for it.
  bool Ask(const RefereedBattle::Intention& wish);
  bool AskForOthers(const RefereedBattle::Intention& exchange);
  bool AskForCard(const std::string& uid, int target);
  bool AskForSuperSkill(int cell, int target);
  void Drag(engine::Vec2 from, engine::Vec2 to);
  void Tap(engine::Vec2 point);
  bool TapButton(std::string_view name);
  std::optional<engine::Vec2> PlaceOf(const engine::Object& widget) const;
  std::optional<engine::Vec2> PlaceOfHero(int cell) const;
  std::string CardOf(int uid) const;
  bool Refuses(const RefereedBattle::Intention& wish);
  void Frames(int count);

  void GoOut();

  const sandbox::battle::Rules& rules_;
  std::unique_ptr<RefereedBattle> battle_;
  bool still_ = false;
  Ghosts ghosts_ = Ghosts::None;
  bool garbled_ = false;
  bool cut_short_ = false;
  std::string aim_;
  bool asked_ = false;    // the server for something
  bool refused_ = false;  // the client did not
  std::function<void(float, int)> open_icon_;
  std::string story_;  // of what has happened to it
};
