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
  };

  using Friends = google::protobuf::RepeatedPtrField<Protocol::Friend>;
  void InitAddFriend(const Friends& friends, const Friends& recentOpponents, const Friends& applyFriends);
  /// A friend, an applicant or a recent opponent; none for strangers.
  const Friend* FindById(int id) const;

 private:
  std::vector<Friend> friends_;
};

}  // namespace Game
