#pragma once

#include "tasks/interludes.h"

namespace Game {

/// The owl's welcome, and the first card that a newcomer turns over: his first hero.
class UITutorialLevelFirstCardLayer : public UITutorialInterlude {
 public:
  static constexpr Extra<Action> kDone{"CallBackKey"};
  static constexpr const char* EMOTION_ICON_PATH = "UI_Lobby_Guide_Character";
  static constexpr const char* BACKGROUND_IMAGE_PATH = "UI_Lobby_Guide_Welcome";
  static constexpr float SCALE_FROM = 0.5f, ALPHA_FADE_TIME = 0.2f;

  void OnEnter(const IntentPtr& intent) override;
  void OnStartClicked();
  void OnNextStep();

 protected:
  Extra<Action> CallbackExtra() const override { return kDone; }

 private:
  void OnDrawn();

  engine::Ref<engine::Object> WelcomeObj, DrawCardObj, BottomTrans;
  engine::Ref<engine::Object> UIDrawCardItem;  // the card of the card draw
  engine::Ref<engine::Image> BackgroundImg, EmotionIcon;
  engine::Ref<engine::Animator> OKButtonEffectAnimator;
  engine::Ref<engine::Button> OKButton;

  DESCRIBE(UITutorialLevelFirstCardLayer, UITutorialInterlude,
           FIELDS(WelcomeObj, DrawCardObj, BottomTrans, UIDrawCardItem, BackgroundImg, EmotionIcon,
                  OKButtonEffectAnimator, OKButton),
           METHODS(OnStartClicked, OnNextStep))
};

}  // namespace Game
