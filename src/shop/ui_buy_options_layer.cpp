/*
 * Offers one collectable at up to two prices and sends the purchase when the player can pay.
 * OnEnter takes the goods and a callback from the intent and fills both price places; Buy then
 * checks the chosen price, and a price that can't be met leads to AskForMore instead of a request.
 */
#include "shop/ui_buy_options_layer.h"

#include <string>

#include "cards/collecting_controller.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "ui/parts/picture.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIBuyOptionsLayer)

void UIBuyOptionsLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  item_ = intent->Extras().Get(kBuyOptionsModel);
  callback_ = intent->Extras().Get(kCallBack);
  TxtName->SetText(item_.Name);
  SetPicture(Icon, item_.IconPath);
  ShowPrice(0, {item_.ConsumeID1, item_.ConsumeNum1});
  ShowPrice(1, {item_.ConsumeID2, item_.ConsumeNum2});
}

void UIBuyOptionsLayer::OnExit() {
  BaseDialogLayer::OnExit();
  // Emptied before it is called, so a second exit can't run it again.
  if (const Action callback = std::exchange(callback_, {})) callback();
}

void UIBuyOptionsLayer::ShowPrice(size_t place, const Price& price) {
  // Places count from 0, while Buy counts options from 1. A price without an item hides its place.
  Option[place]->SetActive(price.item > 0);
  SetPicture(ImgCost[place], price.Icon());
  TxtNum[place]->SetText(std::to_string(price.count));
  TxtHave[place]->SetText(Format(LanguageMgr::LanguageUI("buy_options_have"), price.Held()));
  TxtPay[place]->SetText(LanguageMgr::LanguageUI(price.Has() ? "buy_options_pay" : "buy_options_more"));
}

void UIBuyOptionsLayer::Buy(int option) {
  const Price price =
      option == 1 ? Price{item_.ConsumeID1, item_.ConsumeNum1} : Price{item_.ConsumeID2, item_.ConsumeNum2};
  if (price.Has())
    return Singleton<CollectingController>::Ref().OnReq1611(item_.ItemID, option, item_.Type + 1);
  if (price.IsMoney()) CloseSelf();
  price.AskForMore();
}

}  // namespace Game
