/*
 * Draws the ladder of season rewards a page at a time and asks for a reward when its step is
 * tapped. OnEnter fixes the battle type, the page count and the first page; from then on
 * RefreshUIStatus reads rewards and record from the arena model and hands them to the steps, which
 * pass the items on to their icons. Page turns and the two arena events end in that same redraw,
 * so a claimed reward changes its look when the event comes in, not at the tap.
 */
#include "arena/ranks/rank_des_dialog_layer.h"

#include <algorithm>
#include <string>

#include "arena/new_arena_controller.h"
#include "config/item_tables.h"
#include "config/rank_tables.h"
#include "engine/core/log.h"
#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/battles/match_level_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UIShowRankRewardIconTips)
DESCRIBED(RankStep)
DESCRIBED(RankDesDialogLayer)

namespace {

using Status = NewArenaModel::RewardStatus;
constexpr float kPale = 0.5f;

NewArenaModel& Model() {
  return Singleton<NewArenaModel>::Ref();
}

}  // namespace

void UIShowRankRewardIconTips::Init(const NewArenaModel::DuelRewardItem& item, bool taken) {
  itemID = item.id;
  SetPicture(AwardIcon, item.icon);
  AwardIcon->color = engine::Color(1, 1, 1, taken ? kPale : 1);
  AwardNum->SetText(std::to_string(item.num));
}

void UIShowRankRewardIconTips::OnClick() {
  engine::LogUsual("ShowRewardTips:{}", itemID);
  if (const auto* item = Cfg_Item_JsonReader::GetConfig(itemID))
    UITools::ShowItemTips(item->itemName(), item->itemDesc(), 1);
}

void RankStep::Show(const NewArenaModel::DuelReward& reward, int pointsToGo) {
  const bool taken = reward.status == Status::Received, due = reward.status == Status::Available;
  Get<engine::Button>()->interactable = due;
  SetPicture(ImgRankIcon, reward.icon);
  ImgRankIcon->color = engine::Color(1, 1, 1, taken ? kPale : 1);
  TextRankName->SetText(reward.name);
  if (const size_t look = taken ? 1 : 0; look < NameTextColors.size())
    TextRankName->color = NameTextColors[look];
  for (size_t i = 0; i < AwardObj.size(); ++i) {
    const bool has = i < reward.duelRewardItems.size();
    AwardObj[i]->Object().SetActive(has);
    if (has) AwardObj[i]->Init(reward.duelRewardItems[i], taken);
  }
  Claimable->SetActive(due);
  TextClick->SetActive(due);
  ImgFinish->SetActive(taken);
  TipsObj->SetActive(pointsToGo > 0);
  TextTips->SetText(Format(LanguageMgr::LanguageUI("UI_RankDes_6"), pointsToGo));
  // The stamp plays just when this same reward went from not taken to taken since the last call.
  // The id is compared because a page turn puts another reward on this step, perhaps one taken
  // long ago; both fields are therefore stored after the test.
  if (taken && !was_taken_ && shown_ == reward.id) {  // stamped before his eyes
    ImgFinish->SetLocalScale(1.8f);
    engine::ScaleTo(*ImgFinish, 1, 0.18f).SetEase(engine::Ease::InQuad);
  }
  shown_ = reward.id;
  was_taken_ = taken;
}

// ---------------------------------------------------------------- the ladder

const std::vector<NewArenaModel::DuelReward>& RankDesDialogLayer::Rewards() const {
  return Model().GetRewardDataByBattleType(battleType);
}

// May be null: OnEnter then opens the first page, and RefreshUIStatus shows no points to go and 0
// days.
NewArenaModel::RankingPtr RankDesDialogLayer::RankData() const {
  return battleType == MatchLevelModel::kStandard ? Model().standard : Model().ranking;
}

void RankDesDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  battleType = intent->Extras().Get(MatchLevelModel::BattleTypeKey);
  const auto record = RankData();
  const int count = static_cast<int>(Rewards().size());
  // Rounds up: 12 rewards give (12 + 4) / 5 = 3 pages. At rank 5 the next rank is entry 5, so 5 /
  // 5 opens page 1, counted from 0. Without rewards the inner max keeps the upper bound of the
  // clamp from falling to -1.
  totalPage = (count + everyPageCount - 1) / everyPageCount;
  // Where the next rank stands: the first entry is that of the first rank.
  curPage = std::clamp((record ? record->rank() : 0) / everyPageCount, 0, std::max(0, totalPage - 1));
  RefreshUIStatus();
}

void RankDesDialogLayer::TurnTo(int page) {
  if (page < 0 || page >= totalPage) return;
  constexpr float kWay = 90, kSeconds = 0.16f;
  const float from = page > curPage ? kWay : -kWay;
  curPage = page;
  RefreshUIStatus();
  // A slide still under way is ended before home is read; otherwise a quick second turn would take
  // a midway position as home and the steps would drift.
  engine::KillTweens(*Steps, true);
  const float home = Steps->LocalPosition().x;
  Steps->SetLocalPosition({home + from, Steps->LocalPosition().y, 0});
  engine::MoveLocalTo(*Steps, engine::Axis::X, home, kSeconds);
}

void RankDesDialogLayer::RefreshUIStatus() {
  const auto& rewards = Rewards();
  const auto record = RankData();
  auto* ranks = Cfg_Rank_JsonReader::Get<Cfg_Rank_JsonReader>();
  const auto* next =
      ranks && record ? ranks->GetRankJsonDataFromRank(record->rank() + 1, battleType) : nullptr;
  for (size_t i = 0; i < ObjRankAward.size(); ++i) {
    const size_t entry = static_cast<size_t>(curPage * everyPageCount) + i;
    const bool shown = entry < rewards.size();
    ObjRankAward[i]->Object().SetActive(shown);
    if (!shown) continue;
    // With a score of 10 and a next rank at 13, the step of that rank gets 3; the others get 0,
    // which hides their tip.
    const bool is_next = next && rewards[entry].rank == next->rank;
    ObjRankAward[i]->Show(rewards[entry], is_next ? next->totalPoint - record->score() : 0);
  }
  BtnLeft->SetActive(curPage > 0);
  BtnRight->SetActive(curPage + 1 < totalPage);
  constexpr int64_t kDay = 24 * 60 * 60;
  // Whole days, rounded down: 9 days and 8 hours show as 9. A missing record or an end in the past
  // gives 0.
  const int64_t left =
      (record ? record->nextseasonendtime() : 0) - Singleton<TimeTools>::Ref().GetServerTime();
  TitleInfo->SetText(Format(LanguageMgr::LanguageUI("UI_RankDes_2"), std::max<int64_t>(0, left) / kDay));
}

void RankDesDialogLayer::OnClickTips(int index) {
  const auto& rewards = Rewards();
  const int entry = curPage * everyPageCount + index;
  if (index < 0 || entry >= static_cast<int>(rewards.size())) return;
  const auto at = rewards.begin() + entry;
  if (at->status != Status::Available) return;
  AudioMgr::PlayEffect("Btn002");
  // A reward cannot be claimed while the entry just below it still waits, which keeps the order
  // from the lowest up. The first entry has none below it, so it is tested before looking back.
  if (at != rewards.begin() && (at - 1)->status == Status::Available)
    return ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_RankDes_3"));
  constexpr int kSeason = 2;
  Singleton<NewArenaController>::Ref().OnReq1449(kSeason, battleType, at->id);
}

}  // namespace Game
