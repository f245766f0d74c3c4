/*
 * Puts a speech bubble over a hero, sounds the voice that goes with it and takes the bubble away
 * again. Create hangs it under the hero's container and enters it in role->heroVoiceAndTips; the
 * caller then starts it with Play or PlayChat, which both run Init, size the text, pop the bubble
 * up and set the timer "AutioStop". When the timer fires, Leave shrinks and destroys the bubble;
 * Stop does it at once and cuts off the voice. Bubble and hero hold each other, so Stop and
 * OnDestroy both undo the hero's side.
 */
#include "battle/perform/hero_voice_and_tips.h"

#include "battle/control/stage_view.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/perform/hero_pos.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "engine/ui/layout.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/audio_mgr.h"
#include "foundation/utility.h"

namespace Game {

DESCRIBED(HeroVoiceAndTips)

namespace {

constexpr float kStays = 2;  // seconds
constexpr engine::Vec3 kMirrored{-1, 1, 1};

}  // namespace

HeroVoiceAndTips* HeroVoiceAndTips::Create(const PVP::RolePtr& role) {
  HeroPos* place = role ? role->heroPos.Get() : nullptr;
  if (!place || !place->container) return nullptr;
  engine::Object* made = AssetBundleManager::Instance().LoadPrefabNotPool(
      LoadConfigMgr::GetResourceCode(HeroVoiceTipsPath), place->container.Get());
  auto* bubble = made ? made->Get<HeroVoiceAndTips>() : nullptr;
  if (!bubble) {
    // Without the component nothing would ever take this object out of the container again.
    if (made) made->Destroy();
    return nullptr;
  }
  if (auto* canvas = made->Get<engine::Canvas>()) canvas->camera = StageView::UiCamera();
  // The earlier bubble has to go first: once the pointer is overwritten, it can no longer be
  // reached through the hero.
  if (role->heroVoiceAndTips) role->heroVoiceAndTips->Stop();
  role->heroVoiceAndTips = bubble;
  return bubble;
}

void HeroVoiceAndTips::Awake() {
  // The size given by the prefab is kept as the measure, since CalculateMsgLayout changes the
  // text's own size later.
  initMsgExtents_ = UIMsg->Object().Size();
}

void HeroVoiceAndTips::Init(const PVP::RolePtr& role) {
  if (!role || !role->IsAlive()) return;
  role_ = role;
  HeroTarget = role->heroPos ? role->heroPos->GetHeadBip() : nullptr;
  // Read before UpdateBarPos multiplies it, so Init suits a bubble once. A second run would start
  // from the scaled value: 1 with a DesignScale of 1.5 becomes 1.5, then 2.25.
  barTargetScale_ = BarTarget->LocalScale();
  const bool mine = Battle().IsMyTeam(role->TeamId);
  BarTarget->SetPivot(mine ? LeftPivot : RightPivot);
  if (!mine) {  // the bubble points the other way; its words do not
    UIBg->Object().SetLocalScale(kMirrored);
    UIMsg->Object().SetLocalScale(kMirrored);
  }
  UpdateBarPos();
}

void HeroVoiceAndTips::UpdateBarPos() {
  const engine::Camera* camera = StageView::SceneCamera();
  auto* canvas = Get<engine::Canvas>();
  if (!HeroTarget || !camera || !canvas) return;
  canvas->reference = engine::ScreenSize();  // below it one unit is one pixel
  canvas->Fit();
  BarTarget->SetAnchoredPosition(
      engine::Vec2(camera->WorldToScreen(HeroTarget->Position()) + offset * engine::DesignScale()));
  BarTarget->SetLocalScale(barTargetScale_ * engine::DesignScale());
}

// Needs Awake to have stored the prefab's box. Text that fits its height keeps its width; longer
// text gets a width counted in letters: 18 places give 18 / 6 + 1 = 4, at font size 30 a width of
// 120. The height is then asked for the chosen width, so a short line also gets a lower box.
void HeroVoiceAndTips::CalculateMsgLayout(const std::string& msg) {
  UIMsg->SetText(msg);
  if (msg.empty()) return;
  const bool fits = UIMsg->PreferredHeight(initMsgExtents_.x) <= initMsgExtents_.y;
  const auto places = static_cast<float>(Utility::CalculatePlaces(msg) / 6 + 1);
  const float width = fits ? initMsgExtents_.x : UIMsg->font_size * places;
  UIMsg->Object().SetSize({width, UIMsg->PreferredHeight(width)});
  engine::LayoutNow(*BarTarget);  // it may be drawn before the frame's layouts have run
}

// Leaves both strings as they are when Init has refused the role, when the hero has no Cfg and for
// Voice7 and above. Both thinking occasions share one line.
void HeroVoiceAndTips::GetVoiceInfo(HeroVoiceEnum voiceType, std::string& voice, std::string& msg) const {
  const Cfg_Hero_JsonData* hero = role_ ? role_->Cfg : nullptr;
  if (!hero) return;
  const int skin = role_->SkinID;
  switch (voiceType) {
    case HeroVoiceEnum::Voice1:
    case HeroVoiceEnum::Voice2:
      voice = hero->GetThinkingVoice(skin);
      msg = hero->GetThinkingWords(skin);
      break;
    case HeroVoiceEnum::Voice3:
      voice = hero->GetTimingVoice(skin);
      msg = hero->GetTimingWords(skin);
      break;
    case HeroVoiceEnum::Voice4:
      voice = hero->GetManaVoice(skin);
      msg = hero->GetManaWords(skin);
      break;
    case HeroVoiceEnum::Voice5:
      voice = hero->GetBanningVoice(skin);
      msg = hero->GetBanningWords(skin);
      break;
    case HeroVoiceEnum::Voice6:
      voice = hero->GetReadyVoice(skin);
      msg = hero->GetReadyWords(skin);
      break;
    default:
      break;
  }
}

void HeroVoiceAndTips::Play(const PVP::RolePtr& role, HeroVoiceEnum voiceType, bool) {
  Init(role);
  std::string voice, msg;
  GetVoiceInfo(voiceType, voice, msg);
  CalculateMsgLayout(msg);
  if (!Object().Active()) return;
  const bool mine = Battle().IsMyTeam(role->TeamId);
  mine ? AudioMgr::PlayVocal(voice) : AudioMgr::PlayVocal2(voice);
  // Has to match the channel chosen just above, or Stop would silence the other side's hero.
  silence_ = mine ? &AudioMgr::StopVocal : &AudioMgr::StopVocal2;
  PlayShowAnim();
  Invoke("AutioStop", kStays, 0, [this] { Leave(); });
}

void HeroVoiceAndTips::PlayChat(const PVP::RolePtr& role, const std::string& msg, const std::string& voice,
                                PVP::Once action) {
  Init(role);
  CalculateMsgLayout(msg);
  PlayShowAnim();
  // A voice of 3.5 seconds keeps the bubble for 3.5; a length of 0 or less falls back to kStays.
  const float spoken = AudioMgr::PlayEffectPath(voice);
  silence_ = &AudioMgr::StopEffect;
  Invoke("AutioStop", spoken > 0 ? spoken : kStays, 0, [this, action] {
    action();
    Leave();
  });
}

// Comes after Init, because the scale found here is the one it returns to. From 1 it goes 0,
// 1.175, 0.92, 1 within half a second.
void HeroVoiceAndTips::PlayShowAnim() {
  const float end = BarTarget->LocalScale().x;
  BarTarget->SetLocalScale(0);
  engine::Sequence pop;
  pop.Append(engine::ScaleTo(*BarTarget, end + 0.175f, 0.2f).SetEase(engine::Ease::Linear))
      .Append(engine::ScaleTo(*BarTarget, end - 0.08f, 0.15f).SetEase(engine::Ease::Linear))
      .Append(engine::ScaleTo(*BarTarget, end, 0.15f).SetEase(engine::Ease::Linear))
      .SetEase(engine::Ease::OutQuad);
}

void HeroVoiceAndTips::Leave() {
  if (!BarTarget) {
    engine::LogWarning("HeroVoiceAndTips BarTarget null.............");
    return;
  }
  engine::Sequence pop;
  pop.Append(
         engine::ScaleTo(*BarTarget, BarTarget->LocalScale().x + 0.175f, 0.2f).SetEase(engine::Ease::Linear))
      .Append(engine::ScaleTo(*BarTarget, 0, 0.15f).SetEase(engine::Ease::Linear))
      .SetEase(engine::Ease::OutQuad)
      .OnComplete(this, [this] { Object().Destroy(); });
}

void HeroVoiceAndTips::Stop() {
  // A pending timer also proves that silence_ is set, since Play and PlayChat assign it before
  // Invoke.
  if (IsInvoking("AutioStop")) silence_();
  CancelInvoke("AutioStop");
  // A newer bubble may already have taken the place; that entry must stay.
  if (role_ && role_->heroVoiceAndTips == this) role_->heroVoiceAndTips = nullptr;
  role_ = nullptr;
  if (!Object().Destroying()) Object().Destroy();
}

void HeroVoiceAndTips::OnDestroy() {
  if (role_ && role_->heroVoiceAndTips == this) role_->heroVoiceAndTips = nullptr;
}

}  // namespace Game
