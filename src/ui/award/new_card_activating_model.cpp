/*
 * Collects what the screen for a new card shows. CreateCardItem looks up the item and picks the
 * class by its type, and the constructors read the name, texts, rarity and paths from the hero,
 * skin, equipment and portrait frame tables. A missing row in those tables is no error: the fields
 * keep their defaults.
 */
#include "ui/award/new_card_activating_model.h"

#include <utility>

#include "config/collectable_tables.h"
#include "config/hero_tables.h"
#include "config/skin_tables.h"

namespace Game {

// A battle item has no id of its own in another table, so ID and ItemID are the same.
NewCardActivatingModel::NewCardItem::NewCardItem(const Cfg_Item_JsonData& battle_item)
    : ID(battle_item.itemId),
      ItemID(battle_item.itemId),
      ItemType(battle_item.GetItemType()),
      Name(battle_item.itemName()),
      Description(battle_item.itemDesc()) {}

// The name is passed in from the item row; the equipment row gives only the story and the rarity.
// The type is written in full because inside the struct ItemType means the field.
NewCardActivatingModel::NewCardItem::NewCardItem(int equip_id, int item_id, std::string name)
    : ID(equip_id), ItemID(item_id), ItemType(::Game::ItemType::Equip), Name(std::move(name)) {
  if (const auto* equip = Cfg_Equip_JsonReader::GetConfig(equip_id)) {
    Description = equip->story();
    Rarity = equip->rare;
  }
}

NewCardActivatingModel::HeroItem::HeroItem(int hero_id, int item_id) {
  ID = hero_id;
  ItemID = item_id;
  ItemType = ::Game::ItemType::Hero;
  // Set before the lookup, so a hero without a row has rarity 1 and not the 0 of battle items.
  Rarity = 1;
  if (const auto* hero = Cfg_Hero_JsonReader::GetConfig(hero_id)) {
    Name = hero->hero_name();
    Rarity = hero->rare;
    HeroType = hero->heroType;
  }
  // Words, pictures and voice of a hero come from a skin row; without it they stay empty.
  if (const auto* skin = Cfg_HeroSkin_JsonReader::Find(0, hero_id)) {
    Description = skin->unlockWords();
    ImagePath = skin->newProtrait;
    CampIconPath = skin->newCampBg;
    VoicePath = skin->unlockVoice();
  }
}

// Builds on the empty HeroItem, so nothing is read for a hero award and each field is filled here.
NewCardActivatingModel::SkinItem::SkinItem(int skin_id, int item_id) {
  ID = skin_id;
  ItemID = item_id;
  ItemType = ::Game::ItemType::Skin;
  Rarity = 1;
  const auto* skin = Cfg_HeroSkin_JsonReader::GetConfig(skin_id);
  // Without a skin row the hero is taken from the id by dropping its last digit: 1203 gives hero
  // 120. HeroID has to be known before the hero lookup below.
  HeroID = skin ? skin->heroId : skin_id / 10;
  if (const auto* hero = Cfg_Hero_JsonReader::GetConfig(HeroID)) {
    HeroType = hero->heroType;
    HeroName = hero->hero_name();
  }
  // The hero's type and name are already set here, while the skin's own name, words and paths stay
  // empty.
  if (!skin) return;
  Name = skin->skinName();
  Rarity = skin->profile;
  Description = skin->newWords();
  CampIconPath = skin->newCampBg;
  ImagePath = skin->newProtrait;
  VoicePath = skin->newVoice();
}

NewCardActivatingModel::SkinItem::SkinItem(int skin_id, int item_id, std::string avatar_icon)
    : SkinItem(skin_id, item_id) {
  AvatarIconPath = std::move(avatar_icon);
  if (const auto* frame = Cfg_PortraitFrame_JsonReader::GetConfig(0)) AvatarFramePath = frame->PortraitFrame;
}

// ItemType tells a reader which class is behind the pointer: HeroItem for Hero, SkinItem for Skin,
// and the plain base for the rest. Null means an unknown item or one of another type.
NewCardActivatingModel::CardPtr NewCardActivatingModel::CreateCardItem(int item_id) {
  const auto* item = Cfg_Item_JsonReader::GetConfig(item_id);
  if (!item) return nullptr;
  switch (item->GetItemType()) {
    case ItemType::Hero:
      return std::make_shared<HeroItem>(item->para1, item_id);
    case ItemType::Equip:
      return std::make_shared<NewCardItem>(item->para1, item_id, item->itemName());
    case ItemType::Battle:
      return std::make_shared<NewCardItem>(*item);
    case ItemType::Skin:
      return std::make_shared<SkinItem>(item->para1, item_id, item->avatarIcon);
    default:
      return nullptr;
  }
}

}  // namespace Game
