/*
 * Keeps lists of people in one array indexed by SocialType. Each list holds its own copy of a
 * person, who may stand in several at once, so a change of name, avatar or state has to reach
 * every copy, while calls that take a type touch one list. Apart from the hook for a reconnection,
 * nothing here dispatches a message: whoever changes the model must send the event that makes the
 * red point count again.
 */
#include "model/people/social_model.h"

#include <algorithm>

#include "foundation/after_event.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/time_tools.h"
#include "model/cards/collecting_model.h"
#include "model/people/social_events.h"
#include "model/player/red_point_model.h"
#include "net/connection_events.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

static const AtStart<SocialModel> kStartSocialModel("SocialModel");
static const AtLogout kForgetSocialModel("SocialModel", [] { Singleton<SocialModel>::Ref().Clear(); });
// The marks are cleared before the message goes out, so whoever recounts on hearing it finds zero.
static const AfterEvent kToldAnew(kReconnected, [] {
  Singleton<SocialModel>::Ref().ForgetMarks();
  MessageCenter::DispatchMessage(kSocialMarksChanged);
});
static const RedPointLeaf kSocialNews(
    RedPointConst::friends,
    [] { return RedPoint{RedPointType::Img, Singleton<SocialModel>::Ref().GetRedPointNum()}; },
    kSocialMarksChanged, kSocialsRefreshed);

// ---------------------------------------------------------------- one of them

SocialModel::Social::Social(const Protocol::Friend& record)
    : UserID(record.friendid()),
      NickName(record.name()),
      Sign(record.sign()),
      RelationshipState(static_cast<Relation>(std::clamp(record.followstat(), 0, 3))),
      Status(record.status()),
      OfflineTime(record.offlinetime()),
      ActiveState(record.activestate() > 0) {
  // The relation above is clamped to the enum's range, so a 7 from the server becomes Followed.
  SetAvatar(record.avatarid());
}

void SocialModel::Social::SetAvatar(const std::string& avatar) {
  if (avatar.empty()) return;
  avatar_ = avatar;
  CollectingModel::ParseAvatar(avatar, AvatarID, AvatarFrameID);
}

// Unpacks the state into two facts, changes the one that `positive` picks and packs them again.
// From Fans, a Follow by the other side makes both true, so Concerned; if the player then
// unfollows, only the other's is left, so Followed.
bool SocialModel::Social::ChangeRelationship(RelationshipOp relationshipOp, bool positive) {
  const bool is_followed = IsFollowed();
  const bool follows = RelationshipState == Relation::Followed || RelationshipState == Relation::Concerned;
  const bool now = relationshipOp == RelationshipOp::Follow;
  if ((positive ? is_followed : follows) == now) return false;
  const bool mine = positive ? now : is_followed, his = positive ? follows : now;
  RelationshipState = mine && his ? Relation::Concerned
                      : mine      ? Relation::Fans
                      : his       ? Relation::Followed
                                  : Relation::None;
  return true;
}

// ---------------------------------------------------------------- lists

const SocialModel::Social* SocialModel::Socials::GetById(int userId) const {
  return Get(FindIndex(userId));
}

int SocialModel::Socials::FindIndex(int userId) const {
  const auto found = std::ranges::find(list, userId, &Social::UserID);
  return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

SocialModel::Socials* SocialModel::Get(SocialType type) {
  // A negative value turns into a huge size_t, so one comparison rejects both ends; Count itself
  // gives null too.
  const auto place = static_cast<size_t>(type);
  return place < _socialsArr.size() ? &_socialsArr[place] : nullptr;
}

void SocialModel::Parse(int pageIndex, int total, const Records& records, SocialType type) {
  if (Socials* socials = Get(type)) socials->Parse(pageIndex, total, {records.begin(), records.end()});
}

void SocialModel::Insert(const Protocol::Friend& record, SocialType type) {
  if (Socials* socials = Get(type)) socials->Insert(Social(record));
  // Somebody inserted singly is noted for the thanks, while pages read by Parse are not; Remove
  // takes him out again.
  if (type == SocialType::Fans) thanks.follow.insert(record.friendid());
}

void SocialModel::Remove(int userId, SocialType type) {
  if (Socials* socials = Get(type)) socials->RemoveAt(socials->FindIndex(userId));
  if (type == SocialType::Fans) thanks.follow.erase(userId);
}

SocialModel::Social SocialModel::Update(const Protocol::Friend& record, SocialType type) {
  Social newer(record);
  Socials* const socials = Get(type);
  // He keeps his place in the list. A stranger is not added, yet the caller still gets his state.
  if (const int place = socials ? socials->FindIndex(newer.UserID) : -1; place >= 0)
    socials->list[static_cast<size_t>(place)] = newer;
  return newer;
}

int SocialModel::AddNewMsg(SocialType type) {
  Socials* socials = Get(type);
  return socials ? ++socials->NewMsgNum : 0;
}

// ---------------------------------------------------------------- everywhere

SocialModel::Social SocialModel::Update(const Protocol::Friend& record) {
  // The lambda owns the copy that it assigns in each list, so the result is built from the record
  // again.
  Each(record.friendid(), [newer = Social(record)](Social& one) { one = newer; });
  return Social(record);
}

void SocialModel::SetState(int userId, int status) {
  const int now = static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
  Each(userId, [&](Social& one) {
    // Must come before Status is overwritten: going from 3 to 0 stamps the time, and a second 0
    // keeps that stamp.
    if (one.Status && !status) one.OfflineTime = now;
    one.Status = status;
  });
}

void SocialModel::SetName(int userId, const std::string& name) {
  Each(userId, [&](Social& one) { one.NickName = name; });
}

void SocialModel::SetAvatar(int userId, const std::string& avatar) {
  Each(userId, [&](Social& one) { one.SetAvatar(avatar); });
}

bool SocialModel::ChangeRelationship(int userId, RelationshipOp relationshipOp, bool positive) {
  bool changed = false;
  // The list left out is the one in which standing at all already means this relation.
  for (const SocialType type :
       {positive ? SocialType::Fans : SocialType::Followers, SocialType::Challengers, SocialType::Visitors}) {
    Socials& socials = *Get(type);
    // With |= each list is changed even after an earlier one has reported a change; || would skip
    // the rest.
    if (const int place = socials.FindIndex(userId); place >= 0)
      changed |= socials.list[static_cast<size_t>(place)].ChangeRelationship(relationshipOp, positive);
  }
  return changed;
}

const SocialModel::Social* SocialModel::Find(int userId) const {
  for (const Socials& socials : _socialsArr)
    if (const Social* found = socials.GetById(userId)) return found;
  return nullptr;
}

int SocialModel::GetRedPointNum() const {
  // The bool becomes 0 or 1: lists with 3 and 2 new messages still give 1, not 5.
  return std::ranges::any_of(_socialsArr, [](const Socials& socials) { return socials.NewMsgNum > 0; });
}

void SocialModel::ForgetMarks() {
  for (Socials& socials : _socialsArr) socials.NewMsgNum = 0;
}

void SocialModel::Clear() {
  _socialsArr = {};
  thanks = {};
}

}  // namespace Game
