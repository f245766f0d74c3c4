/*
 * Fills three shop tiles and handles the taps on them: zest for diamonds, the subscription and the
 * season ticket. The zest tile reads its price once and checks the diamonds before it asks; the
 * request then goes through ShopController. The subscription tile keeps its texts in info_, works
 * out the time left at each Refresh and pays with real money through Payment. The ticket tile
 * shows whether the ticket is paid and, if not, opens the layer for buying it.
 */
#include "shop/offer_items.h"

#include "cards/collecting_controller.h"
#include "config/load_config_mgr.h"
#include "config/shop_tables.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/offers/active_task_model.h"
#include "model/offers/activity_model.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "model/player/requests.h"
#include "shop/payment.h"
#include "shop/shop_controller.h"
#include "shop/ticket/ui_war_order_buy_toast.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIShopCheeseItem)
DESCRIBED(UIShopMagicLimbecItem)
DESCRIBED(UIShoWarOrderItem)

namespace {

constexpr int64_t kDay = 24 * 3600;

// The subscription and ticket tiles bind their fields as OPTIONAL, so a field may be unset; it is
// then passed over.
void Show(const engine::Ref<engine::Text>& text, const std::string& words) {
  if (text) text->SetText(words);
}
void Show(const engine::Ref<engine::Object>& object, bool shown) {
  if (object) object->SetActive(shown);
}

}  // namespace

// ---------------------------------------------------------------- zest

void UIShopCheeseItem::Awake() {
  // The same price_ serves the label, the check against the diamonds and the question in the
  // dialog, so the three agree.
  price_ = LoadConfigMgr::GetGlobalInt(PRICE_CONFIG_FIELD);
  Title->SetText(Format(LanguageMgr::LanguageUI("UI_Lobby_General_Shop_Prefab_8"),
                        LoadConfigMgr::GetGlobalInt(BUY_NUM_CONFIG_FIELD)));
  Price->SetText(std::to_string(price_));
}

bool UIShopCheeseItem::IsEnough(bool withTips) const {
  const bool enough = Singleton<ItemModel>::Ref().IsEnough(Constant::DiamondItemId, price_);
  // Without withTips, or with no listener set, a lack of diamonds is told by the result alone.
  if (!enough && withTips && CurrencyNotEnoughEvent) CurrencyNotEnoughEvent(Constant::DiamondItemId);
  return enough;
}

void UIShopCheeseItem::OnBuyClicked() {
  if (!IsEnough(true)) return;
  UITools::ShowConfirm(Format(LanguageMgr::LanguageUI("UI_Lobby_ShopLayer_Prefab_6"), price_),
                       Owned(this, [] {
                         RefreshZest();
                         Singleton<ShopController>::Ref().OnReq1743();
                       }));
}

// ---------------------------------------------------------------- the subscription

void UIShopMagicLimbecItem::Start() {
  info_ = std::make_shared<BuyInfoModel>();
  info_->Name = LanguageMgr::LanguageUI("UI_Shop_UIActivityMagicLimbec_4");
  info_->SubTitle = LanguageMgr::LanguageUI("UI_Shop_UIActivityMagicLimbec_5");
  info_->ExtensionField = Cfg_Recharge_JsonReader::GetRechargeAmountText(Constant::MagiclimbecRechargeID);
  Show(Name, info_->Name);
  Show(Price, info_->ExtensionField);
  Refresh();
}

void UIShopMagicLimbecItem::Refresh() {
  // Refresh also answers messages, and until Start has run there is no info_ to fill.
  if (!info_) return;
  // The description comes first, since SetBuyInfo shows it while the subscription runs.
  ResetSubExpires();
  SetBuyInfo();
}

void UIShopMagicLimbecItem::ResetSubExpires() {
  const int64_t left = SubscribedFor();
  if (left <= 0) return;
  // More than seven days are white, seven or less red. Days are rounded down: 8.5 days give a
  // white 8, 36 hours a red 1, the last hours a red 0.
  const char* color = left > 7 * kDay ? "#FFFFFF" : "#FF4d30";
  info_->Description = Format(LanguageMgr::LanguageUI("UI_Shop_UIActivityMagicLimbec_3"),
                              Format("<color={0}>{1}</color>", color, left / kDay));
}

void UIShopMagicLimbecItem::SetBuyInfo() {
  const bool runs = SubscribedFor() > 0;
  Show(ExtraBonusTxt, runs ? info_->Description : LanguageMgr::LanguageUI("UI_Shop_UIActivityMagicLimbec_6"));
  Show(ExtraBonusIcon, !runs);
  isEnabled_ = CheckEnable();
  Show(DisabledMask, !isEnabled_);
}

/// It can't be paid for longer than that in advance.
bool UIShopMagicLimbecItem::CheckEnable() {
  // A started day does not count. With a maximum of 90, 88 days left still allow a purchase and 89
  // don't. A closed purchase switch forbids it whatever the days.
  const int64_t days = SubscribedFor() / kDay;
  return days < LoadConfigMgr::GetGlobalInt("crystalExtractMaximumDuration") - 1 &&
         Singleton<PlayerModel>::Ref().GetFunctionState(
             PlayerModel::FunctionType::Func_crystalExtractPurchaseSwitch) !=
             PlayerModel::FunctionState::Close;
}

void UIShopMagicLimbecItem::OnBuyClicked() {
  // isEnabled_ is as old as the last Refresh. It also guards info_ below: it turns true only in
  // SetBuyInfo, which Refresh calls once info_ exists.
  if (!isEnabled_) return ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_Shop_UIActivityMagicLimbec_7"));
  // The dialog gets a copy, so a Refresh while it is open does not change the texts it was given.
  CollectingController::ShowBuySomethingConfirmLayer(
      std::make_shared<BuyInfoModel>(*info_), Owned(this, [this] {
        Singleton<Payment>::Ref().Pay({.recharge = Constant::MagiclimbecRechargeID, .monthly = true},
                                      {this, [this](bool) { Refresh(); }});
      }));
}

// ---------------------------------------------------------------- the season ticket

void UIShoWarOrderItem::Refresh() {
  Show(Name, LanguageMgr::LanguageUI("UI_Lobby_BattlePass_Prefab_10"));
  Show(Price,
       LanguageMgr::LanguageUI(Singleton<ActiveTaskModel>::Ref().IsPaid() ? "UI_Shop_UIShoWarOrderItem_1"
                                                                          : "UI_Shop_UIShoWarOrderItem_2"));
}

void UIShoWarOrderItem::OnBuyClicked() {
  const ActiveTaskModel& ticket = Singleton<ActiveTaskModel>::Ref();
  if (ticket.IsPaid()) return UITools::ShowAlert(LanguageMgr::LanguageUI("UI_Shop_UIShoWarOrderItem_3"));
  // With no current season the layer gets 0 as its season.
  LayerManager::ShowLayer(
      LayerType::UI_BuyWarOrder_Prefab, LayerKind::PopUpTapOutside,
      Bundle().Put(UIWarOrderBuyToast::kWarOrderSeasonID, ticket.curActive ? ticket.curActive->month : 0));
}

}  // namespace Game
