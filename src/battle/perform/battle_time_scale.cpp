/*
 * Holds the clip's DESCRIBED entry; its methods are inline in the header.
 */
#include "battle/perform/battle_time_scale.h"

namespace Game {

DESCRIBED(BattleTimeScale)

}  // namespace Game
