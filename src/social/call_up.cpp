/*
 * Sends the player's requests about who has brought whom, and turns what the server tells into
 * changes of CallupModel. Requests 1956 to 1959 have answers of the same number; 1960 to 1962 are
 * pushes. The FromServer constants tie each number to its handler, whose parameter type must be
 * the message of that number. Where a handler changes the model, it does so before it dispatches,
 * because the panel redraws itself from the model as soon as the message arrives.
 */
#include "foundation/after_event.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/people/social_events.h"
#include "model/player/player_name_model.h"
#include "net/ask.h"
#include "net/connection_events.h"
#include "net/from_server.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "social/friend_controller.h"
#include "ui/award/award.h"
#include "ui/dialogs/toast_manage.h"

// Who has brought whom.

namespace Game {

void FriendController::OnReq1956(ReplyAction action) {
  Ask(Protocol::request1956(), std::move(action));
}

void FriendController::OnReq1957(int userId, ReplyAction action) {
  Protocol::request1957 request;
  request.set_upuserid(userId);
  Ask(request, std::move(action));
}

void FriendController::OnReq1958(int awardId, ReplyAction action) {
  Protocol::request1958 request;
  request.set_awardid(awardId);
  AskOnce(request, std::move(action));
}

void FriendController::OnReq1959(int userId, int operation, ReplyAction action) {
  Protocol::request1959 request;
  request.set_userid(userId);
  // The number is passed on as it comes from UIFriendCallupItem::Operation, so AGREE (0) and
  // REFUSE (1) have to keep the values of the protocol's enum.
  request.set_operation(static_cast<Protocol::request1959::Operation>(operation));
  AskOnce(request, std::move(action));
}

// ---------------------------------------------------------------- what the server tells

namespace {

void HearAll(const Protocol::response1956& reply) {
  Callup().Parse(reply.up(), reply.downs(), reply.callupawards());
  MessageCenter::DispatchMessage(kCallupKnown);
}
const FromServer kAll(1956, HearAll);

/// The line may have taken the answer to a claim with it.
const AfterEvent kAllAnew(kReconnected, [] {
  // With no gifts known there was none to claim, so nothing is asked.
  if (!Callup().Awards.empty()) Singleton<FriendController>::Ref().OnReq1956();
});

void HearWish(const Protocol::response1957& reply) {
  const CallupModel::CallUpRole who(reply.up());
  // Without up, who is built from default values and must not get into the model. The messages go
  // out all the same.
  if (reply.has_up()) Callup().AddCallup(reply.isup(), who);
  MessageCenter::DispatchMessage(kCallupAdded, reply.isup(), who);
  MessageCenter::DispatchMessage(kFriendMarksChanged);
}
const FromServer kWish(1957, HearWish);

void HearAward(const Protocol::response1958& reply) {
  // Has to come before the messages: the panel's Show then finds the gift collected and no longer
  // offers it.
  Callup().UpdateAwardState(reply.awardid());
  Award(reply.items()).Present();
  MessageCenter::DispatchMessage(kCallupAwardCollected, reply.awardid());
  MessageCenter::DispatchMessage(kFriendMarksChanged);
}
const FromServer kAward(1958, HearAward);

void HearBinding(const Protocol::response1959& reply) {
  using State = CallupModel::BindState;
  const CallupModel::CallUpRole who(reply.up());
  const auto state = static_cast<State>(reply.bindstate());
  // Only these two states touch the model: Agree updates the person, Refuse removes him. Any other
  // state is merely passed on with the message.
  if (state == State::Agree && reply.has_up()) Callup().UpdateCallup(reply.isup(), reply.userid(), who);
  if (state == State::Refuse) Callup().RemoveCallup(reply.isup(), reply.userid());
  MessageCenter::DispatchMessage(kBindingChanged, reply.userid(), reply.isup(), state, who);
  MessageCenter::DispatchMessage(kFriendMarksChanged);
}
const FromServer kBinding(1959, HearBinding);

void HearRefusal(const Protocol::response1960& push) {
  // A refusal changes nothing in the model, it only brings up a text. Keys other than these two
  // pass in silence.
  if (push.msgkey() == Protocol::response1960::IS_ERROR_USERID)
    ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_Lobby_Friend_Call-up_Prefab_26"));
  if (push.msgkey() == Protocol::response1960::UPLINE_ISHAVE_MAX)
    ToastManage::MakeUIText(
        Format(LanguageMgr::LanguageUI("UI_Lobby_Friend_Call-up_Prefab_25"), InWords(push.msgparams())));
}
const FromServer kRefusal(1960, HearRefusal);

void HearWins(const Protocol::response1961& push) {
  Callup().UpdateCallup(push.userid(), push.winnum(), push.name());
  MessageCenter::DispatchMessage(kCallupChanged, push.userid(), push.winnum(), push.name());
}
const FromServer kWins(1961, HearWins);

void HearEnd(const Protocol::response1962& push) {
  Callup().RemoveCallup(push.unbinds());
  MessageCenter::DispatchMessage(kCallupEnded);
  // What they had earned waits, as the server tells.
  if (!Callup().Awards.empty()) Singleton<FriendController>::Ref().OnReq1956();
}
const FromServer kEnd(1962, HearEnd);

}  // namespace

}  // namespace Game
