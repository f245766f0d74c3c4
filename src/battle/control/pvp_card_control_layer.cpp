/*
 * Turns a finger's drag over the hand into lifting, pulling out and playing a card. OnBeginDrag
 * takes hold of one pointer; OnDrag and Update lift its neighbours until the finger is above the
 * hand and the card comes along; OnEndDrag plays it, asks for a target or sends it home. The state
 * is shared through Cards(): LastEnterCard is the card last come over, SelectCard the one lifted
 * or pulled, CurDragState the phase. DragEndFinish clears these three, while a card waiting for
 * its target stays in UseDirectivityCard until ResetDirectivityCard takes it back.
 */
#include "battle/control/pvp_card_control_layer.h"

#include <algorithm>
#include <utility>

#include "battle/control/pvp_control_ui_layer.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_card_sort_controller.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/pvp_super_skill_model.h"
#include "battle/core/stage.h"
#include "battle/perform/hero_voice_tips_controller.h"
#include "battle/view/pvp_card_view.h"
#include "config/skill_tables.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/motion/tween.h"
#include "engine/ui/event_system.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/player/reports.h"

namespace Game {

DESCRIBED(PvpCardControlLayer)

using PVP::CardPtr;
using PVP::CardType;
using PVP::DragState;
using PVP::RolePtr;
using PVP::SortCardType;
using PVP::StateType;
using PVP::TeamType;

namespace {

constexpr const char* kDragTweens = "CardDragEffect";
// A finger that comes back to the hand within this distance, measured sideways, keeps its card
// lifted.
constexpr float kOverCard = 92.4f;  // design pixels from a card's middle

// Null for no card as well as for a card without a view, so callers can test both at once.
PvpBaseCardView* ViewOf(const CardPtr& card) {
  return card ? card->CardView.Get() : nullptr;
}

/// The other player sees what happens to the card.
void SendSortCard(const CardPtr& card, SortCardType type) {
  if (card) Singleton<PVPCardSortController>::Ref().SendSortCardData(card->Id, type);
}

// Such cards are still being exchanged: they cannot be dragged, and the hand is not fanned while
// one is there.
bool IsOpeningCard(const CardPtr& card) {
  return card && (card->Cety == PVP::CardEventType::InitCardBegin ||
                  card->Cety == PVP::CardEventType::InitCardFinish);
}

// Wider than the attack_type of CheckCanDrag, which looks at the main type alone. A skill with
// ATTACK as its extra type is stopped by NoAttacks as well as by NoSkills.
bool IsAttackCard(const PVP::Card& card) {
  return card.CfgSkillType == static_cast<int>(SkillType::ATTACK) ||
         (card.Cfg && card.Cfg->skill_type_extra == static_cast<int>(SkillType::ATTACK));
}

/// The hero to whom the card belongs; none for items.
RolePtr OwnerOf(const CardPtr& card) {
  return Battle().GetRole(card->OwnerCellId);
}

}  // namespace

void PvpCardControlLayer::Start() {
  pvpControlUILayer = Object().GetAbove<PvpControlUILayer>();
  while (!myCardArea->Children().empty()) myCardArea->Children().front()->DestroyNow();
  // EndPos is reckoned from the local position of the pile, while StartPos and ShowPos are world
  // positions.
  const engine::Vec3 pile = cardStartArea->LocalPosition();
  Singleton<PvpNCardController>::Ref().InitMyCardAnimPos({.Cards = myCardArea,
                                                          .Effects = arrwoArea,
                                                          .StartPos = cardStartArea->Position(),
                                                          .EndPos = {0, pile.y - 140, pile.z - 10},
                                                          .ShowPos = cardShowPos->Position()});
}

void PvpCardControlLayer::Update() {
  // By now it is known what lies under the finger.
  const bool strolls = std::exchange(strolls_, false);
  // A pointer_ of -1 means that no drag is going on. OnDrag only sets strolls_, and the lift is
  // done here, at most once a frame.
  if (pointer_ != -1 && !Hand().CheckLockCardTouch() && Cards().CurDragState == DragState::DragBegin) {
    if (strolls) TryResetCardZoom(DragState::DragBegin);
    // Noted in each frame and not in OnDrag, because a finger at rest has to be noticed too, and
    // it makes no steps.
    NoteWay();
  }
  FanForScreen();
}

/// How the fan lies depends on the height of the screen. The opening hand lies in no fan yet.
void PvpCardControlLayer::FanForScreen() {
  const engine::Canvas* canvas = Object().GetAbove<engine::Canvas>();
  // The height is remembered only when the hand is really laid out. A change that comes while the
  // hand is locked is therefore caught up with once the lock is gone.
  if (!canvas || canvas->Object().Size().y == fanned_for_ || Hand().CheckLockCardTouch() ||
      std::ranges::any_of(Cards().GetCards(TeamType::My), IsOpeningCard))
    return;
  fanned_for_ = canvas->Object().Size().y;
  PlayMySortCardAnim();
}

// ---------------------------------------------------------------- a finger on the hand

bool PvpCardControlLayer::HasCardBelow(const engine::Object& veil, engine::Vec2 screen) {
  // The veil must be the first hit and a part of a card the second; anything else between them
  // counts as no card.
  const auto hits = engine::EventSystem::HitAll(screen);
  return hits.size() > 1 && &hits[0].graphic->Object() == &veil &&
         hits[1].graphic->Object().GetAbove<PvpBaseCardView>();
}

bool PvpCardControlLayer::IsAboveHand(engine::Vec2 screen) const {
  const engine::Canvas* canvas = Object().GetAbove<engine::Canvas>();
  const engine::Camera* camera = canvas ? canvas->SeenBy() : nullptr;
  const engine::Vec3 top = CardDragMaxArea->Position();
  // Without a camera the position is compared as it is. A finger exactly on the line counts as
  // above the hand.
  return screen.y >= (camera ? camera->WorldToScreen(top).y : top.y);
}

/// Whether the finger goes along the hand, or down, and lifts each card that it comes over.
bool PvpCardControlLayer::Strolls(engine::Vec2 screen) {
  constexpr float kBehind = 28;  // design pixels: a finger hesitates and trembles, and a mouse moves in steps
  constexpr float kSteepest = 0.4f;  // as the outermost cards of the fan lie
  const engine::Vec2 way = screen - heading_from_;
  const float reach = kBehind * engine::DesignScale(), length = glm::length(way);
  // Drags the starting point along behind the finger, so that only the last stretch tells the
  // direction. At a design scale of 1, a way of 40 leaves the point 28 behind.
  if (length > reach) heading_from_ = screen - way * (reach / length);
  // A way of (20, 5) is a stroll, as 5 is not more than 0.4 * 20 = 8. A way of (10, 15) is none,
  // as 15 is more than 4. Downward ways always pass.
  return way.y <= kSteepest * std::abs(way.x);
}

void PvpCardControlLayer::SetOff(engine::Vec2 screen) {
  // Leaves exactly one point. PulledCard needs at least that one, so this has to run before a drag
  // can leave the hand.
  way_.assign(1, {screen, Cards().SelectCard, engine::World::Get().Time.real_now});
}

/// Wherever the finger came from: when it rests, it means what it holds then.
void PvpCardControlLayer::NoteWay() {
  constexpr double kRest = 0.2;       // seconds: nobody sees sooner what he has
  constexpr float kRestsWithin = 12;  // design pixels
  const double now = engine::World::Get().Time.real_now;
  way_.push_back({last_point_, Cards().SelectCard, now});
  // Goes back from the newest point. One that lies too far away proves that the finger moved; one
  // that is near and at least 0.2 seconds old proves a rest, and the way begins anew with the card
  // lifted now.
  for (auto before = way_.rbegin(); before != way_.rend(); ++before) {
    if (glm::distance(before->point, last_point_) >= kRestsWithin * engine::DesignScale()) return;
    if (now - before->when >= kRest) return SetOff(last_point_);
  }
}

/// A pull may be as flat as the fan, so that nothing but its end tells it from a stroll. Whoever leaves the
/// hand in a straight line means the card where the line began, and none of those that he has passed over.
CardPtr PvpCardControlLayer::PulledCard(engine::Vec2 out) const {
  constexpr float kTurn = 24, kBend = 0.13f;  // off the line: design pixels, and a share of its length
  const auto off_line = [&](const Waypoint& from, const Waypoint& passed) {
    const engine::Vec2 line = out - from.point, way = passed.point - from.point;
    // The lower bound of 1 avoids a division by zero when the line has no length, and the clamp
    // below keeps the nearest point between its two ends.
    const float along = glm::dot(way, line) / std::max(glm::dot(line, line), 1.f);
    return glm::distance(way, line * std::clamp(along, 0.f, 1.f));
  };
  // Looks for the last straight stretch: the point farthest off the line becomes the new start
  // until none lies too far off. The start itself is 0 off, so each new start lies further on and
  // the loop ends. For a way from (0, 0) over (200, 0) out to (200, 200), the corner is about 141
  // off and the limit about 37, so the card lifted at the corner is meant.
  for (auto start = way_.begin();;) {
    const auto turn = std::max_element(start, way_.end(), [&](const Waypoint& one, const Waypoint& other) {
      return off_line(*start, one) < off_line(*start, other);
    });
    // At a design scale of 1, a line of 100 may bend by 24, and one of 300 by 39.
    const float straight = std::max(kTurn * engine::DesignScale(), kBend * glm::distance(start->point, out));
    if (off_line(*start, *turn) <= straight) return start->lifted;
    start = turn;
  }
}

void PvpCardControlLayer::OnBeginDrag(const engine::PointerEvent& event) {
  if (Hand().CheckLockCardTouch()) return;
  engine::Object* pressed = event.touched ? event.touched.Get() : event.hit.Get();
  PvpBaseCardView* view = pressed ? pressed->GetAbove<PvpBaseCardView>() : nullptr;
  // The card is taken from what was pressed, since the finger may have moved on before this
  // counted as a drag.
  if (view && view->GetCard()) view->SetLastEnterCard();
  if (!Cards().LastEnterCard || IsOpeningCard(Cards().SelectCard)) return;
  if (!Battle().CheckTurnMe()) return ShowForbidCardFx(Cards().LastEnterCard, "ui_battle_19");
  if (Battle().IsSpectator()) return;
  // From here on OnDrag and OnEndDrag ignore other fingers.
  pointer_ = event.pointer;
  last_point_ = heading_from_ = event.press_position;  // a quick pull may be over with its first step
  strolls_ = false;
  SetOff(event.press_position);
  Cards().CurDragState = DragState::DragBegin;
  // Has to be taken back when the drag ends; OnEndDrag and OnEventCardError do it.
  PantlTouch->takes_touches = true;
  // The neighbour may have been lifted before this became a drag.
  const CardPtr card = Cards().LastEnterCard;
  if (PvpBaseCardView* lies = ViewOf(card); lies && !card->IsZoom && !card->CardOwnerDie) lies->Zoom({});
}

void PvpCardControlLayer::OnDrag(const engine::PointerEvent& event) {
  const engine::Vec2 screen = engine::ScreenSize();
  if (event.position.x < 0 || event.position.x > screen.x || event.position.y < 0 ||
      event.position.y > screen.y)
    return;
  if (event.pointer != pointer_ || Hand().CheckLockCardTouch() || !Cards().LastEnterCard ||
      !Battle().CheckTurnMe() || Battle().IsSpectator())
    return;
  if (Hand().CheckLockCardDrag()) return TryResetCardZoom(DragState::DragEnd);

  if (Cards().CurDragState == DragState::DragBegin && glm::distance(event.position, last_point_) >= 1) {
    if (IsAboveHand(event.position)) {
      // The card meant may differ from the one lifted last. Making it LastEnterCard lets
      // TryResetCardZoom exchange the two before the drag begins; without a view for it, the
      // lifted card is pulled.
      if (const CardPtr pulled = PulledCard(event.position); ViewOf(pulled)) {
        Cards().LastEnterCard = pulled;
        TryResetCardZoom(DragState::DragBegin);
      }
      // A refusal empties SelectCard, so that the hero makes no gesture and the view below is
      // null.
      BeginDragCard(DragState::Draging);
      DragCardHeroReadyAction(Cards().SelectCard);
    } else {
      strolls_ = Strolls(event.position);
    }
    last_point_ = event.position;
  }
  PvpBaseCardView* view = ViewOf(Cards().SelectCard);
  if (Cards().CurDragState != DragState::Draging || !view) return;
  view->AnimDrag(Object(), event);
  if (IsAboveHand(event.position)) return;
  const float card = Object().WorldToLocal(view->GetPosition()).x;
  // Back in the hand, the card is lifted or laid down. With the card at x = 100, a finger at 150
  // keeps it lifted, and one at 210 does not. The finger may then stroll again.
  JustResetCardZoom(DragState::DragBegin, std::abs(event.In(Object()).x - card) < kOverCard);
  // The way so far led out of the hand; the next pull must not be judged by it.
  SetOff(event.position);
}

void PvpCardControlLayer::TryResetCardZoom(DragState state) {
  PvpCardModel& cards = Cards();
  // When nothing changes, the state is left alone as well.
  if (!cards.LastEnterCard || cards.LastEnterCard == cards.SelectCard) return;
  // The old card is laid down and reported before SelectCard changes, as both steps still read it.
  if (PvpBaseCardView* old = ViewOf(cards.SelectCard)) old->Reset({});
  SendSortCard(cards.SelectCard, SortCardType::Reset);
  cards.SelectCard = cards.LastEnterCard;
  if (PvpBaseCardView* view = ViewOf(cards.SelectCard)) view->Zoom(PVP::Once());
  SendSortCard(cards.SelectCard, SortCardType::In);
  cards.CurDragState = state;
}

void PvpCardControlLayer::BeginDragCard(DragState state) {
  const CardPtr card = Cards().SelectCard;
  if (!card) return;
  const bool can = CheckCanDrag(card);
  if (PvpBaseCardView* view = ViewOf(card)) view->Reset({});
  SendSortCard(card, can ? SortCardType::Drag : SortCardType::Reset);
  // After DragError, moving the finger on does nothing; it has to be raised and set down again.
  Cards().CurDragState = can ? state : DragState::DragError;
  if (!can) Cards().SelectCard = nullptr;
}

void PvpCardControlLayer::JustResetCardZoom(DragState state, bool zoom) {
  const CardPtr card = Cards().SelectCard;
  if (!card) return;
  AudioMgr::PlayEffect("CardCancel");
  DragCardHeroIdelAction(card);
  if (PvpBaseCardView* view = ViewOf(card)) {
    view->Reset({});
    if (zoom) view->Zoom(PVP::Once());
  }
  SendSortCard(card, SortCardType::In);
  Cards().CurDragState = state;
}

void PvpCardControlLayer::DragCardHeroReadyAction(const CardPtr& card) {
  // A drag sends steps all the time, but the gesture begins once. DragCardHeroIdelAction and the
  // end of a drag allow it again.
  if (hero_ready_ || !card) return;
  hero_ready_ = true;
  Hand().ShowHeroReadyAction(card->Owner, Battle().MyTeamIndex);
}

void PvpCardControlLayer::DragCardHeroIdelAction(const CardPtr& card) {
  if (!card) return;
  hero_ready_ = false;
  Hand().HideAllHeroReadyAction();
}

// ---------------------------------------------------------------- may it be played?

bool PvpCardControlLayer::CheckCanDrag(const CardPtr& card) {
  // Without the layer above, no card can be played at all.
  if (!pvpControlUILayer || !pvpControlUILayer->IsUIInControl || card->CardOwnerDie) return false;
  const bool attack_type = card->CfgSkillType == static_cast<int>(SkillType::ATTACK);
  // Items have no hero, so states that forbid attacks or skills do not stop them.
  if (const RolePtr owner = OwnerOf(card)) {
    if (!owner->IsAlive()) return false;
    const auto has = [&](std::string_view key) { return owner->GetStateTypeCount(key) > 0; };
    const bool frozen = IsAttackCard(*card) && has(StateType::NoAttacks);
    if (frozen || (!attack_type && has(StateType::NoSkills))) {
      // The text for a coma needs all three states at once. NoSkills alone yields no text, only
      // the voice and the sound.
      const bool coma = has(StateType::NoAttacks) && has(StateType::NoSkills) && has(StateType::NoSuperSkill);
      return Refuse(card,
                    coma     ? "ui_battle_15"
                    : frozen ? "ui_battle_16"
                             : nullptr,
                    &HeroVoiceTipsController::DoForbidVoice);
    }
  }
  if (!attack_type && !card->CanUseDirectly()) {
    ShowForbidCardFx(card, "ui_battle_17");
    return false;
  }
  // Attacks cost nothing here, and neither does a card in the Free state; for the others
  // CheckPower decides.
  if (card->GetStateTypeCount(StateType::Free) > 0 || attack_type || Battle().CheckPower(card->Power))
    return true;
  return Refuse(card, "ui_battle_18", &HeroVoiceTipsController::DoManaVoice);
}

bool PvpCardControlLayer::Refuse(const CardPtr& card, const char* why, Complaint complaint) {
  if (why) ShowForbidCardFx(card, why);
  // The text above appears at each refusal, the voice and the sound only once per interval. The
  // result is false either way, so that callers can return it directly.
  if (!IsInIntervalTime()) return false;
  (Singleton<HeroVoiceTipsController>::Ref().*complaint)(card->OwnerCellId);
  AudioMgr::PlayEffect("UiCardError");
  return false;
}

void PvpCardControlLayer::ShowForbidCardFx(const CardPtr& card, const char* text) {
  // The cast yields null for a missing view and for other kinds of view, and then nothing is
  // shown.
  if (auto* view = dynamic_cast<PvpCardView*>(ViewOf(card)))
    view->ShowForbidCardFx(LanguageMgr::LanguageUI(text));
}

bool PvpCardControlLayer::IsInIntervalTime() {
  const double now = engine::World::Get().Time.Fixed();
  // True means that the interval has passed, and a true answer starts the next one. A refused call
  // does not lengthen the wait.
  if (now - last_complaint_ < CheckInterval) return false;
  last_complaint_ = now;
  return true;
}

// ---------------------------------------------------------------- let go

void PvpCardControlLayer::OnEndDrag(const engine::PointerEvent& event) {
  if (event.pointer != pointer_ || IsOpeningCard(Cards().SelectCard)) return;
  // First of all the finger lets go: whatever comes now, the next drag finds a free hand.
  pointer_ = -1;
  PantlTouch->takes_touches = false;
  PvpCardModel& cards = Cards();
  // Others may have been offered meanwhile: a question for this one's target would lie over them.
  if (!Battle().CheckTurnMe() || !Singleton<PvpChooseCardController>::Ref().CanTouchUI()) {
    if (auto* view = dynamic_cast<PvpCardView*>(ViewOf(cards.LastEnterCard))) view->ResetNoAnim();
    TakeBackSelectCard();
    return DragEndFinish();
  }
  // The finger never left the hand, so the card under it is laid down and forgotten.
  if (cards.LastEnterCard && cards.CurDragState != DragState::DragError &&
      cards.CurDragState != DragState::Draging) {
    if (PvpBaseCardView* view = ViewOf(cards.LastEnterCard)) view->Reset({});
    cards.LastEnterCard = nullptr;
  }
  // The question for a target is open already. Going on to DragError would take its card back.
  if (cards.UseDirectivityCard) return;
  const CardPtr card = cards.SelectCard;
  if (PvpBaseCardView* view = ViewOf(card)) {
    const bool pulled_back = cards.CurDragState == DragState::Draging && !IsAboveHand(event.position);
    // A card that the server replaces or that has an error, a cancelled touch and a card pulled
    // back into the hand all go home instead of being played.
    if (!card->ServerReplaceCard && !card->IsError && !event.cancelled && !pulled_back) {
      // Must come before DragEndFinish, because it reads the drag state and LastEnterCard, which
      // are cleared there.
      DoDragEndAction(card);
      ResetErrorZoomCard();
      return DragEndFinish();
    }
    view->Reset({this, [this] { PlayMySortCardAnim(); }});
  }
  DragError();
}

void PvpCardControlLayer::DoDragEndAction(const CardPtr& card) {
  const CardType kind = Net().GetCardType(*card);
  const bool all = kind == CardType::SkillAll;
  // Relies on the order of CardType: whatever stands between OtherOne and NotMyOne asks for a
  // single target.
  const bool one = kind >= CardType::OtherOne && kind <= CardType::NotMyOne;
  // Only a card that is being pulled is played. One let go while merely lifted is laid back below.
  if ((all || one) && Cards().CurDragState == DragState::Draging)
    return all ? DoSkillAllCardEnd(card) : DoDirectivitySkillCardEnd(card, kind);
  if (PvpBaseCardView* view = ViewOf(Cards().LastEnterCard); view && !all && !one) view->Reset({});
  if (PvpBaseCardView* view = ViewOf(card)) view->Reset({});
  if (all || one) SendSortCard(card, SortCardType::Reset);
}

void PvpCardControlLayer::DoSkillAllCardEnd(const CardPtr& card) {
  // OnEndDrag has made sure that there is a view.
  PvpBaseCardView* view = ViewOf(card);
  view->Object().SetLocalRotation(engine::Quat(1, 0, 0, 0));
  view->CardDispearAnim(view->GetCardDispearPrefabPath(), arrwoArea.Get(), 1);
  DragCardHeroIdelAction(card);
  view->PlayCard(TeamType::My, nullptr);
  hero_ready_ = false;
  MessageCenter::DispatchMessage(PVP::CardEvent::PlayCard);
}

void PvpCardControlLayer::DoDirectivitySkillCardEnd(const CardPtr& card, CardType kind) {
  PvpBaseCardView* view = ViewOf(card);
  view->Object().SetLocalRotation(engine::Quat(1, 0, 0, 0));
  view->CardDispearAnim(view->GetCardDispearPrefabPath(), arrwoArea.Get(), 1);
  // The card is not played yet. It is kept here while the player chooses, and OnEndDrag and
  // DragError look here for it.
  Cards().UseDirectivityCard = card;
  ShowSelectTarget(card, kind);
  Net().ShowHeroTargetAction(kind, card->Owner, true);
  view->HideCardView();
  MessageCenter::DispatchMessage(PVP::CardEvent::PlayCard);
}

void PvpCardControlLayer::ShowSelectTarget(const CardPtr& card, CardType kind) {
  PvpSceneController::Roles roles = Net().ShowHeroTargetAction(kind, card->Owner, true);
  PvpDirectivitySkillModel::SetSelectTargets(roles);
  const RolePtr owner = OwnerOf(card);
  // The owner joins the roles after the targets were handed over. The search keeps him from
  // entering the list twice when he is a target himself.
  if (owner && std::ranges::find(roles, owner) == roles.end()) roles.push_back(owner);
  PvpDirectivitySkillModel::SetSelectRoles(std::move(roles));
  PvpDirectivitySkillModel::SetRoleLayer();
  PVP::Stage::Screens().Show(PVP::Screen::DirectivitySkill, {{"card", engine::Value(card)}});
}

void PvpCardControlLayer::ResetErrorZoomCard() {
  // Cards that are still enlarged after the drag are set right here, whichever of them was played.
  for (const CardPtr& card : Cards().GetCards(TeamType::My))
    if (auto* view = card->IsZoom ? dynamic_cast<PvpCardView*>(ViewOf(card)) : nullptr)
      view->ZoomErrorReset();
}

void PvpCardControlLayer::DragEndFinish() {
  PvpCardModel& cards = Cards();
  cards.touchRole = nullptr;
  cards.SelectCard = cards.LastEnterCard = nullptr;
  cards.CurDragState = DragState::DragEnd;
  hero_ready_ = false;
}

void PvpCardControlLayer::DragError() {
  ResetDirectivityCard(DragState::DragEnd);
  // Reads SelectCard, so it has to come before DragEndFinish empties it.
  SendSortCard(Cards().SelectCard, SortCardType::Reset);
  DragEndFinish();
  Hand().HideAllHeroReadyAction();
  Net().ClearAllTargetAction();
}

void PvpCardControlLayer::ResetDirectivityCard(DragState state) {
  // Taken out first: closing its dialog may ask for this once more.
  const CardPtr card = std::exchange(Cards().UseDirectivityCard, nullptr);
  // With no card waiting there is no sound, and the drag state stays as it is, so DragError can
  // call this each time.
  if (!card) return;
  AudioMgr::PlayEffect("CardCancel");
  if (PvpBaseCardView* view = ViewOf(card)) view->ResetPlayCard();
  Cards().CurDragState = state;
  Hand().HideAllHeroReadyAction();
  Net().ClearAllTargetAction();
  SendSortCard(card, SortCardType::Reset);
}

void PvpCardControlLayer::PlayMySortCardAnim() {
  PVP::Stage::Cards().PlaySortCardAnim(TeamType::My, true, {});
}

/// Whatever the finger held goes home.
void PvpCardControlLayer::TakeBackSelectCard() {
  // Tweens still running under this name would work against the reset below. SelectCard stays set;
  // the callers clear it afterwards.
  engine::KillTweens(kDragTweens);
  const CardPtr card = Cards().SelectCard;
  PvpBaseCardView* view = ViewOf(card);
  if (!view) return;
  DragCardHeroIdelAction(card);
  view->DoTimeOutReset();
}

// ---------------------------------------------------------------- what the battle says

void PvpCardControlLayer::OnRoundTimer(const std::string& teamId) {
  // The mark of OnTimeOut is used up by the next timer, whoever it belongs to. If it is the
  // player's own and his turn still lasts, the turn goes on; if it is the other side's, the mark
  // is dropped without a message.
  const bool mine = Battle().IsMyTeam(teamId), had_run_out = std::exchange(my_time_is_up_, false);
  Battle().IsRoundTimeOut = !mine;
  // A choice may outlast the turn's time, and then brings some more.
  if (mine && had_run_out && Battle().CheckTurnMe())
    MessageCenter::DispatchMessage(PvpSceneController::TurnGoesOnEvent);
}
void PvpCardControlLayer::OnRoundTimerStop() {
  Battle().IsRoundTimeOut = false;
}

void PvpCardControlLayer::OnTimeOut() {
  Battle().IsRoundTimeOut = true;
  my_time_is_up_ = Battle().CheckTurnMe();
  Hand().Lock(HandLock::Turn);
  Hand().HideCardPower();
  if (pvpControlUILayer) pvpControlUILayer->EnableTurnButton(false);
  // Before DragError, which empties SelectCard and would leave nothing to take home.
  TakeBackSelectCard();
  Net().CancelSuperSkill();
  DragError();
}

void PvpCardControlLayer::OnCardReplaceEvent() {
  engine::KillTweens(kDragTweens);
  const CardPtr card = Cards().SelectCard;
  if (PvpBaseCardView* view = ViewOf(card)) {
    DragCardHeroIdelAction(card);
    // The hand is sorted only when the card has come back, whereas DragError below clears the drag
    // at once.
    view->Reset({this, [this] {
                   engine::LogUsual("OnCardReplaceEvent.......");
                   PlayMySortCardAnim();
                 }});
  }
  DragError();
}

void PvpCardControlLayer::BattleEndEvent() {
  Hand().Lock(HandLock::Turn);
  if (pvpControlUILayer) pvpControlUILayer->EnableTurnButton(false);
  // The same order as when the time runs out: first the card goes home, then the drag is cleared.
  TakeBackSelectCard();
  DragError();
  ReportDoing(Constant::EnumGameModelType::BattleEnd);
}

void PvpCardControlLayer::OnEventCardError() {
  PantlTouch->takes_touches = false;
  DragError();
}

}  // namespace Game
