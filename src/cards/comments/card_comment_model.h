#pragma once

#include <map>
#include <memory>
#include <string>

#include "foundation/base_model.h"
#include "model/paged.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class CardComment;
}

namespace Game {

/// Which comments, and in which order.
enum class CardCommentType { Error, CurMonth, Lastest, Friends, History };

/// What players write about the cards: one list of one card, as far as it has been read, and the player's own
/// comments. `Singleton<CardCommentModel>`.
class CardCommentModel : public BaseModel {
 public:
  struct CardCommentItem {
    int CommentId = 0;  // the author, who may write one comment on each card
    std::string NickName, Comment;
    int Star = 0;  // his stars with the card
    int PublishTime = 0, EditTime = 0;
    int Likes = 0;
    bool IsLike = false;  // the player likes it
    int AvatarID = 0, AvatarFrameID = 0;

    /// The player does, or no longer does.
    void Like(bool operation);
  };
  using Item = std::shared_ptr<CardCommentItem>;

  const Paged<Item>& Pages() const { return pages_; }
  int Count() const { return pages_.Count(); }
  int Total() const { return pages_.Total(); }  // on the server
  bool HasMoreData() const { return pages_.HasMoreData(); }
  Item Get(int index) const;
  int GetCommonListIndex(int userId) const;  // -1: not in the list
  void Insert(const Item& commentItem, int index);
  /// The player's own. Answers where it stood in the list, -1 when it did not.
  int Remove(int cardId, int commentId);
  Item MyComment(int cardId) const;
  /// Whether the server has told it, be it that there is none.
  bool KnowsMyComment(int cardId) const { return mine_.contains(cardId); }

  /// A page from the server. The first one, another card or another order begins anew.
  void Parse(int cardId, CardCommentType searchType, int pageIndex, int count,
             const google::protobuf::RepeatedPtrField<Protocol::CardComment>& comments);
  /// Also where it stands in the list. None for an empty record.
  Item ParseMyComment(int cardId, const Protocol::CardComment& comment);
  static Item Parse(const Protocol::CardComment& comment);
  /// Answers how many like it now; -1 when it is neither in the list nor the player's own.
  int GiveALike(int cardId, int commentId, bool operation);
  void Clear();

  int PageIndex = -1;  // of the last page that came

 private:
  int cardId_ = 0;
  CardCommentType searchType_ = CardCommentType::Error;
  Paged<Item> pages_;
  std::map<int, Item> mine_;  // by card; none where he has written nothing
};

}  // namespace Game
