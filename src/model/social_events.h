#pragma once

#include "engine/core/event.h"
#include "model/moment_model.h"

// What happens between the player and the others.

namespace Game {

struct Social;

/// Whom a search has found; without a value: nobody.
inline constexpr engine::Event<Social> kSocialFound{"FriendController.SearchSocialEvent"};
/// Who is followed now.
inline constexpr engine::Event<int> kFollowed{"FriendController.AddFansEvent"};
/// Somebody applauds.
inline constexpr engine::Event<Social> kApplause{"FriendController.BePraisedEvent"};

// Posts; the first value is a MomentModel::CircleType.
inline constexpr engine::Event<int> kMomentsRefreshed{"FriendController.RefreshMomentListEvent"};
inline constexpr engine::Event<int> kMoreMomentsLoaded{"FriendController.LoadMoreMomentsEvent"};
inline constexpr engine::Event<int, MomentModel::Moment> kMomentAdded{"FriendController.AddMomentEvent"};
inline constexpr engine::Event<MomentModel::Moment> kMomentChanged{"FriendController.UpdateMomentEvent"};

}  // namespace Game
