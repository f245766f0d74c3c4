#pragma once

#include <functional>

#include "engine/ui/image.h"
#include "foundation/recycle_asset.h"

namespace Game {

/// The picture of a skill, with a mark for super skills and for those of equipment:
/// UxShareManager::SkillIcon.
class SkillIcon : public RecycleAsset {
 public:
  /// Called with the skill, and the hero's level and talent.
  using ClickCallback = std::function<void(int skillID, int heroLv, int talentId)>;

  /// `skin`: the costume that the hero wears on it; 0: his first.
  void Init(int skillID, int heroLv, int talentId, ClickCallback clickCallback = {}, int skin = 0);
  void OnClickIcon();

  void OnReset() override;

 private:
  engine::Ref<engine::Image> ImgIcon, ImgEquip, ImgSuperSkillIcon;
  int id_ = 0, heroLv_ = 0, talentId_ = 0;
  ClickCallback clickCallback_;

  DESCRIBE(SkillIcon, RecycleAsset, FIELDS(ImgIcon, ImgEquip, ImgSuperSkillIcon), METHODS(OnClickIcon))
};

}  // namespace Game
