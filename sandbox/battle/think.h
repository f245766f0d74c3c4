#pragma once

#include <random>
#include <vector>

#include "sandbox/battle/rules.h"

namespace sandbox::battle {

/// What an AI rival, a bot, does who plays `side`: exchange dear cards, later take his turn. He tries every
/// legal move on a copy and takes the best. In `mistakes` of a hundred cases he takes anything that helps him
/// instead. He ends his turn only when nothing does. The same battle always gets the same answer.
Intention Think(const Rules& rules, const Battle& battle, int side, int mistakes);

/// The same for those who seldom lose: he plays the best cards through to the end of the battle, `looks`
/// times each, and takes the one that wins most often. He knows neither his rival's hand nor what will be
/// drawn.
Intention ThinkAhead(const Rules& rules, const Battle& battle, int side, int looks);
/// How often the first side wins from here on, from 0 to 1, in so many tries.
double Chance(const Rules& rules, const Battle& battle, int watcher, int tries, std::mt19937& random);

/// What the side may play now, and how much better it stands afterwards by the rival's reckoning.
struct Thought {
  Intention choice;
  double gain = 0;  // above 0: better than to end the turn
};
void Weigh(const Rules& rules, const Battle& battle, int side, std::vector<Thought>& thoughts);

}  // namespace sandbox::battle
