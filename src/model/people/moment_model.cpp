/*
 * Turns the records of posts into Moment objects and keeps them in one list per circle. Records
 * come packed as Any; Moments::Read picks the reader by the packed type and gives null for what it
 * can't read, which the callers drop, so no null enters the lists from here. Inserting, updating
 * and removing find a post by its tweet id, and Get turns a circle into its list or null. The
 * marks for new messages are counted per circle and feed the red point.
 */
#include "model/people/moment_model.h"

#include <google/protobuf/any.pb.h>

#include <algorithm>

#include "config/load_config_mgr.h"
#include "config/task_tables.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "model/people/social_events.h"
#include "model/player/player_model.h"
#include "model/player/red_point_events.h"
#include "model/player/red_point_model.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

namespace {

const AtStart<MomentModel> kStartMomentModel("MomentModel");
const AtLogout kForgetMomentModel("MomentModel", [] { Singleton<MomentModel>::Ref().Clear(); });
const RedPointLeaf kNews(
    RedPointConst::cicle,
    [] { return RedPoint{RedPointType::Img, Singleton<MomentModel>::Ref().GetRedPointNum()}; },
    kCircleMarksChanged, kMomentsRefreshed, kMarksChanged);

/// What all records of posts have.
template <class Record>
void Fill(MomentModel::MomentBaseModel& moment, const Record& record) {
  moment.TweetId = record.tweetid();
  moment.PublisherId = record.publisherid();
  moment.Avatar = record.avatar();
  moment.NickName = record.nickname();
  moment.Time = record.time();
  moment.Likes.assign(record.likes().begin(), record.likes().end());
  // Appends, while the likes above are replaced, so Fill expects a freshly made moment; a second
  // call would double the replies.
  for (const Protocol::Reply& reply : record.replys()) moment.Replys.emplace_back(reply);
}

MomentModel::Moment Read(const Protocol::SwapInfo& record) {
  auto offer = std::make_shared<MomentModel::SwapInfoModel>();
  Fill(*offer, record);
  offer->Type = MomentModel::TweetType::SwqpCard;
  offer->Status = record.status();
  // Copied, because the record may be gone after the call: in Unpack it is a local variable.
  offer->PublisherItem = std::make_shared<Protocol::BagItem>(record.publisheritem());
  offer->ReviewerItem = std::make_shared<Protocol::BagItem>(record.revieweritem());
  offer->ReviewerId = record.reviewerid();
  offer->ReviewerNickName = record.reviewernickname();
  return offer;
}

MomentModel::Moment Read(const Protocol::FightingADuel& record) {
  auto fight = std::make_shared<MomentModel::FightModel>();
  Fill(*fight, record);
  // 0 is also what protobuf gives for a number that was not set, so a duel without a type counts
  // as a Battle; other numbers are taken over as they are.
  fight->Type = record.tweettype() == 0 ? MomentModel::TweetType::Battle
                                        : static_cast<MomentModel::TweetType>(record.tweettype());
  fight->Content = record.content();
  // The whole record is kept beside the fields read from it.
  fight->FightInfo = std::make_shared<Protocol::FightingADuel>(record);
  return fight;
}

/// The makers' posts stand in a table; the record only names one.
MomentModel::Moment Read(const Protocol::OfficeTweet& record) {
  auto post = std::make_shared<MomentModel::OfficicalTweetModel>();
  // Set before the table is asked, so that a post without a row, returned below with little else
  // in it, can still be found and removed by its id.
  post->TweetId = record.tweetid();
  const int id = Cfg_OfficialCircle_JsonReader::GetConfigId(record.publisherid());
  const auto* row = Cfg_OfficialCircle_JsonReader::GetConfig(id);
  if (!row) return post;
  post->Time = record.time();
  post->PublisherId = record.publisherid();
  post->NickName = row->speaker();
  post->Content = row->content();
  // The same form as a player's avatar, two parts joined by "_".
  post->Avatar = row->portrait + "_" + row->portraitFrame;
  post->ImagePath = row->image();
  post->Profile = row->roleDescription();
  post->Likes.assign(record.likes().begin(), record.likes().end());
  // Comments from the table come first, the replies from the record are added behind them.
  for (const OfficialComment& comment :
       Cfg_OfficialCircle_JsonReader::GetOfficialCommentList(row->groupID, id)) {
    // ReplyId is not set for these. IndexOfReply refuses an empty id, so RemoveReply can't take
    // away a comment from the table.
    MomentModel::Reply& reply = post->Replys.emplace_back();
    reply.Time = comment.time;
    reply.ReviewerId = comment.reviewer;
    reply.ReviewerContent = comment.content;
    reply.Avatar = comment.avatar;
    reply.NickName = comment.nickname;
    reply.AtId = comment.addressee;
    reply.AtNickName = comment.addresseeName;
    reply.Order = comment.order;
  }
  for (const Protocol::Reply& reply : record.replys()) post->Replys.emplace_back(reply);
  return post;
}

// The type of the record selects the overload of Read. Those overloads have to stand above this
// template: their argument types belong to the namespace Protocol, so one declared further down
// would not be found.
template <class Record>
MomentModel::Moment Unpack(const google::protobuf::Any& any) {
  Record record;
  return any.UnpackTo(&record) ? Read(record) : nullptr;
}

}  // namespace

// ---------------------------------------------------------------- one post

MomentModel::Reply::Reply(const Protocol::Reply& record)
    : ReplyId(record.replyid()),
      Time(record.time()),
      ReviewerId(record.reviewerid()),
      ReviewerContent(record.reviewercontent()),
      Avatar(record.avatar()),
      NickName(record.nickname()),
      AtId(record.atid()),
      AtNickName(record.atnickname()) {}

// Likes holds user ids; this looks for the player's own.
bool MomentModel::MomentBaseModel::IsLike() const {
  return std::ranges::count(Likes, Singleton<PlayerModel>::Ref().AccountInfo.userId) > 0;
}

int MomentModel::MomentBaseModel::IndexOfReply(std::string_view replyId) const {
  const auto found = std::ranges::find(Replys, replyId, &Reply::ReplyId);
  // The empty id is ruled out explicitly, or it would match the first reply that has none.
  return replyId.empty() || found == Replys.end() ? -1 : static_cast<int>(found - Replys.begin());
}

MomentModel::Moment MomentModel::Moments::Read(const google::protobuf::Any& any) {
  // A Tweet doesn't go through Unpack, because its reader is a member of this class, which the
  // free template can't see. Within the class the member Read in turn hides the free ones, so the
  // other types take the way through Unpack.
  if (any.Is<Protocol::Tweet>()) {
    Protocol::Tweet tweet;
    return any.UnpackTo(&tweet) ? Read(tweet) : nullptr;
  }
  if (any.Is<Protocol::SwapInfo>()) return Unpack<Protocol::SwapInfo>(any);
  if (any.Is<Protocol::FightingADuel>()) return Unpack<Protocol::FightingADuel>(any);
  if (any.Is<Protocol::OfficeTweet>()) return Unpack<Protocol::OfficeTweet>(any);
  return nullptr;
}

MomentModel::Moment MomentModel::Moments::Read(const Protocol::Tweet& tweet) {
  std::shared_ptr<TweetModel> made;
  const auto type = static_cast<TweetType>(tweet.tweettype());
  // The type decides the class of the object, which can't be changed afterwards, so it is read
  // before anything is filled in. FightInfo stays null when the tweet brings no battle record. A
  // type without a branch here becomes a plain TweetModel that still carries its number.
  if (type == TweetType::Battle || type == TweetType::QeiCuo) {
    auto fight = std::make_shared<FightModel>();
    if (tweet.has_battlemsgs())
      fight->FightInfo = std::make_shared<Protocol::FightingADuel>(tweet.battlemsgs());
    made = std::move(fight);
  } else if (type == TweetType::LineUp) {
    made = std::make_shared<LineUpModel>();
  } else {
    made = std::make_shared<TweetModel>();
  }
  Fill(*made, tweet);
  made->Type = type;
  made->Content = tweet.content();
  return made;
}

// Reads the whole post just to learn its publisher; a payload that can't be read counts as
// somebody else's.
bool MomentModel::Moments::IsMyMoment(const google::protobuf::Any& any) {
  const Moment moment = Read(any);
  return moment && moment->PublisherId == Singleton<PlayerModel>::Ref().AccountInfo.userId;
}

int MomentModel::Moments::GetMomentListIndex(std::string_view tweetId) const {
  // Each entry is dereferenced, so the list must not contain null.
  const auto found = std::ranges::find(list, tweetId, [](const Moment& moment) { return moment->TweetId; });
  return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

// ---------------------------------------------------------------- circles

MomentModel::Moments* MomentModel::Get(CircleType type) {
  // A negative value becomes a huge one in this cast, so the single comparison below covers both
  // ends of the range.
  const auto place = static_cast<size_t>(type);
  return place < MomentsArr.size() ? &MomentsArr[place] : nullptr;
}

// Posts that can't be read are left out, so the page may be shorter than the payload, while
// `total` is passed on unchanged.
void MomentModel::Parse(int pageIndex, int total, const Payloads& twitters, CircleType type) {
  Moments* const moments = Get(type);
  if (!moments) return;
  std::vector<Moment> page;
  for (const google::protobuf::Any& any : twitters)
    if (Moment moment = Moments::Read(any)) page.push_back(std::move(moment));
  moments->Parse(pageIndex, total, std::move(page));
}

MomentModel::Moment MomentModel::Insert(const google::protobuf::Any& any, CircleType type) {
  Moments* moments = Get(type);
  Moment moment = moments ? Moments::Read(any) : nullptr;
  if (!moment) return nullptr;
  moments->Insert(moment);
  return moment;
}

MomentModel::Moment MomentModel::Update(const google::protobuf::Any& any) {
  Moment moment = Moments::Read(any);
  if (!moment) return nullptr;
  // Puts the same new object into each circle that has the post and adds it to none that hasn't.
  // Pointers to the former object keep the old content. The moment is returned even when no circle
  // had it.
  for (Moments& moments : MomentsArr)
    if (const int place = moments.GetMomentListIndex(moment->TweetId); place >= 0)
      moments.list[static_cast<size_t>(place)] = moment;
  return moment;
}

void MomentModel::Remove(std::string_view tweetId, CircleType type) {
  Moments* moments = Get(type);
  // For a post that is not in this circle the index handed over is -1.
  if (moments) moments->RemoveAt(moments->GetMomentListIndex(tweetId));
}

void MomentModel::Remove(std::string_view tweetId) {
  for (size_t circle = 0; circle < MomentsArr.size(); ++circle)
    Remove(tweetId, static_cast<CircleType>(circle));
}

// Gives the place where the reply stood, or -1 when the circle, the post or the reply is not
// there. After Update several circles can share one post, so erasing in one shows in the others,
// and a second call for another circle then gives -1.
int MomentModel::RemoveReply(std::string_view tweetId, CircleType type, std::string_view replyId) {
  Moments* moments = Get(type);
  const int place = moments ? moments->GetMomentListIndex(tweetId) : -1;
  if (place < 0) return -1;
  MomentBaseModel& moment = *moments->list[static_cast<size_t>(place)];
  const int reply = moment.IndexOfReply(replyId);
  if (reply >= 0) moment.Replys.erase(moment.Replys.begin() + reply);
  return reply;
}

// Returns the count including the new message; 0 means that there is no such circle.
int MomentModel::AddNewMsg(CircleType type) {
  Moments* moments = Get(type);
  return moments ? ++moments->NewMsgNum : 0;
}

int MomentModel::GetRedPointNum() const {
  // New messages count as 1 however many there are: marks of 0, 3 and 0 give 1. The number from
  // RedPointModel is asked for only when no circle has any.
  if (std::ranges::any_of(MomentsArr, [](const Moments& moments) { return moments.NewMsgNum > 0; })) return 1;
  return Singleton<RedPointModel>::Ref().GetRedPointNumByRedPosType(RedPosType::Officered);
}

void MomentModel::Clear() {
  MomentsArr = {};
  FightingOneDuel.Clear();
  CardExchangeModel = {};
}

// ---------------------------------------------------------------- the player's own challenge

void MomentModel::FightingADuelData::SetLaunchData(std::string id, int time) {
  Id = std::move(id);
  TimeTicks = time;
}

void MomentModel::FightingADuelData::Parse(const Duels& duels) {
  constexpr int kWaits = 1, kChoosing = 2;
  const auto open = std::ranges::find_if(
      duels, [](const auto& duel) { return duel.status() == kWaits || duel.status() == kChoosing; });
  // Takes the first duel that waits or is being chosen: of the statuses 3, 2, 1 it is the second.
  // When none is open, Current keeps what it had.
  if (open != duels.end()) Current = std::make_shared<Protocol::FightingADuel>(*open);
}

}  // namespace Game
