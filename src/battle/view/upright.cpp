#include "battle/view/upright.h"

#include "engine/graphics/canvas.h"

namespace Game {

DESCRIBED(Upright)

void Upright::LateUpdate() {
  const auto* canvas = Object().GetAbove<engine::Canvas>();
  if (!canvas) return;
  Object().SetRotation(canvas->Object().Rotation());
  const engine::Object* parent = Object().Parent();
  if (!keep_size || !parent) return;
  const float size = parent->WorldScale().x / canvas->Object().WorldScale().x;
  if (size > 0) Object().SetLocalScale(1 / size);
}

}  // namespace Game
