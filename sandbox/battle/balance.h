#pragma once

#include <random>
#include <string>

#include "sandbox/battle/guests.h"
#include "sandbox/battle/rules.h"

namespace sandbox::battle {

/// Any four heroes with equipment, talents and two items.
Lineup AnyLineup(const Rules& rules, std::mt19937& random, int level);

/// How heroes, talents, equipment and items fare: so many battles of chance lineups, both sides played by the
/// rival, as a text of a few lines. Half of them with heroes of the first level, half with the last.
std::string Balance(const Rules& rules, int battles);

/// How often somebody with a new player's lineup beats the rivals that the matching sends him, the more he has
/// won, as a text of a few lines.
std::string Newcomers(const Rules& rules, const Tables& tables, const Room::Guest& player, int battles);

}  // namespace sandbox::battle
