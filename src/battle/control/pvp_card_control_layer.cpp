#include "battle/control/pvp_card_control_layer.h"

namespace Game {}
