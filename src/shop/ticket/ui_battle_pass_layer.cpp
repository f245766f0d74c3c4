/*
 * Draws the season ticket's panel and its list of levels from the ActiveTasks model, and turns
 * taps into requests and payments. Awake builds the level rewards in the model and calls InitUI,
 * which starts a routine that fills the list two frames later; the list then asks for rows by
 * index and each row reads its state from the model. Replies come back through the OnRsp methods:
 * they rebuild the panel, stamp one row or refresh the list. The rows keep only a copy of their
 * reward and two flags.
 */
#include "shop/ticket/ui_battle_pass_layer.h"

#include <algorithm>
#include <cmath>

#include "config/shop_tables.h"
#include "config/task_tables.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/player/reports.h"
#include "proto/proto_Response/ActiveTaskResponse.pb.h"
#include "publisher/analytics.h"
#include "publisher/sdk_manager.h"
#include "shop/active_task_controller.h"
#include "shop/payment.h"
#include "ui/award/award.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UIBattlePassRewardItemBase)
DESCRIBED(UIBattlePassSmallRewardItem)
DESCRIBED(UIBattlePassBigRewardItem)
DESCRIBED(UIBattlePassLayer)

namespace {

using AwardType = ActiveTaskModel::AwardType;
using AwardState = ActiveTaskModel::AwardState;
constexpr AwardType kTracks[] = {AwardType::Normal, AwardType::ForPay};

// The index into each pair of widgets: the free track at 0, the paid one at 1. The lists set up in
// the prefab must keep this order.
size_t Place(AwardType type) {
  return type == AwardType::Normal ? 0 : 1;
}

}  // namespace

// ---------------------------------------------------------------- a level

void UIBattlePassRewardItemBase::SetActiveLevelReward(const ActiveTaskModel::ActiveLevelReward& reward) {
  // Serves a fresh row as well as one that showed another level before. Reset clears the old texts
  // and flags before InitUI draws, and both are virtual, so the derived rows clear and fill their
  // own texts as well.
  reward_ = reward;
  Reset();
  InitUI();
}

const Cfg_ActiveReward_JsonData* UIBattlePassRewardItemBase::RowOf(AwardType type) const {
  return type == AwardType::Normal ? reward_.normalReward : reward_.forPayReward;
}

void UIBattlePassRewardItemBase::InitUI() {
  LevelText->SetText(Format(LanguageMgr::LanguageUI("UI_Lobby_BattlePass_Prefab_7"), reward_.level));
  for (const AwardType type : kTracks) Show(type);
}

void UIBattlePassRewardItemBase::Show(AwardType type) {
  const size_t i = Place(type);
  const auto* row = RowOf(type);
  // A track without a reward on this level is hidden whole, and its other widgets are left alone.
  RewardObj[i]->SetActive(row != nullptr);
  if (!row) return;
  const AwardState state = ActiveTasks().GetLevelRewardState(reward_.level, type);
  received_[i] = state == AwardState::Received;
  NormalObj[i]->SetActive(!received_[i]);
  HighlightObj[i]->SetActive(state == AwardState::CanReceived);
  DisabledObj[i]->SetActive(received_[i]);
  // Called through the virtual method, so a small row also fits the picture's size here.
  if (!received_[i]) LoadRewardIcon(*RewardIcon[i], row->awardIcon);
}

void UIBattlePassRewardItemBase::LoadRewardIcon(engine::Image& rewardIcon, const std::string& iconPath) {
  SetPicture(&rewardIcon, iconPath);
}

void UIBattlePassRewardItemBase::Reset() {
  received_ = {};
  LevelText->SetText("");
}

void UIBattlePassRewardItemBase::Stamp(AwardType type) {
  const size_t i = Place(type);
  // The flag makes a second stamp for the same track do nothing. It is also set when the row was
  // drawn as received already.
  if (std::exchange(received_[i], true)) return;
  NormalObj[i]->SetActive(false);
  HighlightObj[i]->SetActive(false);
  DisabledObj[i]->SetActive(true);
}

void UIBattlePassRewardItemBase::OnClicked(AwardType type) {
  // Only a reward in state None gets the tip below; with another state the tap goes to the server
  // as request 2064.
  if (ActiveTasks().GetLevelRewardState(reward_.level, type) != AwardState::None)
    return Singleton<ActiveTaskController>::Ref().OnReq2064(reward_.level, type);
  const engine::Object& at = *RewardObj[Place(type)];
  // The tip is moved from the object's position by half its width and, depending on the pivot,
  // half its height: for a size of 200 by 100 that is x 100 and y 50 with pivot 1, -50 with pivot
  // 0, and 0 in between.
  const float half = at.Size().y / 2, pivot = at.Pivot().y;
  const auto* row = RowOf(type);
  UITools::ShowAwardTips(row ? row->awardDesc() : "", at.Position(),
                         {at.Size().x / 2, pivot >= 1   ? half
                                           : pivot <= 0 ? -half
                                                        : 0});
}

void UIBattlePassSmallRewardItem::InitUI() {
  UIBattlePassRewardItemBase::InitUI();
  // A count of 0 or less is shown as 1.
  NumText[0]->SetText(
      Format(LanguageMgr::LanguageUI("UI_Lobby_BattlePass_Prefab_8"), std::max(reward_.param1, 1)));
  NumText[1]->SetText(
      Format(LanguageMgr::LanguageUI("UI_Lobby_BattlePass_Prefab_8"), std::max(reward_.param2, 1)));
}

/// As wide as designed, in the picture's own proportions.
void UIBattlePassSmallRewardItem::LoadRewardIcon(engine::Image& rewardIcon, const std::string& iconPath) {
  UIBattlePassRewardItemBase::LoadRewardIcon(rewardIcon, iconPath);
  // The designed size must be read before SetNativeSize overwrites it. The width is put back
  // afterwards, so a row that is used again keeps it however many pictures it has shown.
  const engine::Vec2 designed = rewardIcon.Object().Size();
  rewardIcon.SetNativeSize();
  const engine::Vec2 own = rewardIcon.Object().Size();
  // A design 100 wide with a picture of 200 by 50 gives 100 * 50 / 200 = 25 in height. Without a
  // sprite or a width there is no proportion to use, and the designed height stays.
  rewardIcon.Object().SetSize(
      {designed.x, own.x > 0 && rewardIcon.sprite ? designed.x * own.y / own.x : designed.y});
}

void UIBattlePassSmallRewardItem::Reset() {
  UIBattlePassRewardItemBase::Reset();
  for (const auto& text : NumText) text->SetText("");
}

void UIBattlePassBigRewardItem::InitUI() {
  UIBattlePassRewardItemBase::InitUI();
  // Either track may lack a row, in which case its name is empty.
  NameText[0]->SetText(reward_.normalReward ? reward_.normalReward->awardDesc() : "");
  NameText[1]->SetText(reward_.forPayReward ? reward_.forPayReward->awardDesc() : "");
}

void UIBattlePassBigRewardItem::Reset() {
  UIBattlePassRewardItemBase::Reset();
  for (const auto& text : NameText) text->SetText("");
}

// ---------------------------------------------------------------- the panel

void UIBattlePassLayer::Awake() {
  // InitUI below starts the list, which reads these level rewards, so they are made first.
  if (ActiveTasks().curActive) ActiveTasks().CreateLevelRewardList(ActiveTasks().curActive->month);
  // A new drag ends the wait of the previous one; otherwise its routine could bring the buttons
  // back in the middle of the drag.
  LevelList->OnDragBegins.Add(this, [this](const engine::PointerEvent&) {
    placing_.Stop();
    HideJumpButtons();
  });
  LevelList->OnDragEnds.Add(this,
                            [this](const engine::PointerEvent&) { placing_ = Run(PlaceJumpButtons()); });
  InitUI();
}

void UIBattlePassLayer::OnEnter(const BundlePtr& bundle) {
  UIView::OnEnter(bundle);
  Reset();
  ReportDoing(Constant::EnumGameModelType::Idle);
}

void UIBattlePassLayer::InitUI() {
  // Without a season the panel stays undrawn until OnRsp2061 calls this again.
  if (!ActiveTasks().curActive) return;
  const ActiveTaskModel::Active& season = *ActiveTasks().curActive;
  // Set to true so that the click handler flips it to false: the level is shown and the experience
  // numbers are hidden. Reset uses the same trick.
  isLevelTipsToggleOn_ = true;
  OnLevelExpTipsClicked();
  SetLevel(season.level, season.lvExp);
  Invoke("CountDown", 0, COUNTING_REPEAT_RATE, [this] { RefreshCountDownText(); });
  RefreshCountDownText();
  SetForPayPassState(season.pState);
  // InitUI runs again with each OnRsp2061, so a build still waiting is stopped before the next one
  // starts.
  building_.Stop();
  building_ = Run(BuildList());
  ShowResetPromptIfNeed();
}

void UIBattlePassLayer::Reset() {
  placing_.Stop();
  isLevelTipsToggleOn_ = true;
  OnLevelExpTipsClicked();
  HideJumpButtons();
}

void UIBattlePassLayer::SetLevel(int level, int exp) {
  LevelText->SetText(std::to_string(level));
  // `exp` counts within the current level, and the span is what the next level costs: 50 of 200
  // fills a quarter of the bar. A span of 0, with nothing further to reach, shows it full.
  const int span = ActiveTaskModel::GetLevelUpExp(level + 1);
  ExpBar->fill = span > 0 ? std::min(1.f, static_cast<float>(exp) / static_cast<float>(span)) : 1;
  LevelTipsText->SetText(Format("{0}/{1}", exp, span));
}

void UIBattlePassLayer::SetForPayPassState(bool activated) {
  PassIcon->SetEnabled(activated);
  PassIconObj->SetActive(!activated);
  PassText->SetText(
      LanguageMgr::LanguageUI(activated ? "UI_Lobby_BattlePass_Prefab_10" : "UI_Lobby_BattlePass_Prefab_11"));
}

void UIBattlePassLayer::RefreshCountDownText() {
  int days = 0, hours = 0, minutes = 0;
  // Without a season all three stay 0. The minutes are needed for the call only; the text takes
  // days and hours.
  if (ActiveTasks().curActive) TimeTools::Convert(ActiveTasks().curActive->resetTime, days, hours, minutes);
  CountDownText->SetText(Format(LanguageMgr::LanguageUI("UI_Lobby_BattlePass_Prefab_6"), days, hours));
}

void UIBattlePassLayer::ShowResetPromptIfNeed() {
  // Reads the season without a check, so call it only where one is known to exist, as InitUI does.
  // Request 2067 goes out when the prompt is confirmed.
  if (ActiveTasks().curActive->resetPrompt)
    UITools::ShowConfirm(
        LanguageMgr::LanguageUI("system_1"), LanguageMgr::LanguageUI("UI_Lobby_BattlePass_Prefab_13"),
        LanguageMgr::LanguageUI("system_11"), [] { Singleton<ActiveTaskController>::Ref().OnReq2067(); });
}

void UIBattlePassLayer::OnLevelExpTipsClicked() {
  isLevelTipsToggleOn_ = !isLevelTipsToggleOn_;
  LevelObj->SetActive(!isLevelTipsToggleOn_);
  LevelTipsObj->SetActive(isLevelTipsToggleOn_);
}

// ---------------------------------------------------------------- its list

engine::Routine UIBattlePassLayer::BuildList() {
  co_await engine::EndOfFrame();
  co_await engine::EndOfFrame();
  InitRewardsListView();
}

void UIBattlePassLayer::InitRewardsListView() {
  LevelList->ClearSnapData();
  // The callback captures nothing and looks the rewards up anew for each row, so it stays valid
  // when the model rebuilds its list. An index outside of the list gives no row.
  LevelList->InitListView(
      static_cast<int>(ActiveTasks().LevelRewards().size()),
      [](engine::ListView& list, int index) -> engine::Object* {
        const auto& levels = ActiveTasks().LevelRewards();
        if (index < 0 || index >= static_cast<int>(levels.size())) return nullptr;
        const auto& reward = levels[static_cast<size_t>(index)];
        // The free track alone decides the size of the row, also for the paid reward in it.
        const bool big = reward.normallevelRewardType == ActiveTaskModel::LevelRewardType::Big;
        engine::Object* item =
            list.NewItem(big ? UI_BATTLEPASS_REWARD_ITEM_BIG : UI_BATTLEPASS_REWARD_ITEM_SMALL);
        if (auto* level = item ? item->Get<UIBattlePassRewardItemBase>() : nullptr)
          level->SetActiveLevelReward(reward);
        return item;
      });
  JumpToLatestItem();
  HideJumpButtons();
}

void UIBattlePassLayer::RefreshRewardsListView() {
  // The count goes first, since the model may hold another number of levels than at the last call;
  // then the rows in view are drawn again.
  LevelList->SetCount(static_cast<int>(ActiveTasks().LevelRewards().size()));
  LevelList->RefreshShownItems();
  JumpToLatestItem();
  HideJumpButtons();
}

int UIBattlePassLayer::LatestItem() const {
  // The model's answer is used as a list index, and a negative one falls back to the first row.
  return std::max(ActiveTasks().GetLatestRewardLevel(), 0);
}
void UIBattlePassLayer::JumpToLatestItem() {
  LevelList->MoveToItem(LatestItem());
}

void UIBattlePassLayer::OnJumpButtonClicked() {
  JumpToLatestItem();
  HideJumpButtons();
}
void UIBattlePassLayer::HideJumpButtons() {
  LeftJumpBtn->SetActive(false);
  RightJumpBtn->SetActive(false);
}

/// Once the list has come to rest: on the side on which the next reward waits out of sight.
engine::Routine UIBattlePassLayer::PlaceJumpButtons() {
  constexpr float kEvery = 0.05f, kRest = 0.01f;
  float before = LevelList->Offset().x;
  do {
    // Each round compares the offset with the one 0.05 seconds earlier. Offsets of 120, 80 and 80
    // give moves of 40 and 0, so the wait ends on the second round.
    co_await engine::Seconds(kEvery);
  } while (std::abs(LevelList->Offset().x - std::exchange(before, LevelList->Offset().x)) > kRest);
  const int latest = LatestItem();
  if (LevelList->ShownItem(latest)) {
    // The row exists but may be cut off. In a view 600 wide, a row 150 wide at 500 ends at 650 and
    // brings the right button; one at -20 brings the left. A row fully in view needs neither.
    const float left = LevelList->ItemCorner(latest).x;
    LeftJumpBtn->SetActive(left < 0);
    RightJumpBtn->SetActive(left >= 0 && left + LevelList->ItemSize(latest) > LevelList->ViewSize().x);
  } else {
    // A row that is not shown lies before the first shown one or after the last, so exactly one
    // button appears.
    const bool is_left = latest < LevelList->FirstShownIndex();
    LeftJumpBtn->SetActive(is_left);
    RightJumpBtn->SetActive(!is_left);
  }
}

// ---------------------------------------------------------------- buying

void UIBattlePassLayer::OnBuyBattlePassClicked() {
  const auto* row = Cfg_Recharge_JsonReader::GetRechargeConfig(PASS_RECHARGE_ID);
  // Nothing happens without a season, when it is already paid, or when the recharge row is missing
  // or its status is not 0.
  if (!ActiveTasks().curActive || ActiveTasks().IsPaid() || !row || row->status != 0) return;
  const std::string price = Cfg_Recharge_JsonReader::GetRechargeAmountText(PASS_RECHARGE_ID);
  UITools::ShowConfirm(
      LanguageMgr::LanguageUI("system_1"),
      Format(LanguageMgr::LanguageUI("UI_Lobby_BattlePass_Prefab_14"), price),
      LanguageMgr::LanguageUI("system_12"),
      Owned(this, [this, name = row->name(), amount = static_cast<float>(row->currencyNum) / 100] {
        const auto paid = [this, name, amount](bool is_paid) {
          // A payment that fails or is given up leaves the panel as it was. On success the pass is
          // shown as active here, and OnRsp2066 later redraws the list.
          if (!is_paid) return;
          SetForPayPassState(true);
          KesTrinSDKManager::OnBuy(name, amount, 1, "@last");
        };
        Singleton<Payment>::Ref().Pay({.recharge = PASS_RECHARGE_ID}, {this, paid});
        // Sent as soon as the payment has been started, whatever its result.
        SDKManager::AddSDKEvents(SDKManager::SDK_EventName_ReportPassGolden);
      }));
}

// ---------------------------------------------------------------- what the server says

void UIBattlePassLayer::OnRsp2061() {
  // The rewards are built anew before InitUI, in the same order as in Awake.
  if (ActiveTasks().curActive) ActiveTasks().CreateLevelRewardList(ActiveTasks().curActive->month);
  InitUI();
}

void UIBattlePassLayer::OnRsp2064(int level, int awardType) {
  // A level the model does not know gives -1. A row out of sight needs no stamp, as it reads its
  // state from the model when the list asks for it again.
  const int index = ActiveTasks().GetLevelRewardIndex(level);
  const engine::Object* shown = index == -1 ? nullptr : LevelList->ShownItem(index);
  if (auto* item = shown ? shown->Get<UIBattlePassRewardItemBase>() : nullptr)
    item->Stamp(static_cast<AwardType>(awardType));
}

void UIBattlePassLayer::OnRsp2065(std::shared_ptr<const Protocol::response2065> reply) {
  // The row is stamped only after the awards have been presented. Level and type are copied, so
  // the callback does not need the reply.
  Award(reply->awards()).Present(Owned(this, [this, level = reply->activelv(), type = reply->awardtype()] {
    OnRsp2064(level, type);
  }));
}

void UIBattlePassLayer::OnRsp2066() {
  // Comes before the check, so the loading icon goes away even without a season.
  UITools::HideCommonLoadingIcon();
  if (!ActiveTasks().curActive) return;
  SetForPayPassState(ActiveTasks().curActive->pState);
  RefreshRewardsListView();
}

}  // namespace Game
