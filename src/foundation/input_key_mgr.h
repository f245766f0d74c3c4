#pragma once

#include "engine/core/component.h"

namespace Game {

/// The device's back key asks the publisher's account service to end the game. On one persistent object.
class InputKeyMgr : public engine::Component {
 public:
  void Awake() override { Object().Persist(); }
  void Update() override;

  DESCRIBE(InputKeyMgr, engine::Component)
};

}  // namespace Game
