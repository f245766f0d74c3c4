/*
 * Draws a hero from his moving limbs, and before that a copy of him in the colour of the
 * backlight, moved by LightFrom, so that it shows round his edges.
 */
#include "battle/perform/puppet.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/world.h"

namespace Game {

DESCRIBED(Puppet)

void Puppet::Update() {
  Advance(engine::World::Get().Time.delta);
}

void Puppet::Draw(engine::DrawList& out) {
  static const engine::MaterialPtr outline = engine::MakeMaterial("tint");
  if (Backlight.a > 0) {
    const engine::Mat4 place = out.ToWorld();
    out.SetPlace(glm::translate(place, engine::Vec3(LightFrom, 0)));
    Paint(out, Backlight, outline);
    out.SetPlace(place);
  }
  SpriteRenderer::Draw(out);
}

void Puppet::Paint(engine::DrawList& out, engine::Color color, const engine::MaterialPtr& material) const {
  // The leader lends his pose; if the one shown has none or is flat, this one's own picture is
  // painted.
  const Puppet& shown = Leader ? *Leader : *this;
  if (!shown.HasPose() || shown.IsFlat) return SpriteRenderer::Paint(out, color, material);
  shown.DrawParts(out, {0, 0}, engine::Vec2(1 / shown.sheet()->pixels_per_unit), color, material);
}

}  // namespace Game
