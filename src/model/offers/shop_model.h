#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "config/item_tables.h"
#include "foundation/base_model.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class GeneralShop;
class ShopData;
class response1741;
}  // namespace Protocol

namespace Game {

struct Cfg_FlashCard_JsonData;

enum class DrawType { Single = 1, Multi };

/// Everything for sale: the pools of the card draw and the shop with its lists of goods.
/// `Singleton<ShopModel>`.
///
/// Goods are shared: a tile or dialog may keep what it shows, while the next reply brings other goods.
class ShopModel : public BaseModel {
 public:
  enum class Type { Discount = 1, DrawCard, TimeLimitedAppearance, Collection };
  enum class ShopType { Discount, TimeLimitedAppearance, Card, Exchange, Collection, Currency };
  static constexpr int DAILY_FIRST_WIN_DRAW_ID = 16;  // the free pool

  struct ShopItem {
    virtual ~ShopItem() = default;
    virtual std::string ImagePath() const = 0;
    bool SellOut() const { return BuyCount >= BuyLimit; }
    bool Invalid() const;  // its time is over

    ShopModel::Type Type = ShopModel::Type::Discount;
    int ID = 0;
    int BuyCount = 0, BuyLimit = 0;
    int Priority = 0;     // highest first
    int64_t EndTime = 0;  // 0: stays
  };

  /// A featured card.
  struct DrawUpItem {
    int ID = 0;  // the card
    int ItemId = 0;
    std::string IconPath, TypeIconPath, RarityIconPath;
  };
  /// A pool of the card draw. What one draw costs, and what many do; id 0: nothing.
  struct DrawItem : ShopItem {
    bool IsTutorial() const { return CardPoolType == 1; }
    bool Available(DrawType drawType) const;  // enough draws are left
    /// How much comes in place of cards that the player has already, by award of that setting.
    static std::vector<int> GetConvertedAwardNum();
    // Pictures and words of its table row; empty without one.
    std::string ImagePath() const override;
    std::string TitleImagePath() const, ThemeImagePath() const, TipsImagePath() const,
        FeaturedImagePath() const;
    std::string Tips() const;

    int CardPoolType = 0;
    int ConsumeItemID = 0, ConsumeItemNum = 0;
    int MultiConsumeItemID = 0, MultiConsumeItemNum = 0;
    std::string ConsumeItemIconPath, MultiConsumeItemIconPath;
    int BuyItemId = 0, BuyItemPrice = 0;  // buys one that is missing
    std::vector<DrawUpItem> UpItems;
  };
  using DrawItemPtr = std::shared_ptr<const DrawItem>;

  /// A parcel of several things.
  struct DiscountItem : ShopItem {
    struct AwardItem {
      virtual ~AwardItem() = default;
      std::string Name() const;

      int ItemId = 0, ItemNum = 0;
      ::Game::ItemType ItemType = ::Game::ItemType::None;
      std::string IconPath;
    };
    /// A card or costume in it.
    struct CardAwardItem : AwardItem {
      int ID = 0;     // the card
      int Param = 0;  // the costume of heroes, else the card
      std::string TypeIconPath, RarityIconPath;
      std::string ExtensionField;  // picture of a costume
    };
    using Award = std::shared_ptr<const AwardItem>;

    std::string ImagePath() const override;

    int DiscountType = 0;
    int BuyType = 0;   // see CurrencyOfOffer
    int BuyParam = 0;  // the recharge, or the price
    int Rate = 0;      // "worth n times the price"
    std::vector<Award> Awards;
  };
  using DiscountItemPtr = std::shared_ptr<const DiscountItem>;

  /// One of the cards, looks or things to exchange.
  struct CollectingItem {
    bool Available() const { return BuyTimesLimit < 1 || BuyTimes < BuyTimesLimit; }
    bool OwnItem() const;
    bool IsLocked() const;  // for holders of the paid season ticket
    std::string Name() const;
    std::string SubTitle() const;  // whose front or costume it is

    int Id = 0;
    int ItemId = 0, ItemNum = 0;
    ::Game::ItemType ItemType = ::Game::ItemType::None;
    int Param = 0;
    std::string IconPath;
    int ConsumeId = 0, Price = 0;
    std::string ConsumeIconPath;
    std::string ExtensionField;  // a second picture of fronts; a text's key for costumes
    bool Sellout = false;
    int BuyTimesLimit = 0, BuyTimes = 0;  // limit 0: none
    int CheckItemType = 0;                // gone once the player has all of this kind
    bool Locked = false;
  };
  using CollectingItemPtr = std::shared_ptr<const CollectingItem>;

  /// Times are when the goods change, in seconds of the server's clock; 0: not told yet.
  struct GeneralShop {
    bool ContainsFirstRecharge(int rechargeItemId) const;
    CollectingItemPtr FindCardItem(int id) const, FindExchangeItem(int id) const;
    DiscountItemPtr FindDiscountItem(int id) const;
    DiscountItemPtr FreeItem() const;  // none: its type is that of looks, which are sold elsewhere
    bool Exists(ShopType shopType) const;
    bool ExistsFreeCard() const;
    static bool IsUnActive(int consumeId);
    bool DiscountExpired() const, CardExpired() const, CollectionExpired() const,
        TimeLimitedAppearanceExpired() const, ExchangeExpired() const;

    int64_t NextFreshTime = 0, TimeLimitedNextFreshTime = 0, CollectionNextFreshTime = 0,
            ExchangeNextFreshTime = 0;
    std::vector<int> FirstRechargeIds;  // recharges made before
    std::vector<CollectingItemPtr> CardItems, TimeLimitedAppearanceItems, CollectingItems, ExchangeItems;
    std::vector<DiscountItemPtr> DiscountItems;
  };

  template <class T>
  using Repeated = google::protobuf::RepeatedPtrField<T>;

  // --- card draws
  void Init(const Repeated<Protocol::ShopData>& drawCards);
  void ParseDrawCardTimes(int num) { DrawCardTimes = num; }
  int Count() const { return static_cast<int>(drawItems_.size()); }
  DrawItemPtr GetDrawItemAtIndex(int index) const;
  DrawItemPtr GetDrawItemById(int id) const;
  int GetShopItemIndex(int drawShopId) const;  // 0 below 1, -1: not there
  bool Exists(int id) const { return GetDrawItemById(id) != nullptr; }
  /// False: no such pool. `left` is the pool while it is on sale.
  bool Update(const Protocol::ShopData* shopData, Type type, DrawItemPtr& left);
  void RemoveAllInvalid();
  void SortDrawItems();
  int DrawCardTimes = 0;  // draws that the player has made

  // --- the shop
  const GeneralShop& Shop() const { return shop_; }
  const GeneralShop& Parse(const Protocol::response1741& reply);
  bool Update(const Protocol::ShopData* shopData, Type type);
  /// After a purchase; none when the shop has no such goods.
  CollectingItemPtr SetSellCompleted(int shopId, int buyTimes);
  void AddRecharge(int id);
  bool ExistsFree() const { return shop_.ExistsFreeCard(); }
  static bool IsDayFreeDiscount() { return false; }
  int GetTimeLimitedAppearanceRedPointNum() const;
  int GetCollectShopRedPointNum() const;
  /// False: the player has everything of this kind.
  static bool CheckItem(int shopId);
  static void GetFlashCardIconPath(const Cfg_FlashCard_JsonData* row, std::string& icon,
                                   std::string& related);
  static DiscountItem::Award FormatDiscountAwardItem(int itemId, int itemNum);

  /// Recharges by the tile that sells them, and back.
  static int RechargeID(int id) { return id; }
  static int RechargeItemID(int rechargeId) { return rechargeId % 1000; }

  void Clear();

 private:
  std::vector<std::shared_ptr<DrawItem>> drawItems_;
  GeneralShop shop_;
};

/// What a purchase dialog shows.
struct BuyInfoModel {
  ItemType Type = ItemType::None;
  int ItemID = 0, Param = 0;
  std::string Name, SubTitle, Description, IconPath;
  int ConsumeID = 0, ConsumeNum = 0;
  std::string ConsumeIconPath;
  std::string ExtensionField;  // a second picture of fronts; the price of what is paid with money
};
using BuyInfoPtr = std::shared_ptr<const BuyInfoModel>;

/// A collectable with two prices.
struct BuyOptionsModel {
  int Type = 0;  // a CollectingType
  int ItemID = 0;
  std::string Name, IconPath;
  int ConsumeID1 = 0, ConsumeNum1 = 0, ConsumeID2 = 0, ConsumeNum2 = 0;
  std::string ConsumeIconPath;  // of the second
};

}  // namespace Game
