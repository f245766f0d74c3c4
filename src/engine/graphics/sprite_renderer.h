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
  /// The same with negative sizes where it is mirrored.
  Rect Place() const;
  void Draw(DrawList& out) override;
  /// What it shows now, in other colours.
  virtual void Paint(DrawList& out, Color color, const MaterialPtr& material) const;

  DESCRIBE(SpriteRenderer, Drawable, FIELDS(sprite, flip_x, flip_y))
};

/// The shadow of the first visible picture below its object, which stands on the floor there. `color` is that
/// of the shadow.
class CastShadow : public Drawable {
 public:
  CastShadow() { own_sorting = true; }

  Vec3 turn{90, 0,
            0};  // degrees from the upright picture to its shadow: x lays it down, z turns it on the floor
  float length = 1;  // for 1 of the picture's height

  void Draw(DrawList& out) override;

  DESCRIBE(CastShadow, Drawable, FIELDS(turn, length))

 private:
  Ref<SpriteRenderer> caster_;
};

}  // namespace engine
