/*
 * Takes a top bar on entering and recycles it on leaving. Taking is skipped while one is held, so
 * a subclass may call it early and OnEnter won't make a second.
 */
#include "ui/stack/titled_layer.h"

namespace Game {

DESCRIBED(TitledLayer)

void TitledLayer::TakeTopBar() {
  if (topBars_ || !CreateTopBars) return;
  topBars_ =
      CreateTopBars({this, TopBarsTrans ? TopBarsTrans.Get() : &Object(), TopBarTitle(), TopBarStateMask(),
                     [self = engine::Ref(this)] { return self && self->OnViewWillDismiss(); }});
}

void TitledLayer::OnEnter(const IntentPtr& intent) {
  BaseLayer::OnEnter(intent);
  TakeTopBar();
}

void TitledLayer::OnExit() {
  BaseLayer::OnExit();
  if (topBars_) topBars_->DoRecycle();
  topBars_ = nullptr;
}

}  // namespace Game
