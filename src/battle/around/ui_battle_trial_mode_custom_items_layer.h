/*
 * Offers the cards of one kind in rows of five and remembers the one tapped until OK or close. The
 * list fills each row through a UIBattleTrialModeCustomCardGroupItem, whose taps come back to
 * OnCardItemSelected. A reconnect or the end of the battle closes the layer without sending the
 * choice.
 */
#pragma once

#include <string>
#include <vector>

#include "battle/core/battle_events.h"
#include "battle/core/battle_reconnect_controller.h"
#include "engine/ui/button.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "foundation/extra.h"
#include "model/cards/card_model.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/common_card_item.h"

namespace Game {

/// Five cards beside each other.
class UIBattleTrialModeCustomCardGroupItem : public engine::ListItem {
 public:
  using Cards = std::vector<CardModel::Card>;
  // The range from start over length must lie inside cards. selectedID is 0 while nothing is
  // chosen.
  void Init(size_t start, size_t length, const Cards& cards, int selectedID,
            const CommonCardItem::Action& tapped);

 private:
  std::vector<engine::Ref<CommonCardItem>> Items;
  DESCRIBE(UIBattleTrialModeCustomCardGroupItem, ListItem, FIELDS(Items))
};

/// What the hero of a rehearsal wears, or what his team may use.
class UIBattleTrialModeCustomItemsLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<int> FilterTypeKey{"FilterType"};  // a CardItemType
  static constexpr const char* UI_CARD_GROUP_ITEM = "CardGroupItem";
  static constexpr const char* CARD_QUERY_KEY = "BattleTrialModeCustomItems";
  // Each row moves on by this many cards, so a group with fewer Items would leave some of them
  // out.
  static constexpr int MAX_ITEMS_PER_LINE = 5;

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnCloseClicked() { CloseSelf(); }
  void OnOKClicked();
  void OnToggleValueChanged(engine::Toggle* toggle, bool on);

 private:
  void ShowKind(CardItemType kind);
  void OnCardItemSelected(CommonCardItem* item);

  std::vector<engine::Ref<engine::Toggle>> CardTypeToggles;  // equipment, items
  engine::Ref<engine::ListView> LoopListView;
  engine::Ref<engine::Text> Title, OKButtonTxt;
  engine::Ref<engine::Button> OKButton;
  CardItemType cardItemType_ = CardItemType::EquipCard;
  // The rows read this list by position, so a new query has to be followed by a refresh of the
  // rows on show.
  UIBattleTrialModeCustomCardGroupItem::Cards cardList_;
  // The tile tapped last, kept so that its mark can be taken away when another is tapped.
  engine::Ref<CommonCardItem> selectedCardItem_;
  CardModel::Card selectedCard_;

  DESCRIBE(UIBattleTrialModeCustomItemsLayer, BaseDialogLayer,
           FIELDS(CardTypeToggles, LoopListView, Title, OKButtonTxt), OPTIONAL(OKButton),
           METHODS(OnCloseClicked, OnOKClicked, OnToggleValueChanged),
           EVENTS(OnCloseClicked, BattleReconnectController::ReconnectEvent, OnCloseClicked,
                  PVP::RoleEvent::BattleEndEvent))
};

}  // namespace Game
