#pragma once

#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/base_model.h"
#include "model/cards/collection_cards.h"
#include "model/player/item_model.h"

namespace Protocol {
class Card;
class Equip;
class Role;
}  // namespace Protocol

namespace Game {

enum class HeroType;

/// The player's collection and, beside it, everything that could still join it: `Singleton<CardModel>`.
/// Whoever shows a card shares it: it outlives a new login.
class CardModel : public BaseModel {
 public:
  using CardItemType = Game::CardItemType;
  using BaseCard = Game::BaseCard;
  using HeroCard = Game::HeroCard;
  using EquipCard = Game::EquipCard;
  using ItemCard = Game::ItemCard;
  using Card = std::shared_ptr<BaseCard>;
  using Cards = std::vector<Card>;

  template <class T>
  using Repeated = google::protobuf::RepeatedPtrField<T>;

  CardModel();
  ~CardModel() override;

  // The login fills the model in this order. Records of cards that no table has are left out with a warning.
  void Clear();
  void InitCardInfos(const Repeated<Protocol::Card>& cards);
  /// Newer records of some of them.
  void ParseCardInfo(const Repeated<Protocol::Card>& cards);
  void InitHeroCards(const Repeated<Protocol::Role>& roles);
  void InitEquipCards(const Repeated<Protocol::Equip>& equips);
  void InitItemCards(const std::vector<const ItemModel::Item*>& items);
  /// Everything the player does not own; again whenever something may have been released.
  void InitUnActiveCardItem();

  // None when no table has the card.
  static Card ParseHeroCard(const Protocol::Role& role);
  static Card ParseEquipCard(const Protocol::Equip& equip);
  static Card ParseItemCard(const ItemModel::Item& item);
  /// Takes a card made from a newer record into the collection. Answers the one that stays there.
  Card Refresh(const Card& card);

  // Heroes as they are told after the login.
  void RefreshHeroCards(const Repeated<Protocol::Role>& roles);
  void RefreshEquipCards(const Repeated<Protocol::Equip>& equips);
  /// The card wears this special front from now on.
  void Bind(int itemID, int target);

  /// The owned cards.
  const Cards& Get() const { return allCards_; }
  Card Get(int id) const;                // owned
  Card Get(std::string_view uid) const;  // an owned hero
  Card GetUnActive(int id) const;        // released, not owned
  Card GetUnActive2(int id) const;       // not yet released
  const Cards& GetUnActive() const { return allCardsNoActive_; }
  /// Any of these.
  Card GetBaseCard(int id) const;
  /// The card that an item stands for.
  Card GetBaseCardByItemID(int itemID) const;
  /// The same, but only an owned one.
  Card GetActiveBaseCardByItemID(int itemID) const;
  int GetCardRarity(int itemID) const;
  int GetCardRarityByID(int id) const;
  std::string GetCardName(int id) const;

  int GetHeroCardNum() const { return GetTotalNumByCardItemType(CardItemType::HeroCard); }
  int GetTotalNumByCardItemType(CardItemType ty) const;
  int GetTotalSkinNum() const;  // without the heroes' first ones

  // Cards that came since the login and that the player has not looked at.
  Card GetAddNewCard(int id) const;
  int GetNewAddCardNum() const { return static_cast<int>(addNewCards_.size()); }
  bool RemoveNewAddCard(int id);
  /// Whether the player could better it now: a level, a talent or a special front.
  bool HasRedPoint(const BaseCard& card) const;
  int GetRedPointNum() const;
  /// The server's record of a card's stars and victories; none when there is none.
  const Protocol::Card* GetCardInfo(int id) const;

  // --- lists, in the order of the collection. A screen keeps the list of its key: the next query with the
  // same key fills it anew.
  using HeroTypes = std::vector<HeroType>;
  using CardItemTypes = std::vector<CardItemType>;
  /// `isFilterLineup`: without the cards of the current lineup. `needShowActive`: then those that the player
  /// does not own. Heroes of these classes, and all cards of these kinds.
  const Cards& Query(std::string_view queryKey, bool isFilterLineup, bool needShowActive,
                     const HeroTypes& heroTypes, const CardItemTypes& cardItemTypes);
  const Cards& Query(std::string_view queryKey, bool isFilterLineup, bool needShowActive,
                     const CardItemTypes& tys) {
    return Query(queryKey, isFilterLineup, needShowActive, {}, tys);
  }
  const Cards& Query(std::string_view queryKey, bool isFilterLineup, bool needShowActive,
                     const HeroTypes& tys) {
    return Query(queryKey, isFilterLineup, needShowActive, tys, {});
  }
  /// Of all classes and kinds.
  const Cards& Query(std::string_view queryKey, bool isFilterLineup, bool needShowActive);
  /// The cards that are not in the current lineup.
  static Cards QueryFilterLineup(const Cards& list);
  const Cards& AddQueryResult(std::string_view queryKey, std::initializer_list<const Cards*> lists);
  /// What the latest query with this key has found.
  const Cards& GetQueryResult(std::string_view queryKey) { return QueryResultCards_[std::string(queryKey)]; }
  void ClearQueryResult(std::string_view queryKey);
  /// Whether `a` comes before `b`.
  static bool SortFunc(const Card& a, const Card& b);
  /// The owned cards, sorted from now on.
  const Cards& GetWithSort();

  /// Of all owned cards together.
  int GetTotalCardLv() const;
  bool CheckNeedCardTotalLevel(int level) const { return GetTotalCardLv() >= level; }

 private:
  void RefreshTotalCardLv();

  std::map<int, Protocol::Card> cardInfos_;
  Cards allCards_;
  Cards addNewCards_;
  Cards allCardsUnavailable_;  // heroes that are there but locked
  Cards allCardsNoActive_;     // these, and what is released and not owned
  Cards allCardsNoActive2_;    // what is not yet released
  std::map<std::string, Cards, std::less<>> QueryResultCards_;
  int toldCardLv_ = 0;  // the total when it was last counted
};

}  // namespace Game
