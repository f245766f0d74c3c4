/*
 * Builds the cards of the collection from their config rows and keeps their level, count and skins
 * up to date. The constructors look up the fixed rows once by id, and Refresh later swaps the row
 * of the level. Stars are not stored in the card but asked of CardModel on each call. Skin changes
 * go through the status of the entries in skins, which stay in the table's order because
 * RefreshSkins pairs them by position.
 */
#include "model/cards/collection_cards.h"

#include <algorithm>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/skill_tables.h"
#include "config/skin_tables.h"
#include "engine/core/log.h"
#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "model/cards/flash_card_model.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

int BaseCard::star() const {
  const Protocol::Card* info = Singleton<CardModel>::Ref().GetCardInfo(id);
  return info ? info->star() : 0;
}

int BaseCard::maxStar() const {
  const Protocol::Card* info = Singleton<CardModel>::Ref().GetCardInfo(id);
  return info ? info->maxstar() : 0;
}

// A card that CardModel has no record of gives 0, which is CardStarStatus::None. The record's
// number is cast as it is, so the enum has to keep the same values.
CardStarStatus BaseCard::starStatus() const {
  const Protocol::Card* info = Singleton<CardModel>::Ref().GetCardInfo(id);
  return static_cast<CardStarStatus>(info ? info->startrewardtype() : 0);
}

int BaseCard::flashCardType() const {
  return FlashCardModel::GetTypeByItemID(flashCard);
}

HeroCard::Skill::Skill(int id) : id(id), cfgSkill(Cfg_SkillDefine_JsonReader::GetConfig(id)) {}

HeroCard::HeroCard(int heroID) : cfg(Cfg_Hero_JsonReader::GetConfig(heroID)) {
  id = heroID;
  ty = CardItemType::HeroCard;
  // Without a row the card keeps its id and type but has no skills, skins or cost.
  if (!cfg) return;
  colorTy = cfg->heroType;
  rare = cfg->rare;
  for (const int skill : Cfg_Hero_JsonReader::GetOwerSkillIDList(heroID, true)) {
    const Skill& added = skills.emplace_back(skill);
    // Every skill is kept, but only base skills count towards the cost: base skills of 2 and 3
    // beside another kind of 4 give an mp of 5. A skill without a row adds nothing.
    if (added.cfgSkill && added.cfgSkill->skill_type == static_cast<int>(SkillType::BASE_SKILL))
      mp += added.cfgSkill->mp;
  }
  if (const auto* reader = Cfg_HeroSkin_JsonReader::Get<Cfg_HeroSkin_JsonReader>())
    for (const Cfg_HeroSkin_JsonData* skin : reader->GetHeroSkins(heroID)) skins.push_back({skin->id, skin});
  // Skin 0 is turned into the hero's default skin by GetCfgSkinID, so a new card wears that one.
  // The check avoids the warning for heroes without skins.
  if (!skins.empty()) RefreshSkin(0, CollectingStatus::InUse);
}

// A consumeNum1 of -1 marks the last level. Beyond the table there is no row, and the answer is
// false.
bool HeroCard::IsMaxLevel() const {
  return cfgLvUp && cfgLvUp->consumeNum1 == -1;
}

void HeroCard::Refresh(int level, int) {
  lv = level;
  cfgLvUp = Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(id, lv);
}

// Only statuses are copied, and by position, without comparing ids. Both lists must therefore
// follow the same order; entries beyond the shorter one keep their status.
void HeroCard::RefreshSkins(const std::vector<SkinModel::Skin>& newer) {
  for (size_t i = 0; i < std::min(skins.size(), newer.size()); ++i) skins[i].status = newer[i].status;
}

void HeroCard::ResetSkins() {
  const int default_skin = SkinModel::GetCfgSkinID(0, id);
  for (SkinModel::Skin& skin : skins)
    skin.status = skin.id == default_skin ? CollectingStatus::Activated : CollectingStatus::Hide;
}

// Changes this one skin only: putting it InUse does not take the former one out of use.
void HeroCard::RefreshSkin(int skinID, CollectingStatus status) {
  const auto skin = std::ranges::find(skins, SkinModel::GetCfgSkinID(skinID, id), &SkinModel::Skin::id);
  if (skin != skins.end())
    skin->status = status;
  else
    engine::LogWarning("heroSkin cfg error cant not found skin id:{}", skinID);
}

// Unlike RefreshSkin it does not translate 0 into the default skin. The pointer leads into skins
// and ends with any change of that vector's size.
const SkinModel::Skin* HeroCard::FindSkin(int skinID) const {
  const auto skin = std::ranges::find(skins, skinID, &SkinModel::Skin::id);
  return skin == skins.end() ? nullptr : &*skin;
}

bool HeroCard::OwnSkin(int skinID) const {
  const SkinModel::Skin* skin = FindSkin(skinID);
  return skin && skin->IsOwned();
}

// One is taken off for the default skin: 3 owned give 2. The lower bound keeps a hero with none
// from giving -1.
int HeroCard::OwnSkinNum() const {
  return std::max(0, static_cast<int>(std::ranges::count_if(skins, &SkinModel::Skin::IsOwned)) - 1);
}

EquipCard::EquipCard(int equipID, int level, int flashCardItem)
    : cfg(Cfg_Equip_JsonReader::GetConfig(equipID)),
      cfgSkill(Cfg_SkillDefine_JsonReader::GetConfig(equipID)),
      cfgItem(Cfg_Item_JsonReader::GetItemDataFromEquipCfgId(equipID)) {
  id = equipID;
  ty = CardItemType::EquipCard;
  flashCard = flashCardItem;
  if (cfg) rare = cfg->rare;
  if (cfgSkill) mp = cfgSkill->mp;
  // Must come after id is set, since the row of the level is looked up by it.
  Refresh(level, 0);
}

bool EquipCard::IsMaxLevel() const {
  return cfgLvUp && cfgLvUp->consumeNum1 == -1;
}

void EquipCard::Refresh(int level, int) {
  lv = level;
  cfgLvUp = Cfg_EquipLvUp_JsonReader::GetEquipLvUpCfg(id, lv);
}

// Keeps the address of the row, not a copy, so the row has to outlive the card.
ItemCard::ItemCard(const Cfg_Item_JsonData& item) : cfg(&item) {
  id = item.itemId;
  ty = CardItemType::ItemCard;
}

void ItemCard::Refresh(int, int count) {
  num = count;
}

}  // namespace Game
