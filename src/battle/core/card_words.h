#pragma once

#include <string>

#include "battle/core/battle_card.h"

namespace Game {

/// What a card of the running battle does, with the numbers of this very moment. Empty for an unknown card.
std::string DescribeCard(const PVP::CardPtr& card);
/// Its longer text, where it has one.
std::string DescribeCardInFull(const PVP::CardPtr& card);
/// What the hero's talent does; empty without one.
std::string DescribeTalent(const PVP::RolePtr& role);
/// Its name; improved ones have a "+" behind it.
std::string NameOfCard(const PVP::CardPtr& card);

}  // namespace Game
