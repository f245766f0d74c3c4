/*
 * Carries a layer through its life on the stack: entering, being covered, coming back and leaving.
 * OnEnter completes the intent's flags, builds the canvas, touch group and background image from
 * them, and then sets the touch rules; the later steps rely on these parts and on the stored
 * intent. Dialogs also paint their background, by dimming or with a blurred picture of the screen
 * taken at the end of the frame, during which the layer stays hidden. Results travel through the
 * parent's intent and are delivered when the parent resumes.
 */
#include "ui/stack/base_layer.h"

#include <utility>

#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/graphics/render_texture.h"
#include "engine/graphics/renderer.h"
#include "engine/motion/tween.h"
#include "ui/parts/pointer_click_listener.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(BaseLayer)
DESCRIBED(AnimateLayer)
DESCRIBED(BaseDialogLayer)
DESCRIBED(UICommonRootLayer)
DESCRIBED(BaseLoadingUI)

using engine::LogInfo;

namespace {

constexpr engine::Color kDim{18 / 255.f, 19 / 255.f, 33 / 255.f, 0.8f};
constexpr engine::Color kTransparent{1, 1, 1, 0};
constexpr engine::Color kBehindBlur{0.5f, 0.56f, 0.6f, 1};  // darkens the blurred screen

const bool kLayersDock = [] {
  engine::SetDocking([](const engine::ClassInfo& root) {
    // AnimateLayer derives from BaseLayer, so it must be tested first, or dialogs would dock to
    // the edges like whole screens.
    if (root.IsA(AnimateLayer::StaticClass())) return engine::Docking::Middle;
    return root.IsA(BaseLayer::StaticClass()) ? engine::Docking::Edges : engine::Docking::Top;
  });
  return true;
}();

}  // namespace

void BaseLayer::OnEnter(const IntentPtr& intent) {
  layer_name_ = intent->LayerType.Name();
  LogInfo("BaseLayer OnEnter:{}", layer_name_);
  intent_ = intent;
  DefaultAction(*intent);
  CreateDefaultLayer();
  BlockTouchAction();
}

// Fills in one background mode and one touch mode where the opener chose none: an intent with only
// ACTION_BG_GRAY gains ACTION_TOUCH_BLOCK. It changes the shared intent itself, so it must run
// before the steps that read the flags.
void BaseLayer::DefaultAction(Intent& intent) const {
  if (!intent.CheckAction(Intent::ACTION_BG_GRAY) && !intent.CheckAction(Intent::ACTION_BG_BLUR))
    intent.SetAction(Intent::ACTION_BG_NONE);
  if (!intent.CheckAction(Intent::ACTION_TOUCH_CLOSE) && !intent.CheckAction(Intent::ACTION_TOUCH_NONE))
    intent.SetAction(Intent::ACTION_TOUCH_BLOCK);
}

void BaseLayer::CreateDefaultLayer() {
  block_image_ = Get<engine::Image>();
  const auto asks = [this](int flag) { return intent_->CheckAction(flag); };
  // A whole screen may lie over several others, which must not get the touches that it leaves alone.
  const bool covers = asks(Intent::ACTION_MASK_ALL) && !asks(Intent::ACTION_ROOT_LAYER);
  // An image already on the root object is reused with its own colour; one is added only when
  // touches must be caught or a background painted.
  if (!block_image_ && (covers || asks(Intent::ACTION_TOUCH_CLOSE) || asks(Intent::ACTION_BG_GRAY) ||
                        asks(Intent::ACTION_BG_BLUR))) {
    block_image_ = Object().Add<engine::Image>();
    block_image_->color = kTransparent;
  }
  root_group_ = Object().GetOrAdd<engine::CanvasGroup>();
  // Undoes what OnExit sets, no touches and alpha 0, in case the same object is entered again.
  root_group_->takes_touches = true;
  root_group_->alpha = 1;
  if (!root_canvas_) root_canvas_ = Object().GetOrAdd<engine::Canvas>();
  root_canvas_->override_sorting = true;
  root_canvas_->sorting_order = intent_->GetOrderIndex();
}

void BaseLayer::BlockTouchAction() {
  if (!root_group_) return;
  if (intent_->CheckAction(Intent::ACTION_TOUCH_BLOCK)) {
    root_group_->takes_touches = true;
  } else if (intent_->CheckAction(Intent::ACTION_TOUCH_CLOSE)) {
    root_group_->takes_touches = true;
    // The listener sits on the layer's root object, and SetOnlyItself limits it to clicks that hit
    // that object, so a click on the content does not close the layer.
    if (block_image_)
      UITools::RegisterClickListener(&block_image_->Object(), {this, [this](engine::Args) { AutoClose(); }})
          ->SetOnlyItself(true);
  } else if (intent_->CheckAction(Intent::ACTION_TOUCH_NONE)) {
    // The content gets a group that ignores its parents and so keeps its touches, while the root
    // group below gives up its own. Touches beside the content can then reach what lies under the
    // layer.
    engine::Object* content = UIMainLayer ? UIMainLayer.Get() : Object().Child(0);
    if (content) {
      auto& group = content->GetOrAdd<engine::CanvasGroup>();
      group.ignore_parents = true;
      group.takes_touches = true;
    }
    root_group_->takes_touches = false;
    LayerManager::GetInstance().UnBlockPanertLayer();
  }
}

void BaseLayer::AutoClose(engine::Object*) {
  if (LayerManager::GetCurLayerIntent() == intent_)
    LayerManager::CloseLayer();
  else
    CloseSelf();  // the one above let the touch through
}

void BaseLayer::CloseSelf() {
  LayerManager::CloseOwnLayer(intent_);
}

void BaseLayer::OnExit() {
  LogInfo("BaseLayer OnExit:{}", layer_name_);
  if (!root_group_) return;
  root_group_->takes_touches = false;
  root_group_->alpha = 0;
}

void BaseLayer::OnSaveInstanceState(Bundle&) {
  LogInfo("BaseLayer OnSaveInstanceState");
}

void BaseLayer::OnPause() {
  LogInfo("BaseLayer OnPause:{}", layer_name_);
  // Only layers of this base order lose their touches while covered; OnResume gives them back.
  if (root_group_ && intent_ && intent_->GetBaseOrderIndex() == Intent::lAYER_ORDER_INDEX_TOP1)
    root_group_->takes_touches = false;
}

void BaseLayer::ShowAgain() {
  if (!root_canvas_) return;  // never entered
  // While picture_ runs, the canvases are off on purpose; showing the layer now would put it into
  // its own background picture.
  if (!root_canvas_->Running() && !picture_.Running()) {
    EnableLayer(true);
    DoAllChildUICanvas(true);
  }
  if (intent_ && intent_->CheckAction(Intent::ACTION_BG_GRAY)) EnableBlockImage(true);
}

void BaseLayer::OnResume() {
  LogInfo("BaseLayer OnResume:{}", layer_name_);
  if (!root_canvas_) return;
  ShowAgain();
  if (!intent_) {
    engine::LogWarning("OnResume Error, m_Intent == null");
    return;
  }
  if (!intent_->CheckAction(Intent::ACTION_TOUCH_NONE) && root_group_) root_group_->takes_touches = true;
  // Both codes must be set, so a negative result is never delivered. They are reset before the
  // call, so that each answer arrives once even if the handler leads to another resume.
  if (intent_->ResultRequestCode >= 0 && intent_->ResultCode >= 0) {
    const int request = std::exchange(intent_->ResultRequestCode, -1);
    const int result = std::exchange(intent_->ResultCode, -1);
    OnLayerResult(request, result, std::exchange(intent_->ResultData, nullptr));
  }
}

void BaseLayer::SetResult(int resultCode, const IntentPtr& data) {
  // The answer is stored on the opener's intent. A layer opened with request code 7 that calls
  // SetResult(1) makes its opener receive OnLayerResult(7, 1, data). Without a parent or a request
  // code it is dropped.
  if (!intent_ || !intent_->ParentIntent || intent_->RequestCode < 0) return;
  intent_->ParentIntent->ResultCode = resultCode;
  intent_->ParentIntent->ResultRequestCode = intent_->RequestCode;
  intent_->ParentIntent->ResultData = data;
}

void BaseLayer::EnableLayer(bool enable) {
  // The first enabling removes the flag, so later calls switch only the canvas and leave the
  // object's active state alone.
  if (intent_ && intent_->CheckAction(Intent::ACTION_RESTORE_DATA)) {
    if (intent_->CheckAction(Intent::ACTION_USE_ACTIVE)) Object().SetActive(enable);
    if (enable) intent_->RemoveAction(Intent::ACTION_RESTORE_DATA);
  }
  if (root_canvas_) root_canvas_->SetEnabled(enable);
}

void BaseLayer::EnableBlockImage(bool enable) {
  if (block_image_) block_image_->color = enable ? kDim : kTransparent;
}

// EnableLayer switches only the root canvas, so callers pair it with this for the nested ones.
// Enabling also turns on canvases that were off before.
void BaseLayer::DoAllChildUICanvas(bool enabled) {
  if (!root_canvas_) return;
  for (engine::Canvas* canvas : root_canvas_->Object().GetAllBelow<engine::Canvas>(true))
    canvas->SetEnabled(enabled);
}

void BaseLayer::BlockBackGroundColor() {
  if (!block_image_) return;
  if (intent_->CheckAction(Intent::ACTION_BG_NONE)) {
    EnableBlockImage(false);
  } else if (intent_->CheckAction(Intent::ACTION_BG_GRAY)) {
    EnableBlockImage(true);
  } else if (intent_->CheckAction(Intent::ACTION_BG_BLUR)) {
    // With no renderer there is no screen to blur, so the dim colour stands in.
    if (!engine::Renderer::Get()) {
      EnableBlockImage(true);
      return;
    }
    EnableBlockImage(false);
    block_image_->sprite = nullptr;
    EnableLayer(false);
    DoAllChildUICanvas(false);
    picture_ = Run(ShowBlurredScreen());
  }
}

engine::Routine BaseLayer::ShowBlurredScreen() {
  co_await engine::EndOfFrame();
  // Cleared before the layer is shown, because ShowAgain does nothing for the canvases while this
  // routine counts as running.
  picture_ = {};
  // The layer may have been destroyed during the wait.
  if (Object().Destroying() || !block_image_) co_return;
  const bool on_top = LayerManager::GetCurLayerIntent() == intent_;  // or others would be on the picture
  if (const engine::TexturePtr screen = on_top ? engine::BlurredScreen() : nullptr) {
    const engine::Vec2 size(screen->width, screen->height);
    auto sprite = std::make_shared<engine::Sprite>();
    sprite->texture = screen;
    sprite->region = {{0, 0}, size};
    sprite->size = size;
    block_image_->sprite = sprite;  // the texture goes with the layer
    block_image_->color = kBehindBlur;
  } else {
    EnableBlockImage(true);
  }
  LayerManager::GetInstance().ShowInPlace(intent_);
  if (!on_top) co_return;
  BaseLayer* parent = LayerManager::GetParentLayer();
  // A parent with a higher order stays visible, since it lies above the picture: order 5 hides a
  // parent of order 3 but not one of order 8.
  if (parent && parent->GetIntent() && intent_->GetOrderIndex() >= parent->GetIntent()->GetOrderIndex()) {
    parent->EnableLayer(false);  // the picture shows it already
    parent->DoAllChildUICanvas(false);
  }
  if (engine::Renderer::Get())
    engine::Renderer::Get()->Draw(engine::World::Get());  // no frame without this layer
}

void BaseLayer::OnDestroy() {
  LogInfo("BaseLayer OnDestroy:{}", layer_name_);
}

// ---------------------------------------------------------------- animated layers and dialogs

void AnimateLayer::OnEnter(const IntentPtr& intent) {
  BaseLayer::OnEnter(intent);
  EnterLayerAnim();
}

void AnimateLayer::EnterLayerAnim() {
  if (!LayerManager::GetEnableLayerAnim() || !intent_->CheckAction(Intent::ACTION_ANIM_SCALE)) return;
  engine::Sequence pop;
  // The steps run one after the other: up to 1.1 times the size, then back to 1.0.
  pop.Append(engine::ScaleTo(Object(), 1.1f, 0.2f).SetEase(engine::Ease::OutExpo));
  pop.Append(engine::ScaleTo(Object(), 1.0f, 0.2f).SetEase(engine::Ease::OutExpo));
}

void BaseDialogLayer::OnEnter(const IntentPtr& intent) {
  LogInfo("BaseDialogLayer OnEnter");
  // Calls BaseLayer directly, as AnimateLayer::OnEnter would start the animation a second time.
  BaseLayer::OnEnter(intent);
  EnterLayerAnim();
  BlockBackGroundColor();
  BlockTouchAction();
}

void BaseDialogLayer::CloseIfOrphaned() {
  // Runs at Start and on every Update; intent_ is null until OnEnter or SetIntent has stored one.
  if (intent_ && intent_->Extras().Orphaned()) CloseSelf();
}

void BaseDialogLayer::OnExit() {
  LogInfo("BaseDialogLayer OnExit");
  BaseLayer::OnExit();
}

}  // namespace Game
