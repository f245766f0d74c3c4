#include "battle/core/scene_states.h"

#include "battle/core/fight_controller.h"
#include "battle/core/fight_model.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "foundation/singleton.h"

namespace PVP {

void SceneStates::SetState(SceneState state, bool pushOldState) {
  if (pushOldState) stack_.push_back(state_);
  state_ = state;
}

void SceneStates::PopState() {
  if (stack_.empty()) return;
  state_ = stack_.back();
  stack_.pop_back();
}

void SceneStates::Clear() {
  stack_.clear();
  state_ = SceneState::None;
}

void SceneStates::Update() {
  while (Step()) continue;
}

bool SceneStates::Step() {
  using namespace Game;
  FightController& fight = Singleton<FightController>::Ref();
  switch (state_) {
    case SceneState::PostMsg:
      // One that began in a scene that is gone plays on in this one.
      if (Singleton<FightModel>::Ref().IsPlaying()) {
        state_ = SceneState::FightShow;
        return true;
      }
      return fight.PopMsg();
    case SceneState::FightShow:
      if (fight.ShowFight()) return false;
      // Whatever lies on the stack: nothing plays any more.
      state_ = SceneState::PostMsg;
      return true;
    // Come back to from a pause or a performance, when nobody is left who would end it.
    case SceneState::CardShow:
      return !Singleton<PvpNCardController>::Ref().IsCardPlaying() && GoOn();
    case SceneState::ChooseCard:
      return !Singleton<PvpChooseCardController>::Ref().IsPlaying() && GoOn();
    default:
      return false;
  }
}

bool SceneStates::GoOn() {
  if (stack_.empty()) stack_.push_back(SceneState::PostMsg);
  PopState();
  return true;
}

}  // namespace PVP
