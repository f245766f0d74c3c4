/*
 * Holds the player's collection and the cards he does not own, and answers lookups, sorted lists
 * and red points from them. At login the model is cleared, then filled with star records, heroes
 * and equipment; the cards not owned come last, because they are found by leaving out what is
 * already there. Later records are parsed into fresh cards and passed to Refresh, which updates an
 * owned card in place, so everyone sharing it sees the change. Query results are kept per key and
 * handed out by reference, so they are emptied but not removed.
 */
#include "model/cards/card_model.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <tuple>
#include <utility>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/cards/card_detail_model.h"
#include "model/cards/flash_card_model.h"
#include "model/cards/talent_model.h"
#include "model/cards/team_lineup_model.h"
#include "model/player/tutorial_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "publisher/sdk_manager.h"

namespace Game {

// Runs while the program's static objects are set up and gives the talent table a way to ask for a
// hero's level row. CardModel itself is reached only when the table asks; an id that is no known
// hero gives null.
static const bool kTellsLevels = [] {
  Cfg_HeroTalent_JsonData::LevelReached = [](int hero) {
    const auto card = std::dynamic_pointer_cast<HeroCard>(Singleton<CardModel>::Ref().GetBaseCard(hero));
    return card ? card->cfgLvUp : nullptr;
  };
  return true;
}();
static const AtLogin kClearCardModel("CardModel.Clear", [](const Protocol::response1002&) {
  Singleton<CardModel>::Ref().Clear();
});
static const AtLogin kInfos("CardModel.InitCardInfos", [](const Protocol::response1002& reply) {
  Singleton<CardModel>::Ref().InitCardInfos(reply.pyr().cards());
});
static const AtLogin kHeroes("CardModel.InitHeroCards", [](const Protocol::response1002& reply) {
  Singleton<CardModel>::Ref().InitHeroCards(reply.pyr().roles());
});
static const AtLogin kEquips("CardModel.InitEquipCards", [](const Protocol::response1002& reply) {
  Singleton<CardModel>::Ref().InitEquipCards(reply.pyr().equips());
});
// Has to follow the heroes and equipment: whatever Get does not find by then is listed as not
// owned.
static const AtLogin kUnActive("CardModel.InitUnActiveCardItem", [](const Protocol::response1002&) {
  Singleton<CardModel>::Ref().InitUnActiveCardItem();
});

namespace {

using Cards = CardModel::Cards;

// Goes by id alone, whatever the kind of card, so heroes, equipment and battle items must not
// share ids. The lists must not hold null pointers, which is why the callers check each parsed
// card before storing it.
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

template <class T>
bool Has(const std::vector<T>& list, const T& one) {
  return std::ranges::find(list, one) != list.end();
}

Cards Sorted(const Cards& cards, const std::function<bool(const BaseCard&)>& passes) {
  Cards found;
  std::ranges::copy_if(cards, std::back_inserter(found),
                       [&](const CardModel::Card& card) { return passes(*card); });
  std::ranges::sort(found, CardModel::SortFunc);
  return found;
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
  for (auto& [key, cards] : QueryResultCards_) cards.clear();  // screens may still hold them
}

void CardModel::InitCardInfos(const Repeated<Protocol::Card>& cards) {
  // emplace keeps the first record if an id comes twice; ParseCardInfo, for newer records,
  // overwrites instead.
  for (const Protocol::Card& card : cards) cardInfos_.emplace(card.cardid(), card);
}

void CardModel::ParseCardInfo(const Repeated<Protocol::Card>& cards) {
  for (const Protocol::Card& card : cards) {
    // Must come before the record is overwritten: GetCardInfo points into the map, so afterwards
    // old and new stars would be equal and nothing would count as unlocked.
    CardDetailModel::CheckUnlock(GetCardInfo(card.cardid()), card);
    cardInfos_.insert_or_assign(card.cardid(), card);
  }
}

void CardModel::InitHeroCards(const Repeated<Protocol::Role>& roles) {
  // Locked heroes are set aside here, and InitUnActiveCardItem later lists them among the cards
  // not owned.
  for (const Protocol::Role& role : roles)
    if (Card card = ParseHeroCard(role)) (card->active ? allCards_ : allCardsUnavailable_).push_back(card);
}

void CardModel::InitEquipCards(const Repeated<Protocol::Equip>& equips) {
  for (const Protocol::Equip& equip : equips)
    if (Card card = ParseEquipCard(equip)) allCards_.push_back(card);
  // Counted once heroes and equipment are both in, not after each card.
  RefreshTotalCardLv();
}

void CardModel::InitItemCards(const std::vector<const ItemModel::Item*>& items) {
  for (const ItemModel::Item* item : items)
    if (Card card = ParseItemCard(*item)) allCards_.push_back(card);
}

void CardModel::InitUnActiveCardItem() {
  allCardsNoActive_.clear();
  allCardsNoActive2_.clear();
  const TimeTools& clock = Singleton<TimeTools>::Ref();
  const auto add = [&](const Card& card, bool in_game, int64_t begin_date) {
    // A card that is in the game but begins tomorrow goes to the second list and moves to the
    // first when this runs again after that date.
    const bool released = in_game && clock.IsEqualOrGreaterThan(begin_date);
    (released ? allCardsNoActive_ : allCardsNoActive2_).push_back(card);
  };
  for (const auto& [id, hero] : Cfg_Hero_JsonReader::DataInFile()) {
    if (Get(id)) continue;
    // A locked hero keeps the object made from the player's record, with its uid and skins, and
    // skips the release check. A new HeroCard from the table would lose that data.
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
  card->ResetSkins();
  for (const int skin : role.skins()) card->RefreshSkin(skin, CollectingStatus::Activated);
  // Set last, because the worn skin may also be among role.skins(), and the loop would then mark
  // it as merely Activated after this.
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

// An owned card keeps its object and takes over level, copies, victories and, for heroes, skins;
// its other fields stay as they were. The result is then the stored card, not the one passed in,
// so callers should go on with the result.
CardModel::Card CardModel::Refresh(const Card& card) {
  if (!card) return nullptr;
  if (const Card owned = Get(card->id)) {
    owned->Refresh(card->lv, card->num);
    owned->arenaWinCount = card->arenaWinCount;
    owned->peakWinCount = card->peakWinCount;
    if (const auto hero = std::dynamic_pointer_cast<HeroCard>(owned)) {
      // The cast is unchecked and relies on the same id meaning the same kind of card.
      const HeroCard& newer = static_cast<const HeroCard&>(*card);
      hero->activeSkinID = newer.activeSkinID;
      hero->RefreshSkins(newer.skins);
    }
    RefreshTotalCardLv();
    return owned;
  }
  // Taken out of both lists first, so that a hero who is unlocked leaves them and one who stays
  // locked is not listed twice.
  Remove(allCardsNoActive_, card->id);
  Remove(allCardsUnavailable_, card->id);
  if (!card->active) {  // he may have a costume before the hero
    allCardsNoActive_.push_back(card);
    // This second list lets InitUnActiveCardItem find him again when it rebuilds the first.
    allCardsUnavailable_.push_back(card);
    return card;
  }
  allCards_.push_back(card);
  RefreshTotalCardLv();
  // Cards gained in the tutorial are owned and count towards the total level, but are neither
  // reported nor listed as new.
  if (Singleton<TutorialModel>::Ref().IsTutorialLevel()) return card;
  if (card->ty == CardItemType::EquipCard) SDKManager::AddSDKEvents("reportUnlockItem");
  addNewCards_.push_back(card);
  return card;
}

void CardModel::RefreshHeroCards(const Repeated<Protocol::Role>& roles) {
  for (const Protocol::Role& role : roles) Refresh(ParseHeroCard(role));
}

void CardModel::RefreshEquipCards(const Repeated<Protocol::Equip>& equips) {
  for (const Protocol::Equip& equip : equips) Refresh(ParseEquipCard(equip));
}

void CardModel::Bind(int itemID, int target) {
  // Also reaches cards that are not owned, since GetBaseCard looks through those lists too.
  if (const Card card = GetBaseCard(target)) card->flashCard = itemID;
}

void CardModel::RefreshTotalCardLv() {
  // Stores the new total and keeps the old one for comparison. From 95 to 120, a milestone of 100
  // is reached; from 100 to 120 it is not reached again. Passing several at once sends one event,
  // with the total itself.
  const int before = std::exchange(toldCardLv_, GetTotalCardLv());
  const auto reached = [&](int milestone) { return before < milestone && milestone <= toldCardLv_; };
  if (std::ranges::any_of(LoadConfigMgr::GetGlobalInts("cardsLevel"), reached))
    SDKManager::AddSDKEvents("reportCardLevel", static_cast<float>(toldCardLv_));
}

CardModel::Card CardModel::Get(int id) const {
  return FindCard(allCards_, id);
}

CardModel::Card CardModel::Get(std::string_view uid) const {
  // Equipment and item cards are made without a uid, so an empty one would match the first of
  // them.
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
  // Owned cards come first, so a card that also stands in another list is answered with the
  // player's own.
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

CardModel::Card CardModel::GetActiveBaseCardByItemID(int itemID) const {
  const Card card = GetBaseCardByItemID(itemID);
  // The first lookup may give a card that is not owned; the second, by its id, keeps only owned
  // ones.
  return card ? Get(card->id) : nullptr;
}

int CardModel::GetCardRarity(int itemID) const {
  const Card card = GetBaseCardByItemID(itemID);
  return card ? card->rare : 0;
}

int CardModel::GetCardRarityByID(int id) const {
  const Card card = GetBaseCard(id);
  return card ? card->rare : 0;
}

std::string CardModel::GetCardName(int id) const {
  const Card card = GetBaseCard(id);
  // cfg is read unchecked, as ParseHeroCard turns away heroes without a table row. Equipment may
  // lack its item row and then has an empty name.
  if (const auto* hero = dynamic_cast<const HeroCard*>(card.get())) return hero->cfg->hero_name();
  if (const auto* equip = dynamic_cast<const EquipCard*>(card.get()))
    return equip->cfgItem ? equip->cfgItem->itemName() : "";
  if (const auto* item = dynamic_cast<const ItemCard*>(card.get())) return item->cfg->itemName();
  return {};
}

int CardModel::GetTotalNumByCardItemType(CardItemType ty) const {
  return static_cast<int>(std::ranges::count(allCards_, ty, [](const Card& card) { return card->ty; }));
}

int CardModel::GetTotalSkinNum() const {
  int total = 0;
  for (const Card& card : allCards_)
    if (const auto* hero = dynamic_cast<const HeroCard*>(card.get())) total += hero->OwnSkinNum();
  return total;
}

CardModel::Card CardModel::GetAddNewCard(int id) const {
  return FindCard(addNewCards_, id);
}

bool CardModel::RemoveNewAddCard(int id) {
  // True only if the card was marked as new, so a second call for the same id answers false.
  if (!GetAddNewCard(id)) return false;
  Remove(addNewCards_, id);
  return true;
}

bool CardModel::HasRedPoint(const BaseCard& card) const {
  if (const auto* hero = dynamic_cast<const HeroCard*>(&card)) {
    const Cfg_HeroLvUp_JsonData* level = hero->cfgLvUp;
    const ItemModel& bag = Singleton<ItemModel>::Ref();
    // A level counts only if both costs can be paid and the total level suffices. Without a level
    // row only talents and special fronts can give a point.
    if (level && bag.CheckItemConsume(level->consumeId1, level->consumeNum1) &&
        bag.CheckItemConsume(level->consumeId2, level->consumeNum2) &&
        CheckNeedCardTotalLevel(level->needCardTotalLevel))
      return true;
    if (Singleton<TalentModel>::Ref().GetHeroUnlockableTalentNum(card.id) > 0) return true;
  }
  return FlashCardModel::GetUnlockableFlashCardNum(card.id) > 0;
}

int CardModel::GetRedPointNum() const {
  return static_cast<int>(
      std::ranges::count_if(allCards_, [&](const Card& card) { return HasRedPoint(*card); }));
}

const CardModel::Cards& CardModel::Query(std::string_view queryKey, bool isFilterLineup, bool needShowActive,
                                         const HeroTypes& heroTypes, const CardItemTypes& cardItemTypes) {
  const auto passes = [&](const BaseCard& card) {
    // The two filters add up: one class together with EquipCard gives the heroes of that class and
    // all equipment. With both empty nothing passes.
    return Has(cardItemTypes, card.ty) ||
           (card.ty == CardItemType::HeroCard && Has(heroTypes, static_cast<HeroType>(card.colorTy)));
  };
  Cards owned = Sorted(allCards_, passes);
  if (isFilterLineup) owned = QueryFilterLineup(owned);
  const Cards others = needShowActive ? Sorted(allCardsNoActive_, passes) : Cards();
  // The two parts are sorted separately, so cards not owned follow all owned ones. The lineup
  // filter has touched only the owned part.
  return AddQueryResult(queryKey, {&owned, &others});
}

const CardModel::Cards& CardModel::Query(std::string_view queryKey, bool isFilterLineup,
                                         bool needShowActive) {
  using enum CardItemType;
  // These names are the enumerators here, not the class aliases spelled alike, because of the
  // using enum above.
  return Query(queryKey, isFilterLineup, needShowActive, CardItemTypes{HeroCard, EquipCard, ItemCard});
}

CardModel::Cards CardModel::QueryFilterLineup(const Cards& list) {
  const TeamLineupModel& lineups = Singleton<TeamLineupModel>::Ref();
  const std::vector<int> ids = lineups.GetTeamLineupBaseCardIDs();
  const std::vector<std::string> uids = lineups.GetTeamLineupBaseCardUIDs();
  Cards others;
  // Being in the lineup by either id or uid is enough to leave a card out.
  std::ranges::copy_if(list, std::back_inserter(others),
                       [&](const Card& card) { return !Has(ids, card->id) && !Has(uids, card->uid); });
  return others;
}

const CardModel::Cards& CardModel::AddQueryResult(std::string_view queryKey,
                                                  std::initializer_list<const Cards*> lists) {
  // Entries of a std::map stay in place when others are added, so references handed out for other
  // keys remain valid. The lists passed in must not include this key's own result, which is
  // cleared before copying.
  Cards& result = QueryResultCards_[std::string(queryKey)];
  result.clear();
  for (const Cards* list : lists) result.insert(result.end(), list->begin(), list->end());
  return result;
}

void CardModel::ClearQueryResult(std::string_view queryKey) {
  if (const auto result = QueryResultCards_.find(queryKey); result != QueryResultCards_.end())
    result->second.clear();
}

bool CardModel::SortFunc(const Card& a, const Card& b) {
  const auto order = [](const BaseCard& card) {
    // Level and rarity are negated to put high values first: within one kind and class, level 9
    // comes before level 7, and at equal levels rarity 3 before 1. The id settles ties, so the
    // order does not depend on how the cards stood before.
    return std::tuple(card.ty, card.colorTy, -card.lv, -card.rare, card.id);
  };
  return order(*a) < order(*b);
}

const CardModel::Cards& CardModel::GetWithSort() {
  // Reorders the collection itself, so positions or iterators taken from Get() no longer point to
  // the same cards. Cards added later stand at the end until the next call.
  std::ranges::sort(allCards_, SortFunc);
  return allCards_;
}

const Protocol::Card* CardModel::GetCardInfo(int id) const {
  const auto info = cardInfos_.find(id);
  // Points into the map: a newer record for the same id overwrites what it points to, and Clear
  // makes it invalid.
  return info == cardInfos_.end() ? nullptr : &info->second;
}

int CardModel::GetTotalCardLv() const {
  int total = 0;
  // Summed afresh on each call, so level requirements follow the cards at once; toldCardLv_ serves
  // only to notice milestones.
  for (const Card& card : allCards_) total += card->lv;
  return total;
}

}  // namespace Game
