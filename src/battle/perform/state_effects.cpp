#include "battle/perform/state_effects.h"

#include "battle/core/battle_state.h"
#include "battle/core/role.h"
#include "battle/perform/game_actor.h"

namespace Game {

DESCRIBED(DucksUnder)
DESCRIBED(GrowsWithState)

void DucksUnder::Update() {
  if (auto* actor = Object().GetAbove<GameActor>()) actor->KeepLow();
}

void GrowsWithState::Update() {
  const auto* actor = Object().GetAbove<GameActor>();
  if (!actor || !actor->bindRole) return;
  int layers = PvpBuffController::GetBuffsStateNum(actor->bindRole->Buffs, State);
  for (engine::Object* part : Object().Children()) part->SetActive(layers-- > 0);
}

}  // namespace Game
