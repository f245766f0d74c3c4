#pragma once

#include <limits>

#include "engine/core/component.h"

namespace Protocol {
class response1001;
}

namespace Game {

/// Watches the connection while the player is in the game: a beat a second, the weak-network dialog after
/// missed ones, a reconnect after more, and after a long pause of the application. Lives on its own
/// persistent object from its first use on.
class UpdateHeartbeat : public engine::Component {
 public:
  static constexpr int PID1001 = 1001;

  static UpdateHeartbeat& Instance();
  /// The latest round trip in seconds; while a beat is unanswered, how long it has been out.
  static inline float PingTime = 0;
  /// Seconds on a clock that goes on while the device sleeps, and that no change of zone or date moves. Tests
  /// put another one in its place.
  static double (*RealClock)();

  void RunHeartbeat();
  /// Every frame from the server does this.
  void ResetHeartbeatCount();
  void StopReConnect();
  void ReConnect();
  void OnRsp1001(const Protocol::response1001& reply);

  void Awake() override;
  void OnApplicationPause(bool paused) override;
  void OnApplicationQuit() override;

 private:
  void Heartbeat();
  void RunReConnect();
  bool NeedHeartbeat() const;
  static double Now();

  int heartbeatCount_ = 0;  // beats since the last frame from the server
  int heartbeatFrequency_ = 1;
  int reconnectHeartbeatNum_ = 5;
  int weakNetWorkNum_ = 2;
  int applicationPauseTime_ = 20;
  int applicationPausePayTime_ = 300;
  double beginTime = 0;  // when the latest beat went out, by RealClock: frames may be long
  float smallestPingTime = std::numeric_limits<float>::max();
  double lastTime_ = 0;  // of the latest beat or frame
  bool isStopReconnect_ = false;
  double lastPause_ = -std::numeric_limits<double>::infinity();  // on a clock that counts on while asleep
  bool isShowWeakNetWorkError_ = false;

  DESCRIBE(UpdateHeartbeat, Component)
};

}  // namespace Game
