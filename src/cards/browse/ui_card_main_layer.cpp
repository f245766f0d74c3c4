/*
 * Shows the card collection as a scrolling list of lines, with filters above it and the current
 * lineup beside it. The layer runs the query and stores its result under QUERY_KEY; each line then
 * reads its own slice from that result, so a query has to come before the list is built. Gained or
 * upgraded cards, changed skins and a reconnection rebuild the list, while lineup events redraw
 * only the troupe.
 */
#include "cards/browse/ui_card_main_layer.h"

#include "cards/card_controller.h"
#include "cards/collecting_controller.h"
#include "cards/lineup/team_lineup_controller.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "model/cards/collecting_model.h"
#include "model/cards/team_lineup_model.h"
#include "model/player/reports.h"
#include "ui/dialogs/doors.h"
#include "ui/parts/card_filter.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UICardItem)
DESCRIBED(UICardMainLayer)

namespace {

const ShotOf kCardMainShot("UI_Lobby_CardMainLayer_Prefab", [] { ShowCollection(); });

}  // namespace

// ---- A line of cards ----

void UICardItem::OnUpdateItem(int rowIndex) {
  const CardModel::Cards& cards = Singleton<CardModel>::Ref().GetQueryResult(UICardMainLayer::QUERY_KEY);
  // With four boxes, row 2 starts at card 8 and covers 8 to 11.
  const size_t first = static_cast<size_t>(rowIndex) * Boxes.size();
  tiles_.resize(Boxes.size());
  for (size_t box = 0; box < Boxes.size(); ++box) {
    if (first + box >= cards.size()) {
      // The last line may be partly empty. Its tiles are hidden rather than recycled, as the line
      // can be reused for a full row.
      if (tiles_[box]) tiles_[box]->Object().SetActive(false);
      continue;
    }
    CommonCardItem* tile = TileOf(box);
    if (!tile) continue;
    tile->Object().SetActive(true);
    const CardModel::Card& card = cards[first + box];
    tile->SetUnActive(!card->active);
    tile->Init(card->id);
    tile->ShowProgress(true);
    tile->ShowTalentProgress(true);
    tile->ShowTaskImg();
    tile->IgnoreRedPoint(false);
    tile->RefreshRedPoint();
  }
}

// Creates a tile on first need and keeps it for the life of the line; null when it can't be made,
// and the box then stays empty.
CommonCardItem* UICardItem::TileOf(size_t box) {
  if (tiles_[box]) return tiles_[box].Get();
  auto* tile =
      UxShareManager::CreateShareUI<CommonCardItem>(UxShareManager::CommonCardItem, Boxes[box].Get());
  if (!tile) return nullptr;
  // The card is asked of the tapped tile at the moment of the tap, because the same tile shows
  // other cards as the line is reused.
  tile->SetClickAction([](CommonCardItem* tapped) {
    engine::LogInfo("UICard OnClick:{}", tapped->Object().Name());
    CardController::ShowCardDetailInfoLayer(tapped->GetBaseCard());
    constexpr int kLooksAtACard = 401;
    ReportStep(kLooksAtACard);
  });
  tiles_[box] = tile;
  return tile;
}

void UICardItem::RefreshRedPoints() {
  for (const auto& tile : tiles_)
    if (tile) tile->RefreshRedPoint();
}

// Other kinds of collectables leave the marks on these tiles alone.
void UICardItem::OnCollectableUnlocked(CollectingType type) {
  if (type == CollectingType::FlashCard) RefreshRedPoints();
}

void UICardItem::OnDestroy() {
  // The tiles are shared pieces and are handed back by DoRecycle before the line lets go of them.
  for (const auto& tile : tiles_)
    if (tile) tile->DoRecycle();
  tiles_.clear();
}

// ---- The collection ----

std::string UICardMainLayer::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_Lobby_MainLayer_Prefab_3");
}

void UICardMainLayer::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  RedPointController::CreateRedPoint(RedPointTran.Get(), RedPointConst::cardCollect);
  CreateCardItemList();
  ShowTroupe();
  ReportDoing(Constant::EnumGameModelType::Collecting);
}

void UICardMainLayer::OnResume() {
  TitledLayer::OnResume();
  // Renews the stored result that the lines read when they are next filled; the list itself is not
  // rebuilt here.
  Query();
  ShowTroupe();
  ReportDoing(Constant::EnumGameModelType::Collecting);
}

void UICardMainLayer::OnDestroy() {
  Singleton<CardModel>::Ref().ClearQueryResult(QUERY_KEY);
  TitledLayer::OnDestroy();
}

void UICardMainLayer::OnRefreshCard() {
  CreateCardItemList();
}

const CardModel::Cards& UICardMainLayer::Query() {
  return CardFilter(ToggleHeros, ToggleEquip, ToggleItem).Query(QUERY_KEY, false, true);
}

void UICardMainLayer::CreateCardItemList() {
  const int count = static_cast<int>(Query().size());
  Empty->SetActive(count == 0);
  // Rounds up: 10 cards at 4 a line give 13 / 4 = 3 lines, and no cards give 0. Column must not be
  // 0, and has to equal the number of boxes in a line, since OnUpdateItem counts its first card by
  // boxes.
  ScrollView->InitListView((count + Column - 1) / Column, [](engine::ListView& list, int row) {
    engine::Object* line = list.NewItem("Item");
    if (auto* cards = line ? line->Get<UICardItem>() : nullptr) cards->OnUpdateItem(row);
    return line;
  });
}

void UICardMainLayer::OnClickToggleUp(engine::Toggle* toggle) {
  // The filter settles the toggles first, as the query in CreateCardItemList reads them.
  CardFilter(ToggleHeros, ToggleEquip, ToggleItem).OnTap(toggle);
  CreateCardItemList();
}
void UICardMainLayer::OnClickToggleDown(engine::Toggle* toggle) {
  OnClickToggleUp(toggle);
}

void UICardMainLayer::OnClickEnterTeamLineup() {
  TeamLineupController::ShowTeamLineupChooseDialog(TeamLineupModel::TeamLineupChooseType::Collect, {});
}

void UICardMainLayer::OnClickEnterEmoji() {
  CollectingController::ShowMyCollectingLayer();
}

void UICardMainLayer::ShowTroupe() {
  const auto& lineup = Singleton<TeamLineupModel>::Ref().GetCurTeamLineup();
  LineupName->SetText(lineup && !lineup->name.empty() ? lineup->name
                                                      : LanguageMgr::LanguageUI("UI_TeamLineup_MyCardName"));
  for (size_t i = 0; i < Troupe.size(); ++i) {
    // Places beyond the lineup's members still pass through the loop, so that heroes of a longer
    // lineup shown before are cleared.
    const bool has_place = lineup && i < lineup->teamLineupMembers.size();
    const CardModel::Card card =
        has_place ? Singleton<CardModel>::Ref().Get(lineup->teamLineupMembers[i].roleUid) : nullptr;
    // Null for an empty place as well as for a card that is no hero; both get an empty picture.
    const auto* hero = dynamic_cast<const HeroCard*>(card.get());
    SetPicture(Troupe[i], hero ? FigureOf(hero->cfg->GetPeakPortrait(hero->activeSkinID)) : "");
  }
}

}  // namespace Game
