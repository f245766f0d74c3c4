#pragma once

#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/ui/image.h"
#include "model/cards/collecting_items.h"
#include "model/player/red_point_events.h"

namespace Game {

/// A seat in the row of what a card can wear or know. Its marks follow the entry's status.
class UICardDetailCollectingItem : public engine::Component {
 public:
  int CollectingType = 0;  // a Game::CollectingType

  const CollectingItemPtr& GetItem() const { return item_; }
  void SetItem(CollectingItemPtr item);
  void ShowStatus();
  void SetHighlight(bool highlight);
  void OnItemClicked();

 private:
  /// A skin that the player has not looked at.
  bool IsNew() const;
  void OnMarksChanged();  // the server tells them after the rest

  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Object> InUseObj, LockedObj, HighlightObj, RedPointTrans;
  CollectingItemPtr item_;

  DESCRIBE(UICardDetailCollectingItem, engine::Component, FIELDS(CollectingType),
           OPTIONAL(Icon, InUseObj, LockedObj, HighlightObj, RedPointTrans), METHODS(OnItemClicked),
           EVENTS(OnMarksChanged, kMarksChanged))
};

/// The player has tapped a seat; also told of the first one whenever a row is filled.
inline constexpr engine::Event<CollectingType, UICardDetailCollectingItem*> kSeatChosen{
    "UICardDetailCollectingItem.OnSelectedEvent"};

/// One page of the entries, in as many seats as the template has.
class UICardDetailCollectingGroupItem : public engine::Component {
 public:
  int CollectingType = 0;
  CollectingItems collectingList;  // all of them, also those of other pages

  size_t Size() const { return Items.size(); }
  void Init(size_t startIndex);
  UICardDetailCollectingItem* First() const { return Items.empty() ? nullptr : Items[0].Get(); }
  /// None while it stands on another page.
  UICardDetailCollectingItem* GetInUsingItem() const;

  // What the server has said, for the entries of all pages.
  void SetItemCollectingStatus(int id, CollectingStatus status);
  void SetInUsingItemByID(int id) { SetInUsing(&CollectingItem::ID, id); }
  void SetInUsingItemByActivateItemID(int id) { SetInUsing(&CollectingItem::ActivateItemID, id); }

 private:
  void SetInUsing(int CollectingItem::* key, int id);
  void ShowStatus();

  std::vector<engine::Ref<UICardDetailCollectingItem>> Items;

  DESCRIBE(UICardDetailCollectingGroupItem, engine::Component, FIELDS(CollectingType, Items))
};

}  // namespace Game
