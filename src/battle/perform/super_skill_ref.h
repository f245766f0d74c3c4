#pragma once

#include <vector>

#include "engine/graphics/sprite_renderer.h"
#include "foundation/recycle_asset.h"

namespace Game {

/// Announces a super skill: the hero's portrait behind the whole stage. It always faces the public.
class SuperSkillRef : public SelfRecycle {
 public:
  /// How he strikes, and how he looks until then.
  void SetPortrait(const engine::SpritePtr& portrait, const engine::SpritePtr& calm);

  void OnReset() override;
  void Update() override;

 private:
  void FaceCamera();

  std::vector<engine::Ref<engine::SpriteRenderer>> HeroSprites;
  engine::Ref<engine::SpriteRenderer> Gathers;

  DESCRIBE(SuperSkillRef, SelfRecycle, FIELDS(HeroSprites), OPTIONAL(Gathers))
};

}  // namespace Game
