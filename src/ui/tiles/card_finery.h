#pragma once

#include <string>

#include "engine/ui/image.h"

namespace Game {

/// What tells a rare card from a common one at a glance, wherever a card is seen: metal corners, and a light
/// behind who is on it. That of epic cards turns, and he steps out of the frame. Small tiles have the light
/// only.
class CardFinery : public engine::Component {
 public:
  /// `picture`: the one on the card. `text`: height of what it says below its name.
  void Show(int rare, const std::string& picture, float text = 0);
  /// With the card's frame.
  void Resize(float scale);

 private:
  engine::Ref<engine::Object> Silver, Gold;
  engine::Ref<engine::Image> Inside, InFront, Corners;
  engine::Ref<engine::Object> BelowFrame, OverFrame;  // of cards that change their size

  DESCRIBE(CardFinery, engine::Component, FIELDS(Silver, Gold, Inside, InFront),
           OPTIONAL(Corners, BelowFrame, OverFrame))
};

}  // namespace Game
