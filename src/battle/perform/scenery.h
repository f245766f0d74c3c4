#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/math.h"

namespace Game {

/// The part of a battlefield that is another one from battle to battle. Whoever plays, watches or replays a
/// battle, or comes back to it, finds the same.
class Scenery : public engine::Component {
 public:
  /// Templates, joined by "|". The acts of the first evening are played in the first ones.
  std::vector<std::string> Settings;

  void Awake() override;
  void Show(size_t setting);
  /// Of so many. Battles are counted, so that two in a row are never fought in the same place.
  static size_t SettingOfBattle(size_t count);

 private:
  DESCRIBE(Scenery, engine::Component, FIELDS(Settings))
};

/// A picture that belongs to the place of the battle: on the way there it has the colour and sprite that the
/// place has in these lists, which are in the order of the settings. On the way home it has the first ones.
class SceneryDress : public engine::Component {
 public:
  std::vector<engine::Color> Colors;
  std::vector<std::string> Sprites;

  void Awake() override;

 private:
  DESCRIBE(SceneryDress, engine::Component, FIELDS(Colors, Sprites))
};

/// Hangs from the upper edge of the window, and goes up with it where that is higher than the stage.
class HangsFromAbove : public engine::Component {
 public:
  float Narrowest = 2;  // as the stage's camera has it
  float Share = 1;      // of the way

  void Awake() override;
  void LateUpdate() override;

 private:
  float low_ = 0;           // where it hangs in a low window
  engine::Vec2 screen_{0};  // for which it was hung up

  DESCRIBE(HangsFromAbove, engine::Component, FIELDS(Narrowest, Share))
};

}  // namespace Game
