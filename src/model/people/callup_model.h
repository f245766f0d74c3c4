#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/base_model.h"
#include "foundation/singleton.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class CallUpAward;
class CallUpRole;
class UnBindUpRole;
}  // namespace Protocol

namespace Game {

/// Who has brought the player here, whom he has brought, and the gifts for that: `Singleton<CallupModel>`.
/// FriendController fills it.
class CallupModel : public BaseModel {
 public:
  static constexpr int MAX_FOLLOWER_COUNT = 6;
  enum class BindState { Apply, Agree, IsBinding, Refuse };  // Agree and IsBinding: bound

  struct CallUpRole {
    CallUpRole() = default;  // nobody
    explicit CallUpRole(const Protocol::CallUpRole& record);
    bool IsBound() const { return bindState == BindState::Agree || bindState == BindState::IsBinding; }

    int userId = 0;
    std::string userName;
    int winNum = 0;        // his wins that count
    int64_t bindTime = 0;  // since when; "CallUpTimeLimit" days later it ends
    BindState bindState = BindState::Apply;
  };

  enum class AwardState { UNFINSHED, FINSHED, COLLECTED };
  struct CallUpAward {
    int AwardIndexId = 0;     // what the server calls it
    int AwardId = 0;          // row of Cfg_Award
    int Num = 0, WinNum = 0;  // so many followers with so many wins each
    AwardState stored = AwardState::UNFINSHED;
  };

  CallUpRole Follow;  // who has brought the player; userId 0: nobody
  std::vector<CallUpRole> Followers;
  std::vector<CallUpAward> Awards;

  using Roles = google::protobuf::RepeatedPtrField<Protocol::CallUpRole>;
  using CallUpAwards = google::protobuf::RepeatedPtrField<Protocol::CallUpAward>;
  using UnBinds = google::protobuf::RepeatedPtrField<Protocol::UnBindUpRole>;

  void Parse(const Protocol::CallUpRole& up, const Roles& downs, const CallUpAwards& callupAwards);
  void Clear();
  // `isUp`: about who has brought the player, not about one of his followers.
  void AddCallup(bool isUp, const CallUpRole& callup);
  void UpdateCallup(bool isUp, int userId, const CallUpRole& callup);
  void UpdateCallup(int userId, int winNum, const std::string& name);
  void RemoveCallup(bool isUp, int userId);
  void RemoveCallup(const UnBinds& unbinds);
  void UpdateAwardState(int awardIndexId);  // collected

  /// Finished as soon as its condition holds.
  AwardState StateOf(const CallUpAward& award) const;
  int GetCompletedAwardTaskNum(int winNum) const;  // followers with so many wins
  bool IsAwardsCollectable() const;                // there is still something to earn
  bool HasUncollectedAward() const;
  int GetRedPointNum() const;
};

inline CallupModel& Callup() {
  return Singleton<CallupModel>::Ref();
}

}  // namespace Game
