#include "battle/perform/hero_voice_and_tips.h"

#include <algorithm>

#include "battle/control/stage_view.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/perform/hero_pos.h"
#include "battle/view/hero_bar.h"
#include "battle/view/hero_panel_buff.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "engine/ui/layout.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/audio_mgr.h"
#include "foundation/utility.h"
#include "ui/tiles/common_hero_voice.h"

namespace Game {

DESCRIBED(HeroVoiceAndTips)

namespace {

constexpr float kStays = 2;  // seconds at least
constexpr engine::Vec3 kMirrored{-1, 1, 1};

/// The voices are cries of a second; the words can be read to their end.
float SecondsFor(const std::string& words, float spoken = 0) {
  return CommonHeroVoice::SecondsShown(words, spoken > 0 ? spoken : kStays);
}

}  // namespace

HeroVoiceAndTips* HeroVoiceAndTips::Create(const PVP::RolePtr& role) {
  HeroPos* place = role ? role->heroPos.Get() : nullptr;
  if (!place || !place->container) return nullptr;
  engine::Object* made = AssetBundleManager::Instance().LoadPrefabNotPool(
      LoadConfigMgr::GetResourceCode(HeroVoiceTipsPath), place->container.Get());
  auto* bubble = made ? made->Get<HeroVoiceAndTips>() : nullptr;
  if (!bubble) {
    if (made) made->Destroy();
    return nullptr;
  }
  if (auto* canvas = made->Get<engine::Canvas>()) canvas->camera = StageView::UiCamera();
  if (role->heroVoiceAndTips) role->heroVoiceAndTips->Stop();
  role->heroVoiceAndTips = bubble;
  return bubble;
}

void HeroVoiceAndTips::Awake() {
  initMsgExtents_ = UIMsg->Object().Size();
}

void HeroVoiceAndTips::Init(const PVP::RolePtr& role) {
  if (!role || !role->IsAlive()) return;
  role_ = role;
  HeroTarget = role->heroPos ? role->heroPos->GetHeadBip() : nullptr;
  barTargetScale_ = BarTarget->LocalScale();
  UpdateBarPos();
}

void HeroVoiceAndTips::UpdateBarPos() {
  const engine::Camera* camera = StageView::SceneCamera();
  auto* canvas = Get<engine::Canvas>();
  if (!HeroTarget || !camera || !canvas) return;
  canvas->reference = engine::ScreenSize();  // below it one unit is one pixel
  canvas->Fit();
  const engine::Vec2 head = camera->WorldToScreen(HeroTarget->Position());
  // Above all bars and their effects: nobody's health is talked over.
  float above = head.y;
  for (const PVP::RolePtr& role : Battle().GetAllRoles()) {
    const engine::Object* other = role->heroPos ? role->heroPos->GetHeadBip() : nullptr;
    if (!other) continue;
    const HeroBar* bar = role->heroPos->heroBar.Get();
    const float effects = bar && bar->heroPanelBuff ? bar->heroPanelBuff->Height() : 0;
    above = std::max(above, camera->WorldToScreen(other->Position()).y + effects * engine::DesignScale());
  }
  const float highest = engine::ScreenSize().y - BarTarget->Size().y * engine::DesignScale();
  const engine::Vec2 place = engine::Vec2(head.x, above) + engine::Vec2(offset) * engine::DesignScale();
  BarTarget->SetAnchoredPosition({place.x, std::min(place.y, highest)});
  BarTarget->SetLocalScale(barTargetScale_ * engine::DesignScale());

  // Into the room that his side has, away from the clock and the edges.
  const float quarter = engine::ScreenSize().x / 4;
  const bool to_the_right = head.x < quarter || (head.x > 2 * quarter && head.x < 3 * quarter);
  BarTarget->SetPivot(to_the_right ? LeftPivot : RightPivot);
  if (!to_the_right) {  // the bubble points the other way; its words do not
    UIBg->Object().SetLocalScale(kMirrored);
    UIMsg->Object().SetLocalScale(kMirrored);
  }
}

void HeroVoiceAndTips::CalculateMsgLayout(const std::string& msg) {
  UIMsg->SetText(msg);
  if (msg.empty()) return;
  const bool fits = UIMsg->PreferredHeight(initMsgExtents_.x) <= initMsgExtents_.y;
  const auto places = static_cast<float>(Utility::CalculatePlaces(msg) / 6 + 1);
  const float width =
      fits ? std::min(initMsgExtents_.x, UIMsg->PreferredWidth() + 2) : UIMsg->font_size * places;
  UIMsg->Object().SetSize({width, UIMsg->PreferredHeight(width)});
  engine::LayoutNow(*BarTarget);  // it may be drawn before the frame's layouts have run
}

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
  if (Battle().IsMyTeam(role->TeamId))
    AudioMgr::PlayVocal(voice);
  else
    AudioMgr::PlayVocal2(voice);
  PlayShowAnim();
  Invoke("AutioStop", SecondsFor(msg), 0, [this] { Leave(); });
}

void HeroVoiceAndTips::PlayChat(const PVP::RolePtr& role, const std::string& msg, const std::string& voice,
                                PVP::Once action) {
  Init(role);
  CalculateMsgLayout(msg);
  PlayShowAnim();
  Invoke("AutioStop", SecondsFor(msg, AudioMgr::PlayEffectPath(voice)), 0, [this, action] {
    action();
    Leave();
  });
}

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
  CancelInvoke("AutioStop");
  if (role_ && role_->heroVoiceAndTips == this) role_->heroVoiceAndTips = nullptr;
  role_ = nullptr;
  if (!Object().Destroying()) Object().Destroy();
}

void HeroVoiceAndTips::OnDestroy() {
  if (role_ && role_->heroVoiceAndTips == this) role_->heroVoiceAndTips = nullptr;
}

}  // namespace Game
