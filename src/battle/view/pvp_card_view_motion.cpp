// How the player's cards answer his finger, and how they leave his hand.

#include <algorithm>
#include <cmath>

#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "battle/view/pvp_card_view.h"
#include "config/load_config_mgr.h"
#include "foundation/audio_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/player/tutorial_model.h"
#include "ui/parts/ui_sounds.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

// Unlike the ids made with Id(), this one is the same for every card, so killing it ends the drag
// tweens whichever card started them.
constexpr const char* kDrag = "CardDragEffect";
// AnimCardDragEffect leans the picture by half the distance moved, so 18 units between two events
// already reach this limit.
constexpr float kMostLean = 9;  // degrees
constexpr float kFaceFrame = 9;
constexpr float kDragged = 0.4f;  // its size
constexpr float kHop = 190, kStickOut = 45;
constexpr float kLowHop = 90;     // where its name is in sight anyway, and the heroes' feet are near
constexpr float kFlatter = 1.8f;  // the fan, where that brings the cards' feet into sight

/// How much of its cards the lower edge of the screen shows.
enum class HandRoom {
  Heads,  // their feet lie below it
  Feet,   // if the fan is flat
  Plenty,
};
// A height of exactly 1000 still counts as Feet and one of exactly 800 as Heads. Without a root
// canvas the height is 0, which gives Heads.
HandRoom RoomForHand() {
  const engine::Object* canvas = LayerManager::GetInstance().GetRootCanvas();
  const float height = canvas ? canvas->Size().y : 0;
  return height > 1000 ? HandRoom::Plenty : height > 800 ? HandRoom::Feet : HandRoom::Heads;
}

std::string Destruction() {
  return LoadConfigMgr::GetResourceCode(PvpCardModel::CardDestructionEffectPath);
}

}  // namespace

/// Does something that puts the card elsewhere at once, while its picture stays and then glides after it.
template <class Change>
void PvpCardView::Glide(float seconds, engine::Ease ease, Change change) {
  engine::Object& picture = *Picture;
  // Place, turn and size are noted in world terms before change() runs, because moving
  // CardTransform carries the picture along with it.
  const engine::Vec3 place = picture.Position();
  const engine::Quat turn = picture.Rotation();
  const float size = picture.WorldScale().x;
  change();
  const float holder = CardTransform->WorldScale().x;
  // The card is already at its new place here. A hidden picture, or a size of 0 that would spoil
  // the division below, just goes along without a glide.
  if (size <= 0 || holder <= 0 || !picture.Active()) return;
  engine::KillTweens(picture);
  picture.SetPosition(place);
  picture.SetRotation(turn);
  // The old world size is turned into a local scale under the new holder. A picture seen at 0.5
  // whose holder has grown to 1.25 starts at 0.4 and glides to 1, so nothing jumps on the first
  // frame.
  picture.SetLocalScale(size / holder);
  engine::MoveLocalTo(picture, engine::Vec3(0), seconds).SetEase(ease);
  engine::RotateLocalTo(picture, engine::Vec3(0), seconds);
  engine::ScaleTo(picture, 1, seconds).SetEase(ease);
}

// ---------------------------------------------------------------- new in the hand

/// It slips in while the turn is announced. Then it hops up, and sticks out until it is touched or the turn
/// ends.
void PvpCardView::PlayAddCardAnim(TeamType side, Once callback) {
  PvpBaseCardView::PlayAddCardAnim(side, std::move(callback));
  constexpr float kAnnounced = 1.05f;
  // The name given here is what DrawIn and Zoom cancel, so a card touched before the 1.05 seconds
  // are over does not hop afterwards.
  Invoke("StickOut", kAnnounced, 0, [this] { StickOut(); });
}

void PvpCardView::StickOut() {
  // This runs after a delay, so the state is tested anew: by now the card may be lifted, dragged,
  // in flight or without its living owner.
  if (!card_ || !inHand_ || mIsZoom_ || IsAnimDrag || IsFly || card_->CardOwnerDie) return;
  sticksOut_ = true;
  // The touch area grows at once by the 45 units at which the card comes to rest, not by the
  // height of the hop.
  Reach->SetSizeDelta({0, kStickOut});
  engine::Sequence hop;
  const float height = RoomForHand() == HandRoom::Feet ? kLowHop : kHop;
  hop.Append(engine::MoveLocalTo(*CardTransform, {0, height, 0}, 0.22f).SetEase(engine::Ease::OutBack))
      .Wait(0.6f);
  hop.Append(engine::MoveLocalTo(*CardTransform, {0, kStickOut, 0}, 0.25f).SetEase(engine::Ease::OutQuad));
  hop.SetId(Id("StickOut_"));
  const auto show_words = [this](bool hops) {
    hops_ = hops;
    ShowNameTag(!mIsZoom_ && !IsAnimDrag);
  };
  show_words(true);
  // OnKill also covers a hop that DrawIn or Zoom cuts short. Otherwise hops_ would stay set and
  // the name tag would remain hidden.
  hop.OnKill(this, [show_words] { show_words(false); });
}

void PvpCardView::DrawIn() {
  CancelInvoke("StickOut");
  engine::KillTweens(Id("StickOut_"));
  // The flag is cleared even if the card is lifted or dragged. ResetVal then shrinks the touch
  // area when the card is put back.
  if (!std::exchange(sticksOut_, false) || mIsZoom_ || IsAnimDrag) return;
  Reach->SetSizeDelta({0, 0});
  // The tag was last placed while sticksOut_ was still set, which counts 45 more units as in
  // sight, so it has to be placed again now.
  ShowNameTag(true);
  engine::MoveLocalTo(*CardTransform, {0, 5, 0}, 0.2f).SetId(Id("ReZoom_"));
}

// ---------------------------------------------------------------- its name in the fan

/// The neighbour covers the right side of a card, and in a flat window the screen's edge its foot.
void PvpCardView::LieInFan(float step, bool on_top, engine::Vec2 place, float turn) {
  constexpr float kFoot = 156;  // of the tag below the card's middle, where the fan is narrower
  const HandRoom room = RoomForHand();
  // Cards fan out from a centre below them, so the free strip narrows towards the foot by the
  // share of the radius that lies between. With a step of 100, a scale of 1 and a radius of 1560
  // it loses 10, and 9 more for the frame, which leaves 81. RReal must be up to date by then;
  // ResetCardAreaRMax sets it.
  const float beside = step - kFaceFrame - kFoot * step * cardDefaultScale_ / RReal;
  const bool is_covered = !on_top && step < RootTransform->Size().x;
  const float whole = RootTransform->Size().x - 2 * kFaceFrame;
  nameWidth_ = is_covered ? std::min(beside, whole) : whole;
  nameSeen_ = SeenOfCard(place, turn, kFaceFrame, nameWidth_);
  // With plenty of room only covered cards need the tag. On lower screens every card in the hand
  // does, since the edge may cut off the face's name.
  needsNameTag_ = inHand_ && (is_covered || room != HandRoom::Plenty);
  NameTagText->SetText(UiName->text);
  ShowNameTag(!mIsZoom_ && !IsAnimDrag);
}

/// The sheet covers all of the card's foot, while the name keeps aside, and in sight; the face above stays
/// free.
void PvpCardView::PlaceName() {
  constexpr float kEdge = 5;
  constexpr float kTop = 224, kEnd = 322, kOverName = 3, kUnderName = 6;
  const float width = nameWidth_, whole = RootTransform->Size().x - 2 * kFaceFrame;
  // All names are of one size: the tag of an outer card, which lies lower, begins higher.
  const float lines = NameTagText->PreferredWidth() <= width - 2 * kEdge ? 46 : 74;
  // A card that sticks out shows 45 units more of itself. The limit kEnd keeps the hidden part
  // from turning negative.
  const float seen = std::min(nameSeen_ + (sticksOut_ ? kStickOut : 0), kEnd);
  // The tag begins high enough for its lines to fit above the screen's edge. With 250 in sight and
  // one line of 46, top is 204, height 118 and hidden 72, which leaves 37 for the text after the
  // two margins. With 322 or more in sight, top stays at 224 and nothing is hidden.
  const float top = std::min(kTop, seen - lines), height = kEnd - top, hidden = kEnd - seen;
  NameTag->SetAnchoredPosition({kFaceFrame, -top});
  NameTag->SetSize({whole, height});
  engine::Object& name = NameTagText->Object();
  // Dividing by the text's own scale makes its size on the tag come out as reckoned.
  name.SetSize(engine::Vec2(width - 2 * kEdge, height - hidden - kOverName - kUnderName) /
               name.LocalScale().x);
  // Half of the covered width moves the text left and half of the hidden height moves it up, so it
  // sits in the middle of what can be seen, while the sheet itself keeps its full size.
  name.SetAnchoredPosition({(width - whole) / 2, (kUnderName - kOverName + hidden) / 2});
}

/// How much of a strip of the card, from its top, the lower edge of the screen leaves in sight.
float PvpCardView::SeenOfCard(engine::Vec2 place, float turn, float left, float width) const {
  const engine::Object* hand = RootTransform->Parent();
  const engine::Canvas* canvas = Object().GetAbove<engine::Canvas>();
  const engine::Vec2 size = RootTransform->Size();
  if (!hand || !canvas) return size.y;
  const engine::Object& screen = canvas->Object();
  const engine::Vec3 middle = hand->LocalToWorld({0, hand->LocalRect().min.y + place.y, 0});
  // The height of the card's middle above the screen's lower edge, in the canvas's units. It is
  // negative if the middle lies below that edge.
  const float above = screen.WorldToLocal(middle).y - screen.LocalRect().min.y;
  // A positive turn lowers the left side and a negative one the right. The lower corner of the
  // strip is measured, as it is the first to leave the screen.
  const float lower_side = (turn > 0 ? left : left + width) - size.x / 2;
  const float angle = glm::radians(turn);
  // For an upright card 300 high, at scale 1 with its middle 100 above the edge, this gives 150 +
  // 100 = 250. The turn has to stay well below 90 degrees, where the cosine becomes 0.
  return size.y / 2 + (above / cardDefaultScale_ + lower_side * std::sin(angle)) / std::cos(angle);
}

void PvpCardView::ShowNameTag(bool show) {
  if (show && needsNameTag_) PlaceName();
  // Exactly one of the two names is shown: the face's name and description come back whenever the
  // tag goes, also during a hop.
  NameTag->SetActive(show && needsNameTag_ && !hops_);  // a hop shows the whole face
  UiName->Object().SetActive(!NameTag->ActiveSelf());
  UiDesc->Object().SetActive(!NameTag->ActiveSelf());  // no half sentences
}

// ---------------------------------------------------------------- lifted

void PvpCardView::Zoom(Once) {
  if (!card_ || Hand().CheckLockCardTouch()) return;
  CancelInvoke("StickOut");
  engine::KillTweens(Id("StickOut_"));
  sticksOut_ = false;
  RefreshCardDesc();
  Cards().SelectCard = card_;
  card_->IsZoom = mIsZoom_ = true;
  engine::KillTweens(Id("Zoom_"));
  engine::KillTweens(Id("ReZoom_"));
  Glide(0.16f, engine::Ease::OutBack, [this] {
    engine::Object& lifted = *CardTransform;
    // CardTransform leaves RootTransform for the hand itself and becomes its last child, so it is
    // drawn over the neighbours. RootTransform stays behind and keeps the place in the fan.
    lifted.SetParent(RootTransform->Parent());
    lifted.SetAsLastSibling();
    if (mLocalPosition_ != engine::Vec3(0) && !CheckCardSortAnimPlaying())
      RootTransform->SetLocalPosition(mLocalPosition_);
    lifted.SetLocalEuler(engine::Vec3(0));
    lifted.SetLocalScale(imgIncreaseScale);
    lifted.SetLocalPosition(LiftedPosition());
  });
  // Read after the glide has set the lifted position, so the card drifts 10 units up from there.
  // The drift moves CardTransform and the glide moves Picture, so the two tweens do not fight.
  const engine::Vec2 above = CardTransform->AnchoredPosition() + engine::Vec2(0, 10);
  engine::MoveAnchoredTo(*CardTransform, above, 1.85f).SetId(Id("Zoom_"));
  ShowNameTag(false);
  Shade->SetActive(false);
  Gap->SetActive(true);
  mIsLockEvent_ = false;
  ShowHeroReadyAnim(true);
}

void PvpCardView::TakeBackPicture() {
  // Only the model's flag is cleared here. mIsZoom_ stays set until the callers run ResetVal.
  card_->IsZoom = false;
  TakeBackTransform();
  engine::KillTweens(Id("ReZoom_"));
  engine::KillTweens(Id("Zoom_"));
}

void PvpCardView::ReZoom() {
  if (card_ && !Hand().CheckLockCardTouch() && card_->IsZoom) PutDown();
}

// Does not ask for the hand's lock, as ReZoom does, so DoTimeOutReset can use it to put down a
// card at any time.
void PvpCardView::PutDown() {
  Glide(0.2f, engine::Ease::OutQuad, [this] {
    TakeBackPicture();
    CardTransform->SetLocalScale(imgNormalScale);
    CardTransform->SetAnchoredPosition({0, 80});
    CardTransform->SetLocalEuler(engine::Vec3(0));
  });
  // Must start after the glide's change, in which TakeBackPicture kills every tween with this id.
  engine::MoveLocalTo(*CardTransform, {0, 5, 0}, 0.4f).SetId(Id("ReZoom_"));
  ReOrderSibling();
  ResetVal();
}

// ---------------------------------------------------------------- back into the hand

/// The card at its place in the fan, or above it.
void PvpCardView::LayDown(float root_above, float picture_above) {
  engine::KillTweens(Id("ReZoom_"));
  engine::KillTweens(Id("Zoom_"));
  StopGliding();
  mIsLockEvent_ = card_->IsZoom = false;
  RootTransform->SetLocalEuler(mEulerAngles_);
  // Reset passes 30 here and then slides the root down to its place in 0.4 seconds. With 0 the
  // card lies there at once.
  RootTransform->SetLocalPosition(mLocalPosition_ + engine::Vec3(0, root_above, 0));
  RootTransform->SetLocalScale(cardDefaultScale_);
  CardTransform->SetLocalScale(imgNormalScale);
  CardTransform->SetAnchoredPosition({0, picture_above});
  CardTransform->SetLocalEuler(engine::Vec3(0));
}

void PvpCardView::AfterReset() {
  ResetVal();
  ReOrderSibling();
  // The flag is used up by the reading, so a timeout holds back CardPowerFull for one reset and
  // the next one calls it again.
  if (!std::exchange(isTimeOutReset_, false)) CardPowerFull();
}

void PvpCardView::Reset(Once callback) {
  HideTutorialTips();
  MessageCenter::DispatchMessage(PVP::CardEvent::Reset);
  if (!card_) return;
  engine::KillTweens(kDrag);
  DragEffect->SetActive(false);
  if (mIsZoom_) return ReZoom();
  Glide(0.3f, engine::Ease::OutQuad, [this] { LayDown(30, 5); });
  // Hung on OnKill, the callback also runs if the slide is cut short, for instance by AnimTryDrag
  // when the card is picked up again.
  engine::MoveLocalTo(*RootTransform, mLocalPosition_, 0.4f).SetId(Id("ResetMoveAnim_")).OnKill({}, callback);
  AfterReset();
}

void PvpCardView::ResetNoAnim() {
  if (!card_) return;
  engine::KillTweens(kDrag);
  DragEffect->SetActive(false);
  if (mIsZoom_) return ReZoom();
  LayDown(0, 0);
  AfterReset();
}

// Takes the picture back whatever mIsZoom_ says. ResetNoAnim would hand a lifted card to ReZoom,
// which does nothing while the hand is locked.
void PvpCardView::ZoomErrorReset() {
  if (!card_) return;
  TakeBackPicture();
  LayDown(0, 0);
  AfterReset();
}

void PvpCardView::DoTimeOutReset() {
  // Must be set before Reset, because AfterReset reads it in there.
  isTimeOutReset_ = true;
  Reset(nullptr);
  if (mIsZoom_) PutDown();  // also while the hand is locked
  ShowLightEffect(false);
}

void PvpCardView::ExitCard() {
  // Comes before the test, so that a card which only sticks out is drawn in as well.
  DrawIn();
  if (!inHand_ || !mIsZoom_) return;
  engine::KillTweens(kDrag);
  TakeBackPicture();
  CardTransform->SetLocalScale(imgNormalScale);
  CardTransform->SetLocalPosition({0, 5, 0});
  CardTransform->SetLocalEuler(engine::Vec3(0));
  ResetVal();
}

void PvpCardView::ResetVal() {
  card_->IsError = false;
  IsAnimDrag = mIsZoom_ = mIsLockEvent_ = false;
  Gap->SetActive(false);
  // A card that still sticks out keeps its larger touch area; DrawIn takes that back later.
  if (!sticksOut_) Reach->SetSizeDelta({0, 0});
  ShowNameTag(true);
  // Zoom hides the shade without touching isUseless_, so the card gets it back here if it still
  // cannot be played.
  Shade->SetActive(isUseless_);
  HideShowKeyWordTip();
  HideTutorialTips();
  ShowHeroReadyAnim(false);
}

void PvpCardView::ReOrderSibling() {
  Singleton<PvpNCardController>::Ref().ReOrderCardSibling(TeamType::My);
}

void PvpCardView::ShowHeroReadyAnim(bool isShow) {
  if (card_->Owner == 0) return;
  if (const PVP::RolePtr hero = Battle().GetRole(card_->OwnerCellId))
    PVP::Stage::Heroes().ShowReadyFx1(hero, isShow);
}

// ---------------------------------------------------------------- under a finger

void PvpCardView::AnimTryDrag(const engine::Object& rect, const engine::PointerEvent& event) {
  if (!card_) return;
  SetSibling();
  // The slide back into the hand moves the same RootTransform and would pull against the finger.
  engine::KillTweens(Id("ResetMoveAnim_"));
  const engine::Vec2 moved = event.position - mLastMousePos_;
  mLastMousePos_ = event.position;
  const engine::Vec3 finger = rect.LocalToWorld({event.In(rect), 0});
  const engine::Object* hand = RootTransform->Parent();
  // The tween works in local coordinates, so the finger's place goes from rect through the world
  // into the hand's space.
  engine::Vec3 place = hand ? hand->WorldToLocal(finger) : finger;
  place.z = 5;
  // Each event replaces the last follow tween, and the card heads for the newest place from
  // wherever it is.
  follow_.Kill();
  engine::Sequence follow;
  follow.Append(engine::MoveLocalTo(*RootTransform, place, cardDragTime_).SetEase(easeCardDragTime_));
  follow.Join(engine::ScaleTo(*RootTransform, kDragged, cardDragTime_).SetEase(easeCardDragTime_));
  follow.SetId(kDrag);
  follow_ = follow;
  AnimCardDragEffect(moved);
  RunDragEffect(false);
}

void PvpCardView::AnimDrag(const engine::Object& rect, const engine::PointerEvent& event) {
  if (!card_) return;
  IsAnimDrag = true;
  ShowNameTag(false);
  AnimTryDrag(rect, event);
  // Comes after AnimTryDrag, which switches the drag effect off and the light on. The other way
  // round the effect would never show during a drag.
  RunDragEffect(true);
  SetTutorialUseCardTips(TutorialModel::IsNewbie());
  PlaceUseCardTips(rect, event.In(rect).x);
}

/// On the side on which the screen has room for it.
void PvpCardView::PlaceUseCardTips(const engine::Object& screen, float finger) {
  engine::Object& tips = *TutorialUseCardTips;
  const engine::Vec2 anchor = tips.AnchorMin(), pivot = tips.Pivot(), place = tips.AnchoredPosition();
  // The right edge of the shrunken card: with a width of 200 it lies 200 * 0.4 / 2 = 40 beside the
  // finger.
  const float card = finger + RootTransform->Size().x * kDragged / 2;
  const bool fits = card + std::abs(place.x) + tips.Size().x < screen.LocalRect().Max().x;
  // The comparison with 0.5 is made first: an anchor in the right half means the tips are already
  // on the right. Nothing changes if they are on the side they should be.
  if (fits == anchor.x > 0.5f) return;
  // Anchor, pivot and offset are mirrored together. An anchor of 1, a pivot of 0 and an offset of
  // 20 become 0, 1 and -20, and the same step leads back.
  const engine::Vec2 other{1 - anchor.x, anchor.y};
  tips.SetAnchors(other, other);
  tips.SetPivot({1 - pivot.x, pivot.y});
  tips.SetAnchoredPosition({-place.x, place.y});
}

void PvpCardView::AnimCardDragEffect(engine::Vec2 moved) {
  tilt_.Kill();
  // The remainder keeps the tilt below maxDragAngle_ but does not stop at it: with 26, a move of
  // 20 gives 20 and one of 30 gives 4. maxDragAngle_ must not be 0, for which fmod has no result.
  const engine::Vec3 tilt{std::fmod(moved.y, maxDragAngle_), std::fmod(-moved.x, maxDragAngle_), 0};
  engine::Tween away = engine::RotateLocalTo(*RootTransform, tilt, dragAngleTime_);
  away.SetEase(easeDragAngleTime_).SetId(kDrag).OnComplete(this, [this] {
    // The way back is stored in tilt_ too, so that the next event can stop it in either half.
    tilt_ = engine::RotateLocalTo(*RootTransform, engine::Vec3(0), dragAngleTime_);
    tilt_.SetEase(easeDragAngleTime_).SetId(kDrag);
  });
  tilt_ = away;
  // Paper hangs back while it is carried.
  lean_.Kill();
  // A move of 10 leans the picture by 5 degrees, one of 30 by the most, 9. The lean turns Picture
  // and the tilt RootTransform, so both show at once.
  const float lean = std::clamp(moved.x * 0.5f, -kMostLean, kMostLean);
  engine::Sequence sway;
  sway.Append(engine::RotateLocalTo(*Picture, {0, 0, lean}, 0.1f));
  sway.Append(engine::RotateLocalTo(*Picture, engine::Vec3(0), 0.25f));
  lean_ = sway;
}

void PvpCardView::RunDragEffect(bool isShow) {
  DragEffect->SetActive(isShow);
  ShowLightEffect(!isShow);
}

void PvpCardView::AnimMoveToCenter(engine::Object& myCardArea, engine::Object& arrwoArea, Once callback) {
  IsAnimDrag = true;
  for (const char* id : {"ResetMoveAnim_", "playSortCardAnim_"}) engine::KillTweens(Id(id));
  engine::KillTweens(kDrag);
  engine::Object& root = *RootTransform;
  root.SetParent(&arrwoArea);
  engine::Sequence move;
  move.Insert(0, engine::RotateTo(root, engine::Vec3(1), 0.2f));
  move.Insert(0, engine::ScaleTo(root, 0.4f, 0.2f));
  move.Insert(0, engine::MoveLocalTo(root, {0, -280, 0}, 0.2f));
  // OnComplete, not OnKill: when AnimMoveToCenterReverse kills the move, this callback is not run.
  move.SetEase(engine::Ease::OutExpo).SetId("AnimMoveToCenter").OnComplete({}, callback);
  myCardArea.SetLocalScale(0.5f);
  // With a pivot in the middle, a quarter of the size makes up for the halved scale and the lower
  // left corner stays put. An area 800 wide shrinks to 400, and a shift of -200 brings its left
  // edge back to -400.
  myCardArea.SetLocalPosition(engine::Vec3(-myCardArea.Size() / 4.f, 0));
}

void PvpCardView::AnimMoveToCenterReverse(engine::Object& myCardArea, engine::Object&, Once callback,
                                          Once callback2) {
  engine::KillTweens("AnimMoveToCenter");
  myCardArea.SetLocalScale(1);
  RootTransform->SetParent(&myCardArea);
  myCardArea.SetLocalPosition(engine::Vec3(0));
  // Reset slides to mLocalPosition_, which counts within the card area, so the area and the parent
  // are restored first. callback2 waits for that slide, while callback runs right away.
  Reset(std::move(callback2));
  callback();
}

// ---------------------------------------------------------------- the fan

void PvpCardView::ResetCardAreaRMax() {
  const size_t count = Cards().GetCards(TeamType::My).size();
  const bool flat = RoomForHand() == HandRoom::Feet;
  RReal = (count < 2 ? RMin : count == 2 ? RMin * 1.2f : RMax) * (flat ? kFlatter : 1);
  // The centre lies one radius below the offset, so the top of the arc keeps its height whatever
  // the radius is.
  oc.y = mCarPosYOffset_ - RReal;
}

int PvpCardView::ResetMaxAngle(int num) {
  // Whole numbers throughout: a maxAngle of 30 gives 21 for two cards and 27 for three.
  const int angle = num == 2 ? maxAngle * 7 / 10 : num == 3 ? maxAngle * 9 / 10 : maxAngle;
  if (RoomForHand() != HandRoom::Feet) return angle;
  // Halving, cutting off and doubling gives an even number: 30 / 1.8 / 2 is 8.33, cut to 8, which
  // makes 16.
  return static_cast<int>(static_cast<float>(angle) / kFlatter / 2) * 2;  // an even one lies in the middle
}

// ---------------------------------------------------------------- leaving

void PvpCardView::PlayFlopCardAnim(engine::Object* cardEffectArea, Once callback) {
  AudioMgr::PlayEffect(UIPlaySound::NameOf(UIPlaySound::ShowCard));
  ResetCardPower();
  RefreshCardDesc();
  PlayCardAnim(cardEffectArea, AnimPlayCardMyTeamPos, 0.3f, engine::Ease::OutQuad, 1, std::move(callback));
}

void PvpCardView::PlayCardAnim(engine::Object* effects, engine::Vec3 flyToPos, float fFlyTime,
                               engine::Ease ease, float fDisplayTime, Once callback) {
  engine::KillTweens(Id("playSortCardAnim_"));
  IsFly = true;
  ShowNameTag(false);
  SetSibling();
  engine::Object& root = *RootTransform;
  root.SetLocalEuler(engine::Vec3(0));
  engine::Sequence flight;
  flight.Append(engine::MoveTo(root, flyToPos, fFlyTime).SetEase(ease));
  flight.Join(engine::ScaleTo(root, AnimPlayCardScale, fFlyTime).SetEase(ease));
  flight.Wait(fDisplayTime);
  // Held as a Ref because it is used only after the flight and the display time, when a plain
  // pointer might no longer be valid.
  const engine::Ref<engine::Object> area = effects;
  flight.OnComplete(this, [this, area] {
    IsFly = false;
    if (PvpBuffController::CheckBuffByTypesJustOne(card_->Buffs, std::array{PVP::StateType::Destroyed}))
      CardDispearAnim(Destruction(), area.Get(), 2.4f);
    else
      CardDispearAnim(area.Get(), 2.4f);
  });
  // The callback runs even if the flight is cut short, while the vanishing above needs a completed
  // one.
  flight.OnKill({}, callback);
}

void PvpCardView::PlayRemoveOverfollCardEffect(engine::Object* effects, TeamType side, Once callback) {
  CardDispearAnim(Destruction(), effects, 1);
  PlayRemoveCardAnim(side, std::move(callback), 0.55f);
}

void PvpCardView::PlayRemoveCardWithEffectAnim(std::string_view key, engine::Object* effects, TeamType side,
                                               Once callback) {
  // Decides both the effect and the time passed on: 0.55 for a destroyed card, 0 for the others.
  const bool destroyed = key == PVP::StateType::Destroyed;
  CardDispearAnim(destroyed ? Destruction() : GetCardDispearPrefabPath(), effects, 1.3f);
  PlayRemoveCardAnim(side, std::move(callback), destroyed ? 0.55f : 0);
}

void PvpCardView::PlaySpecialRemoveCardAnim(int, int, engine::Object* effects, TeamType side, Once callback) {
  Hand().Lock(HandLock::Moves);
  const engine::Ref<engine::Object> area = effects;
  engine::Sequence rise;
  rise.Insert(0.65f, engine::MoveAnchoredTo(*RootTransform, engine::Axis::Y,
                                            RootTransform->AnchoredPosition().y + 200, 0.5f));
  rise.SetDelay(0.65f).SetEase(engine::Ease::OutQuad);
  rise.OnComplete(this, [this, area, side, callback] {
    CardDispearAnim(Destruction(), area.Get(), 1);
    PlayRemoveCardAnim(side, callback, 0.55f);
  });
  // Also when the card is taken away meanwhile: a hand never stays locked.
  rise.OnKill({}, Once([callback] {
                Hand().UnLock(HandLock::Moves);
                callback();
              }));
}

}  // namespace Game
