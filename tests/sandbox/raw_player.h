#pragma once

#include <gtest/gtest.h>

#include <asio.hpp>
#include <deque>
#include <string>
#include <utility>

#include "net/frame_cutter.h"
#include "proto/proto_Request/LoginRequest.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/sandbox.h"

namespace sandbox {

/// A client that only speaks: signs in over a real socket, says what it is told to, and keeps what it hears.
class RawPlayer {
 public:
  RawPlayer(Sandbox& servers, const std::string& name, int reconnect = 1) : socket_(io_) {
    socket_.connect({asio::ip::address_v4::loopback(), servers.game.Port()});
    socket_.non_blocking(true);
    Protocol::request1002 login;
    login.set_nickname(name);
    login.set_reconnect(reconnect);
    login.set_logintoken("token");
    login.set_logintime(7);
    id = servers.loop.Do([&] {
      Accounts::Account& account = servers.accounts.Enter(name);
      account.token = "token";
      account.login_time = 7;
      return account.player->actinfo().userid();
    });
    login.set_userid(id);
    Send(1002, login);
  }

  void Send(int number, const google::protobuf::MessageLite& body) {
    SendBytes(number, body.SerializeAsString());
  }
  void SendBytes(int number, const std::string& body) {
    Protocol::Lv1Msg message;
    message.mutable_fields()->set_cmdid(number);
    message.mutable_fields()->set_uid(number);
    message.set_lv2msg(body);
    SendRaw(Game::FrameCutter::Prefix(message.ByteSizeLong()) + message.SerializeAsString());
  }
  void SendRaw(const std::string& bytes) {
    socket_.non_blocking(false);
    asio::error_code ignored;
    asio::write(socket_, asio::buffer(bytes), ignored);
    socket_.non_blocking(true);
  }

  /// The next message of this number; whatever else comes waits for its turn. An empty one, and a failure,
  /// when none comes within seconds.
  template <class Message>
  Message Get(int number, int* errcode = nullptr) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    do {
      for (auto it = heard_.begin(); it != heard_.end(); ++it) {
        if (it->fields().cmdid() != number) continue;
        Message body;
        EXPECT_TRUE(body.ParseFromString(it->lv2msg()));
        if (errcode) *errcode = it->fields().errcode();
        heard_.erase(it);
        return body;
      }
      Listen();
    } while (std::chrono::steady_clock::now() < end && !is_closed_);
    ADD_FAILURE() << "no " << number << (is_closed_ ? ": the connection is closed" : "");
    return {};
  }
  /// Has such a message come?
  bool Heard(int number) {
    Listen();
    for (const Protocol::Lv1Msg& message : heard_)
      if (message.fields().cmdid() == number) return true;
    return false;
  }
  void Forget() {
    Listen();
    heard_.clear();
  }

  /// Until the server has worked through all that was said to it, and heard what had to be heard.
  void Settle() {
    for (int i = 0; i < 2; ++i) {
      Send(1001, Protocol::request1001());
      Get<Protocol::response1001>(1001);
    }
  }

  int id = 0;
  bool is_deaf = false;  // the connection swallows what he says of having heard

 private:
  void Listen() {
    char chunk[65536];
    asio::error_code error;
    const size_t count = socket_.read_some(asio::buffer(chunk), error);
    is_closed_ = error && error != asio::error::would_block;
    if (error) return void(std::this_thread::sleep_for(std::chrono::milliseconds(1)));
    received_.append(chunk, count);
    while (received_.size() >= 4) {
      size_t length = 0;
      for (int i = 0; i < 4; ++i) length = length << 8 | static_cast<unsigned char>(received_[i]);
      if (received_.size() < length) return;
      ASSERT_TRUE(heard_.emplace_back().ParseFromArray(received_.data() + 4, static_cast<int>(length) - 4));
      received_.erase(0, length);
      if (heard_.back().fields().cmdid() == 1010 && !is_deaf) SendBytes(1010, heard_.back().lv2msg());
    }
  }

  asio::io_context io_;
  asio::ip::tcp::socket socket_;
  std::string received_;
  std::deque<Protocol::Lv1Msg> heard_;
  bool is_closed_ = false;
};

}  // namespace sandbox
