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
  int itemId = 0;     // the item id; the key. The currencies have fixed ids
  CFG_TEXT(itemName)  // name
  std::string itemName_gm;
  CFG_TEXT(itemDesc)    // description
  CFG_TEXT(itemUnlock)  // how the item is obtained
  int itemType_gm = 0;
  std::string icon;        // the item's icon: award tiles, shop goods, the merge dust item
  std::string icon2;       // the small icon: currency icons of the lobby top bars
  std::string avatarIcon;  // the avatar icon: the avatar of a hero item (also used for that hero's skins)
  int itemType = 0;        // the item's kind, an ItemType value; GetItemType returns it as ItemType
  int para1 = 0;           // the kind's parameter
  int para2 = 0;
  int para3 = 0;  // colour index of a merge dust item, used by the item merge layer
  int overflowLimit = 0;
  int overflowChangeItem = 0;       // for a card item: the item into which surplus copies of the card convert
  float overflowChangeItemNum = 0;  // amount of overflowChangeItem per surplus copy
  int dropWeightPara = 0, dropWeightPara2 = 0, peakRandom = 0;
  int beginDate = 0;  // release time. Before it is reached the item counts as not yet released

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
  int id = 0;              // the option id; the key. A chosen option is sent back to the server as the
  int selectId = 0;        // the option group: the para1 of a choose-one item
  int itemId = 0;          // the item this option gives
  int itemNum = 0;         // its count
  int ownFilter = 0;       // 0: always offered; 1: not offered when the player already owns the item; 2
  std::string selectIcon;  // icon of the option group
  int needOwnItem = 0;     // when 1 or more: the option is offered only while the player owns this item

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
  int id = 0;    // the equipment id; the key
  int rare = 0;  // rarity, 1 to 4
  int maxLevel = 0;
  std::string icon;   // icon (profile lists)
  CFG_TEXT(story)     // story text
  int initLevel = 0;  // level shown for the card while the player does not own it
  int peakRandom = 0;
  int isActive = 0;   // 1: the card is listed among the cards the player does not own yet
  int beginDate = 0;  // release time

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
  int id = 0;                  // equipment id × 100 + level; the key
  int consumeId1 = 0;          // first cost of upgrading from this level: item id
  int consumeNum1 = 0;         // its count. -1 marks the top level
  int consumeId2 = 0;          // second cost: item id
  int consumeNum2 = 0;         // its count
  int equipStdAtk = 0;         // standard attack at this level
  int hpMaxAdd = 0;            // maximum health the equipment adds at this level: shown in the card details
  int atkAdd = 0;              // attack the equipment adds at this level
  int needCardTotalLevel = 0;  // total card level the player needs before this upgrade
  int overflowLimit = 0;       // for equipment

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
  int playerLv = 0;  // the player level; the key
  int needPlayerExp = 0;
  int unlockBattleItem = 0;  // item id of a battle item that this level unlocks; 0 for none
  int playerStdAtk = 0;      // standard attack of the level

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
  int id = 0;                  // record id; the key
  int eventId = 0;             // the resource event that the record animates
  std::string startPosTag;     // tag of the node where the icons start
  std::string endPosTag;       // tag of the node where they end
  std::string refreshEvent;    // message-bus event dispatched when the icons arrive at the end node
  float delay = 0;             // delay before the flight starts; 0 starts at once
  float scale = 0;             // icons per gained unit
  int extra = 0;               // icons added to that number
  int upperLimit = 0;          // upper bound of the number of icons
  std::string color;           // colour of the flying number text
  std::string backLightColor;  // colour of its back light
  float iconScale = 0;
  std::string icon;              // the flying icon
  std::string startSoundEffect;  // sound event played when the first icon is shown
  std::string soundEffect;       // sound event looped from the icons' arrival
  std::string endSoundEffect;    // sound event played when that loop ends
  float soundMinTime = 0;  // shortest sound time. The sound time is soundMinTime + soundAccumulationTime ×
  float soundMaxTime = 0;  // longest sound time
  float soundAccumulationTime = 0;  // sound time added per gained unit
  float soundSingleTime = 0;  // subtracted from the sound time to give the length of the soundEffect loop
  float soundInterval = 0;
  float scaleInterval = 0;  // shortest time between two pulses of the target icon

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
