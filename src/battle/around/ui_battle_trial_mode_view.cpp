/*
 * Runs the menu of a trial battle, from which the player moves the hero among the places or
 * chooses cards and a talent. OnPlayMyTurnAnimEvent reads the places, enables the buttons and sets
 * the arrows; the end of the turn, a reconnect and a rebuild disable the buttons. roleuidArr_
 * holds the heroes by place and posIndex_ the place of roleuid_. A move changes both at once and
 * sends the order, and OnHeroPositionChangedEvent later takes over the order it is given.
 */
#include "battle/around/ui_battle_trial_mode_view.h"

#include <algorithm>

#include "battle/around/sample_battle.h"
#include "battle/around/ui_battle_trial_mode_custom_items_layer.h"
#include "battle/core/battle_state.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/role.h"
#include "battle/core/team.h"
#include "battle/perform/pvp_fight_root.h"
#include "battle/perform/pvp_scene.h"
#include "config/hero_tables.h"
#include "engine/core/world.h"
#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "model/cards/collecting_items.h"
#include "model/cards/talent_model.h"
#include "ui/dialogs/collection_extras.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UIBattleTrialModeView)

namespace {

// Names the timer, so that CancelInvoke can find it.
constexpr const char* kHide = "hide the arrows";

// The turn event is what places the arrows, so it is sent before OnMovePositionClicked shows them.
const ShotOf kBattleTrialModeViewShot("UI_Battle_TrialMode_View", [] {
  BeginSampleBattle();
  Battle().battleType = PVP::BattleType::Trial;
  if (PvpScene* scene = PvpScene::Instance()) scene->fightRoot->Get<PvpFightRoot>()->Init();
  Net().ShowPvpControlUILayer();
  engine::World::Get().Step(1 / 60.f);
  ShowSampleHands();
  engine::World::Get().Step(1 / 60.f);
  MessageCenter::DispatchMessage(PvpSceneController::PlayMyTurnAnimEvent);
  if (auto* view = engine::World::Get().FindComponent<UIBattleTrialModeView>()) view->OnMovePositionClicked();
});

}  // namespace

// The menu starts open but disabled, and OnPlayMyTurnAnimEvent enables it.
void UIBattleTrialModeView::Awake() {
  ReadPlaces();
  PopOut(true);
  Enable(false);
  ShowIndicator(false);
}

void UIBattleTrialModeView::ReadPlaces() {
  const PVP::TeamPtr team = Battle().GetMyTeam();
  // With any other number of heroes nothing is read, and as long as roleuid_ is empty a move does
  // nothing.
  if (team && team->Roles.size() == MAX_HERO_POSITIONS) {
    for (const PVP::RolePtr& role : team->Roles)
      if (role->Pos >= 0 && role->Pos < MAX_HERO_POSITIONS)
        roleuidArr_[static_cast<size_t>(role->Pos)] = role->UID;
    // Without a selectable hero, the first of the team is the one that moves.
    const PVP::RolePtr hero = TrialHero() ? TrialHero() : team->Roles.front();
    roleuid_ = hero->UID;
    // Kept in range, because OnMovePosition uses it as an index.
    posIndex_ = std::clamp(hero->Pos, 0, MAX_HERO_POSITIONS - 1);
  }
}

PVP::RolePtr UIBattleTrialModeView::TrialHero() const {
  if (const PVP::TeamPtr team = Battle().GetMyTeam())
    for (const PVP::RolePtr& role : team->Roles)
      if (role->Cfg && role->Cfg->selectable == 1) return role;
  return nullptr;
}

// ---------------------------------------------------------------- the menu

void UIBattleTrialModeView::PopOut(bool popOut) {
  // Closing the menu takes the arrows with it; opening it does not bring them back.
  popOut_ = popOut;
  MenuItems->SetActive(popOut);
  if (!popOut) ShowIndicator(false);
}

void UIBattleTrialModeView::Enable(bool enable) {
  for (const auto& button : MenuButtons)
    if (button) button->interactable = enable;  // its style knows how it looks then
  for (const auto& caption : MenuButtonTxts)
    if (caption) caption->color = enable ? NormalColor : GrayColor;
}

void UIBattleTrialModeView::OnMenuClicked() {
  PopOut(!popOut_);
}

void UIBattleTrialModeView::OnResetClicked() {
  Net().Req1504();
}

void UIBattleTrialModeView::OnCustomItemClicked(int kind) {
  LayerManager::ShowLayer(LayerType::UIBattleTrialModeCustomItems, LayerKind::PopUpTapOutside,
                          Bundle().Put(UIBattleTrialModeCustomItemsLayer::FilterTypeKey, kind));
}

void UIBattleTrialModeView::OnCustomTalentClicked() {
  const PVP::RolePtr hero = TrialHero();
  const CardModel::Card card = hero ? Singleton<CardModel>::Ref().GetBaseCard(hero->Id) : nullptr;
  if (!card) return;
  // Handed to the talent layer as its use action; a choice that is not a talent is ignored.
  // Closing the layer is left to the callback given to Req1507 and does not happen at the choice
  // itself.
  const CollectingAction use = [](const CollectingItemPtr& chosen) {
    const auto talent = std::dynamic_pointer_cast<TalentItem>(chosen);
    if (!talent) return;
    Net().Req1507(talent->ID, talent->HeroID,
                  [] { LayerManager::Close(LayerType::UI_Common_Hero_Talent_Layer); });
  };
  LayerManager::ShowLayer(
      LayerType::UI_Common_Hero_Talent_Layer, LayerKind::PopUpTapOutside,
      Bundle()
          .Put(CollectionExtra::kCard, card)
          .Put(CollectionExtra::kUse, use)
          .Put(CollectionExtra::kIsTrial, true)
          .Put(CollectionExtra::kTalentsFor, static_cast<int>(TalentModel::TelentUIType::Trial)));
}

// ---------------------------------------------------------------- places

void UIBattleTrialModeView::ShowIndicator(bool show) {
  if (HeroPositionIndicator) HeroPositionIndicator->SetActive(show);
  // An earlier timer is dropped first, or it would hide arrows that have just been shown again.
  // Each showing thus gets its full time.
  CancelInvoke(kHide);
  if (show) Invoke(kHide, HERO_POSITION_INDICATOR_DURATION_TIME, 0, [this] { ShowIndicator(false); });
}

void UIBattleTrialModeView::OnMovePositionClicked() {
  ShowIndicator(true);
}

// Takes a point 1 up from the stand's target, through the scene camera to the screen and from
// there into the indicator's own space. HeroPositionIndicator must exist, which the caller checks.
// If no hero stands at the place, the arrow stays where it was.
void UIBattleTrialModeView::PlaceArrow(const engine::Ref<engine::Object>& arrow, int place,
                                       float direction) const {
  const PVP::TeamPtr team = Battle().GetMyTeam();
  if (!team) return;
  const auto role = std::ranges::find(team->Roles, place, &PVP::Role::Pos);
  const HeroPos* stand = role == team->Roles.end() ? nullptr : (*role)->heroPos.Get();
  const PvpScene* scene = PvpScene::Instance();
  if (!arrow || !stand || !stand->Target || !scene) return;
  const engine::Vec3 screen = scene->SceneCamera->WorldToScreen(stand->Target->LocalToWorld({0, 1, 0}));
  // A direction of -1 mirrors the sideways offset, so 30 becomes -30, while the height stays the
  // same.
  if (const auto point =
          engine::ScreenToLocal(*HeroPositionIndicator, engine::Vec2(screen), scene->UICamera.Get()))
    arrow->SetLocalPosition({*point + engine::Vec2(Offset.x * direction, Offset.y), 0});
}

void UIBattleTrialModeView::OnMovePosition(int direction) {
  if (roleuid_.empty()) return;
  // Wraps round: from place 0 a step of -1 gives the last place. Without the added
  // MAX_HERO_POSITIONS the remainder would be -1, which is no index.
  const int next = (posIndex_ + direction + MAX_HERO_POSITIONS) % MAX_HERO_POSITIONS;
  // Two heroes change places and the others stay. With three places holding a, b, c and the hero a
  // at 0, a step of -1 gives c, b, a.
  std::swap(roleuidArr_[static_cast<size_t>(posIndex_)], roleuidArr_[static_cast<size_t>(next)]);
  posIndex_ = next;  // a second move may come before the answer
  Net().Req1506({roleuidArr_.begin(), roleuidArr_.end()});
  // Starts the time of the arrows anew, so they stay through a series of moves.
  ShowIndicator(true);
  Net().StopAllHeroChatTips();
}

void UIBattleTrialModeView::OnHeroPositionChangedEvent(const std::vector<std::string>& roleuids) {
  // An order of another length is ignored, so the copy below fills the array exactly.
  if (roleuids.size() != MAX_HERO_POSITIONS || roleuid_.empty()) return;
  std::ranges::copy(roleuids, roleuidArr_.begin());
  // If the hero is not in the new order, the old index stays.
  if (const auto found = std::ranges::find(roleuidArr_, roleuid_); found != roleuidArr_.end())
    posIndex_ = static_cast<int>(found - roleuidArr_.begin());
  PvpScene* scene = PvpScene::Instance();
  if (auto* heroes = scene && scene->fightRoot ? scene->fightRoot->Get<PvpFightRoot>() : nullptr)
    heroes->MovePosition(roleuids);
  if (const PVP::TeamPtr team = Battle().GetMyTeam())
    for (const PVP::RolePtr& role : team->Roles)
      for (const PVP::StatePtr& state : role->Buffs) {
        PvpBuffController::CreateStateEffect4Role(state);
        PvpBuffController::CreateStateEffect4CardOfRole(state);
      }
  Singleton<PvpNCardController>::Ref().JustSortCard(PVP::TeamType::My);  // cards lie in the heroes' order
}

// ---------------------------------------------------------------- the battle's course

void UIBattleTrialModeView::OnPlayMyTurnAnimEvent() {
  ReadPlaces();  // a move at the very end of the last turn was refused
  Enable(true);
  if (!HeroPositionIndicator || roleuid_.empty()) return;
  // RightArrow goes to place 0 and LeftArrow to the last place, with opposite sideways offsets.
  PlaceArrow(RightArrow, 0, 1);
  PlaceArrow(LeftArrow, MAX_HERO_POSITIONS - 1, -1);
}

// This only locks the menu. When the turn is the player's own, the buttons wait for
// OnPlayMyTurnAnimEvent.
void UIBattleTrialModeView::OnTurnEvent() {
  if (!Battle().CheckTurnMe()) OnClickEndTurnEvent();
}

void UIBattleTrialModeView::OnClickEndTurnEvent() {
  // The menu stays popped out if it was; its buttons and the arrows are what goes.
  Enable(false);
  ShowIndicator(false);
}

/// Whose turn it is now comes only after this.
void UIBattleTrialModeView::OnReconnectEvent() {
  OnClickEndTurnEvent();
}

void UIBattleTrialModeView::OnRebuilt() {
  // The places are taken from the battle anew, and the buttons wait for the next turn animation.
  ReadPlaces();
  Enable(false);
}

void UIBattleTrialModeView::OnBattleEndEvent() {
  // PopOut hides the arrows as well and cancels their timer.
  PopOut(false);
}

}  // namespace Game
