#pragma once

#include <functional>

#include "battle/core/battle_types.h"

namespace Game {

/// The opening hands, and the choice which cards to exchange: `Singleton<PvpInitCardController>`.
class PvpInitCardController {
 public:
  bool SelectCardFinish = false;  // the player has confirmed

  /// Deals them and opens the dialog, once the battle's layers stand. False when a side has none.
  bool InitCards();
  bool InitCardWithTeam(PVP::TeamType side);
  void InitCardWithTeamForTV(PVP::TeamType side);  // queues them only
  void CallShowMaskDialog();
  void ShowMaskDialog();
  void CloseMaskDialog();
  void ShowHardBattleDialog(std::function<void()> action);

  bool JudgeCardWithTeam(PVP::TeamType side) const;
  bool CheckInitSelectCard() const;        // the choice still runs
  bool CheckInitSelectCardFinish() const;  // the server has already settled it
  void ResetCardEventType(PVP::TeamType side);
  void ResetAllCardEventType();
  /// The choice is over.
  void ClearInitCard();
  void Clear() { SelectCardFinish = false; }
};

}  // namespace Game
