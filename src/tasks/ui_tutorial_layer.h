#pragma once

#include <string>

#include "engine/core/event.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// A hint over the screen, from the row of Cfg_Tutorial_Json that its TutorialType names: a text on a coloured
/// sheet. Touches go through it. It leaves by itself after its time, or when somebody asks it to.
class UITutorialLayer : public BaseDialogLayer {
 public:
  static constexpr const char* TutorialTypeKey = "TutorialType";
  static constexpr const char* ParamKey = "Param";  // TutorialController::Params; its `next` runs when it has gone
  static constexpr float ViewDisappearAnimTime = 0.3f;
  /// Asks it to leave: slowly, or at once.
  static constexpr engine::Event<bool> PrepareViewDisappearEvent{"UITutorialLayer.PrepareViewDisappearEvent"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

  bool IsLeaving() const { return leaving_; }

 private:
  void InitUI(int tutorialType);
  void OnPrepareViewDisappearEvent(bool animated);
  void OnReconnectEvent() { CloseSelf(); }
  void OnViewWillDisappear();

  bool leaving_ = false;
  engine::Ref<engine::Object> RectTrans;
  engine::Ref<engine::Image> BackgroundImg;
  engine::Ref<engine::Text> Content;

  DESCRIBE(UITutorialLayer, BaseDialogLayer, FIELDS(RectTrans, BackgroundImg, Content),
           EVENTS(OnPrepareViewDisappearEvent, PrepareViewDisappearEvent, OnReconnectEvent,
                  "BattleReconnectController.ReconnectEvent"))
};

}  // namespace Game
