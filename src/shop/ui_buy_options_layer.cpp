#include "shop/ui_buy_options_layer.h"

#include <string>

#include "cards/collecting_controller.h"
#include "config/item_tables.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/item_model.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

void UIBuyOptionsLayer::Show(CollectingType type, const CollectingModel::CollectingItem& item) {
  LayerManager::ShowLayer(LayerType::UI_BuyOptions_Layer, LayerKind::PopUpTapOutside,
                          Bundle().PutInt("type", static_cast<int>(type)).PutObject("item", item));
}

void UIBuyOptionsLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  type_ = static_cast<CollectingType>(intent->Extras().GetInt("type"));
  item_ = intent->Extras().GetObject<CollectingModel::CollectingItem>("item");
  TxtName->SetText(item_.Name);
  SetPicture(Icon, item_.IconPath);
  ShowPrice(0, item_.ConsumeID1, item_.ConsumeNum1);
  ShowPrice(1, item_.ConsumeID2, item_.ConsumeNum2);
}

void UIBuyOptionsLayer::ShowPrice(size_t place, int item, int num) {
  Option[place]->SetActive(item > 0);
  const auto* row = Cfg_Item_JsonReader::GetConfig(item);
  const ItemModel::Item* held = Singleton<ItemModel>::Ref().GetItem(item);
  SetPicture(ImgCost[place], row ? row->icon2 : "");
  TxtNum[place]->SetText(std::to_string(num));
  TxtHave[place]->SetText(Format(LanguageMgr::LanguageUI("buy_options_have"), held ? held->num : 0));
  TxtPay[place]->SetText(LanguageMgr::LanguageUI(
      Singleton<ItemModel>::Ref().IsEnough(item, num) ? "buy_options_pay" : "buy_options_more"));
}

void UIBuyOptionsLayer::Buy(int option) {
  const int cost = option == 1 ? item_.ConsumeID1 : item_.ConsumeID2;
  const int num = option == 1 ? item_.ConsumeNum1 : item_.ConsumeNum2;
  if (Singleton<ItemModel>::Ref().IsEnough(cost, num)) {
    Singleton<CollectingController>::Ref().OnReq1611(item_.ActivateItemID, option,
                                                     static_cast<int>(type_) + 1);
    return;
  }
  const bool coins = cost == Constant::CoinItemId;
  if (coins || cost == Constant::DiamondItemId) {
    CloseSelf();
    UITools::ShowConfirm(LanguageMgr::LanguageUI(coins ? "common_go_to_buy_coins" : "common_go_to_recharge"),
                         [coins] {
                           UITools::ShowBuyCurrencyDialog(coins ? UITools::CurrencyType::Coin
                                                                : UITools::CurrencyType::Diamond);
                         });
    return;
  }
  const auto* row = Cfg_Item_JsonReader::GetConfig(cost);
  ToastManage::MakeUIText(
      Format(LanguageMgr::LanguageUI("common_item_not_enough"), row ? row->itemName() : ""));
}

}  // namespace Game
