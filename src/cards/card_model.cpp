/*
 * Keeps the player's cards and the ones still locked in lists of shared pointers, searched by id.
 * The AtLogin hooks empty the lists, fill them from the login reply and derive the locked cards
 * from the configuration, leaving out what Get already finds. Later replies are parsed into a
 * separate card and go through Refresh, which updates the owned object or moves a newly won card
 * from the locked lists to the owned one.
 */
#include "cards/card_model.h"

#include <algorithm>

#include "cards/talent_model.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "engine/core/log.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "tasks/tutorial_model.h"

namespace Game {

// Has to run before the fills: the hero and equipment hooks append to their lists, and emplace in
// InitCardInfos keeps an entry that is already there.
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

// Dereferences the entries it passes, so a list must not hold null; the Init methods test a parsed
// card before they push it.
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

void Replace(Cards& cards, const CardModel::Card& newer) {
  std::ranges::replace_if(
      cards, [&](const CardModel::Card& card) { return card->id == newer->id; }, newer);
}

}  // namespace

CardModel::CardModel() = default;
CardModel::~CardModel() = default;

void CardModel::Clear() {
  _cardInfos.clear();
  _allCards.clear();
  _addNewCards.clear();
  _allCardsUnavailable.clear();
  _allCardsNoActive.clear();
  _allCardsNoActive2.clear();
}

void CardModel::InitCardInfos(const Repeated<Protocol::Card>& cards) {
  for (const Protocol::Card& card : cards) _cardInfos.emplace(card.cardid(), card);
}

// Heroes the server reports as not active wait in _allCardsUnavailable, where InitUnActiveCardItem
// picks them up.
void CardModel::InitHeroCards(const Repeated<Protocol::Role>& roles) {
  for (const Protocol::Role& role : roles)
    if (Card card = ParseHeroCard(role)) (card->active ? _allCards : _allCardsUnavailable).push_back(card);
}

void CardModel::InitEquipCards(const Repeated<Protocol::Equip>& equips) {
  for (const Protocol::Equip& equip : equips)
    if (Card card = ParseEquipCard(equip)) _allCards.push_back(card);
}

void CardModel::InitItemCards(const std::vector<const ItemModel::Item*>& items) {
  for (const ItemModel::Item* item : items)
    if (Card card = ParseItemCard(*item)) _allCards.push_back(card);
}

// Needs the owned cards in _allCards first, since Get decides what is skipped. Both lists are
// emptied at the start, so a repeated call makes no duplicates.
void CardModel::InitUnActiveCardItem() {
  _allCardsNoActive.clear();
  _allCardsNoActive2.clear();
  const TimeTools& clock = Singleton<TimeTools>::Ref();
  // A card goes to _allCardsNoActive if it is enabled and its begin date has come, else to
  // _allCardsNoActive2. A hero with active 1 that begins tomorrow lands in the second.
  const auto add = [&](const Card& card, bool in_game, int64_t begin_date) {
    const bool released = in_game && clock.IsEqualOrGreaterThan(begin_date);
    (released ? _allCardsNoActive : _allCardsNoActive2).push_back(card);
  };
  for (const auto& [id, hero] : Cfg_Hero_JsonReader::DataInFile()) {
    if (Get(id)) continue;
    // Takes the card parsed from the server's data, with its level and skins, instead of a new one
    // at the initial level, and skips the release test.
    if (const Card locked = FindCard(_allCardsUnavailable, id)) {
      _allCardsNoActive.push_back(locked);
      continue;
    }
    const auto card = std::make_shared<HeroCard>(id);
    card->Refresh(hero.initLevel, 0);
    add(card, hero.active == 1, hero.beginDate);
  }
  for (const auto& [id, equip] : Cfg_Equip_JsonReader::DataInFile())
    if (!Get(id))
      add(std::make_shared<EquipCard>(id, equip.initLevel, 0), equip.isActive == 1, equip.beginDate);
  // Battle items pass true, so their begin date alone decides the list.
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
  card->ResetSkins();
  for (const int skin : role.skins()) card->RefreshSkin(skin, CollectingStatus::Activated);
  // Marked after the loop, because the worn skin may also be among role.skins() and would end as
  // Activated otherwise. With skins 11 and 12 and 12 worn, 11 ends Activated and 12 InUse.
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

// An owned card is changed in place and that object is returned, so pointers held elsewhere see
// the new level. An inactive card replaces its entry in the locked lists where it has one. An
// active card that is not owned yet leaves those two lists and joins _allCards.
CardModel::Card CardModel::Refresh(const Card& card) {
  if (!card) return nullptr;
  if (const Card owned = Get(card->id)) {
    owned->Refresh(card->lv, card->num);
    owned->arenaWinCount = card->arenaWinCount;
    owned->peakWinCount = card->peakWinCount;
    if (const auto hero = std::dynamic_pointer_cast<HeroCard>(owned)) {
      // The cast relies on an id belonging to one kind of card: whoever refreshes an owned hero
      // must pass a HeroCard.
      const HeroCard& newer = static_cast<const HeroCard&>(*card);
      hero->activeSkinID = newer.activeSkinID;
      hero->RefreshSkins(newer.skins);
    }
    return owned;
  }
  if (!card->active) {
    Replace(_allCardsNoActive, card);
    Replace(_allCardsUnavailable, card);
    return card;
  }
  Remove(_allCardsNoActive, card->id);
  Remove(_allCardsUnavailable, card->id);
  _allCards.push_back(card);
  // Cards won during a tutorial level are owned like others but not listed as new.
  if (!Singleton<TutorialModel>::Ref().IsTutorialLevel()) _addNewCards.push_back(card);
  return card;
}

CardModel::Card CardModel::Get(int id) const {
  return FindCard(_allCards, id);
}

CardModel::Card CardModel::Get(std::string_view uid) const {
  // ParseEquipCard and ParseItemCard set no uid, so an empty one could match such a card instead
  // of finding nothing.
  if (uid.empty()) return nullptr;
  const auto card =
      std::ranges::find(_allCards, uid, [](const Card& one) -> std::string_view { return one->uid; });
  return card == _allCards.end() ? nullptr : *card;
}

CardModel::Card CardModel::GetUnActive(int id) const {
  return FindCard(_allCardsNoActive, id);
}

CardModel::Card CardModel::GetUnActive2(int id) const {
  return FindCard(_allCardsNoActive2, id);
}

// Asks for the owned card first, then the released locked one, then the unreleased one, so the
// live object wins over a locked one.
CardModel::Card CardModel::GetBaseCard(int id) const {
  if (Card card = Get(id)) return card;
  if (Card card = GetUnActive(id)) return card;
  return GetUnActive2(id);
}

CardModel::Card CardModel::GetBaseCardByItemID(int itemID) const {
  const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(itemID);
  if (!item) return nullptr;
  // The parameter of a battle item is its skill; its card has its own number.
  return GetBaseCard(item->GetItemType() == ItemType::Battle ? itemID : item->para1);
}

CardModel::Card CardModel::GetAddNewCard(int id) const {
  return FindCard(_addNewCards, id);
}

// Points into _cardInfos, so don't keep it beyond Clear().
const Protocol::Card* CardModel::GetCardInfo(int id) const {
  const auto info = _cardInfos.find(id);
  return info == _cardInfos.end() ? nullptr : &info->second;
}

int CardModel::GetTotalCardLv() const {
  int total = 0;
  for (const Card& card : _allCards) total += card->lv;
  return total;
}

}  // namespace Game
