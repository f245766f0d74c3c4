#pragma once

#include <functional>
#include <string_view>

namespace Game {

/// Leads a new player through the tutorial levels, and explains things where he meets them first:
/// `Singleton<TutorialController>`.
class TutorialController {
 public:
  /// The explanations are rows of Cfg_Tutorial_Json.
  enum class TutorialType { Begin = -1, PlayingInstrution, InitHandCards = 19, Idle = 27, CardLibrary = 50, ForceChangeName = 52 };

  /// Asks the server for the battle of the current level.
  void RequestTutorialLevel();
  /// After a login again: the level starts anew.
  void RequestTutorialLevelOnReconnect();
  /// Has yet to win in the arena: cards and targets are explained to him.
  static bool IsNewbie();
  /// What is explained only once to each account, or once for each key: true when that was still to come. A
  /// hint shows itself; the card library's tip belongs to the battle, which also says when it has been seen.
  bool CheckTriggerTutorial(TutorialType type, std::string_view customKey = {}, std::function<void()> callback = {});
  void SetTriggeredTutorial(TutorialType type, std::string_view customKey = {});
  /// Starts a step; `next` runs when the player is through with it.
  void TriggerTutorial(TutorialType type, std::function<void()> next = {});
  /// The player does what a hint asked of him.
  void CloseTutorial(bool animated);
};

}  // namespace Game
