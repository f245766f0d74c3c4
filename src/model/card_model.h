#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/base_model.h"
#include "model/collection_cards.h"
#include "model/item_model.h"

namespace Protocol {
class Card;
class Equip;
class Role;
}  // namespace Protocol

namespace Game {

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

  /// The owned cards.
  const std::vector<Card>& Get() const { return allCards_; }
  Card Get(int id) const;                // owned
  Card Get(std::string_view uid) const;  // an owned hero
  Card GetUnActive(int id) const;        // released, not owned
  Card GetUnActive2(int id) const;       // not yet released
  /// Any of these.
  Card GetBaseCard(int id) const;
  /// The card that an item stands for.
  Card GetBaseCardByItemID(int itemID) const;
  /// A card that came since the login and that the player has not looked at.
  Card GetAddNewCard(int id) const;
  /// The server's record of a card's stars and victories; none when there is none.
  const Protocol::Card* GetCardInfo(int id) const;

  int GetTotalCardLv() const;
  bool CheckNeedCardTotalLevel(int level) const { return GetTotalCardLv() >= level; }

 private:
  std::map<int, Protocol::Card> cardInfos_;
  std::vector<Card> allCards_;
  std::vector<Card> addNewCards_;
  std::vector<Card> allCardsUnavailable_;  // heroes that are there but locked
  std::vector<Card> allCardsNoActive_;     // these, and what is released and not owned
  std::vector<Card> allCardsNoActive2_;    // what is not yet released
};

}  // namespace Game
