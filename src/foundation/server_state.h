#pragma once

#include "engine/core/component.h"

namespace Game {

/// On a text: names server and build, in debug builds only.
class ServerState : public engine::Component {
 public:
  void OnEnable() override;

  DESCRIBE(ServerState, engine::Component)
};

/// What the device can do.
struct SystemCap {
  /// Whether it can draw into every kind of picture that high-dynamic-range rendering needs.
  static bool IsSupportHDR();
};

}  // namespace Game
