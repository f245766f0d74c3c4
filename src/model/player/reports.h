#pragma once

#include "foundation/constant.h"

// What the server hears of a player as he goes about: any screen tells it.

namespace Game {

/// What the player is doing now, for his friends to see. Sent when it changes. A layer says it when it opens;
/// once it has closed, that of the layer below holds again.
void ReportDoing(Constant::EnumGameModelType doing);
Constant::EnumGameModelType ReportedDoing();

/// Tells how far a new player gets; the server wants no more than so many of these from each account.
void ReportStep(int step);
void ReportTutorialStep(int position, int level);

}  // namespace Game
