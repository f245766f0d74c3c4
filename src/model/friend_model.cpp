/*
 * Joins the friends, recent opponents and applicants of the login answer into one list, which the
 * two queries scan from the front.
 */
#include "model/friend_model.h"

#include <algorithm>

#include "foundation/singleton.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

static const AtLogin kFriends("FriendModel.InitAddFriend", [](const Protocol::response1002& reply) {
  const Protocol::Player& player = reply.pyr();
  Singleton<FriendModel>::Ref().InitAddFriend(player.friends(), player.recentopponents(),
                                              player.applyfriends());
});

void FriendModel::InitAddFriend(const Friends& friends, const Friends& recentOpponents,
                                const Friends& applyFriends) {
  friends_.clear();
  // Friends go in first, so FindById meets the mutual entry of a friend who is also a recent
  // opponent, and not his second one.
  for (const Friends* list : {&friends, &recentOpponents, &applyFriends})
    for (const Protocol::Friend& one : *list)
      friends_.push_back({one.friendid(), one.attention(), one.activestate() > 0, one.status(), list == &friends});
}

// The pointer leads into the vector: it must not be kept across the next InitAddFriend.
const FriendModel::Friend* FriendModel::FindById(int id) const {
  const auto found = std::ranges::find(friends_, id, &Friend::friendID);
  return found == friends_.end() ? nullptr : &*found;
}

// Second entries are not mutual, so they do not count a friend twice.
int FriendModel::GetOnlineFriendNum() const {
  return static_cast<int>(
      std::ranges::count_if(friends_, [](const Friend& one) { return one.mutual && one.status > 0; }));
}

}  // namespace Game
