#pragma once

#include <string>

#include "battle/core/battle_card.h"

namespace Game {

struct Cfg_HeroTalent_JsonData;

/// What a card of the running battle does, with the numbers of this very moment. Empty for an unknown card.
std::string DescribeCard(const PVP::CardPtr& card);
/// Its longer text, where it has one.
std::string DescribeCardInFull(const PVP::CardPtr& card);
/// What the hero's talent does; empty without one.
std::string DescribeTalent(const PVP::RolePtr& role);
/// What another talent would do for the hero now.
std::string DescribeTalent(const PVP::RolePtr& role, const Cfg_HeroTalent_JsonData& talent);
/// Its name; improved ones have a "+" behind it.
std::string NameOfCard(const PVP::CardPtr& card);
/// Its picture, on which its hero wears his costume; empty for an unknown card.
std::string PictureOfCard(const PVP::CardPtr& card);

}  // namespace Game
