/*
 * Sends the requests of a duel's life and applies what the server answers to the single
 * FightingOneDuel in MomentModel. Requests read shared state at the moment of the call: the duel's
 * Id, chooseBattleType and chooseItemIdx, so these must be set beforehand. The constants of type
 * FromServer tie a message number to its handler. Handlers change the model first and dispatch
 * their message last, so listeners find the new state.
 */
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/people/social_events.h"
#include "model/player/player_model.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "net/login_data.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "social/friend_controller.h"

// Challenges to everybody, posted like other words.

namespace Game {

namespace {

MomentModel::FightingADuelData& Duel() {
  return Singleton<MomentModel>::Ref().FightingOneDuel;
}

// These values travel as the status of request 1950, are compared with the status in its reply and
// go out with kDuelLaunched, so they can't be renumbered here alone.
enum { kPost = 1, kTakeDown };

}  // namespace

void FriendController::OnReq1950(int status, const std::string& content, ReplyAction action) {
  Protocol::request1950 request;
  request.set_status(status);
  // A new post has no id yet and sends an empty one; any other status names the duel held in the
  // model.
  request.set_tweetid(status == kPost ? std::string() : Duel().Id);
  request.set_battetype(chooseBattleType);
  request.set_content(content);
  Ask(request, std::move(action));
}

void FriendController::OnReq1951(int friendId, int status, const std::string& fightingId, int publisherId,
                                 ReplyAction action) {
  Protocol::request1951 request;
  // An empty id means the player's own duel, and a publisher id of 0 or less means the player
  // himself. A tile that accepts somebody else's challenge must therefore pass both.
  request.set_tweetid(fightingId.empty() ? Duel().Id : fightingId);
  request.set_friendid(friendId);
  request.set_status(status);
  request.set_publisherid(publisherId > 0 ? publisherId : Singleton<PlayerModel>::Ref().AccountInfo.userId);
  AskOnce(request, std::move(action));
}

void FriendController::OnReq1953(int friendId, ReplyAction action) {
  Protocol::request1953 request;
  request.set_tweetid(Duel().Id);
  request.set_ty(1);
  request.set_friendid(friendId);
  request.set_lupidx(chooseItemIdx);
  request.set_itype(chooseBattleType);
  Ask(request, std::move(action));
}

void FriendController::OnReq1955(const std::string& fightingId, ReplyAction action) {
  Protocol::request1955 request;
  request.set_tweetid(fightingId);
  AskOnce(request, std::move(action));
}

void FriendController::CancelMomentsFighting() {
  // Only the time is dropped at once. The Id must survive until the request has read it; Clear
  // follows when the reply confirms the take-down.
  Duel().TimeTicks = 0;
  OnReq1950(kTakeDown, "");
}

// ---------------------------------------------------------------- what the server tells

namespace {

void HearLaunch(const Protocol::response1950& reply) {
  Duel().SetLaunchData(reply.tweetid(), reply.time());
  // Clear has to come after SetLaunchData, or a take-down (status 2) would leave the launch data
  // it has just written.
  if (reply.status() == kTakeDown) Duel().Clear();
  MessageCenter::DispatchMessage(kDuelLaunched, reply.status());
}
const FromServer kLaunch(1950, HearLaunch);

/// Somebody has taken it up: nothing waits any more.
void Begins(const std::string& tweetId) {
  Duel().SetLaunchData(tweetId, 0);
}
void HearAcceptance(const Protocol::response1951& reply) {
  Begins(reply.tweetid());
}
const FromServer kAcceptance(1951, HearAcceptance);

void HearStep(const Protocol::response1952& push) {
  // The type is stored before kFriendFight goes out, because a later OnReq1953 sends it along.
  Singleton<FriendController>::Ref().chooseBattleType = push.battletype();
  Begins(push.tweetid());
  MessageCenter::DispatchMessage(kFriendFight, FriendModel::EnumFriendMode::Moment,
                                 static_cast<FriendModel::EnumFriendFight>(push.status()),
                                 push.friend_().friendid(), std::string(), std::string());
}
const FromServer kStep(1952, HearStep);

void HearWithdrawal(const Protocol::response1955& reply) {
  Duel().Clear();
  FriendController::ForgetMoment(reply.tweetid());
  // The same message and value as a take-down through 1950, so listeners needn't know which
  // request ended the duel.
  MessageCenter::DispatchMessage(kDuelLaunched, static_cast<int>(kTakeDown));
}
const FromServer kWithdrawal(1955, HearWithdrawal);

/// One that has been left open is taken down: its author was not there.
const AtLogin kLeftOpen("MomentModel.FightingADuelData.Parse", [](const Protocol::response1002& reply) {
  Duel().Parse(reply.pyr().duels());
  // Current is read only after Parse has taken in the login data. The reply to this request then
  // runs through HearWithdrawal, which clears the duel.
  if (Duel().Current) Singleton<FriendController>::Ref().OnReq1955(Duel().Current->tweetid());
});

}  // namespace

}  // namespace Game
