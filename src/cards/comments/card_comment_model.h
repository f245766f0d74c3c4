#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "foundation/base_model.h"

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
  };
  using Item = std::shared_ptr<CardCommentItem>;

  int Count() const { return static_cast<int>(list_.size()); }
  int Total() const { return total_; }  // on the server
  bool HasMoreData() const { return Count() < total_; }
  Item Get(int index) const;
  int GetCommonListIndex(int userId) const;  // -1: not in the list
  void Insert(const Item& commentItem, int index);
  /// The player's own. Answers where it stood in the list, -1 when it did not.
  int Remove(int cardId, int commentId);
  Item MyComment(int cardId) const;

  /// A page from the server. Pages only lead forward; another card or order begins anew.
  void Parse(int cardId, CardCommentType searchType, int pageIndex, int count,
             const google::protobuf::RepeatedPtrField<Protocol::CardComment>& comments);
  /// None for an empty record.
  Item ParseMyComment(int cardId, const Protocol::CardComment& comment);
  static Item Parse(const Protocol::CardComment& comment);
  /// Answers how many like it now.
  int GiveALike(int cardId, int commentId, bool operation);
  void Clear();

  int PageIndex = -1;  // of the last page that came

 private:
  int cardId_ = 0;
  CardCommentType searchType_ = CardCommentType::Error;
  int pages_ = -1;  // the last one in the list
  int total_ = 0;
  std::vector<Item> list_;
  std::map<int, Item> mine_;  // by card
};

}  // namespace Game
