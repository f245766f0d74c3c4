#pragma once

#include "sandbox/battle/rules.h"

namespace sandbox::battle {

/// What a rival does who plays `side`: exchange dear cards, later take his turn. He tries every legal move on
/// a copy and takes the best. In `mistakes` of a hundred cases he does anything that is legal instead. The
/// same battle always gets the same answer.
Intention Think(const Rules& rules, const Battle& battle, int side, int mistakes);

}  // namespace sandbox::battle
