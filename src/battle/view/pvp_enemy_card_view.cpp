/*
 * Moves one card of the opposing team through its life on the table: peeked at, dragged, played or
 * thrown away. The flags mIsZoom_, IsAnimDrag, IsFly and isPlayFlopCardAnim_ record which stage it
 * is in, and the touch methods consult them before they start a tween. PlayFlopCardAnim flies
 * either the card itself or, for a card that turns into another, a clone first; both ways end in
 * Dissolve. Tweens carry ids so that a later stage can kill those of an earlier one, and the
 * played and touched sequences report back through OnKill.
 */
#include "battle/view/pvp_enemy_card_view.h"

#include <array>
#include <utility>

#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/view/pvp_card_anim_tool.h"
#include "config/load_config_mgr.h"
#include "engine/window/window.h"
#include "foundation/audio_mgr.h"
#include "foundation/singleton.h"
#include "ui/parts/ui_sounds.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(PvpEnemyCardView)

namespace {

// Differs from the resting {0, 0, 180} of OnReset by a half turn about y.
constexpr engine::Vec3 kFaceUp{0, 180, 180};
constexpr float kFlight = 0.15f, kToBeRead = 0.7f;  // seconds

std::string RivalsDestruction() {
  return LoadConfigMgr::GetResourceCode(PvpCardModel::CardDestructionEffectPath);
}

void PlaySound(UIPlaySound::CommonSoundType sound) {
  AudioMgr::PlayEffect(UIPlaySound::NameOf(sound));
}

}  // namespace

void PvpEnemyCardView::InitCardInfo() {
  // Set before the base Init runs, so the rival's measures are in place by then. ResetMaxAngle and
  // the x positions of drags and discard rows build on them.
  cardDefaultScale_ = 0.2f;
  cardAddAnimScale_ = 0.21f;
  maxAngle = 32;
  oc.x = 260;
  RMax = RMin = 560;
  mCarPosYOffset_ = 65;
}

void PvpEnemyCardView::Init(const CardPtr& card, bool isHistoryCard) {
  InitCardInfo();
  PvpBaseCardView::Init(card, isHistoryCard);
  const std::string back = Battle().GetCardBackAssetPath(false);
  // With no path the sprite already on the image stays.
  if (!back.empty()) CardBack->sprite = UITools::LoadObject<engine::Sprite>(back);
}

void PvpEnemyCardView::OnReset() {
  PvpBaseCardView::OnReset();
  engine::Object& root = *RootTransform;
  // Anchor and pivot are both the middle of the top edge, so the card turns and scales about that
  // point.
  root.SetAnchors({0.5f, 1}, {0.5f, 1});
  root.SetPivot({0.5f, 1});
  root.SetLocalEuler({0, 0, 180});
  root.SetLocalScale(0.05f);
  CardTransform->ResetLocal();
  CardTransform->SetAnchoredPosition({0, 0});  // hangs from there
  // Open squeezes the face to a tenth of its width; a tween cut short would otherwise leave it
  // narrow for the next use.
  ImageFront->SetLocalScale(1);
  mIsZoom_ = isPlayFlopCardAnim_ = IsFly = false;
}

void PvpEnemyCardView::OnRecycle() {
  PvpBaseCardView::OnRecycle();
  mIsZoom_ = isPlayFlopCardAnim_ = false;
}

// The face is not redrawn through RefreshCard or RefreshCardImg here; FlipStart does that when the
// card is turned over.
void PvpEnemyCardView::DoReplaceCard(const CardPtr& newCard) {
  card_ = newCard;
  RefreshSkillConfigData();
  SetTalent(newCard);
}

void PvpEnemyCardView::ReOrderSibling() {
  Singleton<PvpNCardController>::Ref().ReOrderCardSibling(TeamType::Other);
}

// Narrows the fan for small hands. With maxAngle 32, two cards get 19 (1920 / 100, cut down),
// three get 24, four get 27, and any other number the full 32. Multiplying before dividing
// matters: 60 / 100 alone would be 0 in whole numbers.
int PvpEnemyCardView::ResetMaxAngle(int num) {
  switch (num) {
    case 2:
      return maxAngle * 60 / 100;
    case 3:
      return maxAngle * 75 / 100;
    case 4:
      return maxAngle * 85 / 100;
    default:
      return maxAngle;
  }
}

// ---------------------------------------------------------------- turned over

void PvpEnemyCardView::FlipStart(const CardPtr& card) {
  card_ = card;
  // Keeps Zoom out until Dissolve or OnReset lowers it again.
  IsFly = true;
  RefreshSkillConfigData();
  RefreshCard();
  RefreshCardImg();
  UpdateBuffEvent(card);
  ImageFront->SetActive(true);
}

void PvpEnemyCardView::FlipFinish() {
  CardBack->Object().SetActive(false);
}

// Turns the card over in one go, without a tween; the clone and the discard row use it.
void PvpEnemyCardView::FlipCard() {
  FlipStart(card_);
  FlipFinish();
}

void PvpEnemyCardView::UpdateBuffEvent(const CardPtr& card) {
  ChangeColor(card->ServerPower,
              Singleton<PvpCardBuffController>::Ref().ResetCardPower(*card, TeamType::Other));
}

/// The face widens out of its edge.
void PvpEnemyCardView::Open(float seconds) {
  // Only the width is squeezed. OutBack shoots a little past full width before it settles.
  ImageFront->SetLocalScale({0.1f, 1, 1});
  engine::ScaleTo(*ImageFront, 1, seconds).SetEase(engine::Ease::OutBack);
}

// ---------------------------------------------------------------- what the rival does with it

void PvpEnemyCardView::StopTouches(bool complete) {
  // Killing a zoom or a drag also fires its OnKill callback, so whoever waits for that touch is
  // released here.
  for (const char* id : {"EnemyZoom", "EnemyReZoom", "EnemyAnimDrag"}) engine::KillTweens(Id(id), complete);
}

void PvpEnemyCardView::Zoom(PVP::SortCardType ty, Once callback) {
  // A card that is flying, already zoomed, being played or in a sort animation must not get a
  // second tween on the same transform.
  if (!card_ || IsFly || mIsZoom_ || isPlayFlopCardAnim_ || IsPlaySortCardAnim) return;
  IsAnimDrag = false;
  mIsZoom_ = true;
  StopTouches(false);
  engine::Sequence peek;
  peek.Insert(0, engine::RotateTo(*RootTransform, mEulerAngles_, 0.6f));
  // Ends 20 units below the card's place in the hand, which mLocalPosition_ keeps; ReZoom returns
  // to that same value.
  peek.Insert(0, engine::MoveLocalTo(*RootTransform, mLocalPosition_ - engine::Vec3(0, 20, 0), 0.6f));
  peek.SetEase(engine::Ease::OutQuad).SetId(Id("EnemyZoom"));
  BattleEffectLight2->SetActive(true);
  PlaySound(UIPlaySound::CardCheck);
  // Only Auto goes back by itself. Otherwise the card stays out until ReZoom, ExitCard or a drag
  // takes over.
  if (ty == PVP::SortCardType::Auto) peek.OnComplete(this, [this] { ReZoom(); });
  peek.OnKill({}, callback);  // interrupted ones too: the rival's next touch waits for it
}

void PvpEnemyCardView::ReZoom() {
  // Comes before the check, so the light goes out even when the card is being played and must not
  // be pulled back to the hand.
  BattleEffectLight2->SetActive(false);
  if (!card_ || isPlayFlopCardAnim_) return;
  mIsZoom_ = IsAnimDrag = false;
  StopTouches(false);
  engine::Sequence back;
  back.Insert(0, engine::RotateTo(*RootTransform, mEulerAngles_, 0.3f));
  back.Insert(0, engine::MoveLocalTo(*RootTransform, mLocalPosition_, 0.3f));
  back.SetEase(engine::Ease::OutQuad).SetId(Id("EnemyReZoom"));
}

void PvpEnemyCardView::AnimDrag(Once callback) {
  if (!card_) return;
  // Another rival card is being played: the queued drag is dropped and this card returns to its
  // place.
  if (Cards().IsPlayEnemyCard()) {
    Cards().ClearReleaseSortCard(PVP::SortCardType::Drag);
    ReZoom();
    return;
  }
  mIsZoom_ = false;
  // Replaces mIsZoom_ as the mark of a card out of its place; ExitCard tests both, so a dragged
  // card still finds its way back.
  IsAnimDrag = true;
  StopTouches(false);
  engine::Sequence drag;
  drag.Insert(0, engine::RotateLocalTo(*RootTransform, {0, 0, -180}, 0.3f));
  drag.Insert(0, engine::MoveLocalTo(*RootTransform, LocalOf({oc.x, -200}), 0.3f));
  drag.SetEase(engine::Ease::OutQuad).SetId(Id("EnemyAnimDrag")).OnKill({}, callback);
}

void PvpEnemyCardView::ExitCard() {
  if (mIsZoom_ || IsAnimDrag) ReZoom();
}

// ---------------------------------------------------------------- played

bool PvpEnemyCardView::CheckHaveChangeCardBuff() const {
  return Singleton<PvpCardBuffController>::Ref().CheckBuffByTypesJustOne(
      TeamType::Other, card_->Id, std::array{PVP::StateType::TurnsInto});
}

void PvpEnemyCardView::PlayFlopCardAnim(engine::Object* effects, Once callback) {
  PlaySound(UIPlaySound::ShowCard);
  BattleEffectLight2->SetActive(false);
  // Raised before any tween is stopped. From here on Zoom and ReZoom leave the transform alone,
  // until OnReset or OnRecycle.
  isPlayFlopCardAnim_ = true;
  if (effects) Object().SetParent(effects);
  Cards().ClearSortCardData();
  FlipStart(card_);
  // A plain card takes 0.15 + 0.7 = 0.85 seconds before it dissolves. A changing one takes 0.15 +
  // 0.5 for the clone and 0.7 for the new face, 1.35 in all.
  if (CheckHaveChangeCardBuff())
    PlayChangeCardAnim(effects, AnimPlayCardEnemyTeamPos, kFlight, 0.5f, kToBeRead, std::move(callback));
  else
    PlayCardAnim(effects, AnimPlayCardEnemyTeamPos, kFlight, kToBeRead, std::move(callback));
}

void PvpEnemyCardView::Dissolve(engine::Object* effects) {
  IsFly = false;
  // A card with the Destroyed state goes with the destruction effect, others with the default one.
  if (PvpBuffController::CheckBuffByTypesJustOne(card_->Buffs, std::array{PVP::StateType::Destroyed}))
    CardDispearAnim(RivalsDestruction(), effects, 1);
  else
    CardDispearAnim(effects, 1);
}

void PvpEnemyCardView::PlayCardAnim(engine::Object* effects, engine::Vec3 flyToPos, float fFlyTime,
                                    float fDisplayTime, Once callback) {
  engine::KillTweens(Id("playSortCardAnim_"));
  // Should completing a zoom call ReZoom, the raised isPlayFlopCardAnim_ makes it return before it
  // starts a tween against this flight.
  StopTouches(true);
  engine::Object& root = *RootTransform;
  root.SetLocalEuler(kFaceUp);
  FlipFinish();
  // Lasts as long as the flight, so the face reaches full width on arrival.
  Open(fFlyTime);
  engine::Sequence flight;
  flight.Append(engine::MoveTo(root, flyToPos, fFlyTime));
  flight.Join(engine::ScaleTo(root, AnimPlayCardScale, fFlyTime));
  flight.Wait(fDisplayTime);
  // The area can be gone before the card lands, so it is held as a Ref and looked up only then.
  const engine::Ref<engine::Object> area = effects;
  // Dissolving needs a finished flight, while OnKill also runs for an interrupted one, so the
  // caller goes on in both cases.
  flight.OnComplete(this, [this, area] { Dissolve(area.Get()); }).OnKill({}, std::move(callback));
}

void PvpEnemyCardView::PlayChangeCardAnim(engine::Object* effects, engine::Vec3 flyToPos, float fFlyTime,
                                          float cloneDelay, float newCardDelay, Once callback) {
  const CardPtr clone = PvpCardAnimTool::CloneCardFromBuff(TeamType::Other, card_, PVP::StateType::TurnsInto);
  // Without a clone to show first, the card is played like any other, with newCardDelay as its
  // time on display.
  if (!clone || !clone->CardView)
    return PlayCardAnim(effects, flyToPos, fFlyTime, newCardDelay, std::move(callback));
  // This view stays active but unseen while the clone flies in its stead; ReplaceCloneCard sets
  // alpha back to 1.
  RootCanvasGroup->alpha = 0;
  engine::Object& root = *clone->CardView->RootTransform;
  root.SetLocalScale(RootTransform->LocalScale());
  root.SetLocalPosition(RootTransform->LocalPosition());
  root.SetLocalEuler(kFaceUp);
  clone->CardView->FlipCard();
  engine::Sequence flight;
  flight.Append(engine::MoveTo(root, flyToPos, fFlyTime));
  flight.Join(engine::ScaleTo(root, AnimPlayCardScale, fFlyTime));
  flight.Wait(cloneDelay);
  const engine::Ref<PvpEnemyCardView> self = this;
  const engine::Ref<engine::Object> area = effects;
  // Bound to no target, so it can run after this view is gone; hence the check of self. Capturing
  // clone keeps its card alive until then.
  flight.OnKill({}, Once([self, area, clone, newCardDelay, callback] {
                  if (self) self->ReplaceCloneCard(area.Get(), clone, newCardDelay, callback);
                }));
}

void PvpEnemyCardView::ReplaceCloneCard(engine::Object* effects, CardPtr clone, float newCardDelay,
                                        Once callback) {
  // The new card takes over the clone's place and size, so the change happens on the spot. If the
  // clone's view has gone, it appears where it already was.
  if (clone->CardView) {
    const engine::Object& from = *clone->CardView->RootTransform;
    RootTransform->SetLocalPosition(from.LocalPosition());
    RootTransform->SetLocalScale(from.LocalScale());
    clone->CardView->CardDispearAnim(effects, 1);
    clone->CardView->DestoryCardView(true, 0);
  }
  RootTransform->SetLocalEuler(kFaceUp);
  FlipCard();
  // Shown only after place, turn and face are set.
  RootCanvasGroup->alpha = 1;
  engine::Sequence look;
  look.Wait(newCardDelay);
  // A sequence with nothing but a wait has no tweened object, so its target is named here.
  look.SetTarget(*this);
  const engine::Ref<engine::Object> area = effects;
  look.OnComplete(this, [this, area] { Dissolve(area.Get()); }).OnKill({}, callback);
}

// ---------------------------------------------------------------- discarded

void PvpEnemyCardView::PlayRemoveOverfollCardEffect(engine::Object* effects, TeamType side, Once callback) {
  CardDispearAnim(RivalsDestruction(), effects, 1);
  PlayRemoveCardAnim(side, std::move(callback), 0.55f);
}

// The effect key is ignored: the default dissolve is used whatever it says.
void PvpEnemyCardView::PlayRemoveCardWithEffectAnim(std::string_view, engine::Object* effects, TeamType side,
                                                    Once callback) {
  CardDispearAnim(effects, 1);
  PlayRemoveCardAnim(side, std::move(callback), 0);
}

void PvpEnemyCardView::PlaySpecialRemoveCardAnim(int index, int count, engine::Object* effects, TeamType side,
                                                 Once callback) {
  engine::KillTweens(Id("playSortCardAnim_"));
  engine::Object& root = *RootTransform;
  root.SetLocalEuler(kFaceUp);
  FlipCard();
  const float step = root.Size().x / 2 + 10;
  // Centres the row on oc.x. Cards shrink to half size, so a step of half a width plus 10 leaves a
  // gap of 10. For a width of 200 the step is 110: three cards stand at 150, 260 and 370, two at
  // 205 and 315.
  const float x = oc.x + step * (static_cast<float>(index) - static_cast<float>(count - 1) / 2);
  engine::Sequence row;
  row.Insert(0, engine::MoveLocalTo(root, LocalOf({x, -320}), 0.5f));
  row.Insert(0, engine::ScaleTo(root, 0.5f, 0.5f));
  row.Wait(0.5f);
  row.SetEase(engine::Ease::OutQuad);
  const engine::Ref<engine::Object> area = effects;
  // Runs after half a second of moving and half a second of standing in the row.
  row.OnComplete(this, [this, area, side, callback] {
    CardDispearAnim(RivalsDestruction(), area.Get(), 1);
    PlayRemoveCardAnim(side, callback, 0.55f);
  });
}

}  // namespace Game
