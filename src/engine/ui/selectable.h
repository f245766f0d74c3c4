#pragma once

#include "engine/ui/image.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"
#include "engine/window/input.h"

namespace engine {

/// Base of the widgets that can be operated. It shows its state on the image of its own object, or on
/// `target`, by the pictures given here; what lies on it sinks while it is pressed. The image's own picture
/// is the normal state and belongs to whoever sets it.
class Selectable : public PointerTarget {
 public:
  enum class State { Normal, Highlighted, Pressed, Disabled };

  bool interactable = true;
  SpritePtr highlighted_sprite, pressed_sprite, disabled_sprite;
  float sink = 0;     // design pixels; 4 for buttons
  Ref<Image> target;  // none: the image on its own object
  Ref<Text> Label;    // takes other colours in some states; clear ones leave it alone
  Color disabled_label{0, 0, 0, 0};

  State CurrentState() const;
  bool Pressed() const { return pressed_; }

  /// It has the keyboard now, or no longer.
  virtual void OnSelect() {}
  virtual void OnDeselect() {}
  /// A key or typed text while it has the keyboard.
  virtual void OnInput(const InputEvent& event) {}

  uint8_t TakenEvents() const override { return kPress | kClick | kHover; }
  void OnPointerEnter(const PointerEvent& event) override { hovered_ = true; }
  void OnPointerExit(const PointerEvent& event) override { hovered_ = false; }
  void OnPointerDown(const PointerEvent& event) override { pressed_ = interactable; }
  void OnPointerUp(const PointerEvent& event) override { pressed_ = false; }
  void OnDisable() override;
  void LateUpdate() override;

  DESCRIBE(Selectable, PointerTarget,
           FIELDS(interactable, highlighted_sprite, pressed_sprite, disabled_sprite, sink, disabled_label),
           OPTIONAL(target, Label))

 protected:
  /// None: the image's own picture.
  virtual SpritePtr Picture(State state) const;
  virtual Color LabelColor(State state) const;

 private:
  void Sink(float depth);
  void ColorLabel(Color color);

  bool pressed_ = false, hovered_ = false;
  float depth_ = 0;  // how far it has sunk
  float time_ = 1;   // seconds since it was pressed or let go
  bool down_ = false;
  Color label_;  // the label's own colour while it has another one
  bool colored_ = false;
};

}  // namespace engine
