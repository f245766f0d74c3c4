#pragma once

#include "engine/graphics/canvas.h"
#include "engine/ui/pointer.h"
#include "engine/window/input.h"

namespace Game {

/// Where the finger or the mouse is now, in the units of a rectangle below a canvas.
inline engine::Vec2 PointerIn(const engine::Object& rect) {
  engine::PointerEvent finger;
  finger.position = engine::Input::Get().PointerPosition();
  if (const auto* canvas = rect.GetAbove<engine::Canvas>()) finger.camera = canvas->SeenBy();
  return finger.In(rect);
}

}  // namespace Game
