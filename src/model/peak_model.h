#pragma once

#include <memory>

#include "foundation/base_model.h"

namespace Protocol {
class NewPeak;
}

namespace Game {

/// The draft tournament: `Singleton<PeakModel>`.
class PeakModel : public BaseModel {
 public:
  /// What the player can do next: NewPeak.currState.
  enum class PrePeakState { None = -1, Free, NoTicket, Start, RewardUnclaimed };

  /// Always replaced whole.
  void SetNewPeak(const Protocol::NewPeak* record);
  PrePeakState State() const;

  std::shared_ptr<const Protocol::NewPeak> NewPeak;  // none: the player has no run
  int lastScore = 0;                                 // before the last battle
};

}  // namespace Game
