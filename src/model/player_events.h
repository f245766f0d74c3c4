#pragma once

#include "engine/core/event.h"

// What happens to the player, for all who show him.

namespace Game {

/// Item id, how many he owns now, how many came. Without values: anything may have changed.
inline constexpr engine::Event<int, int, int> kItemGained{"PlayerController.RefreshPlayerInfo"};
inline constexpr engine::Event<int, int, int> kTalentStonesChanged{
    "PlayerController.PlayerTalentStoneNumChangedEvent"};
/// Functions of the lobby have opened.
inline constexpr engine::Event<> kFunctionsOpened{"PlayerController.RefreshUnlockFunc"};
inline constexpr engine::Event<int> kFunctionOpened{"MainUIController.OnUnLockFuncEvent"};
inline constexpr engine::Event<> kNameChanged{"PlayerController.ChangeNameEvent"};
inline constexpr engine::Event<> kAvatarChanged{"PlayerController.ChangeAvatarEvent"};
inline constexpr engine::Event<int> kFavouriteHeroChanged{"PlayerController.FavouriteHeroChanged"};
inline constexpr engine::Event<> kShowAppearance{"PlayerController.ShowPlayerAppearance"};
/// Match type (NewArenaModel::MatchType), battle type, whether a battle was found already.
inline constexpr engine::Event<int, int, bool> kMatching{"MainUIController.OnMatchingEvent"};
inline constexpr engine::Event<> kWarOrderChanged{"MainUIController.RefreshWarOrderEvent"};
inline constexpr engine::Event<> kLobbyDataChanged{"MainUIController.RefreshNormalLobbyDataEvent"};

}  // namespace Game
