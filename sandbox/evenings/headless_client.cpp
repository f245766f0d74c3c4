/*
 * Plays a client's side of the connection against servers in the same process. The constructor
 * connects over loopback, puts the login token into the account itself and signs in; Send and
 * SendBytes wrap a body into an envelope with its length in front, and Listen cuts the incoming
 * stream back into lines for `heard`. Nothing is read unless Listen is called, so the owner has to
 * keep calling it.
 */
#include "sandbox/evenings/headless_client.h"

#include <poll.h>

#include "net/frame_cutter.h"
#include "proto/proto_Request/LoginRequest.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/sandbox.h"

namespace sandbox {

HeadlessClient::HeadlessClient(Sandbox& servers, const std::string& name, int reconnect) : socket_(io_) {
  socket_.connect({asio::ip::address_v4::loopback(), servers.game.Port()});
  socket_.non_blocking(true);
  socket_.set_option(asio::ip::tcp::no_delay(true));  // or each second message waits for 40 ms
  Protocol::request1002 login;
  login.set_nickname(name);
  login.set_reconnect(reconnect);
  login.set_logintoken("token");
  login.set_logintime(7);
  // The account must hold the same token and time as the request before that is sent.
  id = servers.loop.Do([&] {
    Accounts::Account& account = servers.accounts.Enter(name);
    account.token = "token";
    account.login_time = 7;
    return account.player->actinfo().userid();
  });
  login.set_userid(id);
  Send(1002, login);
}

void HeadlessClient::Send(int number, const google::protobuf::MessageLite& body) {
  SendBytes(number, body.SerializeAsString());
}
void HeadlessClient::SendBytes(int number, const std::string& body) {
  Protocol::Lv1Msg message;
  message.mutable_fields()->set_cmdid(number);
  message.mutable_fields()->set_uid(number);
  message.set_lv2msg(body);
  SendRaw(Game::FrameCutter::Prefix(message.ByteSizeLong()) + message.SerializeAsString());
}
void HeadlessClient::SendRaw(const std::string& bytes) {
  // Blocking while it writes, or a full buffer could cut a message in half.
  socket_.non_blocking(false);
  asio::error_code ignored;
  asio::write(socket_, asio::buffer(bytes), ignored);
  socket_.non_blocking(true);
}

void HeadlessClient::Listen() {
  char chunk[65536];
  asio::error_code error;
  const size_t count = socket_.read_some(asio::buffer(chunk), error);
  // would_block only means that nothing has come yet; any other error, the end of the stream
  // included, is a hang-up.
  is_closed = error && error != asio::error::would_block;
  if (error) {
    pollfd news{.fd = socket_.native_handle(), .events = POLLIN, .revents = 0};
    poll(&news, 1, /*milliseconds=*/1);
    return;
  }
  received_.append(chunk, count);
  while (received_.size() >= 4) {
    size_t length = 0;
    // The highest byte comes first, and the length counts its own four bytes: 0 0 0 10 leaves 6
    // for the message. An unfinished message stays in `received_` for the next call.
    for (int i = 0; i < 4; ++i) length = length << 8 | static_cast<unsigned char>(received_[i]);
    if (received_.size() < length) return;
    Protocol::Lv1Msg message;
    if (!message.ParseFromArray(received_.data() + 4, static_cast<int>(length) - 4))
      throw std::runtime_error("the servers have sent no message");
    received_.erase(0, length);
    heard.push_back({message.fields().cmdid(), message.fields().errcode(), message.lv2msg()});
    if (heard.back().number == 1010 && !is_deaf) SendBytes(1010, message.lv2msg());
  }
}

}  // namespace sandbox
