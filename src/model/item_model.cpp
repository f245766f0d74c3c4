/*
 * Keeps the bag in step with the server and passes on what belongs to the card collection. A login
 * fills the bag at one go; afterwards each award runs down the ParseAward overloads until Refresh
 * stores an item or CardModel takes a hero or equipment. Battle items live in both models, so both
 * ways in also tell CardModel of them. The questions at the end only read the bag.
 */
#include "model/item_model.h"

#include <algorithm>

#include "config/item_tables.h"
#include "foundation/constant.h"
#include "foundation/singleton.h"
#include "model/card_model.h"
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

bool IsBattleItem(const ItemModel::Item& item) {
  return item.cfg && item.cfg->GetItemType() == ItemType::Battle;
}

}  // namespace

// The table row is looked up once, here; the later checks of the kind rely on cfg.
ItemModel::Item::Item(int id, int num, int flashCard)
    : id(id), num(num), flashCard(flashCard), cfg(Cfg_Item_JsonReader::GetConfig(id)) {}

void ItemModel::InitItems(const google::protobuf::RepeatedPtrField<Protocol::BagItem>& bagItems) {
  items_.clear();
  std::vector<const Item*> battle_items;
  for (const Protocol::BagItem& item : bagItems) {
    // The first entry of an id wins; a repeated one is dropped.
    if (GetItem(item.itemid())) continue;
    const Item& added = items_.emplace_back(Parse(item));
    // These addresses hold while the loop goes on adding, because a deque does not move its
    // elements when it grows at the end. A vector would break them.
    if (IsBattleItem(added)) battle_items.push_back(&added);
  }
  Singleton<CardModel>::Ref().InitItemCards(battle_items);
}

void ItemModel::ParseAwards(const google::protobuf::RepeatedPtrField<Protocol::CAwardMsg>& awards) {
  for (const Protocol::CAwardMsg& award : awards) ParseAward(award);
}

void ItemModel::ParseAward(const Protocol::CAwardMsg& award) {
  ParseAward(award.realaward());
  if (award.has_convertmsg()) ParseAward(award.convertmsg());
}

// Both sides are taken in: what was won and what it was turned into.
void ItemModel::ParseAward(const Protocol::ConvertMsg& convert) {
  ParseAward(convert.realaward());
  ParseAward(convert.torealaward());
}

// The parts are checked one by one, as a single award may carry several.
void ItemModel::ParseAward(const Protocol::AwardMsg& award) {
  CardModel& cards = Singleton<CardModel>::Ref();
  if (award.has_bagitem()) Refresh(Parse(award.bagitem()));
  if (award.has_role()) cards.Refresh(CardModel::ParseHeroCard(award.role()));
  if (award.has_equip()) cards.Refresh(CardModel::ParseEquipCard(award.equip()));
}

void ItemModel::Refresh(const Item& received) {
  if (!received.cfg) return;
  const auto held = std::ranges::find(items_, received.id, &Item::id);
  // The number is a new total, not a gain: with 5 held, an award that says 8 leaves 8, not 13.
  if (held != items_.end()) held->num = received.num;
  const Item& item = held != items_.end() ? *held : items_.emplace_back(received);
  if (IsBattleItem(item)) Singleton<CardModel>::Ref().Refresh(CardModel::ParseItemCard(item));
}

const ItemModel::Item* ItemModel::GetItem(int id) const {
  const auto item = std::ranges::find(items_, id, &Item::id);
  return item == items_.end() ? nullptr : &*item;
}

// Only the entry counts, not its number, so an item used up to 0 is still contained; IsEnough asks
// for the amount.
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

bool ItemModel::IsEnough(int itemId, int costNum) const {
  // A cost of 0 or less passes without a look into the bag.
  return costNum < 1 || Count(itemId) >= costNum;
}

int ItemModel::Count(int id) const {
  const Item* item = GetItem(id);
  return item ? item->num : 0;
}

int ItemModel::GetMyCoin() const {
  return Count(Constant::CoinItemId);
}
int ItemModel::GetMyDiamond() const {
  return Count(Constant::DiamondItemId);
}
int ItemModel::GetMyArenaTick() const {
  return Count(Constant::PVPArenaTickItemId);
}

}  // namespace Game
