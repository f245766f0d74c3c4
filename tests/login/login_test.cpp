/*
 * Opens the login scene and checks its widgets, dialogs and server choice against a sandbox. The
 * fixture fills the server list and the user name itself; Open() then enters the scene and waits
 * for the login layer, after which tests tap widgets by name. What happened is read from the
 * stored settings, the top layer and the number of login requests that the sandbox counted.
 * Replies are spoiled or withheld with Spoil, and messages are dispatched by hand where a test
 * needs an event without its sender.
 */
#include <chrono>

#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "foundation/app_info.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/message_center.h"
#include "net/login_controller.h"
#include "publisher/sdk_manager.h"
#include "sandbox/sandbox.h"
#include "tests/config/settings.h"
#include "tests/ui/stage.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {
namespace {

using engine::Settings::GetInt;
using engine::Settings::GetText;

class LoginScreens : public GameStage {
 protected:
  LoginScreens() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    AppInfo::loginUrl = "127.0.0.1";
    AppInfo::loginPort = servers.centre.http.Port();
    engine::Object& queue = engine::Object::Create("Queue");
    // Opening the login scene and moving to the lobby change the scene, and the queue must survive
    // that.
    queue.Persist();
    queue.Add<DoOnMainThread>();
    model.ServerInfos = {{1, "内网"}, {2, "East"}};
    engine::Settings::SetText("UserName", "Maren");
  }
  // model refers to the singleton, so the assignment resets the shared object for the next test.
  ~LoginScreens() override {
    Singleton<CfgMgr>::Ref().Clear();
    SysPlatform::SDK_FLAG = false;
    model = LoginModel();
  }

  // Waits at most 20 frames for the layer and gives it two more to settle. A failed ASSERT leaves
  // this method but not the test that called it.
  void Open() {
    GameSceneManager::Instance().EnterLoginScene(false);
    for (int i = 0; i < 20 && !Shown(LayerType::LoginLayer); ++i) Step();
    Step(2);
    ASSERT_TRUE(Shown(LayerType::LoginLayer));
  }
  static bool Shown(const LayerType& type) {
    const IntentPtr top = LayerManager::GetCurLayerIntent();
    return top && top->LayerType.SameName(type);
  }
  static std::string Words(std::string_view name) { return Find(name)->Get<engine::Text>()->text; }
  /// Answers come while the game's time all but stands still.
  template <class F>
  bool Until(F there) {
    // Hides the stage's Until with one of 0.0001 s a frame: a thousand frames spent waiting for a
    // server advance the game by 0.1 s, so timeouts and countdowns hardly move.
    return GameStage::Until(there, 0.0001f);
  }
  int Logins() const { return servers.centre.http.RequestCount("/usercenter/loginWeb"); }

  sandbox::Sandbox servers;
  LoginModel& model = Singleton<LoginModel>::Ref();
};

TEST_F(LoginScreens, AServerListThatFailsCanBeAskedForAgain) {
  BaseLayer* host = LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, 3072);
  // Four ways to fail: an error status, a page that is not JSON, an entry that lacks fields, and a
  // reply cut after 9 bytes. Without a count, Spoil holds for one request, so the one that OkBtn
  // sends gets the real list with its single server.
  for (const sandbox::HttpReply& spoiled :
       {sandbox::HttpReply{.status = 503},
        sandbox::HttpReply{.body = "<html>Sign in to this hotel's network</html>"},
        sandbox::HttpReply{.body = R"({"svrlist":[{"serverId":"1"}]})"},
        sandbox::HttpReply{.status = 0, .cut_after = 9}}) {
    SCOPED_TRACE(spoiled.status ? spoiled.body : "cut");
    bool there = false;
    servers.centre.http.Spoil("/usercenter/getSvrList", spoiled);
    Singleton<LoginController>::Ref().GetServerList(host, [&] { there = true; });
    EXPECT_TRUE(Until([] { return Shown(LayerType::AlertDialogLayer); }));
    Tap("OkBtn");
    EXPECT_TRUE(Until([&] { return there; }));
    EXPECT_TRUE(Shown(LayerType::UI_CommonRootLayer));
    EXPECT_EQ(model.ServerInfos.size(), 1u);
  }
}

// A server list and a stored name, with the choice they must lead to. The index in the dropdown
// and the server's id are separate: in the third row, index 0 stands for id 3.
struct ServerCase {
  const char* name;
  std::vector<LoginModel::ServerInfo> list;
  const char* stored;  // none: nothing
  int chosen;          // in the list
  const char* name_after;
  int id_after;

  // GoogleTest finds this by its name and prints the row's name when a case fails, not its bytes.
  friend void PrintTo(const ServerCase& row, std::ostream* out) { *out << row.name; }
};
class ServerChoice : public LoginScreens, public testing::WithParamInterface<ServerCase> {};

TEST_P(ServerChoice, FollowsWhatIsStored) {
  model.ServerInfos = GetParam().list;
  if (GetParam().stored) engine::Settings::SetText("ServerName", GetParam().stored);
  Open();
  EXPECT_EQ(Find("ServerListUI")->Get<engine::Dropdown>()->value, GetParam().chosen);
  EXPECT_EQ(GetText("ServerName"), GetParam().name_after);
  EXPECT_EQ(GetInt("ServerID"), GetParam().id_after);
}

// With nothing stored, 内网 wins although it comes second. A stored name wins if the list has it;
// "gone" is not there and neither is 内网, so the first entry is taken. An empty list leaves the
// name empty and the id 0.
INSTANTIATE_TEST_SUITE_P(
    Login, ServerChoice,
    testing::Values(ServerCase{"the_usual_one", {{1, "East"}, {2, "内网"}}, nullptr, 1, "内网", 2},
                    ServerCase{"the_stored_one", {{1, "内网"}, {2, "East"}}, "East", 1, "East", 2},
                    ServerCase{"the_first_without_it", {{3, "West"}, {2, "East"}}, "gone", 0, "West", 3},
                    ServerCase{"none_from_an_empty_list", {}, nullptr, 0, "", 0}),
    [](const auto& row) { return std::string(row.param.name); });

TEST_F(LoginScreens, ServersAreChosenFromTheList) {
  Open();
  Tap("ServerListUI");
  Step(2);
  engine::Dropdown& list = *Find("ServerListUI")->Get<engine::Dropdown>();
  ASSERT_TRUE(list.Opened());
  // Index 1 is the second server of the fixture's list, East with id 2, and both its name and its
  // id must be stored.
  list.SetValue(1);
  EXPECT_EQ(GetText("ServerName"), "East");
  EXPECT_EQ(GetInt("ServerID"), 2);
}

TEST_F(LoginScreens, TellWhoTheyAreFor) {
  Open();
  EXPECT_EQ(Words("TextVer"), "Linux 1 (" + AppInfo::SvnVersion + ")  2021/10/14");
  EXPECT_EQ(Find("UserNameField")->Get<engine::InputField>()->text, "Maren");
  EXPECT_TRUE(Find("Entries")->Active());
  EXPECT_FALSE(Find("AccountButtons")->Active()) << "nobody would answer";
  SysPlatform::SDK_FLAG = true;
  // The layer is opened afresh for both values. With the SDK flag set the account buttons show in
  // either case, while the entries show just for a whitelisted player.
  for (const bool whitelisted : {false, true}) {
    model.iswhitelist = whitelisted;
    Open();
    EXPECT_EQ(Find("Entries")->Active(), whitelisted);
    EXPECT_TRUE(Find("AccountButtons")->Active());
  }
}

TEST_F(LoginScreens, ANameThatServersCannotTakeSendsNothing) {
  Open();
  for (const char* name : {"", "two words", "小满"}) {
    Find("UserNameField")->Get<engine::InputField>()->SetText(name);
    Tap("BtnStart");
    // Lets 360 frames pass before counting, so that a request sent late would be noticed as well.
    Step(60 * 6);
    EXPECT_EQ(Logins(), 0) << name;
  }
  EXPECT_EQ(GetText("UserName"), "Maren");
}

TEST_F(LoginScreens, QuickTapsStartOneLogin) {
  // Nine login requests stay without an answer, so the scene remains and the button can be tapped
  // again.
  servers.centre.http.Spoil("/usercenter/loginWeb", {.silent = true}, 9);
  Open();
  Tap("BtnStart");
  Tap("BtnStart");
  EXPECT_TRUE(Until([&] { return Logins() == 1; }));
  // Five frames of one second separate this tap from the quick pair before it, so it counts as a
  // new start.
  Step(5, 1);
  Tap("BtnStart");
  EXPECT_TRUE(Until([&] { return Logins() == 2; }));
  Tap("BtnStart");
  // The tap and the Enter key together must add one login, and twenty more frames give a surplus
  // one the chance to appear.
  engine::Input::Get().Tap(engine::Key::Enter);  // reaches the button that was tapped last as well
  EXPECT_TRUE(Until([&] { return Logins() == 3; }));
  Step(20);
  EXPECT_EQ(Logins(), 3);
}

TEST_F(LoginScreens, LeadIntoTheLobbyWhichSurvivesALostConnection) {
  Open();
  MessageCenter::DispatchMessage(LoginController::ProtRsp1002, false);
  Step(20);
  EXPECT_EQ(world.SceneName(), SceneType::LoginScene.Name);  // nobody has started
  Tap("BtnStart");
  ASSERT_TRUE(Until([&] { return world.SceneName() == SceneType::HomeScene.Name; }));
  Step(5);

  // Kept as a copy, to check later that the same layer is still open, even if others lie on top of
  // it.
  const LayerType lobby = LayerManager::GetCurLayerIntent()->LayerType;
  servers.game.CloseAll();
  // Puts a 0.02 s frame into each round of the nearly still Until, so about fifty rounds make a
  // second of game time.
  const auto later = [this](auto there) {
    return Until([&] {
      servers.loop.Do([] {});  // the seconds fly by, but never while a server still has work
      Step(1, 0.02f);
      return there();
    });
  };
  // The dialog must be seen to come before its absence means anything; otherwise the second wait
  // would be over at once.
  ASSERT_TRUE(later([] { return Shown(LayerType::EmptyDialogLayer); }));
  ASSERT_TRUE(later([] { return !Shown(LayerType::EmptyDialogLayer); }));
  EXPECT_TRUE(LayerManager::IsOpen(lobby)) << "maybe below his first presents";
  EXPECT_EQ(Logins(), 2);
}

TEST_F(LoginScreens, StayWhileABattleWaits) {
  // The server stays silent, so the two messages dispatched below are the answers that the screen
  // gets.
  servers.centre.http.Spoil("/usercenter/loginWeb", {.silent = true});
  Open();
  Tap("BtnStart");
  // The first message answers the tap and its true keeps the player here. The false after it would
  // otherwise lead to the lobby, but no login is waiting for it any more.
  MessageCenter::DispatchMessage(LoginController::ProtRsp1002, true);
  MessageCenter::DispatchMessage(LoginController::ProtRsp1002, false);  // this one is nobody's answer
  Step(20);
  EXPECT_EQ(world.SceneName(), SceneType::LoginScene.Name);
}

TEST_F(LoginScreens, StartTheGameForTheAccountService) {
  servers.centre.http.Spoil("/usercenter/loginWeb", {.silent = true}, 9);
  // Makes Open() start a login without a tap. The flag must be used up by that, or the next visit
  // to the scene would log in again.
  SDKManager::AUTO_LOGIN = true;  // another account has been chosen
  Open();
  EXPECT_TRUE(Until([&] { return Logins() == 1; }));
  EXPECT_FALSE(SDKManager::AUTO_LOGIN);

  // Dispatches an event and returns the words of the dialog it raised. If the top layer has no
  // message the result is empty and nothing is closed, which keeps the login layer open.
  const auto tell = [](const auto& event, auto... payload) {
    MessageCenter::DispatchMessage(event, payload...);
    const IntentPtr top = LayerManager::GetCurLayerIntent();
    const std::string words = top->Extras().Get(DialogExtra::kMsg);
    if (!words.empty()) LayerManager::CloseLayer();
    return words;
  };
  const auto text = [](const char* key) { return LanguageMgr::LanguageUI(key); };
  EXPECT_EQ(tell(SDKManager::SDK_Event_AccountLinkCheck, "Success", "0", ""), text("UI_SDK_41"));
  EXPECT_EQ(tell(SDKManager::SDK_Event_AccountLinkCheck, "Success", "7", ""), text("UI_SDK_42"));
  EXPECT_EQ(tell(SDKManager::SDK_Event_AccountLinkCheck, "Fail", "0", ""), "");
  EXPECT_EQ(tell(SDKManager::SDK_Event_AccountLinkCallBack, "Fail", ""), text("UI_SDK_40"));
  // While the first login is unanswered, this event must not start another. After an account has
  // been linked successfully, the same event brings the second login.
  tell(SDKManager::SDK_Event_LoginSuccess);
  Step(20);
  EXPECT_EQ(Logins(), 1);
  tell(SDKManager::SDK_Event_AccountLinkCallBack, "Success", "");
  tell(SDKManager::SDK_Event_LoginSuccess);
  EXPECT_TRUE(Until([&] { return Logins() == 2; }));
}

TEST_F(LoginScreens, TheLoadingSceneShowsTheCurtain) {
  // This test does without Open(), so it creates the scene manager itself before the scene is
  // loaded.
  GameSceneManager::Create();
  world.LoadSceneNow(SceneType::LoadingScene.Name);
  Step();
  EXPECT_TRUE(Shown(LayerType::UI_CommonLoadingLayer_Prefab));
  EXPECT_TRUE(Find("ImgBg")->Get<engine::Image>()->sprite);
  EXPECT_TRUE(Until([&] { return servers.centre.http.RequestCount("/usercenter/log") == 1; }));
  EXPECT_NE(servers.centre.http.Latest("/usercenter/log").Field("data").find("501"), std::string::npos);
}

TEST_F(LoginScreens, ShowHowFarTheLoginIs) {
  Open();
  const auto after = [&](int step) {
    MessageCenter::DispatchMessage(LoginController::LoginStepEvent, step);
    return Words("StepText");
  };
  EXPECT_EQ(after(7000), LanguageMgr::LanguageUI("ui_login_step_7000"));
  EXPECT_EQ(after(11000), "");
}

TEST_F(LoginScreens, WaitingForTheConnectionEnds) {
  SetGlobal("maxReconnectTime", "3");
  Open();
  // The game's time nearly stands still, so the countdown passes this test only if it runs on
  // unscaled time.
  world.Time.scale = 0.0001f;  // a paused replay
  UITools::ShowReConnectDialog(3);
  std::string shown;
  for (int second = 0; second < 3; ++second) {
    // Cuts off the fixed words of system_5 and keeps the dots and the number. Two frames of 0.5 s
    // make one second, so the rounds read ".(3)", "..(2)" and "...(1)".
    shown += Words("TextMsg").substr(LanguageMgr::LanguageUI("system_5").size()) + " ";
    Step(2, 0.5f);
  }
  EXPECT_EQ(shown, ".(3) ..(2) ...(1) ");
  EXPECT_FALSE(Shown(LayerType::EmptyDialogLayer));
  EXPECT_TRUE(Shown(LayerType::AlertDialogLayer));
  EXPECT_TRUE(Singleton<LoginController>::Ref().IsReconnectTimeOut());
  world.Time.scale = 1;
  Tap("OkBtn");
  EXPECT_FALSE(Singleton<LoginController>::Ref().IsReconnectTimeOut());
}

TEST_F(LoginScreens, MaintenanceIsToldWithTheServersPicture) {
  Open();
  std::string told;
  const auto ask = [&](const std::string& picture) {
    UITools::ShowMaintainDialog("closed", "until six", picture, "", [&] {
      // Tells whether the dialog was still on top when the callback ran; "answered " means that
      // the callback comes before the layer is closed.
      told += Shown(LayerType::MaintainDialogLayer) ? "answered " : "closed ";
    });
    EXPECT_EQ(Words("TextMsg"), "until six");
    return Find("Img")->Get<engine::Image>();
  };
  engine::Image* image = ask("");
  const engine::SpritePtr own = image->sprite;
  Tap("CloseButton");
  Step(2);
  EXPECT_EQ(told, "answered ");
  EXPECT_TRUE(Shown(LayerType::LoginLayer));

  // Has to exist before the dialog asks for the picture, so that the failure is recorded.
  engine::LogRecorder log;
  image = ask("http://127.0.0.1:" + std::to_string(servers.centre.http.Port()) + "/missing.png");
  EXPECT_TRUE(Until([&] { return log.Has("No picture from"); }));
  // A picture that cannot be loaded leaves the dialog's own sprite, the one remembered from the
  // call without an address.
  EXPECT_EQ(image->sprite, own);
}

}  // namespace
}  // namespace Game
