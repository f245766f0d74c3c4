/*
 * Answers what a price needs to know from the player's items and the item table, and reacts when
 * there is too little. Callers test Has first and call AskForMore when it fails; IsMoney then
 * decides between a question that leads to the shop and a mere toast.
 */
#include "ui/dialogs/price.h"

#include "config/item_tables.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/player/item_model.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ui_tools.h"

namespace Game {

bool Price::Has() const {
  return Singleton<ItemModel>::Ref().IsEnough(item, count);
}

bool Price::IsMoney() const {
  return item == Constant::CoinItemId || item == Constant::DiamondItemId;
}

int Price::Held() const {
  return Singleton<ItemModel>::Ref().GetNum(item);
}

std::string Price::Name() const {
  // An item without a row in the table gives an empty name, and likewise an empty icon below.
  const auto* row = Cfg_Item_JsonReader::GetConfig(item);
  return row ? row->itemName() : "";
}

std::string Price::Icon() const {
  const auto* row = Cfg_Item_JsonReader::GetConfig(item);
  return row ? row->icon2 : "";
}

void Price::AskForMore(engine::Owner owner, Action back) const {
  const bool coins = item == Constant::CoinItemId;
  if (!IsMoney())
    return ToastManage::MakeUIText(Format(LanguageMgr::LanguageUI("common_item_not_enough"), Name()));
  // IsMoney has ruled out all other items by now, so what is not coins is diamonds.
  const auto currency = coins ? UITools::CurrencyType::Coin : UITools::CurrencyType::Diamond;
  UITools::ShowConfirm(LanguageMgr::LanguageUI(coins ? "common_go_to_buy_coins" : "common_go_to_recharge"),
                       Owned(owner, [currency, back = Owned(owner, std::move(back))] {
                         // Runs only after a yes, when AskForMore has long returned, hence the
                         // captures by value.
                         UITools::ShowBuyCurrencyDialog(currency, back);
                       }));
}

}  // namespace Game
