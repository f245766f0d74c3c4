#pragma once

#include <vector>

#include "foundation/base_model.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class Friend;
}

namespace Game {

/// The players whom this one knows: `Singleton<FriendModel>`.
class FriendModel : public BaseModel {
 public:
  struct Friend {
    int friendID = 0;
    bool attention = false;    // followed
    bool activeState = false;  // has bought the war order
    int status = 0;            // what he is doing, a game state; 0: he is away
    bool mutual = false;       // a friend, not only somebody met
  };

  using Friends = google::protobuf::RepeatedPtrField<Protocol::Friend>;
  void InitAddFriend(const Friends& friends, const Friends& recentOpponents, const Friends& applyFriends);
  /// A friend, an applicant or a recent opponent; none for strangers.
  const Friend* FindById(int id) const;
  int GetOnlineFriendNum() const;

 private:
  std::vector<Friend> friends_;
};

}  // namespace Game
