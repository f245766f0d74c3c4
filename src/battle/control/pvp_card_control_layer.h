#pragma once

#include "engine/ui/image.h"
#include "engine/ui/pointer.h"

namespace Game {

/// Turns the player's drags over his hand into plays. It holds no cards: what is selected, hovered or waits for a
/// target stands in PvpCardModel.
class PvpCardControlLayer : public engine::PointerTarget {
 public:
  uint8_t TakenEvents() const override { return kDrag; }

 private:
  engine::Ref<engine::Object> cardStartArea;  // the draw pile
  engine::Ref<engine::Object> cardShowPos;    // where a played card is shown
  engine::Ref<engine::Object> myCardArea;     // the cards
  engine::Ref<engine::Object> arrwoArea;      // their effects
  engine::Ref<engine::Object> CardDragMaxArea;  // as high as the hand reaches
  engine::Ref<engine::Image> PantlTouch;        // takes all touches while a card is dragged

  DESCRIBE(PvpCardControlLayer, engine::PointerTarget,
           FIELDS(cardStartArea, cardShowPos, myCardArea, arrwoArea, CardDragMaxArea, PantlTouch))
};

}  // namespace Game
