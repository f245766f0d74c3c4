/*
 * Lists the skins that a hero owns and previews the selected one. GenerateDataSet turns the skins
 * of baseCard_ into items, OnSelected reads the config again by the item's ID for the pictures,
 * and OnUsingItemEvent moves the in-use mark and refreshes the buttons.
 */
#include "cards/choose/ui_skin_overview_layer.h"

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/skin_tables.h"
#include "foundation/singleton.h"
#include "ui/parts/picture.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UISkinOverviewLayer)

namespace {

const ShotOf kSkinOverviewShot("UI_Lobby_Skin_Prefab", [] {
  LayerManager::ShowLayer(
      LayerType::UI_Lobby_Skin_Layer, LayerKind::PopUpTapOutside,
      Bundle().Put(UICollectionOverviewLayer::BaseCardKey, Singleton<CardModel>::Ref().GetBaseCard(1003)));
});

}  // namespace

std::string UISkinOverviewLayer::IconPath(const Cfg_HeroSkin_JsonData& skin, const HeroCard& hero) {
  // With hero id 1002, skin 1002000 leaves 0 and counts as the first, while 1002001 leaves 1 and
  // uses its own item. The hero's id must not be 0.
  const bool first = skin.id % hero.id == 0;  // looks like himself
  // A first skin falls back to its own item if the hero has no cfgLvUp.
  const int id = first && hero.cfgLvUp ? hero.cfgLvUp->consumeId1 : skin.itemId;
  const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(id);
  return item ? item->avatarIcon : "";
}

CollectingItems UISkinOverviewLayer::GenerateDataSet() {
  CollectingItems skins;
  const auto* hero = dynamic_cast<const HeroCard*>(baseCard_.get());
  // A card that isn't a hero gives an empty list.
  if (!hero) return skins;
  for (const SkinModel::Skin& skin : hero->skins) {
    if (!skin.IsOwned()) continue;
    const auto item = std::make_shared<CollectingItem>();
    item->ID = skin.id;
    item->ActivateItemID = skin.cfg->itemId;
    item->IconPath = IconPath(*skin.cfg, *hero);
    item->Name = skin.cfg->skinName();
    item->Description = skin.cfg->tips();
    item->Status = skin.status;
    item->Order = skin.cfg->order;
    skins.push_back(item);
  }
  return skins;
}

void UISkinOverviewLayer::OnSelected(const CollectingItemPtr& item) {
  const auto* skin = Cfg_HeroSkin_JsonReader::GetConfig(item->ID);
  // An unknown skin leaves both pictures as they were.
  if (!skin) return;
  SetPicture(Portrait, skin->peakPortrait);
  SetPicture(Home, skin->newCampBg);
}

void UISkinOverviewLayer::OnUsingItemEvent(CollectingType type, int, int item) {
  if (type != CollectingType::Skin) return;
  UICollectingGroupItem->SetInUsingItemByID(item);
  if (Selected()) SetCollectionButtonState(Selected()->Status);
}

}  // namespace Game
