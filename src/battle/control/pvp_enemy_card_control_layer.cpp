#include "battle/control/pvp_enemy_card_control_layer.h"

namespace Game {}
