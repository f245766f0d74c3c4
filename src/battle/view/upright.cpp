/*
 * Undoes the rotation and scale that the parents below the nearest canvas give an object.
 */
#include "battle/view/upright.h"

#include <algorithm>

#include "engine/graphics/canvas.h"

namespace Game {

DESCRIBED(Upright)

static bool IsCanvas(const engine::Object& object) {
  return std::ranges::any_of(object.Components(), [](engine::Component* component) {
    return component->Traits() & engine::Component::kShapes && engine::As<engine::Canvas>(component);
  });
}

void Upright::LateUpdate() {
  engine::Quat turn(1, 0, 0, 0);  // of what lies between it and the canvas
  float size = 1;
  const engine::Object* above = Object().Parent();
  for (; above && !IsCanvas(*above); above = above->Parent()) {
    // The parent goes on the left, as its turn applies after those below it.
    turn = above->LocalRotation() * turn;
    size *= above->LocalScale().x;
  }
  if (!above) return;
  Object().SetLocalRotation(glm::inverse(turn));
  // Parents scaled 0.5 and 0.4 give 0.2, so the object gets 5.
  if (keep_size && size > 0) Object().SetLocalScale(1 / size);
}

}  // namespace Game
