#pragma once

#include <cstdint>
#include <map>

#include "foundation/base_model.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class Talent;
}

namespace Game {

/// What the heroes have learned: `Singleton<TalentModel>`. Talents are paid with the hero's own stones.
class TalentModel : public BaseModel {
 public:
  enum class TalentState { Locked, Unlocked, InUse };
  struct Talent {
    int ID = 0;
    int HeroID = 0;
    TalentState State = TalentState::Locked;
    int64_t ForgottenTime = 0;  // start of the period in which it was last forgotten
  };

  /// At login, before the heroes are read: all are locked.
  void Init();
  void Clear() { talents_.clear(); }
  /// What the server says of one hero's talents. Answers the one in use, 0 for none.
  int Parse(const google::protobuf::RepeatedPtrField<Protocol::Talent>& talents);

  int GetHeroLearnedTalentNum(int heroID) const;
  static int GetHeroMaxTalentNum(int heroID);
  /// The price of the hero's next talent, in talent stones; 0 once it has all.
  int GetLearningNextTalentConsumeNum(int heroID) const;
  /// How many more the player could pay for now.
  int GetHeroUnlockableTalentNum(int heroID) const;
  /// Once in each of the talent's periods, and never while trying out a hero.
  bool CanForgetTalent(int talentID, bool trialMode) const;

 private:
  std::map<int, Talent> talents_;
};

}  // namespace Game
