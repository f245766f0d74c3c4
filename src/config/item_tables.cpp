#include "config/item_tables.h"

#include "config/hero_tables.h"
#include "config/reader_entry.h"
#include "engine/core/log.h"
#include "foundation/time_tools.h"

namespace Game {

DESCRIBED(Cfg_Item_JsonData)
DESCRIBED(Cfg_Award_JsonData)
DESCRIBED(CfgAwardItem)
DESCRIBED(Cfg_SelectAward_JsonData)
DESCRIBED(Cfg_Equip_JsonData)
DESCRIBED(Cfg_EquipLvUp_JsonData)
DESCRIBED(Cfg_PlayerLevel_JsonData)
DESCRIBED(Cfg_ResourceAnimation_JsonData)
DESCRIBED(Cfg_CardPack_JsonData)

namespace {

const Cfg_Item_JsonData* FindItem(const Cfg_Item_JsonReader::Table& table, int para1) {
  const auto found = table.find(para1);
  return found == table.end() ? nullptr : found->second;
}

bool IsCard(const Cfg_Item_JsonData& item) {
  const ItemType type = item.GetItemType();
  return type == ItemType::Hero || type == ItemType::Equip || type == ItemType::Battle;
}

}  // namespace

Cfg_Item_JsonReader::Cfg_Item_JsonReader() {
  finishInitCallback.push_back([this] {
    const auto enter = [](Table& table, const Cfg_Item_JsonData& item, std::string_view kind) {
      const auto [place, is_new] = table.emplace(item.para1, &item);
      if (!is_new)
        engine::LogWarning("Item Config Error! {} item{} and item{} has the same para1:{}", kind,
                           place->second->itemId, item.itemId, item.para1);
    };
    for (const auto& [id, row] : Rows()) {
      if (row.GetItemType() == ItemType::Hero) enter(HeroItemTable, row, "hero");
      if (row.GetItemType() == ItemType::Equip) enter(EquipItemTable, row, "equip");
      if (row.GetItemType() == ItemType::Battle) enter(BattleItemTable, row, "battle");
    }
  });
}

const Cfg_Item_JsonData* Cfg_Item_JsonReader::GetItemDataFromHeroCfgId(int cfgId) {
  const auto* reader = Get<Cfg_Item_JsonReader>();
  return reader ? FindItem(reader->HeroItemTable, cfgId) : nullptr;
}

const Cfg_Item_JsonData* Cfg_Item_JsonReader::GetItemDataFromEquipCfgId(int cfgId) {
  const auto* reader = Get<Cfg_Item_JsonReader>();
  return reader ? FindItem(reader->EquipItemTable, cfgId) : nullptr;
}

const Cfg_Item_JsonData* Cfg_Item_JsonReader::GetItemDataFromBattleItemCfgId(int cfgId) {
  const auto* reader = Get<Cfg_Item_JsonReader>();
  return reader ? FindItem(reader->BattleItemTable, cfgId) : nullptr;
}

Cfg_Item_JsonReader::Table Cfg_Item_JsonReader::GetAllBattleItems() {
  const auto* reader = Get<Cfg_Item_JsonReader>();
  return reader ? reader->BattleItemTable : Table{};
}

std::vector<const Cfg_Item_JsonData*> Cfg_Item_JsonReader::GetItemsByType(ItemType itemType) {
  std::vector<const Cfg_Item_JsonData*> items;
  for (const auto& [id, row] : DataInFile())
    if (row.GetItemType() == itemType) items.push_back(&row);
  return items;
}

int Cfg_Item_JsonReader::GetItemCountByType(ItemType itemType, bool checkBeginDate) {
  int count = 0;
  for (const auto* item : GetItemsByType(itemType))
    count += !checkBeginDate || Singleton<TimeTools>::Ref().IsEqualOrGreaterThan(item->beginDate);
  return count;
}

const Cfg_Item_JsonData* Cfg_Item_JsonReader::GetConfigByParam(int param) {
  const Cfg_Item_JsonData* first = nullptr;
  for (const auto& [id, row] : DataInFile()) {
    if (row.para1 != param) continue;
    if (IsCard(row)) return &row;
    if (!first) first = &row;
  }
  return first;
}

const Cfg_Item_JsonData* Cfg_Item_JsonReader::GetConfigByItemType(ItemType itemType) {
  for (const auto& [id, row] : DataInFile())
    if (row.GetItemType() == itemType) return &row;
  return nullptr;
}

bool Cfg_Item_JsonReader::IsBeginData(int id, int64_t severTime) {
  const Cfg_Item_JsonData* item = GetConfig(id);
  return item ? severTime >= item->beginDate : DataInFile().empty();
}

std::vector<CfgAwardItem> Cfg_Award_JsonReader::BuildAwardItemList(int awardId) {
  std::vector<CfgAwardItem> list;
  AddAwardItemToList(awardId, list);
  return list;
}

void Cfg_Award_JsonReader::AddAwardItemToList(int awardId, std::vector<CfgAwardItem>& list) {
  const Cfg_Award_JsonData* award = GetConfig(awardId);
  if (!award) return engine::LogWarning("{} is not exsit in award table.", awardId);
  for (const CfgAwardItem& line :
       {CfgAwardItem{award->itemId1, award->itemNum1}, CfgAwardItem{award->itemId2, award->itemNum2},
        CfgAwardItem{award->itemId3, award->itemNum3}})
    if (line.id != 0) list.push_back(line);
}

std::vector<const Cfg_SelectAward_JsonData*> Cfg_SelectAward_JsonReader::GetSelectAwards(int selectId) {
  std::vector<const Cfg_SelectAward_JsonData*> options;
  for (const auto& [id, row] : DataInFile())
    if (row.selectId == selectId) options.push_back(&row);
  return options;
}

std::string Cfg_Equip_JsonData::GetRareName() const {
  return RareName(rare);
}

std::vector<int> Cfg_Equip_JsonReader::GetRankUnlockEquipIdList(int rankGrade) const {
  const auto found = RankUnlockEquipCfgId.find(rankGrade);
  return found == RankUnlockEquipCfgId.end() ? std::vector<int>{} : found->second;
}

Cfg_EquipLvUp_JsonReader::Cfg_EquipLvUp_JsonReader() {
  finishInitCallback.push_back([this] {
    for (const auto& [id, row] : Rows()) {
      int& highest = EquipMaxLvTable[id / 100];
      highest = std::max(highest, id % 100);
    }
  });
}

const Cfg_EquipLvUp_JsonData* Cfg_EquipLvUp_JsonReader::GetData(int equipId, int lv) {
  const Cfg_EquipLvUp_JsonData* row = GetEquipLvUpCfg(equipId, lv);
  if (!row)
    engine::LogWarning("EquipLvUp GetData Error: equipId:{}, lv:{}, id:{} not found!", equipId, lv,
                       GetEquipLvUpId(equipId, lv));
  return row;
}

int Cfg_EquipLvUp_JsonReader::GetEquipMaxLv(int equipId) const {
  const auto found = EquipMaxLvTable.find(equipId);
  return found == EquipMaxLvTable.end() ? 0 : found->second;
}

Cfg_PlayerLevel_JsonReader::Cfg_PlayerLevel_JsonReader() {
  finishInitCallback.push_back([this] {
    for (const auto& [level, row] : Rows()) {
      if (row.unlockBattleItem == 0) continue;
      const auto [known, is_new] = unlockItemIdToLv.emplace(row.unlockBattleItem, level);
      if (is_new) continue;
      engine::LogWarning(
          "BuildUnlockItemIdToLvTable Warning!, itemId: {}, has been unlock more than one lv! Lv:{},{}.",
          row.unlockBattleItem, known->second, level);
      known->second = std::min(known->second, level);
    }
  });
}

int Cfg_PlayerLevel_JsonReader::GetItemUnlockLv(int itemId) const {
  const auto found = unlockItemIdToLv.find(itemId);
  return found == unlockItemIdToLv.end() ? 0 : found->second;
}

Cfg_ResourceAnimation_JsonReader::Cfg_ResourceAnimation_JsonReader() {
  finishInitCallback.push_back([this] {
    for (const auto& [id, row] : Rows())
      ResourceAnimationList.emplace(row.eventId, &row);  // the first one counts
  });
}

const Cfg_ResourceAnimation_JsonData* Cfg_ResourceAnimation_JsonReader::GetResourceAnimConfig(int eventId) {
  const auto* reader = Get<Cfg_ResourceAnimation_JsonReader>();
  if (!reader) return nullptr;
  const auto found = reader->ResourceAnimationList.find(eventId);
  return found == reader->ResourceAnimationList.end() ? nullptr : found->second;
}

static const CfgReaders kItemTables{
    CFG_READER(Item),      CFG_READER(Award),       CFG_READER(SelectAward),       CFG_READER(Equip),
    CFG_READER(EquipLvUp), CFG_READER(PlayerLevel), CFG_READER(ResourceAnimation), CFG_READER(CardPack)};

}  // namespace Game
