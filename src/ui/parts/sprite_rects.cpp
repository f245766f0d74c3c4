/*
 * Works out which part of its texture an image's sprite covers and hands the four shares to the
 * shader in each LateUpdate. One component writes them to a material parameter, the other to the
 * image's colour; without a sprite or texture the last values stay.
 */
#include "ui/parts/sprite_rects.h"

#include <memory>
#include <optional>

namespace Game {

DESCRIBED(ImageRect)
DESCRIBED(ImageRectColor)

namespace {

std::optional<engine::Vec4> Shares(const engine::Image* image) {
  const engine::SpritePtr sprite = image ? image->sprite : nullptr;
  if (!sprite || !sprite->texture) return std::nullopt;
  const engine::Vec2 whole(sprite->texture->width, sprite->texture->height);
  // A region of 64 by 32 at (128, 0) in a 256 by 128 texture gives (0.5, 0, 0.25, 0.25).
  return engine::Vec4(sprite->region.min / whole, sprite->region.size / whole);
}

}  // namespace

void ImageRect::Awake() {
  if (!image) image = Get<engine::Image>();
  // Without the copy, the parameter would also change for other images that use this material.
  if (image && material) image->material = std::make_shared<engine::Material>(*material);
}

void ImageRect::LateUpdate() {
  const auto shares = Shares(image.Get());
  if (!shares || !image->material) return;
  rectData = *shares;
  image->material->params[3] = rectData;
}

void ImageRectColor::Awake() {
  if (!image) image = Get<engine::Image>();
}

void ImageRectColor::LateUpdate() {
  if (const auto shares = Shares(image.Get())) image->color = {shares->x, shares->y, shares->z, shares->w};
}

}  // namespace Game
