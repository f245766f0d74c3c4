/*
 * Turns presses and the Enter keys into signals, as long as the button is interactable.
 */
#include "engine/ui/button.h"

namespace engine {

DESCRIBED(Button)

void Button::OnLongPress(const PointerEvent&) {
  if (interactable) OnHold();
}

void Button::OnPointerClick(const PointerEvent& event) {
  // A long press still counts as a click when nobody listens to `OnHold`.
  if (interactable && !(event.held && !OnHold.Empty())) OnClick();
}

void Button::OnInput(const InputEvent& event) {
  if (event.kind != InputEvent::Kind::KeyDown || !interactable) return;
  if (event.key == Key::Enter || event.key == Key::KeypadEnter) OnClick();
}

}  // namespace engine
