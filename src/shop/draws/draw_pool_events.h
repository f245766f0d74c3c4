#pragma once

#include "engine/core/event.h"

namespace Game {

/// The time of a pool in sight is over.
inline constexpr engine::Event<> kDrawPoolEnded{"UILobbyDrawItem.InvalidEvent"};

}  // namespace Game
