#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/base_model.h"

namespace google::protobuf {
class Any;
template <class T>
class RepeatedPtrField;
}  // namespace google::protobuf
namespace Protocol {
class BagItem;
class FightingADuel;
class Reply;
class Tweet;
}  // namespace Protocol

namespace Game {

/// What players post, circle by circle: `Singleton<MomentModel>`. FriendController fills it.
class MomentModel : public BaseModel {
 public:
  enum class CircleType { Friends, Official, Guild, WorldChannel, Mine, Count };  // as the server counts them
  enum class TweetType { Text, Battle, LineUp, QeiCuo, SwqpCard };

  struct Reply {
    Reply() = default;
    explicit Reply(const Protocol::Reply& record);

    std::string ReplyId;
    int64_t Time = 0;
    int64_t ReviewerId = 0;
    std::string ReviewerContent, Avatar, NickName;
    int64_t AtId = 0;  // whom it answers; 0: the post
    std::string AtNickName;
    int Order = 0;  // among the comments of the makers
  };

  /// A post. Its class tells its kind. Never changed in place: a newer state is another object.
  struct MomentBaseModel {
    virtual ~MomentBaseModel() = default;
    std::string TweetId;
    int PublisherId = 0;
    std::string Avatar, NickName;
    int64_t Time = 0;
    std::vector<int> Likes;  // who likes it
    TweetType Type = TweetType::Text;
    std::vector<Reply> Replys;

    int LikeNum() const { return static_cast<int>(Likes.size()); }
    bool IsLike() const;                               // the player does
    int IndexOfReply(std::string_view replyId) const;  // -1: none
  };
  using Moment = std::shared_ptr<MomentBaseModel>;
  struct TweetModel : MomentBaseModel {
    std::string Content;
  };
  struct LineUpModel : TweetModel {};
  struct FightModel : TweetModel {
    std::shared_ptr<const Protocol::FightingADuel> FightInfo;  // none: it says nothing of the battle
  };
  struct OfficicalTweetModel : TweetModel {
    std::string ImagePath, Profile;  // picture below the text; who the writer is
  };
  /// An offer to exchange cards.
  struct SwapInfoModel : MomentBaseModel {
    int Status = 0;  // 0 open, 1 taken, 2 collected
    std::shared_ptr<const Protocol::BagItem> PublisherItem, ReviewerItem;
    int ReviewerId = 0;
    std::string ReviewerNickName;
  };

  using Payloads = google::protobuf::RepeatedPtrField<google::protobuf::Any>;

  /// One circle, in the server's order.
  struct Moments {
    int PageIndex = 0;                            // the last one that came
    int InsertedMsgNum = 0, DeletedMsgNum = 0;    // since the last refresh
    int NewMsgNum = 0;                            // of others, since the last refresh
    int total = 0;                                // when the server last told
    std::vector<Moment> list;

    int Total() const { return total + InsertedMsgNum - DeletedMsgNum; }
    int Count() const { return static_cast<int>(list.size()); }
    int GetMomentListIndex(std::string_view tweetId) const;  // -1: not there

    /// None for a kind that is not known.
    static Moment Parse(const google::protobuf::Any& any);
    static Moment Parse(const Protocol::Tweet& tweet);
    static bool IsMyMoment(const google::protobuf::Any& any);
  };

  // --- by circle; nothing happens for one that is not there
  Moments* Get(CircleType type);
  void Set(int pageIndex, int total, CircleType type);
  void Parse(const Payloads& twitters, CircleType type);  // the first page takes the place of all
  void Add(const Payloads& twitters, CircleType type);    // a further one
  Moment Insert(const google::protobuf::Any& any, CircleType type);  // at the top
  /// The newer state, whether or not the circle holds the post.
  Moment Update(const google::protobuf::Any& any, CircleType type);
  void Remove(std::string_view tweetId, CircleType type);
  void Remove(std::string_view tweetId);  // everywhere
  int RemoveReply(std::string_view tweetId, CircleType type, std::string_view replyId);  // where it was, or -1
  int AddNewMsg(CircleType type);

  int GetRedPointNum() const;
  void Clear();

  /// The first ones of a kind.
  template <class T>
  std::vector<std::shared_ptr<T>> Match(CircleType type, size_t count) {
    std::vector<std::shared_ptr<T>> found;
    if (const Moments* moments = Get(type))
      for (const Moment& moment : moments->list)
        if (auto match = found.size() < count ? std::dynamic_pointer_cast<T>(moment) : nullptr)
          found.push_back(std::move(match));
    return found;
  }

  /// How many cards of a rarity (1 to 3) may be exchanged, and how many copies each time.
  struct CardExchangeData {
    static int GetExchangedCardNum(int rarity);
    static int GetCardExchangeLimitCount(int rarity);  // a day
    static int GetCardExchangeLeftCount(int rarity);
  };
  CardExchangeData CardExchangeModel;

 private:
  std::array<Moments, static_cast<size_t>(CircleType::Count)> MomentsArr;
};

}  // namespace Game
