#pragma once

#include <optional>

#include "battle/core/battle_types.h"
#include "engine/graphics/camera.h"
#include "engine/ui/text.h"

namespace Game {

/// Where things of the battle's scene stand on the screen. None outside of a battle.
struct StageView {
  static engine::Camera* SceneCamera();
  static engine::Camera* LiftedCamera();  // of heroes who stand out from the darkened stage
  static engine::Camera* UiCamera();
  static engine::Camera* NumbersCamera();  // of what jumps out of heroes
  /// Where one points at a hero, in the units of a widget.
  static std::optional<engine::Vec2> TargetOf(const PVP::RolePtr& role, const engine::Object& rect);
  /// Puts what bears these words to its place, or as far beside it as they need to be seen whole.
  static void KeepWhole(engine::Object& bearer, engine::Vec3 place, const engine::Text& words);
};

}  // namespace Game
