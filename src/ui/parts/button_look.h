#pragma once

#include "engine/ui/button.h"

namespace Game {

/// Lets a button look switched off that still takes taps, to say what is missing.
class ButtonLook {
 public:
  void Show(const engine::Button& button, bool enabled);

 private:
  engine::SpritePtr sprite_;  // while it is enabled
  engine::Color label_;
};

}  // namespace Game
