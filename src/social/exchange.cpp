/*
 * Sends the requests for offering (1940), accepting (1941), collecting (1942) and cancelling
 * (1943) a card exchange, and applies the replies. A reply's cards go through Award, the running
 * offers and their states live in Exchanges(), and the feed learns of changes by messages.
 * Follow-up steps that belong after a showing of cards are passed to ShowCards as a function, and
 * these copy what they need out of the reply.
 */
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/offers/achieve_task_model.h"
#include "model/people/social_events.h"
#include "model/player/player_model.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "publisher/sdk_manager.h"
#include "social/friend_controller.h"
#include "ui/award/award.h"

// Cards that players exchange.

namespace Game {

void FriendController::OnReq1940(int outCardId, int inCardId, ReplyAction action) {
  Protocol::request1940 request;
  request.set_swapoutitemid(outCardId);
  request.set_swapinitemid(inCardId);
  Ask(request, std::move(action), Loading::Icon);
}

void FriendController::OnReq1941(const std::string& tweetId, int publishId, const Protocol::BagItem& outItem,
                                 int responderId, const Protocol::BagItem& inItem, ReplyAction action) {
  Protocol::request1941 request;
  request.set_tweetid(tweetId);
  request.set_publisherid(publishId);
  // Both items are copied into the request, so the caller's offer needn't outlive this call.
  request.mutable_publisheritem()->CopyFrom(outItem);
  request.set_reviewerid(responderId);
  request.mutable_revieweritem()->CopyFrom(inItem);
  AskOnce(request, std::move(action));
}

void FriendController::OnReq1942(ReplyAction action) {
  Ask(Protocol::request1942(), std::move(action));
}

void FriendController::OnReq1943(const std::string& swapId, ReplyAction action) {
  Protocol::request1943 request;
  request.set_tweetid(swapId);
  AskOnce(request, std::move(action));
}

// ---------------------------------------------------------------- what the server tells

namespace {

/// Cards come in, then what they were worth is told.
void ShowCards(const Awards& awards, std::string_view title, std::function<void()> then) {
  // An empty title is passed on as it is and not looked up as a language key.
  Award(awards).Present(then, title.empty() ? "" : LanguageMgr::LanguageUI(title));
}

constexpr std::string_view kCameBack = "UI_Lobby_FriendGroup_Moments_Prefab_48";

void HearOffered(const Protocol::response1940& reply) {
  Award(reply.items()).Take();
  // The offer is recorded before the message, so a listener that asks Exchanges() already finds
  // it.
  Exchanges().UpdateOngoingExchange(reply.info());
  MessageCenter::DispatchMessage(kExchangeOffered);
}
const FromServer kOffered(1940, HearOffered);

void HearTaken(const Protocol::response1941& reply) {
  // The reply holds two sets: items1 is only taken, while items2 is also presented to the player.
  Award(reply.items1()).Take();
  ShowCards(reply.items2(), "", {});
  Singleton<AchieveTaskModel>::Ref().OnRefreshCardSwap(reply.cardswapcount());
  SDKManager::AddSDKEvents("reportTradSuccess");
  // The post is forgotten first, so it is gone by the time kExchanged reaches the feed.
  FriendController::ForgetMoment(reply.tweetid());
  MessageCenter::DispatchMessage(kExchanged, reply.tweetid());
}
const FromServer kTaken(1941, HearTaken);

void HearCollected(const Protocol::response1942& reply) {
  constexpr int kCollected = 2;
  const std::string& ids = reply.tweetid();  // "a,b;c"
  // For "a,b;c" the pieces are [0,1), [2,3) and [4,5); after the last one no separator is found,
  // so size() ends it and from = 6 stops the loop. Two separators in a row give an empty piece,
  // which is skipped.
  for (size_t from = 0; from < ids.size();) {
    const size_t to = std::min(ids.find_first_of(",;", from), ids.size());
    if (to > from) Exchanges().UpdateStatus(std::string_view(ids).substr(from, to - from), kCollected);
    from = to + 1;
  }
  // Cards that were not exchanged are shown as a second step under their own title. Success is
  // reported only if cards came and none went back: two received and one returned reports nothing.
  ShowCards(reply.items(), "", [back = reply.notchangeditems(), came = !reply.items().empty()] {
    ShowCards(back, kCameBack, {});
    if (came && back.empty()) SDKManager::AddSDKEvents("reportTradSuccess");
  });
  Singleton<AchieveTaskModel>::Ref().OnRefreshCardSwap(reply.cardswapcount());
}
const FromServer kCollected(1942, HearCollected);

void HearCancelled(const Protocol::response1943& reply) {
  // Record and post go at once, but kExchangeCancelled is left to the step after the showing. The
  // id is copied for it, as the reply may be gone by then.
  Exchanges().Remove(reply.tweetid());
  FriendController::ForgetMoment(reply.tweetid());
  ShowCards(reply.items(), kCameBack,
            [id = reply.tweetid()] { MessageCenter::DispatchMessage(kExchangeCancelled, id); });
}
const FromServer kCancelled(1943, HearCancelled);

void HearCount(const Protocol::response1944& push) {
  // The cool-down is updated while the argument is evaluated, hence before any listener runs; its
  // result is what the message carries.
  MessageCenter::DispatchMessage(kExchangesChanged,
                                 Singleton<PlayerModel>::Ref().UpdateCoolDown(push.swapcool()));
}
const FromServer kCount(1944, HearCount);

}  // namespace

}  // namespace Game
