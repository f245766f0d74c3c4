#pragma once

#include "engine/ui/graphic.h"

namespace engine {

/// Small marks that tell which page of several is shown.
class PageDots : public Graphic {
 public:
  PageDots() { takes_touches = false; }
  int count = 0, current = 0;
  float distance = 26;
  Color current_color{1, 0.776f, 0.31f, 1};

  void Draw(DrawList& out) override;

  DESCRIBE(PageDots, Graphic, FIELDS(count, current, distance, current_color))
};

}  // namespace engine
