#pragma once

#include "engine/core/signal.h"
#include "engine/ui/selectable.h"

namespace engine {

/// Calls its listeners when it is tapped, or when Enter is pressed while it has the keyboard.
class Button : public Selectable {
 public:
  Signal<> OnClick;
  Signal<> OnHold;  // pressed for half a second; no click follows

  void OnLongPress(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnInput(const InputEvent& event) override;

  DESCRIBE(Button, Selectable, FIELDS(OnClick, OnHold))
};

}  // namespace engine
