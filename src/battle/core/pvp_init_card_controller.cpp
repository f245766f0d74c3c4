/*
 * Queues the opening hands of both sides in the card player and opens and closes the dialog for
 * the exchange. `InitCards` in the card model is the shared state: as long as a side's list holds
 * cards, that side's opening counts as running, and other classes ask the same list. `InitCards()`
 * deals and opens the dialog, and `ClearInitCard` empties the lists and ends this phase, so
 * whatever still needs the opening hands has to run before it.
 */
#include "battle/core/pvp_init_card_controller.h"

#include <utility>

#include "battle/core/battle_events.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "engine/core/log.h"
#include "foundation/battle_end.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "proto/proto_Share/BattleData.pb.h"

namespace Game {

using PVP::CardEventType;
using PVP::TeamType;

namespace {

PvpNCardController& Player() {
  return Singleton<PvpNCardController>::Ref();
}

const AtBattleEnd kForgetPvpInitCardController("PvpInitCardController",
                                               [] { Singleton<PvpInitCardController>::Ref().Clear(); });

}  // namespace

bool PvpInitCardController::InitCards() {
  if (Battle().IsTv) {  // both hands have been queued already
    Player().PlayCard();
    ShowMaskDialog();
    return true;
  }
  if (!Battle().GetMyTeam()) {
    engine::LogWarning("Opening hand: there is no team of mine");
    return true;
  }
  // Both sides are tried before either result is tested, so one empty hand doesn't keep the other
  // from being queued. If only mine has cards, it is dealt, the dialog stays closed and the result
  // is false.
  const bool mine = InitCardWithTeam(TeamType::My);
  const bool theirs = InitCardWithTeam(TeamType::Other);
  if (!mine || !theirs) return false;
  ShowMaskDialog();
  return true;
}

bool PvpInitCardController::InitCardWithTeam(TeamType side) {
  if (!JudgeCardWithTeam(side)) return false;
  InitCardWithTeamForTV(side);
  Player().PlayCard();
  return true;
}

// Queues a copy: the list in the card model stays filled, so the opening still counts as running
// while the cards fly in.
void PvpInitCardController::InitCardWithTeamForTV(TeamType side) {
  if (JudgeCardWithTeam(side)) Player().AddCard2Cache(Cards().InitCards[side], "", side);
}

void PvpInitCardController::CallShowMaskDialog() {
  for (const TeamType side : PVP::kSides) InitCardWithTeam(side);
  ShowMaskDialog();
}

void PvpInitCardController::ShowMaskDialog() {
  PVP::Stage::Screens().Show(PVP::Screen::InitCard);
}
void PvpInitCardController::CloseMaskDialog() {
  PVP::Stage::Screens().Close(PVP::Screen::InitCard, true);
}
// The action travels inside a `std::any`, so the screen has to cast it back to exactly
// `std::function<void()>`.
void PvpInitCardController::ShowHardBattleDialog(std::function<void()> action) {
  PVP::Stage::Screens().Show(PVP::Screen::HardBattle,
                             {{"action", engine::Value(std::any(std::move(action)))}});
}

bool PvpInitCardController::JudgeCardWithTeam(TeamType side) const {
  return !Cards().InitCards[side].empty();
}
bool PvpInitCardController::CheckInitSelectCard() const {
  return JudgeCardWithTeam(TeamType::My);
}
// Only the first card's kind is looked at. The check before it makes sure that there is a first
// card.
bool PvpInitCardController::CheckInitSelectCardFinish() const {
  return CheckInitSelectCard() &&
         Cards().InitCards[TeamType::My].front().ty() == static_cast<int>(CardEventType::InitCardFinish);
}

void PvpInitCardController::ResetCardEventType(TeamType side) {
  for (const PVP::CardPtr& card : Cards().GetCards(side)) {
    card->Cety = CardEventType::NewCard;
    if (side == TeamType::My) PVP::Stage::Cards().ResetUiImgDisCard(card);
  }
}

void PvpInitCardController::ResetAllCardEventType() {
  for (const TeamType side : PVP::kSides) ResetCardEventType(side);
}

// Emptying the lists also changes the card player: `PlayOut` stops treating my removed cards as
// exchanged, and `RefreshLeftCardNum` may count down to 0 again.
void PvpInitCardController::ClearInitCard() {
  MessageCenter::DispatchMessage(PVP::RoleEvent::ClearInitCard);
  CloseMaskDialog();
  SelectCardFinish = false;
  Cards().InitEndTime = 0;
  for (const TeamType side : PVP::kSides) {
    Cards().InitCards[side].clear();
    Cards().CheckInitCards[side].clear();
  }
  Player().HideCardArea(false);
}

}  // namespace Game
