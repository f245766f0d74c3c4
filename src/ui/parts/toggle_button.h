#pragma once

#include <vector>

#include "engine/core/signal.h"
#include "engine/ui/selectable.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

namespace Game {

class ToggleButton;

/// Lets one of its buttons be on. Only enabled buttons on active objects belong to it.
class ToggleButtonGroup : public engine::Component {
 public:
  bool allowSwitchOff = false;

  void RegisterToggle(ToggleButton& toggle);
  void UnregisterToggle(ToggleButton& toggle);
  /// Turns all others off, without their events. A strange button is a caller's fault: std::invalid_argument.
  void NotifyToggleOn(ToggleButton& toggle);
  bool AnyTogglesOn() const { return !ActiveToggles().empty(); }
  std::vector<ToggleButton*> ActiveToggles() const;  // those that are on
  void SetAllTogglesOff();

 private:
  std::vector<engine::Ref<ToggleButton>> toggles_;

  DESCRIBE(ToggleButtonGroup, engine::Component, FIELDS(allowSwitchOff))
};

/// On or off. Unlike engine::Toggle it is silent when code sets it, and when another one of its group goes
/// on.
class ToggleButton : public engine::Selectable {
 public:
  enum ToggleTransition { None, Fade };
  ToggleTransition toggleTransition = Fade;
  engine::Ref<engine::Graphic> graphic;  // the check mark
  engine::Signal<bool> onValueChanged;
  engine::Ref<engine::Object> TextOn, TextOff;  // shown only while on, only while off

  bool IsOn() const { return isOn; }
  void SetIsOn(bool value) { Set(value, false); }
  void Set(bool value, bool sendCallback = true);
  ToggleButtonGroup* Group() const { return group.Get(); }
  void SetGroup(ToggleButtonGroup* newGroup);

  void OnEnable() override;
  void OnDisable() override;
  void Start() override;
  void OnPointerClick(const engine::PointerEvent& event) override { Submit(); }
  void OnInput(const engine::InputEvent& event) override;

 private:
  void Submit();
  void SetToggleGroup(ToggleButtonGroup* newGroup, bool setMember);
  void PlayEffect(bool instant);
  void ShowTexts();

  bool isOn = false;
  engine::Ref<ToggleButtonGroup> group;
  engine::Ref<ToggleButtonGroup> registered_;  // the group that counts it

  DESCRIBE(ToggleButton, engine::Selectable, FIELDS(toggleTransition, onValueChanged, isOn),
           OPTIONAL(graphic, TextOn, TextOff, group), METHODS(IsOn, SetIsOn, Set))
};

/// Two toggles of which one is lit; only the other one can be tapped.
class SwitchButton : public engine::Component {
 public:
  engine::Signal<bool> onValueChanged;
  bool isOn = false;

  void Start() override;
  void SetValue();  // shows `isOn`

 private:
  void OnToggle(bool is_a, bool on);

  engine::Ref<engine::Toggle> ToggleA, ToggleB;  // on, off
  engine::Ref<engine::Text> TextToggleA, TextToggleB;
  engine::Color ColorOn, ColorOff;

  DESCRIBE(SwitchButton, engine::Component,
           FIELDS(onValueChanged, isOn, ToggleA, ToggleB, TextToggleA, TextToggleB, ColorOn, ColorOff))
};

/// Colours a toggle's label, its outline and shadow by the toggle's state.
class ToggleLabelColor : public engine::Component {
 public:
  engine::Color OnColor, OffColor, OutlineOnColor, OutlineOffColor;

  void Start() override;
  void ChangeColor(bool isOn);
  void OnToggleValueChanged(bool isOn) { ChangeColor(isOn); }

 private:
  engine::Ref<engine::Text> label;

  DESCRIBE(ToggleLabelColor, engine::Component, FIELDS(OnColor, OffColor, OutlineOnColor, OutlineOffColor),
           METHODS(ChangeColor))
};

}  // namespace Game
