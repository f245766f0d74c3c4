#pragma once

#include <functional>
#include <string_view>
#include <utility>

#include "engine/core/event.h"

namespace Game {

/// Runs after the listeners of an event, for as long as the program does: clearing the message bus, which
/// happens when a battle is left, does not touch it. For what only models need; screens listen.
///
///   const AfterEvent kCounts(kMailsArrived, CountMails);
struct AfterEvent {
  template <class... A>
  AfterEvent(const engine::Event<A...>& event, std::function<void()> call) {
    Enter(event.name, std::move(call));
  }

  /// MessageCenter does this.
  static void Run(std::string_view event);

 private:
  static void Enter(std::string_view event, std::function<void()> call);
};

}  // namespace Game
