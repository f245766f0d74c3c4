#pragma once

#include <memory>

#include "engine/core/event.h"

// What happens to the player's cards and to what dresses him up.

namespace Game {

struct BaseCard;

/// Card id, how many he owns now, how many came.
inline constexpr engine::Event<int, int, int> kCardGained{"CardController.OnRefreshCard"};
/// The hero wears another skin.
inline constexpr engine::Event<std::shared_ptr<BaseCard>> kSkinChanged{"CardController.OnRefreshSkin"};

}  // namespace Game
