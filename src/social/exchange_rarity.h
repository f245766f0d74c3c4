/*
 * Declares the dialog for choosing a rarity and the items it is made of. The dialog owns the
 * choice; the items report taps through a callback and take turns holding one highlight that the
 * dialog lends them.
 */
#pragma once

#include <functional>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/constant.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// A rarity to exchange: how many copies change hands each time, and how often that is still possible today.
class UIFriendGroupCardExchangeRarityItem : public engine::Component {
 public:
  using Action = std::function<void(Constant::CardRarity)>;

  engine::Ref<engine::Object> HighlightTrans;  // one for all of them

  void Init(int exchangeNum, int leftCount, int limitCount, bool highlight, Action onSelected);
  void SetHighlight();
  void OnItemSelected();
  bool CheckLimited(bool withTips) const;

 private:
  void PlayLimitedAnimation();

  // Filled from the layout through FIELDS. It must equal the item's place in RarityItems plus one,
  // because the dialog takes counts by place while a tap reports this number.
  int Rarity = 3;
  // Until Init has run it is 0, and the item refuses taps as if nothing were left.
  int _leftCount = 0;
  // May be empty; a tap then just moves the highlight.
  Action _onSelected;
  engine::Ref<engine::Button> ItemButton;
  engine::Ref<engine::Text> ExchangeNumTxt, LeftCountTxt;

  DESCRIBE(UIFriendGroupCardExchangeRarityItem, engine::Component,
           FIELDS(Rarity, ItemButton, ExchangeNumTxt, LeftCountTxt), METHODS(OnItemSelected))
};

class UIFriendGroupCardExchangeChooseRarity : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnNextClicked();
  void OnCloseClicked() { CloseSelf(); }
  static void OnClickTips();

 private:
  Constant::CardRarity _rarity = Constant::CardRarity::Gold;
  std::vector<engine::Ref<UIFriendGroupCardExchangeRarityItem>> RarityItems;  // the common one first
  engine::Ref<engine::Object> HighlightTrans;

  DESCRIBE(UIFriendGroupCardExchangeChooseRarity, BaseDialogLayer, FIELDS(RarityItems, HighlightTrans),
           METHODS(OnNextClicked, OnCloseClicked, OnClickTips))
};

}  // namespace Game
