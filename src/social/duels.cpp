#include "foundation/singleton.h"
#include "model/player_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "social/friend_controller.h"

// Challenges to everybody, posted like other words.

namespace Game {

namespace {

MomentModel::FightingADuelData& Duel() {
  return Singleton<MomentModel>::Ref().FightingOneDuel;
}

enum { kPost = 1, kTakeDown };

}  // namespace

void FriendController::OnReq1950(int status, const std::string& content, ReplyAction action) {
  Protocol::request1950 request;
  request.set_status(status);
  request.set_tweetid(status == kPost ? std::string() : Duel().Id);
  request.set_battetype(chooseBattleType);
  request.set_content(content);
  Singleton<PBNetMgr>::Ref().SendMessage(1950, request, std::move(action));
}

void FriendController::OnReq1951(int friendId, int status, const std::string& fightingId, int publisherId,
                                 ReplyAction action) {
  Protocol::request1951 request;
  request.set_tweetid(fightingId.empty() ? Duel().Id : fightingId);
  request.set_friendid(friendId);
  request.set_status(status);
  request.set_publisherid(publisherId > 0 ? publisherId : Singleton<PlayerModel>::Ref().AccountInfo.userId);
  Singleton<PBNetMgr>::Ref().SendMessage(1951, request, std::move(action));
}

void FriendController::OnReq1953(int friendId, ReplyAction action) {
  Protocol::request1953 request;
  request.set_tweetid(Duel().Id);
  request.set_ty(1);
  request.set_friendid(friendId);
  request.set_lupidx(chooseItemIdx);
  request.set_itype(chooseBattleType);
  Singleton<PBNetMgr>::Ref().SendMessage(1953, request, std::move(action));
}

void FriendController::OnReq1955(const std::string& fightingId, ReplyAction action) {
  Protocol::request1955 request;
  request.set_tweetid(fightingId);
  Singleton<PBNetMgr>::Ref().SendMessage(1955, request, std::move(action));
}

void FriendController::CancelMomentsFighting() {
  Duel().TimeTicks = 0;
  OnReq1950(kTakeDown, "");
}

}  // namespace Game
