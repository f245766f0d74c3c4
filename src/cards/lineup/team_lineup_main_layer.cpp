/*
 * Runs the editor: the places of the current lineup, and beside them a list of cards to fill them
 * with. Taps change the current lineup in the model directly, after which places, numbers and list
 * are drawn anew. The server hears of it when the player leaves or taps a tab: Save checks the
 * lineup and either sends it or opens the alert. OnExit resets the current lineup, so edits that
 * weren't saved don't outlive the screen. Flags from CheckTeamLineupErrorPos are matched to places
 * by counting heroes, equipment and items in that order.
 */
#include "cards/lineup/team_lineup_main_layer.h"

#include <algorithm>
#include <array>

#include "battle/core/stage.h"
#include "cards/card_controller.h"
#include "cards/collecting_controller.h"
#include "cards/lineup/team_lineup_controller.h"
#include "config/hero_tables.h"
#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/player/reports.h"
#include "model/player/teacher.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/card_filter.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(TeamLineupCardItem)
DESCRIBED(TeamLineupMainLayer)

namespace {

const ShotOf kTeamLineupMainShot("UI_Lobby_LineUpMainLayer_Prefab", [] {
  TeamLineupController::ShowTeamLineupMainLayer(TeamLineupModel::kOrdinary, "");
});
const ShotOf kFewCardsShot("lineup.few", [] {
  TeamLineupController::ShowTeamLineupMainLayer(TeamLineupModel::kOrdinary, "");
  LayerManager::GetInstance().GetRootCanvas()->FindBelow("Class")->Get<engine::Toggle>()->SetOn(true);
});

void TellWhatHeDoes() {
  ReportDoing(Constant::EnumGameModelType::ChangeLineup);
}

}  // namespace

// One row of the list, showing cards from `first` on. With four tiles, ten cards and first = 8,
// two tiles show cards 8 and 9 and the other two are switched off.
void TeamLineupCardItem::Init(const std::vector<CardModel::Card>& cards, size_t first,
                              const CommonCardItem::Action& tapped, const CommonCardItem::Action& held) {
  for (size_t i = 0; i < Items.size(); ++i) {
    CommonCardItem& item = *Items[i];
    const size_t index = first + i;
    item.Object().SetActive(index < cards.size());
    if (index >= cards.size()) continue;
    // Kept over OnReset, which may set the tile back to its own size. Reading x alone assumes an
    // even scale.
    const float scale = item.Object().LocalScale().x;
    item.OnReset();
    item.Object().SetLocalScale(scale);
    // Heroes are looked up by uid and bear the talent chosen for them; equipment and items go by
    // config id.
    if (const std::string& uid = cards[index]->uid; cards[index]->ty == CardItemType::HeroCard)
      item.Init(uid, -1, -1, TeamLineups().FindTalentID(uid));
    else
      item.Init(cards[index]->id);
    item.HideLv(true);
    item.ShowTaskImg();
    item.SetClickAction(tapped);
    item.SetLongClickAction(held);
  }
}

// ---- Opening and closing ----

void TeamLineupMainLayer::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  // Without this extra battleType_ keeps the value it has.
  if (intent->Extras().Has(PVP::ScreenStage::kBattleType))
    battleType_ = intent->Extras().Get(PVP::ScreenStage::kBattleType);
  // Each place learns its kind and its index within that kind, counted from 0; FillPlace finds its
  // card by these two.
  for (const CardItemType kind : {CardItemType::HeroCard, CardItemType::EquipCard, CardItemType::ItemCard})
    for (size_t i = 0; i < PlacesOf(kind).size(); ++i) PlacesOf(kind)[i]->Init(kind, i, *PanelDragParent);
  TellWhatHeDoes();
  ShowName();
  ShowTabs();
  Run(DrawStepByStep());
}

// Spreads the work over two frames: the lineup appears first, and the longer list of cards follows
// in the next.
engine::Routine TeamLineupMainLayer::DrawStepByStep() {
  InitLineup();
  co_await engine::NextFrame();
  ShowCards();
  // Without cards there is nothing to point at, so the explanation is left out as well.
  if (cards_.empty()) co_return;
  // Runs when the explanation is over. By then another layer may lie on top, and the hint would
  // point at something covered.
  const Action show_cards = Owned(this, [this] {
    if (LayerManager::GetCurLayerIntent() == GetIntent())
      Teacher::Get().PointAt(*CardsPanel, TutorialType::AvailableCardsForLineup);
  });
  Teacher::Get().Explain(TutorialType::Lineup, show_cards);
}

void TeamLineupMainLayer::OnResume() {
  TitledLayer::OnResume();
  TellWhatHeDoes();
  ShowTabs();  // whatever the server has said
}

void TeamLineupMainLayer::OnExit() {
  TitledLayer::OnExit();
  // The tiles go back before the layer does.
  EachPlace([](Place& place) { place.Clear(); });
  Singleton<CardModel>::Ref().ClearQueryResult(QUERY_KEY);
  // Drops what wasn't saved. After a save the answer has already updated the model, so the saved
  // state is what remains.
  TeamLineups().ResetCurTeamLineup();
}

bool TeamLineupMainLayer::OnViewWillDismiss() {
  // With no lineup there is nothing to save, and the caller is left to close the layer.
  if (!TeamLineups().GetCurTeamLineup()) return false;
  constexpr int kStep = 404;
  // The layer stays open while the answer or the alert is pending; one of these two callbacks
  // closes it later. Listeners of kLineupEdited are told just after a save.
  const bool saves = Save(
      [this] {
        CloseSelf();
        MessageCenter::DispatchMessage(kLineupEdited);
      },
      [this] { CloseSelf(); });
  if (saves) ReportStep(kStep);
  return true;
}

void TeamLineupMainLayer::OnLayerResult(int requestCode, int resultCode, const IntentPtr&) {
  // Result 1 comes from the alert's close button. Its cancel gives 0 and needs no marks, since the
  // changes are undone.
  if (requestCode != 1 || resultCode != 1) return;  // he wants to see what is wrong
  // One flag for each place, counted through all kinds: with three hero places, faulty[3] belongs
  // to the first equipment.
  const auto faulty = TeamLineups().CheckTeamLineupErrorPos();
  size_t position = 0;
  for (const CardItemType kind : {CardItemType::HeroCard, CardItemType::EquipCard, CardItemType::ItemCard})
    for (const auto& place : PlacesOf(kind)) place->ShowError(faulty[position++]);
}

// ---- What it shows ----

void TeamLineupMainLayer::EachPlace(const std::function<void(Place&)>& work) {
  // The order matters: OnRefreshEquipCardColor counts its flags along with this walk.
  for (const Places* places : {&BoxHeros, &BoxEquips, &BoxItems})
    for (const auto& place : *places) work(*place);
}

void TeamLineupMainLayer::OnRefreshTeamLineup() {
  ShowName();
  InitLineup();
  ShowCards();
}

void TeamLineupMainLayer::OnLineupSaved() {
  const TeamLineupModel::Lineup lineup = TeamLineups().GetCurTeamLineup();
  // Redraws if the answer has put another lineup in use. With 1 on show, an answer that makes 3
  // current rebuilds the board, while one for 1 leaves the tiles as they are.
  if (lineup && lineup->id != shownLineup_) OnRefreshTeamLineup();
}

void TeamLineupMainLayer::ShowName() {
  const TeamLineupModel::Lineup lineup = TeamLineups().GetCurTeamLineup();
  const bool isNamed = lineup && !lineup->name.empty();
  TextName->SetText(isNamed ? lineup->name : LanguageMgr::LanguageUI("UI_TeamLineup_MyCardName"));
  // The pen stands behind the name.
  const engine::Object& name = TextName->Object();
  // At scale 1, a field 200 wide with its pivot at 0.5 and x = 0 begins at -100. A name of 80 puts
  // the pen at -100 + 80 + 42 = 22; one of 300 is cut to 200 and puts it at 142.
  const float room = name.Size().x * name.LocalScale().x;
  const float left = name.AnchoredPosition().x - room * name.Pivot().x;
  const float width = std::min(TextName->PreferredWidth(), room);
  BtnEditName->SetAnchoredPosition({left + width + 42, BtnEditName->AnchoredPosition().y});
}

void TeamLineupMainLayer::ShowTabs() {
  for (const auto& tab : Tabs) tab->RefreshUI();
}

// Rebuilds all places from the model. Old tiles are given back before new ones are asked for, and
// marks are cleared because they belonged to the former cards.
void TeamLineupMainLayer::InitLineup() {
  if (const auto lineup = TeamLineups().GetCurTeamLineup()) shownLineup_ = lineup->id;
  EachPlace([this](Place& place) {
    place.Clear();
    place.ShowError(false);
    FillPlace(place);
  });
  OnRefreshEquipCardColor();
}

// Puts a tile on the place if the model has a card for it, and otherwise leaves it empty. The
// place has to be cleared beforehand; `from` is the position of the tapped card in the list, or
// null when the lineup is merely drawn.
void TeamLineupMainLayer::FillPlace(Place& place, const engine::Vec3* from) {
  const TeamLineupModel::Lineup lineup = TeamLineups().GetCurTeamLineup();
  if (!lineup) return;
  const size_t i = place.Place();
  const bool isItem = place.Kind() == CardItemType::ItemCard, isHero = place.Kind() == CardItemType::HeroCard;
  // A lineup may hold fewer entries than the screen has places. Heroes and equipment share an
  // index, as equipment i is a field of member i.
  if (i >= (isItem ? lineup->itemIDs.size() : lineup->teamLineupMembers.size())) return;
  const TeamLineupModel::TeamLineupMember member =
      isItem ? TeamLineupModel::TeamLineupMember{} : lineup->teamLineupMembers[i];
  const int id = isItem ? lineup->itemIDs[i] : member.equipID;
  // Empty is told differently by kind: a hero has no uid, equipment and items have id 0.
  if (isHero ? member.roleUid.empty() : id == 0) return;

  auto* tile = UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple);
  if (!tile) return;
  if (isHero) {
    tile->Init(member.roleUid);
    tile->HideLv(true);
    // The talent comes from the lineup's member, and the automatic refresh is switched off so that
    // it stays the one shown.
    tile->SetTalent(member.talentID);
    tile->SetAutoRefreshTalent(false);
  } else {
    tile->Init(id);
  }
  tile->ShowStar();
  tile->ShowTaskImg();
  // Cards change places: the one under the finger is asked, not where it was made.
  tile->SetClickAction([this](CommonCardSimple* tapped) {
    EachPlace([&](Place& at) {
      if (at.Tile() == tapped) OnClickCardItem(at);
    });
  });
  tile->SetLongClickAction(
      [](CommonCardSimple* held) { CardController::ShowCardDetailInfoLayer(held->GetBaseCard()); });
  place.SetTile(*tile, from);
}

void TeamLineupMainLayer::OnRefreshEquipCardColor() {
  // What he has mended is marked no longer.
  const auto faulty = TeamLineups().CheckTeamLineupErrorPos();
  size_t position = 0;
  EachPlace([&](Place& place) {
    // Takes marks away but sets none: a fault made while editing stays unmarked until the player
    // comes back from the alert.
    if (!faulty[position++]) place.ShowError(false);
  });
  // Equipment is framed in the colour of the hero at the same index, or in colour 0 if nobody
  // stands there. It therefore has to run after each change of either.
  for (size_t i = 0; i < std::min(BoxEquips.size(), BoxHeros.size()); ++i) {
    CommonCardBase *equipment = BoxEquips[i]->Tile(), *hero = BoxHeros[i]->Tile();
    if (equipment)
      equipment->RefreshImgFrameBg(hero && hero->GetBaseCard() ? hero->GetBaseCard()->colorTy : 0);
  }
  ShowTabs();  // they bear the first hero's face
  ShowNumbers();
}

void TeamLineupMainLayer::ShowNumbers() {
  TeamLineups().DoTeamLineupColorLine();
  // At least 1, or an empty lineup would divide by zero. If the longest column has 4 cards, one
  // with 3 is filled to 0.75.
  const int longest = std::max(1, TeamLineups().GetMaxColorLineMp());
  const auto& columns = TeamLineups().GetcolorLineDict();
  for (size_t cost = 0; cost < TranColorLines.size(); ++cost) {
    // A cost that no card has may be missing from the map and counts as 0.
    const auto column = columns.find(static_cast<int>(cost));
    const float count = column == columns.end() ? 0 : static_cast<float>(column->second.size());
    // Quick changes could otherwise leave two tweens pulling at the same bar.
    engine::KillTweens(*TranColorLines[cost]);
    engine::FillTo(*TranColorLines[cost], count / static_cast<float>(longest), 0.2f);
  }
  float mana = 0, level = 0;
  int stars = 0;
  TeamLineups().GetTeamLineupInfo(mana, level, stars);
  TextTeamLineupAvgMp->SetText(Format("{0}", mana));
  TextTeamLineupAvgLv->SetText(Format("{0}", level));
  TextTeamLineupTotalStar->SetText(Format("{0}", stars));
}

void TeamLineupMainLayer::OnCollectionItemRelockedEvent(CollectingType type) {
  // The hero tiles bear talents, so they are built anew; other kinds of collection don't show
  // here.
  if (type == CollectingType::Talent) InitLineup();
}

// ---- The cards beside it ----

void TeamLineupMainLayer::ShowCards() {
  const CardFilter filter(ToggleHeros, ToggleEquip, ToggleItem);
  // Items come from the star road alone.
  const bool areSomeMissing =
      std::ranges::any_of(filter.Query(QUERY_KEY, false, true), [](const CardModel::Card& card) {
        return card->ty != CardItemType::ItemCard && !Singleton<CardModel>::Ref().Get(card->id);
      });
  // Kept as a member, because the rows made by the list view read it after this method has
  // returned.
  cards_ = filter.Query(QUERY_KEY, true, false);

  constexpr size_t kColumn = 4;
  // Rounds up: 8 cards make 2 rows, 9 make 3, and none make 0.
  const int rows = static_cast<int>((cards_.size() + kColumn - 1) / kColumn);
  // Where the owl explains the lineup he stands alone.
  FewCards->SetActive(rows == 1 && areSomeMissing && Teacher::Get().HasExplained(TutorialType::Lineup));
  NoCards->SetActive(rows == 0);
  ScrollView->InitListView(rows, [this](engine::ListView& list, int index) {
    engine::Object* made = list.NewItem("Item");
    // The first card is counted with the row's own size, so kColumn has to agree with the tiles in
    // the prefab. Otherwise cards would be skipped or left without a row.
    if (auto* row = made ? made->Get<TeamLineupCardItem>() : nullptr)
      row->Init(
          cards_, static_cast<size_t>(index) * row->Size(),
          [this](CommonCardItem* tile) { OnClickListedCard(tile); },
          [](CommonCardItem* tile) { CardController::ShowCardDetailInfoLayer(tile->GetBaseCard()); });
    return made;
  });
}

void TeamLineupMainLayer::OnClickFilter(engine::Toggle* toggle) {
  // The toggles hold the state of the filter. The tap is settled first, and ShowCards then reads
  // them through a new filter.
  CardFilter(ToggleHeros, ToggleEquip, ToggleItem).OnTap(toggle);
  ShowCards();
}

void TeamLineupMainLayer::OnClickListedCard(CommonCardItem* tile) {
  const CardModel::Card card = tile->GetBaseCard();
  constexpr auto kAdd = TeamLineupModel::TeamLineupOp::Add;
  // The model finds the place and changes the lineup itself. False means that the card wasn't
  // taken, and the screen is left as it was.
  const bool isIn = card->ty == CardItemType::HeroCard    ? TeamLineups().DoTeamLineupForHero(card->uid, kAdd)
                    : card->ty == CardItemType::EquipCard ? TeamLineups().DoTeamLineupForEquip(card->id, kAdd)
                                                          : TeamLineups().DoTeamLineupForItem(card->id, kAdd);
  if (!isIn) {
    // Indexed by the card's type, so the order of the texts has to follow CardItemType.
    constexpr std::array kFull{"ui_lobby_teamlineup_14", "ui_lobby_teamlineup_15", "ui_lobby_teamlineup_16"};
    return ToastManage::MakeUIText(LanguageMgr::LanguageUI(kFull[static_cast<size_t>(card->ty)]));
  }
  AudioMgr::PlayEffect("Btn001");
  // Taken before ShowCards rebuilds the list and the tile may stand elsewhere.
  const engine::Vec3 from = tile->Object().Position();
  // Goes over all places without a tile. Those for which the model has no card return from
  // FillPlace at once, so just the newly taken one is filled.
  for (const auto& place : PlacesOf(card->ty))
    if (!place->Tile()) FillPlace(*place, &from);
  OnRefreshEquipCardColor();
  ShowCards();
}

void TeamLineupMainLayer::OnClickCardItem(Place& place) {
  // A tap that belongs to a drag must not take the card out.
  if (TeamLineups().IsDraging || !TeamLineups().GetCurTeamLineup()) return;
  AudioMgr::PlayEffect("Btn001");
  // The model comes first, as the frames, numbers and list below are worked out from it.
  TeamLineupModel::TakeOut(*TeamLineups().GetCurTeamLineup(), place.Kind(), place.Place());
  place.Clear();
  OnRefreshEquipCardColor();
  ShowCards();
}

// ---- Saving ----

bool TeamLineupMainLayer::Save(std::function<void()> then, std::function<void()> undone) {
  // The war order has ended, and with it this lineup: nothing is saved there any more.
  const int current = TeamLineups().GetCurTeamLineup()->id;
  // Needs a current lineup, which both callers check. For a locked one the changes are undone and
  // `undone` runs at once; the result is false because no request was sent.
  if (std::ranges::any_of(Tabs,
                          [&](const auto& tab) { return tab->BtnIndex == current && tab->IsLocked(); })) {
    TeamLineups().ResetCurTeamLineup();
    MessageCenter::DispatchMessage(kLineupChanged);
    undone();
    return false;
  }
  std::string why;
  const bool isWhole = TeamLineups().CheckTeamLineup(why);
  // From here `then` waits for the server's answer and `undone` for the alert's cancel. If the
  // player closes the alert to mend the lineup, neither runs and just the tabs are redrawn.
  if (isWhole)
    Singleton<TeamLineupController>::Ref().OnReq1201(*TeamLineups().GetCurTeamLineup(),
                                                     {this, std::move(then)});
  else
    TeamLineupController::ShowTeamLineupALert(why, Owned(this, [this] { ShowTabs(); }),
                                              Owned(this, std::move(undone)));
  return isWhole;
}

void TeamLineupMainLayer::OnClickSwitchTeam(int index) {
  ShowTabs();  // the tab changes when the lineup has
  if (!TeamLineups().GetCurTeamLineup()) return;
  AudioMgr::PlayEffect("Btn001");
  const bool isOther = index != TeamLineups().GetCurTeamLineup()->id;
  const auto next = [this, index] { SaveNextTeamLineup(index); };
  // Going from lineup 0 to 2 takes two requests: 0 is saved, and its answer sends 2, which puts
  // that one in use. A tap on the current tab saves it and nothing follows. After a cancel there
  // is nothing left to save, so the switch goes ahead directly.
  Save(isOther ? next : std::function<void()>(), next);
}

void TeamLineupMainLayer::SaveNextTeamLineup(int index) {
  const TeamLineupModel::Lineup next = TeamLineups().Get(battleType_, index);
  // A tab may have no lineup behind it; then the current one stays in use.
  if (!next) return ShowTabs();
  // Searched by BtnIndex, since a tab's position in the vector need not be its lineup's index.
  if (const auto tab = std::ranges::find(Tabs, index, [](const auto& one) { return one->BtnIndex; });
      tab != Tabs.end())
    (*tab)->TeamLineupButtonRedPoint();
  Singleton<TeamLineupController>::Ref().OnReq1201(
      *next, {this, [] { MessageCenter::DispatchMessage(kLineupSwitched); }});
}

// ---- Buttons ----

void TeamLineupMainLayer::OnClickSkinEdit() {
  CollectingController::ShowMyCollectingLayer();
}

void TeamLineupMainLayer::OnClickEditTeamLineupName() {
  // The dialog gets the id and looks the lineup up itself.
  if (const auto lineup = TeamLineups().GetCurTeamLineup())
    TeamLineupController::ShowTeamLineupReNameDialog(lineup->id);
}

void TeamLineupMainLayer::OnClickAvgLvTips(int type) {
  // Title and text for each type, not in numerical order: type 1 takes the texts ending in 5 and
  // 6, type 2 those ending in 3 and 4. Other types show nothing.
  constexpr std::array kTexts{std::pair{"1", "2"}, std::pair{"5", "6"}, std::pair{"3", "4"}};
  if (type < 0 || type >= static_cast<int>(kTexts.size())) return;
  const auto text = [](const char* number) {
    return LanguageMgr::LanguageUI(std::string("UI_Lobby_TeamLineupMainLayer_Prefab_") + number);
  };
  UITools::ShowItemTips(text(kTexts[static_cast<size_t>(type)].first),
                        text(kTexts[static_cast<size_t>(type)].second), 1);
}

}  // namespace Game
