/*
 * The screen of past draws and the row it repeats for each record. The layer keeps just the chosen
 * tab and page; the records themselves live in DrawCardRecordModel, and rows copy what they show
 * from there. User actions and server events meet in ShowPage, which brings the page index into
 * range and redraws arrows and list.
 */
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "net/connection_events.h"
#include "shop/draws/draw_card_record_model.h"
#include "ui/parts/tab_group.h"
#include "ui/stack/titled_layer.h"

namespace Game {

/// One card that was drawn.
class UIDrawCardRecordItem : public engine::Component {
 public:
  void Init(const DrawCardRecordModel::DrawCardRecordItem& record);

 private:
  engine::Ref<engine::Image> TypeIcon, RarityIcon;
  engine::Ref<engine::Image> Drawn;
  engine::Ref<engine::Text> DescText, TimeText;
  engine::Ref<engine::Object> NewObj;

  DESCRIBE(UIDrawCardRecordItem, engine::Component,
           FIELDS(TypeIcon, RarityIcon, Drawn, DescText, TimeText, NewObj))
};

/// What the player has drawn so far, ten cards to a page. Each kind of pools has a tab.
class UIDrawCardRecordsLayer : public TitledLayer {
 public:
  // The tab to open with; 0 or a missing value opens tab 2.
  static constexpr Extra<int> CardPoolTypeKey{"CardPoolType"};

  std::string TopBarTitle() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnPreviousButtonClicked();
  void OnNextButtonClicked();

 private:
  void OnTabSelected(const UITabEntry& entry);
  // True when a request was sent, so the caller should wait for the event instead of drawing.
  bool AskForMissing();  // what the page in sight lacks, if anything
  void ShowPage();
  void ShowButtons(int pages);
  void RefreshRecordList();

  // The index of the chosen tab, also sent as the pool type in requests; 0 until the first tab is
  // chosen.
  int _cardPoolType = 0;
  int _pageIndex = 0;  // from 0
  // The member bears the name of its type, so the type is written with its full scope to keep the
  // two apart.
  engine::Ref<::Game::UITabGroup> UITabGroup;
  engine::Ref<engine::ListView> Records;
  engine::Ref<engine::Object> Empty;
  engine::Ref<engine::Text> PageText;
  engine::Ref<engine::Button> PreviousButton, NextButton;
  engine::Ref<engine::Image> PreviousArrow, NextArrow;

  // ShowPage takes no arguments although kDrawRecordsTold is sent with two; it reads the model
  // instead.
  DESCRIBE(UIDrawCardRecordsLayer, TitledLayer,
           FIELDS(UITabGroup, Records, Empty, PageText, PreviousButton, NextButton, PreviousArrow, NextArrow),
           METHODS(OnPreviousButtonClicked, OnNextButtonClicked),
           EVENTS(ShowPage, kDrawRecordsTold, ShowPage, kMoreDrawRecordsTold, AskForMissing, kReconnected))
};

}  // namespace Game
