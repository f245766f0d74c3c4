#pragma once

#include "sandbox/battle/rules.h"

namespace sandbox::battle {

/// What the rival does whose turn it is: it tries every legal move on a copy and takes the best. In
/// `mistakes` of a hundred cases it does anything that is legal instead. The same battle always gets the same
/// answer.
Intention Think(const Rules& rules, const Battle& battle, int mistakes);

}  // namespace sandbox::battle
