/*
 * Looks up sprites for images, and derives the path of one picture of a hero from another by
 * swapping the marker in its name.
 */
#include "ui/parts/picture.h"

#include <utility>

namespace Game {

void SetPicture(engine::Image* image, std::string_view key) {
  if (!image) return;
  image->sprite = key.empty() ? nullptr : engine::FindSprite(key);
  image->SetEnabled(image->sprite != nullptr);
}

static std::string Instead(std::string picture, std::string_view view, std::string_view other) {
  // The last match counts, so a folder named alike stays: "a_Bust/b_Bust" becomes
  // "a_Bust/b_Figure". Without a match the path comes back unchanged.
  if (const size_t found = picture.rfind(view); found != picture.npos)
    picture.replace(found, view.size(), other);
  return picture;
}

std::string FigureOf(std::string portrait) {
  return Instead(std::move(portrait), "_Bust", "_Figure");
}

std::string BustOf(std::string avatar) {
  return Instead(std::move(avatar), "_Avatar", "_Bust");
}

std::string HeadOf(std::string avatar) {
  return Instead(std::move(avatar), "_Avatar", "_Head");
}

}  // namespace Game
