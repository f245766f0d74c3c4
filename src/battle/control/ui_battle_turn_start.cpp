#include "battle/control/ui_battle_turn_start.h"

#include "battle/core/pvp_scene_model.h"

namespace Game {

DESCRIBED(UIBattleTurnStart)
DESCRIBED(UIBattleTurnAnim)

void UIBattleTurnStart::ShowTiredRound() {
  const std::string notice = Battle().GetTiredRoundInfo();
  TiredRound->SetActive(!notice.empty());
  TextTiredRound->SetText(notice);
}

}  // namespace Game
