/*
 * Lists the places for lineups and lets the player fill a free one or rename the one in use.
 * CreateList compares each place with the model and passes it a status, by which the item shows
 * its parts. A tap on a free place first saves the current lineup, and the new one is made when
 * the answer has come. Items close the dialog by its layer type, as they are components within it
 * and not layers.
 */
#include "cards/lineup/team_lineup_create_dialog.h"

#include "cards/lineup/team_lineup_controller.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "ui/parts/picture.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(TeamLineupAddNewItem)
DESCRIBED(TeamLineupCreateDialog)

namespace {

const ShotOf kTeamLineupCreateShot("UI_Lobby_CreateTeamLineupDialog_Prefab",
                                   [] { TeamLineupController::ShowTeamLineupCreateDialog(); });

void CloseDialog() {
  LayerManager::Close(LayerType::UI_Lobby_TeamLineupCreateDialog_Prefab);
}

}  // namespace

void TeamLineupAddNewItem::Init(int teamLineupIndex, CreateTeamLineupStatus status) {
  teamLineupIndex_ = teamLineupIndex;
  // Comes before the lookup, since a free place has no lineup and returns early but still needs
  // its look.
  InitWithStatus(status);
  const TeamLineupModel::Lineup lineup = TeamLineups().Get(TeamLineupModel::kOrdinary, teamLineupIndex);
  if (!lineup) return;
  TextName->SetText(lineup->name.empty() ? LanguageMgr::LanguageUI("UI_TeamLineup_MyCardName")
                                         : lineup->name);
  TextMp->SetText(std::to_string(TeamLineups().GetTotalTeamLineupMp(lineup.get())));
  // Runs over the pictures, not the members, so that surplus ones are emptied: with three heads
  // and two members the third gets "". A uid that is unknown or belongs to no hero ends the same
  // way.
  for (size_t i = 0; i < Heads.size(); ++i) {
    const auto hero = i < lineup->teamLineupMembers.size()
                          ? std::dynamic_pointer_cast<const HeroCard>(Singleton<CardModel>::Ref().Get(
                                std::string_view(lineup->teamLineupMembers[i].roleUid)))
                          : nullptr;
    SetPicture(Heads[i], hero ? HeadOf(hero->cfg->GetBattleLifeIcon(hero->activeSkinID)) : "");
  }
}

void TeamLineupAddNewItem::InitWithStatus(CreateTeamLineupStatus status) {
  TranAddNew->SetActive(status == CreateTeamLineupStatus::New);
  TranEdit->SetActive(status != CreateTeamLineupStatus::New);
  ImgIdle->SetActive(status == CreateTeamLineupStatus::Idle);
  // Renaming is offered just for the lineup in use.
  for (const auto& part : {ImgEdit, BtnReName}) part->SetActive(status == CreateTeamLineupStatus::Edit);
}

void TeamLineupAddNewItem::OnClickAddNew() {
  std::string why;
  // The current lineup is about to be saved, so it has to be in order. If not, the dialog makes
  // way for the alert and no new lineup is made.
  if (!TeamLineups().CheckTeamLineup(why)) {
    CloseDialog();
    return TeamLineupController::ShowTeamLineupALert(why, {}, {});
  }
  // The old lineup is saved before the new one takes over, or its unsaved changes would be left
  // behind. The callback keeps its own copy of the place's number.
  Singleton<TeamLineupController>::Ref().OnReq1201(
      *TeamLineups().GetCurTeamLineup(),
      {this, [index = teamLineupIndex_] {
         TeamLineups().UpdateTeamLineup(TeamLineups().CreateDefaultTeamLineup(index));
         CloseDialog();
         MessageCenter::DispatchMessage(kLineupChanged);
       }});
}

void TeamLineupAddNewItem::OnClickReName() {
  // Copied first, because closing the dialog may take this item with it.
  const int index = teamLineupIndex_;
  CloseDialog();
  TeamLineupController::ShowTeamLineupReNameDialog(index);
}

void TeamLineupCreateDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  CreateList();
}

void TeamLineupCreateDialog::CreateList() {
  using enum TeamLineupAddNewItem::CreateTeamLineupStatus;
  const TeamLineupModel::Lineup current = TeamLineups().GetCurTeamLineup();
  // Places beyond the configured number are hidden but still filled: with six in the prefab and a
  // limit of 4, places 0 to 3 are seen.
  const int most = LoadConfigMgr::GetGlobalInt("maxTeamLineupNum");
  for (int i = 0; i < std::ssize(PanelList); ++i) {
    TeamLineupAddNewItem& place = *PanelList[static_cast<size_t>(i)];
    place.Object().SetActive(i < most);
    const TeamLineupModel::Lineup lineup = TeamLineups().Get(TeamLineupModel::kOrdinary, i);
    // The model hands out the same pointer for the current lineup, so comparing pointers is enough
    // to find it.
    place.Init(i, !lineup ? New : lineup == current ? Edit : Idle);
  }
}

}  // namespace Game
