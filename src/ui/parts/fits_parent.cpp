#include "ui/parts/fits_parent.h"

#include <algorithm>

#include "engine/core/object.h"

namespace Game {

void FitsParent::LateUpdate() {
  const engine::Object* parent = Object().Parent();
  const engine::Vec2 size = Object().Size();
  if (!parent || size.x <= 0 || size.y <= 0) return;
  const engine::Vec2 room = parent->Size() / size;
  const float scale = std::clamp(std::min(room.x, room.y), Least, Most);
  if (Object().LocalScale().x != scale) Object().SetLocalScale(scale);
}

}  // namespace Game
