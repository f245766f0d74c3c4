#pragma once

#include "engine/core/event.h"

namespace Game {

/// The time of a pool in sight is over.
inline constexpr engine::Event<> kDrawPoolEnded{"UILobbyDrawItem.InvalidEvent"};
/// Once more: the pool and a DrawType.
inline constexpr engine::Event<int, int> kDrawAgain{"ShopController.DrawCardAgainEvent"};

}  // namespace Game
