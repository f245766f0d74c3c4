#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "foundation/base_model.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class CAwardMsg;
class Tutorial;
}  // namespace Protocol

namespace Game {

/// Steps and hints. A hint is the row of this number in Cfg_Tutorial_Json; the names are part of the marks
/// that remember what has been explained.
enum class TutorialType {
  Begin = -1,
  PlayingInstrution,
  Mana,
  AvailableSuperSkill,
  FirstHero,
  NextLevel,
  Failure,
  AvailableCards,
  DrawCard,
  EndTurn,
  NoAction,
  DragCard,
  CardCount,
  PowerFull,
  HeroAttribute,
  EquipCard,
  ColoredCards,
  Victory_Level1,
  Victory_Level2,
  TryPVP,
  InitHandCards,
  DefensivePosition,
  EditLineup,
  Lineup,
  AvailableCardsForLineup,
  Victory,
  NoAvailableCards,
  ManaIncreased,
  Idle,
  CardLibrary = 50,
  Defeat,
  ForceChangeName
};

/// How far the player has come in the tutorial levels: `Singleton<TutorialModel>`.
class TutorialModel : public BaseModel {
 public:
  struct Tutorial {
    int id = 0;  // the level, 1 to 4; 5: all are done
    bool isPass = false;
    int curTryNum = 0;           // as the server counts
    int curSameLayerTryNum = 0;  // how often it has told of the level again
  };
  using TutorialPtr = std::shared_ptr<Tutorial>;
  enum TutorialLevel { Level1 = 1, Level2, Level3, Level4, Count };

  static TutorialPtr ParseTutorial(const Protocol::Tutorial& record);
  TutorialPtr Get(int id) const;  // none when there is no such record
  const std::vector<TutorialPtr>& Get() const { return tutorials_; }
  void Add(TutorialPtr record) { tutorials_.push_back(std::move(record)); }
  /// A level has one record: another one counts up its tries.
  TutorialPtr Update(const TutorialPtr& record);
  void InitTutorial(const google::protobuf::RepeatedPtrField<Protocol::Tutorial>& records);
  void Clear();
  void ClearCurTutorial() { curTutorial = nullptr; }

  int CurTutorialLevel() const;
  bool IsTutorialLevel() const { return !Get(Count); }

  /// Has yet to win in the arena: cards and targets are explained to him.
  static bool IsNewbie();

  /// What waits to be shown in the lobby; none: nothing.
  std::shared_ptr<const google::protobuf::RepeatedPtrField<Protocol::CAwardMsg>> Awards;
  void ClearAwards() { Awards.reset(); }

  TutorialPtr curTutorial;

 private:
  std::vector<TutorialPtr> tutorials_;
};

}  // namespace Game
