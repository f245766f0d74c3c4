/*
 * Passes what battles and lineups ask of a Teacher on to the one TutorialController. The adapter
 * holds no state; a static initialiser registers it.
 */
#include "model/player/teacher.h"

#include <utility>

#include "battle/core/pvp_scene_model.h"
#include "foundation/singleton.h"
#include "tasks/tutorial_controller.h"

// What battles and lineups ask for.

namespace Game {
namespace {

class Owl final : public Teacher {
 public:
  bool Explain(TutorialType hint, Action read) override {
    return Tutorial().CheckTriggerTutorial(hint, {}, std::move(read));
  }
  bool HasExplained(TutorialType hint) override { return Tutorial().HasTriggeredTutorial(hint); }
  void SetExplained(TutorialType hint) override { Tutorial().SetTriggeredTutorial(hint); }
  void PointAt(engine::Object& object, TutorialType hint) override {
    Tutorial().TriggerTutorial(hint, {.lights = {{&object}}});
  }
  void CloseHint(bool animated) override { Tutorial().CloseTutorial(animated); }

  void EnterBattle() override { Tutorial().RegisterEvent(); }
  void LeaveBattle() override { Tutorial().UnregisterEvent(); }
  bool HoldsBack() override { return Tutorial().CanTriggerTutorial(TutorialType::AvailableCards); }

  void BeginLevel(Action next) override {
    Tutorial().TriggerTutorial(TutorialType::Begin, {.next = std::move(next)});
  }
  bool ExplainsLevel() override {
    // After a reconnect the lesson is given only if he missed it. False tells the caller that no
    // instruction will show and start the fight.
    if (Battle().IsReconnect && !Tutorial().HasMissedLesson()) return false;
    Tutorial().TriggerTutorial(TutorialType::PlayingInstrution);
    return true;
  }
  void Applaud() override {
    // The server has counted on already.
    Tutorial().ShowVictoryLayer(Singleton<TutorialModel>::Ref().CurTutorialLevel() - 1);
  }
  void EndLevel(bool won, const std::any& cards) override {
    Tutorial().TriggerTutorial(won ? TutorialType::Victory : TutorialType::Defeat, {.cards = cards});
  }

 private:
  static TutorialController& Tutorial() { return Singleton<TutorialController>::Ref(); }
};

// The constant exists so that the lambda runs during static initialisation. The owl is a static
// local because it is registered by reference and has to outlive this call.
const bool kTeacherAnswers = [] {
  static Owl owl;
  Teacher::AnsweredBy(owl);
  return true;
}();

}  // namespace
}  // namespace Game
