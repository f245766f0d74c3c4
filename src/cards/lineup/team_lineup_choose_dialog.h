/*
 * Declares the screen for choosing the lineup in use, with the typed keys by which its opener
 * passes the kind of visit, two callbacks and a title. The controller puts them into a Bundle and
 * OnEnter takes them out again. After that the screen lives on bus events, which make it redraw
 * from the model.
 */
#pragma once

#include <string>
#include <vector>

#include "cards/lineup/team_lineup_button.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "model/battles/arena_events.h"
#include "model/cards/card_events.h"
#include "model/people/social_events.h"
#include "net/connection_events.h"
#include "ui/stack/titled_layer.h"
#include "ui/tiles/lineup_board.h"

namespace Game {

/// Who goes on stage? The current lineup, and tabs to put another one in use, which is saved at once. Opened
/// by TeamLineupController::ShowTeamLineupChooseDialog.
class TeamLineupChooseDialog : public TitledLayer {
 public:
  using ChooseType = TeamLineupModel::TeamLineupChooseType;
  // Holds a ChooseType as int; the controller and OnEnter cast it.
  static constexpr Extra<int> kEnterType{"enterType"};
  // Left empty when nobody is to fight: then BtnFight gives way to BtnEditHere.
  static constexpr Extra<Action> kAction{"action"};
  static constexpr Extra<Action> kCancel{"cancel"};
  // Read for the title of a TrialLevel visit; the other types have texts of their own.
  static constexpr Extra<std::string> kTitileName{"titileName"};

  void OnEnter(const IntentPtr& intent) override;
  void OnResume() override;
  void OnExit() override;
  void Start() override;
  std::string TopBarTitle() override;
  bool OnViewWillDismiss() override;

  void OnClickSwitchTeam(int index);
  void OnClickLeftChoose() { Turn(-1); }
  void OnClickRightChoose() { Turn(1); }
  void OnClickFight();
  void OnClickEditCard();
  void OnClickSkinEdit();
  void OnClickEditTeamLineupName();

 private:
  // A negative step goes left, any other right; both ends wrap around.
  void Turn(int step);
  void Refresh();
  void ShowCards();
  void OnFriendFight(FriendModel::EnumFriendMode mode, FriendModel::EnumFriendFight step);

  ChooseType titleType_{};
  Action action_, cancelAction_;
  std::string titileName_;
  // Id of the lineup on the board, or -1 before the first showing and while none is in use.
  int shownLineup_ = -1;
  double clickTime_ = -1;  // of the last tap on the fight button that counted

  engine::Ref<LineupBoard> Board;
  std::vector<engine::Ref<TeamLineupButton>> Tabs;
  engine::Ref<engine::Text> TextName, TextFight, TextLocked;
  engine::Ref<engine::Object> BtnFight, BtnEditCard, BtnEditSkin, BtnEditName;
  engine::Ref<engine::Object> BtnEditHere;  // where nobody is to fight, editing is what one comes for

  // In EVENTS the handler stands before its event. Each event but kFriendFight leads to Refresh,
  // and one that changes tabs or board but is missing here would leave the screen stale until the
  // next.
  DESCRIBE(TeamLineupChooseDialog, TitledLayer,
           FIELDS(Board, Tabs, TextName, TextFight, TextLocked, BtnFight, BtnEditCard, BtnEditSkin,
                  BtnEditName, BtnEditHere),
           METHODS(OnClickSwitchTeam, OnClickLeftChoose, OnClickRightChoose, OnClickFight, OnClickEditCard,
                   OnClickSkinEdit, OnClickEditTeamLineupName),
           EVENTS(Refresh, kLineupSaved, Refresh, kLineupEdited, Refresh, kLineupChanged, Refresh,
                  kLineupSwitched, Refresh, kCardGained, Refresh, kCardUpgraded, Refresh, kSkinChanged,
                  Refresh, kReconnected, Refresh, kArenaTold, Refresh, kWarOrderPaid, OnFriendFight,
                  kFriendFight))
};

}  // namespace Game
