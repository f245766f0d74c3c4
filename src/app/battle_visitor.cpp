/*
 * Plays a battle through taps and drags at screen positions worked out from the views. Play
 * alternates between WatchOthers, which waits until there is something to do, and TakeTurn, until
 * a result is there or the visitor is lost. Within a turn a hint goes first, then an offered card,
 * a super skill and a card from the hand, with a wait for rest before each. What was shown already
 * stays in seen_ for the visitor's whole life, while tried_ is emptied each turn.
 */
#include "app/battle_visitor.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>

#include "battle/control/pvp_role_click.h"
#include "battle/control/stage_view.h"
#include "battle/core/fight_controller.h"
#include "battle/core/fight_model.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "battle/perform/pvp_fight_root.h"
#include "battle/view/hero_bar.h"
#include "battle/view/pvp_base_card_view.h"
#include "engine/ui/button.h"
#include "engine/ui/event_system.h"
#include "foundation/singleton.h"
#include "tasks/ui_tutorial_layer.h"

namespace Game {

using PVP::CardPtr;
using PVP::RolePtr;
using PVP::TeamType;

namespace {

constexpr std::chrono::seconds kWholeBattle(600);  // at most
constexpr float kOneTurn = 100;                    // seconds, at most
// Ends a turn in which plays go on being reported as done without using anything up.
constexpr int kMostPlays = 15;

bool IsOver() {
  return Battle().battleStatus != PVP::BattleStatus::None || Battle().battleResult.HasResult;
}

// A battle that is over counts as begun, so that waiting for the opening hand cannot hang on one
// that ended early.
bool HasBegun() {
  return Battle().halfRoundNum >= 0 || IsOver();
}

bool IsOffered() {
  return Singleton<PvpChooseCardController>::Ref().IsShowChooseLayer() &&
         Cards().GetChooseCard(TeamType::My) && !Cards().GetChooseCard(TeamType::My)->cards.empty();
}

bool IsAtRest() {
  return Singleton<FightController>::Ref().IsAtRest();
}

/// He may end it, or has to choose a card first.
bool IsMyTurn() {
  // An offer may have to be answered while the button cannot be pressed, so either is enough.
  const engine::Object* end = Visitor::Find("btnTurn");
  return IsOffered() || (end && end->Get<engine::Button>()->interactable);
}

/// Where a card lies free in the fan; none when others hide it.
std::optional<engine::Vec2> FreePlaceOf(const PvpBaseCardView& view) {
  // Tries up to 28 points, from the middle of the card outwards. A point counts when the topmost
  // graphic there belongs to this very card, as a drag from any other point would take hold of its
  // neighbour.
  for (const float y : {0.7f, 0.8f, 0.6f, 0.9f}) {
    for (const float x : {0.5f, 0.35f, 0.65f, 0.2f, 0.8f, 0.08f, 0.92f}) {
      const engine::Vec2 screen = Visitor::PlaceOf(*view.RootTransform, {x, y});
      const engine::Graphic* hit = engine::EventSystem::HitTest(screen);
      if (hit && hit->Object().GetAbove<PvpBaseCardView>() == &view) return screen;
    }
  }
  return std::nullopt;
}

}  // namespace

void BattleVisitor::Play() {
  SettleHand();
  int turns = 0;
  // The servers give each turn real time, and the game's own may fly.
  using Clock = std::chrono::steady_clock;
  // The result is looked at after each wait, before a turn is counted, since the battle may end
  // while the others play.
  for (const auto end = Clock::now() + kWholeBattle; !visitor_.Lost();) {
    WatchOthers();
    if (IsOver()) break;
    if (Clock::now() > end) return visitor_.GetLost("The battle never ended");
    visitor_.where = fmt::format("my turn {}", ++turns);
    TakeTurn();
  }
  // The result can be known before the stage has finished showing it, so this waits for the
  // closing state of the scene.
  visitor_.Hurry(true);
  visitor_.WaitUntil(
      "the last blow", [] { return PVP::Stage::Scene().GetState() == PVP::SceneState::EndFight; }, 60);
  visitor_.Hurry(false);
}

void BattleVisitor::Look(float seconds, const std::string& name) {
  // The insertion succeeds only for a name that is not there yet. The sight is reported after the
  // wait, when it has had its time to appear; a known one is hurried past and not reported again.
  const bool is_new = seen_.insert(name).second;
  visitor_.Hurry(!is_new);
  visitor_.Watch(seconds);
  visitor_.Hurry(false);
  if (is_new) sight_(name);
}

void BattleVisitor::SettleHand() {
  const auto wait = [this] {
    visitor_.WaitUntil("the opening hand", [] { return Visitor::Find("BtnOk") || HasBegun(); }, 40);
  };
  wait();
  // The battle may be joined in the middle, or the time for choosing may have run out.
  if (HasBegun()) return;
  visitor_.Watch(2);  // the cards fly in
  const PVP::Cards hand = Cards().GetCards(TeamType::My);
  // An empty hand gives the end iterator, which is tested before use. Of several equally dear
  // cards the first is taken.
  const auto dearest = std::ranges::max_element(hand, {}, [](const CardPtr& card) { return card->Power; });
  if (dearest != hand.end() && (*dearest)->CardView)
    visitor_.TapAt(Visitor::PlaceOf(*(*dearest)->CardView->RootTransform));
  Look(0.5f, "opening_hand");
  wait();  // while he looked, time may have run out
  if (!HasBegun()) visitor_.Tap("BtnOk");
}

/// Until it is the player's turn, or all is over.
void BattleVisitor::WatchOthers() {
  // My turn counts only once the stage is at rest. An offer counts at once, without that.
  const auto is_done = [] { return IsOver() || (IsMyTurn() && IsAtRest()) || IsOffered(); };
  const auto they_act = [] { return !Battle().CheckTurnMe() && Singleton<FightModel>::Ref().IsPlaying(); };
  visitor_.Hurry(true);
  // Until the others have been seen once, the wait stops as soon as they act, so that the sight is
  // shown at normal speed. If my turn comes first, the name stays new and the next wait tries
  // again.
  if (IsNew("their_turn")) {
    visitor_.WaitUntil("the first turn", [&] { return is_done() || they_act(); }, kOneTurn);
    if (!is_done()) {
      Look(0.3f, "their_turn");  // the blow lands
      // Look has switched the hurry off again.
      visitor_.Hurry(true);
    }
  }
  visitor_.WaitUntil("the next turn", is_done, kOneTurn);
  visitor_.Hurry(false);
}

void BattleVisitor::TakeTurn() {
  tried_.clear();
  for (int plays = 0; plays < kMostPlays && !visitor_.Lost(); ++plays) {
    if (!WaitForRest()) return;
    // The first that does something ends the chain, and the loop waits for rest and starts again
    // from the hint. When none finds anything to do, the turn is over.
    if (!FollowHint() && !Choose() && !CastSuperSkill() && !PlayCard()) break;
  }
  // Asked again, because the last play may have taken long enough for the turn to pass.
  if (IsMyTurn()) visitor_.Tap("btnTurn");
  visitor_.Watch(0.3f);
}

/// False when the turn has passed meanwhile, or the battle is over.
bool BattleVisitor::WaitForRest() {
  visitor_.Hurry(true);
  visitor_.WaitUntil(
      "the end of a play", [] { return IsOver() || !IsMyTurn() || IsAtRest() || IsOffered(); }, kOneTurn);
  visitor_.Hurry(false);
  // The wait also ends when the turn is gone, the battle is over or time has run out, so the
  // reason has to be sorted out here.
  return !visitor_.Lost() && !IsOver() && IsMyTurn();
}

bool BattleVisitor::FollowHint() {
  if (Battle().battleType != PVP::BattleType::PVPTutorial) return false;
  visitor_.Watch(1.6f);  // he speaks once the cards have arrived
  const engine::Object* hint = Visitor::Find(LayerType::UI_Tutorial_Prefab.Name());
  const auto* owl = hint ? hint->Get<UITutorialLayer>() : nullptr;
  if (!owl || owl->IsLeaving()) return false;
  using Glove = TutorialController::Glove;
  const TutorialController::Params& asked = owl->GetParams();
  const Glove glove = asked.glove;
  // Taken before the look below, which lets time pass in which the layer and its parameters may go
  // away.
  const engine::Ref<engine::Object> target =
      asked.lights.empty() ? nullptr : asked.lights.front().target.Get();
  Look(0.5f, fmt::format("hint_{}", owl->GetIntent()->Extras().Get(UITutorialLayer::TutorialTypeKey)));
  // A hint with nothing to touch, or one for the turn button, is only looked at. False lets
  // TakeTurn go on with plays of its own and press the button at the end.
  if (!target || glove == Glove::None || target->Name() == "btnTurn") return false;
  const engine::Vec2 place = Visitor::PlaceOf(*target, {0.5f, 0.7f});
  if (glove == Glove::Taps)
    visitor_.TapAt(Visitor::PlaceOf(*target));
  else
    visitor_.Drag(place, engine::ScreenSize() * engine::Vec2(0.5f, 0.62f));
  visitor_.Watch(0.6f);
  // A card or skill may now be waiting for its target; left alone, it would hold up the next play.
  if (PvpRoleClick::HasDirectivitySkill() || PvpRoleClick::HasSelectSuperSkill()) Aim();
  visitor_.Watch(0.5f);
  return true;
}

/// Takes the first of the cards that are offered.
bool BattleVisitor::Choose() {
  if (!IsOffered()) return false;
  Look(1, "choice");
  // Fetched anew after the look, as the offer may have lapsed in that second.
  const auto offer = Cards().GetChooseCard(TeamType::My);
  if (!offer || offer->cards.empty() || !offer->cards.front()->CardView) return false;
  visitor_.TapAt(Visitor::PlaceOf(*offer->cards.front()->CardView->RootTransform));
  visitor_.Watch(0.5f);
  if (PvpRoleClick::HasChooseCard()) Aim();
  visitor_.Watch(0.5f);
  return true;
}

bool BattleVisitor::CastSuperSkill() {
  const PVP::TeamPtr team = Battle().GetMyTeam();
  if (!team) return false;
  for (const RolePtr& role : team->Roles) {
    const engine::Object* bar =
        role->heroPos && role->heroPos->heroBar ? &role->heroPos->heroBar->Object() : nullptr;
    const engine::Object* button = bar ? bar->FindBelow("BtnSuperSkill") : nullptr;
    // The insertion stands last, so a hero is marked only when his button could really be tapped.
    // If the tap then brings no aiming, he is passed over for the rest of the turn.
    if (!button || !button->Active() || !role->IsAlive() || !tried_.insert(role->CellId).second) continue;
    visitor_.TapAt(Visitor::PlaceOf(*button));
    if (!PvpRoleClick::HasSelectSuperSkill()) continue;
    Look(0.7f, "super_skill_aim");
    Aim();
    Look(0.45f, "super_skill");
    return true;
  }
  return false;
}

/// The dearest that he can pay.
bool BattleVisitor::PlayCard() {
  CardPtr best;
  for (const CardPtr& card : Cards().GetCards(TeamType::My))
    if (card->CanAcion && card->CardView && !tried_.contains(card->Id) &&
        (!best || card->Power > best->Power))
      best = card;
  if (best) PlayCard(best);
  // True even when the card could not be dragged. It is in tried_ by then, so the next round picks
  // another one, and the plays end when no card is left.
  return best != nullptr;
}

void BattleVisitor::PlayCard(const CardPtr& card) {
  // Marked before the first wait, so that a card which turns out to be hidden or refused is not
  // picked again this turn.
  tried_.insert(card->Id);
  Look(2.6f, "my_turn");        // the last card of the others still lies there
  if (!card->CardView) return;  // a reconnection has dealt the hand anew
  const std::optional<engine::Vec2> place = FreePlaceOf(*card->CardView);
  if (!place) return;
  visitor_.Drag(*place, engine::ScreenSize() * engine::Vec2(0.5f, 0.62f), [&] { Look(0.1f, "drag"); });
  visitor_.Watch(0.1f);
  // A card that needs no target is done once it has been dropped.
  if (!PvpRoleClick::HasDirectivitySkill()) return;
  Look(0.4f, "aim");
  Aim();
  Look(0.35f, "blow");
}

/// At the weakest of those who may be chosen, or at a whole side.
void BattleVisitor::Aim() {
  const auto* root = engine::World::Get().FindComponent<PvpFightRoot>();
  const engine::Camera* camera = StageView::SceneCamera();
  if (!root || !camera) return visitor_.GetLost("There is no stage");
  // Whoever may be chosen has the first child of his hit box switched on, so that child decides
  // what can be tapped.
  const auto shines = [](const engine::Ref<engine::HitBox>& area) {
    const engine::Object* mark = area ? area->Object().Child(0) : nullptr;
    return mark && mark->ActiveSelf();
  };
  const engine::HitBox* target = nullptr;
  int health = 0;
  // Health stays at 0 when a whole side shines. No hero with 0 or more left can then be lower, so
  // the side keeps its place as the target.
  for (const auto& area : {root->MyAllTarget, root->OtherAllTarget, root->OtherRandomTarget})
    if (shines(area)) target = area.Get();
  for (const auto& place : root->heroPositions) {
    if (!place->bindRole || !shines(place->heroCollider)) continue;
    const int left = place->bindRole->CurHp + place->bindRole->Shield;
    // Shield counts as health. A hero with 12 and a shield of 3 makes 15, so one with 9 and no
    // shield replaces him; at equal sums the earlier one stays.
    if (target && left >= health) continue;
    target = place->heroCollider.Get();
    health = left;
  }
  // Nobody shines: a tap beside the stage takes the card back.
  visitor_.TapAt(target ? engine::Vec2(camera->WorldToScreen(target->Object().LocalToWorld(target->center)))
                        : engine::ScreenSize() * engine::Vec2(0.5f, 0.9f));
}

}  // namespace Game
