#include "config/hero_pictures.h"

#include <fmt/format.h>

#include <cstdlib>
#include <utility>

#include "config/hero_tables.h"

namespace Game {

namespace {

std::string Variant(std::string picture, std::string_view which) {
  if (const size_t end = picture.rfind('.'); end != picture.npos) picture.insert(end, which);
  return picture;
}

}  // namespace

std::string InMood(std::string picture, Mood mood) {
  constexpr std::string_view kMoods[] = {"_striking", "_hurt", "_triumphant"};
  return Variant(std::move(picture), kMoods[static_cast<size_t>(mood)]);
}

std::string BeforeLight(std::string cardPicture) {
  return Variant(std::move(cardPicture), "_front");
}

std::string InCostume(std::string cardPicture, int skin) {
  const std::string hero = "Skill_" + std::to_string(skin / 10);
  const size_t at = cardPicture.find(hero + "_");
  if (skin % 10 != 0 && at != cardPicture.npos)
    cardPicture.insert(at + hero.size(), std::to_string(skin % 10));
  return cardPicture;
}

std::string PictureOfAnybody(int number, std::string_view view) {
  auto& heroes = Cfg_Hero_JsonReader::DataInFile();
  if (heroes.empty()) return {};
  const int which = std::abs(number % static_cast<int>(heroes.size()));
  return fmt::format("Hero_{}_{}", (heroes.begin() + which)->first, view);
}

}  // namespace Game
