#pragma once

#include "engine/core/event.h"

// What becomes of the connection to the game server while somebody plays.

namespace Game {

inline constexpr engine::Event<> kConnectionLost{"BattleReconnectController.DisconnectEvent"};
/// He is in again, with everything as the server knows it now.
inline constexpr engine::Event<> kReconnected{"BattleReconnectController.ReconnectEvent"};
/// After that, unless a battle waits for him: what he was in the middle of goes on.
inline constexpr engine::Event<> kMayGoOn{"LoginController.MayGoOn"};
inline constexpr engine::Event<> kReconnectFailed{"BattleReconnectController.ReconnectTimeOutEvent"};
/// Somebody has signed in with his account elsewhere.
inline constexpr engine::Event<> kShutOut{"BattleReconnectController.AccountErrorEvent"};
/// The game is in front again.
inline constexpr engine::Event<> kInFrontAgain{"UpdateHeartbeat.InFrontAgain"};

}  // namespace Game
