#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "foundation/scripts/lua_state.h"
#include "net/from_server.h"
#include "net/reply_action.h"

namespace google::protobuf {
class MessageLite;
}

namespace Protocol {
class Lv1Msg;
}

namespace Game {

/// Builds the frames of requests and hands the frames of the server to their handlers. Main thread only.
class ProtoDispatcher {
 public:
  ProtoDispatcher();
  ~ProtoDispatcher();

  using OnMessage = Game::OnMessage;

  /// The whole frame, its length in front. `action` waits for the reply.
  std::string BuildMessage(int messageID, const google::protobuf::MessageLite& body, ReplyAction action = {});
  std::string LuaBuildMessage(int messageID, std::string body, ReplyAction action = {});

  /// For scripts; features have FromServer. One handler for a number: a second one throws
  /// std::invalid_argument and the first stays.
  void RegMessage(int messageID, OnMessage handler);

  /// Runs when a reply of this number has an error code, after the player has been told.
  void WhenRefused(int messageID, std::function<void()> refused) {
    refusals_[messageID] = std::move(refused);
  }

  /// What waits for answers of a connection that has ended goes with it.
  void ForgetRequests() { std::exchange(sendActions_, {}); }

  /// One received frame, without its length: handler, then the reply's action, then the scripts.
  /// A frame with an error code is shown to the player and goes no further.
  bool OnDispatch(const std::optional<std::string>& payload);
  /// Shows the error to the player; false when the code is none.
  bool CheckErrorCode(int code);

 private:
  std::string_view Decompress(std::string_view block, int32_t size);
  void _LuaReceive(int id, int retCode, std::string_view body);

  LuaFunction receiveCallback_;  // "Game.OnReceiveMsg"; empty while there are no scripts
  // The frame at hand; both keep their memory for the next.
  std::unique_ptr<Protocol::Lv1Msg> received_;
  std::unique_ptr<char[]> unpacked_;
  size_t room_ = 0;  // in unpacked_
  int64_t messageCount_ = 0;
  std::unordered_map<int, OnMessage> messages_;
  std::unordered_map<int, std::function<void()>> refusals_;
  std::unordered_map<int64_t, ReplyAction> sendActions_;  // by the request's uid
};

}  // namespace Game
