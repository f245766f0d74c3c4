#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/base_model.h"
#include "protocol/friend_fight.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class Friend;
}

namespace Game {

/// The players whom this one knows: `Singleton<FriendModel>`. A friend is somebody whom he follows and who
/// follows him. Filled at login; FriendController keeps it current.
class FriendModel : public BaseModel {
 public:
  enum class EnumFriendType { Friend = 1, Recent, Apply, Search };
  enum class EnumOpt { Add = 1, Remove, Update };
  /// Whether the arrangement of a battle began in a post or with a friend, and how far it has come.
  enum class EnumFriendMode { Moment, Friend };
  using EnumFriendFight = Protocol::FriendFight;

  static constexpr std::string_view BattleResultRequestFriendKey = "BattleResultRequestFriendKey";
  static constexpr int kNoRank = -99;  // an update that says nothing of the rank

  struct Friend {
    EnumFriendType fty{};
    int friendID = 0;
    std::string name, sign;
    int lv = 0, arenaRank = 0, score = 0;
    int playerID = 0;  // shown instead of the status when there is one
    int friendCount = 0;
    bool attention = false;    // marked with the heart
    bool activeState = false;  // has bought the war order
    int status = 0;            // what he is doing, a game state; 0: he is away. See DoingOf
    int offlineTime = 0;       // since when
    int applyFriendTime = 0, addFriendTime = 0, fightTime = 0;
    int stars = 0;
    int avatarID = 0, avatarFrameID = 0;
    int sortValue = 0;       // kinds and states stand together in the list
    std::string namePinYin;  // its initials

    const std::string& avatar() const { return avatar_; }
    void SetAvatar(const std::string& avatar);  // both ids, joined by "_"; an empty one changes nothing
    void makeSortValue();

   private:
    std::string avatar_;
  };
  using Friends = google::protobuf::RepeatedPtrField<Protocol::Friend>;

  int MaxFriendNum = 0;
  int MaxFriendReceiveGold = 0;
  int64_t LastFightTime = 0;  // when the player last challenged a friend, by the device's clock
  int FightTimeCD = 30;       // seconds between two challenges

  void InitAddFriend(const Friends& friends, const Friends& recentOpponents, const Friends& applyFriends);
  static Friend ParseFriend(const Protocol::Friend& record);

  void AppendOne(EnumFriendType fty, Friend one);
  int Remove(EnumFriendType fty, int id);  // how many there were
  int RemoveById(int id);
  /// Refreshes the entry of the same id, of any kind. Its newer state; a stranger stays outside.
  Friend UpdateFriend(const Friend& one);
  /// One whom the server has told of: becomes a friend, stays one or is one no longer. True when that
  /// changed.
  bool Meet(const Protocol::Friend& record);
  /// Of somebody whom the player knows. False for strangers.
  bool SetState(int id, int status);
  bool SetName(int id, const std::string& name);
  bool SetAvatar(int id, const std::string& avatar);

  const std::vector<Friend>& List() const { return friends_; }
  int Count() const { return static_cast<int>(friends_.size()); }
  std::vector<Friend> FindByTy(EnumFriendType fty) const;
  /// A friend, an applicant or a recent opponent; none for strangers.
  const Friend* FindById(int id) const;
  const Friend* Find(EnumFriendType fty, int id) const;
  int GetAllFriendNum() const;
  int GetOnlineFriendNum() const;
  int GetRedPointNum() const;  // 1: somebody wants to be a friend
  /// Whether the player is asked about him after a battle: only when he is known, both have room, and the
  /// player wants to be asked.
  bool MayBecomeFriend(int rival) const;
  static std::string NeverAskKey();  // where that is remembered, for this player

  /// The kind of the battle that is being arranged, as players call it.
  std::string GetBattleName() const;
  int chooseBattleType = 1;  // PVP::BattleType of the one that is being arranged; 1: none
  /// Seconds until the next friend may be challenged; 0: now.
  int64_t SecondsToNextFight() const;

 private:
  void RemoveRepeated();
  void Sort();
  Friend* Entry(int id);

  std::vector<Friend> friends_;
};

}  // namespace Game
