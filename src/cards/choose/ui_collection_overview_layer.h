#pragma once

#include <string>
#include <string_view>

#include "cards/choose/card_detail_collecting_item.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "model/cards/card_events.h"
#include "model/cards/card_model.h"
#include "net/connection_events.h"
#include "ui/dialogs/collection_extras.h"
#include "ui/parts/button_look.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// Base of the dialogs in which the player chooses what a card wears or knows. They send nothing themselves:
/// whoever opens one gives it what to do, and it follows the answers.
class UICollectionOverviewLayer : public BaseDialogLayer {
 public:
  // Arguments: the card (CardModel::Card), and the CollectingActions of its buttons.
  static constexpr auto BaseCardKey = CollectionExtra::kCard;
  static constexpr auto UseItemCallbackKey = CollectionExtra::kUse;
  static constexpr Extra<CollectingAction> UnlockItemCallbackKey{
      "UICollectionOverviewLayer.UnlockItemCallback"};

  static constexpr auto UseItemEvent = kCollectableWorn;

  void OnEnter(const IntentPtr& intent) override;
  void OnPreviousClicked() { ShowPage(pageIndex_ - 1); }
  void OnNextClicked() { ShowPage(pageIndex_ + 1); }
  void OnReplaceClicked() { Run(onUseItemCallback_, Selected()); }
  virtual void OnUnlockClicked() { Unlock(Selected()); }
  void OnCloseClicked() { CloseSelf(); }

 protected:
  /// What there is to choose from. It comes sorted: the one in use first.
  virtual CollectingItems GenerateDataSet() = 0;
  virtual void OnUsingItemEvent(CollectingType type, int card, int item) = 0;
  /// Another entry is shown; never none.
  virtual void OnSelected(const CollectingItemPtr& item) {}
  virtual void SetCollectionButtonState(CollectingStatus status);

  const CollectingItemPtr& Selected() const;
  UICardDetailCollectingItem* SelectedSeat() const { return selectedItem_.Get(); }
  /// After a question: with what it was about, whatever is selected by then.
  static void Run(const CollectingAction& action, const CollectingItemPtr& item) {
    if (action && item) action(item);
  }
  void Unlock(const CollectingItemPtr& item) const { Run(onUnlockItemCallback_, item); }
  /// A price that the player can't pay leaves the button grey; it still says so when it is tapped.
  void SetUnlockButtonState(bool enabled);
  void Select(UICardDetailCollectingItem* seat);

  CardModel::Card baseCard_;
  engine::Ref<UICardDetailCollectingGroupItem> UICollectingGroupItem;
  engine::Ref<engine::Image> Portrait, UnlockItemIcon;
  engine::Ref<engine::Button> BtnReplace, BtnUnlock;
  engine::Ref<engine::Object> InUseMark;

 private:
  void ShowItems();
  /// The answer to his tap may have been lost.
  void OnReconnected();
  void ShowPage(int index);
  void OnSelectedItemEvent(CollectingType type, UICardDetailCollectingItem* seat);

  CollectingAction onUseItemCallback_, onUnlockItemCallback_;
  engine::Ref<UICardDetailCollectingItem> selectedItem_;
  ButtonLook unlock_look_;
  int pageIndex_ = 0;
  engine::Ref<engine::Object> BtnPrevious, BtnNext;
  engine::Ref<engine::Text> NameText, DescriptionText;

  DESCRIBE(UICollectionOverviewLayer, BaseDialogLayer,
           FIELDS(UICollectingGroupItem, BtnReplace, BtnUnlock, InUseMark, BtnPrevious, BtnNext, NameText,
                  DescriptionText),
           OPTIONAL(Portrait, UnlockItemIcon),
           METHODS(OnPreviousClicked, OnNextClicked, OnReplaceClicked, OnUnlockClicked, OnCloseClicked),
           EVENTS(OnSelectedItemEvent, kSeatChosen, OnUsingItemEvent, UseItemEvent, OnReconnected,
                  kReconnected))
};

}  // namespace Game
