/*
 * Builds intents and looks after the two bundles they may carry, arguments and saved state; either
 * can be null until it is given or first needed.
 */
#include "ui/stack/intent.h"

namespace Game {

IntentPtr Intent::Make(::Game::LayerType type, int actions) {
  auto intent = std::make_shared<Intent>(std::move(type));
  intent->SetAction(actions);
  return intent;
}

IntentPtr Intent::Make(::Game::LayerType type, int actions, Bundle extras) {
  IntentPtr intent = Make(std::move(type), actions);
  intent->PutExtras(std::move(extras));
  return intent;
}

Intent& Intent::PutExtras(BundlePtr extras) {
  extras_ = std::move(extras);
  return *this;
}

const Bundle& Intent::Extras() const {
  static const Bundle kNone;
  return extras_ ? *extras_ : kNone;
}

void Intent::TakePlaceOf(const Intent& other) {
  if (this == &other) return;
  // Flags are added to those already set: 4 here and 32 there give 36. The extras and the
  // out-state remain this intent's own.
  SetAction(other.actions_);
  LayerType = other.LayerType;
  ParentIntent = other.ParentIntent;
  RequestCode = other.RequestCode;
  ResultCode = other.ResultCode;  // an answer that is on its way
  ResultData = other.ResultData;
  ResultRequestCode = other.ResultRequestCode;
  // Copied directly, because SetOrderIndex would add the base and 10 a second time.
  base_order_index_ = other.base_order_index_;
  order_index_ = other.order_index_;
}

const BundlePtr& Intent::NewOutState() {
  if (!out_state_) out_state_ = std::make_shared<Bundle>();
  return out_state_;
}

Intent& Intent::CheckOutState() {
  if (out_state_ && !out_state_->HaveData()) out_state_ = nullptr;
  return *this;
}

}  // namespace Game
