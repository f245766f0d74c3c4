#include "ui/parts/picture.h"

namespace Game {

void SetPicture(engine::Image* image, std::string_view key) {
  if (!image) return;
  image->sprite = key.empty() ? nullptr : engine::FindSprite(key);
  image->SetEnabled(image->sprite != nullptr);
}

std::string FigureOf(std::string portrait) {
  constexpr std::string_view kPortrait = "_Bust";
  if (const size_t found = portrait.find(kPortrait); found != std::string::npos)
    portrait.replace(found, kPortrait.size(), "_Figure");
  return portrait;
}

}  // namespace Game
