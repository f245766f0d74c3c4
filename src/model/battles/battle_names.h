#pragma once

#include <string>

#include "protocol/battle_type.h"

namespace Game {

/// What players call a kind of battle, in their language; empty for those without a name.
std::string NameOf(PVP::BattleType type);

}  // namespace Game
