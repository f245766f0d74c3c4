/*
 * Remembers the button's own sprite and label colour at the first call, which must therefore
 * precede other changes, and puts them back when enabled.
 */
#include "ui/parts/button_look.h"

namespace Game {

void ButtonLook::Show(const engine::Button& button, bool enabled) {
  auto* image = button.Get<engine::Image>();
  if (!image) return;
  const engine::Ref<engine::Text>& label = button.Label;
  if (!sprite_) {
    sprite_ = image->sprite;
    if (label) label_ = label->color;
  }
  image->sprite = enabled || !button.disabled_sprite ? sprite_ : button.disabled_sprite;
  if (label) label->color = enabled ? label_ : button.disabled_label;
}

}  // namespace Game
