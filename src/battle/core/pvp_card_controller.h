#pragma once

#include <cstdint>

#include "battle/core/battle_types.h"
#include "foundation/singleton.h"

namespace Game {

/// Why the player's hand holds still.
enum class HandLock : uint8_t {
  Answer = 1,  // the server has yet to answer a play
  Target = 2,  // a played card waits for its target
  Moves = 4,   // the cards change their places
  Offer = 8,   // others lie over it, one of which must be taken
  // With these he may still look at his cards, but carry none away:
  Hidden = 16,  // the offer, while he looks at the stage
  Turn = 32,    // it is not his turn, or it is over
};

/// The player's own cards under his finger: `Hand()`.
class PvpCardController {
 public:
  /// Whoever locks the hand frees it of his own reason. It is free when none is left.
  void Lock(HandLock why) { locks_ |= static_cast<uint8_t>(why); }
  void UnLock(HandLock why) { locks_ &= ~static_cast<uint8_t>(why); }
  /// Nothing that it waited for will come any more.
  void UnLockAll() { locks_ = 0; }
  /// No touching, zooming, dragging anew.
  bool CheckLockCardTouch() const;
  /// A drag is not followed any further.
  bool CheckLockCardDrag() const { return locks_ != 0; }

  /// The battle is decided: no more input. Never in a replay.
  bool CheckGameFinish() const;
  /// Asks the server to play it; without a target for none.
  void PlayCard(const PVP::CardPtr& card, const PVP::RolePtr& touchRole);

  /// The owner of the dragged card makes ready.
  void ShowHeroReadyAction(int roleId, int teamIndex);
  void HideAllHeroReadyAction();
  void StopDragCardAudio();

  void CheckCardPower();  // announces CardEvent::CardPowerFull, in my turn
  void HideCardPower();   // and CardPowerHide

 private:
  uint8_t locks_ = 0;      // HandLock
  int making_ready_ = -1;  // of the hero who makes ready
};

inline PvpCardController& Hand() {
  return Singleton<PvpCardController>::Ref();
}

}  // namespace Game
