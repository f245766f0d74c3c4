#pragma once

#include <random>
#include <string>

#include "sandbox/battle/guests.h"
#include "sandbox/battle/rules.h"

namespace sandbox::battle {

/// Any lineup that a player may build: four heroes of different classes with equipment, talents and two
/// items.
Lineup AnyLineup(const Rules& rules, std::mt19937& random, int level);

/// The figures by which a change of cards or rules is judged, from so many battles, as a text: how much skill
/// decides, how many cards are worth playing, how long a battle stays open, and which heroes, talents,
/// equipment, items and styles win how often. 10000 battles take about a minute.
std::string Balance(const Rules& rules, int battles);

struct Fortune {
  double won = 0;  // of a hundred battles
  int rounds = 0;  // that half of them take at most
};
/// How somebody fares with this lineup against the rivals that come after so many wins. He errs in `mistakes`
/// of a hundred plays.
Fortune FortuneOf(const Rules& rules, const Tables& tables, const Room::Guest& player, int wins, int mistakes,
                  int battles);
/// How newcomers of different ability fare in their first forty battles, as a text of a few lines.
std::string Careers(const Rules& rules, const Tables& tables, const Room::Guest& newcomer, int players);

/// How the four acts of the tutorial go for somebody who errs in 60 of 100 plays, as a text of a few lines.
std::string Acts(const Rules& rules, const Tables& tables, int battles);

}  // namespace sandbox::battle
