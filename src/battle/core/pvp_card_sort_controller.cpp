/*
 * Passes on what a player does with the cards in his hand and replays what the rival does with
 * his. Sending goes straight to PvpSceneController, while the replay drains PvpCardModel's queue
 * move by move. Auto and Drag moves hold the queue until their motion ends and its callback calls
 * PlayNext again; the other kinds run straight on.
 */
#include "battle/core/pvp_card_sort_controller.h"

#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "foundation/battle_end.h"
#include "foundation/singleton.h"

namespace Game {

using PVP::SortCardType;

namespace {

const AtBattleEnd kForgetPVPCardSortController("PVPCardSortController",
                                               [] { Singleton<PVPCardSortController>::Ref().Clear(); });

}  // namespace

void PVPCardSortController::SendSortCardData(std::string_view cardUID, SortCardType ty) {
  if (!isSort_ && Battle().CheckTurnMe()) Singleton<PvpSceneController>::Ref().Req1118(cardUID, ty);
}

void PVPCardSortController::SendSortCardDataForInitCard(std::string_view cardUID) {
  Singleton<PvpSceneController>::Ref().Req1118(cardUID, SortCardType::Auto);
}

void PVPCardSortController::StartSort() {
  isSort_ = true;
}

void PVPCardSortController::StopSort() {
  Clear();
  isSort_ = false;
}

void PVPCardSortController::Clear() {
  Cards().ClearSortCardData();
  isPlaySort_ = false;
  // Makes callbacks of motions still under way stale: one that started in pass 3 finds 4 and does
  // nothing, instead of running a second chain beside a new one.
  ++pass_;
}

void PVPCardSortController::PlaySortCard() {
  if (!isPlaySort_) PlayNext();
}

void PVPCardSortController::PlayNext() {
  isPlaySort_ = true;
  while (const PVP::SortCard* first = Cards().GetFristSortCardData()) {
    // A copy, because `first` points into the queue, whose entry goes next.
    const PVP::SortCard move = *first;
    Cards().RemoveFristSortCardData();
    const PVP::CardPtr card = Cards().GetCard(PVP::TeamType::Other, move.id);
    if (!card) continue;
    if (move.ty == SortCardType::Auto || move.ty == SortCardType::Drag)  // the next one waits for these
      return PVP::Stage::Cards().ShowMove(card, move.ty, [this, pass = pass_] {
        if (pass == pass_) PlayNext();
      });
    PVP::Stage::Cards().ShowMove(card, move.ty, nullptr);
  }
  isPlaySort_ = false;
}

}  // namespace Game
