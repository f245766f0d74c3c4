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

/// How many of a hundred battles somebody wins with this lineup against the rivals that come after so many
/// wins. He errs in `mistakes` of a hundred plays.
double NewcomerWins(const Rules& rules, const Tables& tables, const Room::Guest& player, int wins,
                    int mistakes, int battles);
/// The same for several players, the more they have won, as a text of a few lines.
std::string Newcomers(const Rules& rules, const Tables& tables, const Room::Guest& player, int battles);

}  // namespace sandbox::battle
