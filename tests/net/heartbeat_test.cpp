/*
 * Checks when the heartbeat warns of a weak net, when it asks for a new login, and how its answers
 * set the game's clock. The tests move a fake real-time clock and the frames together, hand over
 * the server's answers without a socket, and read the results from the topmost layer and from the
 * count of login events. The heartbeat, the login data and the layers are shared objects, so the
 * fixture resets the reconnect state at the start, and tests that set a flag take it back.
 */
#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "foundation/message_center.h"
#include "foundation/time_tools.h"
#include "net/connection_events.h"
#include "net/download_model.h"
#include "net/frame_cutter.h"
#include "net/login_controller.h"
#include "net/pb_net_mgr.h"
#include "net/update_heartbeat.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "publisher/sdk_manager.h"
#include "tests/receive.h"
#include "tests/ui/stage.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {
namespace {

/// The watch over a connection whose server is played by the test.
class Heartbeat : public GameStage {
 protected:
  Heartbeat() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, 3072);
    MessageCenter::AddMsgListener(LoginController::LoginStepEvent, MessageHandler([this](engine::Args args) {
                                    // Counts the login steps with the value 7000, the sign of a
                                    // reconnect.
                                    logins += args[0].ToInt() == 7000;
                                  }));
    Singleton<LoginController>::Ref().ResetReconnectVariable();
    // RealClock is a plain function pointer, so the lambda can capture nothing and `clock` has to
    // be static. It runs on from test to test, and differences are what counts.
    UpdateHeartbeat::RealClock = [] { return clock; };
  }
  ~Heartbeat() override {
    MessageCenter::ClearALLMsgListener();
    UpdateHeartbeat::RealClock = real_clock;
    Singleton<CfgMgr>::Ref().Clear();
  }
  void Seconds(float seconds) {
    // Steps of 10 ms; the added half rounds, as a float product may fall just short of a whole
    // number.
    for (int i = static_cast<int>(seconds * 100 + 0.5f); i > 0; --i) {
      // Moved before the frame, so that the frame already sees the new time.
      clock += 0.01;
      Step(1, 0.01f);
    }
  }
  // Wraps the reply as the server would, with its number in the outer message, and gives it
  // straight to the dispatcher.
  static void Answer(int64_t server_time) {
    Protocol::response1001 reply;
    reply.set_servertime(server_time);
    Protocol::Lv1Msg message;
    message.mutable_fields()->set_cmdid(1001);
    message.set_lv2msg(reply.SerializeAsString());
    EXPECT_TRUE(Singleton<PBNetMgr>::Ref().Dispatcher().OnDispatch(message.SerializeAsString()));
  }
  static std::string Top() { return LayerManager::GetCurLayerIntent()->LayerType.Name(); }

  // Read before the constructor's body puts in the fake clock, so the destructor can restore the
  // former one.
  double (*const real_clock)() = UpdateHeartbeat::RealClock;
  inline static double clock = 0;
  UpdateHeartbeat& heartbeat = UpdateHeartbeat::Instance();
  int logins = 0;
};

TEST_F(Heartbeat, MissedBeatsWarnAndThenReconnect) {
  heartbeat.RunHeartbeat();
  Seconds(2.5f);
  EXPECT_NE(Top(), LayerType::CommonWeakNetError.Name());
  Seconds(1);
  EXPECT_EQ(Top(), LayerType::CommonWeakNetError.Name());
  EXPECT_NEAR(UpdateHeartbeat::PingTime, 2, 0.05);
  // 2.5 + 1 + 3.2 = 6.7 seconds without an answer. The login event follows a little later, before
  // 7.2.
  Seconds(3.2f);  // the sixth beat has asked for it
  EXPECT_EQ(logins, 0);
  Seconds(0.5f);
  EXPECT_EQ(logins, 1);
  EXPECT_EQ(Top(), LayerType::EmptyDialogLayer.Name());
}

TEST_F(Heartbeat, AnyFrameCountsAsLife) {
  heartbeat.RunHeartbeat();
  Seconds(3.5f);
  // At 3.5 seconds the warning is up, as in the test above; a sign of life takes it away.
  heartbeat.ResetHeartbeatCount();
  Seconds(1.6f);
  EXPECT_NE(Top(), LayerType::CommonWeakNetError.Name());
  // 16 seconds in all, more than twice the silence that led to a reconnect above, but never more
  // than 0.8 at a stretch.
  for (int i = 0; i < 20; ++i) {
    heartbeat.ResetHeartbeatCount();
    Seconds(0.8f);
  }
  EXPECT_EQ(logins, 0);
}

TEST_F(Heartbeat, TheShortestWaySetsTheClock) {
  heartbeat.RunHeartbeat();
  const TimeTools& time = Singleton<TimeTools>::Ref();
  std::string corrections;  // in milliseconds, of the time that the answer tells
  float last = 0;
  int64_t told = 0;
  for (const float way : {0.2f, 0.1f, 0.15f, 0.08f}) {
    // Goes from the last answer to `way` after the next beat: from 0.2 to 0.1 that is 0.9 seconds.
    Seconds(1 - last + way);  // a beat goes out every second
    last = way;
    // The told time jumps by 1000 seconds while about one passes. An answer that is not used
    // therefore leaves the clock far behind, and `more` is negative.
    Answer(told += 1'000'000);
    const int64_t more = time.serverTimeMs() - told;
    corrections += more < 0 ? "none " : std::to_string((more + 5) / 10 * 10) + " ";
  }
  // Half of the way there and back is added: 200 ms gives 100. The third answer took 150 ms,
  // longer than the best so far with 100, and is ignored; 80 ms is better again and gives 40.
  EXPECT_EQ(corrections, "100 50 none 40 ");
}

struct PauseCase {
  const char* name;
  double seconds;
  bool pays;
  bool reconnects;

  friend void PrintTo(const PauseCase& row, std::ostream* out) { *out << row.name; }
};
class Pause : public Heartbeat, public testing::WithParamInterface<PauseCase> {};

TEST_P(Pause, ReconnectsWhenItWasLong) {
  SDKManager::GetInstance().SetState(GetParam().pays ? SDKState2::PayBegin : SDKState2::LoginSucc);
  heartbeat.OnApplicationPause(true);
  // Only the real clock moves, since no frames run during a pause.
  clock += GetParam().seconds;
  heartbeat.OnApplicationPause(false);
  Seconds(1.1f);
  EXPECT_EQ(logins > 0, GetParam().reconnects);
  // Coming back ends the payment state, whether or not a reconnect follows.
  EXPECT_EQ(SDKManager::GetInstance().GetState(), SDKState2::LoginSucc);
}
// Without a payment 20 seconds are still allowed and 21 are not; a payment stretches this to at
// least 200, but 301 is too long.
INSTANTIATE_TEST_SUITE_P(Net, Pause,
                         testing::Values(PauseCase{"short", 20, false, false},
                                         PauseCase{"long", 21, false, true},
                                         PauseCase{"paying", 200, true, false},
                                         PauseCase{"paying_for_long", 301, true, true}),
                         [](const auto& row) { return row.param.name; });

TEST_F(Heartbeat, BeatsAlsoWhenAScreenFailsAtTheReconnect) {
  bool goes_on = false;
  // This listener fails, and the one for kMayGoOn must be reached all the same.
  MessageCenter::AddMsgListener(kReconnected, [](engine::Args) { engine::UsedEmpty(typeid(BaseLayer)); });
  MessageCenter::AddMsgListener(kMayGoOn, [&](engine::Args) { goes_on = true; });
  Protocol::response1002 reply;
  reply.set_reconnect(2);
  Receive(1002, reply);
  EXPECT_TRUE(goes_on);
  // Nobody has called RunHeartbeat here, so the warning proves that the reply started the beats.
  Seconds(3.5f);
  EXPECT_EQ(Top(), LayerType::CommonWeakNetError.Name()) << "nobody answers the beats";
}

TEST_F(Heartbeat, AnOpenQuestionOfTheUpdateHoldsTheReconnect) {
  Singleton<DownloadModel>::Ref().UpgradeResFinish = true;
  UITools::ShowConfirm("Update?", Action());
  heartbeat.ReConnect();
  Seconds(2);
  EXPECT_EQ(logins, 0);
  // With the question gone, a new call of ReConnect gets through, though the flag is still set.
  LayerManager::CloseLayer();  // swept away without an answer
  heartbeat.ReConnect();
  Seconds(1.1f);
  EXPECT_EQ(logins, 1);
  Singleton<DownloadModel>::Ref().UpgradeResFinish = false;
}

TEST_F(Heartbeat, WhoReturnsToTheLoginIsLeftAlone) {
  // No pause was begun before, which counts as a long one and would reconnect if it were not
  // stopped.
  heartbeat.OnApplicationPause(false);  // longer than any limit: nobody knows since when
  heartbeat.StopReConnect();
  Seconds(2);
  EXPECT_EQ(logins, 0);
  heartbeat.ReConnect();
  // Set after the call, so the flag has to be looked at when the reconnect is due.
  Singleton<LoginModel>::Ref().IsAccountError = true;
  Seconds(2);
  EXPECT_EQ(logins, 0);
  Singleton<LoginModel>::Ref().IsAccountError = false;
}

}  // namespace
}  // namespace Game
