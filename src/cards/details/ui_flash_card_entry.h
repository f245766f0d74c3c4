/*
 * Declares a component that other views embed and fill through Show. From then on it keeps itself
 * up to date by events on used and unlocked collectables and on changed skins, and a click opens
 * the list of fronts.
 */
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/cards/card_events.h"
#include "model/cards/card_model.h"
#include "model/cards/collecting_model.h"

namespace Game {

/// The way to a card's special fronts, with the one it wears.
class UIFlashCardEntry : public engine::Component {
 public:
  void Show(const BaseCard& card);
  void OnFlashCardClicked();

 private:
  void Refresh();
  void OnUsed(CollectingType type, int card);
  void OnUnlocked(CollectingType type);

  // The one piece of state: the card itself is looked up again each time, so no stale pointer is
  // kept.
  int id_ = 0;
  engine::Ref<engine::Image> FlashCardIcon, Picture;
  engine::Ref<engine::Text> TxtFlashCard;
  engine::Ref<engine::Object> FlashCardRedPointTrans;

  DESCRIBE(UIFlashCardEntry, engine::Component,
           FIELDS(FlashCardIcon, Picture, TxtFlashCard, FlashCardRedPointTrans), METHODS(OnFlashCardClicked),
           EVENTS(OnUsed, kCollectableUsed, OnUnlocked, kCollectableUnlocked, Refresh, kSkinChanged))
};

}  // namespace Game
