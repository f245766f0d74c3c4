#pragma once

#include "cards/choose/ui_collection_overview_layer.h"

namespace Game {

/// The skins that a hero owns.
class UISkinOverviewLayer : public UICollectionOverviewLayer {
 public:
  static std::string IconPath(const Cfg_HeroSkin_JsonData& skin, const HeroCard& hero);

 private:
  CollectingItems GenerateDataSet() override;
  void OnSelected(const CollectingItemPtr& item) override;
  void OnUsingItemEvent(CollectingType type, int card, int item) override;

  engine::Ref<engine::Image> Home;  // where the hero is at home, in this costume

  DESCRIBE(UISkinOverviewLayer, UICollectionOverviewLayer, FIELDS(Home))
};

}  // namespace Game
