/*
 * Sends the player's requests about friends and takes in what the server answers or pushes on its
 * own. Each FromServer constant ties a message number to its handler. The handlers write to the
 * shared SocialModel, FriendModel and PlayerNameModel and announce the change through
 * MessageCenter, so the order of writes and messages matters to listeners that read the models.
 * Records from 1910 and 1970 also pass through KeepFriends, which brings the friend list and the
 * known names into line with them.
 */
#include <algorithm>
#include <tuple>

#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/people/requests.h"
#include "model/people/social_events.h"
#include "model/player/player_events.h"
#include "model/player/player_name_model.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "social/friend_controller.h"
#include "ui/dialogs/toast_manage.h"

// Who is who: whom the player follows, who follows him, and what they do.

namespace Game {

// ---------------------------------------------------------------- what the player asks for

void FriendController::OnReq1901(int id, ReplyAction action) {
  LookUp(id, std::move(action));
}

void FriendController::OnReq1902(int userId, int status, ReplyAction action) {
  AskToFollow(userId, status, std::move(action));
}

void FriendController::OnReq1903(int id, ReplyAction action) {
  Protocol::request1903 request;
  request.set_friendid(id);
  Ask(request, std::move(action));
}

void FriendController::OnReq1904(const std::vector<int>& ids, int status, ReplyAction action) {
  Protocol::request1904 request;
  request.mutable_friendids()->Add(ids.begin(), ids.end());
  request.set_status(status);
  Ask(request, std::move(action));
}

void FriendController::OnReq1908(int friendID, ReplyAction action) {
  Protocol::request1908 request;
  request.set_friendid(friendID);
  Ask(request, std::move(action));
}

void FriendController::OnReq1972(int pageIndex, SocialModel::SocialType socialType, ReplyAction action) {
  Protocol::request1972 request;
  request.set_page(pageIndex);
  // Shifted up by one on the way out; ListOf shifts it back when the page arrives.
  request.set_type(static_cast<int>(socialType) + 1);
  Ask(request, std::move(action));
}

void FriendController::OnReq1975(int userId, ReplyAction action) {
  Applaud(userId, std::move(action));
}

void FriendController::ToastAddFriendStatus(int status, const std::string& extraInfo) {
  static constexpr const char* kTexts[] = {"",          "friend_116", "friend_46", "friend_47",
                                           "friend_48", "friend_56",  "friend_62", "friend_41"};
  // The status is the index into the texts: 2 gives friend_46. Zero, negative numbers and anything
  // from 8 up bring no toast.
  if (status >= 1 && status < static_cast<int>(std::size(kTexts)))
    ToastManage::MakeUIText(Format(LanguageMgr::LanguageUI(kTexts[status]), InWords(extraInfo)));
}

// ---------------------------------------------------------------- what the server tells

namespace {

using SocialType = SocialModel::SocialType;

SocialModel& Socials() {
  return Singleton<SocialModel>::Ref();
}
FriendModel& Friends() {
  return Singleton<FriendModel>::Ref();
}

/// The server counts lists from 1. False for one that does not exist.
bool ListOf(int type, SocialType& list) {
  // A type of 0 turns into -1 here, and it is the null from Get that turns it down. The list may
  // be used only after a true.
  list = static_cast<SocialType>(type - 1);
  return Socials().Get(list) != nullptr;
}

void HearFound(const Protocol::response1901& reply) {
  // Only the first record counts. When nobody is found both messages still go out, without a
  // person, so that whoever waits for the answer hears of it.
  if (reply.friends().empty() || !reply.friends(0).has_friend_()) {
    MessageCenter::DispatchMessage(kSocialFound);
    MessageCenter::DispatchMessage(kFriendFound);
    return;
  }
  const Protocol::Friend& found = reply.friends(0).friend_();
  MessageCenter::DispatchMessage(kSocialFound, SocialModel::Social(found));
  MessageCenter::DispatchMessage(kFriendFound, FriendModel::ParseFriend(found));
}
const FromServer kFound(1901, HearFound);

void HearFollowAnswer(const Protocol::response1902& reply) {
  // Listeners get every status, also those for which no toast appears.
  MessageCenter::DispatchMessage(kFollowAnswered, reply.status(), reply.noticeparams());
  FriendController::ToastAddFriendStatus(reply.status(), reply.noticeparams());
}
const FromServer kFollowAnswer(1902, HearFollowAnswer);

/// Whether his name, or a mark beside it, is another than what names on the screen came with.
bool RenewsName(const Protocol::Friend& record) {
  // The active state is reduced to yes or no before comparing, so going from 1 to 2 is no change
  // of the mark.
  const std::tuple now(record.name(), record.activestate() > 0, record.attention());
  // What FriendModel knows comes first, then what PlayerNameModel was told. Somebody unknown to
  // both counts as new.
  if (const FriendModel::Friend* known = Friends().FindById(record.friendid()))
    return now != std::tuple(known->name, known->activeState, known->attention);
  const PlayerNickName* told = Singleton<PlayerNameModel>::Ref().GetPlayerNameData(record.friendid());
  return !told || now != std::tuple(told->name, told->battlePassFlag, told->attentionFlag);
}

/// Somebody may have become a friend by it, or be one no longer; and the marks beside his name may change.
void KeepFriends(const Protocol::Friend& record) {
  using Opt = FriendModel::EnumOpt;
  // Has to be asked before Meet and Renew take in the record, since it compares the record with
  // what the models held until now.
  const bool renews_name = RenewsName(record);
  const bool changed = Friends().Meet(record);
  Singleton<PlayerNameModel>::Ref().Renew(
      {record.name(), record.friendid(), record.activestate() > 0, record.attention()});
  if (renews_name)
    MessageCenter::DispatchMessage(kPlayerNameTold, record.friendid(), record.name(), record.attention(),
                                   record.activestate());
  // Meet only tells that something changed. Whether he came or went shows in the list afterwards:
  // found there means Add, not found means Remove.
  const bool is_friend = Friends().Find(FriendModel::EnumFriendType::Friend, record.friendid());
  MessageCenter::DispatchMessage(kFriendChanged,
                                 !changed    ? Opt::Update
                                 : is_friend ? Opt::Add
                                             : Opt::Remove,
                                 FriendModel::EnumFriendType::Friend, FriendModel::ParseFriend(record));
  // The online count may differ even when nobody came or went, as the record can bring another
  // state.
  MessageCenter::DispatchMessage(kFriendsOnline);
}

void HearChanges(const Protocol::response1910& push) {
  using Op = SocialModel::RelationshipOp;
  enum { kAdd = 1, kRemove, kUpdate };
  for (const Protocol::FriendOpt& change : push.friends()) {
    const Protocol::Friend& who = change.friend_();
    SocialType list;
    if (!ListOf(change.ty(), list)) return;
    // Protobuf gives a default instance for a field that is not set, so the reference above can be
    // taken early, but must not be used before this test.
    if (!change.has_friend_()) continue;
    // Followers holds those whom the player follows, Fans those who follow him. The flag tells
    // ChangeRelationship whose side has changed.
    const bool mine = list == SocialType::Followers;
    // Challengers and visitors come and go without following anybody.
    const bool relates = mine || list == SocialType::Fans;
    if (change.opt() == kAdd) {
      // Sent before the list is touched, so a listener that looks there does not find this change
      // yet.
      if (list == SocialType::Fans) MessageCenter::DispatchMessage(kFollowed, who.friendid());
      Socials().Remove(who.friendid(), list);  // he stands there once
      Socials().Insert(who, list);
      MessageCenter::DispatchMessage(kSocialAdded, list);
    } else if (change.opt() == kRemove) {
      Socials().Remove(who.friendid(), list);
      MessageCenter::DispatchMessage(kSocialRemoved, list);
    } else if (change.opt() == kUpdate) {
      MessageCenter::DispatchMessage(kSocialChanged, Socials().Update(who, list));
    } else {
      // An unknown operation also passes by KeepFriends.
      continue;
    }
    // ChangeRelationship writes to the model, so it stands last, behind the tests that keep
    // updates and other lists away. Somebody dropped from Fans, for instance, gives Unfollow with
    // mine false, and the message follows only if that made a difference.
    if (change.opt() != kUpdate && relates &&
        Socials().ChangeRelationship(who.friendid(), change.opt() == kAdd ? Op::Follow : Op::Unfollow, mine))
      MessageCenter::DispatchMessage(kRelationshipChanged, who.friendid());
    // Done for each list, visitors included, because any record may carry a newer name or mark.
    KeepFriends(who);
  }
  // Once for the whole push, after the last change.
  MessageCenter::DispatchMessage(kFriendMarksChanged);
}
const FromServer kChanges(1910, HearChanges);

void HearNewer(const Protocol::response1970& push) {
  for (const Protocol::Friend& record : push.socialbeings()) {
    // No list is named here, unlike in an update from 1910.
    MessageCenter::DispatchMessage(kSocialChanged, Socials().Update(record));
    KeepFriends(record);
  }
}
const FromServer kNewer(1970, HearNewer);

void HearDoing(const Protocol::response1971& push) {
  Socials().SetState(push.userid(), push.status());
  const bool is_known = Friends().SetState(push.userid(), push.status());
  MessageCenter::DispatchMessage(kSocialStateChanged, push.userid());
  // The state of somebody who is no friend still reaches the social lists above; only the friend
  // messages are left out.
  if (!is_known) return;
  // Relies on SetState returning true only for somebody whom FindById can find.
  MessageCenter::DispatchMessage(kFriendItemChanged, *Friends().FindById(push.userid()));
  MessageCenter::DispatchMessage(kFriendsOnline);
}
const FromServer kDoing(1971, HearDoing);

void HearFriends(const Protocol::response1972& reply) {
  SocialType list;
  if (!ListOf(reply.type(), list)) return;
  Socials().Parse(reply.page(), reply.count(), reply.socialbeings(), list);
  // Page 0 is announced as a fresh list, a later page as more of the same.
  MessageCenter::DispatchMessage(reply.page() == 0 ? kSocialsRefreshed : kMoreSocialsLoaded, list);
}
const FromServer kFriendsPage(1972, HearFriends);

void HearNews(const Protocol::response1973& push) {
  SocialType list;
  if (!ListOf(push.type(), list)) return;
  Socials().AddNewMsg(list);
  MessageCenter::DispatchMessage(kSocialMarksChanged);
}
const FromServer kNews(1973, HearNews);

void HearGone(const Protocol::response1974& push) {
  SocialType list;
  if (!ListOf(push.type(), list)) return;
  Socials().Remove(push.userid(), list);
  MessageCenter::DispatchMessage(kSocialRemoved, list);
}
const FromServer kGone(1974, HearGone);

void HearApplause(const Protocol::response1975& push) {
  // Noted before the message, so that listeners already find him there.
  Socials().thanks.applaud.insert(push.social().friendid());
  MessageCenter::DispatchMessage(kApplause, SocialModel::Social(push.social()));
}
const FromServer kClaps(1975, HearApplause);

void HearLooks(const Protocol::response1976& push) {
  enum { kName = 1, kAvatar };
  if (push.type() == kName) {
    Socials().SetName(push.userid(), push.content());
    Friends().SetName(push.userid(), push.content());
  } else if (push.type() == kAvatar) {
    Socials().SetAvatar(push.userid(), push.content());
    Friends().SetAvatar(push.userid(), push.content());
  }
  // Sent for other types as well, though they change nothing in the models.
  MessageCenter::DispatchMessage(kSocialContentChanged, push.userid(), push.type());
  // Looked up after the new name or avatar is set, so the message carries it.
  if (const FriendModel::Friend* one = Friends().FindById(push.userid()))
    MessageCenter::DispatchMessage(kFriendItemChanged, *one);
}
const FromServer kLooks(1976, HearLooks);

}  // namespace

}  // namespace Game
