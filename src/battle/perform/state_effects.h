#pragma once

#include "engine/core/component.h"

namespace Game {

/// What a lasting state does to the figure that its effect hangs on.

/// He ducks under it, as long as it is there.
class DucksUnder : public engine::Component {
 public:
  void Update() override;

  DESCRIBE(DucksUnder, engine::Component)
};

/// One part of the effect shows for each layer of the state; the last one stands for all that are above. Each
/// place has its own side and pace.
class GrowsWithState : public engine::Component {
 public:
  void Update() override;

  int State = 0;  // its id

 private:
  DESCRIBE(GrowsWithState, engine::Component, FIELDS(State))
};

}  // namespace Game
