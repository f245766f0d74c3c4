#pragma once

#include <string>

#include "engine/core/event.h"

// What happens to the player, for all who show him.

namespace Game {

/// What he holds has changed. A currency that came tells its item, how many he owns now and how many came;
/// without values, anything may have changed.
inline constexpr engine::Event<int, int, int> kHoldingsChanged{"PlayerController.RefreshPlayerInfo"};
inline constexpr engine::Event<int, int, int> kTalentStonesChanged{
    "PlayerController.PlayerTalentStoneNumChangedEvent"};
/// Functions of the lobby have opened.
inline constexpr engine::Event<> kFunctionsOpened{"PlayerController.RefreshUnlockFunc"};
inline constexpr engine::Event<int> kFunctionOpened{"MainUIController.OnUnLockFuncEvent"};
inline constexpr engine::Event<> kNameChanged{"PlayerController.ChangeNameEvent"};
inline constexpr engine::Event<> kSignChanged{"PlayerController.ChangeSignEvent"};
inline constexpr engine::Event<> kAvatarChanged{"PlayerController.ChangeAvatarEvent"};
inline constexpr engine::Event<int> kFavouriteHeroChanged{"PlayerController.FavouriteHeroChanged"};
/// PlayerModel::ProfileData is a newer one.
inline constexpr engine::Event<> kProfileChanged{"PlayerController.RefreshProfileInfo"};
/// Whom the player likes, and how many do now.
inline constexpr engine::Event<int, int> kLiked{"PlayerController.RefreshPlayerSociaEvent"};
/// Player id, name, whether he is followed, and his war order (above 0: paid).
inline constexpr engine::Event<int, std::string, bool, int> kPlayerNameTold{
    "PlayerController.RefreshPlayerNameEvent"};
inline constexpr engine::Event<> kQuestionnaireAnswered{"Rsp1603"};
/// The star road counts up to what was won: seconds, and the stars then.
inline constexpr engine::Event<float, int> kStarsCount{"PlayerController.RefreshPlayerStar"};
/// So does the purse of what buys looks.
inline constexpr engine::Event<float, int> kAppearanceCounts{"PlayerController.RefreshPlayerAppearance"};
inline constexpr engine::Event<> kShowAppearance{"PlayerController.ShowPlayerAppearance"};
/// A MainUIModel::PVPType.
inline constexpr engine::Event<int> kLobbyTypeChosen{"MainUIController.OnSelectLobbyTypeEvent"};
/// Match type (NewArenaModel::MatchType), battle type, whether a battle was found already.
inline constexpr engine::Event<int, int, bool> kMatching{"MainUIController.OnMatchingEvent"};
inline constexpr engine::Event<> kWarOrderChanged{"MainUIController.RefreshWarOrderEvent"};
inline constexpr engine::Event<> kLobbyDataChanged{"MainUIController.RefreshNormalLobbyDataEvent"};

}  // namespace Game
