/*
 * Writes the title of a turn's announcement and its notice of tiring, reading both afresh from the
 * battle model whenever the announcement is enabled.
 */
#include "battle/control/ui_battle_turn_start.h"

#include "battle/core/pvp_scene_model.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/player/player_model.h"

namespace Game {

DESCRIBED(UIBattleTurnStart)
DESCRIBED(UIBattleTurnAnim)

void UIBattleTurnStart::ShowWhoseTurn() {
  const bool mine = Battle().CheckTurnMe();
  const PVP::TeamPtr team = mine ? Battle().GetMyTeam() : Battle().GetOtherTeam();
  // A spectator who follows his own account reads "mine" or "theirs" like a player; only one who
  // follows somebody else gets the team's name.
  const bool watches_another =
      Battle().IsSpectator() && Battle().WatcherUserID != Singleton<PlayerModel>::Ref().AccountInfo.userId;
  Title->SetText(watches_another && team
                     ? Format(LanguageMgr::LanguageUI("battle_turn_watched"), team->LangNickName())
                     : LanguageMgr::LanguageUI(mine ? "battle_turn_mine" : "battle_turn_theirs"));
}

void UIBattleTurnStart::ShowTiredRound() {
  if (!TiredRound) return;
  const std::string notice = Battle().GetTiredRoundInfo();
  TiredRound->SetActive(!notice.empty());
  TextTiredRound->SetText(notice);
}

}  // namespace Game
