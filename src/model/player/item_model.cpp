/*
 * Keeps the player's items in a deque and answers what is held, affordable, owned or newly
 * arrived. The login reply fills the list anew; awards later pass from the outer messages down to
 * one AwardMsg, whose bag entry goes through Refresh. Refresh overwrites the held number or
 * appends an item, and notes new arrivals as pointers into the deque. Those pointers rely on items
 * being appended and not erased singly, so the list and the notes are cleared together.
 */
#include "model/player/item_model.h"

#include <algorithm>

#include "config/collectable_tables.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "foundation/constant.h"
#include "foundation/singleton.h"
#include "model/cards/card_detail_model.h"
#include "model/cards/card_model.h"
#include "model/offers/achieve_task_model.h"
#include "model/offers/active_task_model.h"
#include "model/player/tutorial_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

static const AtLogin kItems("ItemModel.InitItems", [](const Protocol::response1002& reply) {
  Singleton<ItemModel>::Ref().InitItems(reply.pyr().bagitems());
});

namespace {

ItemModel::Item Parse(const Protocol::BagItem& item) {
  return {item.itemid(), item.itemnum(), item.flashcard()};
}

// An id that the item table lacks leaves cfg null, so the pointer is tested before the type.
bool IsBattleItem(const ItemModel::Item& item) {
  return item.cfg && item.cfg->GetItemType() == ItemType::Battle;
}

}  // namespace

ItemModel::Item::Item(int id, int num, int flashCard)
    : id(id), num(num), flashCard(flashCard), cfg(Cfg_Item_JsonReader::GetConfig(id)) {}

// When an id comes twice the first entry wins, because GetItem already finds it. Battle items are
// gathered as pointers and handed over in one call once the bag is complete; the pointers hold
// meanwhile because appending to a deque does not move its elements.
void ItemModel::InitItems(const google::protobuf::RepeatedPtrField<Protocol::BagItem>& bagItems) {
  items_.clear();
  // These point into items_, so they have to go whenever it is cleared.
  addNewItems_.clear();
  std::vector<const Item*> battle_items;
  for (const Protocol::BagItem& item : bagItems) {
    if (GetItem(item.itemid())) continue;
    const Item& added = items_.emplace_back(Parse(item));
    if (IsBattleItem(added)) battle_items.push_back(&added);
  }
  Singleton<CardModel>::Ref().InitItemCards(battle_items);
}

void ItemModel::ParseAwards(const google::protobuf::RepeatedPtrField<Protocol::CAwardMsg>& awards) {
  for (const Protocol::CAwardMsg& award : awards) ParseAward(award);
}

// Takes the award itself and then, if there was a conversion, both of its sides in turn, so a
// later total overwrites an earlier one.
void ItemModel::ParseAward(const Protocol::CAwardMsg& award) {
  ParseAward(award.realaward());
  if (award.has_convertmsg()) ParseAward(award.convertmsg());
}

void ItemModel::ParseAward(const Protocol::ConvertMsg& convert) {
  ParseAward(convert.realaward());
  ParseAward(convert.torealaward());
}

// Bag and cards are brought up to date before the two task models are told, so anything they look
// up there already includes this award.
void ItemModel::ParseAward(const Protocol::AwardMsg& award) {
  CardModel& cards = Singleton<CardModel>::Ref();
  if (award.has_bagitem()) Refresh(Parse(award.bagitem()));
  if (award.has_role()) cards.Refresh(CardModel::ParseHeroCard(award.role()));
  if (award.has_equip()) cards.Refresh(CardModel::ParseEquipCard(award.equip()));
  Singleton<ActiveTaskModel>::Ref().MonitorActiveTaskEvent(award);
  Singleton<AchieveTaskModel>::Ref().MonitorAchieveTaskEvent(award);
}

// Takes received.num as the new total, not as an addition: holding 7 and receiving 12 leaves 12.
// An id without a table entry is dropped at once, which lets the code below use cfg without a
// check.
void ItemModel::Refresh(const Item& received) {
  if (!received.cfg) return;
  const auto held = std::ranges::find(items_, received.id, &Item::id);
  const bool is_new = held == items_.end();
  if (!is_new) held->num = received.num;
  const Item& item = is_new ? items_.emplace_back(received) : *held;
  // During the tutorial level new items enter the bag without being noted as new or checked for an
  // unlock.
  if (is_new && !Singleton<TutorialModel>::Ref().IsTutorialLevel()) {
    // The address kept is that of the element in items_, not of received, which may be a
    // temporary.
    addNewItems_[item.cfg->GetItemType()].push_back(&item);
    CardDetailModel::CheckUnlock(item);
  }
  if (IsBattleItem(item)) Singleton<CardModel>::Ref().Refresh(CardModel::ParseItemCard(item));
}

const ItemModel::Item* ItemModel::GetItem(int id) const {
  const auto item = std::ranges::find(items_, id, &Item::id);
  return item == items_.end() ? nullptr : &*item;
}

// The level-up entry names the item. A dynamic_cast of a pointer gives null for another kind of
// card, so such a card yields null, as does one whose cfgLvUp is null.
const ItemModel::Item* ItemModel::GetItem(const BaseCard& card) const {
  if (const auto* hero = dynamic_cast<const HeroCard*>(&card))
    return hero->cfgLvUp ? GetItem(hero->cfgLvUp->consumeId1) : nullptr;
  if (const auto* equip = dynamic_cast<const EquipCard*>(&card))
    return equip->cfgLvUp ? GetItem(equip->cfgLvUp->consumeId1) : nullptr;
  return nullptr;
}

// An entry in the bag is enough, even one whose number has dropped to 0. Failing that, para1 of a
// skin or hero item is the id looked up among the owned skins or cards.
bool ItemModel::Contains(int itemID, bool includeRelatedItem) const {
  if (GetItem(itemID)) return true;
  const Cfg_Item_JsonData* item = includeRelatedItem ? Cfg_Item_JsonReader::GetConfig(itemID) : nullptr;
  if (!item) return false;
  switch (item->GetItemType()) {
    case ItemType::Skin:
      return SkinModel::OwnSkin(item->para1);
    case ItemType::Hero:
      return Singleton<CardModel>::Ref().Get(item->para1) != nullptr;
    default:
      return false;
  }
}

// A cost below 1 passes before the bag is looked at, so even an item never held covers a cost of
// 0.
bool ItemModel::IsEnough(int itemId, int costNum) const {
  return costNum < 1 || GetNum(itemId) >= costNum;
}

// Unlike IsEnough this demands an entry in the bag, so a cost of 0 fails for an item never held.
// The test for -1 has to be explicit, since a held number of 0 would already satisfy it.
bool ItemModel::CheckItemConsume(int consumeId, int consumeNum) const {
  const Item* item = GetItem(consumeId);
  return consumeNum != -1 && item && item->num >= consumeNum;
}

// An item that offers no choice gives nullopt, whereas one whose options are all filtered out
// gives an empty list; callers can tell the two apart.
std::optional<google::protobuf::RepeatedPtrField<Protocol::ItemRecord>> ItemModel::GetTargetedItems(
    int itemId, int itemNum) const {
  const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(itemId);
  if (!item || (item->GetItemType() != ItemType::TargetedCard && item->GetItemType() != ItemType::Optional))
    return std::nullopt;
  const auto options = Cfg_SelectAward_JsonReader::GetSelectAwards(item->para1);
  if (options.empty()) return std::nullopt;
  const int price = LoadConfigMgr::GetGlobalInt("dustNumOfGoldCard");
  google::protobuf::RepeatedPtrField<Protocol::ItemRecord> choices;
  for (const Cfg_SelectAward_JsonData* option : options) {
    // With itemNum 20, an option of 3 and a price of 50, 20 * 3 / 50 gives 1; the fraction is
    // dropped. The product is taken in 64 bits so that it cannot overflow an int, and a price of 0
    // gives 0 instead of a division by zero.
    const int64_t count = itemNum == -1 ? option->itemNum
                          : price       ? static_cast<int64_t>(itemNum) * option->itemNum / price
                                        : 0;
    constexpr int kOnlyNew = 1, kOnlyOwned = 2;
    const bool owned = GetItem(option->itemId);
    // An owned option is skipped when ownFilter is 1 and an unowned one when it is 2; other values
    // let both pass.
    if (count < 1 || option->ownFilter == (owned ? kOnlyNew : kOnlyOwned)) continue;
    if (option->needOwnItem > 0 && !GetItem(option->needOwnItem)) continue;
    Protocol::ItemRecord& choice = *choices.Add();
    choice.set_itemid(option->itemId);
    choice.set_itemnum(static_cast<int>(count));
    choice.set_awardselectid(option->id);
  }
  return choices;
}

// Returns para1 of the items, not their ids, and does not look at their numbers.
std::vector<int> ItemModel::GetOwnedItemList(ItemType itemType) const {
  std::vector<int> owned;
  for (const Item& item : items_)
    if (item.cfg && item.cfg->GetItemType() == itemType) owned.push_back(item.cfg->para1);
  return owned;
}

int ItemModel::GetTotalNumByItemType(ItemType itemType) const {
  return static_cast<int>(GetOwnedItemList(itemType).size());
}

// Cards and skins are counted in CardModel's collection, the other kinds in the bag. For flash
// cards a rare below 1 counts none.
int ItemModel::GetOwnedItemTypeTotalNum(ItemType itemType, int rare) const {
  const CardModel& cards = Singleton<CardModel>::Ref();
  switch (itemType) {
    case ItemType::Hero:
      return cards.GetTotalNumByCardItemType(CardItemType::HeroCard);
    case ItemType::Equip:
      return cards.GetTotalNumByCardItemType(CardItemType::EquipCard);
    case ItemType::Battle:
      return cards.GetTotalNumByCardItemType(CardItemType::ItemCard);
    case ItemType::Skin:
      return cards.GetTotalSkinNum();
    case ItemType::FlashCard:
      // The thousands of para1 are compared with rare: 3012 / 1000 is 3, so it counts for rare 3.
      return rare < 1 ? 0
                      : static_cast<int>(std::ranges::count(
                            GetOwnedItemList(itemType), rare, [](int front) { return front / 1000; }));
    default:
      return GetTotalNumByItemType(itemType);
  }
}

int ItemModel::GetNewAddItemNum(ItemType type) const {
  const auto added = addNewItems_.find(type);
  return added == addNewItems_.end() ? 0 : static_cast<int>(added->second.size());
}

// The cfg of a noted item needs no check, because Refresh notes none without it.
int ItemModel::GetNewFlashCardNum(int cardID) const {
  const auto added = addNewItems_.find(ItemType::FlashCard);
  if (added == addNewItems_.end()) return 0;
  return static_cast<int>(std::ranges::count_if(added->second, [&](const Item* item) {
    const Cfg_FlashCard_JsonData* front = Cfg_FlashCard_JsonReader::GetConfig(item->cfg->para1);
    return front && front->cardId == cardID;
  }));
}

bool ItemModel::ExistsNewAddItem(int id) const {
  return std::ranges::any_of(addNewItems_, [&](const auto& kind) {
    return std::ranges::any_of(kind.second, [&](const Item* item) { return item->id == id; });
  });
}

// Takes the item off the notes while it stays in the bag. An emptied list may remain under its
// type and then counts as 0.
void ItemModel::RemoveNewAddCard(ItemType type, int id) {
  if (const auto added = addNewItems_.find(type); added != addNewItems_.end())
    std::erase_if(added->second, [&](const Item* item) { return item->id == id; });
}

int ItemModel::GetNum(int id) const {
  const Item* item = GetItem(id);
  return item ? item->num : 0;
}

int ItemModel::GetMyCoin() const {
  return GetNum(Constant::CoinItemId);
}
int ItemModel::GetMyDiamond() const {
  return GetNum(Constant::DiamondItemId);
}
int ItemModel::GetMyArenaTick() const {
  return GetNum(Constant::PVPArenaTickItemId);
}

}  // namespace Game
