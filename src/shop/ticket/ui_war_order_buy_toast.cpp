/*
 * Offers two paid tickets of one season and starts the payment for the one chosen. OnEnter looks
 * up the season's row and turns its two recharge tags into rechargeIds_, which Buy later reads by
 * the same tier number, 0 for the left button and 1 for the right. The layer closes before payment
 * begins, so what must happen afterwards travels in a callback that holds its own copies.
 */
#include "shop/ticket/ui_war_order_buy_toast.h"

#include "config/shop_tables.h"
#include "config/task_tables.h"
#include "engine/core/log.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/offers/active_task_model.h"
#include "model/offers/shop_model.h"
#include "publisher/analytics.h"
#include "publisher/sdk_manager.h"
#include "shop/payment.h"
#include "shop/ticket/ui_battle_pass_layer.h"

namespace Game {

DESCRIBED(UIWarOrderBuyToast)

void UIWarOrderBuyToast::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const int season = intent->Extras().Get(kWarOrderSeasonID);
  const auto* row = Cfg_ActiveSeason_JsonReader::GetActiveSeasonConfig(season);
  // Leaves before rechargeIds_ is filled, so the ids stay 0 and the texts stay as they were.
  if (!row) return engine::LogError("WarOrderBuyToast is null Data; _seasonID:{}", season);
  rechargeIds_ = {ShopModel::RechargeID(row->goldBattlePassRechargeTag),
                  ShopModel::RechargeID(row->spBattlePassRechargeTag)};
  TextGoldDesc->SetText(row->goldBattlePassDesc());
  TextCollectDesc->SetText(row->spBattlePassDesc());
  const engine::Ref<engine::Text> titles[] = {TextGoldTitle, TextCollectTitle},
                                  prices[] = {TextGoldPrice, TextCollectPrice};
  for (size_t tier = 0; tier < rechargeIds_.size(); ++tier) {
    const auto* recharge = Cfg_Recharge_JsonReader::GetRechargeConfig(rechargeIds_[tier]);
    // A ticket whose row is missing or has a status other than 0 gets no title or price here; Buy
    // turns it down by the same test.
    if (!recharge || recharge->status != 0) continue;
    titles[tier]->SetText(recharge->name());
    prices[tier]->SetText(Cfg_Recharge_JsonReader::GetRechargeAmountText(rechargeIds_[tier]));
  }
  int days = 0, hours = 0, minutes = 0;
  TimeTools::Convert(ActiveTaskModel::GetActiveSeasonEndData(season), days, hours, minutes);
  TextTime->SetText(Format(LanguageMgr::LanguageUI("UI_BattlePass_ForSeason"), days, hours));
}

void UIWarOrderBuyToast::Buy(size_t tier) {
  const auto* recharge = Cfg_Recharge_JsonReader::GetRechargeConfig(rechargeIds_[tier]);
  if (!recharge || recharge->status != 0) return;
  // Taken out before CloseSelf, because the answer may come when this layer is gone; for the same
  // reason the callback below does not capture this.
  const Action paid = intent_->Extras().Get(kPaid);
  CloseSelf();
  // Whichever it was, reports call it by one name.
  const auto* ticket = Cfg_Recharge_JsonReader::GetRechargeConfig(UIBattlePassLayer::PASS_RECHARGE_ID);
  const auto answer = [paid, name = ticket ? ticket->name() : "",
                       price = static_cast<float>(recharge->currencyNum) / 100](bool is_paid) {
    if (!is_paid) return;
    KesTrinSDKManager::OnBuy(name, price, 1, "@last");
    if (paid) paid();
  };
  Singleton<Payment>::Ref().Pay({.recharge = recharge->id}, {{}, answer});
  // Sent once payment has been started, whatever its outcome; OnBuy above is the report that waits
  // for success.
  SDKManager::AddSDKEvents(tier == 0 ? "reportPassGolden" : "reportPassPlus");
}

}  // namespace Game
