/*
 * Drives linking the account to an outside sign-in and the question that follows when that sign-in
 * already belongs to another player. The setting dialog asks SDKManager for the current state,
 * draws itself from the answer, and lets _accountLinkStatus decide what a tap on the button does.
 * A link attempt may report another player; the tips dialog then fetches and shows that player. If
 * the user agrees, it requests the takeover and a fresh check, whose event the setting dialog also
 * handles.
 */
#include "login/account_link_dialogs.h"

#include <fmt/format.h>

#include "config/load_config_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/utility.h"
#include "model/people/friend_model.h"
#include "net/login_controller.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "publisher/sdk_manager.h"
#include "publisher/sdk_tesmo_japan.h"
#include "social/person_cells.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"
#include "ui/tiles/player_name.h"

namespace Game {

DESCRIBED(SdkAccountLinkSettingDialog)
DESCRIBED(SdkAccountLinkTipsDialog)

namespace {

std::string Words(const char* key) {
  return LanguageMgr::LanguageUI(key);
}

/// What SetAcountLink asks for; 1 belongs to the login screen.
enum LinkKind { kLink = 2, kUnlink = 3, kTakeOver = 4 };

}  // namespace

// ---------------------------------------------------------------- linking

void SdkAccountLinkSettingDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Until the check answers, the state is unknown and the button stays disabled, so nobody can
  // link or unlink on a guess.
  _accountLinkStatus = AccountStatu::None;
  TxtLinkState->SetText(Words("UI_SDK_49"));
  Btnlink->interactable = false;
  SetPicture(Btnlink->Get<engine::Image>(), "UI_Sdk_NewBTN5");
  TxtAccountLinkBtn->SetText("");
  TxtAccountLinkBtn->Object().SetActive(false);
  // Asked last, so that the answer, however soon it comes, is not overwritten by the reset above.
  OnClickRefreshLink();
}

void SdkAccountLinkSettingDialog::OnClickRefreshLink() {
  SDKManager::GetInstance().AccountLinkChect();
}

void SdkAccountLinkSettingDialog::OnAccountLinkCallbackEvent(const std::string& status,
                                                             const std::string& code,
                                                             const std::string& platform) {
  // Linked needs both a successful check and a code other than "0". For example, "Success" with
  // "1" shows the account as linked, while "Success" with "0" and a check that failed both show it
  // as unlinked.
  status == "Success" && code != "0" ? ShowLinked(platform) : ShowUnlinked();
}

void SdkAccountLinkSettingDialog::ShowLinked(const std::string& platform) {
  SetPicture(Btnlink->Get<engine::Image>(), "UI_Sdk_NewBTN3");
  TxtAccountLinkBtn->Object().SetActive(true);
  TxtAccountLinkBtn->SetText(Words("UI_SDK_25"));
  // An empty platform is shown as Google. This is the usual way after a fresh link, because
  // OnAccountLinkCallback has no platform to pass and hands over "", which gives "Sign with
  // Google".
  TxtLinkState->SetText(
      Format(Words("UI_SDK_38"), fmt::format("Sign with {}", platform.empty() ? "Google" : platform)));
  _accountLinkStatus = AccountStatu::Linked;
  Btnlink->interactable = true;
}

void SdkAccountLinkSettingDialog::ShowUnlinked() {
  TxtAccountLinkBtn->SetText(Words("UI_SDK_24"));
  TxtLinkState->SetText(Words("UI_SDK_39"));
  _accountLinkStatus = AccountStatu::UnLink;
  Btnlink->interactable = true;
}

void SdkAccountLinkSettingDialog::OnClickAccountLink() {
  // The three states lead to three requests: ask again, link, or unlink. Unlinking is the one that
  // asks the player first.
  switch (_accountLinkStatus) {
    case AccountStatu::None:
      OnClickRefreshLink();
      break;
    case AccountStatu::UnLink:
      SDKManager::GetInstance().SetAcountLink(kLink);
      break;
    case AccountStatu::Linked:
      UITools::ShowConfirm(Words("UI_SDK_51"),
                           Owned(this, [] { SDKManager::GetInstance().SetAcountLink(kUnlink); }), {}, {},
                           LoadConfigMgr::GetResourceCode("UI_Common_SigninGoogle"));
      break;
  }
}

// The meaning of text depends on status: with "linked" it names the account that already holds the
// sign-in, with "Fail" it is the message to show. "linked" changes nothing on this dialog, since
// the player must first decide in the tips dialog. A status that is not listed has no effect.
void SdkAccountLinkSettingDialog::OnAccountLinkCallback(const std::string& status, const std::string& text) {
  if (status == "Success" || status == "linksuccess") {
    ShowLinked("");
    ToastManage::MakeUIText(Words("UI_SDK_36"));
  } else if (status == "linked") {
    SDKTesmoJapan::ShowAccountLinkTipsDialog(text);
  } else if (status == "unLinkSuccess") {
    ShowUnlinked();
    ToastManage::MakeUIText(Words("UI_SDK_37"));
  } else if (status == "Fail") {
    ToastManage::MakeUIText(text);
  }
}

void SdkAccountLinkSettingDialog::OnClickRule() {
  SDKTesmoJapan::ShowSdkRuleDialog(0);
}
void SdkAccountLinkSettingDialog::OnClickAgreement() {
  UITools::ShowScrollDialog(Words("UI_SDK_27_1"), Words("UI_SDK_46"));
}
void SdkAccountLinkSettingDialog::OnClickRebackLogin() {
  // Closes this dialog before the switch of accounts begins.
  OnCloseLayer();
  SDKManager::GetInstance().DoSwitchAccount();
}
void SdkAccountLinkSettingDialog::OnCloseLayer() {
  LayerManager::Close(LayerType::UI_Sdk_AccountLink_Setting_Prefab);
}

// ---------------------------------------------------------------- linked to somebody else

void SdkAccountLinkTipsDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Requests the other player's data; UpdatePlayerInfo draws the row when the answer arrives as an
  // event. Until then the dialog has no row.
  Singleton<LoginController>::Ref().OnReq1012(intent->Extras().Get(SDKTesmoJapan::kLinkedAccount));
}

void SdkAccountLinkTipsDialog::UpdatePlayerInfo(engine::Args payload) {
  // An empty payload becomes a default message, whose userid is 0, so it takes the same way out as
  // an answer without a player.
  const auto role = payload.empty() ? Protocol::RoleBaseInfo() : payload[0].To<Protocol::RoleBaseInfo>();
  if (role.userid() == 0) return;
  // The row is built once and filled again by later answers. If the prefab cannot be loaded,
  // friendItem_ stays null and the next answer tries anew.
  if (!friendItem_) {
    const engine::Object* row =
        UITools::LoadPrefab(LoadConfigMgr::GetResourceCode("UI_Lobby_Friend_Item"), FriendItemTrans.Get());
    friendItem_ = row ? row->Get<UIFriendItem>() : nullptr;
    if (!friendItem_) return;
    friendItem_->InteractionType = UIFriendItem::InteractionTypes::Forbidden;
    friendItem_->Object().SetLocalPosition({0, -16, 0});
  }
  FriendModel::Friend shown;
  shown.SetAvatar(role.avatar());
  shown.name = role.username();
  shown.namePinYin = PinyinTools::GetFirstPinyin(shown.name);
  shown.lv = role.level();
  shown.status = -1;
  shown.stars = role.starts();
  shown.playerID = role.userid();
  friendItem_->SetFriend(shown);
  PlayerNameFactory::OnReqProtePlayerName(role.userid());
}

void SdkAccountLinkTipsDialog::OnClickSure() {
  OnCloseLayer();
  // The takeover is requested before the check. The answer to the check arrives as the event from
  // which the setting dialog redraws its state.
  SDKManager::GetInstance().SetAcountLink(kTakeOver);
  SDKManager::GetInstance().AccountLinkChect();
}
void SdkAccountLinkTipsDialog::OnClickCancel() {
  OnCloseLayer();
}
void SdkAccountLinkTipsDialog::OnCloseLayer() {
  LayerManager::Close(LayerType::UI_Sdk_AccountLink_Tips_Prefab);
}

}  // namespace Game
