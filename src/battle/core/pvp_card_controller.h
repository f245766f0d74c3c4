#pragma once

#include "battle/core/battle_types.h"

namespace Game {

/// The player's own cards under his finger: `Singleton<PvpCardController>`. The two locks are plain switches:
/// the last one to set them wins, and they outlive a battle.
class PvpCardController {
 public:
  // No touching, zooming, dragging anew.
  void LockTouchCard();
  void UnLockTouchCard();
  bool CheckLockCardTouch() const;
  // A drag is not followed any further.
  void LockTouchDrag();
  void UnLockTouchDrag();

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
  int making_ready_ = -1;  // of the hero who makes ready
};

}  // namespace Game
