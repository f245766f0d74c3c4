#pragma once

#include <string>
#include <vector>

#include "cards/choose/ui_collection_overview_layer.h"
#include "model/cards/card_events.h"
#include "ui/award/common_card_detail.h"

namespace Game {

/// The special fronts of a card: to buy, and to wear.
class UIFlashCardOverviewLayer : public UICollectionOverviewLayer {
 public:
  /// Only for cards that the player owns.
  static void ShowFor(const CardModel::Card& card);
  /// The frame of a front; 0 is the ordinary one.
  static std::string IconPath(int flashCardType);
  /// Of the item that gives it; 0: the ordinary one.
  static std::string NameOf(int flashCardItem);

  void OnUnlockClicked() override;

 private:
  CollectingItems GenerateDataSet() override;
  void OnSelected(const CollectingItemPtr& item) override;
  void OnUsingItemEvent(CollectingType type, int card, int item) override;
  void OnCollectionItemActivetedEvent(CollectingType type, int id);

  engine::Ref<CommonCardDetail> Face;
  engine::Ref<engine::Text> Price, PurseNum;
  engine::Ref<engine::Object> Purse;  // what the player has to pay with
  engine::Ref<engine::Image> PurseIcon;
  std::vector<engine::Ref<engine::Image>> Pictures;  // the card's own, behind every frame

  DESCRIBE(UIFlashCardOverviewLayer, UICollectionOverviewLayer,
           FIELDS(Face, Price, Purse, PurseIcon, PurseNum, Pictures),
           EVENTS(OnCollectionItemActivetedEvent, kCollectableUnlocked))
};

}  // namespace Game
