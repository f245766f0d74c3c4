#pragma once

#include <algorithm>

#include "engine/core/world.h"
#include "engine/motion/timeline.h"

namespace Game {

/// A stretch of a timeline during which the whole game runs slower or faster. It ends with `EndScale`,
/// whatever stops it.
class BattleTimeScale : public engine::TimelineClip {
 public:
  float BegScale = 1, EndScale = 1;

  void OnClip(float time) override {
    const float share = std::clamp(weight * (length > 0 ? time / length : 1), 0.0f, 1.0f);
    engine::World::Get().Time.scale = BegScale + (EndScale - BegScale) * share;
  }
  void OnStop(bool played) override {
    if (played) engine::World::Get().Time.scale = EndScale;
  }
  void OnDestroy() override { engine::World::Get().Time.scale = EndScale; }

  DESCRIBE(BattleTimeScale, TimelineClip, FIELDS(BegScale, EndScale))
};

}  // namespace Game
