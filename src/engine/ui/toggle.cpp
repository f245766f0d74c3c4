/*
 * Switches a value on and off by click or Enter, and keeps its group to one that is on. Changes
 * through SetOn or SetOnSilently run through Set, which settles the group before it shows the
 * marks and raises the event.
 */
#include "engine/ui/toggle.h"

#include <algorithm>

#include "engine/core/object.h"

namespace engine {

DESCRIBED(ToggleGroup)
DESCRIBED(Toggle)

std::vector<Toggle*> ToggleGroup::Toggles() const {
  std::vector<Toggle*> living;
  for (const Ref<Toggle>& toggle : toggles_)
    if (toggle) living.push_back(toggle.Get());
  return living;
}

Toggle* ToggleGroup::ActiveToggle() const {
  for (Toggle* toggle : Toggles())
    if (toggle->on) return toggle;
  return nullptr;
}

void Toggle::OnEnable() {
  if (!group_) group_ = Object().GetAbove<ToggleGroup>();
  if (group_) group_->toggles_.push_back(this);
  // Matches neither on nor off, so the marks are set even if `on` is unchanged.
  shown_ = -1;
  ShowMarks(0);
}

void Toggle::OnDisable() {
  Selectable::OnDisable();
  if (group_) std::erase(group_->toggles_, Ref<Toggle>(this));
}

void Toggle::Set(bool now, bool raise) {
  if (on == now) return;
  on = now;
  // Listeners called for the other toggles may destroy this one; the reference tells afterwards.
  const Ref<Toggle> self = this;
  if (group_ && Running()) {
    // `on` is already false here, so finding no active toggle means this was the last one. The
    // others can go off below because this one is on by then. The loop runs over a copy, as
    // listeners may enable or disable toggles.
    if (!on && !group_->allow_switch_off && !group_->ActiveToggle()) on = true;
    if (on)
      for (const Ref<Toggle>& other : std::vector<Ref<Toggle>>(group_->toggles_))
        if (other && other != this) other->Set(false, raise);
  }
  if (!self) return;
  ShowMarks(0.1f);
  if (raise) OnValueChanged(on);
}

void Toggle::ShowMarks(float seconds) {
  if (shown_ == static_cast<int>(on)) return;
  shown_ = on;
  if (Check) Check->CrossFade(on ? 1 : 0, seconds);
  if (On) On->SetActive(on);
  if (Off) Off->SetActive(!on);
}

void Toggle::LateUpdate() {
  // Catches an `on` that was written directly, which raises no event.
  ShowMarks(0.1f);
  Selectable::LateUpdate();
}

SpritePtr Toggle::Picture(State state) const {
  if (on && on_sprite && state != State::Disabled) return on_sprite;
  return Selectable::Picture(state);
}

Color Toggle::LabelColor(State state) const {
  return on && state != State::Disabled ? on_label : Selectable::LabelColor(state);
}

void Toggle::OnPointerClick(const PointerEvent&) {
  if (interactable) SetOn(!on);
}

void Toggle::OnInput(const InputEvent& event) {
  if (event.kind != InputEvent::Kind::KeyDown || !interactable) return;
  if (event.key == Key::Enter || event.key == Key::KeypadEnter) SetOn(!on);
}

}  // namespace engine
