/*
 * Opens a panel from its resource key and runs a button that leads to one. Show alone decides
 * whether the button is there, from a config switch, CallupModel and the presence of the template;
 * Start and the events in the header lead to it. The panel is loaded on the first click that finds
 * a BaseLayer above, then kept and shown again.
 */
#include "social/friend_panels.h"

#include "config/load_config_mgr.h"
#include "foundation/singleton.h"
#include "social/friend_controller.h"
#include "ui/stack/base_layer.h"

namespace Game {

DESCRIBED(CallupDoor)

IUIView* LoadPanel(std::string_view key, engine::Object& parent) {
  AssetBundleManager& assets = AssetBundleManager::Instance();
  const std::string path = assets.FindPath(key);
  engine::Object* made = path.empty() ? nullptr : assets.LoadPrefabNotPool(path, &parent);
  return made ? made->Get<IUIView>() : nullptr;
}

void CallupDoor::Start() {
  Show();
  // Start is bound to kReconnected too, so this request goes out again after a reconnection.
  Singleton<FriendController>::Ref().OnReq1956();
}

void CallupDoor::Show() {
  const CallupModel& callup = Singleton<CallupModel>::Ref();
  const bool is_open = LoadConfigMgr::GetGlobalInt("CallUpSwitch") == 1 && callup.IsAwardsCollectable() &&
                       !AssetBundleManager::Instance().FindPath(LayerType::FriendCallup).empty();
  CallupButton->SetActive(is_open);
  CallupRedPoint->SetActive(callup.GetRedPointNum() > 0);
  if (is_open || !panel_) return;
  panel_->OnLeave();
  panel_->Object().SetActive(false);
}

void CallupDoor::OnCallupClicked() {
  const auto* screen = Object().GetAbove<BaseLayer>();
  if (!panel_ && screen) panel_ = LoadPanel(LayerType::FriendCallup, screen->Object());
  if (!panel_) return;
  panel_->Object().SetActive(true);
  panel_->OnEnter(nullptr);
}

}  // namespace Game
