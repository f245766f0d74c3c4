#pragma once

#include "foundation/constant.h"

// What the server hears of a player as he goes about: any screen tells it.

namespace Game {

/// What the player is doing now, for his friends to see. Sent when it changes.
void ReportDoing(Constant::EnumGameModelType doing);

/// Tells how far a new player gets; the server wants no more than so many of these from each account.
void ReportStep(int step);
void ReportTutorialStep(int position, int level);

}  // namespace Game
