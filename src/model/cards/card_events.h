#pragma once

#include <memory>

#include "engine/core/event.h"

// What happens to the player's cards and to what dresses him up.

namespace Game {

struct BaseCard;
enum class CollectingType;

/// Card id, how many he owns now, how many came.
inline constexpr engine::Event<int, int, int> kCardGained{"CardController.OnRefreshCard"};
/// Equipment has a new level. Without a value: a hero, or several cards.
inline constexpr engine::Event<std::shared_ptr<BaseCard>> kCardUpgraded{"CardController.OnCardUpgrade"};
/// The item whose surplus copies have become something else.
inline constexpr engine::Event<int> kSurplusConverted{"CardController.CardOverFlowConvertSuccessEvent"};
/// The hero wears another skin.
inline constexpr engine::Event<std::shared_ptr<BaseCard>> kSkinChanged{"CardController.OnRefreshSkin"};
/// What it is, and its id. Of talents: the talent, then its hero.
inline constexpr engine::Event<CollectingType, int, int> kCollectableUnlocked{
    "CollectingController.CollectionItemActivetedEvent"};
/// The card, then what it wears now; the hero, then his talent.
inline constexpr engine::Event<CollectingType, int, int> kCollectableUsed{
    "CollectingController.UseItemEvent"};
/// The same once the page that shows him has taken it over.
inline constexpr engine::Event<CollectingType, int, int> kCollectableWorn{
    "UICollectionOverviewLayer.UseItemEvent"};
/// The hero, his talent, and whether he was using it.
inline constexpr engine::Event<CollectingType, int, int, bool> kTalentForgotten{
    "CollectingController.CollectionItemRelockedEvent"};
/// The player has another number of stars, and with them his cards.
inline constexpr engine::Event<> kStarsChanged{"PlayerController.RefreshStarInfo"};
/// A screen shows a hero who learns with these stones; 0: no longer. For the bar across its top.
inline constexpr engine::Event<int> kTalentStoneShown{"UIHeroDetailInfoLayer.SwitchHeroEvent"};

}  // namespace Game
