/*
 * Draws the entry to a card's special fronts: the card's picture, the type and name of the front
 * it wears, and a mark with the number it could unlock. Show stores the id, and Refresh reads
 * everything else from the models, so each event handler can simply call it again.
 */
#include "cards/details/ui_flash_card_entry.h"

#include "cards/choose/ui_flash_card_overview_layer.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/cards/card_detail.h"
#include "model/cards/flash_card_model.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"

namespace Game {

DESCRIBED(UIFlashCardEntry)

void UIFlashCardEntry::Show(const BaseCard& card) {
  id_ = card.id;
  Refresh();
}

void UIFlashCardEntry::Refresh() {
  const CardModel::Card card = Singleton<CardModel>::Ref().GetBaseCard(id_);
  // Also covers events that arrive before Show, while id_ is still 0 and may name no card.
  if (!card) return;
  SetPicture(Picture, CreateSingleCardDetail(id_, 0, -1, 0, 1)->icon);
  SetPicture(FlashCardIcon, UIFlashCardOverviewLayer::IconPath(card->flashCardType()));
  TxtFlashCard->SetText(UIFlashCardOverviewLayer::NameOf(card->flashCard));
  RedPointController::CreateRedPoint(FlashCardRedPointTrans.Get(), RedPointType::GreenImgAndNum,
                                     FlashCardModel::GetUnlockableFlashCardNum(id_));
}

void UIFlashCardEntry::OnUsed(CollectingType type, int card) {
  const CardModel::Card shown = Singleton<CardModel>::Ref().GetBaseCard(id_);
  // The event is sent for all kinds of collectables and all cards; only a front of the card shown
  // here matters.
  if (type != CollectingType::FlashCard || card != id_ || !shown) return;
  Refresh();
  // The event does not carry the front's id, so it is read from the model, which must hold the new
  // front by now.
  MessageCenter::DispatchMessage(UICollectionOverviewLayer::UseItemEvent, type, card, shown->flashCard);
}

void UIFlashCardEntry::OnUnlocked(CollectingType type) {
  // No card id comes with this event, so a front unlocked for another card refreshes this entry
  // too.
  if (type == CollectingType::FlashCard) Refresh();
}

void UIFlashCardEntry::OnFlashCardClicked() {
  UIFlashCardOverviewLayer::ShowFor(Singleton<CardModel>::Ref().GetBaseCard(id_));
}

}  // namespace Game
