#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/image.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/stack/intent.h"

namespace Game {

/// Base of every screen and dialog: the component on the root object of a layer's template. The layer stack
/// calls it; the intent's action flags decide how it treats touches and what lies behind it.
///
/// A layer overrides what it needs and calls the base first:
///
///   void MailLayer::OnEnter(const IntentPtr& intent) {
///     BaseLayer::OnEnter(intent);
///     TitleText->text = intent->Extras().Get(DialogExtra::kTitle);
///   }
///
/// The bus events of the class's description reach it from the end of OnEnter on.
class BaseLayer : public engine::Component {
 public:
  BaseLayer() { traits_ = kHearsLater; }
  virtual void OnEnter(const IntentPtr& intent);
  /// The layer has left the stack already: this may open the next one, even of the same type.
  virtual void OnExit();
  virtual void OnPause();   // covered by another layer
  virtual void OnResume();  // on top again
  /// The scene is being left; what is put here comes back as the intent's out-state.
  virtual void OnSaveInstanceState(Bundle& outState);
  /// For handlers beyond the class's described events, which are bound already.
  virtual void OnRegisterEvent() {}
  virtual void EnterLayerAnim() {}
  virtual void CloseLayerAnim() {}
  virtual void OnLayerResult(int requestCode, int resultCode, const IntentPtr& data) {}
  /// Shows or hides it without ending it.
  virtual void EnableLayer(bool enable);

  const IntentPtr& GetIntent() const { return intent_; }
  void SetIntent(const IntentPtr& intent) { intent_ = intent; }
  const engine::Ref<engine::Canvas>& GetUIRootCanvas() const { return root_canvas_; }
  /// Answers the layer that opened this one; it hears of it when it is on top again. Call it before closing.
  void SetResult(int resultCode, const IntentPtr& data = nullptr);

  /// Back in sight, after the layer that covered it has gone.
  void ShowAgain();
  void EnableBlockImage(bool enable);
  void DoAllChildUICanvas(bool enabled);
  void BlockBackGroundColor();
  void BlockTouchAction();
  void DefaultAction(Intent& intent) const;
  void CreateDefaultLayer();
  /// "Back" for this layer: it closes although a sign that lets touches through may lie above it.
  void AutoClose(engine::Object* source = nullptr);
  /// Set while the answer of a dialog is being given: the answer may show the next dialog of its kind.
  bool Answered() const { return answered_; }
  void DestroySelf() { Object().Destroy(); }
  void DestroySelfImmediate() { Object().DestroyNow(); }
  void UnLoadAssets() {}

  void OnDestroy() override;

 protected:
  /// Closes this very layer, wherever it stands by now.
  void CloseSelf();
  void SetAnswered() { answered_ = true; }

  IntentPtr intent_;
  engine::Ref<engine::Object> UIMainLayer;  // the main content; the first child when the template names none

 private:
  engine::Routine ShowBlurredScreen();

  std::string layer_name_;
  bool answered_ = false;
  engine::RoutineHandle picture_;  // while it waits for that of the screen, on which it must not be
  engine::Ref<engine::Canvas> root_canvas_;
  engine::Ref<engine::CanvasGroup> root_group_;
  engine::Ref<engine::Image> block_image_;  // the full-screen touch catcher and background

  DESCRIBE(BaseLayer, engine::Component, OPTIONAL(UIMainLayer))
};

/// A layer that may pop up when it opens.
class AnimateLayer : public BaseLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void EnterLayerAnim() override;

  DESCRIBE(AnimateLayer, BaseLayer)
};

/// A dialog: paints what lies behind it.
class BaseDialogLayer : public AnimateLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  /// A question closes with whoever has asked it; see Owned.
  void Start() override { CloseIfOrphaned(); }
  void Update() override { CloseIfOrphaned(); }

 private:
  void CloseIfOrphaned();

  DESCRIBE(BaseDialogLayer, AnimateLayer)
};

/// The plain root layer of the common scene.
class UICommonRootLayer : public BaseLayer {
  DESCRIBE(UICommonRootLayer, BaseLayer)
};

/// Base of a scene's own loading screen.
class BaseLoadingUI : public engine::Component {
 public:
  virtual void UpdateNewSceneLoadingProcess(float progress) {}
  virtual void OnNewSceneResourceLoadCompleted() {}
  virtual bool IsCanFinishLoading() { return true; }

  DESCRIBE(BaseLoadingUI, engine::Component)
};

}  // namespace Game
