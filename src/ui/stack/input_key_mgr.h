#pragma once

#include "engine/core/component.h"

namespace Game {

/// The device's back key, or Escape, does what the screen's own way out does; in the lobby it asks to leave
/// the game. On one persistent object.
class InputKeyMgr : public engine::Component {
 public:
  void Awake() override { Object().Persist(); }
  void Update() override;

 private:
  bool typing_ = false;  // in the frame before: the key only ends that

  DESCRIBE(InputKeyMgr, engine::Component)
};

}  // namespace Game
