/*
 * Keeps the cards the player owns apart from those he could still get, in separate lists of shared
 * cards. At login the hooks below clear the model, parse the server's records and then build the
 * lists of what is missing; that last step has to follow the others, since it skips whatever Get
 * finds. Later changes go through Refresh, which updates an owned card in place or moves a new one
 * into the collection.
 */
#include "model/card_model.h"

#include <algorithm>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "engine/core/log.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/talent_model.h"
#include "model/tutorial_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

static const AtLogin kClear("CardModel.Clear",
                            [](const Protocol::response1002&) { Singleton<CardModel>::Ref().Clear(); });
static const AtLogin kInfos("CardModel.InitCardInfos", [](const Protocol::response1002& reply) {
  Singleton<CardModel>::Ref().InitCardInfos(reply.pyr().cards());
});
static const AtLogin kHeroes("CardModel.InitHeroCards", [](const Protocol::response1002& reply) {
  Singleton<CardModel>::Ref().InitHeroCards(reply.pyr().roles());
});
static const AtLogin kEquips("CardModel.InitEquipCards", [](const Protocol::response1002& reply) {
  Singleton<CardModel>::Ref().InitEquipCards(reply.pyr().equips());
});
static const AtLogin kUnActive("CardModel.InitUnActiveCardItem", [](const Protocol::response1002&) {
  Singleton<CardModel>::Ref().InitUnActiveCardItem();
});

namespace {

using Cards = std::vector<CardModel::Card>;

// Reads each card's id without a null check, so no list may hold a null; the Init methods test
// what they parse before adding it.
Cards::const_iterator Find(const Cards& cards, int id) {
  return std::ranges::find(cards, id, [](const CardModel::Card& card) { return card->id; });
}

CardModel::Card FindCard(const Cards& cards, int id) {
  const auto card = Find(cards, id);
  return card == cards.end() ? nullptr : *card;
}

void Remove(Cards& cards, int id) {
  if (const auto card = Find(cards, id); card != cards.end()) cards.erase(card);
}

// Puts the newer card into the slot of the old one, keeping the order; without a card of that id
// nothing is added.
void Replace(Cards& cards, const CardModel::Card& newer) {
  std::ranges::replace_if(
      cards, [&](const CardModel::Card& card) { return card->id == newer->id; }, newer);
}

}  // namespace

CardModel::CardModel() = default;
CardModel::~CardModel() = default;

void CardModel::Clear() {
  cardInfos_.clear();
  allCards_.clear();
  addNewCards_.clear();
  allCardsUnavailable_.clear();
  allCardsNoActive_.clear();
  allCardsNoActive2_.clear();
}

// When an id comes twice, emplace keeps the first record, whereas ParseCardInfo lets the latest
// win.
void CardModel::InitCardInfos(const Repeated<Protocol::Card>& cards) {
  for (const Protocol::Card& card : cards) cardInfos_.emplace(card.cardid(), card);
}

void CardModel::ParseCardInfo(const Repeated<Protocol::Card>& cards) {
  for (const Protocol::Card& card : cards) cardInfos_.insert_or_assign(card.cardid(), card);
}

// A locked hero, whose record has a state other than 0, goes to a list of its own and does not
// count as owned.
void CardModel::InitHeroCards(const Repeated<Protocol::Role>& roles) {
  for (const Protocol::Role& role : roles)
    if (Card card = ParseHeroCard(role)) (card->active ? allCards_ : allCardsUnavailable_).push_back(card);
}

void CardModel::InitEquipCards(const Repeated<Protocol::Equip>& equips) {
  for (const Protocol::Equip& equip : equips)
    if (Card card = ParseEquipCard(equip)) allCards_.push_back(card);
}

void CardModel::InitItemCards(const std::vector<const ItemModel::Item*>& items) {
  for (const ItemModel::Item* item : items)
    if (Card card = ParseItemCard(*item)) allCards_.push_back(card);
}

// Starts from empty lists, so it can run again without doubling cards. Locked heroes are shared
// from allCardsUnavailable_; the rest are new objects on each run, so a view that holds an older
// one no longer has the one in the list.
void CardModel::InitUnActiveCardItem() {
  allCardsNoActive_.clear();
  allCardsNoActive2_.clear();
  const TimeTools& clock = Singleton<TimeTools>::Ref();
  const auto add = [&](const Card& card, bool in_game, int64_t begin_date) {
    const bool released = in_game && clock.IsEqualOrGreaterThan(begin_date);
    (released ? allCardsNoActive_ : allCardsNoActive2_).push_back(card);
  };
  for (const auto& [id, hero] : Cfg_Hero_JsonReader::DataInFile()) {
    if (Get(id)) continue;
    // A locked hero is listed as released whatever its table row says, and keeps the level and
    // skins of the server's record instead of the initial ones.
    if (const Card locked = FindCard(allCardsUnavailable_, id)) {
      allCardsNoActive_.push_back(locked);
      continue;
    }
    const auto card = std::make_shared<HeroCard>(id);
    card->Refresh(hero.initLevel, 0);
    add(card, hero.active == 1, hero.beginDate);
  }
  for (const auto& [id, equip] : Cfg_Equip_JsonReader::DataInFile())
    if (!Get(id))
      add(std::make_shared<EquipCard>(id, equip.initLevel, 0), equip.isActive == 1, equip.beginDate);
  for (const auto& [param, item] : Cfg_Item_JsonReader::GetAllBattleItems())
    if (!Get(item->itemId)) add(std::make_shared<ItemCard>(*item), true, item->beginDate);
}

CardModel::Card CardModel::ParseHeroCard(const Protocol::Role& role) {
  const auto card = std::make_shared<HeroCard>(role.rolecfgid());
  if (!card->cfg) {
    engine::LogWarning("There is no hero {}", role.rolecfgid());
    return nullptr;
  }
  card->uid = role.roleuid();
  card->Refresh(role.rolelv(), 0);
  card->active = role.rolestate() == 0;
  card->arenaWinCount = role.arenawincount();
  card->peakWinCount = role.peakwincount();
  card->flashCard = role.flashcard();
  card->activeSkinID = role.skin();
  // The order matters: the reset first, then the owned skins, and the worn one last, so that it
  // ends as InUse even when it is also among the owned.
  card->ResetSkins();
  for (const int skin : role.skins()) card->RefreshSkin(skin, CollectingStatus::Activated);
  card->RefreshSkin(card->activeSkinID, CollectingStatus::InUse);
  card->inUseTalentID = Singleton<TalentModel>::Ref().Parse(role.talents());
  return card;
}

CardModel::Card CardModel::ParseEquipCard(const Protocol::Equip& equip) {
  const auto card = std::make_shared<EquipCard>(equip.equipid(), equip.equiplv(), equip.flashcard());
  if (!card->cfg) {
    engine::LogWarning("There is no equipment {}", equip.equipid());
    return nullptr;
  }
  card->active = true;
  return card;
}

CardModel::Card CardModel::ParseItemCard(const ItemModel::Item& item) {
  if (!item.cfg) return nullptr;
  const auto card = std::make_shared<ItemCard>(*item.cfg);
  card->num = item.num;
  card->flashCard = item.flashCard;
  card->active = true;
  return card;
}

CardModel::Card CardModel::Refresh(const Card& card) {
  if (!card) return nullptr;
  // An owned card is updated in place and stays the same object, so views that share it see the
  // new values. The newer card itself is not kept.
  if (const Card owned = Get(card->id)) {
    owned->Refresh(card->lv, card->num);
    owned->arenaWinCount = card->arenaWinCount;
    owned->peakWinCount = card->peakWinCount;
    if (const auto hero = std::dynamic_pointer_cast<HeroCard>(owned)) {
      // The cast relies on one id never naming two kinds of card: the newer one is taken for a
      // hero because the owned one is.
      const HeroCard& newer = static_cast<const HeroCard&>(*card);
      hero->activeSkinID = newer.activeSkinID;
      hero->RefreshSkins(newer.skins);
    }
    return owned;
  }
  // Still not owned: the newer card takes the old one's place in both lists, which share locked
  // heroes. If neither has the id, it is returned but stored nowhere.
  if (!card->active) {
    Replace(allCardsNoActive_, card);
    Replace(allCardsUnavailable_, card);
    return card;
  }
  Remove(allCardsNoActive_, card->id);
  Remove(allCardsUnavailable_, card->id);
  allCards_.push_back(card);
  // Cards of the login go straight into allCards_ and so do not count as new.
  if (!Singleton<TutorialModel>::Ref().IsTutorialLevel()) addNewCards_.push_back(card);
  return card;
}

CardModel::Card CardModel::Get(int id) const {
  return FindCard(allCards_, id);
}

CardModel::Card CardModel::Get(std::string_view uid) const {
  // The parsers here give a uid to heroes alone, so an empty one could match equipment or an item.
  if (uid.empty()) return nullptr;
  const auto card =
      std::ranges::find(allCards_, uid, [](const Card& one) -> std::string_view { return one->uid; });
  return card == allCards_.end() ? nullptr : *card;
}

CardModel::Card CardModel::GetUnActive(int id) const {
  return FindCard(allCardsNoActive_, id);
}

CardModel::Card CardModel::GetUnActive2(int id) const {
  return FindCard(allCardsNoActive2_, id);
}

CardModel::Card CardModel::GetBaseCard(int id) const {
  if (Card card = Get(id)) return card;
  if (Card card = GetUnActive(id)) return card;
  return GetUnActive2(id);
}

// For example, battle item 900 gives card 900, while item 901 of another type with para1 12 gives
// card 12.
CardModel::Card CardModel::GetBaseCardByItemID(int itemID) const {
  const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(itemID);
  if (!item) return nullptr;
  // The parameter of a battle item is its skill; its card has its own number.
  return GetBaseCard(item->GetItemType() == ItemType::Battle ? itemID : item->para1);
}

CardModel::Card CardModel::GetAddNewCard(int id) const {
  return FindCard(addNewCards_, id);
}

// The pointer stays good until Clear; ParseCardInfo overwrites the record behind it.
const Protocol::Card* CardModel::GetCardInfo(int id) const {
  const auto info = cardInfos_.find(id);
  return info == cardInfos_.end() ? nullptr : &info->second;
}

int CardModel::GetTotalCardLv() const {
  int total = 0;
  for (const Card& card : allCards_) total += card->lv;
  return total;
}

}  // namespace Game
