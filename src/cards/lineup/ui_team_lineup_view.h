#pragma once

#include <vector>

#include "cards/lineup/team_lineup_button.h"
#include "model/lineup_events.h"
#include "ui/stack/ui_view.h"
#include "ui/tiles/common_card_simple.h"

namespace Game {

/// The lineup in use of one kind, as a part of another screen: to look at, to change for the next, and the
/// way to the editor. The screen puts the kind into "SelectPVPMods".
class UITeamLineupView : public UIView<UITeamLineupView> {
 public:
  static constexpr std::string_view kViewPath = "UI_Lobby_TeamLineup_View";

  void OnEnter(const BundlePtr& bundle) override;
  void OnLeave() override { Object().SetActive(false); }
  void OnDestroy() override { Clear(); }

  void OnClickTeamlineup();
  void OnClickSwitchTeam(int index);

 private:
  using Places = std::vector<engine::Ref<engine::Object>>;

  void RefreshLineup();
  void Clear();
  CommonCardSimple* AddTile(engine::Object& place);

  int battleType_ = 0;
  std::vector<engine::Ref<CommonCardSimple>> tiles_;
  std::vector<engine::Ref<TeamLineupButton>> Toggles;
  Places PanelItems, PanelHeros, PanelEquips;

  DESCRIBE(UITeamLineupView, IUIView, FIELDS(Toggles, PanelItems, PanelHeros, PanelEquips),
           METHODS(OnClickTeamlineup, OnClickSwitchTeam),
           EVENTS(RefreshLineup, kLineupEdited, RefreshLineup, "BattleReconnectController.ReconnectEvent",
                  RefreshLineup, "Rsp1441"))
};

}  // namespace Game
