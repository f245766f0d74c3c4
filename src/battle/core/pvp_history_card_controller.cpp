/*
 * Runs the strip of played cards. A card made from the server's record waits in PvpCardModel's
 * HistoryCardWait, moves to `batch_` while the strip makes room, and ends in HistoryCards with a
 * picture. One batch moves at a time; cards that come meanwhile set `executeNext_` and follow when
 * it has landed. Clear puts an unfinished batch back in the queue, so that a new strip can show
 * it.
 */
#include "battle/core/pvp_history_card_controller.h"

#include <algorithm>
#include <utility>

#include "battle/core/card_words.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_init_card_controller.h"
#include "battle/core/stage.h"
#include "foundation/battle_end.h"
#include "foundation/singleton.h"
#include "proto/proto_Share/BattleData.pb.h"

namespace Game {

namespace {

const AtBattleEnd kForgetPvpHistoryCardController("PvpHistoryCardController",
                                                  [] { Singleton<PvpHistoryCardController>::Ref().Clear(); });

}  // namespace

void PvpHistoryCardController::Init(engine::Object* historyCardPanel,
                                    engine::Object* panelCardHistoryPreview) {
  strip_ = historyCardPanel;
  preview_ = panelCardHistoryPreview;
  ShowHistoryCards();
}

void PvpHistoryCardController::ShowHistoryCards() {
  ClearHistoryCardArea();
  Clear();
  // Counts down from the oldest card to the newest: three cards lie at -3, -2 and -1 widths.
  auto place = static_cast<float>(Cards().HistoryCards.size());
  for (const CardPtr& card : Cards().HistoryCards) CreateView(card, {-DefaultIconWidth * place--, 0, 0});
  ExecuteHistoryCard();
}

void PvpHistoryCardController::AddHistoryCardForWait(const Protocol::BCard& record, TeamType side,
                                                     const CardPtr& oldCard) {
  const auto how = static_cast<PVP::CardEventType>(record.ty());
  // Cards dealt or exchanged for the opening hand are not plays and stay out of the history.
  if (Singleton<PvpInitCardController>::Ref().CheckInitSelectCard() ||
      how == PVP::CardEventType::InitCardBegin || how == PVP::CardEventType::InitCardFinish)
    return;
  const CardPtr card = PvpCardModel::ParseCardData(record, side);
  if (!card) return;
  CardPtr played = oldCard;
  // The hand is searched only when the caller brings no card, and the power is then refreshed
  // before it is saved. The record's card takes over both text and power.
  if (!played && (played = Cards().GetCard(side, card->Id)))
    Singleton<PvpCardBuffController>::Ref().ResetCardPower(*played, side);
  if (played) {
    SaveHistoryCardInfo(played);
    card->HistoryPower = played->HistoryPower;
    card->HistoryDesc = played->HistoryDesc;
  }
  Cards().HistoryCardWait.push_back(card);
}

void PvpHistoryCardController::SaveHistoryCardInfo(const CardPtr& card) {
  // A text already there means that the card has been saved; later changes to its power must not
  // alter the history.
  if (!card || !card->HistoryDesc.empty()) return;
  card->HistoryDesc = DescribeCard(card);
  card->HistoryPower = card->Power;
}

size_t PvpHistoryCardController::CheckWaitQueue() const {
  return Cards().HistoryCardWait.size();
}

void PvpHistoryCardController::ExecuteHistoryCard() {
  if (IsHold || CheckWaitQueue() == 0) return;
  if (!batch_.empty()) {
    executeNext_ = true;
    return;
  }
  AddToCache();
  RemoveTailHistoryCard();
  MoveLeftHistoryCards([this] { MoveDownNewHistoryCards(); });
}

void PvpHistoryCardController::AddToCache() {
  auto waiting = std::exchange(Cards().HistoryCardWait, {});
  batch_.insert(batch_.end(), waiting.begin(), waiting.end());
}

int PvpHistoryCardController::Places() const {
  return std::min(static_cast<int>(batch_.size()), MaxHistoryCardCount);
}

void PvpHistoryCardController::RemoveTailHistoryCard() {
  auto& shown = Cards().HistoryCards;
  // Makes room from the oldest end. If the strip held 5, with 4 shown and 2 coming, 4 + 2 = 6 and
  // one card would leave.
  while (!shown.empty() && static_cast<int>(shown.size()) + Places() > MaxHistoryCardCount) {
    PVP::Stage::Cards().DestoryHistoryCardView(shown.front());
    shown.pop_front();
  }
}

void PvpHistoryCardController::MoveLeftHistoryCards(PVP::Once callback) {
  const engine::Vec2 by{-DefaultIconWidth * static_cast<float>(Places()), 0};
  for (const CardPtr& card : Cards().HistoryCards)
    PVP::Stage::Cards().MoveHistoryCardView(card, by, 0.4f, callback);
}

void PvpHistoryCardController::MoveDownNewHistoryCards() {
  int place = Places();
  // Of a batch larger than the strip only the latest cards are shown: with 7 cards and 5 places it
  // starts at index 2. They start 100 above their places, and the last one lands next to the edge,
  // at -1 width.
  for (size_t i = batch_.size() - static_cast<size_t>(place); i < batch_.size(); ++i, --place) {
    const CardPtr card = batch_[i];
    Cards().HistoryCards.push_back(card);
    CreateView(card, {-DefaultIconWidth * static_cast<float>(place), 100, 0});
    PVP::Stage::Cards().MoveHistoryCardView(card, {0, -100}, 0.3f, nullptr);
  }
  // Emptied before the next run, since ExecuteHistoryCard only sets the flag again while a batch
  // is there.
  batch_.clear();
  if (std::exchange(executeNext_, false)) ExecuteHistoryCard();
}

void PvpHistoryCardController::CreateView(const CardPtr& card, engine::Vec3 place) {
  // Without a strip the card is still kept in HistoryCards, and ShowHistoryCards gives it a
  // picture after Init.
  if (strip_) PVP::Stage::Cards().CreateHistoryCardView(card, *strip_, place);
}

void PvpHistoryCardController::ClearHistoryCardArea() {
  for (const CardPtr& card : Cards().HistoryCards) PVP::Stage::Cards().DestoryHistoryCardView(card);
  if (preview_) PVP::Stage::Cards().ClearHistoryPreview(*preview_);
}

void PvpHistoryCardController::Clear() {
  auto& waiting = Cards().HistoryCardWait;
  // Put in front, because the batch is older than what waits.
  waiting.insert(waiting.begin(), batch_.begin(), batch_.end());
  batch_.clear();
  executeNext_ = IsHold = false;
}

}  // namespace Game
