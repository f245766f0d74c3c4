#pragma once

#include "model/battles/new_arena_model.h"
#include "net/reply_action.h"
#include "protocol/battle_type.h"

namespace Game {

/// Looks for a rival, or stops looking. kMatching tells when it has begun or ended.
void SearchRival(NewArenaModel::MatchType what, PVP::BattleType type, ReplyAction action = {});

}  // namespace Game
