#pragma once

#include <string>

#include "battle/core/once.h"
#include "battle/core/role.h"
#include "battle/perform/hero_voice_tips_controller.h"
#include "engine/graphics/canvas.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace Game {

/// A hero speaks: the bubble over his head. One for each line; it goes by itself.
class HeroVoiceAndTips : public engine::Component {
 public:
  static constexpr const char* HeroVoiceTipsPath = "UI_Battle_HeroVoiceTips_Prefab";
  static constexpr int MAX_LINES = 3;  // what a bubble is laid out for

  /// Over the hero's head, and remembered by the hero. None when he stands nowhere.
  static HeroVoiceAndTips* Create(const PVP::RolePtr& role);

  /// What he says on such an occasion.
  void Play(const PVP::RolePtr& role, HeroVoiceEnum voiceType, bool playVoice);
  /// Stays until the voice has ended; then `action`.
  void PlayChat(const PVP::RolePtr& role, const std::string& msg, const std::string& voice, PVP::Once action);
  void Stop();

  void Awake() override;
  void OnDestroy() override;

 private:
  void Init(const PVP::RolePtr& role);
  void UpdateBarPos();
  void CalculateMsgLayout(const std::string& msg);
  void GetVoiceInfo(HeroVoiceEnum voiceType, std::string& voice, std::string& msg) const;
  void PlayShowAnim();
  void Leave();

  engine::Vec3 offset{0};  // from his head, in design pixels
  engine::Vec2 LeftPivot{0, 0}, RightPivot{1, 0};
  engine::Ref<engine::Object> HeroTarget, BarTarget;
  engine::Ref<engine::Text> UIMsg;
  engine::Ref<engine::Image> UIBg;
  PVP::RolePtr role_;
  engine::Vec3 barTargetScale_{1};
  engine::Vec2 initMsgExtents_{0};
  void (*silence_)() = nullptr;  // his voice, while he speaks

  DESCRIBE(HeroVoiceAndTips, engine::Component, FIELDS(offset, LeftPivot, RightPivot, BarTarget, UIMsg, UIBg))
};

}  // namespace Game
