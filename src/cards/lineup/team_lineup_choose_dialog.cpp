/*
 * Runs the screen on which the player puts one of his ordinary lineups in use and then goes on
 * with it. OnEnter unpacks the kind of visit and the callbacks from the intent, sets buttons and
 * board taps by them, and Refresh draws the rest from the model. A tap on a tab or an arrow sends
 * a save request and leaves the current lineup as it is; once the answer has changed the model, a
 * bus event leads back to Refresh. The dialog itself remembers just the id it showed last, to tell
 * a change of lineup from a change within one.
 */
#include "cards/lineup/team_lineup_choose_dialog.h"

#include <algorithm>

#include "cards/card_controller.h"
#include "cards/collecting_controller.h"
#include "cards/lineup/team_lineup_controller.h"
#include "cards/lineup/ui_team_lineup_talent.h"
#include "engine/core/world.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "model/cards/collection_cards.h"
#include "model/player/reports.h"
#include "model/player/teacher.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(TeamLineupChooseDialog)

namespace {

using ChooseType = TeamLineupChooseDialog::ChooseType;

// The empty lambda still makes a non-null action, so this shot shows BtnFight and BtnEditCard, not
// BtnEditHere.
const ShotOf kTeamLineupChooseShot("UI_Lobby_ChooseLineUp_Prefab", [] {
  TeamLineupController::ShowTeamLineupChooseDialog(ChooseType::PreGroup, [] {});
});

void TellThatHeChooses() {
  ReportDoing(Constant::EnumGameModelType::ChangeLineup);
}

void ShowDetails(CommonCardBase& tile) {
  CardController::ShowCardDetailInfoLayer(tile.GetBaseCard());
}
void ShowTalents(CommonCardBase& tile) {
  // Talents belong to heroes; for equipment and items a tap does the same as a long press.
  if (tile.GetBaseCard()->ty != CardItemType::HeroCard) return ShowDetails(tile);
  UITeamLineupTalent::ShowTalentDialog(tile.GetBaseCard());
}
void TellItIsFixed(CommonCardBase&) {
  ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_TeamLineup_Tips"));
}

}  // namespace

// ---- Opening and closing ----

void TeamLineupChooseDialog::OnEnter(const IntentPtr& intent) {
  const Bundle& extras = intent->Extras();
  // TopBarTitle reads titleType_ and titileName_, so both are filled before the base class gets to
  // run.
  titleType_ = static_cast<ChooseType>(extras.Get(kEnterType));
  action_ = extras.Get(kAction);
  cancelAction_ = extras.Get(kCancel);
  titileName_ = extras.Get(kTitileName);
  TitledLayer::OnEnter(intent);
  TellThatHeChooses();
  // A tournament may have left its own one current.
  if (const auto current = TeamLineups().GetCurTeamLineup();
      !current || current->itype != TeamLineupModel::kOrdinary)
    TeamLineups().SwitchTeamLineupByBattleType(TeamLineupModel::kOrdinary);

  const bool isExchange = titleType_ == ChooseType::Exchange;
  // Whether there is an action decides between the fight pair and BtnEditHere, and Exchange takes
  // all editing away. PreGroup without an action shows BtnEditHere alone of the three; Exchange
  // with an action shows BtnFight alone.
  BtnFight->SetActive(action_ != nullptr);
  TextFight->SetText(LanguageMgr::LanguageUI("UI_TeamLineup_Fight"));
  BtnEditCard->SetActive(action_ && !isExchange);
  BtnEditHere->SetActive(!action_ && !isExchange);
  for (const auto& button : {BtnEditSkin, BtnEditName}) button->SetActive(!isExchange);
  for (const auto& tab : Tabs) tab->SetBattleType(titleType_);
  Board->on_tap = isExchange ? TellItIsFixed : ShowTalents;
  Board->on_hold = isExchange ? TellItIsFixed : ShowDetails;
  Refresh();
}

std::string TeamLineupChooseDialog::TopBarTitle() {
  switch (titleType_) {
    case ChooseType::PreGroup:
      return LanguageMgr::LanguageUI("UI_TeamLineup_PreGroup");
    case ChooseType::Peak:
      return LanguageMgr::LanguageUI("UI_TeamLineup_Peak");
    case ChooseType::Collect:
      return LanguageMgr::LanguageUI("UI_TeamLineup_Collect");
    case ChooseType::Exchange:
      return LanguageMgr::LanguageUI("UI_TeamLineup_Exchange");
    case ChooseType::TrialLevel:
      return titileName_;
  }
  return {};
}

void TeamLineupChooseDialog::Start() {
  // The war order has ended while one of its lineups was in use.
  const TeamLineupModel::Lineup current = TeamLineups().GetCurTeamLineup();
  // Lineup 0 takes over from a locked one. The switch goes through the server like a tap on the
  // tab, so the old lineup stays current until the answer has come.
  for (const auto& tab : Tabs)
    if (current && tab->BtnIndex == current->id && tab->IsLocked()) OnClickSwitchTeam(0);
  if (titleType_ != ChooseType::Exchange) Teacher::Get().Explain(TutorialType::EditLineup);
}

void TeamLineupChooseDialog::OnResume() {
  TitledLayer::OnResume();
  // A negative time means that no tap has counted yet: after a return to this screen the first tap
  // on the fight button works at once.
  clickTime_ = -1;
  TellThatHeChooses();
}

void TeamLineupChooseDialog::OnExit() {
  TitledLayer::OnExit();
  // Lets go of whatever the callbacks have captured.
  action_ = cancelAction_ = {};
}

bool TeamLineupChooseDialog::OnViewWillDismiss() {
  Teacher::Get().CloseHint(false);
  // The callback may close this layer, and OnExit empties cancelAction_. The copy keeps the
  // running function alive until it returns.
  const Action cancel = cancelAction_;
  if (cancel)
    cancel();  // whoever asked closes it
  else
    CloseSelf();
  return true;
}

void TeamLineupChooseDialog::OnFriendFight(FriendModel::EnumFriendMode, FriendModel::EnumFriendFight step) {
  using enum FriendModel::EnumFriendFight;
  // During an exchange another player is involved, so his steps can end this screen; on other
  // visits they are ignored. MatchEnd closes without a text, and steps not named below leave the
  // screen open.
  if (titleType_ != ChooseType::Exchange) return;
  if (step == Refuse) ToastManage::MakeUIText(LanguageMgr::LanguageUI("friend_49"));
  if (step == Cancel) ToastManage::MakeUIText(LanguageMgr::LanguageUI("friend_42"));
  if (step == TimeOver) ToastManage::MakeUIText(LanguageMgr::LanguageUI("duel_time_over"));
  if (step == Refuse || step == Cancel || step == TimeOver || step == MatchEnd) CloseSelf();
}

// ---- What it shows ----

void TeamLineupChooseDialog::Refresh() {
  for (const auto& tab : Tabs) tab->RefreshUI();
  TextLocked->Object().SetActive(std::ranges::any_of(Tabs, [](const auto& tab) { return tab->IsLocked(); }));
  const TeamLineupModel::Lineup lineup = TeamLineups().GetCurTeamLineup();
  const bool isNamed = lineup && !lineup->name.empty();
  TextName->SetText(isNamed ? lineup->name : LanguageMgr::LanguageUI("UI_TeamLineup_MyCardName"));
  ShowCards();
}

void TeamLineupChooseDialog::ShowCards() {
  const TeamLineupModel::Lineup lineup = TeamLineups().GetCurTeamLineup();
  // Cards turn one by one when another lineup takes the place of a shown one. From 2 to 3 they
  // turn; a second refresh with 3, an edit within 3 or the very first showing (-1) is drawn at
  // once.
  const bool turns = lineup && shownLineup_ >= 0 && lineup->id != shownLineup_;
  shownLineup_ = lineup ? lineup->id : -1;
  Board->Show(lineup ? ShownLineup(*lineup) : ShownLineup(),
              turns ? LineupBoard::Change::CardByCard : LineupBoard::Change::AtOnce);
}

// ---- Choosing ----

void TeamLineupChooseDialog::OnClickSwitchTeam(int index) {
  Refresh();  // the tab changes when the lineup has
  const TeamLineupModel::Lineup lineup = TeamLineups().Get(TeamLineupModel::kOrdinary, index);
  // Pointers are compared, not contents: a tap on the lineup in use ends here without a sound or a
  // request.
  if (!lineup || lineup == TeamLineups().GetCurTeamLineup()) return;
  AudioMgr::PlayEffect("Btn001");
  for (const auto& tab : Tabs)
    if (tab->BtnIndex == index) tab->TeamLineupButtonRedPoint();
  // Else he would fight with another one than he sees.
  if (std::string why; !TeamLineups().CheckTeamLineup(why, lineup.get())) return ToastManage::MakeUIText(why);
  // No reply action is needed: the answer updates the model and dispatches kLineupSaved, which
  // calls Refresh.
  Singleton<TeamLineupController>::Ref().OnReq1201(*lineup);
}

void TeamLineupChooseDialog::Turn(int step) {
  constexpr int kCount = TeamLineupModel::LineUpIndex6;  // the others have only their tabs
  const TeamLineupModel::Lineup current = TeamLineups().GetCurTeamLineup();
  // Both ends wrap around: from 0 a step of -1 gives -1 and so kCount - 1, and from kCount - 1 a
  // step of 1 gives kCount and so 0. Without a current lineup it counts from 0.
  const int next = (current ? current->id : 0) + step;
  if (step < 0)
    OnClickSwitchTeam(next < 0 ? kCount - 1 : next);
  else
    OnClickSwitchTeam(next >= kCount ? 0 : next);
}

void TeamLineupChooseDialog::OnClickFight() {
  constexpr double kGuard = 1;  // seconds between two taps that count
  const double now = engine::World::Get().Time.real_now;
  // If a tap counted at 10.0, those at 10.8 and 11.0 are dropped and one at 11.2 counts. Dropped
  // taps don't move clickTime_, so steady tapping can't block the button for good.
  if (clickTime_ >= 0 && now - clickTime_ <= kGuard) return;
  clickTime_ = now;
  // Called through a copy, since the action may close this dialog and OnExit would empty action_
  // while it runs.
  if (const Action fight = action_) fight();
  Singleton<ResourceAnimController>::Ref().Clear();
  Teacher::Get().CloseHint(true);
}

void TeamLineupChooseDialog::OnClickEditCard() {
  Teacher::Get().CloseHint(false);
  // The shown text goes along as title, so an unnamed lineup hands over the default name.
  TeamLineupController::ShowTeamLineupMainLayer(TeamLineupModel::kOrdinary, TextName->text);
}

void TeamLineupChooseDialog::OnClickSkinEdit() {
  CollectingController::ShowMyCollectingLayer();
}

void TeamLineupChooseDialog::OnClickEditTeamLineupName() {
  if (const auto lineup = TeamLineups().GetCurTeamLineup())
    TeamLineupController::ShowTeamLineupReNameDialog(lineup->id);
}

}  // namespace Game
