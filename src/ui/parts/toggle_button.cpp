/*
 * Runs on/off buttons, the groups that let one of them be on, a two-sided switch and a label that
 * takes its colours from a toggle. A click or Enter goes through Submit to Set, which settles the
 * matter with the group before it shows the state and tells the listeners. The group in turn calls
 * Set on the other buttons, so the two classes call each other. A button is on its group's list
 * only from OnEnable to OnDisable.
 */
#include "ui/parts/toggle_button.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace Game {

DESCRIBED(ToggleButtonGroup)
DESCRIBED(ToggleButton)
DESCRIBED(SwitchButton)
DESCRIBED(ToggleLabelColor)

// ---------------------------------------------------------------- group

void ToggleButtonGroup::RegisterToggle(ToggleButton& toggle) {
  if (std::find(toggles_.begin(), toggles_.end(), &toggle) == toggles_.end()) toggles_.push_back(toggle);
}

void ToggleButtonGroup::UnregisterToggle(ToggleButton& toggle) {
  // Sweeps out buttons that have gone along with the one that leaves.
  std::erase_if(toggles_, [&](const auto& one) { return !one || one == &toggle; });
}

void ToggleButtonGroup::NotifyToggleOn(ToggleButton& toggle) {
  if (std::find(toggles_.begin(), toggles_.end(), &toggle) == toggles_.end())
    throw std::invalid_argument(fmt::format("Toggle {} is not part of ToggleGroup {}",
                                            engine::Describe(toggle), engine::Describe(*this)));
  // Walks a copy, so a button may register or leave during the loop.
  for (const auto& one : std::vector(toggles_))
    if (one && !(one == &toggle)) one->Set(false, false);
}

std::vector<ToggleButton*> ToggleButtonGroup::ActiveToggles() const {
  std::vector<ToggleButton*> on;
  for (const auto& toggle : toggles_)
    if (toggle && toggle->IsOn()) on.push_back(toggle.Get());
  return on;
}

void ToggleButtonGroup::SetAllTogglesOff() {
  // While this is true, Set lets the last button go off; otherwise that button would turn itself
  // on again.
  const bool before = std::exchange(allowSwitchOff, true);
  for (const auto& toggle : std::vector(toggles_))
    if (toggle) toggle->Set(false, false);
  allowSwitchOff = before;
}

// ---------------------------------------------------------------- button

void ToggleButton::Set(bool value, bool sendCallback) {
  if (value == isOn) return;
  // Written before the group is asked, because AnyTogglesOn reads this button's state too.
  isOn = value;
  // Say A is on and B is tapped: B goes on, and the group calls Set(false, false) on A, which
  // finds B on and stays off. Tapping B again leaves none on, so without allowSwitchOff B turns
  // itself back on.
  if (group && Running() && (isOn || (!group->AnyTogglesOn() && !group->allowSwitchOff))) {
    isOn = true;
    group->NotifyToggleOn(*this);
  }
  ShowTexts();
  PlayEffect(toggleTransition == None);
  // Sends isOn, not value, since the group may have forced it back on.
  if (sendCallback) onValueChanged(isOn);
}

void ToggleButton::ShowTexts() {
  if (TextOn) TextOn->SetActive(isOn);
  if (TextOff) TextOff->SetActive(!isOn);
}

void ToggleButton::PlayEffect(bool instant) {
  if (graphic) graphic->CrossFade(isOn ? 1 : 0, instant ? 0 : 0.1f);
}

void ToggleButton::Submit() {
  if (!Running() || !interactable) return;
  Set(!isOn);
  ShowTexts();
}

void ToggleButton::OnInput(const engine::InputEvent& event) {
  if (event.kind == engine::InputEvent::Kind::KeyDown &&
      (event.key == engine::Key::Enter || event.key == engine::Key::KeypadEnter))
    Submit();
}

void ToggleButton::SetGroup(ToggleButtonGroup* newGroup) {
  SetToggleGroup(newGroup, true);
  PlayEffect(true);
}

void ToggleButton::SetToggleGroup(ToggleButtonGroup* newGroup, bool setMember) {
  const bool joins = !(group == newGroup);  // not when it only comes back from being hidden
  // The list that holds the button is remembered apart from group, which outlives a disable. So
  // the button can leave the right list even when group is about to change.
  if (registered_) registered_->UnregisterToggle(*this);
  registered_ = nullptr;
  if (setMember) group = newGroup;
  if (!newGroup || !Running()) return;
  newGroup->RegisterToggle(*this);
  registered_ = newGroup;
  // Has to follow RegisterToggle, as NotifyToggleOn throws for a button that is not on the list.
  if (joins && isOn) newGroup->NotifyToggleOn(*this);
}

void ToggleButton::OnEnable() {
  Selectable::OnEnable();
  SetToggleGroup(group.Get(), false);
  PlayEffect(true);
}

void ToggleButton::OnDisable() {
  SetToggleGroup(nullptr, false);
  Selectable::OnDisable();
}

void ToggleButton::Start() {
  PlayEffect(true);
  ShowTexts();
}

// ---------------------------------------------------------------- switch

void SwitchButton::Start() {
  // ToggleB is on while the switch is off, so each listener says which side it speaks for.
  ToggleA->OnValueChanged.Add(this, [this](bool on) { OnToggle(true, on); });
  ToggleB->OnValueChanged.Add(this, [this](bool on) { OnToggle(false, on); });
  SetValue();
}

void SwitchButton::SetValue() {
  ToggleA->SetOn(isOn);
  ToggleB->SetOn(!isOn);
  ToggleA->interactable = !isOn;
  ToggleB->interactable = isOn;
  TextToggleA->color = isOn ? ColorOn : ColorOff;
  TextToggleB->color = isOn ? ColorOff : ColorOn;
}

/// What SetValue changes comes back here and ends at the first test.
void SwitchButton::OnToggle(bool is_a, bool on) {
  // Tapping B while isOn is true comes in as (false, true), so now is false. SetValue then turns A
  // off, which comes in as (true, false), gives false again and returns below.
  const bool now = is_a ? on : !on;
  if (now == isOn) return;
  isOn = now;
  SetValue();
  // Only the side that went on reports. A going on sends true and B going on sends false, but A
  // merely going off changes the switch without an event.
  if (isOn == is_a) onValueChanged(isOn);
}

// ---------------------------------------------------------------- label

void ToggleLabelColor::Start() {
  auto* toggle = Get<engine::Toggle>();
  if (!toggle) return;
  toggle->OnValueChanged.Add(this, [this](bool on) { ChangeColor(on); });
  label = Object().GetBelow<engine::Text>(true);
  // The listener hears only later changes, so the first colours are set by hand.
  ChangeColor(toggle->IsOn());
}

void ToggleLabelColor::ChangeColor(bool isOn) {
  if (!label) return;
  label->color = isOn ? OnColor : OffColor;
  label->outline_color = label->shadow_color = isOn ? OutlineOnColor : OutlineOffColor;
}

}  // namespace Game
