#pragma once

#include "engine/core/signal.h"
#include "engine/ui/selectable.h"

namespace engine {

/// A value that is drawn along a line.
class Slider : public Selectable {
 public:
  float value = 0, min = 0, max = 1;  // change the value by SetValue
  bool whole = false;                 // whole numbers only
  Signal<float> OnValueChanged;
  Ref<engine::Object> Fill;    // as wide as the value, inside its parent
  Ref<engine::Object> Handle;  // stands at the value, inside its parent

  /// Raises the event when this changes the value.
  void SetValue(float now);
  void SetValueSilently(float now);

  uint8_t TakenEvents() const override { return kPress | kDrag | kHover; }
  void OnPointerDown(const PointerEvent& event) override;
  bool WantsDrag(Vec2 direction) const override;
  void OnDrag(const PointerEvent& event) override;
  void LateUpdate() override;

  DESCRIBE(Slider, Selectable, FIELDS(value, min, max, whole, OnValueChanged), OPTIONAL(Fill, Handle))

 private:
  float Fit(float now) const;
  void MoveTo(const PointerEvent& event);
};

/// A bar that shows a part of a whole. It glides to a new value; a paler strip follows later.
class ProgressBar : public Component {
 public:
  float value = 1;                  // from 0 to 1
  bool glides = true;               // off: shows a new value at once
  Ref<engine::Object> Fill, Trail;  // as wide as the value, inside their parents

  void OnEnable() override;  // shows its value without gliding
  void LateUpdate() override;

  DESCRIBE(ProgressBar, Component, FIELDS(value, glides), OPTIONAL(Fill, Trail))

 private:
  struct Glide {
    float from = 1, to = 1, shown = 1, time = 0;
    void Follow(float target, float delay, float delta);
  };
  Glide fill_, trail_;
};

/// Makes an object span a share of its parent's width; nothing of it shows at 0.
void SpanWidth(Object* object, float share);

}  // namespace engine
