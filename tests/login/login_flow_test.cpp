#include "tests/login/login_flow.h"

#include "foundation/time_tools.h"
#include "lobby/player_model.h"
#include "ui/game_scene_manager.h"

namespace Game {
namespace {

TEST_F(LoginFlow, LeadsFromTheServerListIntoTheGame) {
  bool listed = false;
  login.GetServerList(host.Get(), [&] { listed = true; });
  ASSERT_TRUE(Until([&] { return listed; }));
  EXPECT_EQ(Singleton<LoginModel>::Ref().ServerInfos[0].name, "内网");

  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  EXPECT_EQ(told, "7000 9000 9300 10000 10100 in ");
  EXPECT_EQ(Singleton<PlayerModel>::Ref().AccountInfo.userId, Singleton<LoginModel>::Ref().userId);
  EXPECT_NE(Singleton<TimeTools>::Ref().serverTimeMs(), 0);
  EXPECT_EQ(Singleton<LoginModel>::Ref().ServerVersion, "sandbox");
}

struct CodeCase {
  const char* name;
  int code;
  const LayerType* dialog;
  const char* button;
  const char* told;  // after the button
};
class ServerCodes : public LoginFlow, public testing::WithParamInterface<CodeCase> {};

TEST_P(ServerCodes, LeadElsewhere) {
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
INSTANTIATE_TEST_SUITE_P(
    Login, ServerCodes,
    testing::Values(CodeCase{"maintenance", 20, &LayerType::MaintainDialogLayer, "CloseButton", "8100 ok "},
                    CodeCase{"forced_update", 30, &LayerType::AlertDialogLayer, "OkBtn", "7100 ok "},
                    CodeCase{"offered_update", 40, &LayerType::AlertDialogLayer, "OkBtn", "in "},
                    CodeCase{"frozen", -2, &LayerType::AlertDialogLayer, "OkBtn", "8200 "},
                    CodeCase{"unusable", -1, &LayerType::AlertDialogLayer, "OkBtn", "7000 "}),
    [](const auto& row) { return std::string(row.param.name); });

TEST_F(LoginFlow, ComesBackAfterALostConnection) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  engine::Settings::SetInt("ServerID", 1);
  told.clear();
  servers.game.CloseAll();
  bool weak = false;
  ASSERT_TRUE(Until(
      [&] {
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
  EXPECT_EQ(servers.game.Connections(), 2);
}

TEST_F(LoginFlow, GivesUpAfterSomeAttempts) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  servers.game.SetOpen(false);
  servers.game.CloseAll();
  ASSERT_TRUE(Until([&] { return login.IsReconnectTimeOut(); }, 0.02f));
  EXPECT_TRUE(Shows(LayerType::AlertDialogLayer));
  const int asked = servers.centre.http.RequestCount("loginWeb");
  EXPECT_EQ(asked, 1 + 3);
  Step(30);
  Tap("OkBtn");
  EXPECT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Login"; }));
  EXPECT_FALSE(login.IsReconnectTimeOut());
}

}  // namespace
}  // namespace Game
