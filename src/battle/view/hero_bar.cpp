/*
 * Shows a hero's health, shield and anger in a bar that floats over him. HeroBar::Create loads the
 * template and Init hands the hero to the parts; from then on LateUpdate moves the bar to his
 * place on the screen. The health and anger bars turn his current values into shares of a full
 * width, remember the last share and glide from one to the next. They do not watch the hero:
 * whoever changes him must call SetProgress or its relatives. Init has to come before Start, where
 * the full width is measured; until then SetProgress does nothing.
 */
#include "battle/view/hero_bar.h"

#include <algorithm>

#include "battle/control/stage_view.h"
#include "battle/control/super_skill_tap.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/role.h"
#include "battle/perform/hero_pos.h"
#include "battle/view/hero_panel_buff.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/world.h"
#include "engine/motion/tween.h"
#include "foundation/asset_bundle_manager.h"

namespace Game {

DESCRIBED(HeroBarHp)
DESCRIBED(HeroBarMp)
DESCRIBED(HeroBar)

namespace {

constexpr float kGlide = 0.3f;   // seconds
constexpr float kTrails = 0.2f;  // what was lost stays so long
constexpr int kOrder = 10, kLiftedOrder = 21;

void SetActive(const engine::Ref<engine::Object>& object, bool active) {
  if (object) object->SetActive(active);
}

bool IsMine(const PVP::Role& role) {
  return Battle().IsMyTeam(role.TeamId);
}

}  // namespace

// ---------------------------------------------------------------- health

void HeroBarHp::Start() {
  // Without a hero full_ stays 0, which SetProgress and SetShielProgress take as not ready.
  if (!role_) return;
  // Measured before InitProgress, which resizes this very strip.
  full_ = HpBarPre->Size();
  HpBarImg->sprite = engine::FindSprite(IsMine(*role_) ? HeroBar::HERO_BAR_HP_MYTEAM_PATH
                                                       : HeroBar::HERO_BAR_HP_OTHERTEAM_PATH);
  InitProgress();
}

// What a full bar stands for. Health and shield together may exceed the maximum; the scale then
// grows with them, so the bar never runs over its end. With MaxHp 100, CurHp 90 and Shield 30 it
// is 120: health takes 0.75 of the width and the shield reaches 1. The 1 prevents a division by
// zero.
float HeroBarHp::GetMaxHpProgress() const {
  return static_cast<float>(std::max({role_->MaxHp(), role_->CurHp + role_->Shield, 1}));
}
float HeroBarHp::GetRoleHpProgress() const {
  return static_cast<float>(role_->CurHp) / GetMaxHpProgress();
}
float HeroBarHp::GetRoleShielProgress() const {
  return static_cast<float>(role_->CurHp + role_->Shield) / GetMaxHpProgress();
}

void HeroBarHp::SetHpValue() {
  TextVal->SetText(std::to_string(role_->CurHp + role_->Shield));
}

void HeroBarHp::Draw(engine::Ref<engine::Object>& bar, float share) {
  if (bar) bar->SetSize({full_.x * share, full_.y});
}

void HeroBarHp::InitProgress() {
  if (!role_) return;
  // A bar that is made anew shows the shield that the hero carries already.
  role_->Shield = static_cast<int>(role_->GetBuffValueAdd(PVP::StateType::Shield));
  // Read after the shield has been renewed above, because both shares depend on it.
  const float hp = GetRoleHpProgress(), shield = GetRoleShielProgress();
  UpdateInvincibleFroHeal();
  Draw(HpBar, hp);
  Draw(HpBarPre, shield);
  // The shield's strip starts at the same edge as health and reaches to the sum of both. Without a
  // shield it has no width.
  Draw(ShieldBar, hp < shield ? shield : 0);
  lastProgress_ = hp;
  lastShielProgress_ = shield;
  SetHpValue();
}

void HeroBarHp::SetProgress() {
  if (!role_ || full_.x <= 0) return;
  // While there is a shield, health is drawn together with it, as both shares hang on the sum.
  if (role_->Shield > 0) return SetShielProgress();
  UpdateInvincibleFroHeal();
  const float hp = GetRoleHpProgress();
  // A gain glides, and the pale strip and the number follow at its end. A loss is the other way
  // round: from 0.8 to 0.5 the bar drops at once, while the pale strip stays at 0.8 for 0.2
  // seconds and then takes 0.3 to follow.
  if (hp > lastProgress_) {
    AddProgressAnim(HpBar, hp, [this, hp] {
      Draw(HpBarPre, hp);
      SetHpValue();
    });
  } else {
    Draw(HpBar, hp);
    Draw(ShieldBar, 0);
    SubProgressAnim(HpBarPre, hp);
    SetHpValue();
  }
  // The share aimed at, not the one on the screen: the glide may still be running.
  lastProgress_ = lastShielProgress_ = hp;
}

void HeroBarHp::SetShielProgress() {
  if (!role_ || full_.x <= 0) return;
  UpdateInvincibleFroHeal();
  const float hp = GetRoleHpProgress(), shield = GetRoleShielProgress();
  Draw(HpBar, hp);
  if (shield > lastShielProgress_) {
    // A growing shield starts from the end of health. With MaxHp 100, CurHp 60 and a new shield of
    // 20, the strip is set to 0.6 and glides to 0.8; then the number becomes 80.
    Draw(ShieldBar, hp);
    AddProgressAnim(ShieldBar, shield, [this, shield] {
      Draw(HpBarPre, shield);
      SetHpValue();
    });
  } else {
    Draw(ShieldBar, hp == shield ? 0 : shield);
    SubProgressAnim(HpBarPre, shield);
    SetHpValue();
  }
  lastProgress_ = hp;
  lastShielProgress_ = shield;
}

// Both kinds are stopped before a new one starts. They can move the same strip, and the callback
// of an older gain would draw an outdated share. The CellId in the names keeps the bars of other
// heroes running.
void HeroBarHp::KillAnims() const {
  engine::KillTweens("AddProgressAnim_" + role_->CellId);
  engine::KillTweens("SubProgressAnim" + role_->CellId);
}

void HeroBarHp::AddProgressAnim(const engine::Ref<engine::Object>& bar, float share,
                                std::function<void()> callback) {
  KillAnims();
  // With nothing to animate, the end is reached at once, so the number is still brought up to
  // date.
  if (!bar) return callback();
  engine::SizeTo(*bar, {full_.x * share, full_.y}, kGlide)
      .SetId("AddProgressAnim_" + role_->CellId)
      .OnComplete(this, std::move(callback));
}

void HeroBarHp::SubProgressAnim(const engine::Ref<engine::Object>& bar, float share) {
  KillAnims();
  if (!bar) return;
  engine::SizeTo(*bar, {full_.x * share, full_.y}, kGlide)
      .SetDelay(kTrails)
      .SetId("SubProgressAnim" + role_->CellId);
}

void HeroBarHp::UpdateInvincibleFroHeal() {
  if (InvincibleBar && InvincibleBar->ActiveSelf()) Draw(InvincibleBar, GetRoleShielProgress());
}

void HeroBarHp::UpdateInvincible(bool isInvincible, int) {
  // Switched on before it is drawn, because drawing skips a strip that is not active.
  SetActive(InvincibleBar, isInvincible);
  if (role_) UpdateInvincibleFroHeal();
}

void HeroBarHp::MaskHeroBar(bool isMask) {
  SetActive(HpMask, isMask);
}

// ---------------------------------------------------------------- anger

void HeroBarMp::Start() {
  full_ = MpBar->Size();
  InitProgress();
}

float HeroBarMp::GetRoleMpProgress() const {
  // A MaxAnger of 0 counts as 1, so there is no division by zero.
  return static_cast<float>(role_->Anger) / static_cast<float>(std::max(role_->MaxAnger, 1));
}

void HeroBarMp::InitProgress() {
  if (!role_) return;
  lastProgress_ = GetRoleMpProgress();
  // The strip for full anger has a width only when the share reaches 1.
  MpBarFull->SetSize({lastProgress_ >= 1 ? full_.x * lastProgress_ : 0, full_.y});
  MpBar->SetSize({full_.x * lastProgress_, full_.y});
  SetHpValue(false);
}

void HeroBarMp::SetHpValue(bool anim) {
  if (anim && NumberAnim)
    NumberAnim->Do(TextVal.Get(), kGlide, role_->Anger);
  else
    TextVal->SetText(std::to_string(role_->Anger));
}

engine::Tween HeroBarMp::Glide(float share) {
  const std::string add = "AddMpProgressAnim" + role_->CellId, sub = "SubMpProgressAnim" + role_->CellId;
  engine::KillTweens(add);
  engine::KillTweens(sub);
  // The name depends on lastProgress_, so callers must store the new share only after this call.
  return engine::SizeTo(*MpBar, {full_.x * share, full_.y}, kGlide).SetId(share > lastProgress_ ? add : sub);
}

void HeroBarMp::SetProgress() {
  if (!role_ || full_.x <= 0) return;
  const float share = GetRoleMpProgress();
  if (share == lastProgress_) return;
  SetHpValue(true);
  if (share > lastProgress_) {
    Glide(share).OnComplete(this, [this, share] {
      // The full strip appears when the glide arrives, not when it starts. On a loss it goes at
      // once, before the bar shrinks.
      if (share >= 1) MpBarFull->SetSize({full_.x * share, full_.y});
    });
  } else {
    MpBarFull->SetSize({0, full_.y});
    Glide(share);
  }
  lastProgress_ = share;
}

void HeroBarMp::SetTutorialTips(bool active) {
  if (TutorialTips && TutorialTips->ActiveSelf() != active) TutorialTips->SetActive(active);
}

void HeroBarMp::PlayMpFullAnim(bool mine) {
  if (Battle().IsTv || !role_ || !role_->IsAlive()) return;
  SetActive(MpFx1, true);
  // Both sides get the first effect; the second one, the hint and the effect on the hero himself
  // are for the player's own heroes.
  if (!mine) return;
  SetActive(MpFx2, true);
  SetTutorialTips(true);
  if (role_->heroPos) role_->heroPos->ShowRoleSuperSkillReadyFx();
}

void HeroBarMp::StopMpFullAnim() {
  if (Battle().IsTv) return;
  SetActive(MpFx1, false);
  SetActive(MpFx2, false);
  SetTutorialTips(false);
  if (role_ && role_->heroPos) role_->heroPos->HideRoleSuperSkillReadyFx();
}

void HeroBarMp::MpTextMax() {
  // Stopping first takes away what MpTextTouch may have switched on; only the first effect comes
  // back.
  StopMpFullAnim();
  PlayMpFullAnim(false);
}

void HeroBarMp::MpTextTouch() {
  PlayMpFullAnim(role_ && IsMine(*role_));
}

void HeroBarMp::MaskHeroBar(bool isMask) {
  SetActive(MpMask, isMask);
  if (isMask) StopMpFullAnim();
}

// ---------------------------------------------------------------- the whole

HeroBar* HeroBar::Create(engine::Object* container, const PVP::RolePtr& role) {
  engine::Object* made = AssetBundleManager::Instance().LoadPrefabNotPool(
      LoadConfigMgr::GetResourceCode(HERO_BAR_PREFAB_PATH), container);
  HeroBar* bar = made ? made->Get<HeroBar>() : nullptr;
  if (!bar) {
    // A prefab without a HeroBar is removed again, so no stray object stays in the container.
    if (made) made->Destroy();
    return nullptr;
  }
  bar->Lift(false);
  bar->Init(role);
  return bar;
}

// Camera, order and layer change together: the bar has to be drawn by the camera that sees its
// layer. The layer is set for everything below the bar too.
void HeroBar::Lift(bool lifted) {
  auto* canvas = Get<engine::Canvas>();
  if (!canvas) return;
  canvas->camera = lifted ? StageView::LiftedCamera() : StageView::SceneCamera();
  canvas->sorting_layer = engine::SortingLayer("FX");
  canvas->sorting_order = lifted ? kLiftedOrder : kOrder;
  Object().SetLayer(engine::RenderLayer(lifted ? "SelectTarget" : "Default"), true);
}

bool HeroBar::IsOn(const engine::Object& part, const engine::Ray& ray) const {
  const auto* canvas = Get<engine::Canvas>();
  const engine::Camera* camera = StageView::SceneCamera();
  if (!canvas || !camera || !part.Active()) return false;
  // Turns the ray back into a screen point. For a ray that starts at the scene's camera, any point
  // further along it falls on the same pixel, so one step is enough.
  const engine::Vec2 screen = camera->WorldToScreen(ray.origin + ray.direction);
  const auto point = engine::ScreenToLocal(part, screen, canvas->SeenBy());
  return point && part.LocalRect().Contains(*point);
}

bool HeroBar::IsOnButton(const engine::Ray& ray) const {
  return superSkillTap && IsOn(superSkillTap->Button(), ray);
}

void HeroBar::Init(const PVP::RolePtr& role) {
  role_ = role;
  heroBarHp = Get<HeroBarHp>();
  heroBarMp = Get<HeroBarMp>();
  heroPanelBuff = Get<HeroPanelBuff>();
  superSkillTap = Get<SuperSkillTap>();
  if (heroBarHp) heroBarHp->Init(role);
  if (heroBarMp) heroBarMp->Init(role);
  if (superSkillTap) superSkillTap->Init(role, heroBarMp.Get());
  if (heroPanelBuff) {
    heroPanelBuff->Init(heroBarHp.Get());
    heroPanelBuff->CreateTalentBuff(role->Id, role->TalentID, IsMine(*role));
  }
  // Without a place on the stage there is no target, and UpdateBarPos leaves the bar where it is.
  HeroTarget = role->heroPos ? &role->heroPos->Object() : nullptr;
  barTargetScale_ = BarTarget->LocalScale();
  UpdateBarPos();
  RefreshHeroTpye();
}

void HeroBar::UpdateBarPos() {
  auto* canvas = Get<engine::Canvas>();
  const engine::Camera* camera = StageView::SceneCamera();
  if (!HeroTarget || !canvas || !camera) return;
  if (canvas->reference != engine::ScreenSize()) {  // below it one unit is one pixel
    canvas->reference = engine::ScreenSize();
    canvas->Fit();
  }
  const engine::Vec3 seen = camera->WorldToScreen(HeroTarget->LocalToWorld({0, Height, 0}));
  // As one unit is one pixel here, the offset can simply be added: a hero seen at (640, 360) with
  // an offset of (0, 20) gets his bar at (640, 380).
  BarTarget->SetAnchoredPosition(engine::Vec2(seen) + engine::Vec2(offset));
  FixScale();
}

void HeroBar::FixScale() {
  BarTarget->SetLocalScale(barTargetScale_ * engine::DesignScale());
}

void HeroBar::RefreshHeroTpye() {
  if (!role_ || !role_->Cfg) return;
  // If the icon cannot be loaded, the one shown before stays.
  if (auto icon = AssetBundleManager::Instance().LoadAsset<engine::Sprite>(role_->Cfg->career_icon))
    ImgHeroType->sprite = std::move(icon);
}

void HeroBar::ChangeRoleBarState(bool isDie) {
  if (heroBarHp) heroBarHp->MaskHeroBar(isDie);
  if (heroBarMp) heroBarMp->MaskHeroBar(isDie);
  if (superSkillTap) superSkillTap->MaskTapButton(isDie);
  if (!heroPanelBuff) return;
  if (isDie)
    heroPanelBuff->Clear();
  else
    heroPanelBuff->ShowEquipBuff();
}

}  // namespace Game
