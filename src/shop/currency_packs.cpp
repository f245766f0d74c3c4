/*
 * Sells diamonds for money and coins for diamonds. A diamond tile reads its config row in Awake
 * and pays through Payment; a coin tile gets its numbers from InitAll, asks through the purchase
 * dialog and then sends a request to ShopController. What flies to the purse is queued once a
 * payment has begun or a coin request is about to go out. Both dialogs take the caller's callback
 * in OnEnter and run it in OnExit, whether or not something was bought.
 */
#include "shop/currency_packs.h"

#include <algorithm>

#include "cards/collecting_controller.h"
#include "config/load_config_mgr.h"
#include "config/shop_tables.h"
#include "config/split.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/player/item_model.h"
#include "model/player/reports.h"
#include "publisher/analytics.h"
#include "publisher/sdk_manager.h"
#include "shop/payment.h"
#include "shop/shop_controller.h"
#include "ui/parts/picture.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIRechargeItem)
DESCRIBED(UICoinsItem)
DESCRIBED(UIRechargeLayer)
DESCRIBED(UIBuyCoinsLayer)

namespace {

std::string BonusOf(int bonus) {
  return bonus < 1 ? "" : Format(LanguageMgr::LanguageUI("UI_Lobby_General_Shop_Prefab_21"), bonus);
}

void ShowBonus(engine::Object& mark, engine::Text& text, int bonus) {
  mark.SetActive(bonus > 0);
  text.SetText(BonusOf(bonus));
}

/// What is bought will fly from the picture of its pack.
void FlyFrom(const engine::Image& icon, int event) {
  Singleton<ResourceAnimController>::Ref().AddEvent(
      ResourceAnimController::CreateResourceEvent(event, icon.Object().Position()), true);
}

}  // namespace

// ---------------------------------------------------------------- diamonds

void UIRechargeItem::Awake() {
  // May be none. Then the tile shows just its picture, and a tap does nothing.
  row_ = Cfg_Recharge_JsonReader::GetRechargeConfig(RechargeId());
  SetPicture(Icon, Format(DIAMOND_ICON_PATH, ID));
  SetFirstRecharge(false);
  if (!row_) return;
  DiamondNum->SetText(std::to_string(row_->diamondNum));
  Price->SetText(Cfg_Recharge_JsonReader::GetRechargeAmountText(RechargeId()));
  if (row_->status == 1) Object().SetActive(false);
}

void UIRechargeItem::SetFirstRecharge(bool first) {
  FirstObj->SetActive(first);
  // The two bonuses replace each other and are not added up. Without a row the bonus is 0, which
  // hides the mark, so Awake can call this before it tests the row.
  ShowBonus(*BonusObj, *BonusTxt, !row_ ? 0 : first ? row_->firstBuyBonus : row_->commonBonus);
}

void UIRechargeItem::OnClickItem() {
  if (!row_) return;
  // Copies the name and price and captures no tile, so the answer may come after the tile is gone.
  // The row counts in hundredths: 499 is reported as 4.99.
  const auto report = [name = row_->name(), price = static_cast<float>(row_->currencyNum) / 100](bool paid) {
    if (paid)
      KesTrinSDKManager::OnBuy(name, price, 1, "@last");
    else
      Singleton<ResourceAnimController>::Ref().Clear();  // nothing will fly
  };
  const bool begun = Singleton<Payment>::Ref().Pay({.recharge = row_->id}, {{}, report});
  if (begun) FlyFrom(*Icon, AnimEventID);
}

// ---------------------------------------------------------------- coins

void UICoinsItem::InitAll(const std::vector<engine::Ref<UICoinsItem>>& packs) {
  const std::string nums = LoadConfigMgr::GetGlobalText("buyGoldNums"),
                    extras = LoadConfigMgr::GetGlobalText("goldBonus"),
                    prices = LoadConfigMgr::GetGlobalText("goldPrices");
  // Declared outside the loop because each pack starts from the values of the one before. With
  // prices "10;20" three packs cost 10, 20 and 20.
  int num = 0, bonus = 0, price = 0;
  // A list that ends early repeats its last value.
  const auto read = [](const std::string& list, size_t place, int& value) {
    const auto pieces = Split(list, ';');
    // A piece that is no number counts as 0, and later packs inherit that 0 if the list ends
    // there.
    if (place < pieces.size()) value = ParseInt(pieces[place]).value_or(0);
  };
  for (size_t i = 0; i < packs.size(); ++i) {
    read(nums, i, num);
    read(extras, i, bonus);
    read(prices, i, price);
    packs[i]->Init(num, bonus, price);
  }
}

void UICoinsItem::Init(int num, int extraBonus, int price) {
  // Kept for the tap: the dialog's text, the test of the purse and the analytics event all read
  // these and not the labels.
  num_ = num;
  bonus_ = extraBonus;
  price_ = price;
  CoinNum->SetText(std::to_string(num));
  ShowBonus(*BonusObj, *BonusTxt, extraBonus);
  Price->SetText(std::to_string(price));
  SetPicture(Icon, Format(COINS_ICON_PATH, ID));
}

void UICoinsItem::OnItemClicked() {
  auto info = std::make_shared<BuyInfoModel>();
  info->Type = ItemType::Coin;
  info->ItemID = Constant::CoinItemId;
  info->Name = std::to_string(num_) + LanguageMgr::LanguageUI("UI_Lobby_Basic_Buy_Coins_Prefab_2");
  info->Description = BonusOf(bonus_);
  info->IconPath = Format(COINS_ICON_PATH, ID);
  info->ConsumeID = Constant::DiamondItemId;
  info->ConsumeNum = price_;
  info->ConsumeIconPath = LoadConfigMgr::GetResourceCode(DIAMOND_ICON_PATH);
  CollectingController::ShowBuyConfirmLayer(
      info, Owned(this, [this] {
        constexpr int kBought = 206;
        // Tested when he confirms and not when the dialog opens, since the purse may have changed
        // in between.
        if (Singleton<ItemModel>::Ref().IsEnough(Constant::DiamondItemId, price_)) {
          FlyFrom(*Icon, AnimEventID);
          // Tiles count from 1 and the request from 0: pack 1 sends 0. Neither amount nor price
          // goes along.
          Singleton<ShopController>::Ref().OnReq1740(ID - 1);
          SDKManager::AddSDKEvents(SDKManager::SDK_Event_BuyGoldCoin, static_cast<float>(num_));
        } else if (CurrencyNotEnoughEvent) {
          CurrencyNotEnoughEvent(Constant::DiamondItemId);
        }
        ReportStep(kBought);
      }));
}

// ---------------------------------------------------------------- the dialogs

void UIRechargeLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  callback_ = intent->Extras().Get(CallbackKey);
  // Looked up by the pack's ID, not by RechargeId(). A pack that is found there has had its first
  // purchase and shows the common bonus.
  for (const auto& pack : RechargeItems)
    pack->SetFirstRecharge(!Singleton<ShopModel>::Ref().Shop().ContainsFirstRecharge(pack->ID));
}

// Corrects the bought pack while the dialog stays open; the others keep their state.
void UIRechargeLayer::OnRecharged(int id) {
  for (const auto& pack : RechargeItems)
    if (pack->ID == id) pack->SetFirstRecharge(false);
}

void UIRechargeLayer::OnExit() {
  BaseDialogLayer::OnExit();
  // Emptied before it runs, so a second exit, even one caused by the callback itself, cannot run
  // it again.
  if (const Action callback = std::exchange(callback_, {})) callback();
}

void UIRechargeLayer::OnClose() {
  LayerManager::Close(LayerType::UI_Recharge_Prefab);
}

void UIBuyCoinsLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  callback_ = intent->Extras().Get(CallbackKey);
  // Filled anew at each opening, before a tap can read the numbers.
  UICoinsItem::InitAll(UICoinsItems);
}

void UIBuyCoinsLayer::OnExit() {
  BaseDialogLayer::OnExit();
  if (const Action callback = std::exchange(callback_, {})) callback();
}

// Serves the close button and the news of bought coins alike. The callback is left to OnExit.
void UIBuyCoinsLayer::OnClose() {
  LayerManager::Close(LayerType::UI_BuyCoins_Prefab);
}

}  // namespace Game
