/*
 * Shows one page of collectable entries in a row of seats and keeps their marks current. The group
 * holds the full list and its seats share pointers to the same entries, so a status change is
 * written to the entry and ShowStatus merely redraws. Init ends by sending kSeatChosen for the
 * first seat, the same message a tap sends.
 */
#include "cards/choose/card_detail_collecting_item.h"

#include <utility>

#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"

namespace Game {

DESCRIBED(UICardDetailCollectingItem)
DESCRIBED(UICardDetailCollectingGroupItem)

namespace {

void Show(const engine::Ref<engine::Object>& mark, bool show) {
  if (mark) mark->SetActive(show);
}

void ShowNew(const engine::Ref<engine::Object>& place, bool is_new) {
  if (place) RedPointController::CreateRedPoint(place.Get(), RedPointType::Img, is_new);
}

}  // namespace

// The entry is stored first because the calls below read it. A seat is reused from page to page,
// so the old highlight goes; null empties the seat.
void UICardDetailCollectingItem::SetItem(CollectingItemPtr item) {
  item_ = std::move(item);
  SetHighlight(false);
  ShowStatus();
  if (Icon) SetPicture(Icon, item_ ? item_->IconPath : "");
  ShowNew(RedPointTrans, IsNew());
}

bool UICardDetailCollectingItem::IsNew() const {
  if (!item_ || static_cast<Game::CollectingType>(CollectingType) != Game::CollectingType::Skin) return false;
  const RedPointModel& marks = Singleton<RedPointModel>::Ref();
  // The hero's number is the skin's without its last digit: 1203 / 10 gives 120.
  const int hero = item_->ID / 10;
  return marks.GetRedPossNumFromID(RedPosType::Skin, hero, item_->ID) > 0 ||
         marks.GetRedPointNumFromLocal(RedPosType::Skin, hero, item_->ID) > 0;
}

// Turns the mark on but not off; SetItem and OnItemClicked can do that.
void UICardDetailCollectingItem::OnMarksChanged() {
  if (IsNew()) ShowNew(RedPointTrans, true);
}

void UICardDetailCollectingItem::ShowStatus() {
  // An empty seat passes for Activated, which shows neither mark.
  const auto status = item_ ? item_->Status : CollectingStatus::Activated;
  Show(InUseObj, status == CollectingStatus::InUse);
  Show(LockedObj, status == CollectingStatus::Locked || status == CollectingStatus::Hide);
}

void UICardDetailCollectingItem::SetHighlight(bool highlight) {
  Show(HighlightObj, highlight);
}

void UICardDetailCollectingItem::OnItemClicked() {
  if (!item_ || item_->Status == CollectingStatus::Unlocked) return;
  MessageCenter::DispatchMessage(kSeatChosen, static_cast<Game::CollectingType>(CollectingType), this);
  ShowNew(RedPointTrans, false);
}

// With 5 seats, 7 entries and startIndex 5, seats 0 and 1 take entries 5 and 6; the other three
// are hidden and emptied.
void UICardDetailCollectingGroupItem::Init(size_t startIndex) {
  for (size_t i = 0; i < Items.size(); ++i) {
    const size_t index = startIndex + i;
    const bool isThere = index < collectingList.size();
    Items[i]->Object().SetActive(isThere);
    Items[i]->SetItem(isThere ? collectingList[index] : nullptr);
  }
  if (!Items.empty())
    MessageCenter::DispatchMessage(kSeatChosen, static_cast<Game::CollectingType>(CollectingType), First());
}

UICardDetailCollectingItem* UICardDetailCollectingGroupItem::GetInUsingItem() const {
  for (const auto& seat : Items)
    if (seat->GetItem() && seat->GetItem()->Status == CollectingStatus::InUse) return seat.Get();
  return nullptr;
}

void UICardDetailCollectingGroupItem::SetItemCollectingStatus(int id, CollectingStatus status) {
  for (const CollectingItemPtr& item : collectingList)
    if (item->ID == id) item->Status = status;
  ShowStatus();
}

void UICardDetailCollectingGroupItem::SetInUsing(int CollectingItem::* key, int id) {
  for (const CollectingItemPtr& item : collectingList) {
    // The old mark is taken off before the match is tested, so a matching entry that was in use
    // stays InUse. An id that matches nothing leaves no entry in use.
    if (item->Status == CollectingStatus::InUse) item->Status = CollectingStatus::Activated;
    if ((*item).*key == id) item->Status = CollectingStatus::InUse;
  }
  ShowStatus();
}

void UICardDetailCollectingGroupItem::ShowStatus() {
  for (const auto& seat : Items) seat->ShowStatus();
}

}  // namespace Game
