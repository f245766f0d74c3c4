/*
 * Answers questions about hero skins by joining the skin and item tables with the player's cards.
 * Table lookups go straight to Cfg_HeroSkin_JsonReader, while ownership is asked of the hero's
 * card.
 */
#include "model/cards/skin_model.h"

#include <algorithm>

#include "config/item_tables.h"
#include "config/skin_tables.h"
#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

const Cfg_HeroSkin_JsonData* SkinModel::FindSkinCfgData(int skinID, int heroID) {
  return Cfg_HeroSkin_JsonReader::Find(skinID, heroID);
}

std::string SkinModel::FindSkinForCfg(int skinID, const std::vector<std::string>& resList,
                                      int specialStateFlag) {
  return Cfg_HeroSkin_JsonReader::FindVariant(skinID, resList, specialStateFlag);
}

bool SkinModel::OwnSkin(int skinID) {
  const Cfg_HeroSkin_JsonData* cfg = Cfg_HeroSkin_JsonReader::GetConfig(skinID);
  if (!cfg) return false;
  // The skin's table row names the hero; without a card of that hero the skin counts as not owned.
  const auto hero = std::dynamic_pointer_cast<HeroCard>(Singleton<CardModel>::Ref().GetBaseCard(cfg->heroId));
  return hero && hero->OwnSkin(skinID);
}

bool SkinModel::IsAllSkinItem(const google::protobuf::RepeatedPtrField<Protocol::ItemRecord>& items) {
  return std::ranges::all_of(items, [](const Protocol::ItemRecord& record) {
    const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(record.itemid());
    return item && item->GetItemType() == ItemType::Skin;
  });
}

}  // namespace Game
