#include "foundation/singleton.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "social/friend_controller.h"

// Cards that players exchange.

namespace Game {

void FriendController::OnReq1940(int outCardId, int inCardId, ReplyAction action) {
  Protocol::request1940 request;
  request.set_swapoutitemid(outCardId);
  request.set_swapinitemid(inCardId);
  Singleton<PBNetMgr>::Ref().SendMessage(1940, request, std::move(action), true);
}

void FriendController::OnReq1941(const std::string& tweetId, int publishId, const Protocol::BagItem& outItem,
                                 int responderId, const Protocol::BagItem& inItem, ReplyAction action) {
  Protocol::request1941 request;
  request.set_tweetid(tweetId);
  request.set_publisherid(publishId);
  request.mutable_publisheritem()->CopyFrom(outItem);
  request.set_reviewerid(responderId);
  request.mutable_revieweritem()->CopyFrom(inItem);
  Singleton<PBNetMgr>::Ref().SendMessage(1941, request, std::move(action));
}

void FriendController::OnReq1942(ReplyAction action) {
  Singleton<PBNetMgr>::Ref().SendMessage(1942, Protocol::request1942(), std::move(action));
}

void FriendController::OnReq1943(const std::string& swapId, ReplyAction action) {
  Protocol::request1943 request;
  request.set_tweetid(swapId);
  Singleton<PBNetMgr>::Ref().SendMessage(1943, request, std::move(action));
}

}  // namespace Game
