/*
 * Sends the requests about card comments and takes in their answers. A request changes nothing
 * here; the change is made when the answer comes, first in CardCommentModel and then as a message,
 * so a listener finds the model already up to date. The answer about the player's own comment is
 * also compared with what the model held, and a difference is announced as if the missed answer
 * had just come.
 */
#include <utility>

#include "cards/card_controller.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/player/player_model.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "proto/proto_Request/CardCommentRequest.pb.h"
#include "proto/proto_Response/CardCommentResponse.pb.h"

namespace Game {

namespace {

template <class Request>
Request About(int cardId) {
  Request request;
  request.set_cardid(cardId);
  return request;
}

CardCommentModel& Comments() {
  return Singleton<CardCommentModel>::Ref();
}

}  // namespace

// For a first comment: its answer puts a new row at the top, while that of 4001 alters what is
// already held.
void CardController::OnReq4000(int cardId, const std::string& comment, ReplyAction action) {
  auto request = About<Protocol::request4000>(cardId);
  request.set_comment(comment);
  Ask(request, std::move(action), Loading::Icon);
}
void CardController::OnReq4001(int cardId, const std::string& comment, ReplyAction action) {
  auto request = About<Protocol::request4001>(cardId);
  request.set_comment(comment);
  Ask(request, std::move(action), Loading::Icon);
}
// Needs no comment id: an author has one comment on a card, and CommentTorn takes the player's own
// id when the answer comes.
void CardController::OnReq4002(int cardId, ReplyAction action) {
  Ask(About<Protocol::request4002>(cardId), std::move(action), Loading::Icon);
}
void CardController::OnReq4003(int cardId, ReplyAction action) {
  Ask(About<Protocol::request4003>(cardId), std::move(action), Loading::Icon);
}
// likeOp is the state wanted, not a switch: true to like, false to take it back.
void CardController::OnReq4004(int cardId, int commentId, bool likeOp, ReplyAction action) {
  auto request = About<Protocol::request4004>(cardId);
  request.set_commentid(commentId);
  request.set_operation(likeOp);
  Ask(request, std::move(action), Loading::Icon);
}
void CardController::OnReq4005(int cardId, CardCommentType searchType, int pageIndex, ReplyAction action) {
  auto request = About<Protocol::request4005>(cardId);
  // The bare number goes to the server, from CurMonth 1 to History 4, so the order of the enum is
  // part of the protocol.
  request.set_cardtype(static_cast<int>(searchType));
  request.set_pageindex(pageIndex);
  Ask(request, std::move(action), Loading::Icon);
}

namespace {

void CommentWritten(int cardId, const Protocol::CardComment& comment) {
  const CardCommentModel::Item mine = Comments().ParseMyComment(cardId, comment);
  if (mine) Comments().Insert(std::make_shared<CardCommentModel::CardCommentItem>(*mine), 0);
  MessageCenter::DispatchMessage(CardController::PostCommentSucceedEvent, cardId, mine);
}
void HearNewComment(const Protocol::response4000& reply) {
  CommentWritten(reply.cardid(), reply.cardcomment());
}
const FromServer kNewComment(4000, HearNewComment);

void CommentChanged(int cardId, const Protocol::CardComment& comment) {
  const CardCommentModel::Item mine = Comments().ParseMyComment(cardId, comment);
  MessageCenter::DispatchMessage(CardController::MyCommentChangedEvent, cardId, mine);
}
void HearChangedComment(const Protocol::response4001& reply) {
  CommentChanged(reply.cardid(), reply.cardcomment());
}
const FromServer kChangedComment(4001, HearChangedComment);

void CommentTorn(int cardId) {
  const int me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
  // The row is gone after this, so its old place has to travel with the message; it is -1 if it
  // was not listed.
  const int place = Comments().Remove(cardId, me);
  MessageCenter::DispatchMessage(CardController::RemoveCardComment, cardId, me, place);
}
void HearTornComment(const Protocol::response4002& reply) {
  CommentTorn(reply.cardid());
}
const FromServer kTornComment(4002, HearTornComment);

/// Another one than he knows: the answer that would have told it went with his line. It is told now.
void HearMyComment(const Protocol::response4003& reply) {
  const int card = reply.cardid();
  const CardCommentModel::Item before = Comments().MyComment(card);
  // Read before the model is touched: ParseMyComment adds an entry, and a card never asked about
  // would then look like one known to have none.
  const bool knew_none = !before && Comments().KnowsMyComment(card);
  const bool is_there = reply.cardcomment().commentid() > 0;
  // If "A" was held and nothing came, it was torn up; if "B" came, it was changed; if none was
  // known and one came, it was written. On the first answer for a card, or with the same words, it
  // is just stored, which still brings in new likes and stars.
  if (before && !is_there)
    CommentTorn(card);
  else if (before && before->Comment != reply.cardcomment().comment())
    CommentChanged(card, reply.cardcomment());
  else if (knew_none && is_there)
    CommentWritten(card, reply.cardcomment());
  else
    Comments().ParseMyComment(card, reply.cardcomment());
  // Sent last, whichever branch ran, and read from the model again, because the item in before may
  // be out of date by now.
  MessageCenter::DispatchMessage(CardController::QueryMyCommentEvent, card, Comments().MyComment(card));
}
const FromServer kMyComment(4003, HearMyComment);

void HearCommentLikes(const Protocol::response4004& reply) {
  // This is -1 if the model holds no such comment, though a detail view may still show it.
  const int likes = Comments().GiveALike(reply.cardid(), reply.commentid(), reply.operation());
  MessageCenter::DispatchMessage(CardController::CardCommentLikesChanged, reply.cardid(), reply.commentid(),
                                 reply.operation(), likes);
}
const FromServer kCommentLikes(4004, HearCommentLikes);

void HearCommentPage(const Protocol::response4005& reply) {
  const auto order = static_cast<CardCommentType>(reply.cardtype());
  Comments().Parse(reply.cardid(), order, reply.pageindex(), reply.count(), reply.cardcomments());
  // The first page names its card and order, so a view can tell whether this is the list it wants;
  // a later page only says that there is more.
  if (reply.pageindex() == 0)
    MessageCenter::DispatchMessage(CardController::RefreshCommentListEvent, reply.cardid(), order);
  else
    MessageCenter::DispatchMessage(CardController::LoadMoreCommentsEvent);
}
const FromServer kCommentPage(4005, HearCommentPage);

}  // namespace

}  // namespace Game
