#pragma once

#include "ui/parts/common_red_point.h"

namespace Game {

/// Puts the badges on the screens: `Singleton<RedPointController>`.
class RedPointController {
 public:
  /// On `redPointTran`, once. Number 0 hides it. `effect` shows and hides with a new badge; one that is there
  /// keeps its own.
  static void CreateRedPoint(engine::Object* redPointTran, RedPointType ty, int redPointNum,
                             engine::Object* effect = nullptr);
};

}  // namespace Game
