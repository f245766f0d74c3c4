/*
 * Draws a sprite as one quad about its pivot, and casts a shadow by painting another object's
 * sprite again, laid on the floor. CastShadow finds a SpriteRenderer below its object, keeps it,
 * and goes through its Paint with materials of its own.
 */
#include "engine/graphics/sprite_renderer.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/object.h"

namespace engine {

DESCRIBED(SpriteRenderer)
DESCRIBED(CastShadow)

Rect SpriteRenderer::Bounds() const {
  if (!sprite) return {};
  const Vec2 size = sprite->size / sprite->pixels_per_unit;
  return {-sprite->pivot * size, size};
}

Rect SpriteRenderer::Place() const {
  Rect place = Bounds();
  for (int axis = 0; axis < 2; ++axis) {
    if (!(axis == 0 ? flip_x : flip_y)) continue;
    // With width 2 and pivot 0.25, min is -0.5; flipped, min is 0.5 and size -2, so the picture
    // reaches from 0.5 to -1.5.
    place.min[axis] = -place.min[axis];  // mirrored about the pivot
    place.size[axis] = -place.size[axis];
  }
  return place;
}

void SpriteRenderer::Draw(DrawList& out) {
  Paint(out, color, material);
}

void SpriteRenderer::Paint(DrawList& out, Color color, const MaterialPtr& material) const {
  if (sprite) out.Quad(Place(), sprite->region, sprite->texture, color, material);
}

void CastShadow::Draw(DrawList& out) {
  static const MaterialPtr shade = MakeMaterial("shade"), darken = MakeMaterial("darken");
  // The caster is kept between frames, and sought anew once it is gone, stops running or is moved
  // elsewhere.
  if (!caster_ || !caster_->Running() || !caster_->Object().IsChildOf(Object())) {
    caster_ = nullptr;
    Object().EachBelow(
        [this](engine::Object& object) {
          auto* picture = object.Get<SpriteRenderer>();
          if (picture && picture->Running()) caster_ = picture;
          return !caster_;
        },
        false);
  }
  if (!caster_) return;
  const Mat4& stand = Object().ToWorld();
  const Mat4 lie = glm::scale(glm::mat4_cast(FromEuler(turn)), Vec3(1, length, 1));
  // Read from the right: the caster goes into this object's space, is stretched along its height,
  // then turned, and goes back to the world. So it lies down about this object's origin, not its
  // own.
  out.SetPlace(stand * lie * glm::inverse(stand) * caster_->Object().ToWorld());
  caster_->Paint(out, color, shade);
  caster_->Paint(out, color, darken);
}

}  // namespace engine
