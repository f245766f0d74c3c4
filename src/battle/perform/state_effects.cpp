/*
 * Finds the actor above the effect in the object tree on each update, and either keeps it low or
 * fits the effect's mirroring, visible parts and animation speed to the actor's role.
 */
#include "battle/perform/state_effects.h"

#include "battle/core/battle_state.h"
#include "battle/core/role.h"
#include "battle/perform/game_actor.h"
#include "engine/motion/animator.h"

namespace Game {

DESCRIBED(DucksUnder)
DESCRIBED(GrowsWithState)

constexpr float kOwnPace = 0.06f;  // by which each place moves faster than the one before

void DucksUnder::Update() {
  if (auto* actor = Object().GetAbove<GameActor>()) actor->KeepLow();
}

void GrowsWithState::Update() {
  const auto* actor = Object().GetAbove<GameActor>();
  if (!actor || !actor->bindRole) return;
  int layers = PvpBuffController::GetBuffsStateNum(actor->bindRole->Buffs, State);
  const int place = actor->bindRole->Pos;
  Object().SetLocalScale({place % 2 ? -1 : 1, 1, 1});
  for (engine::Object* part : Object().Children()) {
    // The count runs on past zero: with 2 layers and 3 parts it tests 2, 1 and 0, so the first two
    // parts show.
    part->SetActive(layers-- > 0);
    if (auto* animator = part->Get<engine::Animator>())
      animator->speed = 1 + kOwnPace * static_cast<float>(place);
  }
}

}  // namespace Game
