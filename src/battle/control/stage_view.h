#pragma once

#include <optional>

#include "battle/core/battle_types.h"
#include "engine/graphics/camera.h"

namespace Game {

/// Where things of the battle's scene stand on the screen.
struct StageView {
  static engine::Camera* SceneCamera();  // none outside of a battle
  static engine::Camera* UiCamera();

  // The place of a hero, 0 to 7. None outside of a battle.
  static engine::Object* Place(int pos);
  /// What a tap hits; its first child is the mark of those who may be chosen.
  static engine::Object* TapArea(int pos);
  static engine::Object* Figure(int pos);
  static void PlayTargetEnd(int pos);  // he was chosen

  // The same for a whole side: MyAll, OtherAll, OtherRandom.
  static engine::Object* Zone(PVP::CardType kind);
  static void PlayZoneEnd(PVP::CardType kind);

  /// Above a hero's head, in the units of a widget.
  static std::optional<engine::Vec2> HeadOf(const PVP::RolePtr& role, const engine::Object& rect);
};

}  // namespace Game
