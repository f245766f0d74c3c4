/*
 * Packs the arguments of each dialog into a Bundle under the keys that its layer reads, and shows
 * the layer with the action flags that suit it. Most functions go straight to LayerManager;
 * ShowOnTop raises the order index first, and ShowStill turns the layer animations off first. None
 * of them waits for an answer: callbacks travel in the bundle with the texts. The loading icon,
 * the weak signal sign and the reconnect dialog stand for a state that comes and goes, so they are
 * looked up and closed by their type.
 */
#include <utility>

#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "ui/award/reward_overview.h"
#include "ui/dialogs/card_tips.h"
#include "ui/dialogs/common_dialogs.h"
#include "ui/dialogs/common_loading_icon_layer.h"
#include "ui/dialogs/common_toast.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/dialogs/tips.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/layer_manager.h"

// The ready-made dialogs of UITools: each is a layer type, its action flags and its arguments.

namespace Game {

namespace {

/// Above everything else, or that far above.
void ShowOnTop(const LayerType& type, int actions, Bundle extras, int base = Intent::lAYER_ORDER_INDEX_TOP1) {
  // The intent is made by hand here because the order index has to be on it before ShowLayer gets
  // it.
  const IntentPtr intent = Intent::Make(type, actions, std::move(extras));
  intent->SetBaseOrderIndex(base);
  LayerManager::ShowLayer(intent);
}

/// Texts to read appear at once, and so does what opens after them until the next root layer.
void ShowStill(const LayerType& type, Bundle extras) {
  // Switched off before the layer is shown, so that its own opening is already still. Nothing in
  // this function switches it on again.
  LayerManager::SetEnableLayerAnim(false);
  LayerManager::ShowLayer(type, LayerKind::DialogTapOutside, std::move(extras));
}

// Asks about the current layer alone, compared by name. A layer of this type that is covered by
// another gives false, and so does an empty stack.
bool IsOnTop(const LayerType& type) {
  const IntentPtr top = LayerManager::GetCurLayerIntent();
  return top && top->LayerType.SameName(type);
}

}  // namespace

void UITools::ShowDialog(const std::string& msg) {
  // Uses the same layer as ShowAlert, but as plain reading matter: there is no callback, and it
  // appears without animation.
  ShowStill(LayerType::AlertDialogLayer, Bundle().Put(DialogExtra::kMsg, msg));
}

void UITools::ShowAlert(const std::string& msg, Action callback, const std::string& iconPath) {
  // This one may be left by a tap outside. ShowAlertBlock shows the same layer as a plain PopUp,
  // for messages that should not be passed over that way.
  LayerManager::ShowLayer(LayerType::AlertDialogLayer, LayerKind::PopUpTapOutside,
                          Bundle()
                              .Put(DialogExtra::kMsg, msg)
                              .Put(DialogExtra::kCallback, callback)
                              .Put(DialogExtra::kIconPath, iconPath));
}

void UITools::ShowAlertBlock(const std::string& msg, Action callback) {
  LayerManager::ShowLayer(LayerType::AlertDialogLayer, LayerKind::PopUp,
                          Bundle().Put(DialogExtra::kMsg, msg).Put(DialogExtra::kCallback, callback));
}

void UITools::ShowQuitGameDialog(const std::string& msg, Action callback) {
  LayerManager::Close(LayerType::AlertDialogLayer);  // or that would keep this one out
  // One above the default of ShowOnTop, so the question about quitting stands over the reconnect
  // dialog and the weak signal sign, which use that default.
  ShowOnTop(LayerType::AlertDialogLayer, LayerKind::PopUp,
            Bundle().Put(DialogExtra::kMsg, msg).Put(DialogExtra::kCallback, callback),
            Intent::lAYER_ORDER_INDEX_TOP1 + 1);
}

void UITools::ShowConfirm(const std::string& title, const std::string& msg, const std::string& buttonText,
                          Action callbackOK, Action callbackCancel, Action callbackClose,
                          const std::string& iconPath) {
  // OK, cancel and close travel under three separate keys, so a caller can give each way out its
  // own action. Those left out go in as their default values.
  LayerManager::ShowLayer(LayerType::ConfirmDialogLayer, LayerKind::DialogTapOutside,
                          Bundle()
                              .Put(DialogExtra::kTitle, title)
                              .Put(DialogExtra::kMsg, msg)
                              .Put(DialogExtra::kButtonText, buttonText)
                              .Put(DialogExtra::kCallbackOK, callbackOK)
                              .Put(DialogExtra::kCallbackCancel, callbackCancel)
                              .Put(DialogExtra::kCallbackClose, callbackClose)
                              .Put(DialogExtra::kIconPath, iconPath));
}

void UITools::ShowConfirm(const std::string& msg, Action callbackOK, Action callbackCancel,
                          Action callbackClose, const std::string& iconPath) {
  // For callers without a title of their own: title and button text are fetched from LanguageMgr
  // at the time of the call, and the rest is passed on unchanged.
  ShowConfirm(LanguageMgr::LanguageUI("system_1"), msg, LanguageMgr::LanguageUI("system_11"), callbackOK,
              callbackCancel, callbackClose, iconPath);
}

void UITools::ShowConfirmBlock(const std::string& msg, Action callbackOK, Action callbackCancel) {
  // The blocking form has no tap outside, and so takes no close callback either. It sets no title,
  // unlike the two forms of ShowConfirm.
  LayerManager::ShowLayer(LayerType::ConfirmDialogLayer, LayerKind::Dialog,
                          Bundle()
                              .Put(DialogExtra::kMsg, msg)
                              .Put(DialogExtra::kButtonText, LanguageMgr::LanguageUI("system_11"))
                              .Put(DialogExtra::kCallbackOK, callbackOK)
                              .Put(DialogExtra::kCallbackCancel, callbackCancel));
}

void UITools::ShowScrollDialog(const std::string& title, const std::string& body, Action callbackOK,
                               std::string buttonText, int textAnchor) {
  // Taken by value so that the standard label can be filled in here. An empty text means that the
  // caller has no wish, and gets the same label as a plain confirm.
  if (buttonText.empty()) buttonText = LanguageMgr::LanguageUI("system_11");
  // The anchor arrives as a plain number and is cast as it is, so callers must pass a value that
  // engine::TextAnchor knows.
  ShowStill(LayerType::UI_Common_Scroll_Dialog_Prefab,
            Bundle()
                .Put(CommonScrollDialog::kCommonScrollDialogTitle, title)
                .Put(CommonScrollDialog::kCommonScrollDialogBody, body)
                .Put(DialogExtra::kButtonText, buttonText)
                .Put(DialogExtra::kCallbackOK, callbackOK)
                .Put(CommonScrollDialog::kTextAnchor, static_cast<engine::TextAnchor>(textAnchor)));
}

void UITools::ShowActiviyScrollDialog(const std::string& title, const std::string& body, Action callbackOK,
                                      std::string buttonText, bool showRule) {
  if (buttonText.empty()) buttonText = LanguageMgr::LanguageUI("system_11");
  // The activity layer reads its title and body under keys of its own, not those of
  // CommonScrollDialog, and has a switch for the rule in place of a text anchor.
  ShowStill(LayerType::UI_CommonActivity_Scroll_Dialog_Prefab,
            Bundle()
                .Put(DialogExtra::kActivityTitle, title)
                .Put(DialogExtra::kActivityBody, body)
                .Put(DialogExtra::kActivityShowRule, showRule)
                .Put(DialogExtra::kButtonText, buttonText)
                .Put(DialogExtra::kCallbackOK, callbackOK));
}

void UITools::ShowToast(const std::string& msg, engine::Vec3 pos, engine::Vec2 fixPos,
                        const std::string& fontSize, const std::string& fontColor) {
  // This toast is a layer placed by its caller, and does not pass through ToastManage or its
  // players. Font size and colour are handed on as text, for the layer to read.
  LayerManager::ShowLayer(LayerType::UI_Lobby_CommonToast_Prefab, LayerKind::Tip,
                          Bundle()
                              .Put(CommonToast::kFontSize, fontSize)
                              .Put(CommonToast::kFontColor, fontColor)
                              .Put(DialogExtra::kDesc, msg)
                              .Put(DialogExtra::kPos, pos)
                              .Put(DialogExtra::kFixPos, fixPos));
}

void UITools::ShowAwardTips(const std::string& str, engine::Vec3 pos, engine::Vec2 fixPos) {
  // AwardTips::Start takes pos as a position in the scene and fixPos as a distance in canvas
  // units. With {40, 0} the near edge of the box stands 40 units from the point, on whichever side
  // it opens; a positive y moves the box down.
  LayerManager::ShowLayer(
      LayerType::UI_Lobby_AwardTips_Prefab, LayerKind::Tip,
      Bundle().Put(DialogExtra::kDesc, str).Put(DialogExtra::kPos, pos).Put(DialogExtra::kFixPos, fixPos));
}

void UITools::ShowItemTips(const std::string& itemName, const std::string& itemDesc, int changeAlignment) {
  // No position is passed, because ItemTips::Start looks for the touch itself. It should therefore
  // be called in answer to a touch, while that still tells where the item is.
  LayerManager::ShowLayer(
      LayerType::UI_Common_Item_Tips_Prefab, LayerKind::Tip,
      Bundle()
          .Put(ItemTips::kName, itemName)
          .Put(DialogExtra::kDesc, itemDesc)
          .Put(ItemTips::kChangeAlignment, static_cast<engine::TextAnchor>(changeAlignment)));
}

void UITools::ShowNpcTips(engine::Value heroCard) {
  // The value must hold a shared pointer to BaseCard, the common type for heroes and equipment.
  // The bundle then shares in owning the card, so the caller may let go of its own pointer.
  LayerManager::ShowLayer(LayerType::NpcTips, LayerKind::Tip,
                          Bundle().Put(NpcTips::kHero, heroCard.To<std::shared_ptr<BaseCard>>()));
}

void UITools::ShowEquipTips(engine::Value equipCard) {
  LayerManager::ShowLayer(LayerType::EquipTips, LayerKind::Tip,
                          Bundle().Put(EquipTips::kEquip, equipCard.To<std::shared_ptr<BaseCard>>()));
}

void UITools::ShowMaintainDialog(const std::string& title, const std::string& msg, const std::string& imgUrl,
                                 const std::string& url, Action callback) {
  // These are the keys that GameScreens::Ask fills for a maintenance question, so a key changed in
  // one place has to be changed in the other. LayerKind::PopUp leaves out the tap outside.
  LayerManager::ShowLayer(LayerType::MaintainDialogLayer, LayerKind::PopUp,
                          Bundle()
                              .Put(DialogExtra::kTitle, title)
                              .Put(DialogExtra::kMsg, msg)
                              .Put(DialogExtra::kImg, imgUrl)
                              .Put(DialogExtra::kUrl, url)
                              .Put(DialogExtra::kCallback, callback));
}

void UITools::ShowPrivacyPolicyDialog(Action callbackOK, Action callbackCancel) {
  // Agreeing and declining each have a callback, and a tap outside is not offered as a third way
  // out.
  LayerManager::ShowLayer(
      LayerType::PrivacyPolicyDialogLayer, LayerKind::PopUp,
      Bundle().Put(DialogExtra::kCallbackOK, callbackOK).Put(DialogExtra::kCallbackCancel, callbackCancel));
}

void UITools::ShowUIBaseMainLayer() {
  // ACTION_ROOT_LAYER makes this a root layer, the kind that ends the pause in layer animations
  // begun by ShowStill.
  LayerManager::ShowLayer(LayerType::BaseMainLayer,
                          Intent::ACTION_ROOT_LAYER | Intent::ACTION_ANIM_NONE | Intent::ACTION_TOUCH_BLOCK);
}

void UITools::ShowRewardOverviewDialog(engine::Value itemCardList, int constraintColumnCount) {
  // The value must hold a std::vector of CfgAwardItem. The column count is passed on unchanged for
  // the layer to apply.
  LayerManager::ShowLayer(
      LayerType::UI_Common_Reward_Overview_Prefab,
      Intent::ACTION_ANIM_NONE | Intent::ACTION_BG_BLUR | Intent::ACTION_TOUCH_BLOCK,
      Bundle()
          .Put(UICommonRewardOverviewLayer::ItemCardListKey, itemCardList.To<std::vector<CfgAwardItem>>())
          .Put(UICommonRewardOverviewLayer::ConstraintColumnCountKey, constraintColumnCount));
}

void UITools::ShowBuyCurrencyDialog(CurrencyType currencyType, Action callback) {
  // Opens the whole shop as a screen. Every currency other than Coin leads to the diamond item, so
  // a new currency needs a branch of its own here. The callback goes under kShopClosed and not
  // under kCallback.
  LayerManager::ShowLayer(
      LayerType::ShopLayer, LayerKind::Screen,
      Bundle()
          .Put(DialogExtra::kCurrency,
               currencyType == CurrencyType::Coin ? Constant::CoinItemId : Constant::DiamondItemId)
          .Put(DialogExtra::kShopClosed, callback));
}

void UITools::ShowReConnectBattleDialog(const std::string& title, const std::string& msg, Action, Action) {
  LayerManager::ShowLayer(LayerType::ReconnectBattleDialogLayer, LayerKind::Dialog,
                          Bundle().Put(DialogExtra::kTitle, title).Put(DialogExtra::kMsg, msg));
}

void UITools::ShowReConnectDialog(int reconnectNum) {
  // Called again for each try, with 3, then 2, then 1. While the dialog is on top only its number
  // is refreshed, so it neither opens again nor piles up.
  if (IsOnTop(LayerType::EmptyDialogLayer)) {
    if (auto* dialog = LayerManager::GetLayer<BaseLayer>(LayerType::EmptyDialogLayer)) {
      // Refresh is called by its name with a single value, so this code needs to know no more of
      // the dialog than BaseLayer.
      const engine::Value number = reconnectNum;
      dialog->Call("Refresh", {&number, 1});
    }
    return;
  }
  ShowOnTop(LayerType::EmptyDialogLayer, LayerKind::DialogOnBlur,
            Bundle().Put(DialogExtra::kReconnectNum, reconnectNum));
}

// ---------------------------------------------------------------- waiting for the network

void UITools::ShowCommonLoadingIcon(int autoCloseSce, int loadingStyle, Action closeCallback) {
  // Style 1 gives the flags 9 and style 0 gives 10. Any other style gives 0, which sets no action
  // flag at all.
  const int actions = loadingStyle == 1 ? 9 : loadingStyle == 0 ? 10 : 0;
  LayerManager::ShowLayer(LayerType::CommonLoadingIcon, actions,
                          Bundle()
                              .Put(CommonLoadingIconLayer::kAutoCloseSce, autoCloseSce)
                              .Put(CommonLoadingIconLayer::kLoadingStyle, loadingStyle)
                              .Put(CommonLoadingIconLayer::CloseCallbackKey, closeCallback));
}

void UITools::HideCommonLoadingIcon() {
  LayerManager::Close(LayerType::CommonLoadingIcon);
}

bool UITools::IsCommonLoadingIcon() {
  // True only while the icon is the current layer. With a dialog above it the answer is false,
  // although the icon may still be open underneath.
  return IsOnTop(LayerType::CommonLoadingIcon);
}

void UITools::ShowCommonWeakNetError() {
  // The check keeps repeated reports of a weak signal from showing the sign again while it is on
  // top.
  if (!IsOnTop(LayerType::CommonWeakNetError)) ShowOnTop(LayerType::CommonWeakNetError, LayerKind::Sign, {});
}

void UITools::HideCommonWeakNetError() {
  LayerManager::Close(LayerType::CommonWeakNetError);
}

}  // namespace Game
