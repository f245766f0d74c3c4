/*
 * Runs the login screen, from choosing a server to entering the lobby or the tutorial. A start can
 * come from a tap, the Enter key, an automatic login or a finished account link, and all of them
 * end in OnClickStart. It makes sure there is an account, sets the flags and hands over to
 * LoginController. When the server's answer reaches OnRsp1002, ReplaceScene picks the next scene.
 * Two flags carry the state: IsClickStartGameBtn marks a login under way, IsReplaceScene a start
 * that still has to change the scene.
 */
#include "login/login_layer.h"

#include <fmt/format.h>

#include <algorithm>

#include "config/load_config_mgr.h"
#include "config/word_tables.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "engine/window/input.h"
#include "foundation/app_info.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/language_mgr.h"
#include "lobby/notice_controller.h"
#include "lobby/player_controller.h"
#include "model/player/player_model.h"
#include "model/player/tutorial_model.h"
#include "net/login_controller.h"
#include "publisher/analytics.h"
#include "publisher/sdk_manager.h"
#include "tasks/tutorial_controller.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(LoginLayer)

using engine::LogUsual;

namespace {

double Now() {
  return engine::World::Get().Time.now;
}

/// What the servers take as an account: letters and digits of ASCII.
bool IsAccountName(const std::string& name) {
  // all_of is true for an empty string, hence the separate test. The ranges are written out so
  // that the locale plays no part; the bytes of a letter outside ASCII fail them.
  return !name.empty() && std::ranges::all_of(name, [](char c) {
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
  });
}

void EnterLobby() {
  GameSceneManager::Instance().EnterHomeScene(true);
}

}  // namespace

void LoginLayer::Awake() {
  BaseLayer::Awake();
  TextStartGame->SetText(LanguageMgr::LanguageUI("UI_Login_LoginLayer_Prefab_3"));
}

void LoginLayer::OnEnter(const IntentPtr& intent) {
  BaseLayer::OnEnter(intent);
  ImageAccountBg->Object().Parent()->SetActive(false);
  UserAgeIcon->SetActive(false);
  AccountButtons->SetActive(SysPlatform::IsUsingSDK());
  // Without the SDK the player types an account name, so the last accepted one is filled in.
  if (!SysPlatform::IsUsingSDK()) UserNameField->SetText(engine::Settings::GetText("UserName"));
  if (auto sprite = AssetBundleManager::Instance().LoadAsset<engine::Sprite>(
          LoadConfigMgr::GetResourceCode("UI_Lobby_SignIn_BG")))
    ImageBg->sprite = std::move(sprite);
  // A new visit to this screen waits for a tap again, even if an earlier one had linked an
  // account.
  enterGame_ = false;
}

void LoginLayer::Start() {
  // Locked while the options are being filled; FillServerListUI unlocks it at its end.
  ServerListUI->interactable = false;
  FillServerListUI();
  Run(StartByItself());
  Entries->SetActive(!SysPlatform::IsUsingSDK() || SysPlatform::IsDebug() ||
                     Singleton<LoginModel>::Ref().IsWhitelist());
  ShowVersion();
}

void LoginLayer::ShowVersion() {
  TextVer->SetText(fmt::format("{} {} ({})  {}", engine::Device::Platform(),
                               LoadConfigMgr::GetGlobalText("version"), AppInfo::SvnVersion,
                               AppInfo::BuildDatae));
}

// ---------------------------------------------------------------- the server

void LoginLayer::FillServerListUI() {
  const std::string stored = engine::Settings::GetText("ServerName", "内网");
  std::vector<std::string> names;
  int chosen = 0;
  for (const LoginModel::ServerInfo& server : Singleton<LoginModel>::Ref().ServerInfos) {
    // The size before the push is the index this server will get: the third one is found at size
    // 2. A stored name that is no longer in the list leaves 0, the first server, and of equal
    // names the last one counts.
    if (server.name == stored) chosen = static_cast<int>(names.size());
    names.push_back(server.name);
  }
  ServerListUI->SetOptions(std::move(names));
  ServerListUI->SetValueSilently(chosen);
  // Called directly so that the preselected server takes effect as a chosen one would: it sets
  // serverId_ and is stored.
  OnSelectServer();
  ServerListUI->interactable = true;
}

void LoginLayer::OnSelectServer() {
  const std::string& caption = ServerListUI->Caption->text;
  const LoginModel::ServerInfo* server = Singleton<LoginModel>::Ref().FindServerInfo(caption);
  // A caption without a server, as with an empty list, leaves serverId_ and the stored choice as
  // they were.
  if (!server) return;
  serverId_ = server->serverId;
  engine::Settings::SetText("ServerName", caption);
  engine::Settings::SetInt("ServerID", serverId_);
  engine::Settings::Save();
}

// ---------------------------------------------------------------- starting

engine::Routine LoginLayer::StartByItself() {
  co_await engine::Seconds(0.05f);
  // Taking the flag also clears it, so one request for an automatic login starts one login and a
  // later visit to the screen does not repeat it.
  if (std::exchange(SDKManager::AUTO_LOGIN, false)) StartAtOnce();
}

void LoginLayer::StartAtOnce() {
  // With the flag cleared IsHeldBack cannot refuse, whatever time has passed since the last tap.
  // Use this for starts that must go through.
  IsClickStartGameBtn = false;
  OnClickStart();
}

void LoginLayer::Update() {
  const engine::Input& input = engine::Input::Get();
  if (!input.KeyDown(engine::Key::Enter) && !input.KeyDown(engine::Key::KeypadEnter)) return;
  if (LayerManager::GetCurLayerIntent() != intent_) return;  // it answers what lies above
  // A start accepted earlier in this frame, for example by a button that took the same key press,
  // is not followed by a second one.
  if (startFrame_ != engine::World::Get().Time.frame) StartAtOnce();
}

/// While a login is under way, taps wait until the last accepted one is some seconds old.
bool LoginLayer::IsHeldBack() {
  const bool usesSdk = SysPlatform::IsUsingSDK(), isLogin = SysPlatform::isLogin();
  // The first two branches leave the flag alone, so they hold a tap back just when a login is
  // under way. The last one clears the flag, lets the tap through and starts a new interval. With
  // an interval of 5 and a login accepted at 20, a tap at 23 is refused and one at 25 passes.
  if (usesSdk && !isLogin) {
    engine::LogInfo("ClickInterval sdk IsUsingSDK:{}, isLogin :{}", usesSdk, isLogin);
  } else if (lastClickTime_ > 0 && Now() - lastClickTime_ < clickInterval_) {
    engine::LogInfo("click too fast....");
  } else {
    lastClickTime_ = Now();
    IsClickStartGameBtn = false;
  }
  return IsClickStartGameBtn;
}

void LoginLayer::OnClickStart() {
  if (IsHeldBack()) return;
  LoginController::LoginLog(502);
  if (!SysPlatform::IsUsingSDK()) {
    const std::string& name = UserNameField->text;
    // Tested before anything is stored, so a refused name replaces neither the saved one nor the
    // Uuid.
    if (!IsAccountName(name)) {
      ToastManage::MakeUIText(LanguageMgr::LanguageUI("profile_11"));
      return;
    }
    engine::Settings::SetText("UserName", name);
    engine::Settings::Save();
    Singleton<SDKData>::Ref().Uuid = name;
  } else if (!SysPlatform::isLogin()) {
    // Without a publisher login the game login cannot begin. The flags stay untouched here, so the
    // next tap is not held back by this one.
    SDKManager::GetInstance().DoStart();
    return;
  }
  // Set before StartLogin, whose callback clears the flag again; set afterwards, it could outlast
  // a callback that came at once and hold back later taps.
  IsClickStartGameBtn = true;
  IsReplaceScene = true;
  startFrame_ = engine::World::Get().Time.frame;
  if (const auto* names = Cfg_NameRandom_JsonReader::Get<Cfg_NameRandom_JsonReader>())
    Singleton<LoginModel>::Ref().randomName = names->CreateRandomName();
  Singleton<LoginController>::Ref().StartLogin(
      this, serverId_, [self = engine::Ref<LoginLayer>(this)](ClientSocket::EStatus status) {
        if (status == ClientSocket::EStatus::CONN_ERR) LoginController::ShowConnectToastCount = 0;
        if (self) self->IsClickStartGameBtn = false;
      });
}

// ---------------------------------------------------------------- into the game

void LoginLayer::OnRsp1002(bool battleWaits) {
  LogUsual("OnRsp1002 IsReplaceScene:{}", IsReplaceScene);
  // Takes the flag while reading it: one accepted start changes the scene once, and an answer that
  // no start here asked for leaves the scene alone.
  if (std::exchange(IsReplaceScene, false)) ReplaceScene(battleWaits);
}

void LoginLayer::ReplaceScene(bool battleWaits) {
  Singleton<LoginController>::Ref().LoginStep(LoginModel::LoginStep::HomeScene);
  SDKManager::GetInstance().EventEnterGame();
  AdjustSdkManager::TrackEventLogin();
  TrackingIOSDKManager::Login(Singleton<SDKData>::Ref().Uuid);
  // The login has been reported by now, so a player who returns to a battle is counted too; just
  // the choice of a scene is skipped.
  if (battleWaits) return;  // the server starts it
  TutorialController& tutorial = Singleton<TutorialController>::Ref();
  // The order decides: an unfinished tutorial level comes before the choice of a name, and that
  // before the lobby. A newbie reaches the lobby through the tutorial's next callback.
  if (Singleton<TutorialModel>::Ref().IsTutorialLevel())
    tutorial.RequestTutorialLevel();
  else if (Singleton<PlayerModel>::Ref().BaseInfo.isNewbie)
    tutorial.TriggerTutorial(TutorialController::TutorialType::ForceChangeName, {.next = &EnterLobby});
  else
    EnterLobby();
}

// ---------------------------------------------------------------- the publisher's account service

void LoginLayer::OnSDKLogoutEvent() {
  SDKManager::GetInstance().DoStart();
}

// An answer other than "Success" is ignored. Code "0" selects the words for an account without a
// link, but both texts lead to the same request, whose result comes to OnAccountLinkCallback.
void LoginLayer::OnAccountLinkCallbackEvent(const std::string& status, const std::string& code) {
  if (status != "Success") return;
  UITools::ShowAlert(
      LanguageMgr::LanguageUI(code == "0" ? "UI_SDK_41" : "UI_SDK_42"),
      [] { SDKManager::GetInstance().SetAcountLink(1); },
      LoadConfigMgr::GetResourceCode("UI_Common_SigninGoogle"));
}

void LoginLayer::OnAccountLinkCallback(const std::string& status) {
  if (status == "Success") {
    // Set before DoLogin, so that OnLoginSuccessEvent finds it however soon the login succeeds.
    enterGame_ = true;
    SDKManager::GetInstance().DoLogin();
  } else if (status == "Fail") {
    UITools::ShowConfirm(LanguageMgr::LanguageUI("UI_SDK_40"), Action());
  }
}

void LoginLayer::OnLoginSuccessEvent() {
  // After an ordinary publisher login the player still has to tap; after a link made on this
  // screen the game starts without another tap.
  if (enterGame_) StartAtOnce();
}

// ---------------------------------------------------------------- the other buttons

void LoginLayer::OnClickNotify() {
  Singleton<NoticeController>::Ref().ShowNoticeLayer();
}
void LoginLayer::OnClickUserCenter() {
  Singleton<PlayerController>::Ref().ShowUserCenter();
}
void LoginLayer::OnClickCustomer() {
  Singleton<PlayerController>::Ref().ShowCustomer(false);
}
void LoginLayer::OnClickShowUserAge() {
  UITools::ShowScrollDialog(LanguageMgr::LanguageUI("UI_Login_Age_title"),
                            LanguageMgr::LanguageUI("UI_Login_Age_content"));
}

}  // namespace Game
