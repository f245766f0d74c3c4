#pragma once

#include <functional>
#include <string>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/cards/card_events.h"
#include "model/offers/shop_model.h"
#include "model/offers/task_events.h"
#include "shop/discount_item.h"
#include "ui/tiles/common_card_item.h"

// The tiles of cards, of things for the wardrobe, and of what is exchanged. A tap asks first, then buys what
// was seen when it was tapped.

namespace Game {

/// The goods are kept for holders of the season ticket: asks whether he wants to see it.
void OfferTicket(engine::Owner asks);

/// A card, a box, tickets or applause in the card shop.
class UIShopCardItem : public engine::Component {
 public:
  void SetItem(ShopModel::CollectingItemPtr goods);
  const ShopModel::CollectingItemPtr& Item() const { return goods_; }
  bool IsNew() const;
  void OnBuyClicked();
  void OnLongClickEvent();
  void OnBuySucceeded();
  void OnWarOrderPaid();

  void Awake() override;
  void OnDestroy() override;

  CurrencyNotEnough CurrencyNotEnoughEvent;

 private:
  void Reset();
  void Fill();
  void ShowCard();
  void ShowPrice();
  /// Subscribers pay less for what they choose themselves.
  int PriceToPay() const;
  void SetSellout(bool soldOut);
  void Buy(const ShopModel::CollectingItem& goods, int price);

  ShopModel::CollectingItemPtr goods_;
  engine::Ref<CommonCardItem> card_;
  int discount_ = 100;  // percent that subscribers pay

  engine::Color DisabledColor{0.55f, 0.55f, 0.55f, 1}, DisabledTextColor{0.55f, 0.55f, 0.55f, 1};
  engine::Ref<engine::Object> Background, CardTrans, CardNumStyle, FreeObj, LockedObj, DisabledMask,
      SelloutObj, NewObj;
  engine::Ref<engine::Image> Icon, CardNumStyleImg;
  engine::Ref<engine::Text> Name, CardNum, Num, Price, ListedPrice;

  DESCRIBE(UIShopCardItem, engine::Component,
           FIELDS(DisabledColor, DisabledTextColor, Background, CardTrans, CardNumStyle, FreeObj, LockedObj,
                  DisabledMask, SelloutObj, NewObj, Icon, CardNumStyleImg, Name, CardNum, Num, Price,
                  ListedPrice),
           METHODS(OnBuyClicked, OnLongClickEvent),
           EVENTS(OnWarOrderPaid, kWarOrderPaid, ShowCard, kCardUpgraded, ShowPrice, kActivitiesChanged))
};

/// A costume, card back, frame, front or keepsake.
class UIShopCollectingItem : public engine::Component {
 public:
  void SetItem(ShopModel::CollectingItemPtr goods);
  const ShopModel::CollectingItemPtr& Item() const { return goods_; }
  bool IsNew() const;
  void OnBuyClicked();

  ShopModel::ShopType Type = ShopModel::ShopType::Collection;
  CurrencyNotEnough CurrencyNotEnoughEvent;
  std::function<void(int)> OnBuyConfirmedEvent;  // sends the request

 private:
  void Reset();
  void Fill();
  void ShowMissingHero();
  std::string SubTitle() const;
  void Buy(int id, int consumeId, int price);

  ShopModel::CollectingItemPtr goods_;

  engine::Ref<engine::Image> Icon, RelatedIcon, ConsumeIcon;
  engine::Ref<engine::Text> Name, TypeTxt, Tips, Price;
  engine::Ref<engine::Object> CollectingTypeObj, RelatedObj, TipsObj, NewObj;

  DESCRIBE(UIShopCollectingItem, engine::Component,
           FIELDS(Icon, RelatedIcon, ConsumeIcon, Name, TypeTxt, Tips, Price, CollectingTypeObj, RelatedObj,
                  TipsObj, NewObj),
           METHODS(OnBuyClicked), EVENTS(ShowMissingHero, kCardGained))
};

/// Something for dust, scraps or any other currency.
class UIShopExchangeItem : public engine::Component {
 public:
  void SetItem(ShopModel::CollectingItemPtr goods);
  const ShopModel::CollectingItemPtr& Item() const { return goods_; }
  bool IsNew() const;
  void OnBuyClicked();
  void OnLongClickEvent();
  void OnBuySucceeded(int buyCount);

 private:
  void Reset();
  void Fill();
  void ShowLeft();
  static void Buy(engine::Owner owner, const ShopModel::CollectingItem& goods);

  ShopModel::CollectingItemPtr goods_;

  engine::Ref<engine::Image> Icon, ConsumeIcon;
  engine::Ref<engine::Text> Name, Num, LeftCount, Price;
  engine::Ref<engine::Object> CurrencyObj, SelloutObj, DisabledMask, NewObj;
  engine::Ref<engine::Object> Frame;  // around pictures of cards; all others have no ground

  DESCRIBE(UIShopExchangeItem, engine::Component,
           FIELDS(Icon, ConsumeIcon, Name, Num, LeftCount, Price, CurrencyObj, SelloutObj, DisabledMask,
                  NewObj, Frame),
           METHODS(OnBuyClicked, OnLongClickEvent))
};

}  // namespace Game
