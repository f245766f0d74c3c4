/*
 * Turns pointer input on the battle stage into taps on heroes or whole sides, and lets a tap
 * answer whichever choice is open. Update handles the back key and the frame's input events; Press
 * notes what lies under the pointer, and Release passes the tap on only when the same thing lies
 * there. Tap then looks for a waiting super skill, a waiting card and an offered card, in that
 * order, and otherwise shows the hero's info. What is waiting is held by the battle's models; the
 * component itself keeps the press in progress and two flags that carry over to the next frame.
 */
#include "battle/control/pvp_role_click.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/control/battle_role_info_tips.h"
#include "battle/control/stage_view.h"
#include "battle/control/super_skill_tap.h"
#include "battle/core/battle_events.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_super_skill_model.h"
#include "battle/core/stage.h"
#include "battle/view/hero_bar.h"
#include "battle/view/pvp_base_card_view.h"
#include "engine/core/log.h"
#include "engine/graphics/hit_box.h"
#include "engine/motion/tween.h"
#include "engine/ui/event_system.h"
#include "engine/window/input.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(PvpRoleClick)

using PVP::CardType;
using PVP::RolePtr;

namespace {

/// The dialogs that only ask let taps through to the heroes; so does the sheet below all other widgets.
bool IsOverWidget(engine::Vec2 screen) {
  // One hit on "PanelTouch" is forgiven; a second one or another widget counts as cover. Hits on
  // PanelTouch alone give false, on PanelTouch and a button true. A hit on one of the two asking
  // dialogs gives false at once, whatever came before it.
  bool sheet = false, other = false;
  for (const engine::EventSystem::Hit& hit : engine::EventSystem::HitAll(screen)) {
    const std::string& name = hit.graphic->Object().Name();
    if (name == LayerType::UIBattleSuperSkillDialogLayer.Name() ||
        name == LayerType::UIBattleDirectivitySkillDialogLayer.Name())
      return false;
    if (name == "PanelTouch" && !sheet)
      sheet = true;
    else
      other = true;
  }
  return other;
}

bool Crosses(const engine::Ref<engine::HitBox>& area, const engine::Ray& ray) {
  // A negative distance is a miss, while 0 is still a hit. An area that is not set is never hit.
  return area && area->DistanceOn(ray) >= 0;
}

bool IsAskingForTarget() {
  const IntentPtr top = LayerManager::GetCurLayerIntent();
  return top && (top->LayerType.Name() == LayerType::UIBattleSuperSkillDialogLayer.Name() ||
                 top->LayerType.Name() == LayerType::UIBattleDirectivitySkillDialogLayer.Name());
}

/// Its mark shines: it may be chosen.
bool IsOffered(const engine::Ref<engine::HitBox>& area) {
  if (!area) return false;
  // The mark is the area's first child, so the order of the children in the scene matters.
  const engine::Object* mark = area->Object().Child(0);
  return mark && mark->ActiveSelf();
}

void Shrink(engine::Object* figure, float scale) {
  if (figure) engine::ScaleTo(*figure, scale, 0.3f).SetEase(engine::Ease::OutExpo);
}

}  // namespace

void PvpRoleClick::Update() {
  // A quick tap on a hero's bar goes down and up in one frame: it has only just asked for the target.
  const bool has_just_asked = HasSelectSuperSkill() && !was_asking_;
  was_asking_ = HasSelectSuperSkill();
  // A frame later: by then the key has also gone to the top screen, which shall not be the one below.
  if (std::exchange(takes_back_, false) && IsAskingForTarget())
    HasSelectSuperSkill() ? DoCancelSuperSkill() : DoCancelDirectivitySkill();
  // The next frame asks again whether a dialog is waiting, because the play may have ended by
  // then. The exchange above makes one key press count once.
  takes_back_ = engine::Input::Get().KeyDown(engine::Key::Back) && IsAskingForTarget();
  for (const engine::InputEvent& event : engine::Input::Get().Events()) {
    using Kind = engine::InputEvent::Kind;
    // One pointer at a time: while it is down, other presses are ignored, and only its own release
    // or cancel ends the tap. A press that is skipped here or refused by Press leaves down_ false,
    // so its release does nothing.
    if (event.kind == Kind::Press && !down_ && !has_just_asked) {
      pointer_ = event.pointer;
      Press(event.position);
    } else if (event.pointer == pointer_ && down_ &&
               (event.kind == Kind::Release || event.kind == Kind::Cancel)) {
      down_ = false;
      Shrink(figure_.Get(), 1);
      figure_ = nullptr;
      // A cancelled touch gives the figure its size back but never becomes a tap.
      if (event.kind == Kind::Release) Release(event.position);
    }
  }
}

/// What lies under a point: a place, a whole side, or nothing (0).
int PvpRoleClick::TouchedAt(const engine::Ray& ray) const {
  // A side is looked for before a hero and is told by its CardType value; a place gives its index
  // plus one, so the hero at index 2 gives 3. Press reads 1 to kHeroPlaces as places.
  if (const CardType zone = ZoneOn(ray); zone != CardType::Null) return static_cast<int>(zone);
  const HeroPos* hero = HeroOn(ray, false);
  const auto place = std::ranges::find(fightRoot->heroPositions, hero, &engine::Ref<HeroPos>::Get);
  // Without a hero, place may be the end or an empty entry, so it is used only after the check. A
  // place without an Actor counts as nothing, and Press relies on that when it follows Actor.
  return hero && hero->Actor ? static_cast<int>(place - fightRoot->heroPositions.begin()) + 1 : 0;
}

/// The side that may be aimed at as a whole, when the ray hits it: among its heroes, or any of them. Else
/// Null.
CardType PvpRoleClick::ZoneOn(const engine::Ray& ray) const {
  // The order decides: when OtherAll and OtherRandom are both offered and an enemy is hit, the
  // answer is OtherAll.
  const std::pair<CardType, const engine::Ref<engine::HitBox>&> zones[] = {
      {CardType::MyAll, fightRoot->MyAllTarget},
      {CardType::OtherAll, fightRoot->OtherAllTarget},
      {CardType::OtherRandom, fightRoot->OtherRandomTarget}};
  // This hero need not be offered himself: while his side is offered, a hit on him stands for the
  // whole side.
  const HeroPos* hero = HeroOn(ray, false);
  for (const auto& [kind, area] : zones)
    if (IsOffered(area) && (Crosses(area, ray) || (hero && hero->IsEnemy == (kind != CardType::MyAll))))
      return kind;
  return CardType::Null;
}

HeroPos* PvpRoleClick::HeroOn(const engine::Ray& ray, bool offered) const {
  // Places are tried in list order and the first match wins, not the nearest. With offered set,
  // the mark on the hero's collider decides for his bar as well.
  const auto find = [&](auto touches) -> HeroPos* {
    for (const auto& place : fightRoot->heroPositions)
      if (place && place->bindRole && touches(*place) && (!offered || IsOffered(place->heroCollider)))
        return place.Get();
    return nullptr;
  };
  // A bar lies over other figures too: it counts only where it covers none.
  HeroPos* hero = find([&](const HeroPos& place) { return Crosses(place.heroCollider, ray); });
  return hero ? hero : find([&](const HeroPos& place) { return place.heroBar && place.heroBar->IsOn(ray); });
}

void PvpRoleClick::Press(engine::Vec2 screen) {
  const engine::Camera* camera = StageView::SceneCamera();
  // Cleared before the early return, so a refused press keeps no target from the tap before.
  touched_ = 0;
  if (!camera || !fightRoot || IsOverWidget(screen)) return;
  // Set even when nothing lies under the pointer: a tap on empty ground has touched_ 0 at both
  // ends and must still reach Tap, where it takes a waiting play back.
  down_ = true;
  touched_ = TouchedAt(camera->ScreenToRay(screen));
  // Nothing, or a whole side, has no single figure to shrink.
  if (touched_ < 1 || touched_ > PVP::kHeroPlaces) return;
  const auto& picture = fightRoot->heroPositions[touched_ - 1]->Actor->spriteRenderer;
  figure_ = picture ? &picture->Object() : nullptr;
  Shrink(figure_.Get(), 0.9f);
}

void PvpRoleClick::Release(engine::Vec2 screen) {
  const engine::Camera* camera = StageView::SceneCamera();
  if (!camera || !fightRoot) return;
  const engine::Ray ray = camera->ScreenToRay(screen);
  // Both ends are looked up in the scene as it is at that moment. If a side is offered only after
  // the press, a press on place 2 may end on that side, and the tap is dropped.
  if (TouchedAt(ray) == touched_) Tap(ray);
}

// The first choice that waits takes the tap for good. When its handler refuses, for instance
// because the hand is locked, the tap does not fall through to the next one.
void PvpRoleClick::Tap(const engine::Ray& ray) {
  if (Hand().CheckGameFinish()) return;
  if (HasSelectSuperSkill()) return DoSuperSkillRayHit(ray);
  if (HasDirectivitySkill()) return DoDirectivitySkill(ray);
  if (HasChooseCard()) return DoChooseCardRayHit(ray);
  DoHeroTipsRayHit(ray);
}

bool PvpRoleClick::HasSelectSuperSkill() {
  return PvpSuperSkillModel::GetSelectSkill() != nullptr;
}
bool PvpRoleClick::HasDirectivitySkill() {
  return Cards().UseDirectivityCard != nullptr;
}
bool PvpRoleClick::HasChooseCard() {
  return Cards().GetCurChooseCard() != nullptr;
}

// ---------------------------------------------------------------- a super skill

void PvpRoleClick::OnClickSuperSkill(const RolePtr& role) {
  engine::LogUsual("OnClickSuperSkill...");
  HeroBar* bar = role && role->heroPos ? role->heroPos->heroBar.Get() : nullptr;
  if (bar && bar->superSkillTap) bar->superSkillTap->OnClickSuperSkill();
}

/// On the button that has asked for the target: a second tap takes it back, also a hasty one.
bool PvpRoleClick::IsOnItsButton(const engine::Ray& ray) {
  // Needs a selected skill, which Tap has checked. The owner is held weakly: if he is gone, there
  // is no button to hit.
  const RolePtr owner = PvpSuperSkillModel::GetSelectSkill()->Owner.lock();
  const HeroBar* bar = owner && owner->heroPos ? owner->heroPos->heroBar.Get() : nullptr;
  return bar && bar->IsOnButton(ray);
}

void PvpRoleClick::DoSuperSkillRayHit(const engine::Ray& ray) {
  if (Hand().CheckLockCardTouch()) return;
  if (IsOnItsButton(ray)) return DoCancelSuperSkill();
  const CardType zone = ZoneOn(ray);
  // A side goes before a single hero, so at most one of the two is set.
  HeroPos* hero = zone == CardType::Null ? HeroOn(ray, true) : nullptr;
  if (zone != CardType::Null) fightRoot->PlaySuperSkillTargetEnd(zone);
  if (hero) hero->PlayHeroTargetEnd();
  // Kept here because the choice is closed before the skill is executed.
  const PVP::SuperSkillPtr skill = PvpSuperSkillModel::GetSelectSkill();
  // The asking ends whether or not a target was hit; the skill runs only with one. For a whole
  // side it gets a null role.
  DoCancelSuperSkill();
  if (hero || zone != CardType::Null) skill->ExecuteSuperSkill(hero ? hero->bindRole : nullptr);
}

void PvpRoleClick::DoCancelSuperSkill() {
  PVP::Stage::Screens().Close(PVP::Screen::SuperSkill);
  Net().CancelSuperSkill();
}

// ---------------------------------------------------------------- a card of the hand

void PvpRoleClick::DoDirectivitySkill(const engine::Ray& ray) {
  // While the choose layer shows, the tap neither plays the card nor takes it back.
  if (Singleton<PvpChooseCardController>::Ref().IsShowChooseLayer()) return;
  HeroPos* hero = HeroOn(ray, true);
  if (!hero) return DoCancelDirectivitySkill();
  const PVP::CardPtr card = Cards().UseDirectivityCard;
  // Nothing has been changed up to here, so a card without a view simply goes on waiting.
  if (!card->CardView) return;
  Cards().UseDirectivityCard = nullptr;  // else it goes home with the dialog that closes below
  Hand().HideAllHeroReadyAction();
  Net().ClearAllTargetAction();
  hero->PlayHeroTargetEnd();
  card->CardView->PlayCard(PVP::TeamType::My, hero->bindRole);
}

void PvpRoleClick::DoCancelDirectivitySkill() {
  PVP::Stage::Screens().Close(PVP::Screen::DirectivitySkill);  // the card goes home with it
}

// ---------------------------------------------------------------- a card that was offered

void PvpRoleClick::DoChooseCardRayHit(const engine::Ray& ray) {
  if (Hand().CheckLockCardTouch()) return;
  const bool zone = ZoneOn(ray) != CardType::Null;
  const HeroPos* hero = zone ? nullptr : HeroOn(ray, true);
  if (!zone && !hero) return DoCancelChooseCard();
  const PVP::CardPtr card = Cards().GetCurChooseCard();
  // A whole side names no hero, so the cell id is empty. The card is read and executed before the
  // current choice is cleared below.
  Singleton<PvpChooseCardController>::Ref().ExecuteChooseCard4Effect(
      card, PVP::TeamType::My, hero ? hero->bindRole->CellId : std::string());
  ClearChooseCardEffect();
}

// Takes back the picked card, not the offer: after clearing the pick, it brings up the mask and
// the player's choice again.
void PvpRoleClick::DoCancelChooseCard() {
  ClearChooseCardEffect();
  auto& choice = Singleton<PvpChooseCardController>::Ref();
  choice.ShowMaskDialog();
  choice.ShowOrHideChooseCards(PVP::TeamType::My, true);
}

// Shared by both ways out of the choice, with a target and without.
void PvpRoleClick::ClearChooseCardEffect() {
  Cards().ClearCurChooseCard();
  Net().ClearAllTargetAction();
  PVP::Stage::Screens().Close(PVP::Screen::ChooseCard);
}

// ---------------------------------------------------------------- who is this?

void PvpRoleClick::DoHeroTipsRayHit(const engine::Ray& ray) {
  // Info shows only when no card is being dragged: None and DragEnd are the two states that let
  // the tap through.
  const PVP::DragState drag = Cards().CurDragState;
  if (Singleton<PvpChooseCardController>::Ref().IsShowChooseLayer() || Hand().CheckLockCardTouch() ||
      (drag != PVP::DragState::None && drag != PVP::DragState::DragEnd))
    return;
  const HeroPos* hero = HeroOn(ray, false);
  // The role is set, because HeroOn passes over places without one.
  if (hero) ShowHeroInfoTipsDialog(hero->bindRole);
}

void PvpRoleClick::ShowHeroInfoTipsDialog(const RolePtr& role) {
  if (!LayerType::UIBattleRoleInfoTips.Path().empty())
    LayerManager::ShowLayer(LayerType::UIBattleRoleInfoTips, LayerKind::Tip,
                            Bundle().Put(BattleRoleInfoTips::kRole, role));
}

}  // namespace Game
