/*
 * Fades a widget by running a tween on shown_.
 */
#include "engine/ui/graphic.h"

#include "engine/motion/tween.h"

namespace engine {

DESCRIBED(Graphic)

void Graphic::CrossFade(float alpha, float seconds) {
  // Counted even for an instant change, so a fade still running stops writing to shown_.
  const uint32_t number = ++fades_;
  if (seconds <= 0) {
    shown_ = alpha;
    return;
  }
  ValueTo(
      *this, [this] { return shown_; },
      [this, number](float now) {
        if (number == fades_) shown_ = now;
      },
      alpha, seconds)
      .SetEase(Ease::Linear)
      .SetRealTime();
}

}  // namespace engine
