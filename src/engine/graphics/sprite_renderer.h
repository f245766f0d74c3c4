#pragma once

#include "engine/graphics/drawable.h"

namespace engine {

/// A picture in the world: its size is that of the sprite, at the sprite's pixels per unit, about its pivot.
class SpriteRenderer : public Drawable {
 public:
  SpriteRenderer() { own_sorting = true; }

  SpritePtr sprite;
  bool flip_x = false, flip_y = false;

  /// In local units, about its object's place.
  Rect Bounds() const;
  void Draw(DrawList& out) override;

  DESCRIBE(SpriteRenderer, Drawable, FIELDS(sprite, flip_x, flip_y))
};

}  // namespace engine
