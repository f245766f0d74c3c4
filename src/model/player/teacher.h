#pragma once

#include <any>
#include <functional>

#include "model/player/tutorial_model.h"

namespace engine {
class Object;
}

namespace Game {

/// What battles and lineups ask of the owl who teaches beginners, without knowing him: `tasks` answers.
/// Without him nobody explains anything.
class Teacher {
 public:
  virtual ~Teacher() = default;
  static Teacher& Get();
  /// `tasks` does it once.
  static void AnsweredBy(Teacher& teacher);

  // --- hints
  /// Only once to each account: true when that was still to come. `read` runs once the player is through.
  virtual bool Explain(TutorialType hint, std::function<void()> read = {}) { return false; }
  virtual bool HasExplained(TutorialType hint) { return false; }
  virtual void SetExplained(TutorialType hint) {}
  virtual void PointAt(engine::Object& object, TutorialType hint) {}
  /// The player does what it asked of him.
  virtual void CloseHint(bool animated) {}

  // --- a beginner's battle
  virtual void EnterBattle() {}
  virtual void LeaveBattle() {}
  /// Before he ends his turn: true when he could still do something, and is told so.
  virtual bool HoldsBack() { return false; }

  // --- a tutorial level
  virtual void BeginLevel(std::function<void()> next) { next(); }
  /// Its battle is ready: true when it waits until he has explained it. Then he starts it.
  virtual bool ExplainsLevel() { return false; }
  virtual void Applaud() {}
  virtual void EndLevel(bool won, const std::any& cards) {}
};

}  // namespace Game
