#pragma once

#include "engine/graphics/drawable.h"

namespace engine {

/// Base of the visible widgets. One that takes touches keeps them from what lies below it, even when it is
/// clear; they go to the nearest PointerTarget at or above its object.
class Graphic : public Drawable {
 public:
  Graphic() { traits_ = kDraws | kTakesPointer; }
  bool takes_touches = true;

  /// Whether it is hit at a point of its own units; the pointer already is inside its rectangle.
  virtual bool IsHit(Vec2 local) const { return true; }

  /// Fades the widget over real time, beside the alpha of its own colour.
  void CrossFade(float alpha, float seconds);
  float Shown() const { return shown_; }

  DESCRIBE(Graphic, Drawable, FIELDS(takes_touches))

 protected:
  Color ShownColor() const { return color.WithAlpha(color.a * shown_); }

 private:
  float shown_ = 1;
  uint32_t fades_ = 0;  // counts them: the last one wins
};

}  // namespace engine
