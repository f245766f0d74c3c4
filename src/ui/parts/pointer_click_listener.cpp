/*
 * Turns pointer events and the frame update into calls for a click and for the begin and end of a
 * long press. A press notes its time, Update reports the begin once the hold has lasted longer
 * than the interval, and the release reports the end by the same measure. The flag set at the
 * begin outlives the release, so a click that comes after it is swallowed; the next press clears
 * it.
 */
#include "ui/parts/pointer_click_listener.h"

#include "engine/core/world.h"

namespace Game {

DESCRIBED(PointerClickListener)

namespace {

double Now() {
  return engine::World::Get().Time.Fixed();
}

}  // namespace

void PointerClickListener::EnableLongClick(bool enable) {
  needLongClick_ = enable;
  if (!enable) longPressTriggered_ = isPointerDown_ = false;  // else the next clicks would count as its end
}

void PointerClickListener::Call(const MessageHandler& plain, const MessageHandler& with_params,
                                const std::optional<Params>& params) {
  // A copy, so a handler that assigns a new one to the same field does not destroy itself while it
  // runs.
  const MessageHandler handler = params ? with_params : plain;
  if (!handler || handler.OwnerDied()) return;
  Params values{engine::Value(&Object())};
  if (params) values.insert(values.end(), params->begin(), params->end());
  handler(values);
}

void PointerClickListener::OnPointerDown(const engine::PointerEvent&) {
  if (!needLongClick_) return;
  isPointerDown_ = true;
  longPressTriggered_ = false;
  longClickTime_ = Now();
}

void PointerClickListener::Update() {
  if (!needLongClick_ || !isPointerDown_ || longPressTriggered_) return;
  if (Now() - longClickTime_ <= longClickInterval_) return;
  longPressTriggered_ = true;
  Call(onLongClickBegin, onLongClickBegin2, parameterBeginLongClick_);
}

void PointerClickListener::OnPointerExit(const engine::PointerEvent&) {
  if (needLongClick_) isPointerDown_ = false;
}

void PointerClickListener::OnPointerUp(const engine::PointerEvent&) {
  if (!needLongClick_) return;
  isPointerDown_ = false;
  if (Now() - longClickTime_ > longClickInterval_)
    Call(onLongClickEnd, onLongClickEnd2, parameterEndLongClick_);
}

void PointerClickListener::OnPointerClick(const engine::PointerEvent& event) {
  if (onlyItself_ && !(event.hit == &Object() && event.touched == &Object())) return;
  if (clickIntervalCheck_) {
    // A dropped click does not move the time on: of clicks at 0, 0.6 and 1.2 seconds the first and
    // the third pass.
    if (Now() - lastClickTime_ < clickInterval_) return;
    lastClickTime_ = Now();
  }
  if (!longPressTriggered_) Call(onClick, onClick2, parameter_);
}

}  // namespace Game
