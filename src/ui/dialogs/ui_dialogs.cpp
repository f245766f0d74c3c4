#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/layer_manager.h"

// The ready-made dialogs of UITools: each is a layer type, its action flags and its arguments.

namespace Game {

namespace {

/// Above everything else, or that far above.
void ShowOnTop(const LayerType& type, int actions, Bundle extras, int base = Intent::lAYER_ORDER_INDEX_TOP1) {
  const IntentPtr intent = Intent::Make(type, actions, std::move(extras));
  intent->SetBaseOrderIndex(base);
  LayerManager::ShowLayer(intent);
}

bool IsOnTop(const LayerType& type) {
  const IntentPtr top = LayerManager::GetCurLayerIntent();
  return top && top->LayerType.SameName(type);
}

}  // namespace

void UITools::ShowDialog(const std::string& msg) {
  LayerManager::ShowLayer(LayerType::AlertDialogLayer, LayerKind::DialogTapOutside,
                          Bundle().PutString("msg", msg));
}

void UITools::ShowAlert(const std::string& msg, Action callback, const std::string& iconPath) {
  LayerManager::ShowLayer(
      LayerType::AlertDialogLayer, LayerKind::PopUpTapOutside,
      Bundle().PutString("msg", msg).PutObject("callback", callback).PutString("iconPath", iconPath));
}

void UITools::ShowAlertBlock(const std::string& msg, Action callback) {
  LayerManager::ShowLayer(LayerType::AlertDialogLayer, LayerKind::PopUp,
                          Bundle().PutString("msg", msg).PutObject("callback", callback));
}

void UITools::ShowQuitGameDialog(const std::string& msg, Action callback) {
  LayerManager::Close(LayerType::AlertDialogLayer);  // or that would keep this one out
  ShowOnTop(LayerType::AlertDialogLayer, LayerKind::PopUp,
            Bundle().PutString("msg", msg).PutObject("callback", callback),
            Intent::lAYER_ORDER_INDEX_TOP1 + 1);
}

void UITools::ShowConfirm(const std::string& title, const std::string& msg, const std::string& buttonText,
                          Action callbackOK, Action callbackCancel, Action callbackClose,
                          const std::string& iconPath) {
  LayerManager::ShowLayer(LayerType::ConfirmDialogLayer, LayerKind::DialogTapOutside,
                          Bundle()
                              .PutString("title", title)
                              .PutString("msg", msg)
                              .PutString("buttonText", buttonText)
                              .PutObject("callbackOK", callbackOK)
                              .PutObject("callbackCancel", callbackCancel)
                              .PutObject("callbackClose", callbackClose)
                              .PutString("iconPath", iconPath));
}

void UITools::ShowConfirm(const std::string& msg, Action callbackOK, Action callbackCancel,
                          Action callbackClose, const std::string& iconPath) {
  ShowConfirm(LanguageMgr::LanguageUI("system_1"), msg, LanguageMgr::LanguageUI("system_11"), callbackOK,
              callbackCancel, callbackClose, iconPath);
}

void UITools::ShowConfirmBlock(const std::string& msg, Action callbackOK, Action callbackCancel) {
  LayerManager::ShowLayer(LayerType::ConfirmDialogLayer, LayerKind::Dialog,
                          Bundle()
                              .PutString("msg", msg)
                              .PutString("buttonText", LanguageMgr::LanguageUI("system_11"))
                              .PutObject("callbackOK", callbackOK)
                              .PutObject("callbackCancel", callbackCancel));
}

void UITools::ShowScrollDialog(const std::string& title, const std::string& body, Action callbackOK,
                               std::string buttonText, int textAnchor) {
  if (buttonText.empty()) buttonText = LanguageMgr::LanguageUI("system_11");
  LayerManager::ShowLayer(LayerType::UI_Common_Scroll_Dialog_Prefab, LayerKind::DialogTapOutside,
                          Bundle()
                              .PutString("CommonScrollDialogTitle", title)
                              .PutString("CommonScrollDialogBody", body)
                              .PutString("buttonText", buttonText)
                              .PutObject("callbackOK", callbackOK)
                              .PutInt("textAnchor", textAnchor));
}

void UITools::ShowActiviyScrollDialog(const std::string& title, const std::string& body, Action callbackOK,
                                      std::string buttonText, bool showRule) {
  if (buttonText.empty()) buttonText = LanguageMgr::LanguageUI("system_11");
  LayerManager::ShowLayer(LayerType::UI_CommonActivity_Scroll_Dialog_Prefab, LayerKind::DialogTapOutside,
                          Bundle()
                              .PutString("CommonActivityScrollDialogTitle", title)
                              .PutString("CommonActivityScrollDialogBody", body)
                              .PutBool("CommonActivityShowRule", showRule)
                              .PutString("buttonText", buttonText)
                              .PutObject("callbackOK", callbackOK));
}

void UITools::ShowToast(const std::string& msg, engine::Vec3 pos, engine::Vec2 fixPos,
                        const std::string& fontSize, const std::string& fontColor) {
  LayerManager::ShowLayer(LayerType::UI_Lobby_CommonToast_Prefab, LayerKind::Tip,
                          Bundle()
                              .PutString("fontSize", fontSize)
                              .PutString("fontColor", fontColor)
                              .PutString("desc", msg)
                              .PutObject("pos", pos)
                              .PutObject("fixPos", fixPos));
}

void UITools::ShowAwardTips(const std::string& str, engine::Vec3 pos, engine::Vec2 fixPos) {
  LayerManager::ShowLayer(LayerType::UI_Lobby_AwardTips_Prefab, LayerKind::Tip,
                          Bundle().PutString("desc", str).PutObject("pos", pos).PutObject("fixPos", fixPos));
}

void UITools::ShowItemTips(const std::string& itemName, const std::string& itemDesc, int changeAlignment) {
  LayerManager::ShowLayer(LayerType::UI_Common_Item_Tips_Prefab, LayerKind::Tip,
                          Bundle()
                              .PutString("name", itemName)
                              .PutString("desc", itemDesc)
                              .PutInt("changeAlignment", changeAlignment));
}

void UITools::ShowNpcTips(engine::Value heroCard) {
  LayerManager::ShowLayer(LayerType::NpcTips, LayerKind::Tip,
                          Bundle().PutObject("hero", std::move(heroCard)));
}

void UITools::ShowEquipTips(engine::Value equipCard) {
  LayerManager::ShowLayer(LayerType::EquipTips, LayerKind::Tip,
                          Bundle().PutObject("equip", std::move(equipCard)));
}

void UITools::ShowMaintainDialog(const std::string& title, const std::string& msg, const std::string& imgUrl,
                                 const std::string& url, Action callback) {
  LayerManager::ShowLayer(LayerType::MaintainDialogLayer, LayerKind::PopUp,
                          Bundle()
                              .PutString("title", title)
                              .PutString("msg", msg)
                              .PutString("img", imgUrl)
                              .PutString("url", url)
                              .PutObject("callback", callback));
}

void UITools::ShowPrivacyPolicyDialog(Action callbackOK, Action callbackCancel) {
  LayerManager::ShowLayer(
      LayerType::PrivacyPolicyDialogLayer, LayerKind::PopUp,
      Bundle().PutObject("callbackOK", callbackOK).PutObject("callbackCancel", callbackCancel));
}

void UITools::ShowUIBaseMainLayer() {
  LayerManager::ShowLayer(LayerType::BaseMainLayer,
                          Intent::ACTION_ROOT_LAYER | Intent::ACTION_ANIM_NONE | Intent::ACTION_TOUCH_BLOCK);
}

void UITools::ShowRewardOverviewDialog(engine::Value itemCardList, int constraintColumnCount) {
  LayerManager::ShowLayer(LayerType::UI_Common_Reward_Overview_Prefab,
                          Intent::ACTION_ANIM_NONE | Intent::ACTION_BG_BLUR | Intent::ACTION_TOUCH_BLOCK,
                          Bundle()
                              .PutObject("ItemCardListKey", std::move(itemCardList))
                              .PutInt("ConstraintColumnCountKey", constraintColumnCount));
}

void UITools::ShowBuyCurrencyDialog(CurrencyType currencyType, Action callback) {
  LayerManager::ShowLayer(
      LayerType::ShopLayer, LayerKind::Screen,
      Bundle()
          .PutInt("ScrollToCurrencyItemIDKey",
                  currencyType == CurrencyType::Coin ? Constant::CoinItemId : Constant::DiamondItemId)
          .PutObject("CallBack", callback));
}

void UITools::ShowReConnectBattleDialog(const std::string& title, const std::string& msg, Action, Action) {
  LayerManager::ShowLayer(LayerType::ReconnectBattleDialogLayer, LayerKind::Dialog,
                          Bundle().PutString("title", title).PutString("msg", msg));
}

void UITools::ShowReConnectDialog(int reconnectNum) {
  if (IsOnTop(LayerType::EmptyDialogLayer)) {
    if (auto* dialog = LayerManager::GetLayer<BaseLayer>(LayerType::EmptyDialogLayer)) {
      const engine::Value number = reconnectNum;
      dialog->Call("Refresh", {&number, 1});
    }
    return;
  }
  ShowOnTop(LayerType::EmptyDialogLayer, LayerKind::DialogOnBlur,
            Bundle().PutInt("reconnectNum", reconnectNum));
}

// ---------------------------------------------------------------- waiting for the network

void UITools::ShowCommonLoadingIcon(int autoCloseSce, int loadingStyle, Action closeCallback) {
  const int actions = loadingStyle == 1 ? 9 : loadingStyle == 0 ? 10 : 0;
  LayerManager::ShowLayer(LayerType::CommonLoadingIcon, actions,
                          Bundle()
                              .PutInt("autoCloseSce", autoCloseSce)
                              .PutInt("loadingStyle", loadingStyle)
                              .PutObject("CloseCallback", closeCallback));
}

void UITools::HideCommonLoadingIcon() {
  LayerManager::Close(LayerType::CommonLoadingIcon);
}

bool UITools::IsCommonLoadingIcon() {
  return IsOnTop(LayerType::CommonLoadingIcon);
}

void UITools::ShowCommonWeakNetError() {
  if (!IsOnTop(LayerType::CommonWeakNetError)) ShowOnTop(LayerType::CommonWeakNetError, LayerKind::Sign, {});
}

void UITools::HideCommonWeakNetError() {
  LayerManager::Close(LayerType::CommonWeakNetError);
}

}  // namespace Game
