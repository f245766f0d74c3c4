/*
 * Looks pictures up by name through one function set from outside, and wraps pixels, textures or
 * loaded pictures into sprites. SetSpriteSource has to run before FindSprite can find anything.
 * Raw pixels first become a texture and then go the way of a ready texture; a PictureData ends up
 * with either a tray or a texture, not both.
 */
#include "engine/graphics/sprite.h"

#include <algorithm>

#include "engine/assets/picture_data.h"
#include "engine/core/log.h"
#include "engine/graphics/canvas.h"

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
  return MakeSprite(std::move(name), std::move(texture));
}

// Without a texture the sprite has size 0 and an empty region. Otherwise one pixel of the texture
// counts as one design pixel.
SpritePtr MakeSprite(std::string name, TexturePtr texture) {
  auto sprite = std::make_shared<Sprite>();
  sprite->name = std::move(name);
  sprite->size = texture ? Vec2(texture->width, texture->height) : Vec2(0);
  sprite->region = {{0, 0}, sprite->size};
  sprite->texture = std::move(texture);
  return sprite;
}

SpritePtr MakeSprite(std::string name, PictureData picture) {
  auto sprite = std::make_shared<Sprite>();
  sprite->name = name;
  sprite->size = {picture.width, picture.height};
  sprite->border = {picture.margins.left, picture.margins.top, picture.margins.right, picture.margins.bottom};
  sprite->inset = {picture.inset.left, picture.inset.top, picture.inset.right, picture.inset.bottom};
  // A tray is drawn as a shape, so the sprite leaves here without texture and region.
  if (picture.tray) {
    sprite->tray = std::make_shared<TrayStyle>(*picture.tray);
    return sprite;
  }
  auto texture = std::make_shared<Texture>();
  texture->name = std::move(name);
  // Regions count in pixels of the last copy, so `copies` must not be empty here.
  texture->width = picture.copies.back().width;
  texture->height = picture.copies.back().height;
  // A last copy 512 pixels high with a `pixel_height` of 256 gives a detail of 2.
  texture->detail = static_cast<float>(texture->height) / static_cast<float>(picture.pixel_height);
  texture->pixels = std::move(picture.pixels);
  sprite->region = {{0, 0}, Vec2(texture->width, texture->height)};
  sprite->texture = std::move(texture);
  return sprite;
}

// Never below 1: a design scale of 0.75 gives 1, while 1.5 stays.
float PictureScale() {
  return std::max(1.0f, DesignScale());
}

}  // namespace engine
