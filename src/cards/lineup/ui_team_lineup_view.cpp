/*
 * Shows the lineup in use for one battle type, with tabs to switch to another. OnEnter sets the
 * battle type, by which the tabs then look up lineups and the editor is opened; RefreshLineup
 * redraws tabs and board from the model.
 */
#include "cards/lineup/ui_team_lineup_view.h"

#include "cards/lineup/team_lineup_controller.h"
#include "foundation/audio_mgr.h"
#include "foundation/singleton.h"
#include "model/player/teacher.h"

namespace Game {

DESCRIBED(UITeamLineupView)

void UITeamLineupView::OnEnter(const BundlePtr& bundle) {
  battleType_ = bundle ? bundle->Get(kSelectPVPMods) : 0;
  // Must come before the redraw, which shows whatever lineup the model calls current.
  TeamLineups().SwitchTeamLineupByBattleType(battleType_);
  TeamLineups().ResetCurTeamLineup();
  RefreshLineup();
  Object().SetActive(true);
}

void UITeamLineupView::RefreshLineup() {
  for (const auto& tab : Toggles) tab->RefreshUI();
  const TeamLineupModel::Lineup lineup = TeamLineups().GetCurTeamLineup();
  Board->Show(lineup ? ShownLineup(*lineup) : ShownLineup());
}

void UITeamLineupView::OnClickSwitchTeam(int index) {
  for (const auto& tab : Toggles) tab->RefreshUI();  // the tab changes when the lineup has
  // A missing lineup, or the one already current, causes neither sound nor request.
  const TeamLineupModel::Lineup lineup = TeamLineups().Get(battleType_, index);
  if (!lineup || lineup == TeamLineups().GetCurTeamLineup()) return;
  AudioMgr::PlayEffect("Btn001");
  Singleton<TeamLineupController>::Ref().OnReq1201(*lineup, {this, [this] { RefreshLineup(); }});
}

void UITeamLineupView::OnClickTeamlineup() {
  Teacher::Get().CloseHint(true);
  TeamLineupController::ShowTeamLineupMainLayer(battleType_, "");
}

}  // namespace Game
