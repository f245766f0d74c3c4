#pragma once

#include "engine/core/component.h"

namespace Game {

/// Keeps its object straight, and at the size it has on the canvas, however the card it hangs on is turned.
class Upright : public engine::Component {
 public:
  bool keep_size = true;

  void OnEnable() override { LateUpdate(); }
  void LateUpdate() override;

  DESCRIBE(Upright, engine::Component, FIELDS(keep_size))
};

}  // namespace Game
