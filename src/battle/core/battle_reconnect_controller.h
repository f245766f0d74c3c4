#pragma once

namespace Game {

/// What a battle hears when the connection is lost and comes back.
class BattleReconnectController {
 public:
  // Bus events, all without payload.
  static constexpr const char* DisconnectEvent = "BattleReconnectController.DisconnectEvent";
  static constexpr const char* ReconnectEvent = "BattleReconnectController.ReconnectEvent";
  static constexpr const char* ReconnectTimeOutEvent = "BattleReconnectController.ReconnectTimeOutEvent";
  static constexpr const char* AccountErrorEvent = "BattleReconnectController.AccountErrorEvent";
};

}  // namespace Game
