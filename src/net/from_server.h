#pragma once

#include <google/protobuf/arena.h>

#include <functional>
#include <stdexcept>
#include <string_view>
#include <vector>

#include "engine/core/signal.h"

namespace Protocol {
class AddField;
}

namespace Game {

/// Gets the frame's header and its body; true when it has handled the message.
using OnMessage = std::function<bool(const Protocol::AddField& head, std::string_view body)>;

/// A handler that takes the parsed body. A body that cannot be parsed ends the dispatch of its frame; a
/// screen that fails at the news does not: who has asked still gets his answer.
template <class Message, class Handler>
OnMessage Parsed(Handler handler) {
  return [handler = std::move(handler)](const Protocol::AddField&, std::string_view body) {
    alignas(8) char room[4096];  // holds the parts of most messages: no memory is asked for
    google::protobuf::Arena arena(room, sizeof(room));
    Message& message = *google::protobuf::Arena::CreateMessage<Message>(&arena);
    if (!message.ParseFromArray(body.data(), static_cast<int>(body.size())))
      throw std::runtime_error("unreadable " + message.GetTypeName());
    engine::Guard(Message::descriptor()->full_name(), [&] { handler(message); });
    return true;
  };
}

/// Hears one message of the server, from the start on; `net/ask.h` is the way back. Stands beside the
/// function that changes the model and announces it:
///
///   void TellDraws(const Protocol::response1716& reply) { ... }
///   const FromServer kDraws(1716, TellDraws);
class FromServer {
 public:
  template <class Message>
  FromServer(int number, void (*hear)(const Message&)) : FromServer(number, Parsed<Message>(hear)) {}

  /// None: nobody hears it this way.
  static const OnMessage* Find(int number);
  /// Numbers that two have entered; the first one hears them.
  static const std::vector<int>& Doubled();

 private:
  FromServer(int number, OnMessage hear);
};

}  // namespace Game
