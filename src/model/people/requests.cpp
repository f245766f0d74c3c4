/*
 * Fills one protobuf request per call and hands it on with the caller's action: the two lookups go
 * through Ask, following and applauding through AskOnce.
 */
#include "model/people/requests.h"

#include <utility>

#include "net/ask.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/FriendRequest.pb.h"

namespace Game {

void LookUp(int userId, ReplyAction action) {
  Protocol::request1901 request;
  request.set_friendid(userId);
  Ask(request, std::move(action));
}

void AskForProfile(int userId, ReplyAction action) {
  Protocol::request1608 request;
  request.set_userid(userId);
  Ask(request, std::move(action));
}

void AskToFollow(int userId, int status, ReplyAction action) {
  Protocol::request1902 request;
  // The field is a list, but a call puts just one id into it.
  request.add_friendids(userId);
  request.set_status(status);
  AskOnce(request, std::move(action));
}

void Applaud(int userId, ReplyAction action) {
  Protocol::request1975 request;
  request.set_userid(userId);
  AskOnce(request, std::move(action));
}

}  // namespace Game
