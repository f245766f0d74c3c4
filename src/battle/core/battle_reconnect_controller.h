#pragma once

#include "battle/core/battle_types.h"
#include "net/connection_events.h"

namespace Protocol {
class response1111;
}

namespace Game {

/// Enters a battle in its middle: after a lost connection, and to watch somebody else's.
/// `Singleton<BattleReconnectController>`.
class BattleReconnectController {
 public:
  // Bus events, all without payload.
  static constexpr const char* DisconnectEvent = kConnectionLost.name.data();
  static constexpr const char* ReconnectEvent = kReconnected.name.data();
  static constexpr const char* ReconnectTimeOutEvent = kReconnectFailed.name.data();
  static constexpr const char* AccountErrorEvent = kShutOut.name.data();
  static constexpr const char* BattleNotExistEvent = "BattleReconnectController.BattleNotExistEvent";

  static bool IsBattleScene();
  /// Throws away what there is of a battle and builds the server's, in the running scene or once it has
  /// loaded.
  void DoBattleReconnect(const Protocol::response1111& response);

 private:
  void ClearFight();
  void InitRoundTime(const Protocol::response1111& response);
  void InitTurnRound(const Protocol::response1111& response);
  void RefreshBattle();
  void InitRoles();
  void InitRoleBuffs();
  void InitCard(PVP::TeamType side);
};

}  // namespace Game
