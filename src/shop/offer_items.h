#pragma once

#include <memory>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/offers/shop_events.h"
#include "model/offers/shop_model.h"
#include "model/offers/task_events.h"
#include "model/player/player_events.h"
#include "shop/discount_item.h"

// Three things that are always for sale.

namespace Game {

/// Zest for diamonds.
class UIShopCheeseItem : public engine::Component {
 public:
  static constexpr const char *BUY_NUM_CONFIG_FIELD = "cheeseBuyNum", *PRICE_CONFIG_FIELD = "cheesePrice";

  void Awake() override;
  void OnBuyClicked();
  /// `withTips`: asks for more diamonds when there are too few.
  bool IsEnough(bool withTips) const;

  CurrencyNotEnough CurrencyNotEnoughEvent;

 private:
  int price_ = 0;
  engine::Ref<engine::Text> Title, Price;

  DESCRIBE(UIShopCheeseItem, engine::Component, FIELDS(Title, Price), METHODS(OnBuyClicked))
};

/// The subscription: thirty days of gifts.
class UIShopMagicLimbecItem : public engine::Component {
 public:
  void Start() override;
  void OnBuyClicked();
  /// Its end may be another one.
  void Refresh();

 private:
  void ResetSubExpires();
  void SetBuyInfo();
  static bool CheckEnable();

  std::shared_ptr<BuyInfoModel> info_;
  bool isEnabled_ = false;
  engine::Ref<engine::Text> Name, Price, ExtraBonusTxt;
  engine::Ref<engine::Object> ExtraBonusIcon, DisabledMask;

  DESCRIBE(UIShopMagicLimbecItem, engine::Component,
           OPTIONAL(Name, Price, ExtraBonusTxt, ExtraBonusIcon, DisabledMask), METHODS(OnBuyClicked),
           EVENTS(Refresh, kActivitiesChanged, Refresh, kRecharged, Refresh, kFunctionsOpened))
};

/// The paid season ticket.
class UIShoWarOrderItem : public engine::Component {
 public:
  void Start() override { Refresh(); }
  void OnBuyClicked();
  void Refresh();

 private:
  engine::Ref<engine::Text> Name, Price;

  DESCRIBE(UIShoWarOrderItem, engine::Component, OPTIONAL(Name, Price), METHODS(OnBuyClicked),
           EVENTS(Refresh, kWarOrderChanged))
};

}  // namespace Game
