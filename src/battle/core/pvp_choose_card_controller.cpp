/*
 * Plays the server's offers of cards and the picks made from them, one event at a time, and sends
 * the player's own pick. Events are queued in PvpCardModel, and PlayChooseCardEvent starts them;
 * `next` leads from one to the following. The player's offer is cleared as soon as his pick is
 * sent, so the server's event about it finds none, whereas the rival's pick is acted out from that
 * event. Two locks on the hand, Offer and Hidden, and the touch flag follow the player's offer
 * only.
 */
#include "battle/core/pvp_choose_card_controller.h"

#include <google/protobuf/any.pb.h>

#include <utility>

#include "battle/core/battle_card.h"
#include "battle/core/battle_events.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/pvp_super_skill_model.h"
#include "battle/core/stage.h"
#include "engine/core/log.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "proto/proto_Share/BattleData.pb.h"

namespace Game {

using PVP::CardPtr;
using PVP::CardType;
using PVP::Once;
using PVP::SceneState;
using PVP::TeamType;

namespace {

// What becomes of the card that is taken.
enum Kind { kToHand = 1, kShown = 2, kUnseen = 3 };

PVP::CardStage& OfferPictures() {
  return PVP::Stage::Cards();
}
TeamType SideOf(std::string_view team) {
  return Battle().SideOf(team);
}

}  // namespace

// ---------------------------------------------------------------- what the server tells

void PvpChooseCardController::AddChooseCardEventCache(const google::protobuf::Any& event) {
  Cards().ChooseEventCaches.push_back(event);
}

// While an event is being shown new ones just wait in the queue; a second start would show two at
// once.
void PvpChooseCardController::PlayChooseCardEvent() {
  if (!isPlaying_) PlayNextChooseCardEvent();
}

void PvpChooseCardController::PlayNextChooseCardEvent() {
  PVP::SceneStage& scene = PVP::Stage::Scene();
  auto& waiting = Cards().ChooseEventCaches;
  if (waiting.empty()) {
    isPlaying_ = false;
    // Popped only when ChooseCard is the current state, so that another state entered meanwhile is
    // not taken away.
    if (scene.GetState() == SceneState::ChooseCard) scene.PopState();
    return;
  }
  isPlaying_ = true;
  if (scene.GetState() != SceneState::ChooseCard) scene.SetState(SceneState::ChooseCard, true);
  // Taken out of the queue before it is handled, because a handler may run `next` within its own
  // call, and the front must then be the following event.
  const google::protobuf::Any event = std::move(waiting.front());
  waiting.pop_front();
  Protocol::ShowChooseCardEvent offer;
  Protocol::ShowChooseOneEvent taken;
  const Once next([this] { PlayNextChooseCardEvent(); });
  // UnpackTo answers false when the event holds another type, so the two kinds can be tried in
  // turn.
  if (event.UnpackTo(&offer)) return DoShowChooseCardEvent(offer, next);
  if (event.UnpackTo(&taken)) return DoShowChooseOneEvent(taken, next);
  engine::LogWarning("Choice of cards: {} tells nothing about one", event.type_url());
}

void PvpChooseCardController::DoShowChooseCardEvent(const Protocol::ShowChooseCardEvent& event,
                                                    const Once& next) {
  const TeamType side = SideOf(event.teamid());
  Cards().SetChooseCard(event, side);
  const auto offer = Cards().GetChooseCard(side);
  // Comes before any lock or view is made, so dropping the offer from the model is all the
  // cleaning up needed.
  if (!offer || offer->cards.empty()) {
    engine::LogWarning("Choice of cards: nothing is offered to {}", event.teamid());
    return Cards().RemoveChooseCard(side);
  }
  if (side == TeamType::My) {
    // What he has played next still asks for its target, below the offer.
    for (const PVP::Screen asks : {PVP::Screen::DirectivitySkill, PVP::Screen::SuperSkill})
      PVP::Stage::Screens().Close(asks);
    if (!Battle().CheckTurnMe()) MessageCenter::DispatchMessage(PvpSceneController::TurnGoesOnEvent);
  }
  LockTouch(side);
  MessageCenter::DispatchMessage(PVP::CardEvent::ExitCard);
  // The views are made first, since the flight below moves them.
  for (const CardPtr& card : offer->cards) OfferPictures().CreateCardView(card, side);
  SetIsShowChooseLayer(side, true);
  OfferPictures().PlayCardFlyAnim(side, offer->cards, {}, next);
  if (side == TeamType::My) ShowMaskDialog();
}

void PvpChooseCardController::DoShowChooseOneEvent(const Protocol::ShowChooseOneEvent& event,
                                                   const Once& next) {
  const TeamType side = SideOf(event.teamid());
  const auto offer = Cards().GetChooseCard(side);
  if (!offer) return;  // mine is closed as soon as I have chosen
  // Only the first card of the event counts. An event without cards gives none and ends in the
  // warning below, which closes the offer.
  const CardPtr taken = event.cards().empty() ? nullptr : Cards().CheckChooseCard(event.cards(0).uid(), side);
  if (!taken || offer->ty < kToHand || offer->ty > kUnseen) {
    engine::LogWarning("Choice of cards: no such card, or kind {}", offer->ty);
    return ClearAllChooseCard(side);
  }
  // Kept by value, because `go` may run after the light effect, when the offer may be gone from
  // the model.
  const int kind = offer->ty;
  const Once go([this, taken, side, kind, next] { ShowTaken(taken, side, kind, next); });
  if (side == TeamType::Other)
    OfferPictures().ShowLightEffect(taken, go);
  else
    go();
}

void PvpChooseCardController::ShowTaken(const CardPtr& card, TeamType side, int kind, const Once& next) {
  if (kind == kToHand) return TakeIntoHand(card, side);
  // The hand gains nothing from the other two kinds, so for the player it is enough to close the
  // offer.
  if (side == TeamType::My) return ClearAllChooseCard(side);
  Cards().RemoveOtherNoChooseCard(card->Id, side);
  // Reached only for the rival. The offer is cleared before `next`, so the following event starts
  // without it. A shown card is turned over first; an unseen one goes at once.
  const Once leave([this, card, next] {
    OfferPictures().DestoryCardView(card, false, 0);
    ClearAllChooseCard(TeamType::Other);
    next();
  });
  if (kind == kShown)
    OfferPictures().PlayFlopCardAnim(card, side, leave);
  else
    leave();
}

void PvpChooseCardController::TakeIntoHand(const CardPtr& card, TeamType side) {
  Cards().RemoveOtherNoChooseCard(card->Id, side);
  if (side == TeamType::My) PVP::Stage::Screens().Close(PVP::Screen::ChooseCard);
  // Touch comes back only when the card has reached the hand; until then the player can't act on a
  // card still in flight.
  const Once finish([this, side] {
    OfferPictures().ReOrderCardSibling(side);
    UnLockTouch(side);
    SetIsShowChooseLayer(side, false);
    PlayNextCard(side);
  });
  OfferPictures().ShowCardView(card, true);
  Cards().AddCard(card, side);
  // The variant that is given the card spares its picture, which the animation below carries into
  // the hand.
  Cards().ClearAllChooseCard(card, side);
  OfferPictures().PlayAddCardAnim(card, side, finish);
}

// ---------------------------------------------------------------- what the player takes

void PvpChooseCardController::ChooseOneCard(const CardPtr& card) {
  // Holds the offer through this call: the first branch clears it in the model, yet `ty` is read
  // again afterwards. Kind 1 is sent as a card for the hand, 2 and 3 as an effect; with other
  // kinds a tap does nothing.
  const auto offer = Cards().GetChooseCard(TeamType::My);
  if (!offer || !card) return;
  if (offer->ty == kToHand) ExecuteChooseCard4AddCard(card->Id, TeamType::My);
  if (offer->ty == kShown || offer->ty == kUnseen) ShowSelectTarget(card, TeamType::My);
}

void PvpChooseCardController::ExecuteChooseCard4AddCard(std::string_view cardUID, TeamType side) {
  // Sent before the offer is cleared, as `cardUID` is only a view of text that the card owns.
  Net().ReqChooseCardEvent(cardUID, "");
  ClearAllChooseCard(side);
  Singleton<PvpNCardController>::Ref().RefreshCurCardNum();
}

void PvpChooseCardController::ExecuteChooseCard4Effect(const CardPtr& card, TeamType side,
                                                       std::string_view defcellId) {
  if (!card) return;
  Net().ReqChooseCardEvent(card->Id, defcellId);
  ClearAllChooseCard(side);
}

void PvpChooseCardController::ShowSelectTarget(const CardPtr& card, TeamType side) {
  const CardType kind = Net().GetCardType(*card);
  // SkillAll and the kinds from OtherOne to NotMyOne are sent at once with an empty target. For
  // other kinds nothing is sent and the offer stays open.
  if (kind != CardType::SkillAll && (kind < CardType::OtherOne || kind > CardType::NotMyOne)) return;
  ExecuteChooseCard4Effect(card, TeamType::My, "");
  SetIsShowChooseLayer(side, false);
}

// Without an owner on the field there is nobody to reckon targets from, so the card is sent
// without one. Otherwise nothing is sent yet: the offer is hidden, the possible targets are marked
// and the card is remembered as the current pick. `card` must not be null.
void PvpChooseCardController::ShowRoleTarget(const CardPtr& card, TeamType side) {
  const PVP::RolePtr owner = Battle().GetRole(card->OwnerCellId);
  if (!owner) {
    ExecuteChooseCard4Effect(card, TeamType::My, "");
    return SetIsShowChooseLayer(side, false);
  }
  PvpSuperSkillModel::SetSelectRoles(Net().ShowSuerSkillTargetAction(Net().GetCardType(*card), owner, true));
  PvpSuperSkillModel::SetRoleLayer();
  ShowOrHideChooseCards(side, false);
  ShowMaskNoButtonDialog();
  Cards().SetCurChooseCard(card);
}

// ---------------------------------------------------------------- the offer on the screen

void PvpChooseCardController::ShowOrHideChooseCards(TeamType side, bool isShow) {
  // Hiding my offer also frees the Offer lock; the Hidden lock stays until the offer is cleared.
  SetIsShowChooseLayer(side, isShow);
  if (const auto offer = Cards().GetChooseCard(side))
    for (const CardPtr& card : offer->cards) OfferPictures().ShowCardView(card, isShow);
}

void PvpChooseCardController::ShowMaskDialog() {
  PVP::Stage::Screens().Close(PVP::Screen::ChooseCard);
  PVP::Stage::Screens().Show(PVP::Screen::ChooseCard);
}
void PvpChooseCardController::ShowMaskNoButtonDialog() {
  PVP::Stage::Screens().Close(PVP::Screen::ChooseCard);
  PVP::Stage::Screens().Show(PVP::Screen::ChooseCardNoButton);
}

void PvpChooseCardController::SetIsShowChooseLayer(TeamType side, bool show) {
  if (side != TeamType::My) return;
  isShowChooseLayer_ = show;
  show ? Hand().Lock(HandLock::Offer) : Hand().UnLock(HandLock::Offer);
}

void PvpChooseCardController::ClearAllChooseCard(TeamType side) {
  UnLockTouch(side);
  // Must come before PlayNextCard, because the rival's cards are held back as long as his offer
  // exists.
  Cards().RemoveChooseCard(side);
  SetIsShowChooseLayer(side, false);
  if (side == TeamType::My) PVP::Stage::Screens().Close(PVP::Screen::ChooseCard);
  PlayNextCard(side);
}

void PvpChooseCardController::PlayNextCard(TeamType side) {
  // The rival's cards wait while he has an offer.
  if (side == TeamType::Other) Singleton<PvpNCardController>::Ref().PlayCard();
}

void PvpChooseCardController::LockTouch(TeamType side) {
  if (side == TeamType::Other) return;
  Hand().Lock(HandLock::Hidden);
  SetCanTouchUI(false);
}
void PvpChooseCardController::UnLockTouch(TeamType side) {
  if (side == TeamType::Other) return;
  Hand().UnLock(HandLock::Hidden);
  SetCanTouchUI(true);
}
void PvpChooseCardController::SetCanTouchUI(bool can) {
  canTouchUI_ = can;
  // Sent at each call, even if the value is the same, and carries none: listeners read CanTouchUI.
  MessageCenter::DispatchMessage(TouchUIEvent);
}

void PvpChooseCardController::Clear() {
  SetCanTouchUI(true);
  // With `isPlaying_` left set, PlayChooseCardEvent would never start again.
  isShowChooseLayer_ = isPlaying_ = false;
  Hand().UnLock(HandLock::Offer);
  Hand().UnLock(HandLock::Hidden);
  PVP::SceneStage& scene = PVP::Stage::Scene();
  if (scene.GetState() == SceneState::ChooseCard) scene.PopState();
  PVP::Stage::Screens().Close(PVP::Screen::ChooseCard);
}

}  // namespace Game
