#include <utility>

#include "cards/card_controller.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/player_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/CardCommentRequest.pb.h"
#include "proto/proto_Response/CardCommentResponse.pb.h"

namespace Game {

namespace {

template <class Request, class Fill>
void Send(int number, int cardId, ReplyAction action, Fill fill, bool showLoading = true) {
  Request request;
  request.set_cardid(cardId);
  fill(request);
  Singleton<PBNetMgr>::Ref().SendMessage(number, request, std::move(action), showLoading);
}

CardCommentModel& Comments() {
  return Singleton<CardCommentModel>::Ref();
}

}  // namespace

void CardController::ListenToComments() {
  PBNetMgr& net = Singleton<PBNetMgr>::Ref();
  net.RegMessage(PID4000, this, &CardController::OnRsp4000);
  net.RegMessage(PID4001, this, &CardController::OnRsp4001);
  net.RegMessage(PID4002, this, &CardController::OnRsp4002);
  net.RegMessage(PID4003, this, &CardController::OnRsp4003);
  net.RegMessage(PID4004, this, &CardController::OnRsp4004);
  net.RegMessage(PID4005, this, &CardController::OnRsp4005);
}

void CardController::OnReq4000(int cardId, const std::string& comment, ReplyAction action) {
  Send<Protocol::request4000>(PID4000, cardId, std::move(action),
                              [&](auto& request) { request.set_comment(comment); });
}
void CardController::OnReq4001(int cardId, const std::string& comment, ReplyAction action) {
  Send<Protocol::request4001>(PID4001, cardId, std::move(action),
                              [&](auto& request) { request.set_comment(comment); });
}
void CardController::OnReq4002(int cardId, ReplyAction action) {
  Send<Protocol::request4002>(PID4002, cardId, std::move(action), [](auto&) {});
}
void CardController::OnReq4003(int cardId, ReplyAction action) {
  Send<Protocol::request4003>(PID4003, cardId, std::move(action), [](auto&) {});
}
void CardController::OnReq4004(int cardId, int commentId, bool likeOp, ReplyAction action) {
  Send<Protocol::request4004>(PID4004, cardId, std::move(action), [&](auto& request) {
    request.set_commentid(commentId);
    request.set_operation(likeOp);
  });
}
void CardController::OnReq4005(int cardId, CardCommentType searchType, int pageIndex, bool showLoading) {
  const auto fill = [&](auto& request) {
    request.set_cardtype(static_cast<int>(searchType));
    request.set_pageindex(pageIndex);
  };
  Send<Protocol::request4005>(PID4005, cardId, {}, fill, showLoading);
}

void CardController::OnRsp4000(const Protocol::response4000& reply) {
  const Comment mine = Comments().ParseMyComment(reply.cardid(), reply.cardcomment());
  if (mine) Comments().Insert(std::make_shared<CardCommentModel::CardCommentItem>(*mine), 0);
  MessageCenter::DispatchMessage(PostCommentSucceedEvent, reply.cardid(), mine);
}

void CardController::OnRsp4001(const Protocol::response4001& reply) {
  const Comment mine = Comments().ParseMyComment(reply.cardid(), reply.cardcomment());
  MessageCenter::DispatchMessage(MyCommentChangedEvent, reply.cardid(), mine);
}

void CardController::OnRsp4002(const Protocol::response4002& reply) {
  const int me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
  const int place = Comments().Remove(reply.cardid(), me);
  MessageCenter::DispatchMessage(RemoveCardComment, reply.cardid(), me, place);
}

void CardController::OnRsp4003(const Protocol::response4003& reply) {
  const Comment mine = Comments().ParseMyComment(reply.cardid(), reply.cardcomment());
  MessageCenter::DispatchMessage(QueryMyCommentEvent, reply.cardid(), mine);
}

void CardController::OnRsp4004(const Protocol::response4004& reply) {
  const int likes = Comments().GiveALike(reply.cardid(), reply.commentid(), reply.operation());
  MessageCenter::DispatchMessage(CardCommentLikesChanged, reply.cardid(), reply.commentid(),
                                 reply.operation(), likes);
}

void CardController::OnRsp4005(const Protocol::response4005& reply) {
  const auto order = static_cast<CardCommentType>(reply.cardtype());
  Comments().Parse(reply.cardid(), order, reply.pageindex(), reply.count(), reply.cardcomments());
  if (reply.pageindex() == 0)
    MessageCenter::DispatchMessage(RefreshCommentListEvent, reply.cardid(), order);
  else
    MessageCenter::DispatchMessage(LoadMoreCommentsEvent);
}

}  // namespace Game
