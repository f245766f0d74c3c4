/*
 * Puts a client and its sandbox servers into one fixture, for tests that log in, lose the
 * connection and come back. The constructor points the client at the sandbox's HTTP port and
 * registers listeners that append login steps and the words "in" and "back" to one string. Tests
 * start with LogIn() and wait with UntilTold() for words in that string, which thus serves as both
 * trace and signal.
 */
#pragma once

#include <functional>
#include <string>

#include "battle/core/battle_reconnect_controller.h"
#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "foundation/app_info.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/message_center.h"
#include "foundation/scripts/lua_manager.h"
#include "foundation/start_up.h"
#include "model/player/player_model.h"
#include "net/login_controller.h"
#include "net/pb_net_mgr.h"
#include "publisher/sdk_manager.h"
#include "sandbox/change.h"
#include "sandbox/sandbox.h"
#include "tests/others_rest.h"
#include "tests/ui/stage.h"

namespace Game {

/// The game in its lobby scene, and all of its servers.
class LoginFlow : public GameStage {
 protected:
  LoginFlow() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/lua.bundle");
    LuaManager::Instance().Init();  // the scripts hear every message
    AppInfo::loginPort = servers.centre.http.Port();
    Singleton<SDKData>::Ref().Uuid = "maren";
    LoginController::ShowConnectToastCount = LoginController::ShowInitSdkCount = 0;
    engine::Object::Create("start").Add<DoOnMainThread>();
    StartUp::TouchSingletons();  // they hear what is told at the login
    LetOthersWork(world);
    MessageCenter::AddMsgListener(LoginController::LoginStepEvent,
                                  MessageHandler([this](engine::Args args) { Tell(args[0].ToText()); }));
    MessageCenter::AddMsgListener(LoginController::ProtRsp1002,
                                  MessageHandler([this](engine::Args args) { Tell("in"); }));
    MessageCenter::AddMsgListener(BattleReconnectController::ReconnectEvent,
                                  MessageHandler([this](engine::Args args) { Tell("back"); }));
    // LogIn() hands this layer to StartLogin, so it has to be open before a test logs in.
    host = LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, 3072);
  }
  // The listeners capture this and the singletons outlive the fixture, so both are cleaned up
  // here, while the servers and the trace still exist.
  ~LoginFlow() override {
    Singleton<PBNetMgr>::Ref().DisConnect();
    login.ClearData();
    MessageCenter::ClearALLMsgListener();
    AppInfo::loginPort = 10819;
    Singleton<CfgMgr>::Ref().Clear();
  }

  void Tell(const std::string& what) { told += what + " "; }
  /// The same for what takes seconds: these fly by.
  template <class F>
  bool UntilLater(F there) {
    return Until(there, 0.02f);
  }
  // Searches the whole trace: a word from an earlier login satisfies it at once unless told is
  // cleared first. Pass the closing space too, so that "in " cannot match the start of a longer
  // word.
  bool UntilTold(const std::string& what) {
    return Until([&] { return told.find(what) != told.npos; });
  }
  void LogIn() {
    login.StartLogin(host.Get(), 1, [this](ClientSocket::EStatus status) {
      Tell(status == ClientSocket::EStatus::CONN_OK ? "ok" : "failed");
    });
  }
  /// Something happens to the player's account while he looks on.
  void Change(const std::function<void(sandbox::Change&)>& work) {
    // The account is looked up by the id in PlayerModel, so a login has to come first.
    servers.loop.Do(
        [&] { sandbox::Change::Make(servers, Singleton<PlayerModel>::Ref().AccountInfo.userId, work); });
  }
  static bool Shows(const LayerType& type) {
    const IntentPtr top = LayerManager::GetCurLayerIntent();
    return top && top->LayerType.SameName(type);
  }

  sandbox::Sandbox servers{{.data = engine::Device::BuiltInFolder()}};
  LoginController& login = Singleton<LoginController>::Ref();
  engine::Ref<engine::Component> host;
  std::string told;
};

}  // namespace Game
