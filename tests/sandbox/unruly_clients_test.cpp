#include <fmt/format.h>
#include <gtest/gtest-spi.h>
#include <sys/resource.h>

#include <filesystem>
#include <thread>
#include <vector>

#include "proto/proto_Request/CardCommentRequest.pb.h"
#include "proto/proto_Response/CardCommentResponse.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using asio::ip::tcp;

TEST(UnrulyClients, LeaveTheDoorOpenForOthers) {
  Sandbox servers{{.data = GameStage::Data()}};
  const auto open_files = [] {
    return std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {});
  };
  rlimit usual{};
  getrlimit(RLIMIT_NOFILE, &usual);
  const rlimit few{static_cast<rlim_t>(open_files()) + 20, usual.rlim_max};
  setrlimit(RLIMIT_NOFILE, &few);
  {
    asio::io_context io;
    std::vector<tcp::socket> crowd;
    asio::error_code full;
    while (!full) {
      for (const uint16_t port : {servers.game.Port(), servers.centre.http.Port()})
        if (!full) crowd.emplace_back(io).connect({asio::ip::address_v4::loopback(), port}, full);
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(150));  // those that still wait find no place
  }
  setrlimit(RLIMIT_NOFILE, &usual);
  RawPlayer(servers, "anna").Settle();
  asio::io_context io;
  tcp::socket web(io);
  web.connect({asio::ip::address_v4::loopback(), servers.centre.http.Port()});
  const std::string_view body = R"(data={"uuid":"eve","svrId":"x"})";
  asio::write(web,
              asio::buffer(fmt::format("POST /usercenter/loginWeb HTTP/1.1\r\nContent-Length: {}\r\n\r\n{}",
                                       body.size(), body)));
  std::string reply;
  asio::read_until(web, asio::dynamic_buffer(reply), "\r\n\r\n");
  EXPECT_TRUE(reply.starts_with("HTTP/1.1 400")) << reply;
}

TEST(UnrulyClients, FillNobodyElsesScreen) {
  Sandbox servers{{.data = GameStage::Data()}};
  RawPlayer anna(servers, "anna");
  Protocol::request4000 opinion;
  opinion.set_cardid(1001);
  opinion.set_comment("fine");
  anna.Send(4000, opinion);
  anna.Get<Protocol::response4000>(4000);
  Protocol::request4001 longer;
  longer.set_cardid(1001);
  longer.set_comment(std::string(5000, 'x'));
  anna.Send(4001, longer);
  int refused = 0;
  anna.Get<Protocol::response4001>(4001, &refused);
  EXPECT_NE(refused, 0);
  opinion.set_cardid(2147483647);
  anna.Send(4000, opinion);
  anna.Get<Protocol::response4000>(4000, &refused);
  EXPECT_NE(refused, 0);

  RawPlayer ben(servers, std::string(200, 'b'));
  const auto name = [](RawPlayer& player) {
    return player.Get<Protocol::response1002>(1002).pyr().actinfo().nickname();
  };
  EXPECT_EQ(name(ben), std::string(14, 'b'));
  RawPlayer second(servers, std::string(201, 'b'));
  EXPECT_EQ(name(second), std::string(13, 'b') + "2");
  std::string wide, cut;
  for (int i = 0; i < 100; ++i) (i < 14 ? cut : wide) += "Ж";
  RawPlayer carl(servers, cut + wide);
  EXPECT_EQ(name(carl), cut);
  ben.SendBytes(1121, std::string(70'000, 'x'));
  EXPECT_NONFATAL_FAILURE(ben.Get<Protocol::response1001>(1001), "the connection is closed");
  anna.Settle();
}

}  // namespace
}  // namespace sandbox
