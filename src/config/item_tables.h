#pragma once

#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

/// What an item is, and what its first parameter names.
enum class ItemType {
  None = 0,
  Exp,
  HeroUpgrade,
  Hero,  // a hero
  Normal,
  Equip,   // equipment
  Battle,  // a skill; the card has the item's own id
  Coin,
  Skin,  // a skin; divided by ten, its hero
  ActiveTask,
  Emotion,           // an emoji
  TalentStone = 12,  // a hero
  CardBack = 14,     // each a collectable of its table
  Monument,
  FlashCard,
  Avatar,
  AvatarFrame,
  TargetedCard = 20,  // a group of options to choose from
  BlindBox,
  MiniDrawBox,
  ItemPack,
  Optional,  // a group of options
};

/// Everything a player can own: cards, currencies, collectables, boxes.
struct Cfg_Item_JsonData {
  int itemId = 0;  // currencies: see Constant
  CFG_TEXT(itemName)
  std::string itemName_gm;
  CFG_TEXT(itemDesc)
  CFG_TEXT(itemUnlock)  // where it comes from; of special fronts their name
  int itemType_gm = 0;
  std::string icon;
  std::string icon2;       // small, for prices and counters
  std::string avatarIcon;  // of heroes and talent stones
  int itemType = 0;        // an ItemType
  int para1 = 0;           // what it gives, see ItemType
  int para2 = 0;
  int para3 = 0;  // merging: 0 in full colour, else a colour of the ash
  int overflowLimit = 0;
  int overflowChangeItem = 0;       // what surplus copies of a card turn into
  float overflowChangeItemNum = 0;  // for each copy
  int dropWeightPara = 0, dropWeightPara2 = 0, peakRandom = 0;
  int beginDate = 0;  // released from then on

  ItemType GetItemType() const { return static_cast<ItemType>(itemType); }

  DESCRIBE_RECORD(Cfg_Item_JsonData,
                  FIELDS(itemId, itemName_language, itemName_gm, itemDesc_language, itemUnlock_language,
                         itemType_gm, icon, icon2, avatarIcon, itemType, para1, para2, para3, overflowLimit,
                         overflowChangeItem, overflowChangeItemNum, dropWeightPara, dropWeightPara2,
                         peakRandom, beginDate),
                  METHODS(itemName, itemDesc, itemUnlock))
};

class Cfg_Item_JsonReader : public CfgFile<Cfg_Item_JsonData, &Cfg_Item_JsonData::itemId> {
 public:
  using Table = std::map<int, const Cfg_Item_JsonData*>;
  Cfg_Item_JsonReader();
  // The item that gives a card.
  static const Cfg_Item_JsonData* GetItemDataFromHeroCfgId(int cfgId);
  static const Cfg_Item_JsonData* GetItemDataFromEquipCfgId(int cfgId);
  static const Cfg_Item_JsonData* GetItemDataFromBattleItemCfgId(int cfgId);
  static Table GetAllBattleItems();
  static std::vector<const Cfg_Item_JsonData*> GetItemsByType(ItemType itemType);
  static int GetItemCountByType(ItemType itemType, bool checkBeginDate);
  /// The card with this parameter, or else the first item with it: a talent stone has its hero's.
  static const Cfg_Item_JsonData* GetConfigByParam(int param);
  static const Cfg_Item_JsonData* GetConfigByItemType(ItemType itemType);
  static bool IsBeginData(int id, int64_t severTime);

  Table EquipItemTable, HeroItemTable, BattleItemTable;  // by para1

  DESCRIBE_READER(Cfg_Item_JsonReader,
                  METHODS(GetItemDataFromHeroCfgId, GetItemDataFromEquipCfgId, GetItemDataFromBattleItemCfgId,
                          GetItemsByType, GetItemCountByType, GetConfigByParam, GetConfigByItemType,
                          IsBeginData))
};

/// A fixed bundle of items.
struct Cfg_Award_JsonData {
  int id = 0;    // rewards of tasks, ranks, sign-in, packs and draws name it
  int rare = 0;  // 1 to 4; 4 counts as a gold card
  int offsetItemId = 0, offsetItemNum = 0;
  int itemId1 = 0;  // 0: an empty slot
  int itemNum1 = 0, itemId2 = 0, itemNum2 = 0, itemId3 = 0, itemNum3 = 0, itemId4 = 0, itemNum4 = 0,
      itemId5 = 0, itemNum5 = 0, itemId6 = 0, itemNum6 = 0, dropId1 = 0, dropRate1 = 0, dropId2 = 0,
      dropRate2 = 0, dropId3 = 0, dropRate3 = 0;
  CFG_TEXT(awardDesc)

  DESCRIBE_RECORD(Cfg_Award_JsonData,
                  FIELDS(id, rare, offsetItemId, offsetItemNum, itemId1, itemNum1, itemId2, itemNum2, itemId3,
                         itemNum3, itemId4, itemNum4, itemId5, itemNum5, itemId6, itemNum6, dropId1,
                         dropRate1, dropId2, dropRate2, dropId3, dropRate3, awardDesc_language),
                  METHODS(awardDesc))
};

/// One line of an award.
struct CfgAwardItem {
  int id = 0, num = 0;
  DESCRIBE_RECORD(CfgAwardItem, FIELDS(id, num))
};

class Cfg_Award_JsonReader : public CfgFile<Cfg_Award_JsonData, &Cfg_Award_JsonData::id> {
 public:
  /// The first three places of the award, without empty ones.
  static std::vector<CfgAwardItem> BuildAwardItemList(int awardId);
  static void AddAwardItemToList(int awardId, std::vector<CfgAwardItem>& list);

  DESCRIBE_READER(Cfg_Award_JsonReader, METHODS(BuildAwardItemList))
};

/// One option of an item that lets the player choose.
struct Cfg_SelectAward_JsonData {
  int id = 0;        // goes to the server with the choice
  int selectId = 0;  // the group: para1 of the item that lets choose
  int itemId = 0;
  int itemNum = 0;
  int ownFilter = 0;       // 1: only to those who lack it, 2: only to owners
  std::string selectIcon;  // of the group
  int needOwnItem = 0;     // offered to owners of this item only; 0: to all

  DESCRIBE_RECORD(Cfg_SelectAward_JsonData,
                  FIELDS(id, selectId, itemId, itemNum, ownFilter, selectIcon, needOwnItem))
};

class Cfg_SelectAward_JsonReader : public CfgFile<Cfg_SelectAward_JsonData, &Cfg_SelectAward_JsonData::id> {
 public:
  static std::vector<const Cfg_SelectAward_JsonData*> GetSelectAwards(int selectId);

  DESCRIBE_READER(Cfg_SelectAward_JsonReader, METHODS(GetSelectAwards))
};

/// An equipment card. Its skill has the same id.
struct Cfg_Equip_JsonData {
  int id = 0;    // also of its item and its skill
  int rare = 0;  // 1 to 4
  int maxLevel = 0;
  std::string icon;
  CFG_TEXT(story)
  int initLevel = 0;  // shown while the player has no such card
  int peakRandom = 0;
  int isActive = 0;   // 1: listed before the player has it
  int beginDate = 0;  // released from then on

  std::string GetRareName() const;

  DESCRIBE_RECORD(Cfg_Equip_JsonData,
                  FIELDS(id, rare, maxLevel, icon, story_language, initLevel, peakRandom, isActive,
                         beginDate),
                  METHODS(story, GetRareName))
};

class Cfg_Equip_JsonReader : public CfgFile<Cfg_Equip_JsonData, &Cfg_Equip_JsonData::id> {
 public:
  std::vector<int> GetRankUnlockEquipIdList(int rankGrade) const;
  std::unordered_map<int, std::vector<int>> RankUnlockEquipCfgId;  // for scripts to fill

  DESCRIBE_READER(Cfg_Equip_JsonReader, METHODS(GetRankUnlockEquipIdList))
};

/// Equipment at one level; the id is equipment * 100 + level.
struct Cfg_EquipLvUp_JsonData {
  int id = 0;           // equipment * 100 + level
  int consumeId1 = 0;   // price of the next level
  int consumeNum1 = 0;  // -1: this is the highest level
  int consumeId2 = 0;
  int consumeNum2 = 0;
  int equipStdAtk = 0;  // for the formulas of its card
  int hpMaxAdd = 0;
  int atkAdd = 0;
  int needCardTotalLevel = 0;  // levels of all the player's cards together
  int overflowLimit = 0;

  DESCRIBE_RECORD(Cfg_EquipLvUp_JsonData,
                  FIELDS(id, consumeId1, consumeNum1, consumeId2, consumeNum2, equipStdAtk, hpMaxAdd, atkAdd,
                         needCardTotalLevel, overflowLimit))
};

class Cfg_EquipLvUp_JsonReader : public CfgFile<Cfg_EquipLvUp_JsonData, &Cfg_EquipLvUp_JsonData::id> {
 public:
  Cfg_EquipLvUp_JsonReader();
  static int GetEquipLvUpId(int id, int lv) { return id * 100 + lv; }
  static const Cfg_EquipLvUp_JsonData* GetEquipLvUpCfg(int id, int lv) {
    return GetConfig(GetEquipLvUpId(id, lv));
  }
  /// The same, with a warning when there is none.
  static const Cfg_EquipLvUp_JsonData* GetData(int equipId, int lv);
  int GetEquipMaxLv(int equipId) const;
  std::unordered_map<int, int> EquipMaxLvTable;

  DESCRIBE_READER(Cfg_EquipLvUp_JsonReader, METHODS(GetEquipLvUpId, GetEquipLvUpCfg, GetData, GetEquipMaxLv))
};

/// What a level of the player brings.
struct Cfg_PlayerLevel_JsonData {
  int playerLv = 0;
  int needPlayerExp = 0;
  int unlockBattleItem = 0;  // an item; 0: none
  int playerStdAtk = 0;      // for the formulas of battle items

  DESCRIBE_RECORD(Cfg_PlayerLevel_JsonData, FIELDS(playerLv, needPlayerExp, unlockBattleItem, playerStdAtk))
};

class Cfg_PlayerLevel_JsonReader
    : public CfgFile<Cfg_PlayerLevel_JsonData, &Cfg_PlayerLevel_JsonData::playerLv> {
 public:
  Cfg_PlayerLevel_JsonReader();
  /// 0 when no level unlocks it.
  int GetItemUnlockLv(int itemId) const;
  std::unordered_map<int, int> unlockItemIdToLv;

  DESCRIBE_READER(Cfg_PlayerLevel_JsonReader, METHODS(GetItemUnlockLv))
};

/// How gained resources fly to their counter.
struct Cfg_ResourceAnimation_JsonData {
  int id = 0;
  int eventId = 0;
  std::string startPosTag;  // tags of the nodes between which the icons fly
  std::string endPosTag;
  std::string refreshEvent;  // sent when they arrive, with sound time and amount
  float delay = 0;           // seconds
  float scale = 0;           // icons for each unit won, and some extra
  int extra = 0;
  int upperLimit = 0;  // most icons
  std::string color;   // of the number
  std::string backLightColor;
  float iconScale = 0;
  std::string icon;
  std::string startSoundEffect;  // with the first icon
  std::string soundEffect;       // in a loop while they arrive
  std::string endSoundEffect;
  float soundMinTime = 0;  // seconds: how long it sounds, with so much more for each unit
  float soundMaxTime = 0;
  float soundAccumulationTime = 0;
  float soundSingleTime = 0;  // the loop ends so much earlier
  float soundInterval = 0;
  float scaleInterval = 0;  // between two pulses of the target

  DESCRIBE_RECORD(Cfg_ResourceAnimation_JsonData,
                  FIELDS(id, eventId, startPosTag, endPosTag, refreshEvent, delay, scale, extra, upperLimit,
                         color, backLightColor, iconScale, icon, startSoundEffect, soundEffect,
                         endSoundEffect, soundMinTime, soundMaxTime, soundAccumulationTime, soundSingleTime,
                         soundInterval, scaleInterval))
};

class Cfg_ResourceAnimation_JsonReader
    : public CfgFile<Cfg_ResourceAnimation_JsonData, &Cfg_ResourceAnimation_JsonData::id> {
 public:
  Cfg_ResourceAnimation_JsonReader();
  static const Cfg_ResourceAnimation_JsonData* GetResourceAnimConfig(int eventId);
  std::unordered_map<int, const Cfg_ResourceAnimation_JsonData*> ResourceAnimationList;  // by event
};

/// Card packs of scripts.
struct Cfg_CardPack_JsonData {
  int cardPackId = 0;
  std::string cardPackIcon, cardPackOpenEffect, cardPackName, cardPackDesc;
  int goldMinCount = 0, goldMaxCount = 0, commonCardCount = 0, rareCardCount = 0, epicCardCount = 0,
      totalCardCount = 0, awardId1 = 0;
  std::string awardCount1;
  int awardId2 = 0;
  std::string awardCount2;
  int awardId3 = 0;
  std::string awardCount3;
  int awardId4 = 0;
  std::string awardCount4;
  int awardId5 = 0;
  std::string awardCount5;
  int awardId6 = 0;
  std::string awardCount6;
  int awardId7 = 0;
  std::string awardCount7;
  int awardId8 = 0;
  std::string awardCount8;

  DESCRIBE_RECORD(Cfg_CardPack_JsonData,
                  FIELDS(cardPackId, cardPackIcon, cardPackOpenEffect, cardPackName, cardPackDesc,
                         goldMinCount, goldMaxCount, commonCardCount, rareCardCount, epicCardCount,
                         totalCardCount, awardId1, awardCount1, awardId2, awardCount2, awardId3, awardCount3,
                         awardId4, awardCount4, awardId5, awardCount5, awardId6, awardCount6, awardId7,
                         awardCount7, awardId8, awardCount8))
};
class Cfg_CardPack_JsonReader : public CfgFile<Cfg_CardPack_JsonData, &Cfg_CardPack_JsonData::cardPackId> {};

}  // namespace Game
