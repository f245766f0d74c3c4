#pragma once

#include <string>
#include <string_view>

#include "engine/ui/image.h"

namespace Game {

/// Shows the picture of a resource key, name or path (`hero->icon`, "icon.coin"). Without one, or when it is
/// missing, the image stays empty and unseen. The one way for screens and rows to set a picture.
void SetPicture(engine::Image* image, std::string_view key);
inline void SetPicture(const engine::Ref<engine::Image>& image, std::string_view key) {
  SetPicture(image.Get(), key);
}

/// The hero's whole figure, by the path of his large portrait.
std::string FigureOf(std::string portrait);
/// The hero on an avatar, from head to belt and without anything behind him.
std::string BustOf(std::string avatar);
std::string HeadOf(std::string avatar);  // his head alone

}  // namespace Game
