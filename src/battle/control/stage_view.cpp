/*
 * Finds the battle's cameras by name and turns places in the scene into places on the screen or in
 * a widget. The cameras are looked up anew on each call and may be null, which the two methods
 * below take as nothing to do.
 */
#include "battle/control/stage_view.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "battle/core/role.h"
#include "battle/perform/hero_pos.h"

namespace Game {

static engine::Camera* CameraNamed(std::string_view name) {
  for (engine::Camera* camera : engine::Camera::All())
    if (camera->Object().Name() == name) return camera;
  return nullptr;
}

engine::Camera* StageView::SceneCamera() {
  return CameraNamed("SceneCamera");
}
engine::Camera* StageView::LiftedCamera() {
  return CameraNamed("SelectTargetCamera");
}
engine::Camera* StageView::UiCamera() {
  return CameraNamed("UICamera");
}
engine::Camera* StageView::NumbersCamera() {
  return CameraNamed("SelectTargetFx");
}

std::optional<engine::Vec2> StageView::TargetOf(const PVP::RolePtr& role, const engine::Object& rect) {
  const HeroPos* place = role ? role->heroPos.Get() : nullptr;
  const engine::Camera* camera = SceneCamera();
  if (!place || !camera) return std::nullopt;
  // Aims at the actor's own target object if it has one, otherwise at the head bone.
  const engine::Object* target =
      place->Actor && place->Actor->TargetObj ? place->Actor->TargetObj.Get() : place->GetHeadBip();
  if (!target) return std::nullopt;
  return engine::ScreenToLocal(rect, engine::Vec2(camera->WorldToScreen(target->Position())), UiCamera());
}

void StageView::KeepWhole(engine::Object& bearer, engine::Vec3 place, const engine::Text& words) {
  const engine::Camera* camera = SceneCamera();
  if (!camera) return;
  bearer.SetLocalPosition(place);
  const engine::Object& letters = words.Object();
  const float width = words.PreferredWidth() / words.unit + 2 * words.outline;
  const engine::Vec3 middle = camera->WorldToScreen(letters.Position());
  const engine::Vec3 end = camera->WorldToScreen(letters.LocalToWorld({width / 2, 0, 0}));
  // Half the words' width on screen, capped at half the screen. Without the cap, clamp would get a
  // lower bound above its upper one; with it, overlong words are centred.
  const float half = std::min(std::abs(end.x - middle.x), engine::ScreenSize().x / 2);
  // On a screen 1920 wide, words with half 100 and middle 50 move to 100.
  const float x = std::clamp(middle.x, half, engine::ScreenSize().x - half);
  if (x != middle.x)
    bearer.SetPosition(bearer.Position() + camera->ScreenToWorld({x, middle.y, middle.z}) -
                       letters.Position());
}

}  // namespace Game
