#pragma once

#include <vector>

#include "cards/collecting/collecting_dialog.h"
#include "engine/ui/button.h"

namespace Game {

/// The wardrobe: card backs, monuments, and the faces that the player takes into battle.
class MyCollectingLayer : public CollectingDialog {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnResume() override;

 protected:
  void InitItems() override;
  void SendChoice() override;
  void ShowType(CollectingType type) override;
  engine::ListView& ListOf(CollectingType type) override;

 private:
  void OnChosen(CollectingType type, int itemId);
  void ShowSlots();

  engine::Ref<engine::Object> EmojiPanel, Seats, NoFaces;
  engine::Ref<engine::ListView> EmojiList;
  std::vector<engine::Ref<engine::Button>> Slot;  // of battles; a tap empties one
  std::vector<engine::Ref<engine::Image>> SlotIcon;

  DESCRIBE(MyCollectingLayer, CollectingDialog, FIELDS(EmojiPanel, Seats, NoFaces, EmojiList, Slot, SlotIcon),
           EVENTS(OnChosen, kCollectableChosen))
};

}  // namespace Game
