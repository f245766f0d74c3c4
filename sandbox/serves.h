#pragma once

#include <functional>

namespace sandbox {

class Sandbox;

/// A feature adds its messages to the game server, from its own file:
///
///     const Serves kMails([](Sandbox& servers) {
///       servers.game.On<request1801>(1801, [](Session& session, const request1801& request) { ... });
///     });
class Serves {
 public:
  explicit Serves(std::function<void(Sandbox&)> add);
  /// All features, once the servers stand.
  static void All(Sandbox& servers);
};

}  // namespace sandbox
