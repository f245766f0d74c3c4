#pragma once

#include <vector>

#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/video_player.h"
#include "foundation/extra.h"
#include "net/connection_events.h"
#include "tasks/tutorial_controller.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// Base of the screens between two acts. It hands on exactly once, when it closes. After a lost connection
/// the next act is asked for anyway: then it closes in silence.
class UITutorialInterlude : public BaseDialogLayer {
 public:
  static constexpr Extra<int> kTutorialLevel{"TutorialLevel"};
  static constexpr Extra<Action> kCallback{"Callback"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

 protected:
  virtual Extra<Action> CallbackExtra() const { return kCallback; }
  virtual void OnReconnectEvent();

  int level_ = 1;

 private:
  Action callback_;

  DESCRIBE(UITutorialInterlude, BaseDialogLayer, EVENTS(OnReconnectEvent, kReconnected))
};

/// The film of an act. Without one the curtain stays closed until he goes on.
class UITutorialLevelVideoLayer : public UITutorialInterlude {
 public:
  static constexpr float SKIP_ENABLED_TIME = 3;

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnJumpClicked();

 private:
  void OnEnded();

  engine::Ref<engine::Image> VideoCanvas;
  engine::Ref<engine::VideoPlayer> Player;
  engine::Ref<engine::Button> JumpButton;

  DESCRIBE(UITutorialLevelVideoLayer, UITutorialInterlude, FIELDS(VideoCanvas, Player, JumpButton),
           METHODS(OnJumpClicked))
};

/// One picture and one sentence before an act; above them the lanterns of all four.
class UITutorialLevelPlayingInstrutionLayer : public UITutorialInterlude {
 public:
  static constexpr float AUTO_SKIP_ENABLED_TIME = 30;

  void OnEnter(const IntentPtr& intent) override;
  void OnClose();

 private:
  engine::Ref<engine::Text> Tips;
  engine::Ref<engine::Image> Img;
  engine::Ref<engine::Object> ClickeToContinue;
  engine::Ref<engine::Button> ClickeToContinueButton;

  DESCRIBE(UITutorialLevelPlayingInstrutionLayer, UITutorialInterlude,
           FIELDS(Tips, Img, ClickeToContinue, ClickeToContinueButton), METHODS(OnClose))
};

/// The lantern of an act: lit once that is won, and while it is played.
class UITutorialLevelStateItem : public engine::Component {
 public:
  void Start() override;

 private:
  int Level = 1;
  engine::Ref<engine::Object> OnGoing, Normal, Highlight, Comleted;
  engine::Ref<engine::Image> ProgressImg;  // its light

  DESCRIBE(UITutorialLevelStateItem, engine::Component, FIELDS(Level),
           OPTIONAL(OnGoing, Normal, Highlight, Comleted, ProgressImg))
};

/// Base of the screens that show what an act has brought. He looks for a moment before he can go on.
class UITutorialLevelProfileBaseLayer : public UITutorialInterlude {
 public:
  static constexpr Extra<TutorialController::Cards> CardDetailListKey{"CardDetailListKey"};
  static constexpr float TOUCHABLE_INTERVAL = 2;

  void OnEnter(const IntentPtr& intent) override;
  void OnClose();

 protected:
  virtual void InitUI() {}
  virtual int LogPosition() const { return 10; }

  TutorialController::Cards cards_;

 private:
  engine::Ref<engine::Object> ClickeToContinue;
  engine::Ref<engine::Button> ClickeToContinueButton;

  DESCRIBE(UITutorialLevelProfileBaseLayer, UITutorialInterlude,
           FIELDS(ClickeToContinue, ClickeToContinueButton), METHODS(OnClose))
};

/// Half a screen for one hero: who he is, and his first skill.
class UITutorialLevelHeroProfileItem : public engine::Component {
 public:
  void Show(const CardDetail& hero);

 private:
  engine::Ref<engine::Image> Wall, Img, SkillIcon, ClassIcon;
  engine::Ref<engine::Text> HeroTitle, Skill, SkillDesc;

  DESCRIBE(UITutorialLevelHeroProfileItem, engine::Component,
           FIELDS(Wall, Img, SkillIcon, ClassIcon, HeroTitle, Skill, SkillDesc))
};

/// The new hero beside another one; beside the first of all, when he comes alone.
class UITutorialLevelHeroProfileLayer : public UITutorialLevelProfileBaseLayer {
 protected:
  void InitUI() override;

 private:
  engine::Ref<engine::Text> Headline;
  engine::Ref<engine::Object> Known;  // over the left one, when he is no news
  engine::Ref<UITutorialLevelHeroProfileItem> Left, Right;

  DESCRIBE(UITutorialLevelHeroProfileLayer, UITutorialLevelProfileBaseLayer,
           FIELDS(Headline, Known, Left, Right))
};

class UITutorialLevelItemProfileLayer : public UITutorialLevelProfileBaseLayer {
 protected:
  void InitUI() override;
  int LogPosition() const override { return 11; }

 private:
  engine::Ref<engine::Object> LayoutTrans;

  DESCRIBE(UITutorialLevelItemProfileLayer, UITutorialLevelProfileBaseLayer, FIELDS(LayoutTrans))
};
class UITutorialLevelEquipProfileLayer : public UITutorialLevelItemProfileLayer {
 protected:
  int LogPosition() const override { return 10; }

  DESCRIBE(UITutorialLevelEquipProfileLayer, UITutorialLevelItemProfileLayer)
};

}  // namespace Game
