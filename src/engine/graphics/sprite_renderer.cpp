#include "engine/graphics/sprite_renderer.h"

namespace engine {

Rect SpriteRenderer::Bounds() const {
  if (!sprite) return {};
  const Vec2 size = sprite->size / sprite->pixels_per_unit;
  return {-sprite->pivot * size, size};
}

void SpriteRenderer::Draw(DrawList& out) {
  if (!sprite) return;
  Rect place = Bounds();
  for (int axis = 0; axis < 2; ++axis) {
    if (!(axis == 0 ? flip_x : flip_y)) continue;
    place.min[axis] = -place.min[axis];  // mirrored about the pivot
    place.size[axis] = -place.size[axis];
  }
  out.Quad(place, sprite->region, sprite->texture, color, material);
}

}  // namespace engine
