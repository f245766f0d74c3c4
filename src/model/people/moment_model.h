#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/base_model.h"
#include "foundation/singleton.h"
#include "model/paged.h"

namespace google::protobuf {
class Any;
template <class T>
class RepeatedPtrField;
}  // namespace google::protobuf
namespace Protocol {
class BagItem;
class FightingADuel;
class Reply;
class SwapInfo;
class Tweet;
}  // namespace Protocol

namespace Game {

struct BaseCard;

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
  struct Moments : Paged<Moment> {
    int GetMomentListIndex(std::string_view tweetId) const;  // -1: not there

    /// None for a kind that is not known.
    static Moment Read(const google::protobuf::Any& any);
    static Moment Read(const Protocol::Tweet& tweet);
    static bool IsMyMoment(const google::protobuf::Any& any);
  };

  // --- by circle; nothing happens for one that is not there
  Moments* Get(CircleType type);
  /// A page; the first one takes the place of all. `total`: posts on all pages.
  void Parse(int pageIndex, int total, const Payloads& twitters, CircleType type);
  Moment Insert(const google::protobuf::Any& any, CircleType type);  // at the top
  /// The newer state, one object for all circles that hold the post, whether or not any does.
  Moment Update(const google::protobuf::Any& any);
  void Remove(std::string_view tweetId, CircleType type);
  void Remove(std::string_view tweetId);  // everywhere
  int RemoveReply(std::string_view tweetId, CircleType type,
                  std::string_view replyId);  // where it was, or -1
  int AddNewMsg(CircleType type);

  int GetRedPointNum() const;
  void Clear();

  /// The first ones of a kind; empty places where there are fewer. Nothing for an empty circle.
  template <class T>
  std::vector<std::shared_ptr<T>> Match(CircleType type, size_t count) {
    std::vector<std::shared_ptr<T>> found;
    const Moments* moments = Get(type);
    if (!moments || moments->list.empty()) return found;
    for (const Moment& moment : moments->list)
      if (auto match = found.size() < count ? std::dynamic_pointer_cast<T>(moment) : nullptr)
        found.push_back(std::move(match));
    found.resize(count);
    return found;
  }

  /// The exchange of cards: what the rules allow, the player's offers, and his choices while its screen is
  /// open.
  struct CardExchangeData {
    enum class State { SelectTarget, SelectMycard };  // the card he wants, then the one he gives
    /// One exchange as the player sees it.
    struct ExchangeRecord {
      std::string Id;
      int64_t Time = 0;  // when it was offered
      int FriendId = 0;  // the other side; 0 while open
      std::string NickName;
      int MyCardItemId = 0, TargetItemId = 0;  // what he gives and gets
      int Status = 0;                          // 0 open, 1 taken, 2 collected
      int Rarity = 0;                          // of his card
    };
    using Records = std::vector<ExchangeRecord>;
    using Swaps = google::protobuf::RepeatedPtrField<Protocol::SwapInfo>;
    static constexpr std::string_view FriendMoments = "FriendMoments";  // his query of CardModel

    // --- what the rules allow; rarities 1 to 3
    static int GetExchangedCardNum(int rarity);        // copies each time
    static int GetCardExchangeLimitCount(int rarity);  // a day
    static int GetCardExchangeLeftCount(int rarity);
    static int GetCardExchangeLeftCount();  // 0 while an offer is open or waits to be collected

    // --- the screen
    State ExchangeState = State::SelectTarget;
    std::shared_ptr<BaseCard> TargetCard;  // what he wants
    int SelectedCardId = 0;                // in this step; 0: none
    /// `filterRare` above 0: without the card `filterId`, and those that he cannot give come last.
    const std::vector<std::shared_ptr<BaseCard>>& GetCardList(bool includeUnactive,
                                                              const std::vector<int>& heroTypes,
                                                              bool includeEquip, int filterRare, int filterId,
                                                              bool checkNum, bool limitMaxLevel);
    const std::vector<std::shared_ptr<BaseCard>>& CardList() const { return cards_; }  // that latest list
    bool CheckIfCanSelect(const BaseCard* card) const;
    void Clear();  // the screen has closed; the offers stay

    // --- his offers
    const Records& OnGoingExchangeList() const { return ongoing_; }
    const Records& ExchangeHistoryList() const { return history_; }  // newest first
    void Parse(const Swaps& swaps);                                  // at login
    void UpdateOngoingExchange(const Protocol::SwapInfo& swap);      // he has offered it
    void Insert(const SwapInfoModel& swap);                          // it is done; only his own count
    void UpdateStatus(std::string_view swapId, int status);
    void Remove(std::string_view swapId);
    bool HasUncollectedCard() const;
    bool HasOngoingExchange() const { return !ongoing_.empty(); }
    bool HasOngoingExchange(int rarity) const;

   private:
    Records ongoing_, history_;
    std::vector<std::shared_ptr<BaseCard>> cards_;
  };
  CardExchangeData CardExchangeModel;

  /// The player's own challenge to everybody.
  struct FightingADuelData {
    using Duels = google::protobuf::RepeatedPtrField<Protocol::FightingADuel>;
    std::string Id;                                          // of its post
    int64_t TimeTicks = 0;                                   // when it was posted; 0: none waits for a rival
    std::shared_ptr<const Protocol::FightingADuel> Current;  // found open at login

    void SetLaunchData(std::string id, int time);
    void Parse(const Duels& duels);  // at login: one that was left open is taken down
    void Clear() { *this = {}; }
  };
  FightingADuelData FightingOneDuel;

 private:
  std::array<Moments, static_cast<size_t>(CircleType::Count)> MomentsArr;
};

inline MomentModel::CardExchangeData& Exchanges() {
  return Singleton<MomentModel>::Ref().CardExchangeModel;
}

}  // namespace Game
