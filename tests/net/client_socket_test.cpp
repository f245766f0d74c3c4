/*
 * Tests `ClientSocket` over loopback connections to the sandbox's game server. `Connect` joins the
 * two and hands the results to a `Reports`, which gathers statuses and payloads under a lock. The
 * tests wait there until a status has come often enough and then compare what was recorded. What
 * the server sends goes through `servers.loop.Do`, so that its sessions are touched on their own
 * loop.
 */
#include "net/client_socket.h"

#include <gtest/gtest.h>

#include <condition_variable>
#include <map>
#include <mutex>

#include "config/cfg_mgr.h"
#include "net/frame_cutter.h"
#include "sandbox/sandbox.h"
#include "tests/config/settings.h"
#include "tests/others_rest.h"
#include "tests/patience.h"

namespace Game {
namespace {

using EStatus = ClientSocket::EStatus;
using std::chrono::seconds;

/// What a connection reports, from whichever thread.
class Reports {
 public:
  ClientSocket::OnResult Sink() {
    return [this](EStatus status, std::optional<std::string> payload) {
      std::lock_guard lock(mutex_);
      statuses_.push_back(status);
      ++counts_[status];
      if (payload) payloads_.push_back(std::move(*payload));
      changed_.notify_all();
    };
  }
  // Counts from the beginning, not from the call: `Wait(RECV_END, 16)` returns at once when 16 are
  // already there, and false when patience runs out. The predicate runs with the mutex held, which
  // is why `Count` does not lock it again.
  bool Wait(EStatus status, size_t times = 1) {
    std::unique_lock lock(mutex_);
    return changed_.wait_for(lock, kPatience, [&] { return Count(status) >= times; });
  }
  size_t Count(EStatus status) { return counts_[status]; }
  std::vector<std::string> Payloads() {
    std::lock_guard lock(mutex_);
    return payloads_;
  }
  std::vector<EStatus> All() {
    std::lock_guard lock(mutex_);
    return statuses_;
  }

 private:
  std::mutex mutex_;
  std::condition_variable changed_;
  std::vector<EStatus> statuses_;
  std::map<EStatus, size_t> counts_;
  std::vector<std::string> payloads_;
};

std::string Frame(const std::string& payload) {
  return FrameCutter::Prefix(payload.size()) + payload;
}

class ClientSocketTest : public testing::Test {
 protected:
  ClientSocketTest() {
    // The client takes its timeouts from the global table, so it must be there before the first
    // connect.
    Singleton<CfgMgr>::Ref().Add("Cfg_GlobalConfig_Json.json",
                                 R"({"a": {"id": "socketConnTimeout", "value": "5"},
                                                                 "b": {"id": "socketRecvTimeout", "value": "5"}})");
  }
  ~ClientSocketTest() override { Singleton<CfgMgr>::Ref().Clear(); }
  void Connect(Reports& reports) {
    // The client may report success before the server has taken up the session. Waiting for the
    // count to change makes sure that `Sessions().back()` is this connection.
    const int before = servers.game.Connections();
    client.Connect("127.0.0.1", servers.game.Port(), reports.Sink());
    ASSERT_TRUE(reports.Wait(EStatus::CONN_OK));
    while (servers.game.Connections() == before) std::this_thread::yield();
  }
  void ServerSends(const std::string& bytes) {
    servers.loop.Do([&] { servers.game.Sessions().back()->SendRaw(bytes); });
  }

  sandbox::Sandbox servers;
  ClientSocket client;
};

TEST_F(ClientSocketTest, StopsReadingWhileTooMuchWaits) {
  Reports reports;
  Connect(reports);
  constexpr int kFrames = 30;
  for (int i = 0; i < kFrames; ++i) ServerSends(Frame(std::string(1000000, 'x')));
  // 30 frames of a million bytes are sent and nothing is consumed. At least 16 must come through,
  // and once the other threads rest fewer than 20 may have.
  ASSERT_TRUE(reports.Wait(EStatus::RECV_END, 16));
  while (!OthersRest()) continue;
  size_t got = reports.Payloads().size();
  EXPECT_LT(got, 20u);
  // Each million consumed makes room again, so the wait for one frame more succeeds until all 30
  // have arrived.
  for (size_t done = 0; done < kFrames; ++done) {
    ASSERT_TRUE(reports.Wait(EStatus::RECV_END, done + 1));
    client.Consumed(1000000);
  }
}

struct FaultCase {
  const char* name;
  sandbox::Fault fault;
};
class BadStream : public ClientSocketTest, public testing::WithParamInterface<FaultCase> {};
TEST_P(BadStream, EndsReadingOnceAndLeavesTheClientUsable) {
  servers.game.Spoil(0, GetParam().fault);
  Reports reports;
  Connect(reports);
  ASSERT_TRUE(reports.Wait(EStatus::RECV_ERR));
  // The whole record is compared, so a second error or a stray status would fail the test.
  EXPECT_EQ(reports.All(), (std::vector{EStatus::CONN_OK, EStatus::RECV_ERR}));
  // Sending after the connection has ended must do no harm to the next one.
  client.SendMessage(Frame("into the void"));
  Reports again;
  Connect(again);
  ServerSends(Frame("hello"));
  ASSERT_TRUE(again.Wait(EStatus::RECV_END));
  EXPECT_EQ(again.Payloads(), std::vector<std::string>{"hello"});
}
INSTANTIATE_TEST_SUITE_P(Net, BadStream,
                         testing::Values(FaultCase{"closed", sandbox::Fault::Close},
                                         FaultCase{"cut", sandbox::Fault::CutFrame},
                                         FaultCase{"too_long", sandbox::Fault::TooLongFrame},
                                         FaultCase{"negative", sandbox::Fault::NegativeFrame}),
                         [](const auto& row) { return row.param.name; });

TEST_F(ClientSocketTest, AReplacedConnectionIsSilent) {
  Reports old, fresh;
  Connect(old);
  const auto old_session = servers.loop.Do([&] { return servers.game.Sessions().back(); });
  // The rest of this frame never comes. The next connection must not put its own bytes behind the
  // half one, or "new" would not arrive whole.
  servers.loop.Do([&] { old_session->SendRaw(Frame("late").substr(0, 5)); });  // half a frame stays behind
  Connect(fresh);
  // Taken once the new connection stands; from here on the old one may report nothing.
  const size_t told = old.All().size();
  ServerSends(Frame("new"));
  ASSERT_TRUE(fresh.Wait(EStatus::RECV_END));
  EXPECT_EQ(fresh.Payloads(), std::vector<std::string>{"new"});
  EXPECT_EQ(old.All().size(), told);
  EXPECT_TRUE(old.Payloads().empty());
}

TEST_F(ClientSocketTest, TellsHowAnAttemptHasFailed) {
  servers.game.SetOpen(false);
  Reports refused;
  client.Connect("127.0.0.1", servers.game.Port(), refused.Sink());
  EXPECT_TRUE(refused.Wait(EStatus::CONN_ERR));
  EXPECT_FALSE(client.IsConnected());

  Reports nowhere;
  // A part of a host name may have 63 characters at most, so with 70 the lookup fails without
  // depending on a network.
  client.Connect(std::string(70, 'a') + ".invalid", 1, nowhere.Sink());
  EXPECT_TRUE(nowhere.Wait(EStatus::CONN_ERR));
}

TEST_F(ClientSocketTest, GivesUpAServerThatDoesNotAnswer) {
  // A full queue of a server that never accepts lets nobody in.
  asio::io_context io;
  asio::ip::tcp::acceptor full(io);
  full.open(asio::ip::tcp::v4());
  full.bind({asio::ip::address_v4::loopback(), 0});
  full.listen(0);
  std::vector<asio::ip::tcp::socket> queue;
  const asio::ip::tcp::endpoint address = full.local_endpoint();
  for (int i = 0; i < 4; ++i) {
    queue.emplace_back(io).open(asio::ip::tcp::v4());
    // Without this, `connect` would block the test itself as soon as the queue is full.
    queue.back().native_non_blocking(true);
    ::connect(queue.back().native_handle(), address.data(), static_cast<socklen_t>(address.size()));
  }
  Reports reports;
  // Replaces the 5 of the fixture, so that the test need not sit out the timeout.
  SetGlobal("socketConnTimeout", "0");
  client.Connect("127.0.0.1", full.local_endpoint().port(), reports.Sink());
  EXPECT_TRUE(reports.Wait(EStatus::CONN_TIMEOUT));
  EXPECT_EQ(reports.All(), std::vector{EStatus::CONN_TIMEOUT});
}

TEST_F(ClientSocketTest, SendsWholeFramesInTheirOrder) {
  Reports reports;
  client.SendMessage(Frame("nobody is there"));
  Connect(reports);
  servers.loop.Do([&] { servers.game.SetPieceSize(1); });
  // The last byte is the number the server notes, so 0 to 99 must come back in this order.
  for (int i = 0; i < 100; ++i) client.SendMessage(Frame(std::string("\x0a\x02\x28") + static_cast<char>(i)));
  ASSERT_TRUE(reports.Wait(EStatus::SEND_END, 100));
  while (servers.game.Received().size() < 100) std::this_thread::yield();
  const std::vector<int> numbers = servers.game.Received();
  // Number 0 comes first, so the message sent before there was a connection was dropped and not
  // kept for later.
  for (int i = 0; i < 100; ++i) EXPECT_EQ(numbers[i], i);
  client.CloseSocket();
  client.SendMessage(Frame("gone"));
  // Still 100: after the close a message is not even begun.
  EXPECT_EQ(reports.Count(EStatus::SEND_BEG), 100u);
}

}  // namespace
}  // namespace Game
