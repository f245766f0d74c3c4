/*
 * Brings the client from an empty scene to the login, and throws downloads away when they keep the
 * player from getting on. Awake sets up what must outlast the scene. Start loads the manifest,
 * whose callback leads through the base bundles, tables, sound and publisher kits to the request
 * for the server list, and the answer enters the login scene. From then on Update measures how
 * long the login or home scene shows no next step. Both the loading and this watch can end in
 * BeginAgain, which returns to the manifest or restarts the game.
 */
#include "app/main_scene.h"

#include <algorithm>
#include <utility>

#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "engine/window/window.h"
#include "foundation/app_info.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/fmod_component.h"
#include "foundation/language_mgr.h"
#include "foundation/scripts/lua_manager.h"
#include "foundation/start_up.h"
#include "foundation/timer.h"
#include "lobby/settings_controller.h"
#include "lobby/ui_lobby_main_ui_layer.h"
#include "login/login_layer.h"
#include "login/upgrade_res_layer.h"
#include "model/player/player_model.h"
#include "net/check_download_mgr.h"
#include "net/login_controller.h"
#include "publisher/analytics.h"
#include "publisher/qb_sdk2_bridge_callback.h"
#include "publisher/sdk_manager.h"
#include "ui/stack/input_key_mgr.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/scene_type.h"
#include "ui/stack/scenes.h"

namespace Game {

DESCRIBED(MainScene)

namespace {

// Open looks up "Canvas" and "Backdrop" by these names. The backdrop's order of -1 keeps the
// curtain behind everything on the other canvas.
constexpr std::string_view kScene = R"(
<template>
  <Camera name="UICamera" tag="MainCamera" position="0 0 -10" clears="1" clear_color="#12242c"/>
  <node name="LayerUI">
    <Canvas name="Backdrop" sorting_order="-1"/>
    <Canvas name="Canvas"/>
  </node>
</template>)";

/// Words of the login that every release has.
bool HasWords() {
  // One text stands for all: if it is empty, the language tables did not arrive.
  return !LanguageMgr::LanguageUI("UI_Login_LoginLayer_Prefab_3").empty();
}

template <class Screen>
bool Stands(const LayerType& type) {
  // IsOpen is asked first, so GetLayer is called only for a layer that is open.
  const Screen* screen = LayerManager::IsOpen(type) ? LayerManager::GetLayer<Screen>(type) : nullptr;
  return screen && screen->HasStart();
}

/// The player's next step stands before him: a button to tap, with words on it.
bool CanGoOn(const std::string& scene) {
  const bool is_in = scene == SceneType::HomeScene.Name;
  if (is_in && Singleton<PlayerModel>::Ref().BaseInfo.isNewbie)
    return true;  // he is asked for his name first
  return HasWords() && (is_in ? Stands<UILobbyMainUILayer>(LayerType::UI_Lobby_Main_Prefab)
                              : Stands<LoginLayer>(LayerType::LoginLayer));
}

}  // namespace

void MainScene::Open() {
  engine::Object* scene = engine::Template::Parse(kScene, "Scene_Main")->Make();
  engine::Object::Create("StartUp").Add<MainScene>([scene](MainScene& start) {
    start.rootUiCanvas = scene->FindBelow("Canvas");
    start.backdrop_ = scene->FindBelow("Backdrop");
  });
}

void MainScene::Awake() {
  BaseScene::Awake();
  SysPlatform::SDK_FLAG = AppInfo::publisherSdk;
  engine::LogInfo("login host {}", AppInfo::loginUrl);
  // Update has to go on watching in the login and home scenes, and callbacks hold this component,
  // so its object must outlive the first scene.
  Object().Persist();
  Object().Add<DoOnMainThread>();
  Object().Add<InputKeyMgr>();
  GameSceneManager::Create();
  Constant::ScreenResolution = engine::DisplaySize();
  StartUp::TouchSingletons();
  LoginController::LoginLog(101);
  engine::Device::KeepAwake(true);
}

void MainScene::Start() {
  Singleton<AssetBundleModel>::Ref().InitResourcePath();
  CheckDownloadMgr::CheckAndClearAppVersion();
  AssetBundleManager::Create().LoadMainManifestAsync([this] { LoadBaseAssetBundle(); });
}

void MainScene::LoadBaseAssetBundle() {
  AssetBundleManager::Instance().LoadAssetBundle(AssetBundleModel::BaseBundles);
  LoadAssetBundleFInish();
}

void MainScene::LoadAssetBundleFInish() {
  LoginController& login = Singleton<LoginController>::Ref();
  // The tables come before all else here, since the resource codes below are looked up through
  // LoadConfigMgr.
  Singleton<LoadConfigMgr>::Ref().LoadAll();
  const auto* curtain = AssetBundleManager::Instance().LoadPrefabNotPool(
      LoadConfigMgr::GetResourceCode("UI_Common_StartUp"), backdrop_.Get());
  // Without a curtain or words the downloads are to blame, if there are any. Returning here,
  // before sound and publisher kits are started, lets the second pass start them for the first
  // time. With no downloads, or with some that cannot be removed, loading goes on with what there
  // is.
  if ((!curtain || !HasWords()) && CheckDownloadMgr::HasDownloads() && !is_stuck_) return BeginAgain();
  HangCurtains();
  login.LoginStep(LoginModel::LoginStep::InitConfig);
  AudioMgr::Create();
  FmodComponent::Create();
  TimeActiomManager::Create();
  Singleton<SettingsController>::Ref().ResetResolution();
  InitSDK();
  LoginController::LoginLog(201);
  login.LoginStep(LoginModel::LoginStep::ServerList);
  login.GetServerList(this, [this] { ReplaceScene(); });
  // The login's largest picture is unpacked while the list is on its way.
  backdrop_picture_ = AssetBundleManager::Instance().LoadAsset<engine::Sprite>(
      LoadConfigMgr::GetResourceCode("UI_Lobby_SignIn_BG"));
  LuaManager::Instance().Init();
}

void MainScene::InitSDK() {
  Singleton<LoginController>::Ref().LoginStep(LoginModel::LoginStep::InitSDK);
  // Made before DoStart, so that a listener exists when the first answer comes.
  QBSDK2BridgeCallback::Instance();  // hears the answers
  SDKManager::GetInstance().DoStart();
  AdjustSdkManager::InitAdjust();
  KesTrinSDKManager::Init();
  SDKAppsFlyer::Init();
  TrackingIOSDKManager::Init();
}

void MainScene::ReplaceScene() {
  // The flag lets the login scene be entered from here once. When CheckObb holds the player back,
  // the flag stays false and a later call can still enter.
  if (GetSererlistSuccess || CheckDownloadMgr::CheckObb()) return;
  Singleton<LoginController>::Ref().LoginStep(LoginModel::LoginStep::LoginScene);
  GameSceneManager::Instance().EnterLoginScene(false);
  GetSererlistSuccess = true;
}

void MainScene::Update() {
  const std::string scene = engine::World::Get().SceneName();
  if (scene == SceneType::LoginScene.Name || scene == SceneType::HomeScene.Name)
    WatchOver(scene);
  else
    watched_.clear();
}

/// A release that shows no login, or no lobby, would show none at any later start, either: only a login
/// fetches the next one.
void MainScene::WatchOver(const std::string& scene) {
  // A frame counts for 0.1 seconds at most, so one long hitch cannot use up the patience: it takes
  // some thirty frames at the least.
  constexpr float kPatience = 3, kLongestFrame = 0.1f;
  // exchange hands back the former scene, so the count starts anew at each change. Below zero it
  // rests until then.
  if (std::exchange(watched_, scene) != scene) dark_ = 0;
  if (dark_ < 0) return;
  if (CanGoOn(scene)) {
    dark_ = -1;
    backdrop_picture_ = nullptr;  // the login holds it now
    return;
  }
  dark_ += std::min(engine::World::Get().Time.real_delta, kLongestFrame);
  if (dark_ > kPatience && CheckDownloadMgr::HasDownloads() && !is_stuck_) BeginAgain();
}

/// With the bundles that came with the program.
void MainScene::BeginAgain() {
  engine::LogError("What was downloaded leads nobody into the game, and is thrown away");
  CheckDownloadMgr::RejectDownloads();
  // If downloads are still there after the rejection, both callers stop coming here. Otherwise the
  // same broken files would be loaded and rejected without end.
  is_stuck_ = CheckDownloadMgr::HasDownloads();
  dark_ = 0;
  AssetBundle::ForgetAssets();
  // Once the login scene has been entered, the player may be signed in and layers may be open, so
  // the whole game restarts. Before that it is enough to release the bundles and load the manifest
  // again.
  if (GetSererlistSuccess) {
    Singleton<LoginController>::Ref().SignOut();
    return UgradeResLayer::RestartGame();
  }
  AssetBundleManager::Instance().ReleaseForRestartGame();
  AssetBundleManager::Instance().LoadMainManifestAsync([this] { LoadBaseAssetBundle(); });
}

}  // namespace Game
