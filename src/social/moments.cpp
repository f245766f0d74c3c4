/*
 * Sends what the player does with posts to the server and turns the answers and pushes into
 * changes of MomentModel and messages. The OnReq methods fill a request and pass it to Ask; the
 * Hear functions are bound to reply numbers by the FromServer constants beside them. Where a
 * handler changes the model, it does so before it sends the message about it, so listeners can
 * read the new state. A post may stand in several circles at once, which is why removals walk
 * through kCircles.
 */
#include <algorithm>

#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/battles/new_arena_model.h"
#include "model/offers/achieve_task_model.h"
#include "model/people/social_events.h"
#include "model/player/player_model.h"
#include "model/player/red_point_events.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "publisher/sdk_manager.h"
#include "social/friend_controller.h"

// What players post, like and answer.

namespace Game {

namespace {

/// The publisher hears what players write to each other.
void ReportChat(const std::string& words, int to, const std::string& name) {
  // There may be no arena data yet; the report then carries 0 stars.
  const auto& road = Singleton<NewArenaModel>::Ref().newArena;
  SDKManager::GetInstance().EventRoleChat(road ? road->starLv : 0, words,
                                          static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime()), to,
                                          name);
}

}  // namespace

// ---------------------------------------------------------------- what the player asks for

void FriendController::OnReq1931(const std::string& content, MomentModel::TweetType type, int userId,
                                 const std::string& battleId, int vsUserId, ReplyAction action) {
  const PlayerModel::Account& me = Singleton<PlayerModel>::Ref().AccountInfo;
  Protocol::request1931 request;
  request.set_publisherid(me.userId);
  request.set_tweet(content);
  request.set_tweettype(static_cast<int>(type));
  // For a post of words the `userId` argument is ignored and the player's own id goes out; other
  // kinds send the id that was passed.
  request.set_userid(type == MomentModel::TweetType::Text ? me.userId : userId);
  request.set_battleid(battleId);
  request.set_rightid(vsUserId);
  Ask(request, std::move(action), Loading::Icon);
  // The report follows the request at once and does not wait for the server's answer.
  ReportChat(content, me.userId, me.nickname);
}

void FriendController::OnReq1932(const std::string& tweetId, int publisherId, int atId,
                                 const std::string& atNickName, const std::string& content,
                                 MomentModel::TweetType tweetType, const std::string& nickName,
                                 MomentModel::CircleType circleType, ReplyAction action) {
  Protocol::request1932 request;
  request.set_tweetid(tweetId);
  request.set_publisherid(publisherId);
  request.set_content(content);
  request.set_atid(atId);
  request.set_atnickname(atNickName);
  request.set_twtype(static_cast<int>(tweetType));
  request.set_cricletype(static_cast<int>(circleType));
  Ask(request, std::move(action), Loading::Icon);
  ReportChat(content, publisherId, nickName);
}

// The reply names its page and circle itself, so HearMoments needs no memory of what was asked.
// Page 0 is the one that counts as a refresh there.
void FriendController::OnReq1933(int pageIndex, bool onlyMine, MomentModel::CircleType circleType,
                                 ReplyAction action) {
  Protocol::request1933 request;
  request.set_page(pageIndex);
  request.set_showme(onlyMine);
  request.set_cricletype(static_cast<int>(circleType));
  Ask(request, std::move(action));
}

void FriendController::OnReq1936(const std::string& tweetId, MomentModel::TweetType type,
                                 MomentModel::CircleType circleType, ReplyAction action) {
  Protocol::request1936 request;
  request.set_tweetid(tweetId);
  request.set_twtype(static_cast<int>(type));
  request.set_cricletype(static_cast<int>(circleType));
  Ask(request, std::move(action), Loading::Icon);
}

void FriendController::OnReq1937(const std::string& tweetId, const std::string& replyId, int publisherId,
                                 MomentModel::TweetType tweetType, MomentModel::CircleType circleType,
                                 ReplyAction action) {
  Protocol::request1937 request;
  request.set_tweetid(tweetId);
  request.set_replyid(replyId);
  request.set_publisherid(publisherId);
  request.set_twtype(static_cast<int>(tweetType));
  request.set_cricletype(static_cast<int>(circleType));
  Ask(request, std::move(action));
}

void FriendController::OnReq1938(int userId, const std::string& battleId, int vsUserId, ReplyAction action) {
  Protocol::request1938 request;
  request.set_userid(userId);
  request.set_battleid(battleId);
  request.set_rightid(vsUserId);
  Ask(request, std::move(action), Loading::Icon);
}

void FriendController::OnReq1939(int userId, const std::string& tweetId, MomentModel::TweetType type,
                                 MomentModel::CircleType circleType, ReplyAction action) {
  Protocol::request1939 request;
  request.set_userid(userId);
  request.set_tweetid(tweetId);
  request.set_twtype(static_cast<int>(type));
  request.set_cricletype(static_cast<int>(circleType));
  Ask(request, std::move(action), Loading::Icon);
}

// ---------------------------------------------------------------- what the server tells

namespace {

using CircleType = MomentModel::CircleType;

MomentModel& Posts() {
  return Singleton<MomentModel>::Ref();
}

/// The player's challenge may have ended while he was away. His own posts tell.
void RenewDuel() {
  // The one status in which the challenge is kept.
  constexpr int kWaits = 1;
  MomentModel::FightingADuelData& duel = Posts().FightingOneDuel;
  const MomentModel::Moments& mine = *Posts().Get(CircleType::Mine);
  const MomentModel::Moment* post = mine.Get(mine.GetMomentListIndex(duel.Id));
  const auto* fight = post ? dynamic_cast<const MomentModel::FightModel*>(post->get()) : nullptr;
  // The stored duel survives only if its id leads to a post among the player's own, that post is a
  // FightModel with fight data, and the status is 1. A status of 2, a missing post or a post of
  // another kind clears it.
  if (!fight || !fight->FightInfo || fight->FightInfo->status() != kWaits) duel.Clear();
}

void TellMarks() {
  MessageCenter::DispatchMessage(kCircleMarksChanged);
  MessageCenter::DispatchMessage(kAchievementsChanged);
}

void HearMoments(const Protocol::response1933& reply) {
  const auto circle = static_cast<CircleType>(reply.cricletype());
  Posts().Parse(reply.page(), reply.count(), reply.tweets(), circle);
  // RenewDuel searches the Mine list, so it has to come after Parse has filled it.
  if (circle == CircleType::Mine && reply.page() == 0) RenewDuel();
  // A later page ends here with its own message; only page 0 goes on to the refresh message and
  // the marks. Page 2 of a circle, for instance, sends kMoreMomentsLoaded and nothing else.
  if (reply.page() != 0) return MessageCenter::DispatchMessage(kMoreMomentsLoaded, circle);
  MessageCenter::DispatchMessage(kMomentsRefreshed, circle);
  TellMarks();
}
// Being a constant at namespace scope, it is constructed during static initialisation and needs no
// call from elsewhere. The same goes for the other FromServer constants below.
const FromServer kMomentsPage(1933, HearMoments);

void HearPost(const Protocol::response1934& push) {
  const auto circle = static_cast<CircleType>(push.cricletype());
  const MomentModel::Moment post = MomentModel::Moments::Read(push.tweet());
  // A post by somebody else is not put into the list here; it is only noted for its circle through
  // AddNewMsg, and the marks are told.
  if (!MomentModel::Moments::IsMyMoment(push.tweet())) {
    Posts().AddNewMsg(circle);
    return TellMarks();
  }
  for (const auto where : {circle, CircleType::Mine, CircleType::WorldChannel}) {
    const MomentModel::Moments* moments = Posts().Get(where);
    // The named circle may itself be Mine or WorldChannel, and then comes up twice in this loop.
    // The look at the index keeps the post from being inserted a second time: with WorldChannel
    // named, the first round inserts it and the third finds it there.
    if (moments && moments->GetMomentListIndex(post->TweetId) < 0) Posts().Insert(push.tweet(), where);
    MessageCenter::DispatchMessage(kMomentAdded, where, post);
  }
}
const FromServer kNewPost(1934, HearPost);

// ForgetMoment and HearAnswerRemoval visit exactly these circles. A circle left out here would
// keep its copy of a removed post or answer.
constexpr CircleType kCircles[] = {CircleType::Friends, CircleType::Official, CircleType::Guild,
                                   CircleType::WorldChannel, CircleType::Mine};

/// A post may stand in several circles; the server names the one that the player was reading.
void HearChange(const Protocol::response1935& push) {
  // Update may give back nothing. The cast below then yields null as well, and the check at the
  // end keeps an empty post out of the message.
  const MomentModel::Moment post = Posts().Update(push.tweet());
  const int me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
  const auto* swap = dynamic_cast<const MomentModel::SwapInfoModel*>(post.get());
  // An exchange is recorded once its status has left 0, and only if the player is one of its two
  // sides, as publisher or as reviewer. Swaps between others still go out as a plain change of the
  // post.
  if (swap && swap->Status != 0 && (swap->PublisherId == me || swap->ReviewerId == me)) {
    Posts().CardExchangeModel.Insert(*swap);
    MessageCenter::DispatchMessage(kExchanged, std::string());
  }
  if (post) MessageCenter::DispatchMessage(kMomentChanged, post);
}
const FromServer kChange(1935, HearChange);

void HearAnswer(const Protocol::response1932& reply) {
  MessageCenter::DispatchMessage(kReplyAdded, reply.tweetid());
}
const FromServer kAnswer(1932, HearAnswer);

void HearRemoval(const Protocol::response1936& reply) {
  const auto circle = static_cast<CircleType>(reply.cricletype());
  const MomentModel::Moments* moments = Posts().Get(circle);
  // Has to be asked before ForgetMoment, which takes the post out of the lists.
  const bool is_known = moments && moments->GetMomentListIndex(reply.tweetid()) >= 0;
  FriendController::ForgetMoment(reply.tweetid());
  // ForgetMoment has already sent kMomentRemoved for each circle that held the post. This covers
  // the circle named by the server when it did not hold it. With the post in Friends and Mine and
  // Friends named, two messages go out there and none here; with Guild named, a third goes out for
  // Guild.
  if (!is_known) MessageCenter::DispatchMessage(kMomentRemoved, circle);
}
const FromServer kRemoval(1936, HearRemoval);

void HearAnswerRemoval(const Protocol::response1937& reply) {
  int place = -1;
  for (const CircleType circle : kCircles)
    place = std::max(place, Posts().RemoveReply(reply.tweetid(), circle, reply.replyid()));
  MessageCenter::DispatchMessage(kReplyRemoved, reply.tweetid(), reply.replyid(), place);
}
const FromServer kAnswerRemoval(1937, HearAnswerRemoval);

void HearBattle(const Protocol::response1938& reply) {
  // A reply without fight data opens no dialog.
  if (reply.has_fightinfo())
    FriendController::ShowWatchTvDialog(std::make_shared<Protocol::FightingADuel>(reply.fightinfo()),
                                        Singleton<PlayerModel>::Ref().AccountInfo.userId);
}
const FromServer kBattle(1938, HearBattle);

void HearLike(const Protocol::response1939& reply) {
  MessageCenter::DispatchMessage(kPostLiked, reply.tweetid(), reply.userid());
}
const FromServer kLike(1939, HearLike);

}  // namespace

void FriendController::ForgetMoment(const std::string& tweetId) {
  for (const CircleType circle : kCircles) {
    // Circles without the post are passed over, so their listeners get no message.
    if (Posts().Get(circle)->GetMomentListIndex(tweetId) < 0) continue;
    Posts().Remove(tweetId, circle);
    MessageCenter::DispatchMessage(kMomentRemoved, circle);
  }
}

}  // namespace Game
