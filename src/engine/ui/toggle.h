#pragma once

#include <vector>

#include "engine/core/signal.h"
#include "engine/ui/selectable.h"

namespace engine {

class Toggle;

/// Lets only one of its toggles be on: those at or below its object, and those that code puts into it.
class ToggleGroup : public Component {
 public:
  bool allow_switch_off = false;  // a tap on the one that is on turns it off

  std::vector<Toggle*> Toggles() const;  // the active ones, in the order in which they came
  Toggle* ActiveToggle() const;          // the first that is on

  DESCRIBE(ToggleGroup, Component, FIELDS(allow_switch_off))

 private:
  friend class Toggle;
  std::vector<Ref<Toggle>> toggles_;
};

/// On or off. Setting it from code raises its event too.
class Toggle : public Selectable {
 public:
  bool on = false;              // for templates and for reading; change it by SetOn
  SpritePtr on_sprite;          // its picture while on
  Color on_label{0, 0, 0, 0};   // the label's colour while on
  Signal<bool> OnValueChanged;  // in a group the old one's "off" comes before the new one's "on"
  Ref<Graphic> Check;           // fades in while on
  Ref<engine::Object> On, Off;  // shown only while on, only while off

  bool IsOn() const { return on; }
  /// The only one that is on in its group stays on, and says so by an event, unless the group allows it.
  void SetOn(bool now) { Set(now, true); }
  void SetOnSilently(bool now) { Set(now, false); }
  ToggleGroup* Group() const { return group_.Get(); }

  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnInput(const InputEvent& event) override;

  DESCRIBE(Toggle, Selectable, FIELDS(on, on_sprite, on_label, OnValueChanged), OPTIONAL(Check, On, Off))

 protected:
  SpritePtr Picture(State state) const override;
  Color LabelColor(State state) const override;

 private:
  void Set(bool now, bool raise);
  void ShowMarks(float seconds);

  Ref<ToggleGroup> group_;
  int shown_ = -1;
};

}  // namespace engine
