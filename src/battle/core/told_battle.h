#pragma once

#include "model/battles/fighting_a_duel.h"

namespace Game {

/// The battle that has just ended, told from the player's side.
FightingADuelModel::Duel DuelOfThisBattle();

}  // namespace Game
