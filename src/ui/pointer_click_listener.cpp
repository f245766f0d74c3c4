/*
 * Tells clicks from long presses and passes them to the matching handler. A press starts the
 * clock, Update reports the long press once its interval is exceeded, and the release reports the
 * end. The triggered flag outlives the release, so a click arriving before the next press is
 * swallowed.
 */
#include "ui/pointer_click_listener.h"

#include "engine/core/world.h"

namespace Game {

namespace {

double Now() {
  return engine::World::Get().Time.Fixed();
}

}  // namespace

void PointerClickListener::EnableLongClick(bool enable) {
  _needLongClick = enable;
  if (!enable) _longPressTriggered = _isPointerDown = false;  // else the next clicks would count as its end
}

void PointerClickListener::Call(const MessageHandler& plain, const MessageHandler& with_params,
                                const std::optional<Params>& params) {
  const MessageHandler handler = params ? with_params : plain;
  if (!handler || handler.OwnerDied()) return;
  // The listener's own object comes first: with two stored parameters the handler receives three
  // values.
  Params values{engine::Value(&Object())};
  if (params) values.insert(values.end(), params->begin(), params->end());
  handler(values);
}

void PointerClickListener::OnPointerDown(const engine::PointerEvent&) {
  if (!_needLongClick) return;
  _isPointerDown = true;
  _longPressTriggered = false;
  _longClickTime = Now();
}

void PointerClickListener::Update() {
  if (!_needLongClick || !_isPointerDown || _longPressTriggered) return;
  if (Now() - _longClickTime <= _longClickInterval) return;
  _longPressTriggered = true;
  Call(onLongClickBegin, onLongClickBegin2, _mParameterBeginLongClick);
}

void PointerClickListener::OnPointerExit(const engine::PointerEvent&) {
  if (_needLongClick) _isPointerDown = false;
}

void PointerClickListener::OnPointerUp(const engine::PointerEvent&) {
  if (!_needLongClick) return;
  _isPointerDown = false;
  if (Now() - _longClickTime > _longClickInterval)
    Call(onLongClickEnd, onLongClickEnd2, _mParameterEndLongClick);
}

void PointerClickListener::OnPointerClick(const engine::PointerEvent& event) {
  if (_onlyItself && !(event.hit == &Object())) return;
  if (_clickIntervalCheck) {
    // Refused clicks do not restart the interval. With an interval of 1, clicks at 10.0, 10.6 and
    // 11.2 give two calls, as the third is measured from 10.0.
    if (Now() - _lastClickTime < _clickInterval) return;
    _lastClickTime = Now();
  }
  if (!_longPressTriggered) Call(onClick, onClick2, _mParameter);
}

}  // namespace Game
