#pragma once

#include <vector>

#include "engine/ui/graphic.h"

namespace engine {

/// A closed shape around the middle of its rectangle, such as the chart of a hero's abilities: one corner for
/// each distance, in shares of its radius (half the shorter side), clockwise from the top. The last distance
/// closes the shape at the first corner: seven make a hexagon.
class Polygon : public Graphic {
 public:
  Polygon() { takes_touches = false; }

  std::vector<float> distances{1, 1, 1, 1, 1, 1, 1};
  /// Paper folded towards its middle: how much lighter (up to 1) or darker (down to -1) each part is,
  /// clockwise.
  std::vector<float> folds;

  void Draw(DrawList& out) override;

  DESCRIBE(Polygon, Graphic, FIELDS(distances, folds))
};

}  // namespace engine
