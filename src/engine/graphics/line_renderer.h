#pragma once

#include <vector>

#include "engine/graphics/drawable.h"

namespace engine {

/// A ribbon along points, always facing the camera: trails and beams.
class LineRenderer : public Drawable {
 public:
  LineRenderer() { own_sorting = true; }

  std::vector<Vec3> points;
  bool in_world = true;  // the points count in the world's units, not in the object's
  float start_width = 0.1f, end_width = 0.1f;
  Color end_color;   // `color` is that of the first point
  SpritePtr sprite;  // stretched along the whole line

  void Draw(DrawList& out) override;

  DESCRIBE(LineRenderer, Drawable, FIELDS(in_world, start_width, end_width, end_color, sprite))
};

}  // namespace engine
