/*
 * Looks up one rival and offers to follow him. OnEnter and a reconnect both go through Ask; the
 * answer comes back as an event, which either fills the dialog or closes it.
 */
#include "social/ui_friend_battle_request.h"

#include "config/load_config_mgr.h"
#include "engine/services/settings.h"
#include "foundation/singleton.h"
#include "social/friend_controller.h"

namespace Game {

DESCRIBED(UIFriendBattleRequest)

void UIFriendBattleRequest::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  friendID_ = intent->Extras().Get(kFriendID);
  // Ask takes a hidden item to mean that no answer has come yet, so this must precede the call; a
  // reconnect after the answer then sends nothing.
  friendItem->Object().SetActive(false);
  Ask();
}

void UIFriendBattleRequest::Ask() {
  if (!friendItem->Object().ActiveSelf()) Singleton<FriendController>::Ref().OnReq1901(friendID_);
}

void UIFriendBattleRequest::OnSearchFriendEvent(const FriendModel::Friend& one) {
  if (one.friendID != friendID_) return;
  if (one.friendCount >= LoadConfigMgr::GetGlobalInt("friendMaxNumber"))
    return CloseSelf();  // he has no room
  Nobody->SetActive(false);
  friendItem->Object().SetActive(true);
  friendItem->SetFriend(one);
}

void UIFriendBattleRequest::OnClickSend() {
  Singleton<FriendController>::Ref().Follow(friendID_);
  CloseSelf();
}

void UIFriendBattleRequest::OnClickCheckBox() {
  engine::Settings::SetInt(FriendModel::NeverAskKey(), ToggleCheckBox->IsOn());
  engine::Settings::Save();
}

}  // namespace Game
