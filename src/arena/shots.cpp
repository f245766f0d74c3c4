/*
 * Registers a picture of the match screen, opened for a standard battle.
 */
#include "arena/new_arena_controller.h"
#include "ui/stack/shot_of.h"

namespace Game {

static const ShotOf kSearchShot("UI_Lobby_Match_Prefab",
                                [] { NewArenaController::ShowPVPMatchLayer(PVP::BattleType::Standard); });

}  // namespace Game
