/*
 * Runs the message connection against the sandbox game server over a real socket and checks order,
 * resistance to bad frames, and who gets an answer. The server pushes numbered messages, and the
 * handler moves `next` on when the number that is due arrives. Tests connect first, let the server
 * send, and then run frames until the expected number is reached or patience ends.
 */
#include "net/pb_net_mgr.h"

#include <chrono>

#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "foundation/do_on_main_thread.h"
#include "net/frame_cutter.h"
#include "proto/proto_Request/LoginRequest.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/sandbox.h"
#include "tests/patience.h"
#include "tests/ui/stage.h"

namespace Game {
namespace {

class Connection : public GameStage {
 protected:
  static constexpr int kNumber = 9010;  // nobody else hears it
  Connection() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    engine::Object::Create("start").Add<DoOnMainThread>();
    net.Dispatcher().RegMessage(
        kNumber, Parsed<Protocol::response1010>([this](const auto& push) { OnNumber(push.servertime()); }));
  }
  ~Connection() override {
    net.DisConnect();
    // Runs while the fixture's members and the configuration still exist, as a queued handler may
    // use them.
    Step();  // what is still queued
    Singleton<CfgMgr>::Ref().Clear();
  }
  void OnNumber(int64_t number) {
    // A lost or late message holds `next` for good: if 5 is missing, 6 does not match and the
    // count stays at 5.
    if (number == next) ++next;
    if (then) then();
  }
  static std::string Frame(int number) {
    Protocol::response1010 push;
    push.set_servertime(number);
    Protocol::Lv1Msg message;
    message.mutable_fields()->set_cmdid(kNumber);
    message.set_lv2msg(push.SerializeAsString());
    return Framed(message.SerializeAsString());
  }
  static std::string Framed(const std::string& payload) {
    return FrameCutter::Prefix(payload.size()) + payload;
  }
  void Connect() {
    // Waits for both ends. The server must have a new session, or ServerSends would take an older
    // one or none.
    const int before = servers.game.Connections();
    net.Connect("127.0.0.1", servers.game.Port(), {});
    while (servers.game.Connections() == before || !net.IsConnected()) std::this_thread::yield();
  }
  void ServerSends(const std::string& bytes) {
    servers.loop.Do([&] { servers.game.Sessions().back()->SendRaw(bytes); });
  }
  bool Reaches(int64_t number) {
    const auto limit = std::chrono::steady_clock::now() + kPatience;
    while (next < number && std::chrono::steady_clock::now() < limit) Step();
    // Also false when the count has gone past the number, so it can show that a later message was
    // not delivered.
    return next == number;
  }

  sandbox::Sandbox servers;
  PBNetMgr net;
  int64_t next = 0;  // the number that is due
  std::function<void()> then;
};

TEST_F(Connection, DeliversAHundredThousandMessagesInOrderWhateverLiesBetweenThem) {
  constexpr int kMessages = 100000;
  engine::SetLogLevel(engine::LogLevel::Error);
  Connect();
  std::string stream;
  Protocol::Lv1Msg bomb;  // says that it becomes more than it can
  bomb.mutable_fields()->set_cmdid(1010);
  bomb.mutable_fields()->set_iszip(true);
  // Claims the largest possible size, so the message has to be dropped without reserving what it
  // asks for.
  bomb.mutable_fields()->set_secretkey(INT32_MAX);
  for (int i = 0; i < kMessages; ++i) {
    stream += Frame(i);
    // Ten times, an empty payload, two bytes that do not parse and the bomb lie between good
    // messages. Their frames are intact, so the next good one must still be found.
    if (i % 10000 == 0) stream += Framed("") + Framed("\xff\xff") + Framed(bomb.SerializeAsString());
  }
  ServerSends(stream);
  EXPECT_TRUE(Reaches(kMessages)) << next;
}

TEST_F(Connection, AnswersGoToWhoAskedAndStillLives) {
  Connect();
  std::string told;
  engine::Object& screen = engine::Object::Create("screen");
  const auto ask = [&](engine::Owner owner, const char* who) {
    Protocol::request1012 request;
    net.SendMessage(1012, request, {owner, [&told, who](const Protocol::AddField& head) {
                                      told += who + std::string(head.cmdid() == 1012 ? " " : "?");
                                    }});
  };
  ask(screen, "screen");
  ask({}, "controller");
  // Called by OnNumber, so it cuts the connection in the middle of handling the first push below.
  then = [&] { net.DisConnect(); };  // a handler may do that
  // No frame has run since the question was sent, so the answer is bound to find its owner gone.
  screen.DestroyNow();
  const auto limit = std::chrono::steady_clock::now() + kPatience;
  while (told.empty() && std::chrono::steady_clock::now() < limit) Step();
  EXPECT_EQ(told, "controller ");
  // Both pushes leave in one piece, and the second must not be delivered after the first has
  // disconnected.
  ServerSends(Frame(0) + Frame(1));
  EXPECT_TRUE(Reaches(1));
  EXPECT_FALSE(net.IsConnected());
}

}  // namespace
}  // namespace Game
