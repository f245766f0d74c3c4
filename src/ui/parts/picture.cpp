#include "ui/parts/picture.h"

namespace Game {

void SetPicture(engine::Image* image, std::string_view key) {
  if (!image) return;
  image->sprite = key.empty() ? nullptr : engine::FindSprite(key);
  image->SetEnabled(image->sprite != nullptr);
}

}  // namespace Game
