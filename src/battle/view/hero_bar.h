#pragma once

#include <functional>
#include <string>

#include "battle/core/battle_types.h"
#include "battle/view/anger_bar.h"
#include "engine/graphics/canvas.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/parts/ui_effects.h"

namespace Game {

class HeroPanelBuff;
class SuperSkillTap;

/// Health, and the shield over it. A paler strip follows what has been lost.
class HeroBarHp : public engine::Component {
 public:
  void Init(const PVP::RolePtr& role) { role_ = role; }
  // After a change of the hero: slowly to what he has now.
  void SetProgress();
  void SetShielProgress();
  void InitProgress();  // at once
  void UpdateInvincible(bool isInvincible, int num);
  void MaskHeroBar(bool isMask);

  void Start() override;

 private:
  float GetMaxHpProgress() const;
  float GetRoleHpProgress() const;
  float GetRoleShielProgress() const;
  void SetHpValue();
  void UpdateInvincibleFroHeal();
  void Draw(engine::Ref<engine::Object>& bar, float share);
  void AddProgressAnim(const engine::Ref<engine::Object>& bar, float share, std::function<void()> callback);
  void SubProgressAnim(const engine::Ref<engine::Object>& bar, float share);
  void KillAnims() const;

  PVP::RolePtr role_;
  engine::Ref<engine::Object> HpBarPre, HpBar, ShieldBar, InvincibleBar, HpMask;
  engine::Ref<engine::Text> TextVal;
  engine::Ref<engine::Image> HpBarImg;
  engine::Vec2 full_{0};  // size of a full bar
  float lastProgress_ = 0, lastShielProgress_ = 0;

  DESCRIBE(HeroBarHp, engine::Component, FIELDS(HpBarPre, HpBar, ShieldBar, TextVal, HpBarImg),
           OPTIONAL(InvincibleBar, HpMask))
};

/// Anger: full, the hero can use his super skill.
class HeroBarMp : public AngerBar {
 public:
  void Init(const PVP::RolePtr& role) { role_ = role; }
  void SetProgress();
  void InitProgress();
  void MaskHeroBar(bool isMask);

  void MpTextNotFull() override { StopMpFullAnim(); }
  void MpTextMax() override;
  void MpTextTouch() override;

  void Start() override;

 private:
  float GetRoleMpProgress() const;
  void PlayMpFullAnim(bool mine);
  void StopMpFullAnim();
  void SetTutorialTips(bool active);
  void SetHpValue(bool anim);
  engine::Tween Glide(float share);

  PVP::RolePtr role_;
  engine::Ref<engine::Object> MpBar, MpBarFull, MpMask, MpFx1, MpFx2, TutorialTips;
  engine::Ref<engine::Text> TextVal;
  engine::Ref<UINumberAnim> NumberAnim;
  engine::Vec2 full_{0};
  float lastProgress_ = 0;

  DESCRIBE(HeroBarMp, AngerBar, FIELDS(MpBar, MpBarFull, TextVal),
           OPTIONAL(MpMask, MpFx1, MpFx2, TutorialTips, NumberAnim))
};

/// What floats over a hero: health, shield, anger, states. It follows him on the screen and shows him as he
/// is when it is told to; it keeps nothing of the battle.
class HeroBar : public engine::Component {
 public:
  static constexpr const char* HERO_BAR_PREFAB_PATH = "UI_Battle_HeroBar_Prefab";
  static constexpr const char* HERO_BAR_HP_MYTEAM_PATH = "UI_Battle_HPProgressBar1";
  static constexpr const char* HERO_BAR_HP_OTHERTEAM_PATH = "UI_Battle_HPProgressBar2";

  /// Below the place's container. None when there is no template.
  static HeroBar* Create(engine::Object* container, const PVP::RolePtr& role);

  void Init(const PVP::RolePtr& role);
  void ChangeRolePos(const PVP::RolePtr& role) { Init(role); }
  void ChangeRoleBarState(bool isDie);
  /// Above the darkened battle, or back in it.
  void Lift(bool lifted);
  /// Where the scene's camera looks along the ray.
  bool IsOn(const engine::Ray& ray) const { return IsOn(*BarTarget, ray); }
  /// That of his super skill, which reaches beyond the bar.
  bool IsOnButton(const engine::Ray& ray) const;

  engine::Ref<HeroBarHp> heroBarHp;
  engine::Ref<HeroBarMp> heroBarMp;
  engine::Ref<HeroPanelBuff> heroPanelBuff;
  engine::Ref<SuperSkillTap> superSkillTap;
  engine::Ref<engine::Object> BarTarget;  // all that can be seen

  engine::Vec3 offset{0};  // on the screen, in pixels
  float Height = 0;        // over the hero's feet, in the stage's units

  void LateUpdate() override { UpdateBarPos(); }

 private:
  bool IsOn(const engine::Object& part, const engine::Ray& ray) const;
  void UpdateBarPos();
  void FixScale();
  void RefreshHeroTpye();

  PVP::RolePtr role_;
  engine::Ref<engine::Object> HeroTarget;
  engine::Ref<engine::Image> ImgHeroType;
  engine::Vec3 barTargetScale_{1};

  DESCRIBE(HeroBar, engine::Component, FIELDS(offset, Height, BarTarget, ImgHeroType))
};

}  // namespace Game
