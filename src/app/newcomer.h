#pragma once

#include "app/battle_visitor.h"

namespace Game {

/// Learns the game as its tutorial teaches it, from the first film to the lobby, with nothing but his finger.
class Newcomer {
 public:
  Newcomer(Visitor& visitor, BattleVisitor::Sight sight) : visitor_(visitor), sight_(std::move(sight)) {}

  /// From the login into the lobby.
  void Learn();
  /// Closes what greets him there, in whatever order it comes: presents, prizes and what is new.
  void Arrive();
  /// Taps on whatever waits for it, until it is so.
  void GoOn(std::string_view until, const std::function<bool()>& is_there);

 private:
  Visitor& visitor_;
  BattleVisitor::Sight sight_;
};

}  // namespace Game
