#pragma once

#include "engine/core/event.h"

// What happens between the player and the others.

namespace Game {

struct Social;

/// Whom a search has found; without a value: nobody.
inline constexpr engine::Event<Social> kSocialFound{"FriendController.SearchSocialEvent"};
/// Who is followed now.
inline constexpr engine::Event<int> kFollowed{"FriendController.AddFansEvent"};
/// Somebody applauds.
inline constexpr engine::Event<Social> kApplause{"FriendController.BePraisedEvent"};

}  // namespace Game
