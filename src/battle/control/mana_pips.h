#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/ui/image.h"

namespace Game {

/// A row of stones: as many as a side has mana, or room for it; the lit ones can be spent. Closes up when
/// there are more than fit.
class ManaPips : public engine::Component {
 public:
  void Show(int now, int max);

 private:
  std::vector<engine::Ref<engine::Image>> Pip;
  engine::SpritePtr lit, spent;
  float step = 20;  // from stone to stone
  float span = 130;

  DESCRIBE(ManaPips, engine::Component, FIELDS(Pip, lit, spent, step, span))
};

}  // namespace Game
