#pragma once

#include "engine/core/component.h"
#include "engine/graphics/camera.h"

namespace engine {

/// What a finger or the mouse does, as the widgets see it. Places are screen pixels from the lower left
/// corner.
struct PointerEvent {
  int pointer = 0;  // mouse 0, fingers from 1
  Vec2 position{0};
  Vec2 press_position{0};
  Vec2 delta{0};           // since the last event
  Ref<Object> hit;         // the graphic under the pointer now
  Ref<Camera> camera;      // that shows it; none for overlays
  Ref<Object> touched;     // the graphic under the pointer when it went down, until it goes up
  Ref<Object> pressed;     // the object that took the press
  Ref<Object> dragged;     // the object that takes the drag, from its begin to its end
  bool held = false;       // the press became a long one
  bool cancelled = false;  // up and end drag: not let go, but interrupted, as by a call; nothing is dropped
  float wheel = 0;         // turns, up is positive

  /// The point in the units of a rectangle; (0, 0) when it cannot be seen.
  Vec2 In(const Object& rect) const;
};

/// Base of everything that reacts to pointers. An event goes to the nearest object, at or above the graphic
/// that is hit, that has targets for that kind of event; all of them there hear it, in their order.
///
/// Order of one touch: enter, down, [long press], up, click, exit; with a drag: enter, down, begin drag,
/// drags, up, drop, end drag, exit. When another object takes the drag, "up" comes before it begins: a button
/// lets go when its list scrolls.
class PointerTarget : public Component {
 public:
  PointerTarget();

  enum Takes : uint8_t { kPress = 1, kClick = 2, kDrag = 4, kDrop = 8, kHover = 16, kWheel = 32 };
  virtual uint8_t TakenEvents() const = 0;

  virtual void OnPointerEnter(const PointerEvent& event) {}  // kHover: the pointer came over it or a child
  virtual void OnPointerExit(const PointerEvent& event) {}
  virtual void OnPointerDown(const PointerEvent& event) {}   // kPress
  virtual void OnPointerUp(const PointerEvent& event) {}     // to what was pressed, wherever the pointer is
  virtual void OnLongPress(const PointerEvent& event) {}     // still pressed after half a second
  virtual void OnPointerClick(const PointerEvent& event) {}  // kClick: pressed and released on it
  /// kDrag: pressed on it or below, a drag may follow.
  virtual void OnTouch(const PointerEvent& event) {}
  /// Whether it takes a drag that sets off in this direction. When nobody does, the nearest one gets it.
  virtual bool WantsDrag(Vec2 direction) const { return true; }
  virtual void OnBeginDrag(const PointerEvent& event) {}
  virtual void OnDrag(const PointerEvent& event) {}
  virtual void OnEndDrag(const PointerEvent& event) {}
  virtual void OnDrop(const PointerEvent& event) {}   // kDrop: something dragged was let go over it
  virtual void OnWheel(const PointerEvent& event) {}  // kWheel

  DESCRIBE(PointerTarget, Component)
};

}  // namespace engine
