/*
 * Shows a skill's picture and hands its id with the hero's level and talent to a callback on a
 * click. Init stores these before the lookup, so a click reports them even for a skill without a
 * config.
 */
#include "ui/tiles/skill_icon.h"

#include <utility>

#include "config/hero_pictures.h"
#include "config/skill_tables.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(SkillIcon)

void SkillIcon::OnReset() {
  RecycleAsset::OnReset();
  ImgEquip->Object().SetActive(false);
  ImgSuperSkillIcon->Object().SetActive(false);
  Object().SetLocalScale(1);
}

void SkillIcon::Init(int skillID, int heroLv, int talentId, ClickCallback clickCallback, int skin) {
  id_ = skillID;
  heroLv_ = heroLv;
  talentId_ = talentId;
  clickCallback_ = std::move(clickCallback);
  const auto* skill = Cfg_SkillDefine_JsonReader::GetConfig(skillID);
  // Picture and marks then stay as they were.
  if (!skill) return;
  // A picture that fails to load leaves the present sprite in place.
  if (auto picture = UITools::LoadObject<engine::Sprite>(InCostume(skill->image, skin)))
    ImgIcon->sprite = std::move(picture);
  ImgEquip->Object().SetActive(skill->skill_type == static_cast<int>(SkillType::EQUIP));
  ImgSuperSkillIcon->Object().SetActive(skill->skill_type == static_cast<int>(SkillType::SUPER_SKILL));
}

void SkillIcon::OnClickIcon() {
  if (clickCallback_) clickCallback_(id_, heroLv_, talentId_);
}

}  // namespace Game
