#pragma once

#include <map>
#include <set>

#include "engine/core/component.h"
#include "engine/core/signal.h"
#include "engine/motion/animation.h"

namespace engine {

/// Plays the states of an animation on the objects below its own. Disabling it holds the picture; an
/// object that was inactive begins anew with the first state.
class Animator : public Component {
 public:
  AnimationPtr animation;
  float speed = 1;         // 0 holds, as after Play with a share
  bool real_time = false;  // goes on while the game is held

  /// From its beginning, or from this share of its length. Unknown names are logged and change nothing.
  void Play(std::string_view state, float share = 0);
  void Replay() { Play(StateName()); }

  void SetTrigger(std::string_view name);  // counts until a way has used it
  void ResetTrigger(std::string_view name);
  void SetBool(std::string_view name, bool value) { SetInteger(name, value); }
  void SetInteger(std::string_view name, int value);

  const std::string& StateName() const;  // empty without one
  /// Times that the state has been played, counted in its lengths: 1 at its end, above that when it loops.
  float NormalizedTime() const;
  /// Length in seconds of the state of this name; 0 when there is none.
  float LengthOf(std::string_view state) const;

  Signal<std::string> OnEnterState;
  Signal<std::string> OnLeaveState;

  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;

  DESCRIBE(Animator, Component, FIELDS(animation, speed, real_time, OnEnterState, OnLeaveState))

 private:
  struct Bound {  // a track and what it changes
    const Animation::Track* track;
    int property;  // of those with a name of their own
    Ref<engine::Object> object;
    Ref<Component> component;
    const FieldInfo* field = nullptr;
    size_t shown = ~size_t(0);  // key that a text or switch stands at
  };
  void Bind();
  void Apply(Bound& bound) const;
  void Enter(const Animation::State& state, float share);
  void Show();
  void CallMarks();
  void CallMethod(const Animation::Mark& mark);
  const Animation::Way* ChooseWay(const std::vector<Animation::Way>& ways, bool at_end);

  AnimationPtr playing_;  // the one that state_ belongs to
  const Animation::State* state_ = nullptr;
  uint32_t entered_ = 0;  // counts the states entered
  double time_ = 0;       // in the state, in seconds, all its passes
  double called_ = -1;    // marks up to here have been called
  std::map<std::string, int, std::less<>> values_;
  std::set<std::string, std::less<>> triggers_;
  std::vector<Bound> bound_;
};

}  // namespace engine
