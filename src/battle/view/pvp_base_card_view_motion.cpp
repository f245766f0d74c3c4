// How cards move: the fan of a hand, joining it and leaving it.

#include <algorithm>
#include <cmath>
#include <numbers>

#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/view/pvp_base_card_view.h"
#include "battle/view/pvp_card_anim_tool.h"
#include "engine/core/log.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "ui/parts/ui_sounds.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

// Multiply an angle in degrees by this before it goes to sin, cos or tan; the layout itself counts
// in degrees.
constexpr float kDegree = std::numbers::pi_v<float> / 180;

void Play(UIPlaySound::CommonSoundType sound) {
  AudioMgr::PlayEffect(UIPlaySound::NameOf(sound));
}

/// The way from one angle to another, the shorter way round.
float Turned(float from, float to, float share) {
  // The remainder lies between -180 and 180, so the turn stays under half a circle. From 350 to 10
  // it is 20, and at share 1 the result is 370, the same direction as 10; the sum is not brought
  // back below 360.
  return from + std::remainder(to - from, 360.f) * share;
}

}  // namespace

// ---------------------------------------------------------------- the fan

void PvpBaseCardView::PlaySortCardAnim(TeamType side, bool needAnim, Once callback) {
  PlaySortCardAnim(side, needAnim, cardFlyHomeTime_, cardSortTime_, std::move(callback));
}

void PvpBaseCardView::PlaySortCardAnim(TeamType side, bool needAnim, float playFlyTime, float playSortTime,
                                       Once callback) {
  // Stays set on the view that asked for the layout until `finish` runs, however many cards take
  // part.
  IsPlaySortCardAnim = true;
  const engine::Ref<PvpBaseCardView> self = this;
  const Once finish([self, callback] {
    if (self) self->IsPlaySortCardAnim = false;
    callback();
  });
  // The radius and the angle are renewed before they are read, since the number of cards may have
  // changed since the last layout.
  ResetCardAreaRMax();
  const PVP::Cards cards = Cards().GetCards(side);
  const int count = static_cast<int>(cards.size());
  const int angle = ResetMaxAngle(count);
  // The angle is divided by the count below, so an empty hand has to leave here.
  if (count < 1) return;

  // The last card that comes to rest here ends the layout.
  int last = count - 1;
  while (last >= 0 && (!cards[last]->CardView || cards[last]->CardView->IsFly)) --last;

  const bool other = side == TeamType::Other;
  // The chord between two neighbours on the circle. With a radius of 1000, an angle of 30 and 5
  // cards, each has 6 degrees and the chord is 2 * 1000 * sin(3°), about 105.
  const float step =
      2 * RReal * std::sin(static_cast<float>(angle) / static_cast<float>(count) / 2 * kDegree);
  // The left edge of a fan centred on 90 degrees, less a slight tilt. An angle of 30 gives 30 + 75
  // - 0.35 = 104.65. The halving is done in whole numbers, so an odd angle loses half a degree.
  const float first = static_cast<float>(angle + (180 - angle) / 2) - 0.35f;
  for (int i = 0; i < count; ++i) {
    const engine::Ref<PvpBaseCardView> view = cards[i]->CardView;
    if (!view) continue;
    if (view->IsFly) {
      engine::LogUsual("skip playSortCardAnim name:{}", cards[i]->Name);
      continue;
    }
    // Each card lies in the middle of its own slice, from left to right. With 5 cards over 30
    // degrees the first gets 101.65, the third 89.65 and the last 77.65, which become turns of
    // 11.65, -0.35 and -12.35.
    float direction =
        first - (static_cast<float>(i) + 0.5f) * static_cast<float>(angle) / static_cast<float>(count);
    // The other side's fan is the same one turned by half a circle: its cards stand on their
    // heads, run from right to left, and the centre of the circle changes sign in y.
    if (other) direction -= 180;
    const engine::Vec2 place{RReal * std::cos(direction * kDegree) + oc.x,
                             RReal * std::sin(direction * kDegree) + (other ? -oc.y : oc.y)};
    const float turn = direction - 90;
    // The step is measured in the parent's units; dividing by the scale turns it into the card's
    // own. At a scale of 0.6 a step of 105 becomes 175.
    view->LieInFan(step / cardDefaultScale_, i == count - 1, place, turn);
    if (view->IsAnimDrag) {  // under a finger: it only learns where it belongs now
      if (other) view->RootTransform->SetLocalScale(view->cardDefaultScale_);
      view->SaveAngleAndPosition({0, 0, turn}, view->LocalOf(place));
    } else if (needAnim) {
      // A card already at its resting size is taken to lie in the hand and shifts within the sort
      // time. One of another size is still arriving and takes the flight time.
      const float now = view->RootTransform->LocalScale().x;
      const bool rests = std::abs(now - cardDefaultScale_) < 1e-4f;
      engine::Sequence glide = view->GlideTo(place, turn, rests ? playSortTime : playFlyTime);
      if (i == last) glide.OnKill({}, finish);
    } else {
      // Killing a glide can run its OnKill handler, and that may take the view away, so the
      // reference is tested again before use.
      engine::KillTweens(view->Id("playSortCardAnim_"));
      if (view) view->Place(place, turn);
    }
  }
}

// Turns an anchored position into a local one for the same parent. Their difference is fixed while
// anchors and parent stay as they are: with local (0, -300) and anchored (0, 60) it is (0, -360),
// so anchored (100, 80) becomes local (100, -280).
engine::Vec3 PvpBaseCardView::LocalOf(engine::Vec2 anchored) const {
  const engine::Vec2 anchor =
      engine::Vec2(RootTransform->LocalPosition()) - RootTransform->AnchoredPosition();
  return {anchor + anchored, 0};
}

// Brings the card at once to the place, turn and scale where GlideTo would end, and calls
// DoKeepTransformEvent as the last step of a glide does. Running glides are stopped first, or
// their next step would move the card away again.
void PvpBaseCardView::Place(engine::Vec2 anchored, float turn) {
  StopGliding();
  engine::KillTweens(Id("ResetMoveAnim_"));  // it leads to the old place
  RootTransform->SetAnchoredPosition(anchored);
  RootTransform->SetLocalScale(cardDefaultScale_);
  RootTransform->SetLocalEuler({0, 0, turn});
  DoKeepTransformEvent();
}

/// An older glide of the same card goes on, and ends when it would have, but moves it no more.
engine::Sequence PvpBaseCardView::GlideTo(engine::Vec2 anchored, float turn, float seconds) {
  engine::KillTweens(Id("ResetMoveAnim_"));
  // The number marks this glide as the newest. Older ones compare their own number with it in
  // `move` and write nothing more, while their OnKill handlers still come at the expected time.
  const uint32_t glide = ++glides_;
  SaveAngleAndPosition({0, 0, turn}, LocalOf(anchored));  // a finger may send it home before it is there
  // The start is read once, here. Each step blends between this start and the goal, so rounding
  // does not add up and other writers do not shift the path.
  const engine::Vec2 from = RootTransform->AnchoredPosition();
  const engine::Vec3 from_turn = RootTransform->LocalEuler();
  const float from_scale = RootTransform->LocalScale().x;
  const float height = RootTransform->LocalPosition().z;
  const auto move = [=, this](float share) {
    if (glide != glides_) return;
    if (IsAnimDrag) return;  // a finger has taken it
    const float scale = std::lerp(from_scale, cardDefaultScale_, share);
    engine::Object& root = *RootTransform;
    root.SetAnchoredPosition(glm::mix(from, anchored, share));
    // Must follow SetAnchoredPosition: x and y are read back from it, and this line changes the
    // depth alone, which sinks to 0.
    root.SetLocalPosition({engine::Vec2(root.LocalPosition()), std::lerp(height, 0.f, share)});
    root.SetLocalEuler(
        {Turned(from_turn.x, 0, share), Turned(from_turn.y, 0, share), Turned(from_turn.z, turn, share)});
    root.SetLocalScale(scale);
    // Reached with the last step of a glide that is still the newest and not under a finger; an
    // interrupted one does not get here.
    if (share >= 1) DoKeepTransformEvent();
    if (card_->IsZoom) FollowRoot();
  };
  engine::Sequence sequence;
  // One value from 0 to 1 drives place, turn, depth and scale, so that they share one easing and
  // arrive together.
  sequence.Append(engine::ValueTo(*this, [] { return 0.f; }, move, 1, seconds));
  // StopCardSortAnim, CheckCardSortAnimPlaying and the layout without animation find the glide by
  // this name.
  sequence.SetEase(easeCardFlyHomeTime_).SetId(Id("playSortCardAnim_")).SetTarget(*this);
  return sequence;
}

/// The lifted picture stays above its place.
void PvpBaseCardView::FollowRoot() {
  // Both tweens would compete with the position set below, which is renewed at each step of the
  // glide.
  engine::KillTweens(Id("Zoom_"));
  engine::KillTweens(Id("ResetMoveAnim_"));
  CardTransform->SetLocalPosition(LiftedPosition());
}

// Adding 180 degrees leaves the tangent as it is, so the slope is that of the card's tilt. The
// more it leans, the higher the picture goes: a width of 200 at 10 degrees adds about 9 to the 300
// above the root.
engine::Vec3 PvpBaseCardView::LiftedPosition() const {
  const engine::Vec3 root = RootTransform->LocalPosition();
  const float slope = std::tan((RootTransform->LocalEuler().z + 180) * kDegree);
  return {root.x, std::abs(RootTransform->Size().x * slope) * 0.25f + root.y + 300, 0};
}

// A card may have been caught while fading in, hence the full alpha before its glide is killed.
void PvpBaseCardView::StopCardSortAnim(TeamType side) {
  for (const CardPtr& card : Cards().GetCards(side)) {
    if (!card->CardView) continue;
    card->CardView->RootCanvasGroup->alpha = 1;
    engine::KillTweens(card->CardView->Id("playSortCardAnim_"));
  }
}

bool PvpBaseCardView::CheckCardSortAnimPlaying() const {
  return card_ && engine::IsTweening(Id("playSortCardAnim_"));
}

// ---------------------------------------------------------------- joining a hand

void PvpBaseCardView::FadeIn(float seconds) {
  // Starts from the present alpha, so callers set that first: 0.3 for a card that flies in, 0 for
  // one that appears in its place.
  engine::FadeTo(*RootCanvasGroup, 1, seconds).SetEase(engine::Ease::Linear);
}

// A pop in the centre, then the layout of the whole hand. The pop ends at 0.12 of the add scale,
// for instance 0.65 * 0.12 = 0.078; as that is not the resting size, PlaySortCardAnim gives this
// card the flight time.
void PvpBaseCardView::PlayAddCardAnim(TeamType side, Once callback) {
  if (side == TeamType::My) Play(UIPlaySound::UiCard);
  RootCanvasGroup->alpha = 0.3f;
  FadeIn(cardFlyCenterTime_);
  engine::Sequence pop;
  pop.Append(engine::ScaleTo(*RootTransform, cardAddAnimScale_ * 0.12f, cardFlyCenterTime_));
  if (side == TeamType::My)
    pop.Join(engine::RotateLocalTo(*RootTransform, engine::Vec3(0), cardFlyCenterTime_));
  pop.SetEase(easeCardFlyCenterTime_).SetId(Id("PlayAddCardAnim"));
  // The layout follows only when the pop runs to its end. `callback` hangs on the pop and not on
  // the layout, so it does not wait for the hand to settle.
  pop.OnComplete(this, [this, side] { PlaySortCardAnim(side, true, nullptr); });
  pop.OnKill({}, callback);
}

// The hand makes room while the card is still invisible; effect, fade and scale begin when the
// layout has finished.
void PvpBaseCardView::PlayNoMoveAddCardAnim(TeamType side, Once callback) {
  engine::KillTweens(Object());
  Play(UIPlaySound::CardCreate);
  RootCanvasGroup->alpha = 0;
  const engine::Ref<PvpBaseCardView> self = this;
  PlaySortCardAnim(side, true, cardNoFlyHomeTime_, cardNoSortTime_, [self, callback] {
    // Without the view there is nothing left to show, but whoever waits must still be told.
    if (!self) return callback();
    self->FxAddCardAriseEffect();
    self->FadeIn(self->fadeTime_);
    // Lasts as long as the fade and carries `callback`, so the caller hears when the card is fully
    // visible.
    engine::ScaleTo(*self->RootTransform, self->cardDefaultScale_, self->fadeTime_)
        .SetEase(self->easeCardFlyCenterTime_)
        .OnKill({}, callback);
  });
}

void PvpBaseCardView::PlayNoMoveAddCardAnimNoEffect(TeamType side, Once callback) {
  engine::KillTweens(Object());
  Play(UIPlaySound::CardCreate);
  PlaySortCardAnim(side, true, cardNoFlyHomeTime_, cardNoSortTime_, std::move(callback));
}

// Lays the cards of a side in a straight row, centred on the parent and dealt one after the other.
// With no cards the loop does not run, and neither `middle` nor `fit` is used.
void PvpBaseCardView::PlayCardFlyAnim(TeamType side, Once callback) {
  const PVP::Cards cards = Cards().GetCards(side);
  const float middle = static_cast<float>(cards.size() - 1) / 2;
  // Cards are anchored to the parent's lower edge, so half its height leads to the middle.
  const float height = RootTransform->Parent() ? RootTransform->Parent()->Size().y / 2 : 0;
  // In taller windows they are larger, and stay in the middle between the title and the buttons.
  const engine::Object* canvas = LayerManager::GetInstance().GetRootCanvas();
  const float spare =
      canvas && side == TeamType::My ? std::max(0.0f, canvas->Size().y - Constant::DesignResolution.y) : 0;
  constexpr float kTwice = 1400;  // spare height that would double them
  constexpr float kDown = 0.2f;   // of the spare height
  constexpr float kRoom = 1500;   // of the narrowest screen: a hand of six or more stands closer, and smaller
  // The smaller of growth and room wins, and it applies to spacing and size alike. Spare height of
  // 700 would allow 1.5; if the step were 300, five cards would allow 1500 / 1500 = 1 and six
  // about 0.83.
  const float fit =
      std::min(1 + spare / kTwice, kRoom / (AnimInitCardStep * static_cast<float>(cards.size())));
  for (size_t i = 0; i < cards.size(); ++i) {
    const engine::Ref<PvpBaseCardView> view = cards[i]->CardView;
    if (!view) continue;
    engine::Object& root = *view->RootTransform;
    // PvpCardView::OnReset leaves the scale at 0. Such a card starts tilted and set back in depth;
    // one already visible flies from where it is.
    if (root.LocalScale().x == 0) {  // not shown yet
      root.SetLocalEuler({60, 10, 0});
      root.SetLocalPosition(root.LocalPosition() + engine::Vec3(0, 0, 10));
    }
    const std::string id = view->Id("PlayCardFlyAnim_");
    engine::KillTweens(id);
    // Four cards have their middle at 1.5 and stand at -1.5, -0.5, 0.5 and 1.5 steps.
    const float x = (static_cast<float>(i) - middle) * AnimInitCardStep * fit;
    engine::Sequence flight;
    flight.Insert(0, engine::RotateLocalTo(root, engine::Vec3(0), 0.4f));
    flight.Insert(0, engine::ScaleTo(root, AnimInitCardScale * fit, 0.4f));
    flight.Insert(
        0, engine::MoveLocalTo(root, view->LocalOf({x, height + AnimInitCardY - kDown * spare}), 0.4f));
    // Flights take 0.4 s and start 0.2 s apart, so neighbours overlap; the fifth card starts at
    // 0.8 s and lands at 1.2 s.
    flight.SetDelay(static_cast<float>(i) * 0.2f).SetId(id);
    flight.OnKill({}, [callback] {});  // kept until the last one is there
  }
}

// ---------------------------------------------------------------- changing and leaving

void PvpBaseCardView::PlayChangeCardAnim(TeamType side, Once callback) {
  const CardPtr clone = PvpCardAnimTool::CloneCardFromBuff(side, card_, PVP::StateType::TurnsInto);
  // Without a picture of the new skill to show, the change is played as a card that joins the
  // hand.
  if (!clone || !clone->CardView) return PlayAddCardAnim(side, std::move(callback));
  // The card itself hides while its clone flies; ReplaceCloneCard makes it visible again.
  RootCanvasGroup->alpha = 0;
  engine::Object& root = *clone->CardView->RootTransform;
  engine::Sequence flight;
  flight.Insert(0, engine::MoveTo(root, AnimPlayCardMyTeamPos, 0.4f));
  flight.Insert(0, engine::RotateLocalTo(root, engine::Vec3(0), 0.4f));
  flight.Insert(0, engine::ScaleTo(root, AnimPlayCardScale, 0.4f));
  flight.SetEase(easeCardFlyHomeTime_);
  const engine::Ref<PvpBaseCardView> self = this;
  flight.OnKill({}, Once([self, side, clone, callback] {
                  if (self) self->ReplaceCloneCard(side, clone, callback);
                }));
}

void PvpBaseCardView::ReplaceCloneCard(TeamType side, CardPtr clone, Once callback) {
  const engine::Ref<PvpBaseCardView> self = this;
  engine::Sequence look;
  // Half a second to look at the clone before the real card takes its place.
  look.Wait(0.5f);
  look.OnKill({}, Once([self, side, clone, callback] {
                if (self && clone->CardView) {
                  // The card takes over the clone's pose so that the exchange does not show. Local
                  // values are copied, which fits as long as both roots have the same kind of
                  // parent.
                  const engine::Object& from = *clone->CardView->RootTransform;
                  engine::Object& root = *self->RootTransform;
                  root.SetLocalPosition(from.LocalPosition());
                  root.SetLocalRotation(from.LocalRotation());
                  root.SetLocalScale(from.LocalScale());
                }
                // Comes before the test of `self`, so the clone is cleared away even if the card's
                // own view is gone.
                PvpCardAnimTool::DestoryCardWithDispearAnim(side, clone, 2.4f);
                if (!self) return;
                Play(UIPlaySound::UiCard);
                self->RootCanvasGroup->alpha = 1;
                // The card rests for 0.3 s where the clone was, then the layout takes it into the
                // hand and carries `callback` on.
                self->Invoke("AnimResetChangeCard", 0.3f, 0,
                             [self, side, callback] { self->PlaySortCardAnim(side, callback); });
              }));
}

void PvpBaseCardView::PlayReplaceCardAnim(const CardPtr& newCard, Once) {
  DoReplaceCard(newCard);
}

void PvpBaseCardView::PlayRemoveCardAnim(TeamType side, Once, float delayTime) {
  // A view without a root, or with an inactive one, is left alone, and the hand is not laid out
  // again for it.
  if (!RootTransform || !RootTransform->ActiveSelf()) return;
  DestoryCardView(false, delayTime);
  PlaySortCardAnim(side, nullptr);
}

}  // namespace Game
