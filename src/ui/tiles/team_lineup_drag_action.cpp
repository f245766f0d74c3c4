/*
 * Lets cards of a lineup be moved by dragging. OnBeginDrag lifts the tile into the drag layer,
 * OnDrag records the finger, Update moves the card after it, and OnEndDrag exchanges two cards,
 * takes one out or sends it home. canDrag_ marks the place whose card is lifted, while the shared
 * IsDraging keeps other places from starting a drag. Init has to come first, as it supplies the
 * drag layer.
 */
#include "ui/tiles/team_lineup_drag_action.h"

#include <algorithm>
#include <cmath>

#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/motion/tween.h"
#include "engine/ui/list_view.h"
#include "foundation/audio_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/cards/lineup_events.h"

namespace Game {

DESCRIBED(TeamLineupDragAction)

namespace {

constexpr float kLifted = 1.15f;  // how much larger a lifted card is
constexpr float kFollow = 18;     // shares of the way to the finger, a second
constexpr float kMostTilt = 16;   // degrees
constexpr float kFlight = 0.22f;  // seconds
constexpr float kDimmed = 0.45f;

}  // namespace

void TeamLineupDragAction::Init(CardItemType kind, size_t place, engine::Object& dragLayer) {
  kind_ = kind;
  place_ = place;
  TranDragParent = dragLayer;
  ShowError(false);
  Glow->Object().SetActive(false);
}

TeamLineupModel::Lineup TeamLineupDragAction::Edited() const {
  // Any type other than Peak edits the current lineup.
  return TeamLineupType == static_cast<int>(TeamLineupModel::TeamLineupTy::Peak)
             ? TeamLineups().GetPeakTeamLineup()
             : TeamLineups().GetCurTeamLineup();
}

// `tile` must not be the one already held here, because Clear gives that one back to its pool.
void TeamLineupDragAction::SetTile(CommonCardBase& tile, const engine::Vec3* from) {
  Clear();
  ShowError(false);
  tile_ = tile;
  tile.Object().SetParent(TranDrag.Get());
  tile.Object().ResetLocal();
  if (!from) return;
  // The tile was seated first to reset its local transform; FlyHome then starts from this point.
  tile.Object().SetPosition(*from);
  FlyHome(kFlight);
  Flash();
}

void TeamLineupDragAction::Clear() {
  // Comes before tile_ is emptied, since LetGo still has to turn the tile's touch on again.
  LetGo();
  if (tile_) {
    engine::DropTweens(tile_->Object());
    tile_->DoRecycle();
  }
  tile_ = nullptr;
}

// ---- The drag ----

bool TeamLineupDragAction::IsFor(const TeamLineupDragAction& card) const {
  return kind_ == card.kind_ && TeamLineupType == card.TeamLineupType;
}

// None over its own place, or over one of another kind or lineup. OnEndDrag then treats the drop
// as one beside the places.
TeamLineupDragAction* TeamLineupDragAction::PlaceUnder(const engine::PointerEvent& event) const {
  auto* place = event.hit ? event.hit->GetAbove<TeamLineupDragAction>() : nullptr;
  return place && place != this && place->IsFor(*this) ? place : nullptr;
}

/// The scale with which its card looks in the drag layer as it does in its place.
float TeamLineupDragAction::SizeThere() const {
  // A seat at world scale 0.8 and a layer at 0.5 give 1.6; a lifted card then grows to 1.6 * 1.15
  // = 1.84.
  return TranDrag->WorldScale().x / TranDragParent->WorldScale().x;
}

void TeamLineupDragAction::MarkPlaces(bool dragging) {
  // Finds only places below the parent of the drag layer, so all of them have to lie there.
  for (auto* place : TranDragParent->Parent()->GetAllBelow<TeamLineupDragAction>()) {
    const bool fits = place->IsFor(*this);
    // Otherwise a Flash still running would go on changing the alpha set here.
    engine::KillTweens(*place->Glow);
    place->Glow->color = place->Glow->color.WithAlpha(place == this ? 0.3f : 0.75f);
    place->Glow->Object().SetActive(dragging && fits);
    if (auto* group = place->Get<engine::CanvasGroup>())
      engine::FadeTo(*group, dragging && !fits ? kDimmed : 1, 0.15f);
  }
}

void TeamLineupDragAction::OnBeginDrag(const engine::PointerEvent& event) {
  if (TeamLineups().IsDraging || !tile_ || !TranDragParent) return;
  TeamLineups().IsDraging = canDrag_ = true;
  tilt_ = 0;
  pointer_ = event.In(*TranDragParent);
  tile_->EnableTouch(false);  // else it would hide what lies below it
  engine::Object& card = tile_->Object();
  // The card may still be flying home from an earlier drag; that flight must not pull at it now.
  engine::KillTweens(card);
  card.SetParent(TranDragParent.Get(), /*keep_world=*/true);
  engine::ScaleTo(card, SizeThere() * kLifted, 0.12f);
  MarkPlaces(true);
  AudioMgr::PlayEffect("Btn001");
}

void TeamLineupDragAction::OnDrag(const engine::PointerEvent& event) {
  if (!canDrag_) return;
  pointer_ = event.In(*TranDragParent);
  const engine::Rect screen = TranDragParent->LocalRect();
  if (screen.Contains(pointer_)) return;
  // With canDrag_ off, later OnDrag and OnEndDrag calls of this gesture return at once.
  LetGo();  // the rest of the gesture counts for nothing
  FlyHome(kFlight);
}

void TeamLineupDragAction::Update() {
  // The sign also shows while the place's own card is lifted away.
  Sign->SetActive(!tile_ || canDrag_);
  if (!canDrag_ || !tile_) return;
  // Makes the pace independent of the frame rate: a frame of 1/60 s covers 1 - exp(-0.3), about
  // 26% of the way, and two frames of 1/120 s cover the same together.
  const float share = 1 - std::exp(-kFollow * engine::World::Get().Time.delta);
  engine::Object& card = tile_->Object();
  const engine::Vec2 place(card.LocalPosition());
  // Also drives the tilt: a finger 50 units to the right aims at -6 degrees, and from about 133
  // units on kMostTilt limits it.
  const engine::Vec2 way = pointer_ - place;
  card.SetLocalPosition(engine::Vec3(place + way * share, 0));
  // Paper: it hangs behind the hand and swings back.
  tilt_ += (std::clamp(-way.x * 0.12f, -kMostTilt, kMostTilt) - tilt_) * share;
  card.SetLocalEuler({0, 0, tilt_});
}

void TeamLineupDragAction::OnEndDrag(const engine::PointerEvent& event) {
  if (!canDrag_) return;
  LetGo();
  const TeamLineupModel::Lineup lineup = Edited();
  if (event.cancelled || !lineup) return FlyHome(kFlight);
  if (TeamLineupDragAction* other = PlaceUnder(event)) {
    // The model and the tiles are exchanged together, so each place still holds the card that the
    // lineup names for it. The other place may be empty; then tile_ is null after the swap and the
    // first FlyHome does nothing.
    TeamLineupModel::Exchange(*lineup, kind_, place_, other->place_);
    std::swap(tile_, other->tile_);
    FlyHome(kFlight);
    other->FlyHome(kFlight * 0.6f);
    other->Flash();
    AudioMgr::PlayEffect("Btn001");
    // Sent last, when lineup and tiles agree again.
    MessageCenter::DispatchMessage(kLineupCardsMoved);
  } else if (event.hit && event.hit->GetAbove<engine::ListView>()) {
    TeamLineupModel::TakeOut(*lineup, kind_, place_);
    Clear();
    AudioMgr::PlayEffect("Btn001");
    MessageCenter::DispatchMessage(kLineupChanged);
  } else {
    FlyHome(kFlight);
  }
}

void TeamLineupDragAction::OnDisable() {
  if (!canDrag_) return;
  LetGo();
  // No flight here: zero seconds seats the card at once.
  FlyHome(0);
}

// Does nothing unless this place is dragging, so Clear can call it at any time.
void TeamLineupDragAction::LetGo() {
  if (!canDrag_) return;
  TeamLineups().IsDraging = canDrag_ = false;
  if (tile_) tile_->EnableTouch(true);
  MarkPlaces(false);
}

// ---- How it lands ----

void TeamLineupDragAction::FlyHome(float seconds) {
  if (!tile_) return;
  engine::Object& card = tile_->Object();
  engine::KillTweens(card);
  // Holds its own references to seat and tile, because tile_ may name another card by the time the
  // flight ends.
  const auto land = [seat = TranDrag, tile = tile_] {
    if (!seat || !tile) return;
    tile->Object().SetParent(seat.Get());
    tile->Object().ResetLocal();
  };
  if (seconds <= 0 || !TranDragParent) return land();
  // Above all places until it has arrived.
  card.SetParent(TranDragParent.Get(), /*keep_world=*/true);
  const engine::Vec3 home = TranDragParent->WorldToLocal(TranDrag->Position());
  engine::Sequence flight;
  flight.Append(engine::MoveLocalTo(card, {home.x, home.y, 0}, seconds).SetEase(engine::Ease::OutCubic))
      .Join(engine::RotateLocalTo(card, engine::Vec3(0), seconds))
      .Join(engine::ScaleTo(card, SizeThere(), seconds).SetEase(engine::Ease::OutBack))
      .Then(this, land);
  flight.SetTarget(card);
}

void TeamLineupDragAction::Flash() {
  // Stops an earlier flash, whose end would switch off the glow in the middle of this one. The
  // glow stays full for the 0.22 s of a flight and then fades within 0.3 s.
  engine::KillTweens(*Glow);
  Glow->Object().SetActive(true);
  Glow->color = Glow->color.WithAlpha(1);
  engine::FadeTo(*Glow, 0, 0.3f).SetDelay(kFlight).OnComplete(this, [this] {
    Glow->Object().SetActive(false);
  });
}

}  // namespace Game
