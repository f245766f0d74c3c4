/*
 * Runs the login client against the sandbox servers, from the server list to the lobby and through
 * lost connections, refusals and second logins. Most tests log in, wait for "in " in the fixture's
 * trace, disturb something on the server and then check which dialog, scene or trace word follows.
 * Server state is mostly changed through servers.loop.Do, while Until and Step move the client's
 * frames on. Many waits end with a named button being tapped, because the way out of a dialog is
 * part of what is tested.
 */
#include "tests/login/login_flow.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <future>
#include <thread>

#include "engine/services/device.h"
#include "foundation/scripts/lua_manager.h"
#include "foundation/time_tools.h"
#include "model/cards/card_model.h"
#include "model/cards/collecting_model.h"
#include "model/player/player_model.h"
#include "net/update_heartbeat.h"
#include "proto/proto_Request/LoginRequest.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {
namespace {

TEST_F(LoginFlow, LeadsFromTheServerListIntoTheGame) {
  bool listed = false;
  login.GetServerList(host.Get(), [&] { listed = true; });
  ASSERT_TRUE(Until([&] { return listed; }));
  EXPECT_EQ(Singleton<LoginModel>::Ref().ServerInfos[0].name, "内网");

  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  // Comparing the whole string, not just its end, also proves the order of the steps and that none
  // was told twice.
  EXPECT_EQ(told, "7000 9000 9300 10000 10100 in ");
  EXPECT_EQ(Singleton<PlayerModel>::Ref().AccountInfo.userId, Singleton<LoginModel>::Ref().userId);
  EXPECT_NE(Singleton<TimeTools>::Ref().serverTimeMs(), 0);
  EXPECT_EQ(Singleton<LoginModel>::Ref().ServerVersion, "sandbox");
  EXPECT_EQ(Singleton<LoginModel>::Ref().serverName, "内网");
  int heroes = 0;
  // Counts the ids in initTeam for which the card model has a card, so 4 means that four heroes of
  // the first team came with the login.
  for (const int hero : LoadConfigMgr::GetGlobalInts("initTeam"))
    heroes += Singleton<CardModel>::Ref().Get(hero) != nullptr;
  EXPECT_EQ(heroes, 4);
}

TEST_F(LoginFlow, TakesRepliesInSinglePackedBytes) {
  // With pieces of one byte, a message reaches the client in many reads, so it has to be gathered
  // before it can be unpacked and parsed.
  servers.game.SetPieceSize(1);
  servers.game.SetCompressed(true);
  LogIn();
  EXPECT_TRUE(UntilTold("in ")) << told;
  EXPECT_EQ(Singleton<PlayerModel>::Ref().AccountInfo.uuid, "maren");
}

// One server code with the dialog it must raise and the button that answers it. The two suites
// read told differently: ServerCodes looks for it in the trace, while ServerCodesOnTheWayBack
// takes it as a scene name, where an empty text means that the player gets back into the game.
struct CodeCase {
  const char* name;
  int code;
  const LayerType* dialog;
  const char* button;
  const char* told;  // after the button
};
class ServerCodes : public LoginFlow, public testing::WithParamInterface<CodeCase> {};

TEST_P(ServerCodes, LeadElsewhere) {
  // The whitelist flag is cleared in the server's answer and in the client's model, so that
  // neither side starts out whitelisted and the code decides.
  servers.loop.Do([&] {
    servers.centre.answers.code = GetParam().code;
    servers.centre.answers.iswhitelist = 0;
  });
  Singleton<LoginModel>::Ref().iswhitelist = 0;
  LogIn();
  ASSERT_TRUE(Until([] { return Shows(*GetParam().dialog); }));
  Step(30);
  Tap(GetParam().button);
  EXPECT_TRUE(UntilTold(GetParam().told)) << told;
}
// The expected text must appear in one run. For maintenance, "8100 ok " means that step 8100 is
// followed directly by the callback with CONN_OK, with no other step told between them. The
// offered update has to lead right to "in ".
INSTANTIATE_TEST_SUITE_P(
    Login, ServerCodes,
    testing::Values(CodeCase{"maintenance", 20, &LayerType::MaintainDialogLayer, "CloseButton", "8100 ok "},
                    CodeCase{"forced_update", 30, &LayerType::AlertDialogLayer, "OkBtn", "7100 ok "},
                    CodeCase{"offered_update", 40, &LayerType::AlertDialogLayer, "OkBtn", "in "},
                    CodeCase{"frozen", -2, &LayerType::AlertDialogLayer, "OkBtn", "8200 "},
                    CodeCase{"unusable", -1, &LayerType::AlertDialogLayer, "OkBtn", "7000 "}),
    [](const auto& row) { return std::string(row.param.name); });

class ServerCodesOnTheWayBack : public ServerCodes {};
TEST_P(ServerCodesOnTheWayBack, EndInTheLoginSceneOrTheGame) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  // The code changes while the player is in the game and before the connections are cut, so the
  // first login is untouched and the one made on the way back meets it.
  servers.loop.Do([&] { servers.centre.answers.code = GetParam().code; });
  Singleton<LoginModel>::Ref().iswhitelist = 0;
  servers.game.CloseAll();
  ASSERT_TRUE(UntilLater([] { return Shows(*GetParam().dialog); }));
  Step(30);
  Tap(GetParam().button);
  const std::string scene = GetParam().told;
  // The offered_update row has no scene and waits for "back "; the other two rows wait until the
  // current scene is Scene_Login. Either way the reconnect must be over afterwards.
  EXPECT_TRUE(scene.empty() ? UntilTold("back ")
                            : Until([&] { return GameSceneManager::GetCurScene() == scene; }));
  EXPECT_FALSE(login.IsReconnectIng());
}
INSTANTIATE_TEST_SUITE_P(
    Login, ServerCodesOnTheWayBack,
    testing::Values(CodeCase{"maintenance", 20, &LayerType::MaintainDialogLayer, "CloseButton",
                             "Scene_Login"},
                    CodeCase{"forced_update", 30, &LayerType::AlertDialogLayer, "OkBtn", "Scene_Login"},
                    CodeCase{"offered_update", 40, &LayerType::AlertDialogLayer, "OkBtn", ""}),
    [](const auto& row) { return std::string(row.param.name); });

TEST_F(LoginFlow, ThePlayerIsToldWhyTheServerSendsHimAway) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  Protocol::response1004 push;
  push.set_message("The stage is being swept.");
  // An alert is already open when the push arrives, so waiting for an alert to show would prove
  // nothing. The wait below compares the message text, which tells the two apart.
  UITools::ShowAlert("another matter");
  servers.loop.Do([&] { servers.game.Sessions().back()->Push(1004, push); });
  ASSERT_TRUE(Until(
      [&] { return LayerManager::GetCurLayerIntent()->Extras().Get(DialogExtra::kMsg) == push.message(); }));
  Step(30);
  Tap("OkBtn");
  EXPECT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Login"; }));
}

TEST_F(LoginFlow, AnExpiredLoginLeadsToANewOne) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  CollectingModel& looks = Singleton<CollectingModel>::Ref();
  // Fills the looks first, so that the count of 0 at the end shows they were cleared on the way
  // out and not that they were empty from the start.
  looks.Init();
  ASSERT_GT(looks.Count(CollectingType::CardBack), 0) << "he is choosing";
  // The session itself stays up: the server turns down request 1012 with error 111401, and the
  // client must show that error's text and lead to the login scene.
  servers.game.Refuse(1012, 111401);
  login.OnReq1012("maren");
  ASSERT_TRUE(Until([] { return Shows(LayerType::AlertDialogLayer); }));
  EXPECT_EQ(LayerManager::GetCurLayerIntent()->Extras().Get(DialogExtra::kMsg),
            LanguageMgr::LanguageErrorCode(111401));
  Step(30);
  Tap("OkBtn");
  EXPECT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Login"; }));
  EXPECT_EQ(looks.Count(CollectingType::CardBack), 0) << "the next account would wear it";
}

TEST_F(LoginFlow, ARefusedLoginHasOneReason) {
  constexpr int kReason = 200002;
  servers.game.Refuse(1002, kReason);
  LogIn();
  ASSERT_TRUE(UntilTold("failed "));
  EXPECT_EQ(LayerManager::GetCurLayerIntent()->Extras().Get(DialogExtra::kMsg),
            LanguageMgr::LanguageErrorCode(kReason));
  Step(30);
  Tap("OkBtn");
  // Sixty frames of 0.25 s make 15 s of game time, in which a timeout still running for the
  // refused request would raise a second dialog.
  Step(60, 0.25f);  // longer than a reply may take
  EXPECT_FALSE(Shows(LayerType::AlertDialogLayer));
  // Nothing lifts the refusal, yet this login has to succeed: Refuse holds for one request.
  LogIn();
  EXPECT_TRUE(UntilTold("in "));
}

TEST_F(LoginFlow, AnUnusableAccountIsOfferedOneMoreTry) {
  // Logs in with code -1 and returns the words of the dialog that follows. The dialog is closed
  // directly instead of by its button, because the button of the second one ends the game.
  const auto refuse = [&] {
    servers.loop.Do([&] { servers.centre.answers.code = -1; });
    LogIn();
    EXPECT_TRUE(Until([] { return Shows(LayerType::AlertDialogLayer); }));
    const std::string words = LayerManager::GetCurLayerIntent()->Extras().Get(DialogExtra::kMsg);
    LayerManager::CloseLayer();
    return words;
  };
  EXPECT_EQ(refuse(), LanguageMgr::LanguageUI("UI_SDK_47"));
  EXPECT_EQ(refuse(), LanguageMgr::LanguageUI("system_15"));  // its button ends the game
  // A login that succeeds starts the count afresh: the refusals before it gave UI_SDK_47 and then
  // system_15, and the next one must give UI_SDK_47 again.
  servers.loop.Do([&] { servers.centre.answers.code = 1; });
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  EXPECT_EQ(refuse(), LanguageMgr::LanguageUI("UI_SDK_47"));
}

TEST_F(LoginFlow, LongFramesDontMakeTheLineLookSlow) {
  constexpr double kWay = 0.05, kFrame = 0.5;
  // Both are static so that the clock below needs no captures. The time is atomic because threads
  // other than the game's read it too.
  static std::atomic<double> now;
  static const std::thread::id game = std::this_thread::get_id();
  // The game's thread sees the time of its current frame and stores it; other threads see that
  // time plus 0.05 s, as if the answer had come in then. With frames of 0.5 s, a ping measured
  // when the game gets round to the reply would be near 0.5, while one stamped on arrival is 0.05.
  UpdateHeartbeat::RealClock = [] {
    return std::this_thread::get_id() == game ? now = engine::World::Get().Time.real_now : now + kWay;
  };
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  // A negative value marks the ping as not yet measured, so the wait ends with a measurement made
  // under the clock above.
  UpdateHeartbeat::PingTime = -1;
  EXPECT_TRUE(Until([] { return UpdateHeartbeat::PingTime >= 0; }, kFrame));
  EXPECT_NEAR(UpdateHeartbeat::PingTime, kWay, 0.001);
  // The clock is static and would stay replaced for the tests that follow.
  UpdateHeartbeat::RealClock = &engine::Device::SecondsAwakeOrAsleep;
}

TEST_F(LoginFlow, AnAccountHasOneStage) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  ClientSocket elsewhere;
  elsewhere.Connect("127.0.0.1", servers.game.Port(),
                    [](ClientSocket::EStatus, std::optional<std::string>) {});
  ASSERT_TRUE(Until([&] { return elsewhere.IsConnected(); }));
  // A second socket logs in with the user id, time and token of the first, which makes it the same
  // account from another place.
  Protocol::request1002 request;
  request.set_userid(Singleton<LoginModel>::Ref().userId);
  request.set_logintime(Singleton<LoginModel>::Ref().loginTime);
  request.set_logintoken(Singleton<LoginModel>::Ref().loginToken);
  elsewhere.SendMessage(ProtoDispatcher().BuildMessage(1002, request));
  ASSERT_TRUE(Until([] { return Shows(LayerType::AlertDialogLayer); }));
  UITools::ShowConfirm("another layer", Action());
  EXPECT_TRUE(Shows(LayerType::AlertDialogLayer));  // it comes back over everything
  const int logins = servers.centre.http.RequestCount("loginWeb");
  // The predicate turns true on its 600th call, which at 0.02 s a frame is about 12 s if it is
  // asked once a frame. That leaves time for a login the client might start by itself, and the
  // request count must not move.
  UntilLater([steps = 600]() mutable { return --steps == 0; });
  EXPECT_EQ(servers.centre.http.RequestCount("loginWeb"), logins);  // and nobody fights for the place
  // Closing the layer does not settle the matter: the dialog has to come back until OkBtn is
  // tapped, and after that it must stay away.
  LayerManager::CloseLayer();
  EXPECT_TRUE(UntilLater([] { return Shows(LayerType::AlertDialogLayer); }));
  Step(30);
  Tap("OkBtn");
  EXPECT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Login"; }));
  Step(3);
  EXPECT_FALSE(Shows(LayerType::AlertDialogLayer));
}

TEST_F(LoginFlow, SmallQuestionsAreAnswered) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  Protocol::response1010 push;
  push.set_servertime(77);
  servers.loop.Do([&] { servers.game.Sessions().back()->Push(1010, push); });
  login.OnReq1010("English");
  MessageCenter::AddMsgListener(LoginController::CheckPlayerInfoEvent,
                                MessageHandler([this](engine::Args args) {
                                  const auto role = args[0].To<Protocol::RoleBaseInfo>();
                                  Tell("role " + role.username() + std::to_string(role.starts()));
                                }));
  // The stars are set on the server before the request goes out, so the 7 at the end of the role
  // text can come only from the reply and not from what the client held since its login.
  servers.loop.Do([&] { servers.accounts.Find("maren")->player->mutable_newarena()->set_stars(7); });
  login.OnReq1012("maren");
  EXPECT_TRUE(UntilTold("role " + Singleton<PlayerModel>::Ref().AccountInfo.nickname + "7"));
  EXPECT_TRUE(Until([&] {
    const std::vector<int> received = servers.game.Received();
    // Each of the three numbers must have reached the server exactly once. The check sits in a
    // wait because a request may still be under way when the role text is already there.
    return std::ranges::all_of(std::array{1010, 1011, 1012},
                               [&](int number) { return std::ranges::count(received, number) == 1; });
  }));
}

TEST_F(LoginFlow, ScriptsTalkToTheServer) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  LuaManager& scripts = LuaManager::Instance();
  // The script's told is a Lua global, apart from the fixture's string of that name. The reply to
  // 1012 adds "asked ", and the handler registered for 1011 adds the language once the server
  // pushes it.
  EXPECT_TRUE(scripts.DoString(R"(
    local pb, net = require 'pb', PBNetMgr.Ref()
    told = net:IsConnected() and 'connected ' or ''
    net:RegMessage(1011, function(body) told = told .. pb.decode('Protocol.response1011', body).languageStr end)
    net:LuaSendMessage(1012, pb.encode('Protocol.request1012', {uuid = 'maren'}), function() told = told .. 'asked ' end)
  )"));
  const auto told = [&] { return scripts.GetValue("", "told").ToText(); };
  EXPECT_TRUE(Until([&] { return told() == "connected asked "; })) << told();
  Protocol::response1011 push;
  push.set_languagestr("English");
  servers.loop.Do([&] { servers.game.Sessions().back()->Push(1011, push); });
  EXPECT_TRUE(Until([&] { return told() == "connected asked English"; })) << told();
  scripts.Close();
}

TEST_F(LoginFlow, ComesBackAfterALostConnection) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  engine::Settings::SetInt("ServerID", 1);
  // Without this the old steps would stay in the trace, and the comparison below could not show
  // that the way back runs the steps once and ends with "back" instead of "in".
  told.clear();
  servers.game.CloseAll();
  bool weak = false;
  ASSERT_TRUE(Until(
      [&] {
        // Remembers the weak network notice while the wait goes on, since by the time the
        // reconnect dialog is on top the notice no longer is.
        weak = weak || Shows(LayerType::CommonWeakNetError);
        return Shows(LayerType::EmptyDialogLayer);
      },
      0.1f));
  EXPECT_TRUE(weak);
  ASSERT_TRUE(UntilTold("back "));
  Step(2);
  EXPECT_EQ(told, "7000 9000 9300 10000 10100 back ");
  EXPECT_FALSE(Shows(LayerType::EmptyDialogLayer));
  EXPECT_FALSE(login.IsReconnectIng());
  // One connection from the login and one from coming back, so a single attempt was enough.
  EXPECT_EQ(servers.game.Connections(), 2);
}

TEST_F(LoginFlow, AReplyThatComesTooLateLogsNobodyIn) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  told.clear();
  servers.game.CloseAll();
  std::promise<void> returned;
  // Step 10000 puts a job on the server's loop that blocks it until the promise is kept, which
  // holds back the reply. A promise gives out its future once, so the test relies on this step
  // being told once after the listener is added.
  MessageCenter::AddMsgListener(LoginController::LoginStepEvent, MessageHandler([&](engine::Args args) {
                                  if (args[0].ToInt() == 10000)  // the server is slow to answer
                                    asio::post(servers.loop.io, [&] { returned.get_future().wait(); });
                                }));
  EXPECT_TRUE(Until([&] { return told.find("10000 ") != told.npos; }, 0.02f));
  // The order matters: the player leaves first and the server is released afterwards, so the reply
  // meets a client that is back in the login scene.
  login.ReturnToLoginScene();
  returned.set_value();
  MessageCenter::AddMsgListener(BattleReconnectController::ReconnectEvent,
                                MessageHandler([this](engine::Args) { Tell("back"); }));
  UntilLater([steps = 20]() mutable { return --steps == 0; });
  EXPECT_EQ(GameSceneManager::GetCurScene(), "Scene_Login");
  EXPECT_EQ(told.find("back "), told.npos);
}

TEST_F(LoginFlow, TheNextAccountDoesNotFindTheScreensOfTheLast) {
  GameSceneManager& scenes = GameSceneManager::Instance();
  const auto go = [&](const SceneType& scene) {
    GameSceneManager::ReplaceScene(scene, nullptr, {});
    EXPECT_TRUE(Until([&] { return GameSceneManager::GetCurScene() == scene.Name; })) << scene.Name;
  };
  // The first round goes straight from one scene to the other and must find the mail screen again.
  // The second passes through the login scene, and the stored screens must be gone.
  for (const bool leaves : {false, true}) {
    go(SceneType::HomeScene);
    LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, LayerKind::RootScreen);
    LayerManager::ShowLayer(LayerType::Ux_MailLayer_Prefab, LayerKind::Screen);
    // Set while the mail screen is open and before the scene is replaced, so that there is
    // something to restore on the return.
    scenes.SetIsStoreData(true);
    go(SceneType::PVPScene);
    if (leaves) {
      login.ReturnToLoginScene();
      EXPECT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Login"; }));
    }
    go(SceneType::HomeScene);
    EXPECT_EQ(Shows(LayerType::Ux_MailLayer_Prefab), !leaves);
  }
}

TEST_F(LoginFlow, GivesUpAfterSomeAttempts) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  // The server stops taking connections before the open ones are cut; the other way round, a quick
  // reconnect could slip in between.
  servers.game.SetOpen(false);
  servers.game.CloseAll();
  ASSERT_TRUE(Until([&] { return login.IsReconnectTimeOut(); }, 0.02f));
  EXPECT_TRUE(Shows(LayerType::AlertDialogLayer));
  const int asked = servers.centre.http.RequestCount("loginWeb");
  // One request belongs to the first login, so more than five must come from the attempts to get
  // back.
  EXPECT_GT(asked, 1 + 5);                             // until the countdown ends
  GameSceneManager::Instance().EnterHomeScene(false);  // a scene that was on its way takes the dialog with it
  // The dialog has to show up again in the new scene, and its button is what finally clears the
  // timeout.
  ASSERT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Home"; }));
  ASSERT_TRUE(Until([] { return Shows(LayerType::AlertDialogLayer); }, 0.02f));
  Step(30);
  Tap("OkBtn");
  EXPECT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Login"; }));
  EXPECT_FALSE(login.IsReconnectTimeOut());
}

}  // namespace
}  // namespace Game
