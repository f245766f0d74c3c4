/*
 * Holds the animator still until late reading is done or patience, counted in real time, runs out;
 * then lets it run and switches itself off.
 */
#include "ui/parts/curtain_up.h"

#include "engine/assets/late_reader.h"
#include "engine/core/world.h"
#include "engine/motion/animator.h"

namespace Game {

DESCRIBED(CurtainUp)

void CurtainUp::Start() {
  if (auto* animator = Get<engine::Animator>()) animator->speed = 0;
}

void CurtainUp::Update() {
  waited_ += engine::World::Get().Time.real_delta;
  if (waited_ < patience && engine::LateReader::Get().IsBusy()) return;
  if (auto* animator = Get<engine::Animator>()) animator->speed = 1;
  SetEnabled(false);
}

}  // namespace Game
