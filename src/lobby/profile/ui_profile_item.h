#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/player/player_profile.h"

namespace Game {

/// One card of a profile, with its victories.
class UIProfileItem : public engine::Component {
 public:
  void Show(const PlayerProfile::ItemProfile& card);

 private:
  engine::Ref<engine::Image> Hero;              // himself; other cards show their Icon
  engine::Ref<engine::Image> Icon, WinRateImg;  // the bar has the colour of the hero's class
  engine::Ref<engine::Text> WinNumTxt, WinRataTxt;

  DESCRIBE(UIProfileItem, engine::Component, FIELDS(Hero, Icon, WinRateImg, WinNumTxt, WinRataTxt))
};

}  // namespace Game
