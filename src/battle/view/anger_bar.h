#pragma once

#include "engine/core/component.h"

namespace Game {

/// What a hero's anger bar says beside its length. HeroBarMp is one.
class AngerBar : public engine::Component {
 public:
  virtual void MpTextNotFull() = 0;
  virtual void MpTextMax() = 0;    // full, but the super skill cannot be cast now
  virtual void MpTextTouch() = 0;  // full: tap me

  DESCRIBE(AngerBar, engine::Component)
};

}  // namespace Game
