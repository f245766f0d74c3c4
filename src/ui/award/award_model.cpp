/*
 * Turns award messages into the lists that the award screens read. Every Init sends its messages
 * through Add, which merges amounts by item id for the overview and the activation list but keeps
 * a separate entry per message for cards. Whether something needs an activation screen is decided
 * on the spot, against the bag and against what is already queued. The remaining methods build
 * card faces and activation cards from these lists, search them or take entries out.
 */
#include "ui/award/award_model.h"

#include <algorithm>

#include "config/load_config_mgr.h"
#include "model/cards/card_detail.h"
#include "model/cards/card_model.h"
#include "model/cards/skin_model.h"
#include "model/player/item_model.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

namespace {

// The pointer goes into the vector itself, so it must be used before the list grows or shrinks.
CfgAwardItem* Find(std::vector<CfgAwardItem>& list, int id) {
  const auto found = std::ranges::find(list, id, &CfgAwardItem::id);
  return found == list.end() ? nullptr : &*found;
}

}  // namespace

AwardModel::AwardModel() {
  // Without the global setting the default from the class stays in force.
  if (LoadConfigMgr::GetGlobalConfig("newShowHeroMinRare"))
    minActivatingRarity = LoadConfigMgr::GetGlobalInt("newShowHeroMinRare");
}

void AwardModel::Init(const Protocol::CAwardMsg& award) {
  // Only this list starts afresh. The other three go on adding up, which is why each batch needs a
  // model of its own.
  originItemList.clear();
  Add(award, 0);
}

void AwardModel::Init(const Awards& awards) {
  originItemList.clear();
  for (const Protocol::CAwardMsg& award : awards) Add(award, 0);
}

void AwardModel::Init(const AwardResults& results) {
  originItemList.clear();
  for (const Protocol::AwardResult& result : results) Add(result.award(), result.awardid());
}

void AwardModel::Add(const Protocol::CAwardMsg& award, int awardId) {
  if (!award.originaward().has_bagitem()) return;
  const int id = award.originaward().bagitem().itemid();
  const int gained = award.originaward().bagitem().itemnum();
  const CfgAwardItem line{id, gained};
  if (Find(OriginBagItemList, id)) {
    // A repeated item raises its entry wherever it is listed: 2 and then 3 show as 5. It may be
    // missing from the overview or the activation list, so each is searched separately.
    for (auto* list : {&OriginBagItemList, &OverviewItemList, &activatingItemList})
      if (CfgAwardItem* known = Find(*list, id)) known->num += gained;
  } else {
    OriginBagItemList.push_back(line);
  }

  const auto* item = Cfg_Item_JsonReader::GetConfig(id);
  // An item unknown to the table stays in OriginBagItemList and goes no further.
  if (!item) return;
  const ItemType type = item->GetItemType();
  const bool named = type == ItemType::Hero || type == ItemType::Equip || type == ItemType::TalentStone;
  // For heroes, equipment and talent stones para1 names the card; anything else is known by its
  // own item id.
  const int param = named ? item->para1 : id;
  // A repeated item is not queued twice, since CheckIfActivated answers true for one that is
  // already in the list.
  if (!CheckIfActivated(id, param, type)) activatingItemList.push_back(line);
  if (!Find(OverviewItemList, id)) OverviewItemList.push_back(line);
  // Costumes can be queued for activation above, yet they end here and never enter originItemList.
  if (type != ItemType::Hero && type != ItemType::Equip && type != ItemType::Battle &&
      type != ItemType::TalentStone)
    return;
  const bool held = award.realaward().has_bagitem();
  // Not merged, unlike the lists above. With 2 in the original award and 7 in the real one, the
  // entry says 2 added and 7 held; without a real award both are 2.
  originItemList.push_back({.AwardId = awardId,
                            .ItemId = id,
                            .ItemAddedNum = gained,
                            .ItemNum = held ? award.realaward().bagitem().itemnum() : gained,
                            .Param = param,
                            .ItemType = type});
}

// Only heroes, equipment, battle items and costumes can answer false. The queue is asked before
// the bag, because the bag does not yet know of items from this batch.
bool AwardModel::CheckIfActivated(int itemID, int param, ItemType itemType) const {
  if (itemType != ItemType::Hero && itemType != ItemType::Equip && itemType != ItemType::Battle &&
      itemType != ItemType::Skin)
    return true;
  if (ExistsActivatingItem(itemID)) return true;
  const ItemModel& bag = Singleton<ItemModel>::Ref();
  if (itemType == ItemType::Equip || itemType == ItemType::Battle) return bag.Contains(itemID, false);
  if (itemType == ItemType::Hero) {
    const auto card = Singleton<CardModel>::Ref().GetBaseCard(param);
    // A hero without a base card counts as rarity 0. With a minimum of 3, a hero of rarity 2 gets
    // no screen even when it is new.
    if ((card ? card->rare : 0) < minActivatingRarity) return true;
  }
  return bag.Contains(itemID, true);
}

std::vector<std::shared_ptr<const CardDetail>> AwardModel::CreateCardDetailList() const {
  std::vector<CardDetailPtr> faces;
  for (AwardDetail& detail : CreateCardAwardDetailList(false)) faces.push_back(std::move(detail.CardDetail));
  return faces;
}

// Follows the order of originItemList but skips items that yield no face, so the result can be
// shorter and its indexes need not match.
std::vector<AwardDetail> AwardModel::CreateCardAwardDetailList(bool defaulSkin) const {
  std::vector<AwardDetail> details;
  for (const AwardItem& item : originItemList) {
    const bool first_skin = defaulSkin && item.ItemType == ItemType::Hero;
    CardDetailPtr face = CreateSingleCardDetail(
        item.Param, first_skin ? SkinModel::GetCfgSkinID(0, item.Param) : 0, -1, 0, item.ItemAddedNum);
    if (face) details.push_back({item, std::move(face)});
  }
  return details;
}

std::vector<NewCardActivatingModel::CardPtr> AwardModel::CreateNewCardActivatingList() const {
  std::vector<NewCardActivatingModel::CardPtr> cards;
  // Entries for which no card can be made are left out.
  for (const CfgAwardItem& line : activatingItemList)
    if (auto card = NewCardActivatingModel::CreateCardItem(line.id)) cards.push_back(std::move(card));
  return cards;
}

bool AwardModel::ExistsActivatingItem(int itemID) const {
  return std::ranges::find(activatingItemList, itemID, &CfgAwardItem::id) != activatingItemList.end();
}

// Makes a new card on each call and leaves the entry in the list.
NewCardActivatingModel::CardPtr AwardModel::FindActivatingItem(int itemID) const {
  return ExistsActivatingItem(itemID) ? NewCardActivatingModel::CreateCardItem(itemID) : nullptr;
}

// Removing one entry is enough, as Add never queues an id twice. An id that is not there changes
// nothing.
void AwardModel::RemoveActivatedItem(int itemID) {
  const auto found = std::ranges::find(activatingItemList, itemID, &CfgAwardItem::id);
  if (found != activatingItemList.end()) activatingItemList.erase(found);
}

// The parameter type of `match` picks the list, so a lambda has to name that type; with `auto` the
// call would not compile.
bool AwardModel::Exists(const std::function<bool(const CfgAwardItem&)>& match) const {
  return std::ranges::any_of(activatingItemList, match);
}
bool AwardModel::Exists(const std::function<bool(const AwardItem&)>& match) const {
  return std::ranges::any_of(originItemList, match);
}

// Goes by the real award, not the original one, so a converted item is judged by what it became.
// Results without a bag item or with an unknown one are dropped; the rest are copied in their
// order.
AwardResults AwardModel::Filter(const AwardResults& awards, std::span<const ItemType> itemTypes) {
  AwardResults kept;
  for (const Protocol::AwardResult& result : awards) {
    const Protocol::AwardMsg& real = result.award().realaward();
    const auto* item = real.has_bagitem() ? Cfg_Item_JsonReader::GetConfig(real.bagitem().itemid()) : nullptr;
    if (item && std::ranges::find(itemTypes, item->GetItemType()) != itemTypes.end()) *kept.Add() = result;
  }
  return kept;
}

}  // namespace Game
