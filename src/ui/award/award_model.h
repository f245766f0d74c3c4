#pragma once

#include <functional>
#include <memory>
#include <random>
#include <span>
#include <vector>

#include "config/item_tables.h"
#include "ui/award/new_card_activating_model.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class AwardResult;
class CAwardMsg;
}  // namespace Protocol

namespace Game {

struct CardDetail;

/// Awards as messages carry them: bare, or each with the record of the award table that it came from.
using Awards = google::protobuf::RepeatedPtrField<Protocol::CAwardMsg>;
using AwardResults = google::protobuf::RepeatedPtrField<Protocol::AwardResult>;

/// One awarded hero, equipment, battle item or talent stone.
struct AwardItem {
  int AwardId = 0;  // of the award table; 0: came without one
  int ItemId = 0;
  int ItemAddedNum = 0;
  int ItemNum = 0;  // held afterwards
  int Param = 0;    // the card
  ::Game::ItemType ItemType = ::Game::ItemType::None;
};

/// The same with its face, for the views of drawn cards.
struct AwardDetail : AwardItem {
  std::shared_ptr<const ::Game::CardDetail> CardDetail;
};

/// What a batch of awards shows. Made before the batch is written into the bag, since what is new is told by
/// the bag of before; filled once.
class AwardModel {
 public:
  AwardModel();
  void Init(const Protocol::CAwardMsg& award);
  void Init(const Awards& awards);
  void Init(const AwardResults& results);

  std::vector<CfgAwardItem> OriginBagItemList;   // every item once, with all that was gained of it
  std::vector<CfgAwardItem> OverviewItemList;    // those of them that the item table knows
  std::vector<CfgAwardItem> activatingItemList;  // those that need an activation screen
  std::vector<AwardItem> originItemList;         // cards, one for each message
  int minActivatingRarity = 1;                   // heroes below it are shown without one

  /// Whether the item needs no activation screen.
  bool CheckIfActivated(int itemID, int param, ItemType itemType) const;

  /// The faces of all awarded cards.
  std::vector<std::shared_ptr<const CardDetail>> CreateCardDetailList() const;
  /// `defaulSkin`: heroes in their first costume, not in the one they wear.
  std::vector<AwardDetail> CreateCardAwardDetailList(bool defaulSkin) const;

  std::vector<NewCardActivatingModel::CardPtr> CreateNewCardActivatingList() const;
  bool ExistsActivatingItem(int itemID) const;
  NewCardActivatingModel::CardPtr FindActivatingItem(int itemID) const;
  /// For views whose own reveal has served as the activation.
  void RemoveActivatedItem(int itemID);

  bool Exists(const std::function<bool(const CfgAwardItem&)>& match) const;  // of activatingItemList
  bool Exists(const std::function<bool(const AwardItem&)>& match) const;     // of originItemList

  /// The results that brought an item of one of these kinds.
  static AwardResults Filter(const AwardResults& awards, std::span<const ItemType> itemTypes);

  /// The list in another order. No element but the first ever comes last.
  template <class T>
  static std::vector<T> Random(const std::vector<T>& list) {
    std::vector<T> mixed;
    std::minstd_rand random(std::random_device{}());
    for (const T& one : list)
      mixed.insert(mixed.begin() + (mixed.empty() ? 0 : static_cast<long>(random() % mixed.size())), one);
    return mixed;
  }

 private:
  void Add(const Protocol::CAwardMsg& award, int awardId);
};

}  // namespace Game
