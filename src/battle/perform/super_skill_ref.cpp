#include "battle/perform/super_skill_ref.h"

#include "engine/graphics/camera.h"

namespace Game {

DESCRIBED(SuperSkillRef)

void SuperSkillRef::SetPortrait(const engine::SpritePtr& portrait) {
  for (const auto& picture : HeroSprites)
    if (picture && portrait) picture->sprite = portrait;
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
  for (const engine::Camera* camera : engine::Camera::All())
    if (camera->Object().Name() == "SceneCamera")
      return Object().SetEuler({0, camera->Object().Euler().y + 180, 0});
}

}  // namespace Game
