#pragma once

namespace Game {

/// The numbers of the messages about what scrolls across the lobby.
class MarqueeController {
 public:
  static constexpr int PID2401 = 2401, PID2402 = 2402;
};

}  // namespace Game
