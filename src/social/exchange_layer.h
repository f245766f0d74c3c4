#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/list_view.h"
#include "engine/ui/toggle.h"
#include "model/cards/card_model.h"
#include "model/people/moment_model.h"
#include "model/people/social_events.h"
#include "net/connection_events.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/common_card_item.h"

namespace Game {

/// A line of the cards to choose from. The list that it stands in carries what taps do.
class UIFriendGroupCardExchangeLineItem : public engine::ListItem {
 public:
  static constexpr int MAX_COLUMN = 4;

  std::function<void(CommonCardItem*)> OnClick;

  void OnUpdateItem(int index) override;
  void OnDestroy() override;

 private:
  std::vector<engine::Ref<engine::Object>> Boxes;
  std::vector<engine::Ref<CommonCardItem>> tiles_;

  DESCRIBE(UIFriendGroupCardExchangeLineItem, engine::ListItem, FIELDS(Boxes))
};

/// Offers an exchange to the player's friends: first the card that he wants, then the one that he gives.
class UIFriendGroupCardExchange : public BaseDialogLayer {
 public:
  using State = MomentModel::CardExchangeData::State;
  static constexpr Extra<int> FilterRarityKey{"FilterRarity"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

  void OnCloseClicked() { CloseSelf(); }
  void OnPreviousClicked();
  void OnNextClicked();
  static void OnClickTips();
  void OnHeroTypeChanged(engine::Toggle* toggle);
  void OnItemTypeChanged(engine::Toggle* toggle);

 private:
  void SetState(State state);
  void RefreshCardItemList();  // from its start
  void ShowCards();
  void OnCardItemSelected(CommonCardItem* tile);
  void Sit(engine::Ref<CommonCardItem>& shown, engine::Object* place, const BaseCard& card,
           const CommonCardItem& from);
  static void Leave(engine::Ref<CommonCardItem>& shown);
  void OnLaunchCardExchangeSuccess();
  void OnReconnected();  // the offer may have been made, and its answer lost
  MomentModel::CardExchangeData& Model() const { return Singleton<MomentModel>::Ref().CardExchangeModel; }

  engine::Ref<CommonCardItem> _displayTargetCard, _displayMyCard;  // none while none is chosen

  engine::Ref<engine::ListView> ScrollView;
  std::vector<engine::Ref<engine::Toggle>> HeroTypeToggleButtons;  // by class
  engine::Ref<engine::Toggle> ItemTypeToggleButton;
  engine::Ref<engine::Object> TargetCardTrans, MyCardTrans;
  engine::Ref<engine::Text> TargetCountTxt, MyCardCountTxt, Title, PreviousTxt, NextTxt;
  engine::Ref<engine::Button> NextButton;

  DESCRIBE(UIFriendGroupCardExchange, BaseDialogLayer,
           FIELDS(ScrollView, HeroTypeToggleButtons, ItemTypeToggleButton, TargetCardTrans, MyCardTrans,
                  TargetCountTxt, MyCardCountTxt, Title, PreviousTxt, NextTxt, NextButton),
           METHODS(OnCloseClicked, OnPreviousClicked, OnNextClicked, OnClickTips, OnHeroTypeChanged,
                   OnItemTypeChanged),
           EVENTS(OnLaunchCardExchangeSuccess, kExchangeOffered, OnReconnected, kReconnected))
};

}  // namespace Game
