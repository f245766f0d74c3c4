/*
 * Puts sprites on the portrait's renderers and keeps the object turned towards the scene's camera.
 */
#include "battle/perform/super_skill_ref.h"

#include "battle/control/stage_view.h"

namespace Game {

DESCRIBED(SuperSkillRef)

void SuperSkillRef::SetPortrait(const engine::SpritePtr& portrait, const engine::SpritePtr& calm) {
  for (const auto& picture : HeroSprites)
    if (picture && portrait) picture->sprite = portrait;
  if (Gathers && calm) Gathers->sprite = calm;
}

void SuperSkillRef::OnReset() {
  SelfRecycle::OnReset();
  FaceCamera();
}

void SuperSkillRef::Update() {
  SelfRecycle::Update();
  FaceCamera();
}

void SuperSkillRef::FaceCamera() {
  // Takes only the camera's turn about y: at 30 degrees the portrait gets 210, and x and z stay 0.
  if (const engine::Camera* camera = StageView::SceneCamera())
    Object().SetEuler({0, camera->Object().Euler().y + 180, 0});
}

}  // namespace Game
