/*
 * Opens the first layer of each scene once the base class has started. The login scene also clears
 * the account error left from before, starts the platform SDK and the music, while the curtain
 * layer decides by what lies beneath it how it shows itself.
 */
#include "login/login_scene.h"

#include "config/load_config_mgr.h"
#include "engine/motion/animator.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/fmod_component.h"
#include "lobby/notice_controller.h"
#include "net/login_controller.h"
#include "publisher/sdk_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(LoginScene)
DESCRIBED(LoadingScene)
DESCRIBED(LoadingLayer)

void LoginScene::Start() {
  BaseScene::Start();
  Singleton<NoticeController>::Create();
  Singleton<LoginModel>::Ref().IsAccountError = false;
  LayerManager::ShowLayer(LayerType::LoginLayer, LayerKind::RootScreen);
  SDKManager::GetInstance().DoStart();
  FmodComponent::PlayBGMByKey("Login");
}

void LoadingScene::Awake() {
  BaseScene::Awake();
  LayerManager::ShowLayer(LayerType::UI_CommonLoadingLayer_Prefab, LayerKind::RootScreen);
  LoginController::LoginLog(501);
}

void LoadingLayer::OnEnter(const IntentPtr& intent) {
  BaseLayer::OnEnter(intent);
  // With no layer beneath there is nothing to close over, so the animator goes straight to its
  // closed state.
  BaseLayer* covered = LayerManager::GetParentLayer();
  if (covered)
    covered->ShowAgain();
  else if (auto* animator = Get<engine::Animator>())
    animator->Play("closed");
}

void LoadingLayer::Start() {
  const auto sprite = AssetBundleManager::Instance().LoadAsset<engine::Sprite>(
      LoadConfigMgr::GetResourceCode(BACKGROUND_PATH));
  // The image is optional and the sprite may fail to load; in both cases the layer is left as it
  // came.
  if (ImgBg && sprite) ImgBg->sprite = sprite;
}

}  // namespace Game
