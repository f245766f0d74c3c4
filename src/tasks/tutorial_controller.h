#pragma once

#include <functional>

namespace Game {

/// Leads a new player through the tutorial levels: `Singleton<TutorialController>`.
class TutorialController {
 public:
  enum class TutorialType { Begin = -1, PlayingInstrution, CardLibrary = 50, ForceChangeName = 52 };

  /// Asks the server for the battle of the current level.
  void RequestTutorialLevel();
  /// After a login again: the level starts anew.
  void RequestTutorialLevelOnReconnect();
  /// Has yet to win in the arena: cards and targets are explained to him.
  static bool IsNewbie();
  /// What is explained only once, to each account: whether that is still to come.
  bool CheckTriggerTutorial(TutorialType type) const;
  void SetTriggeredTutorial(TutorialType type);
  /// Starts a step; `next` runs when the player is through with it.
  void TriggerTutorial(TutorialType type, std::function<void()> next);
};

}  // namespace Game
