/*
 * Shows as many stones as the larger of the two numbers, within those that exist, and lights the
 * first of them.
 */
#include "battle/control/mana_pips.h"

#include <algorithm>

namespace Game {

DESCRIBED(ManaPips)

void ManaPips::Show(int now, int max) {
  const int shown = std::clamp(std::max(now, max), 0, static_cast<int>(Pip.size()));
  // With stones 20 wide, ten of them stand (130 - 20) / 9, about 12, apart instead of 20.
  const float apart = shown > 1 ? std::min(step, (span - Pip[0]->Object().Size().x) / (shown - 1)) : 0;
  for (int i = 0; i < static_cast<int>(Pip.size()); ++i) {
    engine::Image* pip = Pip[i].Get();
    if (!pip) continue;
    pip->Object().SetActive(i < shown);
    pip->sprite = i < now ? lit : spent;
    pip->Object().SetAnchoredPosition({apart * i, pip->Object().AnchoredPosition().y});
  }
}

}  // namespace Game
