#pragma once

#include <deque>
#include <map>
#include <optional>
#include <vector>

#include "foundation/base_model.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class AwardMsg;
class ItemRecord;
class BagItem;
class CAwardMsg;
class ConvertMsg;
}  // namespace Protocol

namespace Game {

enum class ItemType;
struct BaseCard;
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
  /// The copies that the card's next level costs.
  const Item* GetItem(const BaseCard& card) const;
  int GetNum(int id) const;  // 0 without one
  /// `includeRelatedItem`: also a skin or hero that the player owns without holding its item.
  bool Contains(int itemID, bool includeRelatedItem) const;
  /// Whether the player can pay so many. Nothing to pay is always enough.
  bool IsEnough(int itemId, int costNum) const;
  /// The same for a price of a level: -1 means that there is no next one.
  bool CheckItemConsume(int consumeId, int consumeNum) const;

  /// What the player may choose from when he opens such an item; none for other items. `itemNum` -1: each
  /// choice comes as the table says, else it depends on how many are opened.
  std::optional<google::protobuf::RepeatedPtrField<Protocol::ItemRecord>> GetTargetedItems(int itemId,
                                                                                           int itemNum) const;

  // By kind, each thing counting once however many of it there are.
  std::vector<int> GetOwnedItemList(ItemType itemType) const;  // what the items stand for
  int GetTotalNumByItemType(ItemType itemType) const;
  /// As achievements count: cards, skins and fronts too. `rare`: whose fronts.
  int GetOwnedItemTypeTotalNum(ItemType itemType, int rare) const;

  // What has come since the login and was not looked at.
  int GetNewAddItemNum(ItemType type) const;
  int GetNewFlashCardNum(int cardID) const;
  bool ExistsNewAddItem(int id) const;
  void RemoveNewAddCard(ItemType type, int id);

  int GetMyCoin() const;
  int GetMyDiamond() const;
  int GetMyArenaTick() const;

 private:
  void Refresh(const Item& received);

  std::deque<Item> items_;  // never moves one
  std::map<ItemType, std::vector<const Item*>> addNewItems_;
};

}  // namespace Game
