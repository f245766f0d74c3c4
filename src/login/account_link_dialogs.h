/*
 * Declares the two dialogs that tie an account to an outside sign-in. Both work by request and
 * event: a click or OnEnter sends a request, and the answer comes back to a private handler that
 * the EVENTS list binds to an event of SDKManager or LoginController. The dialogs hold no pointer
 * to each other; they meet through those events.
 */
#pragma once

#include <string>

#include "engine/core/value.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "net/login_controller.h"
#include "publisher/sdk_manager.h"
#include "ui/stack/base_layer.h"

namespace Game {

class UIFriendItem;

/// Links the account to a sign-in of another service, or ends that.
class SdkAccountLinkSettingDialog : public BaseDialogLayer {
 public:
  // None means that no check has answered yet, which differs from UnLink, a state shown after an
  // answer.
  enum class AccountStatu { None = -1, UnLink, Linked };

  void OnEnter(const IntentPtr& intent) override;
  void OnClickAccountLink();
  void OnClickRefreshLink();
  void OnClickRule();
  void OnClickAgreement();
  void OnClickRebackLogin();
  void OnCloseLayer();

 private:
  // Answer to a check of the current state; a code of "0" means not linked.
  void OnAccountLinkCallbackEvent(const std::string& status, const std::string& code,
                                  const std::string& platform);
  // Answer to a request to link or unlink, with its own status words.
  void OnAccountLinkCallback(const std::string& status, const std::string& text);
  void ShowLinked(const std::string& platform);
  void ShowUnlinked();

  engine::Ref<engine::Button> Btnlink;
  engine::Ref<engine::Text> TxtAccountLinkBtn, TxtLinkState;
  // Written together with the button and its texts by ShowLinked and ShowUnlinked, so what is
  // shown and what a tap does stay in step.
  AccountStatu _accountLinkStatus = AccountStatu::None;

  DESCRIBE(SdkAccountLinkSettingDialog, BaseDialogLayer, FIELDS(Btnlink, TxtAccountLinkBtn, TxtLinkState),
           METHODS(OnClickAccountLink, OnClickRefreshLink, OnClickRule, OnClickAgreement, OnClickRebackLogin,
                   OnCloseLayer),
           EVENTS(OnAccountLinkCallbackEvent, SDKManager::SDK_Event_AccountLinkCheck, OnAccountLinkCallback,
                  SDKManager::SDK_Event_AccountLinkCallBack))
};

/// The other service's sign-in already leads to another player, who is shown: link it to this one instead?
class SdkAccountLinkTipsDialog : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnClickSure();
  void OnClickCancel();
  void OnCloseLayer();

 private:
  void UpdatePlayerInfo(engine::Args payload);  // the player, as the server knows him

  engine::Ref<engine::Object> FriendItemTrans;
  // Null until the first answer that names a player; its parent is FriendItemTrans.
  engine::Ref<UIFriendItem> friendItem_;

  DESCRIBE(SdkAccountLinkTipsDialog, BaseDialogLayer, FIELDS(FriendItemTrans),
           METHODS(OnClickSure, OnClickCancel, OnCloseLayer),
           EVENTS(UpdatePlayerInfo, LoginController::CheckPlayerInfoEvent))
};

}  // namespace Game
