/*
 * Runs the season ticket screen: level and progress on top, a scrolling list of reward columns
 * below, and a fixed column that previews the next milestone. InitUI draws all of it from
 * ActiveTasks().curActive, and the events bound in DESCRIBE redraw the whole or only the part they
 * touch. Scrolling drives the jump buttons and the milestone, both worked out from the columns in
 * view, so these are settled only after ShowLevels has placed the list. With no current season
 * InitUI draws nothing.
 */
#include "shop/ticket/ui_war_order_layer.h"

#include <algorithm>
#include <cmath>

#include "config/load_config_mgr.h"
#include "config/split.h"
#include "config/task_tables.h"
#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/player/item_model.h"
#include "model/player/reports.h"
#include "proto/proto_Response/ActiveTaskResponse.pb.h"
#include "shop/active_task_controller.h"
#include "shop/ticket/ui_war_order_buy_toast.h"
#include "ui/award/award_controller.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIWarOrderLayer)

namespace {

constexpr int kLeftTicket = 508, kBoughtLevel = 507;  // of the guide
constexpr float kForItsGlow = 12;                     // beside the column that the player is at
constexpr float kLeastScroll = 0.01f;
// Counted in places of the reward list, not in the levels its entries carry.
constexpr int kMilestoneEvery = 10;

std::string Word(const char* key) {
  return LanguageMgr::LanguageUI(key);
}

int LevelPrice() {
  return LoadConfigMgr::GetGlobalInt("buyBattlePassLv");
}

/// "12月", "December".
std::string MonthName(int month) {
  const std::string names = Word("UI_BattlePass_Months");
  const auto each = Split(names, '|');
  // Month 12 takes the name at place 11. Anything below 1 takes the first name, and a month beyond
  // the list is written as its number.
  const size_t place = static_cast<size_t>(std::max(1, month)) - 1;
  return Format(Word("UI_BattlePass_Tips02"),
                place < each.size() ? std::string(each[place]) : std::to_string(month));
}

// Finds the season's row by curActive->month, which serves as the season's id here and is also
// what the buying dialog receives. The row's own month, used for the title, is a separate field.
// Gives null without a season or without a row, so callers check.
const Cfg_ActiveSeason_JsonData* Season() {
  return ActiveTasks().curActive
             ? Cfg_ActiveSeason_JsonReader::GetActiveSeasonConfig(ActiveTasks().curActive->month)
             : nullptr;
}

}  // namespace

std::string UIWarOrderLayer::TopBarTitle() {
  return Word("UI_Lobby_BattlePass_Prefab_9");
}

bool UIWarOrderLayer::OnViewWillDismiss() {
  ReportStep(kLeftTicket);
  return false;
}

void UIWarOrderLayer::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  HideJumpButtons();
  // Stays hidden until ShowMilestone fills it, which needs columns in view.
  SpecWarOrderItem->Object().SetActive(false);
  InitUI();
  ReportDoing(Constant::EnumGameModelType::BattlePass);
  const bool is_back = intent->CheckAction(Intent::ACTION_RESTORE_DATA);  // he has seen the offer already
  if (intent->Extras().Get(kCallBuyBattlePass) && !is_back) OnBuyBattlePassClicked();
}

void UIWarOrderLayer::OnResume() {
  TitledLayer::OnResume();
  ReportDoing(Constant::EnumGameModelType::BattlePass);
}

void UIWarOrderLayer::InitUI() {
  const auto& season = ActiveTasks().curActive;
  if (!season || !Object().Active()) return;
  SetLevel(season->level, season->lvExp);
  // InitUI runs again on each season change and reconnect; without this stop, every run would
  // leave one more countdown loop behind.
  countdown_.Stop();
  countdown_ = Run(CountDown());
  SetForPayPassState(season->pState);
  Run(ShowLevels());
  ShowSeason();
  AskToBeginSeason();
}

// ---------------------------------------------------------------- above the list

void UIWarOrderLayer::SetLevel(int level, int exp) {
  TextLevel->SetText(std::to_string(level));
  // What the next level costs. A value below 1 means that there is no next level, and the bar then
  // counts towards the extra reward instead.
  int span = ActiveTaskModel::GetLevelUpExp(level + 1);
  const bool is_last = span < 1;
  if (is_last) {
    span = LoadConfigMgr::GetGlobalInt("cheeseNumForExtraReward");
    // Progress within the current round: with a span of 100, a total of 1250 shows 50/100 and a
    // half-filled bar. The remainder is taken only for a span above 0; otherwise the bar is simply
    // full. curActive must be set here, which the callers check.
    exp = span > 0 ? ActiveTasks().curActive->allExp % span : ActiveTasks().curActive->allExp;
  }
  // Only the bar is capped: 120 of 100 fills it, while the text still reads 120/100.
  ImgExp->fill = span > 0 ? std::min(1.0f, static_cast<float>(exp) / static_cast<float>(span)) : 1;
  TextExp->SetText(Format("{0}/{1}", exp, span));
  NextSeasonTime->SetAnchoredPosition({0, is_last ? 40.0f : 0.0f});
  ExtraBarObj->SetActive(is_last);
  LevelObj->SetActive(!is_last);
  // Done here so that the offer follows every change of level and vanishes once the season's limit
  // is reached.
  OfferLevel();
}

void UIWarOrderLayer::OfferLevel() {
  const auto* season = Season();
  const bool can_buy =
      season && ActiveTasks().curActive->level < season->activeLevelLimit && season->canBuyCheese == 1;
  BtnBuyLevel->Object().SetActive(can_buy);
  if (!can_buy) return;
  SetPicture(ImgDiamond, "UI_Common_Icon_Diamond1");
  TextPrice->SetText(std::to_string(LevelPrice()));
}

void UIWarOrderLayer::SetForPayPassState(bool activated) {
  ImgPass->Object().SetActive(activated);
  NoPassObj->SetActive(!activated);
  BtnPass->interactable = !activated;
  // Whether the ticket is active and which one was paid for are two separate values. An active
  // ticket with a payState other than 1 or 2 gets an empty label.
  const int paid = ActiveTasks().curActive ? ActiveTasks().curActive->payState : 0;
  TextPass->SetText(!activated  ? Word("UI_Lobby_BattlePass_Prefab_11")
                    : paid == 1 ? Word("UI_Lobby_BattlePass_Prefab_10")
                    : paid == 2 ? Word("UI_BattlePass_CollectGold")
                                : "");
  TextPass->color = activated ? engine::Color(1, 0.776f, 0.31f, 1) : engine::Color(0.14f, 0.1f, 0.15f, 1);
}

// Writes the time left at once and then every ten minutes, which is enough for a text in days and
// hours. The season is read afresh each round; when there is none, the loop ends, and InitUI
// starts a new one. If Convert reports failure, the old text stays.
engine::Routine UIWarOrderLayer::CountDown() {
  constexpr float kEvery = 600;
  while (ActiveTasks().curActive) {
    int days = 0, hours = 0, minutes = 0;
    if (TimeTools::Convert(ActiveTaskModel::GetActiveSeasonEndData(ActiveTasks().curActive->month), days,
                           hours, minutes))
      TextTime->SetText(Format(Word("UI_Lobby_BattlePass_Prefab_6"), days, hours));
    co_await engine::RealSeconds(kEvery);
  }
}

// Needs a current season, which InitUI has checked before calling.
void UIWarOrderLayer::AskToBeginSeason() {
  if (!ActiveTasks().curActive->resetPrompt) return;
  UITools::ShowConfirm(Word("system_1"), Word("UI_Lobby_BattlePass_Prefab_13"), Word("system_11"),
                       [] { Singleton<ActiveTaskController>::Ref().OnReq2067(); });
}

void UIWarOrderLayer::ShowSeason() {
  const auto* season = Season();
  // Without a row the banner is given an empty name, while year, month and mark keep what they
  // showed.
  SetPicture(ImgBanner, season ? season->bgImg() : "");
  if (season) {
    TextYear->SetText(std::to_string(season->year));
    TextMonth->SetText(MonthName(season->month));
    SeasonMark->SetActive(season->markVisible() == "1");
  }
  SetPicture(ImgApplause, "UI_Common_Icon_Cheese_Little");
}

// ---------------------------------------------------------------- the levels

engine::Object* UIWarOrderLayer::MakeColumn(engine::ListView& list, int index) {
  const auto& levels = ActiveTasks().LevelRewards();
  const int count = static_cast<int>(levels.size());
  // One index past the last level is valid and stands for the extra column: with 50 levels, 0 to
  // 49 are levels and 50 is the extra one. ShowLevels counts one more item to match.
  if (index < 0 || index > count) return nullptr;
  engine::Object* column = list.NewItem(index < count ? kColumn : kExtraColumn);
  if (!column) return nullptr;
  if (index == count)
    column->Get<UIWarOrderExtraItem>()->Refresh();
  else
    column->Get<UIWarOrderItem>()->Init(&levels[static_cast<size_t>(index)], UIWarOrderRewardItem::InColumn);
  return column;
}

engine::Routine UIWarOrderLayer::ShowLevels() {
  const int count = static_cast<int>(ActiveTasks().LevelRewards().size()) + 1;
  LevelList->ClearSnapData();
  LevelList->InitListView(count,
                          [this](engine::ListView& list, int index) { return MakeColumn(list, index); });
  // The player's place is looked up anew for each of the moves, so a change between frames is
  // followed.
  LevelList->MoveToItem(TargetIndex(), kForItsGlow);
  for (int frame = 0; frame < 2; ++frame) {  // its size is known then, and the space between its columns
    co_await engine::NextFrame();
    LevelList->MoveToItem(TargetIndex(), kForItsGlow);
  }
  // Comes after the moves, since each may raise a scroll event that shows a jump button. The
  // milestone waits too, because it is chosen from columns already laid out.
  HideJumpButtons();
  ShowMilestone();
}

UIWarOrderItem* UIWarOrderLayer::ColumnOf(int level) const {
  engine::Object* shown = LevelList->ShownItem(ActiveTasks().GetLevelRewardIndex(level));
  return shown ? shown->Get<UIWarOrderItem>() : nullptr;
}

int UIWarOrderLayer::TargetIndex() const {
  // The value is used as a list index as it stands; a negative one falls back to the first column.
  return std::max(ActiveTasks().GetLatestRewardLevel(), 0);
}

void UIWarOrderLayer::OnJumpButtonClicked() {
  if (LevelList->ShownCount() == 0) return;
  LevelList->StopMovement();
  // The furthest the list can scroll. Held at 0 or more for content narrower than the view, as
  // clamp needs its upper bound not below its lower.
  const float end = std::max(0.0f, LevelList->Content->Size().x - LevelList->ViewSize().x);
  // The corner is relative to the view, so the offset is added to get a place along the content.
  // With an end of 4000, a target of 4500 is cut to 4000, and a target of 0, less the margin, is
  // raised from -12 to 0.
  const float target = LevelList->Offset().x + LevelList->ItemCorner(TargetIndex()).x;
  const float to = std::clamp(target - kForItsGlow, 0.0f, end);
  // The scroll events of the glide can show the buttons again, so they are hidden when the tween
  // ends.
  engine::ValueTo(
      *this, [this] { return LevelList->Offset().x; }, [this](float x) { LevelList->SetOffset({x, 0}); }, to,
      0.4f)
      .OnKill(this, [this] { HideJumpButtons(); });
}

void UIWarOrderLayer::OnScrollValueChanged(engine::Vec2 position) {
  // Compared with the last position acted on, not the last one seen, so slow movement adds up:
  // after 0.500, 0.506 is skipped and 0.512 acts. The initial -1 lets a first position of 0
  // through.
  if (std::abs(position.x - _scrollBarValue) <= kLeastScroll) return;
  _scrollBarValue = position.x;
  ShowJumpButtons();
  ShowMilestone();
}

void UIWarOrderLayer::HideJumpButtons() {
  BtnLeft->SetActive(false);
  BtnRight->SetActive(false);
}

void UIWarOrderLayer::ShowJumpButtons() {
  const int target = TargetIndex();
  // When the target column exists, its place on screen decides, as it may be laid out and still
  // lie beyond a bound. Otherwise the indexes decide: target 5 with 20 as the first shown means
  // left.
  if (const engine::Object* shown = LevelList->ShownItem(target)) {
    const float x = shown->Position().x;
    if (x > RightBound->Position().x)
      BtnRight->SetActive(true);
    else if (x < LeftBound->Position().x)
      BtnLeft->SetActive(true);
    else
      HideJumpButtons();
    return;
  }
  (target < std::max(0, LevelList->FirstShownIndex()) ? BtnLeft : BtnRight)->SetActive(true);
}

// Picks the column nearest to the right bound and previews the milestone that closes its group of
// ten.
void UIWarOrderLayer::ShowMilestone() {
  int nearest = -1;
  float least = 1e9f;
  const auto& levels = ActiveTasks().LevelRewards();
  const int first = LevelList->FirstShownIndex();
  for (int index = std::max(0, first); index < first + LevelList->ShownCount(); ++index) {
    const engine::Object* column = LevelList->ShownItem(index);
    // A missing column gets the current least distance and so fails the test below; of two equally
    // near, the lower index stays.
    const float away = column ? std::abs(column->Position().x - RightBound->Position().x) : least;
    if (away >= least) continue;
    least = away;
    nearest = index;
  }
  if (nearest < 0) return;
  // Index 7 gives 10, index 9 still gives 10, and index 10 gives 20. The entry is at place
  // milestone - 1, so with 50 levels the extra column at index 50 gives 60, finds no entry and
  // lets the lanterns show.
  const int milestone = kMilestoneEvery * (nearest / kMilestoneEvery + 1);
  // Skips the redraw while the milestone is unchanged. A milestone is never below 10, so setting
  // _recordIndex to 0 elsewhere forces the next call to redraw.
  if (std::exchange(_recordIndex, milestone) == milestone) return;
  const auto place = static_cast<size_t>(milestone - 1);
  SpecWarOrderItem->Init(place < levels.size() ? &levels[place] : nullptr, UIWarOrderRewardItem::Milestone);
  // Must follow Init, which switches the item on or off depending on whether there is an entry.
  Lanterns->SetActive(!SpecWarOrderItem->Object().ActiveSelf());
}

// ---------------------------------------------------------------- rewards

void UIWarOrderLayer::TakeReward(int level, AwardType awardType) {
  // A column out of view needs nothing: MakeColumn reads the state afresh when it is next made.
  if (const UIWarOrderItem* column = ColumnOf(level)) column->Cell(awardType).SetRewardReceived(true);
}

void UIWarOrderLayer::OnLevelRewardChosen(std::shared_ptr<const Protocol::response2065> reply) {
  const int level = reply->activelv();
  const auto track = static_cast<AwardType>(reply->awardtype());
  const auto* row = ActiveTasks().FindLevelReward(level, track);
  // The cell is marked and the holdings are announced from the callback handed over here, not on
  // arrival of the reply. Level and track are copied for it, and a reward without a row passes 0
  // as its common award.
  Singleton<AwardController>::Ref().ShowSegmentedAwards(row ? row->commonAward : 0, reply->itemid(),
                                                        reply->showawards(), reply->secondawards(),
                                                        reply->awards(), Owned(this, [this, level, track] {
                                                          TakeReward(level, track);
                                                          MessageCenter::DispatchMessage(kHoldingsChanged);
                                                        }));
}

void UIWarOrderLayer::OnSeasonChanged() {
  // The reward list is rebuilt before InitUI, because ShowLevels takes its item count and columns
  // from it.
  if (ActiveTasks().curActive) ActiveTasks().CreateLevelRewardList(ActiveTasks().curActive->month);
  _recordIndex = 0;
  InitUI();
}

void UIWarOrderLayer::OnPaid() {
  const auto& season = ActiveTasks().curActive;
  if (!season) return;
  SetForPayPassState(season->pState);
  SetLevel(season->level, season->lvExp);
  // The level may be the same as before, but the gilded rewards have changed, so the milestone has
  // to be drawn again along with the columns.
  _recordIndex = 0;
  Run(ShowLevels());
}

void UIWarOrderLayer::OnLevelBought() {
  AudioMgr::PlayEffect("ItemGet");
  OnSeasonChanged();
}

void UIWarOrderLayer::OnExtraAwardTaken() {
  // The index just past the last level is the extra column.
  LevelList->RefreshItem(static_cast<int>(ActiveTasks().LevelRewards().size()));
}

void UIWarOrderLayer::OnExpChanged() {
  const auto& season = ActiveTasks().curActive;
  if (!season) return;
  SetLevel(season->level, season->lvExp);
  // Goes over every level reached, not just the newest, since one gain may cross several. Gilded
  // cells are touched only with an active ticket.
  for (int level = 1; level <= season->level; ++level)
    if (const UIWarOrderItem* column = ColumnOf(level)) {
      column->Cell(AwardType::Normal).SetRewardReceived(true);
      if (season->pState) column->Cell(AwardType::ForPay).SetRewardReceived(true);
    }
}

// ---------------------------------------------------------------- buying

void UIWarOrderLayer::OnBuyBattlePassClicked() {
  const auto& season = ActiveTasks().curActive;
  if (!season || season->pState) return;
  LayerManager::ShowLayer(
      LayerType::UI_BuyWarOrder_Prefab, LayerKind::PopUpTapOutside,
      Bundle()
          .Put(UIWarOrderBuyToast::kWarOrderSeasonID, season->month)
          .Put(UIWarOrderBuyToast::kPaid, Owned(this, [this] { SetForPayPassState(true); })));
}

void UIWarOrderLayer::OnClickBuyLevel() {
  const auto& season = ActiveTasks().curActive;
  if (!season) return;
  // With 100 needed and 30 earned, 70 are missing. At the last level the need is below 1, so
  // nothing is offered.
  const int missing = ActiveTaskModel::GetLevelUpExp(season->level + 1) - season->lvExp;
  if (missing < 1) return;
  // Month and level are copied, as the season may change while the question is open. Comparing
  // them on confirmation keeps the player from paying for a level other than the one he agreed to.
  const auto buy = [month = season->month, level = season->level] {
    const auto& now = ActiveTasks().curActive;
    if (!now || now->month != month || now->level != level) return;  // what he was asked is no longer so
    // Price and balance are read at confirmation, not when the question was put. Too few diamonds
    // lead to the recharge question instead of a request.
    if (Singleton<ItemModel>::Ref().GetMyDiamond() < LevelPrice())
      UITools::ShowConfirm(Word("common_go_to_recharge"),
                           [] { UITools::ShowBuyCurrencyDialog(UITools::CurrencyType::Diamond); });
    else
      Singleton<ActiveTaskController>::Ref().OnReq2070();
    ReportStep(kBoughtLevel);
  };
  UITools::ShowConfirm(Format(Word("UI_BattlePass_Tips04"), LevelPrice(), missing, season->level), buy);
}

void UIWarOrderLayer::OnLevelExpTipsClicked() {
  // Takes the highest level over all rows, so their order does not matter; an empty table gives 0.
  int last = 0;
  for (const auto& [level, row] : Cfg_ActiveLevel_JsonReader::DataInFile())
    last = std::max(last, row.activeLv);
  UITools::ShowScrollDialog(Word("UI_BattlePass_TipsTile"),
                            Format(Word("UI_Lobby_BattlePass_Prefab_2"), last));
}

}  // namespace Game
