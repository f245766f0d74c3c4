#pragma once

#include "foundation/extra.h"
#include "model/cards/card_model.h"
#include "model/cards/collecting_items.h"

/// What the dialogs take in which the player chooses what a card wears or knows.
namespace Game::CollectionExtra {

inline constexpr Extra<CardModel::Card> kCard{"UICollectionOverviewLayer.BaseCard"};
inline constexpr Extra<CollectingAction> kUse{"UICollectionOverviewLayer.UseItemCallback"};
inline constexpr Extra<bool> kIsTrial{"UITalentOverviewLayer.TrialMode"};
inline constexpr Extra<int> kTalentsFor{"UITalentOverviewLayer.TelentUIMode"};  // TalentModel::TelentUIType

}  // namespace Game::CollectionExtra
