#pragma once

#include <vector>

#include "cards/lineup/team_lineup_button.h"
#include "foundation/extra.h"
#include "model/battles/arena_events.h"
#include "model/cards/lineup_events.h"
#include "net/connection_events.h"
#include "ui/stack/ui_view.h"
#include "ui/tiles/lineup_board.h"

namespace Game {

/// The lineup in use of one kind, as a part of another screen: to look at, to change for the next, and the
/// way to the editor. The screen puts the kind into "SelectPVPMods".
class UITeamLineupView : public UIView<UITeamLineupView> {
 public:
  static constexpr Extra<int> kSelectPVPMods{"SelectPVPMods"};

  static constexpr std::string_view kViewPath = "UI_Lobby_TeamLineup_View";

  void OnEnter(const BundlePtr& bundle) override;
  void OnLeave() override { Object().SetActive(false); }

  void OnClickTeamlineup();
  void OnClickSwitchTeam(int index);

 private:
  void RefreshLineup();

  int battleType_ = 0;
  std::vector<engine::Ref<TeamLineupButton>> Toggles;
  engine::Ref<LineupBoard> Board;

  DESCRIBE(UITeamLineupView, IUIView, FIELDS(Toggles, Board), METHODS(OnClickTeamlineup, OnClickSwitchTeam),
           EVENTS(RefreshLineup, kLineupEdited, RefreshLineup, kReconnected, RefreshLineup, kArenaTold))
};

}  // namespace Game
