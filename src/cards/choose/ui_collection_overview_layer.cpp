/*
 * Runs the common part of a choosing dialog: it sorts the entries a subclass generates, pages them
 * through a row of seats and shows the text and buttons of the selected one. A tap or a newly
 * filled page arrives as kSeatChosen and ends in Select, which tells the subclass through
 * OnSelected. The buttons run the callbacks that came with the intent.
 */
#include "cards/choose/ui_collection_overview_layer.h"

#include <algorithm>
#include <tuple>

#include "config/hero_tables.h"
#include "foundation/singleton.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(UICollectionOverviewLayer)

void UICollectionOverviewLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  baseCard_ = extras.Get(BaseCardKey);
  onUseItemCallback_ = extras.Get(UseItemCallbackKey);
  onUnlockItemCallback_ = extras.Get(UnlockItemCallbackKey);
  if (const auto* hero = dynamic_cast<const HeroCard*>(baseCard_.get()); hero && Portrait)
    SetPicture(Portrait, hero->cfg->GetSkinProtrait(hero->activeSkinID));
  ShowItems();
}

void UICollectionOverviewLayer::OnReconnected() {
  if (!baseCard_) return;
  // The model may hold a new object for this card by now; if it has none, the old one stays.
  if (const auto now = Singleton<CardModel>::Ref().GetBaseCard(baseCard_->id)) baseCard_ = now;
  // Read before ShowItems, which moves the selection; 0 stands for no selection.
  const int read = Selected() ? Selected()->ID : 0;
  ShowItems();
  const auto& items = UICollectingGroupItem->collectingList;
  const auto place = std::ranges::find(items, read, [](const CollectingItemPtr& item) { return item->ID; });
  if (place == items.end()) return;
  // With 5 seats, the entry at place 7 is on page 7 / 5 = 1. Filling the page announces its first
  // seat, so the loop below picks the right one afterwards.
  ShowPage(static_cast<int>(place - items.begin()) / static_cast<int>(UICollectingGroupItem->Size()));
  for (UICardDetailCollectingItem* seat : Object().GetAllBelow<UICardDetailCollectingItem>())
    if (seat->GetItem() && seat->GetItem()->ID == read) Select(seat);
}

void UICollectionOverviewLayer::ShowItems() {
  CollectingItems items = baseCard_ ? GenerateDataSet() : CollectingItems();
  std::ranges::sort(items, {}, [](const CollectingItemPtr& item) {
    // Tuples compare from left to right: the order of the CollectingStatus values rules, then
    // Order, and ID settles ties.
    return std::tuple(item->Status, item->Order, item->ID);
  });
  UICollectingGroupItem->collectingList = std::move(items);
  ShowPage(0);
  if (UICardDetailCollectingItem* inUse = UICollectingGroupItem->GetInUsingItem())
    Select(inUse);
  else if (selectedItem_)
    selectedItem_->SetHighlight(false);  // he has chosen none
}

void UICollectionOverviewLayer::ShowPage(int index) {
  const int size = static_cast<int>(UICollectingGroupItem->Size());
  // Rounds up: 7 entries in 5 seats give (7 + 4) / 5 = 2 pages. An empty list gives 0, yet page 0
  // is let through so that the seats are emptied and both arrows hidden.
  const int count = (static_cast<int>(UICollectingGroupItem->collectingList.size()) + size - 1) / size;
  if (index < 0 || (index > 0 && index >= count)) return;
  pageIndex_ = index;
  UICollectingGroupItem->Init(static_cast<size_t>(index * size));
  BtnPrevious->SetActive(index > 0);
  BtnNext->SetActive(index < count - 1);
}

const CollectingItemPtr& UICollectionOverviewLayer::Selected() const {
  // Gives the returned reference something to refer to while no seat is selected.
  static const CollectingItemPtr none;
  return selectedItem_ ? selectedItem_->GetItem() : none;
}

void UICollectionOverviewLayer::OnSelectedItemEvent(CollectingType, UICardDetailCollectingItem* seat) {
  // Other rows may lie below this dialog.
  if (seat && seat->Object().IsChildOf(Object())) Select(seat);
}

void UICollectionOverviewLayer::Select(UICardDetailCollectingItem* seat) {
  if (selectedItem_) selectedItem_->SetHighlight(false);
  selectedItem_ = seat;
  // A copy, so the entry stays the same through OnSelected even if the seat is given another one.
  const CollectingItemPtr item = Selected();
  if (!item) return;
  seat->SetHighlight(true);
  NameText->SetText(item->Name);
  DescriptionText->SetText(item->Description);
  SetCollectionButtonState(item->Status);
  OnSelected(item);
}

// At most one of the three is visible; Unlocked and Hide show none.
void UICollectionOverviewLayer::SetCollectionButtonState(CollectingStatus status) {
  BtnReplace->Object().SetActive(status == CollectingStatus::Activated);
  InUseMark->SetActive(status == CollectingStatus::InUse);
  BtnUnlock->Object().SetActive(status == CollectingStatus::Locked);
}

void UICollectionOverviewLayer::SetUnlockButtonState(bool enabled) {
  unlock_look_.Show(*BtnUnlock, enabled);
}

}  // namespace Game
