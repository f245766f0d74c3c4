#pragma once

#include <memory>
#include <string>

#include "config/item_tables.h"

namespace Game {

/// What the activation screen of a card that the player did not have shows, read from the tables.
struct NewCardActivatingModel {
  /// Equipment or a battle item, and the base of the others.
  struct NewCardItem {
    NewCardItem() = default;
    explicit NewCardItem(const Cfg_Item_JsonData& battle_item);
    NewCardItem(int equip_id, int item_id, std::string name);
    virtual ~NewCardItem() = default;

    int ID = 0;  // of the hero, equipment or skin
    int ItemID = 0;
    ::Game::ItemType ItemType = ::Game::ItemType::None;
    int Rarity = 0;  // a Constant::CardRarity; 0 for battle items
    std::string Name, Description;
  };

  struct HeroItem : NewCardItem {
    HeroItem() = default;
    HeroItem(int hero_id, int item_id);

    int HeroType = 1;
    std::string CampIconPath;  // the picture behind the hero
    std::string ImagePath;
    std::string VoicePath;
  };

  struct SkinItem : HeroItem {
    SkinItem(int skin_id, int item_id);
    /// With the player's new avatar.
    SkinItem(int skin_id, int item_id, std::string avatar_icon);

    int HeroID = 0;
    std::string HeroName;
    std::string AvatarIconPath, AvatarFramePath;
  };

  using CardPtr = std::shared_ptr<const NewCardItem>;
  /// None for an item that has no activation screen.
  static CardPtr CreateCardItem(int item_id);
};

}  // namespace Game
