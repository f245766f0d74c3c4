#pragma once

namespace Protocol {
class response2401;
class response2402;
}  // namespace Protocol

namespace Game {

/// Hears what is to scroll across the lobby: `Singleton<MarqueeController>`.
class MarqueeController {
 public:
  static constexpr int PID2401 = 2401, PID2402 = 2402;

  MarqueeController();

 private:
  void OnRsp2401(const Protocol::response2401& push);
  void OnRsp2402(const Protocol::response2402& push);
};

}  // namespace Game
