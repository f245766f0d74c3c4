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

/// The same for purchases: the player is told when there is no connection, or when it breaks before the
/// answer.
void AskFor(const google::protobuf::MessageLite& request, ReplyAction action = {},
            Loading loading = Loading::None);

/// The same for what a single tap claims or buys, without a question: a hasty second one would be refused, or
/// paid for. Until the first is answered it is not sent, and the latest `action` hears the answer.
void AskOnce(const google::protobuf::MessageLite& request, ReplyAction action = {});

}  // namespace Game
