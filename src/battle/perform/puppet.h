#pragma once

#include "engine/graphics/sprite_renderer.h"
#include "ui/parts/limbs.h"

namespace Game {

/// A hero on the stage who moves his limbs; without a body he is an ordinary picture.
class Puppet : public engine::SpriteRenderer, public Limbs {
 public:
  void Update() override;
  void Draw(engine::DrawList& out) override;

  engine::Ref<Puppet> Leader;  // whose pose it shows instead of its own
  bool IsFlat = false;         // shows its picture although it has parts

  DESCRIBE(Puppet, engine::SpriteRenderer, OPTIONAL(Movements))
};

}  // namespace Game
