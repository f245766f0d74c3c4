#include "social/friend_controller.h"

#include "foundation/message_center.h"
#include "foundation/start_up.h"
#include "model/player_model.h"
#include "model/social_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"

namespace Game {

static const AtStart<FriendController> kStarts("FriendController");

FriendController::FriendController() {
  PBNetMgr& net = Singleton<PBNetMgr>::Ref();
  net.RegMessage(PID1901, this, &FriendController::OnRsp1901);
  net.RegMessage(PID1910, this, &FriendController::OnRsp1910);
  net.RegMessage(PID1975, this, &FriendController::OnRsp1975);
}

void FriendController::OnReq1901(int userId) {
  Protocol::request1901 request;
  request.set_friendid(userId);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1901, request);
}

void FriendController::OnReq1902(int userId, int status, ReplyAction callback) {
  Protocol::request1902 request;
  request.add_friendids(userId);
  request.set_status(status);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1902, request, std::move(callback));
}

void FriendController::OnReq1903(int userId, ReplyAction callback) {
  Protocol::request1903 request;
  request.set_friendid(userId);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1903, request, std::move(callback));
}

void FriendController::OnReq1931(const std::string& text) {
  const int me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
  Protocol::request1931 request;
  request.set_publisherid(me);
  request.set_userid(me);
  request.set_tweet(text);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1931, request);
}

void FriendController::OnReq1975(int userId) {
  Protocol::request1975 request;
  request.set_userid(userId);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1975, request);
}

void FriendController::OnRsp1901(const Protocol::response1901& reply) {
  if (reply.friends().empty())
    MessageCenter::DispatchMessage(SearchSocialEvent);
  else
    MessageCenter::DispatchMessage(SearchSocialEvent, Social(reply.friends(0).friend_()));
}

void FriendController::OnRsp1910(const Protocol::response1910& push) {
  constexpr int kFans = 2, kAdded = 1;
  for (const Protocol::FriendOpt& change : push.friends())
    if (change.ty() == kFans && change.opt() == kAdded)
      MessageCenter::DispatchMessage(AddFansEvent, change.friend_().friendid());
}

void FriendController::OnRsp1975(const Protocol::response1975& push) {
  MessageCenter::DispatchMessage(BePraisedEvent, Social(push.social()));
}

}  // namespace Game
