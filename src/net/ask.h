#pragma once

#include "net/reply_action.h"

namespace google::protobuf {
class MessageLite;
}

namespace Game {

/// What the player sees until the answer comes: nothing, an icon that also blocks touches, or one that lets
/// them through. The icon is a layer on top: until then, who asks for the uppermost layer finds it.
enum class Loading { None, Icon, LightIcon };

/// Asks the game server. The request's type names its number:
///
///   Protocol::request1712 request;
///   request.set_shopid(shopID);
///   Ask(request, {this, [this] { Close(); }}, Loading::Icon);
///
/// `action` runs once, after the answer has been handled (see FromServer); an answer with an error code does
/// not run it. Lost without a trace when there is no connection.
void Ask(const google::protobuf::MessageLite& request, ReplyAction action = {},
         Loading loading = Loading::None);

/// The same for claims and purchases that show nothing while the player waits: the second of two quick taps
/// would be refused, or paid for, and is not sent. A lost answer may be asked for again a moment later.
void AskOnce(const google::protobuf::MessageLite& request, ReplyAction action = {});

}  // namespace Game
