#pragma once

#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "model/offers/shop_events.h"
#include "model/offers/shop_model.h"
#include "shop/discount_item.h"
#include "ui/stack/base_layer.h"

// Diamonds for money, coins for diamonds. Found in the shop's treasury and in two dialogs of their own.

namespace Game {

struct Cfg_Recharge_JsonData;

/// Diamonds for money.
class UIRechargeItem : public engine::Component {
 public:
  static constexpr const char* DIAMOND_ICON_PATH = "UI_Lobby_Basic_Recharge_Diamond_{0}";

  int ID = 1;
  int AnimEventID = 0;  // how they fly to the purse

  int RechargeId() const { return ShopModel::RechargeID(ID); }
  /// Never bought before: the first time brings more.
  void SetFirstRecharge(bool first);
  void OnClickItem();

  void Awake() override;

 private:
  const Cfg_Recharge_JsonData* row_ = nullptr;
  engine::Ref<engine::Text> DiamondNum, Price, BonusTxt;
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Object> FirstObj, BonusObj;

  DESCRIBE(UIRechargeItem, engine::Component,
           FIELDS(ID, AnimEventID, DiamondNum, Price, BonusTxt, Icon, FirstObj, BonusObj),
           METHODS(OnClickItem))
};

/// Coins for diamonds.
class UICoinsItem : public engine::Component {
 public:
  static constexpr const char* COINS_ICON_PATH = "UI_Lobby_Shop_CoinIcon{0}";
  static constexpr const char* DIAMOND_ICON_PATH = "UI_Common_Icon_Diamond1";

  int ID = 1;
  int AnimEventID = 0;
  CurrencyNotEnough CurrencyNotEnoughEvent;

  void Init(int num, int extraBonus, int price);
  void OnItemClicked();

  /// Fills the packs of a screen from the global settings.
  static void InitAll(const std::vector<engine::Ref<UICoinsItem>>& packs);

 private:
  int num_ = 0, bonus_ = 0, price_ = 0;
  engine::Ref<engine::Text> CoinNum, Price, BonusTxt;
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Object> BonusObj;

  DESCRIBE(UICoinsItem, engine::Component, FIELDS(ID, AnimEventID, CoinNum, Price, BonusTxt, Icon, BonusObj),
           METHODS(OnItemClicked))
};

/// Diamonds, wherever the player runs out of them.
class UIRechargeLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<Action> CallbackKey{"CallBack"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClose();
  void OnRecharged(int id);

 private:
  Action callback_;
  std::vector<engine::Ref<UIRechargeItem>> RechargeItems;

  DESCRIBE(UIRechargeLayer, BaseDialogLayer, FIELDS(RechargeItems), METHODS(OnClose),
           EVENTS(OnRecharged, kRecharged))
};

/// The same for coins; closes once some were bought.
class UIBuyCoinsLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<Action> CallbackKey{"CallBack"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClose();

 private:
  Action callback_;
  std::vector<engine::Ref<UICoinsItem>> UICoinsItems;

  DESCRIBE(UIBuyCoinsLayer, BaseDialogLayer, FIELDS(UICoinsItems), METHODS(OnClose),
           EVENTS(OnClose, kCoinsBought))
};

}  // namespace Game
