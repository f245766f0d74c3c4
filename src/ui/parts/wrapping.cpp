/*
 * Destroys its object on the first update that finds the animation finished or no animator.
 */
#include "ui/parts/wrapping.h"

#include "engine/motion/animator.h"

namespace Game {

DESCRIBED(Wrapping)

void Wrapping::Update() {
  const auto* animator = Get<engine::Animator>();
  if (!animator || animator->NormalizedTime() >= 1) Object().Destroy();
}

}  // namespace Game
