#pragma once

#include <random>
#include <string>

#include "sandbox/battle/rules.h"

namespace sandbox::battle {

/// Any four heroes with equipment, talents and two items.
Lineup AnyLineup(const Rules& rules, std::mt19937& random, int level);

/// How heroes, talents, equipment and items fare: so many battles of chance lineups, both sides played by the
/// rival, as a text of a few lines. Half of them with heroes of the first level, half with the last.
std::string Balance(const Rules& rules, int battles);

}  // namespace sandbox::battle
