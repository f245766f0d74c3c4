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
  static constexpr auto DisconnectEvent = kConnectionLost;
  static constexpr auto ReconnectEvent = kReconnected;
  static constexpr auto ReconnectTimeOutEvent = kReconnectFailed;
  static constexpr auto AccountErrorEvent = kShutOut;
  static constexpr engine::Event<> BattleNotExistEvent{"BattleReconnectController.BattleNotExistEvent"};

  /// The models hold another battle, or the same one anew. Whoever keeps something of the old one takes the
  /// new; then its heroes and cards come, and whose turn it is.
  static constexpr engine::Event<> RebuiltEvent{"BattleReconnectController.RebuiltEvent"};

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
