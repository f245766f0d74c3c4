#include "battle/perform/puppet.h"

#include "engine/core/world.h"

namespace Game {

DESCRIBED(Puppet)

void Puppet::Update() {
  Advance(engine::World::Get().Time.delta);
}

void Puppet::Draw(engine::DrawList& out) {
  const Puppet& shown = Leader ? *Leader : *this;
  if (!shown.HasPose() || shown.IsFlat) return SpriteRenderer::Draw(out);
  shown.DrawParts(out, {0, 0}, engine::Vec2(1 / shown.body()->sheet->pixels_per_unit), color, material);
}

}  // namespace Game
