#pragma once

#include <memory>
#include <vector>

#include "engine/ui/list_view.h"
#include "engine/ui/toggle.h"
#include "model/cards/card_events.h"
#include "model/cards/card_model.h"
#include "model/cards/lineup_events.h"
#include "model/player/red_point_events.h"
#include "net/connection_events.h"
#include "ui/stack/titled_layer.h"
#include "ui/tiles/common_card_item.h"

namespace Game {

/// One line of the collection, a card in each of its boxes. It reads the cards that the browser has asked
/// for.
class UICardItem : public engine::Component {
 public:
  void OnUpdateItem(int rowIndex);

  void OnDestroy() override;

 private:
  CommonCardItem* TileOf(size_t box);
  void RefreshRedPoints();
  void OnCollectableUnlocked(CollectingType type);

  std::vector<engine::Ref<engine::Object>> Boxes;
  std::vector<engine::Ref<CommonCardItem>> tiles_;

  DESCRIBE(UICardItem, engine::Component, FIELDS(Boxes),
           EVENTS(RefreshRedPoints, kCardGained, RefreshRedPoints, kMarksChanged, RefreshRedPoints,
                  kSkinMarksChanged, RefreshRedPoints, kVoiceMarksChanged, OnCollectableUnlocked,
                  kCollectableUnlocked))
};

/// The collection: all cards of the game, first the player's own.
class UICardMainLayer : public TitledLayer {
 public:
  static constexpr std::string_view QUERY_KEY = "UICardMainLayerQuery";

  std::string TopBarTitle() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnResume() override;
  void OnDestroy() override;

  // One filter at a time; a tap on the chosen one shows everything again.
  void OnClickToggleUp(engine::Toggle* toggle);    // heroes of a class
  void OnClickToggleDown(engine::Toggle* toggle);  // equipment or items
  void OnClickEnterTeamLineup();
  void OnClickEnterEmoji();

 private:
  void OnRefreshCard();
  const CardModel::Cards& Query();
  void CreateCardItemList();
  void ShowTroupe();

  std::vector<engine::Ref<engine::Toggle>> ToggleHeros;  // by class
  engine::Ref<engine::Toggle> ToggleEquip, ToggleItem;
  engine::Ref<engine::ListView> ScrollView;
  engine::Ref<engine::Object> RedPointTran, Empty;
  engine::Ref<engine::Text> LineupName;
  std::vector<engine::Ref<engine::Image>> Troupe;  // the heroes of the current lineup
  int Column = 0;                                  // cards in a line

  DESCRIBE(UICardMainLayer, TitledLayer,
           FIELDS(ToggleHeros, ToggleEquip, ToggleItem, ScrollView, RedPointTran, Empty, LineupName, Troupe,
                  Column),
           METHODS(OnClickToggleUp, OnClickToggleDown, OnClickEnterTeamLineup, OnClickEnterEmoji),
           EVENTS(OnRefreshCard, kCardGained, OnRefreshCard, kCardUpgraded, OnRefreshCard, kSkinChanged,
                  OnRefreshCard, kReconnected, ShowTroupe, kLineupSaved, ShowTroupe, kLineupSwitched))
};

}  // namespace Game
