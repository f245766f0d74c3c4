#pragma once

#include <optional>

#include "battle/core/battle_types.h"
#include "engine/graphics/camera.h"

namespace Game {

/// Where things of the battle's scene stand on the screen. None outside of a battle.
struct StageView {
  static engine::Camera* SceneCamera();
  static engine::Camera* LiftedCamera();  // of heroes who stand out from the darkened stage
  static engine::Camera* UiCamera();
  static engine::Camera* NumbersCamera();  // of what jumps out of heroes
  /// Where one points at a hero, in the units of a widget.
  static std::optional<engine::Vec2> TargetOf(const PVP::RolePtr& role, const engine::Object& rect);
};

}  // namespace Game
