#pragma once

#include <vector>

#include "battle/core/stage.h"

namespace PVP {

/// What a battle is waiting for, and for what it waited before. The battle scene steps it once a frame.
///
/// Events are applied in `PostMsg`, as many in one frame as don't show anything. Whatever shows pushes a
/// state of its own, in which the events rest, and pops it when it is over.
class SceneStates : public SceneStage {
 public:
  bool IsLive() override { return true; }
  SceneState GetState() override { return state_; }
  void SetState(SceneState state, bool pushOldState) override;
  void PopState() override;
  void Clear() override;
  void ShowPlainBackground() override {}

  void Update();

 private:
  bool Step();
  bool GoOn();

  SceneState state_ = SceneState::None;
  std::vector<SceneState> stack_;
};

}  // namespace PVP
