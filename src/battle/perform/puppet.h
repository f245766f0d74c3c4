#pragma once

#include "engine/graphics/sprite_renderer.h"
#include "ui/parts/limbs.h"

namespace Game {

/// A hero on the stage who moves his limbs; without a body he is an ordinary picture.
class Puppet : public engine::SpriteRenderer, public Limbs {
 public:
  void Update() override;
  void Draw(engine::DrawList& out) override;
  void Paint(engine::DrawList& out, engine::Color color, const engine::MaterialPtr& material) const override;

  engine::Ref<Puppet> Leader;                      // whose pose it shows instead of its own
  bool IsFlat = false;                             // shows its picture although it has parts
  engine::Color Backlight = engine::Color::Clear;  // on his edges
  engine::Vec2 LightFrom{0};                       // how far it reaches round them, in units

  DESCRIBE(Puppet, engine::SpriteRenderer, OPTIONAL(Movements, Backlight, LightFrom))
};

}  // namespace Game
