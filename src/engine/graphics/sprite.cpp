#include "engine/graphics/sprite.h"

#include "engine/core/log.h"

namespace engine {
namespace {

std::function<SpritePtr(std::string_view)> g_source;

}  // namespace

void SetSpriteSource(std::function<SpritePtr(std::string_view)> source) {
  g_source = std::move(source);
}

SpritePtr FindSprite(std::string_view name) {
  SpritePtr sprite = g_source ? g_source(name) : nullptr;
  if (!sprite) LogWarning("There is no picture \"{}\"", name);
  return sprite;
}

SpritePtr MakeSprite(std::string name, int width, int height, std::vector<uint8_t> premultiplied) {
  auto texture = std::make_shared<Texture>();
  texture->name = name;
  texture->width = width;
  texture->height = height;
  texture->pixels = std::move(premultiplied);
  const Vec2 size(static_cast<float>(width), static_cast<float>(height));
  auto sprite = std::make_shared<Sprite>();
  sprite->name = std::move(name);
  sprite->texture = std::move(texture);
  sprite->region = {{0, 0}, size};
  sprite->size = size;
  return sprite;
}

}  // namespace engine
