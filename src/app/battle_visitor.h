#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>

#include "app/visitor.h"
#include "battle/core/battle_card.h"
#include "battle/core/role.h"

namespace Game {

/// Plays a whole battle with the player's finger, by what the player sees: drags cards onto the stage, taps
/// heroes, ends his turns. He is no master, but strikes where it helps.
class BattleVisitor {
 public:
  /// Hears of the sights on the way by name, each once, in the moment in which it can be seen.
  using Sight = std::function<void(const std::string& name)>;
  BattleVisitor(Visitor& visitor, Sight sight) : visitor_(visitor), sight_(std::move(sight)) {}

  /// From the opening hand, or from where the battle stands, until the result has come.
  void Play();
  /// Does what the owl shows him, as he shows it. False when there is nothing.
  bool FollowHint();

 private:
  /// Takes its time for a sight that is new, and hurries past it later.
  void Look(float seconds, const std::string& name);
  bool IsNew(const std::string& name) const { return !seen_.contains(name); }
  void SettleHand();
  void WatchOthers();
  void TakeTurn();
  bool WaitForRest();
  bool Choose();
  bool CastSuperSkill();
  bool PlayCard();
  void PlayCard(const PVP::CardPtr& card);
  void Aim();

  Visitor& visitor_;
  Sight sight_;
  std::set<std::string> seen_;
  std::set<std::string> tried_;  // cards and heroes of this turn
};

}  // namespace Game
