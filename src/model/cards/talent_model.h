#pragma once

#include <cstdint>
#include <map>

#include "foundation/base_model.h"
#include "model/cards/collecting_items.h"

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
  /// Where the player chooses a talent.
  enum class TelentUIType { Lobby, Trial, Peak, Lineup };
  struct Talent {
    int ID = 0;
    int HeroID = 0;
    int TalentStoneItemID = 0;  // what pays for it
    TalentState State = TalentState::Locked;
    int64_t ForgottenTime = 0;  // start of the period in which it was last forgotten
  };

  /// At login, before the heroes are read: all are locked.
  void Init();
  void Clear() { talents_.clear(); }
  /// What the server says of one hero's talents. Answers the one in use, 0 for none.
  int Parse(const google::protobuf::RepeatedPtrField<Protocol::Talent>& talents);

  /// None when there is no such talent.
  const Talent* FindTalent(int talentID) const;

  // What the server answers to learning, using and forgetting one.
  void LearnTalent(int talentID);
  /// Talent 0: the hero uses none.
  void UseTalent(int heroID, int talentID);
  /// True when the hero was using it.
  bool ForgetTalent(const Protocol::Talent& talent);

  /// Learned, and not in use.
  bool IsTalentLearned(int talentID) const;
  bool CanLearnTalent(int talentID) const;
  int GetHeroLearnedTalentNum(int heroID) const;
  static int GetHeroMaxTalentNum(int heroID);
  /// The price of the hero's next talent, in talent stones; 0 once it has all.
  int GetLearningNextTalentConsumeNum(int heroID) const;
  /// What the latest one has cost.
  int GetLearningPreviousTalentConsumeNum(int heroID) const;
  /// How many more the player could pay for now.
  int GetHeroUnlockableTalentNum(int heroID) const;
  /// Once in each of the talent's periods, and never while trying out a hero.
  bool CanForgetTalent(int talentID, bool trialMode) const;

  // What the player can choose from: no talent, then those of the hero.
  static CollectingStatus ConvertTalentToCollectingStatus(TalentState state);
  CollectingItems GetHeroTalents(int heroID) const;
  /// `talentID` is the one of the lineup.
  CollectingItems GetTrialModeHeroTalentsWithLineup(int heroID, int talentID) const;
  /// In the running trial, where all are free.
  CollectingItems GetTrialModeHeroTalents(int heroID) const;
  /// In the tournament, too, where heroes have a level and a costume of its own.
  CollectingItems GetTrialModeHeroTalentsWithPeak(int heroID, int telentID, int level, int skinID) const;

 private:
  Talent* Find(int talentID);
  /// What the player has learned, with the one in use there.
  CollectingItems OwnList(int heroID, int inUse) const;

  std::map<int, Talent> talents_;
};

}  // namespace Game
