#include "tasks/ui_tutorial_layer.h"

#include "config/guide_tables.h"
#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "tasks/tutorial_controller.h"

namespace Game {

void UITutorialLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  leaving_ = false;
  InitUI(intent->Extras().GetInt(TutorialTypeKey));
}

void UITutorialLayer::OnExit() {
  BaseDialogLayer::OnExit();
  if (const auto next = intent_->Extras().GetObject<TutorialController::Params>(ParamKey).next) next();
}

void UITutorialLayer::InitUI(int tutorialType) {
  const Cfg_Tutorial_JsonData* row = Cfg_Tutorial_JsonReader::GetConfig(tutorialType);
  RectTrans->SetActive(row != nullptr);
  if (!row) return;
  Content->SetText(row->tips());
  const auto color = [&](size_t first) {
    const auto part = [&](size_t i) { return static_cast<float>(row->param[first + i]) / 255; };
    return engine::Color{part(0), part(1), part(2), part(3)};
  };
  if (row->param.size() >= 8) {
    BackgroundImg->color = color(0);
    Content->color = color(4);
  }
  if (row->anchors.size() >= 4 && row->pivot.size() >= 2 && row->position.size() >= 2) {
    RectTrans->SetAnchors({row->anchors[0], row->anchors[1]}, {row->anchors[2], row->anchors[3]});
    RectTrans->SetPivot({row->pivot[0], row->pivot[1]});
    RectTrans->SetAnchoredPosition({row->position[0], row->position[1]});
  }
  if (!row->vocal().empty()) AudioMgr::PlayVocal(row->vocal());
  constexpr float kShortest = 0.01f;
  if (row->time > kShortest) Invoke("OnViewWillDisappear", row->time, 0, [this] { OnViewWillDisappear(); });
}

void UITutorialLayer::OnPrepareViewDisappearEvent(bool animated) {
  if (animated)
    OnViewWillDisappear();
  else
    CloseSelf();
}

void UITutorialLayer::OnViewWillDisappear() {
  if (std::exchange(leaving_, true)) return;
  CancelInvoke("OnViewWillDisappear");
  engine::FadeTo(*RectTrans->Get<engine::CanvasGroup>(), 0, ViewDisappearAnimTime).OnComplete(this, [this] {
    CloseSelf();
  });
}

}  // namespace Game
