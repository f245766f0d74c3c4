#include "battle/control/pvp_round_timer.h"

namespace Game {}
