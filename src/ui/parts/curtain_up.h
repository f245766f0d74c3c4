#pragma once

#include "engine/core/component.h"

namespace Game {

/// The curtain over a new scene parts when the scene's pictures are there, or when patience ends.
class CurtainUp : public engine::Component {
 public:
  float patience = 1.5f;  // seconds

  void Start() override;
  void Update() override;

 private:
  float waited_ = 0;

  DESCRIBE(CurtainUp, Component, FIELDS(patience))
};

}  // namespace Game
