#pragma once

#include <vector>

#include "engine/core/event.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "model/player/tutorial_fields.h"
#include "net/connection_events.h"
#include "tasks/tutorial_controller.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// The owl in the prompter's box, and what he whispers. Mirrored on the right side of the stage.
class UITutorialEmotionFieldItem : public UIView<UITutorialEmotionFieldItem> {
 public:
  static constexpr std::string_view kViewPath = LayerType::TutorialEmotionFieldItem;
  static constexpr Extra<TutorialEmotionField> FieldKey{"EmotionField"};
  static constexpr float SCALE_ANIM_TIME = 0.6f;
  /// The hint leaves: seconds until it has gone.
  static constexpr engine::Event<float> ViewWillDisappearEvent{"UITutorialLayer.ViewWillDisappearEvent"};

  static UITutorialEmotionFieldItem* Create(const TutorialEmotionField& field, engine::Object& parent);
  void OnEnter(const BundlePtr& bundle) override;
  void OnDestroy() override;
  /// His words stand beside his box instead of above it, off the stage.
  void SpeakLow();

 private:
  void OnViewWillDisappearEvent(float seconds);

  bool speaks_ = false;
  engine::Ref<engine::Object> Body, Bubble;
  engine::Ref<engine::Text> Content;
  engine::Ref<engine::Image> EmotionIcon;

  DESCRIBE(UITutorialEmotionFieldItem, IUIView, FIELDS(Body, Bubble, Content, EmotionIcon),
           EVENTS(OnViewWillDisappearEvent, ViewWillDisappearEvent))
};

/// A hint over the screen, from the row of Cfg_Tutorial_Json that its TutorialType names: the owl speaks,
/// what he means stands in the light, and a glove shows what to do with it. The light follows its things, in
/// every window. Touches go through it. It leaves by itself after its time, or when somebody asks it to.
class UITutorialLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<int> TutorialTypeKey{"TutorialType"};
  /// TutorialController::Params; its `next` runs when it has gone.
  static constexpr Extra<TutorialController::Params> ParamKey{"Param"};
  static constexpr float ViewDisappearAnimTime = 0.3f;
  /// Asks it to leave: slowly, or at once.
  static constexpr engine::Event<bool> PrepareViewDisappearEvent{"UITutorialLayer.PrepareViewDisappearEvent"};
  static constexpr auto ViewWillDisappearEvent = UITutorialEmotionFieldItem::ViewWillDisappearEvent;

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void LateUpdate() override;

  bool IsLeaving() const { return leaving_; }
  TutorialType GetType() const {
    return static_cast<TutorialType>(GetIntent()->Extras().Get(TutorialTypeKey));
  }
  const TutorialController::Params& GetParams() const { return params_; }

 private:
  void InitUI(int tutorialType);
  void ShowFields(const struct Cfg_Tutorial_JsonData& row, TutorialEmotionField owl);
  void OnPrepareViewDisappearEvent(bool animated);
  void OnReconnectEvent();
  void OnViewWillDisappear();
  /// What has no time of its own and asks for nothing leaves with the next touch, once it can have been read.
  bool LeavesWithTouch() const { return dark_ && stays_ && params_.glove == TutorialController::Glove::None; }
  /// Where something stands, in the units of RectTrans.
  std::optional<engine::Rect> PlaceOf(const TutorialController::Light& light) const;
  void Darken(std::vector<engine::Rect> holes);  // all but them
  void MoveHand(engine::Vec2 tip);

  TutorialController::Params params_;
  bool leaving_ = false, dark_ = false, stays_ = false;
  double since_ = 0;
  engine::Ref<engine::Object> RectTrans, Prompt;
  std::vector<engine::Ref<engine::Image>> Sheets;  // the dark around the lights
  std::vector<engine::Ref<engine::Image>> Spots, Frames;
  engine::Ref<engine::Image> Hand, Goal;

  DESCRIBE(UITutorialLayer, BaseDialogLayer, FIELDS(RectTrans, Prompt, Sheets, Spots, Frames, Hand, Goal),
           EVENTS(OnPrepareViewDisappearEvent, PrepareViewDisappearEvent, OnReconnectEvent, kReconnected))
};

}  // namespace Game
