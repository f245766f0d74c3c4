#pragma once

#include "engine/core/component.h"

namespace Game {

/// What a sheet comes in. It lies over everything on the sheet until its animation has played, and is gone
/// then.
class Wrapping : public engine::Component {
 public:
  void Start() override { Object().SetAsLastSibling(); }
  void Update() override;

  DESCRIBE(Wrapping, Component)
};

}  // namespace Game
