#pragma once

#include "engine/graphics/canvas.h"
#include "engine/ui/pointer.h"
#include "engine/window/input.h"

namespace Game {

/// A point of the screen, in pixels, in the units of a rectangle below a canvas.
inline engine::Vec2 ScreenPointIn(const engine::Object& rect, engine::Vec2 screen) {
  engine::PointerEvent point;
  point.position = screen;
  if (const auto* canvas = rect.GetAbove<engine::Canvas>()) point.camera = canvas->SeenBy();
  return point.In(rect);
}

/// Where the finger or the mouse is now.
inline engine::Vec2 PointerIn(const engine::Object& rect) {
  return ScreenPointIn(rect, engine::Input::Get().PointerPosition());
}

}  // namespace Game
