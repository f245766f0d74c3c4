#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "foundation/lua_state.h"
#include "net/reply_action.h"

namespace google::protobuf {
class MessageLite;
}

namespace Game {

/// Builds the frames of requests and hands the frames of the server to their handlers. Main thread only.
class ProtoDispatcher {
 public:
  /// Gets the frame's header and its body; true when it has handled the message.
  using OnMessage = std::function<bool(const Protocol::AddField& head, std::string_view body)>;

  /// The whole frame, its length in front. `action` waits for the reply.
  std::string BuildMessage(int messageID, const google::protobuf::MessageLite& body, ReplyAction action = {});
  std::string LuaBuildMessage(int messageID, std::string body, ReplyAction action = {});

  /// One handler for a number: a second one throws std::invalid_argument and the first stays.
  void RegMessage(int messageID, OnMessage handler);

  /// One received frame, without its length: handler, then the reply's action, then the scripts.
  /// A frame with an error code is shown to the player and goes no further.
  bool OnDispatch(const std::optional<std::string>& payload);
  /// Shows the error to the player; false when the code is none.
  bool CheckErrorCode(int code);

 private:
  void _LuaReceive(int id, int retCode, std::string_view body);

  LuaFunction m_ReceiveCallback;  // "Game.OnReceiveMsg"; empty while there are no scripts
  int64_t _messageCount = 0;
  std::unordered_map<int, OnMessage> _messages;
  std::unordered_map<int64_t, ReplyAction> _sendActions;  // by the request's uid
};

}  // namespace Game
