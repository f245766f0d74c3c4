#pragma once

#include <string>
#include <vector>

#include "model/cards/skin_model.h"

namespace Game {

struct Cfg_Equip_JsonData;
struct Cfg_EquipLvUp_JsonData;
struct Cfg_Hero_JsonData;
struct Cfg_HeroLvUp_JsonData;
struct Cfg_Item_JsonData;
struct Cfg_SkillDefine_JsonData;

enum class CardItemType { HeroCard, EquipCard, ItemCard };
/// What a card's stars earn.
enum class CardStarStatus { Get = -1, None, StarFull, StarOverflow };

/// A card of the collection, owned or not. `Singleton<CardModel>` keeps them all.
struct BaseCard {
  virtual ~BaseCard() = default;

  std::string uid;  // the server's name for an owned hero; empty for all others
  int id = 0;       // hero, equipment or item id
  CardItemType ty = CardItemType::HeroCard;
  int lv = 0;           // 0 for battle items
  int num = 0;          // how many, for battle items
  int colorTy = 0;      // a hero's class, which is also its colour; else 0
  int rare = 0;         // 1 to 4; 0 for battle items
  bool active = false;  // owned and free to use
  int arenaWinCount = 0, peakWinCount = 0;
  int flashCard = 0;  // item id of the special front it wears; 0: none

  int star() const;
  int maxStar() const;
  CardStarStatus starStatus() const;
  int flashCardType() const;  // 0: the ordinary front

  virtual bool IsMaxLevel() const = 0;
  /// What a newer record of the same card says.
  virtual void Refresh(int lv, int num) = 0;
  virtual void RefreshSkins(const std::vector<SkinModel::Skin>&) {}
};

struct HeroCard final : BaseCard {
  struct Skill {
    explicit Skill(int id);
    int id;
    const Cfg_SkillDefine_JsonData* cfgSkill;  // none when the table lacks it
  };

  explicit HeroCard(int heroID);

  const Cfg_Hero_JsonData* cfg;                    // never none in the collection
  const Cfg_HeroLvUp_JsonData* cfgLvUp = nullptr;  // of its level; none beyond the table
  int mp = 0;                                      // what its ordinary skills cost together
  std::vector<Skill> skills;
  std::vector<SkinModel::Skin> skins;  // in the table's order
  int activeSkinID = 0;                // 0: the default one
  int inUseTalentID = 0;               // 0: none

  bool IsMaxLevel() const override;
  void Refresh(int lv, int num) override;
  void RefreshSkins(const std::vector<SkinModel::Skin>& skins) override;

  /// Owns only the default skin.
  void ResetSkins();
  void RefreshSkin(int skinID, CollectingStatus status);
  const SkinModel::Skin* FindSkin(int skinID) const;
  bool OwnSkin(int skinID) const;
  int OwnSkinNum() const;  // without the first one
};

struct EquipCard final : BaseCard {
  EquipCard(int id, int lv, int flashCard);

  const Cfg_Equip_JsonData* cfg;  // never none in the collection
  const Cfg_EquipLvUp_JsonData* cfgLvUp = nullptr;
  const Cfg_SkillDefine_JsonData* cfgSkill;  // its face
  const Cfg_Item_JsonData* cfgItem;          // the item that stands for it
  int mp = 0;

  bool IsMaxLevel() const override;
  void Refresh(int lv, int num) override;
};

struct ItemCard final : BaseCard {
  explicit ItemCard(const Cfg_Item_JsonData& item);

  const Cfg_Item_JsonData* cfg;

  bool IsMaxLevel() const override { return true; }
  void Refresh(int lv, int num) override;
};

}  // namespace Game
