#pragma once

#include <array>
#include <set>
#include <string>
#include <vector>

#include "foundation/base_model.h"
#include "model/paged.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class Friend;
}

namespace Game {

/// Whom the player follows, who follows him, who has challenged him and who has visited him:
/// `Singleton<SocialModel>`. Lists come page by page; FriendController keeps them current.
class SocialModel : public BaseModel {
 public:
  enum class SocialType {
    Followers,
    Fans,
    Challengers,
    Visitors,
    Count
  };  // Followers: whom the player follows
  /// Fans: the player follows him; Concerned: both do; Followed: he follows the player.
  enum class RelationshipState { None, Fans, Concerned, Followed };
  using Relation = RelationshipState;
  enum class RelationshipOp { Follow, Unfollow };

  /// What the player knows of another one.
  struct Social {
    Social() = default;  // nobody
    explicit Social(const Protocol::Friend& record);

    int UserID = 0;
    std::string NickName, Sign;
    Relation RelationshipState = Relation::None;
    int Status = 0;            // what he is doing, a game state; 0: he is away. See DoingOf
    int OfflineTime = 0;       // since when
    bool ActiveState = false;  // has bought the war order
    int AvatarID = 0, AvatarFrameID = 0;

    const std::string& Avatar() const { return avatar_; }
    void SetAvatar(const std::string& avatar);  // an empty one changes nothing
    /// `positive`: the player himself has done it. False when it changes nothing.
    bool ChangeRelationship(RelationshipOp relationshipOp, bool positive);
    bool IsFollowed() const { return RelationshipState == Relation::Fans || IsFriend(); }
    bool IsFriend() const { return RelationshipState == Relation::Concerned; }

   private:
    std::string avatar_;
  };
  using Records = google::protobuf::RepeatedPtrField<Protocol::Friend>;

  /// One list, newest first.
  struct Socials : Paged<Social> {
    const Social* GetById(int userId) const;
    int FindIndex(int userId) const;  // -1: not there
  };

  // --- by list; nothing happens for one that is not there
  Socials* Get(SocialType type);
  void Parse(int pageIndex, int total, const Records& records, SocialType type);
  void Insert(const Protocol::Friend& record, SocialType type);  // at the top
  void Remove(int userId, SocialType type);
  /// His newer state, whether or not the list holds him.
  Social Update(const Protocol::Friend& record, SocialType type);
  int AddNewMsg(SocialType type);

  // --- wherever he stands
  Social Update(const Protocol::Friend& record);
  void SetState(int userId, int status);
  void SetName(int userId, const std::string& name);
  void SetAvatar(int userId, const std::string& avatar);
  /// In the lists that do not show this very relation. True when anything changed.
  bool ChangeRelationship(int userId, RelationshipOp relationshipOp, bool positive);
  /// What any list knows of him; none for strangers.
  const Social* Find(int userId) const;

  int GetRedPointNum() const;
  /// A mark goes out when its list is read from the start, and when the server tells all marks anew.
  void ForgetMarks();
  void Clear();

  /// What others have thought of the player since his latest battle began, by their ids. He may come to its
  /// last page later than his rival.
  struct Thanks {
    std::set<int> follow, applaud;
  };
  Thanks thanks;

 private:
  template <class Change>
  void Each(int userId, Change change) {  // in every list that holds him
    for (Socials& socials : _socialsArr)
      if (const int place = socials.FindIndex(userId); place >= 0)
        change(socials.list[static_cast<size_t>(place)]);
  }

  std::array<Socials, static_cast<size_t>(SocialType::Count)> _socialsArr;
};

}  // namespace Game
