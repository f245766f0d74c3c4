/*
 * Works out whether the sun should shine from the chosen lobby, the unclaimed reward and the wins,
 * and starts or ends the animation only when that answer changes.
 */
#include "arena/entry/arena_triumph.h"

#include "engine/core/object.h"
#include "engine/motion/tween.h"
#include "foundation/singleton.h"
#include "model/battles/peak_model.h"
#include "model/player/main_ui_model.h"

namespace Game {

DESCRIBED(ArenaTriumph)

void ArenaTriumph::Refresh() {
  constexpr int kAllWins = 7;
  constexpr float kSeconds = 0.5f, kTurn = 60;
  const PeakModel& peak = Singleton<PeakModel>::Ref();
  const bool shines = Singleton<MainUIModel>::Ref().CurrentSelectLobby == MainUIModel::PVPType::Arena &&
                      peak.State() == PeakModel::PrePeakState::RewardUnclaimed &&
                      peak.GetWinNum() >= kAllWins;
  // Several events lead here; without this check each would restart the sunrise.
  if (shines == Sun->ActiveSelf()) return;
  Sun->SetActive(shines);
  Scraps->SetActive(shines);
  // The turning has no end of its own, so it must be killed when the sun is hidden.
  engine::KillTweens(*Sun);
  if (!shines) return;
  Sun->SetLocalScale(0.2f);
  engine::ScaleTo(*Sun, 1, kSeconds).SetEase(engine::Ease::OutBack);
  Sun->SetLocalEuler({0, 0, 0});
  // Each loop turns 120 degrees in 60 seconds, two degrees a second.
  engine::RotateLocalTo(*Sun, {0, 0, 120}, kTurn).SetEase(engine::Ease::Linear).SetLoops(-1);
}

}  // namespace Game
