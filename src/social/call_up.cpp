#include "foundation/singleton.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "social/friend_controller.h"

// Who has brought whom.

namespace Game {

void FriendController::OnReq1956(ReplyAction action) {
  Singleton<PBNetMgr>::Ref().SendMessage(1956, Protocol::request1956(), std::move(action));
}

void FriendController::OnReq1957(int userId, ReplyAction action) {
  Protocol::request1957 request;
  request.set_upuserid(userId);
  Singleton<PBNetMgr>::Ref().SendMessage(1957, request, std::move(action));
}

void FriendController::OnReq1958(int awardId, ReplyAction action) {
  Protocol::request1958 request;
  request.set_awardid(awardId);
  Singleton<PBNetMgr>::Ref().SendMessage(1958, request, std::move(action));
}

void FriendController::OnReq1959(int userId, int operation, ReplyAction action) {
  Protocol::request1959 request;
  request.set_userid(userId);
  request.set_operation(static_cast<Protocol::request1959::Operation>(operation));
  Singleton<PBNetMgr>::Ref().SendMessage(1959, request, std::move(action));
}

}  // namespace Game
