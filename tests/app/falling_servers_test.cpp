/*
 * Lets the servers die and return in the middle of battles, and checks that the player keeps his
 * battle, sees its result and is paid exactly once. Serve replaces the servers but keeps their
 * ports and their accounts folder, so a running client can find its way back; SignIn replaces the
 * client instead. Wait drives the client's frames from the test while the servers work on their
 * own loop. For that reason accounts and battles are reached through servers->loop.Do.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <functional>
#include <memory>
#include <thread>

#include "app/battle_visitor.h"
#include "app/client.h"
#include "app/visitor.h"
#include "battle/core/pvp_scene_model.h"
#include "config/cfg_mgr.h"
#include "engine/core/log.h"
#include "engine/window/window.h"
#include "foundation/app_info.h"
#include "foundation/singleton.h"
#include "model/people/mail_model.h"
#include "model/player/player_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/battle/guests.h"
#include "sandbox/matches/battles.h"
#include "sandbox/sandbox.h"
#include "tests/others_rest.h"
#include "tests/ui/stage.h"
#include "ui/stack/layer_manager.h"

namespace Game {
namespace {

/// The whole client without graphics, and servers that fall and come back while he plays.
class FallingServers : public testing::Test {
 protected:
  FallingServers() {
    // Cleared once per test and not in Serve, because the accounts in it have to outlast each fall
    // of the servers.
    std::filesystem::remove_all(folder_);
    Serve();
  }
  ~FallingServers() override {
    // The visitor was made from the client and goes first. The client goes before the servers,
    // which are destroyed as a member after this body.
    visitor.reset();
    client.reset();
    engine::SetLogLevel(engine::LogLevel::Off);  // the start has changed it
    AppInfo::loginPort = usual_port_;
    engine::SetResolution({0, 0});
    GameStage::ForgetAccount();
    Singleton<CfgMgr>::Ref().Clear();
  }

  /// New ones, in the place of the old ones if there are any.
  void Serve() {
    sandbox::Sandbox::Options options{
        .data = GameStage::Data(), .accounts = folder_ / "accounts", .battle_times = {.pace = 0}};
    // The ports must be read before the old servers are destroyed. Both assignments belong to the
    // if, joined by the comma; the first call finds no servers and leaves the options as they are.
    if (servers) options.web_port = servers->centre.http.Port(), options.game_port = servers->game.Port();
    // The old servers have to be gone before new ones are made, since both use the same ports and
    // the same folder.
    servers.reset();
    servers = std::make_unique<sandbox::Sandbox>(options);
    AppInfo::loginPort = servers->centre.http.Port();
  }
  void SignIn() {
    // The old client is gone before a new one opens the same storage folder, as if the window had
    // been closed and opened again.
    visitor.reset();
    client.reset();
    client = Client::Open({.data = GameStage::Data(),
                           .storage = folder_ / "client",
                           .window = {.face = engine::Window::Face::None}});
    visitor = std::make_unique<Visitor>(*client);
    LetOthersWork(client->world);
    visitor->Type("UserNameField", "Maren");
    visitor->Tap("BtnStart");
  }
  /// Time flies in the game, but leaves the servers theirs.
  bool Wait(const std::function<bool()>& is_so) {
    // At most 2000 frames of 0.1 seconds, so 200 seconds pass in the game but little more than 2
    // for the servers. The condition is asked before each frame and once more at the end, so it
    // must bear being asked repeatedly.
    for (int i = 0; i < 2000 && !is_so(); ++i) {
      client->Frame(0.1f);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return is_so();
  }
  static int Me() { return Singleton<PlayerModel>::Ref().AccountInfo.userId; }
  bool IsPlaying() {
    // Both sides must agree: the server has his session and his battle, and the client shows the
    // button. Right after a fall the client may still show it while the new servers do not know
    // him yet.
    return servers->loop.Do([&] { return servers->game.Find(Me()) && servers->battles->Find(Me()); }) &&
           Visitor::Find("btnTurn");
  }
  void Fight() {
    servers->loop.Do([&] {
      const sandbox::battle::Room::Guest me = sandbox::battle::GuestOf(*servers->accounts.Find(Me())->player);
      servers->battles->Open({me, sandbox::battle::RivalFor(me, servers->tables, servers->battles->Random())},
                             sandbox::kTraining);
    });
  }
  static auto Letters() {
    return std::ranges::count_if(Singleton<MailModel>::Ref().GetAll(),
                                 [](const MailModel::MailPtr& mail) { return !mail->isNull; });
  }
  /// He wins in the moment in which the line is cut.
  void EndUnheard() {
    servers->loop.Do([&] {
      // The place is copied before the session is closed. Closing comes before the end of the
      // battle, so the result finds no line to him. Seats are 0 and 1, so 1 - seat is the rival,
      // and his giving up makes the player win.
      const sandbox::Battles::Place place = *servers->battles->Find(Me());
      servers->game.Find(Me())->Close();
      place.room->GiveUp(1 - place.seat);
    });
  }

  std::unique_ptr<sandbox::Sandbox> servers;
  std::unique_ptr<Client> client;
  std::unique_ptr<Visitor> visitor;

 private:
  const std::filesystem::path folder_ = std::filesystem::path(testing::TempDir()) / "falling_servers";
  const int usual_port_ = AppInfo::loginPort;
};

TEST_F(FallingServers, LeaveThePlayerHisBattleAndItsResult) {
  SignIn();
  ASSERT_TRUE(visitor->WaitFor("StartBtn"));
  Fight();
  ASSERT_TRUE(Wait([&] { return IsPlaying(); }));

  // The fall comes in the middle of the battle, with the client still running, so the client has
  // to reconnect by itself.
  Serve();
  ASSERT_TRUE(Wait([&] { return IsPlaying(); })) << "he comes back into his battle";
  EndUnheard();
  Serve();
  ASSERT_TRUE(Wait([] { return Visitor::Find("PanelRewardInfo") != nullptr; })) << "he sees how it ended";
  EXPECT_EQ(Battle().battleStatus, PVP::BattleStatus::GameWin);

  SignIn();  // the window was closed
  ASSERT_TRUE(visitor->WaitFor("StartBtn"));
  // Counted before the second battle, so that exactly one more letter proves the result. This time
  // the client is opened anew after the end, and he learns of it by mail and not on the stage.
  const auto letters = Letters();
  Fight();
  ASSERT_TRUE(Wait([&] { return IsPlaying(); }));
  SignIn();
  ASSERT_TRUE(Wait([&] { return IsPlaying(); })) << "the login leads into the battle";
  EndUnheard();
  Serve();
  SignIn();
  ASSERT_TRUE(visitor->WaitFor("StartBtn"));
  EXPECT_EQ(Letters(), letters + 1) << "a letter tells how it ended";
}

TEST_F(FallingServers, LetAWholeBattleBePlayedAndPaidForOnce) {
  constexpr int kFallEvery = 3;  // turns
  constexpr int kCoins = 120600;
  SignIn();
  ASSERT_TRUE(visitor->WaitFor("StartBtn"));
  const auto coins = [&] {
    return servers->loop.Do([&] { return sandbox::Held(*servers->accounts.Find(Me())->player, kCoins); });
  };
  const int before = coins();
  Fight();
  int fallen = 0;
  // Runs in each frame and lets the servers fall as soon as the half round reaches three times the
  // number of falls so far: at 0, 3, 6 and so on. The count is raised before Serve, or the next
  // frame would bring another fall. Once the battle is decided it does nothing.
  client->world.AddSystem(engine::Phase::Input, engine::Owner(visitor.get()), [&] {
    if (Battle().halfRoundNum < fallen * kFallEvery || Battle().battleStatus != PVP::BattleStatus::None)
      return;
    ++fallen;
    Serve();
  });
  BattleVisitor(*visitor, [](const std::string&) {}).Play();
  ASSERT_TRUE(Wait([] { return Visitor::Find("PanelRewardInfo") != nullptr; }));
  // More than two falls means that the battle has reached at least half round 6, so it was really
  // interrupted on its way.
  EXPECT_GT(fallen, 2);
  const Protocol::GameResult& told = *Battle().battleResult.GameResult;
  EXPECT_GT(told.wingold(), 0);
  // The exact sum shows a reward that is lost or doubled: from 100 coins with 20 for winning and
  // 10 for the first win it must be 130, and 160 would mean paid twice.
  EXPECT_EQ(coins(), before + told.wingold() + told.firstwingold());
}

TEST_F(FallingServers, ShowAResultOnceHoweverOftenItIsTold) {
  SignIn();
  ASSERT_TRUE(visitor->WaitFor("StartBtn"));
  Fight();
  ASSERT_TRUE(Wait([&] { return IsPlaying(); }));
  servers->game.Spoil(1010, sandbox::Fault::Close);  // they never learn that he has heard it
  servers->loop.Do([&] {
    const sandbox::Battles::Place place = *servers->battles->Find(Me());
    place.room->GiveUp(1 - place.seat);
  });
  ASSERT_TRUE(Wait([] { return Visitor::Find("BowBtn") != nullptr; }));
  // The line must first be seen to break and then to be back. Asking only for a connection could
  // succeed at once on the old one.
  ASSERT_TRUE(Wait([&] { return !Singleton<PBNetMgr>::Ref().IsConnected(); }));
  ASSERT_TRUE(Wait([&] { return Singleton<PBNetMgr>::Ref().IsConnected(); }));
  const auto is_shown = [] { return LayerManager::IsOpen(LayerType::Ux_Battle_ResultLayer_Prefab); };
  EXPECT_TRUE(is_shown());
  visitor->Tap("BowBtn");
  EXPECT_FALSE(is_shown());
  // Gives a repeated result five seconds to arrive after he has closed the first; it must not open
  // the screen again.
  visitor->Watch(5);
  EXPECT_FALSE(is_shown()) << "he has left it";
}

}  // namespace
}  // namespace Game
