/*
 * Keeps one list of comments for one card in one order, read page by page, and beside it the
 * player's own comments by card. Server records become items in the static Parse; the page Parse
 * gathers them into pages_, while ParseMyComment fills mine_ and brings a listed row up to date. A
 * listed row and the entry in mine_ are separate objects, so edits and likes have to reach both.
 */
#include "cards/comments/card_comment_model.h"

#include <algorithm>

#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/time_tools.h"
#include "model/cards/collecting_model.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

static const AtLogout kForgetCardCommentModel("CardCommentModel",
                                              [] { Singleton<CardCommentModel>::Ref().Clear(); });

// Only the order CurMonth filters, and by the month of publishing; a later edit does not bring an
// old comment back into it.
static bool IsOfItsTime(const CardCommentModel::CardCommentItem& comment, CardCommentType searchType) {
  return searchType != CardCommentType::CurMonth ||
         Singleton<TimeTools>::Ref().IsCurMonth(comment.PublishTime);
}

CardCommentModel::Item CardCommentModel::Get(int index) const {
  const Item* comment = pages_.Get(index);
  return comment ? *comment : nullptr;
}

int CardCommentModel::GetCommonListIndex(int userId) const {
  const auto found = std::ranges::find(pages_.list, userId, [](const Item& item) { return item->CommentId; });
  return found == pages_.list.end() ? -1 : static_cast<int>(found - pages_.list.begin());
}

// An index equal to Count() appends: with 3 rows, 0 to 3 are taken, while 4 or -1 does nothing.
void CardCommentModel::Insert(const Item& commentItem, int index) {
  if (commentItem && index >= 0 && index <= Count()) pages_.Insert(commentItem, index);
}

int CardCommentModel::Remove(int cardId, int commentId) {
  // Fetched before the entry is emptied, because the count below still needs its publish time. The
  // null entry stays in the map, so the card is known to have no comment.
  const Item mine = MyComment(cardId);
  mine_[cardId] = nullptr;
  const int index = GetCommonListIndex(commentId);
  pages_.RemoveAt(index);
  // It may have been counted on a page that has not been read. Nobody is among his own friends.
  if (index < 0 && cardId == cardId_ && HasMoreData() && mine && searchType_ != CardCommentType::Friends &&
      IsOfItsTime(*mine, searchType_))
    --pages_.total;
  return index;
}

CardCommentModel::Item CardCommentModel::MyComment(int cardId) const {
  const auto found = mine_.find(cardId);
  return found == mine_.end() ? nullptr : found->second;
}

void CardCommentModel::Parse(int cardId, CardCommentType searchType, int pageIndex, int count,
                             const google::protobuf::RepeatedPtrField<Protocol::CardComment>& comments) {
  if (pageIndex == 0 || cardId != cardId_ || searchType != searchType_) pages_.Clear();
  cardId_ = cardId;
  searchType_ = searchType;
  PageIndex = pageIndex;
  std::vector<Item> page;
  for (const Protocol::CardComment& comment : comments)
    if (Item item = Parse(comment)) page.push_back(std::move(item));
  pages_.ParseNext(pageIndex, count, std::move(page));
  const Item mine = MyComment(cardId);
  // With no row listed, his own comment stands in. It is a copy: with a shared object GiveALike
  // would count one like twice.
  if (pages_.Count() == 0 && mine && IsOfItsTime(*mine, searchType))
    pages_.list.push_back(std::make_shared<CardCommentItem>(*mine));
}

CardCommentModel::Item CardCommentModel::ParseMyComment(int cardId, const Protocol::CardComment& comment) {
  const Item item = Parse(comment);
  if (!item) {
    // An empty record is an answer too: the null entry makes KnowsMyComment true.
    mine_.emplace(cardId, nullptr);
    return nullptr;
  }
  mine_[cardId] = item;
  // The listed object is written into, not replaced, so whoever holds that item sees the new
  // words.
  const Item listed = cardId == cardId_ ? Get(GetCommonListIndex(item->CommentId)) : nullptr;
  if (listed) *listed = *item;
  return item;
}

CardCommentModel::Item CardCommentModel::Parse(const Protocol::CardComment& comment) {
  // A protobuf number that was not sent reads as 0, so a record without an author counts as no
  // comment.
  if (comment.commentid() < 1) return nullptr;
  auto item = std::make_shared<CardCommentItem>(CardCommentItem{.CommentId = comment.commentid(),
                                                                .NickName = comment.name(),
                                                                .Comment = comment.comment(),
                                                                .Star = comment.star(),
                                                                .PublishTime = comment.publishtime(),
                                                                .EditTime = comment.edittime(),
                                                                .Likes = comment.likes(),
                                                                .IsLike = comment.islike()});
  CollectingModel::ParseAvatar(comment.avatar(), item->AvatarID, item->AvatarFrameID);
  return item;
}

void CardCommentModel::CardCommentItem::Like(bool operation) {
  // Never below zero: taking a like from 5 leaves 4, from 0 leaves 0.
  Likes = std::max(0, Likes + (operation ? 1 : -1));
  IsLike = operation;
}

int CardCommentModel::GiveALike(int cardId, int commentId, bool operation) {
  int likes = -1;
  const auto like = [&](const Item& item) {
    if (!item || item->CommentId != commentId) return;
    item->Like(operation);
    likes = item->Likes;
  };
  // The list is searched only when it belongs to this card, as the same author may have written on
  // another. If the player's own entry matches too, the number answered is taken from that one.
  if (cardId == cardId_) like(Get(GetCommonListIndex(commentId)));
  like(MyComment(cardId));
  return likes;
}

void CardCommentModel::Clear() {
  PageIndex = -1;
  pages_.Clear();
  mine_.clear();
}

}  // namespace Game
