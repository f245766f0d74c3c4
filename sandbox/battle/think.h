#pragma once

#include <vector>

#include "sandbox/battle/rules.h"

namespace sandbox::battle {

/// What a rival does who plays `side`: exchange dear cards, later take his turn. He tries every legal move on
/// a copy and takes the best. In `mistakes` of a hundred cases he does anything that is legal instead, but he
/// never ends his turn by mistake. The same battle always gets the same answer.
Intention Think(const Rules& rules, const Battle& battle, int side, int mistakes);

/// What the side may play now, and how much better it stands afterwards by the rival's reckoning.
struct Thought {
  Intention choice;
  double gain = 0;
};
constexpr double kWorthwhile = 0.3;  // a gain above it is better than to end the turn
void Weigh(const Rules& rules, const Battle& battle, int side, std::vector<Thought>& thoughts);

}  // namespace sandbox::battle
