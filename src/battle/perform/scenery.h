#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "engine/core/component.h"
#include "engine/core/math.h"

namespace Game {

/// A place where battles are fought.
struct BattlePlace {
  std::string_view name;              // for samples: "battle.in.harbour"
  std::string_view setting, curtain;  // templates: what stands there, and what hangs before it
  std::string_view colour;            // of the closed curtain on the way there
  std::string_view valance, poster;   // pictures: over that curtain, and behind the meeting of both sides
};
/// All of them. The acts of the first evening are played in the first ones.
std::span<const BattlePlace> BattlePlaces();

/// The part of a battlefield that is another one from battle to battle. Whoever plays, watches or replays a
/// battle, or comes back to it, finds the same.
class Scenery : public engine::Component {
 public:
  enum class Part : uint8_t { Setting, Curtain };
  Part Shows = Part::Setting;

  void Awake() override;
  void Show(const BattlePlace& place);
  /// Of so many. Battles are counted, so that two in a row are never fought in the same place.
  static size_t SettingOfBattle(size_t count);

 private:
  DESCRIBE(Scenery, engine::Component, FIELDS(Shows))
};
bool Parse(std::string_view text, Scenery::Part& out);

/// A picture that belongs to the place of the battle: on the way there it has its colour, valance or poster.
/// On the way home it stays as it is.
class SceneryDress : public engine::Component {
 public:
  enum class Part : uint8_t { Colour, Valance, Poster };
  Part Shows = Part::Colour;

  void Awake() override;

 private:
  DESCRIBE(SceneryDress, engine::Component, FIELDS(Shows))
};
bool Parse(std::string_view text, SceneryDress::Part& out);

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
