#pragma once

#include <functional>
#include <vector>

#include "cards/lineup/team_lineup_button.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "model/cards/card_events.h"
#include "model/cards/card_model.h"
#include "net/connection_events.h"
#include "ui/stack/titled_layer.h"
#include "ui/tiles/common_card_item.h"
#include "ui/tiles/team_lineup_drag_action.h"

namespace Game {

/// A line of the cards that the player could put into the lineup.
class TeamLineupCardItem : public engine::ListItem {
 public:
  size_t Size() const { return Items.size(); }
  void Init(const std::vector<CardModel::Card>& cards, size_t first, const CommonCardItem::Action& tapped,
            const CommonCardItem::Action& held);

 private:
  std::vector<engine::Ref<CommonCardItem>> Items;
  DESCRIBE(TeamLineupCardItem, ListItem, FIELDS(Items))
};

/// The editor of the current lineup: its places, and beside them all other cards. A tap puts a card in or
/// takes it out, a drag moves it. It saves when the player leaves or turns to another lineup; closed in any
/// other way it undoes what he has done.
class TeamLineupMainLayer : public TitledLayer {
 public:
  static constexpr std::string_view QUERY_KEY = "TeamLineupMainLayerQuery";

  void OnEnter(const IntentPtr& intent) override;
  void OnResume() override;
  void OnExit() override;
  bool OnViewWillDismiss() override;
  void OnLayerResult(int requestCode, int resultCode, const IntentPtr& data) override;

  void OnClickSwitchTeam(int index);
  void OnClickFilter(engine::Toggle* toggle);
  void OnClickSkinEdit();
  void OnClickEditTeamLineupName();
  /// 0: the average mana, 1: level, 2: all stars.
  void OnClickAvgLvTips(int type);

 private:
  using Place = TeamLineupDragAction;
  using Places = std::vector<engine::Ref<Place>>;

  engine::Routine DrawStepByStep();
  void OnRefreshTeamLineup();
  /// For a duel, the player may have chosen another one meanwhile.
  void OnLineupSaved();
  void OnRefreshEquipCardColor();
  void OnCollectionItemRelockedEvent(CollectingType type);
  void ShowName();

  Places& PlacesOf(CardItemType kind) {
    return kind == CardItemType::HeroCard ? BoxHeros : kind == CardItemType::EquipCard ? BoxEquips : BoxItems;
  }
  void EachPlace(const std::function<void(Place&)>& work);
  void InitLineup();
  /// What the lineup has there; `from`: where it comes flying from.
  void FillPlace(Place& place, const engine::Vec3* from = nullptr);
  void OnClickCardItem(Place& place);
  void OnClickListedCard(CommonCardItem* tile);
  /// All that are not in the lineup, from the first.
  void ShowCards();
  void ShowNumbers();

  /// False when the lineup is not whole: then the player is asked what to do.
  bool Save(std::function<void()> then, std::function<void()> undone);
  void SaveNextTeamLineup(int index);
  void ShowTabs();

  int battleType_ = TeamLineupModel::kOrdinary;
  int shownLineup_ = 0;  // its number
  std::vector<CardModel::Card> cards_;

  Places BoxHeros, BoxEquips, BoxItems;
  std::vector<engine::Ref<TeamLineupButton>> Tabs;
  std::vector<engine::Ref<engine::Toggle>> ToggleHeros;  // by class, from 1
  engine::Ref<engine::Toggle> ToggleEquip, ToggleItem;
  std::vector<engine::Ref<engine::Image>> TranColorLines;  // by mana
  engine::Ref<engine::Text> TextName, TextTeamLineupAvgMp, TextTeamLineupAvgLv, TextTeamLineupTotalStar;
  engine::Ref<engine::Object> BtnEditName, FewCards, NoCards, CardsPanel, PanelDragParent;
  engine::Ref<engine::ListView> ScrollView;

  DESCRIBE(TeamLineupMainLayer, TitledLayer,
           FIELDS(BoxHeros, BoxEquips, BoxItems, Tabs, ToggleHeros, ToggleEquip, ToggleItem, TranColorLines,
                  TextName, TextTeamLineupAvgMp, TextTeamLineupAvgLv, TextTeamLineupTotalStar, BtnEditName,
                  FewCards, NoCards, CardsPanel, PanelDragParent, ScrollView),
           METHODS(OnClickSwitchTeam, OnClickFilter, OnClickSkinEdit, OnClickEditTeamLineupName,
                   OnClickAvgLvTips),
           EVENTS(OnRefreshTeamLineup, kLineupChanged, OnRefreshTeamLineup, kLineupSwitched, OnLineupSaved,
                  kLineupSaved, OnRefreshEquipCardColor, kLineupCardsMoved, OnRefreshTeamLineup, kCardGained,
                  OnRefreshTeamLineup, kCardUpgraded, OnRefreshTeamLineup, kSkinChanged, OnRefreshTeamLineup,
                  kReconnected, OnCollectionItemRelockedEvent, kTalentForgotten))
};

}  // namespace Game
