/*
 * Dresses a card by rarity: 2 gets silver, 3 and above gold, and lower ones or an empty picture
 * get nothing. Show sets the switches first, then sizes the figure and hangs the sun by it. Resize
 * is separate and scales only the two frame parts.
 */
#include "ui/tiles/card_finery.h"

#include <algorithm>

#include "config/hero_pictures.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(CardFinery)

void CardFinery::Show(int rare, const std::string& picture, float text) {
  constexpr int kRare = 2, kEpic = 3;
  constexpr float kCard = 240;  // its width
  constexpr float kHighestSun = 217;
  constexpr float kNamePlate = 60;  // from its lower edge to the upper one of its name
  const bool epic = rare >= kEpic, shines = rare >= kRare && !picture.empty();
  Silver->SetActive(shines && !epic);
  Gold->SetActive(shines && epic);
  InFront->Object().SetActive(shines && epic);
  if (Corners) Corners->Object().SetActive(shines);
  if (!shines) return;
  if (Corners) SetPicture(Corners, epic ? "card.corners.gold" : "card.corners.silver");
  engine::Image& who = epic ? *InFront : *Inside;
  SetPicture(&who, BeforeLight(picture));
  if (!who.sprite) return;
  const engine::Vec2 size = who.sprite->VisibleSize();
  // Keeps the sprite's shape: at 200 wide, a 400 by 500 sprite becomes 250 high. Without text its
  // sun hangs at min(60 + 125, 217) = 185.
  const float width = who.Object().Size().x, height = width * size.y / size.x, name = kNamePlate + text;
  who.Object().SetHeight(height);
  who.Object().SetAnchoredPosition({(kCard - width) / 2, name});
  (epic ? Gold : Silver)->Find("Sun")->SetAnchoredPosition({0, std::min(name + height / 2, kHighestSun)});
}

void CardFinery::Resize(float scale) {
  constexpr float kSmall = 2.0f / 3;
  for (const auto& part : {BelowFrame, OverFrame})
    if (part) part->SetLocalScale(kSmall * scale);
}

}  // namespace Game
