#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "model/offers/shop_model.h"
#include "ui/stack/bundle.h"

namespace Game {

class CommonCardItem;
class UICommonItem;

/// Asks the screen for more of a currency: its item.
using CurrencyNotEnough = std::function<void(int)>;

/// What is shown by its icon and not as a card: currencies, boxes, draw tickets.
bool IsPlainGoods(ItemType type, int item);
/// A card as the shop shows it: the goods, not the player's own copy.
void ShowGoods(CommonCardItem& card, int item, ItemType type);
/// A card in a parcel; none when it cannot be made. A tap tells more about it.
UICommonItem* MakeCardAward(const ShopModel::DiscountItem::CardAwardItem& award, engine::Object& parent,
                            float scale);

/// None when it isn't open.
engine::Object* OpenShop();
void TellNewGoods();

/// What a purchase dialog runs: the tile that asks buys. After a battle, to try the goods out, it is gone,
/// and the one that shows them by then buys.
template <class Tile>
Action BoughtThrough(Tile* asks, std::function<bool(const Tile&)> shows, std::function<void(Tile&)> buy) {
  return [asks = engine::Ref<Tile>(asks), shows = std::move(shows), buy = std::move(buy)] {
    if (asks) return buy(*asks);
    if (engine::Object* shop = OpenShop())
      for (Tile* tile : shop->GetAllBelow<Tile>())
        if (shows(*tile)) return buy(*tile);
    TellNewGoods();
  };
}

/// Coins, tickets or a box in a parcel.
class UIShopDiscountAwardItem : public engine::Component {
 public:
  static UIShopDiscountAwardItem* Make(const ShopModel::DiscountItem::AwardItem& award,
                                       engine::Object& parent);
  void SetAward(const ShopModel::DiscountItem::AwardItem& award);

 private:
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Text> Num, Name;
  DESCRIBE(UIShopDiscountAwardItem, engine::Component, FIELDS(Icon, Num, Name))
};

/// A costume in a parcel.
class UIShopDiscountSkinItem : public engine::Component {
 public:
  void SetAward(const ShopModel::DiscountItem::CardAwardItem& award);

 private:
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Text> Name;
  DESCRIBE(UIShopDiscountSkinItem, engine::Component, FIELDS(Icon, Name))
};

/// One parcel, for money, diamonds, coins or nothing.
class UIShopGiftItem : public engine::Component {
 public:
  void SetDiscount(ShopModel::DiscountItemPtr gift);
  const ShopModel::DiscountItemPtr& discount() const { return discount_; }
  void OnBuyClicked();

  CurrencyNotEnough CurrencyNotEnoughEvent;

 protected:
  virtual void Reset();
  virtual void RefreshUI();
  virtual void SetCurrency();

  ShopModel::DiscountItemPtr discount_;  // none: nothing to show

 private:
  BuyInfoPtr CreateBuyInfoModel() const;
  void Buy(const ShopModel::DiscountItem& gift);

  engine::Ref<engine::Text> Name, CurrencyNum;
  engine::Ref<engine::Image> Img, CurrencyIcon;
  engine::Ref<engine::Button> BuyButton;

  DESCRIBE(UIShopGiftItem, engine::Component, FIELDS(Name, Img, CurrencyIcon, CurrencyNum, BuyButton),
           METHODS(OnBuyClicked))
};

/// The same with its contents, its last day and what it saves.
class UIGeneralShopDiscountItem : public UIShopGiftItem {
 public:
  /// Once the parcel's time is over everybody is told, once for each parcel.
  void DoCountDown();
  bool IsNew() const;

 protected:
  void Reset() override;
  void RefreshUI() override;

 private:
  void ShowContents();
  void SetNewTag();

  std::vector<engine::Ref<engine::Object>> contents_;
  std::weak_ptr<const ShopModel::DiscountItem> announced_;  // the parcel whose end was told last

  std::vector<float> AwardLayoutTopPadding{0, 0};  // above plain things: with cards, with costumes only
  float CardAwardScale = 1.32f;
  engine::Ref<engine::Object> ExpireDateObj, AwardLayout, AwardItemTrans, RateObj, NewObj;
  engine::Ref<engine::Text> CountDownTimeTxt, RateTxt;
  engine::Ref<engine::LayoutGroup> AwardLayoutGroup;

  DESCRIBE(UIGeneralShopDiscountItem, UIShopGiftItem,
           FIELDS(AwardLayoutTopPadding, CardAwardScale, ExpireDateObj, AwardLayout, AwardItemTrans, RateObj,
                  NewObj, CountDownTimeTxt, RateTxt, AwardLayoutGroup))
};

}  // namespace Game
