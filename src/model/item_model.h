#pragma once

#include <deque>
#include <vector>

#include "foundation/base_model.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class AwardMsg;
class BagItem;
class CAwardMsg;
class ConvertMsg;
}  // namespace Protocol

namespace Game {

struct Cfg_Item_JsonData;

/// The player's bag, currencies included: `Singleton<ItemModel>`.
class ItemModel : public BaseModel {
 public:
  /// So many of one item. Stays valid until the next login.
  struct Item {
    Item(int id, int num, int flashCard);
    int id = 0;
    int num = 0;
    int flashCard = 0;                       // item id of the special front that these battle items wear
    const Cfg_Item_JsonData* cfg = nullptr;  // none when the table lacks it
  };

  /// At login; battle items become cards.
  void InitItems(const google::protobuf::RepeatedPtrField<Protocol::BagItem>& bagItems);

  // Awards tell how much the player now holds. Heroes and equipment in them go to the collection.
  void ParseAwards(const google::protobuf::RepeatedPtrField<Protocol::CAwardMsg>& awards);
  void ParseAward(const Protocol::CAwardMsg& award);
  void ParseAward(const Protocol::ConvertMsg& convert);
  void ParseAward(const Protocol::AwardMsg& award);

  /// In the order in which they came.
  const std::deque<Item>& items() const { return items_; }
  /// None when the player has never held it. What is used up stays with the number 0.
  const Item* GetItem(int id) const;
  /// `includeRelatedItem`: also a skin or hero that the player owns without holding its item.
  bool Contains(int itemID, bool includeRelatedItem) const;
  /// Whether the player can pay so many. Nothing to pay is always enough.
  bool IsEnough(int itemId, int costNum) const;

  int GetMyCoin() const;
  int GetMyDiamond() const;
  int GetMyArenaTick() const;

 private:
  int Count(int id) const;
  void Refresh(const Item& received);

  std::deque<Item> items_;  // never moves one
};

}  // namespace Game
