/*
 * Fills the columns of the season ticket's reward list. An ordinary column shows one level and
 * hands the same entry to two reward cells, one per track, while the extra column after them shows
 * how many repeatable rewards are waiting. Both read their state from ActiveTasks() when they are
 * filled and do not follow later changes by themselves, so the owner has to fill or refresh them
 * again.
 */
#include "shop/ticket/ui_war_order_item.h"

#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "shop/active_task_controller.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UIWarOrderItem)
DESCRIBED(UIWarOrderExtraItem)

namespace {

using AwardState = ActiveTaskModel::AwardState;
using AwardType = ActiveTaskModel::AwardType;

constexpr engine::Color kAhead{0.612f, 0.404f, 0.298f, 1}, kReached{1, 0.914f, 0.729f, 1},
    kMilestone{1, 0.749f, 0.388f, 1};
constexpr engine::Color kOnPaper{0.14f, 0.1f, 0.15f, 1}, kOnDusk{0.66f, 0.78f, 0.76f, 1};

}  // namespace

void UIWarOrderItem::Init(const ActiveTaskModel::ActiveLevelReward* entry,
                          UIWarOrderRewardItem::Style style) {
  Object().SetActive(entry);
  if (!entry) return;
  // A level counts as ahead only while neither track has a state for it; one track with any other
  // state is enough to colour it as reached.
  const bool is_ahead =
      ActiveTasks().GetLevelRewardState(entry->level, AwardType::Normal) == AwardState::None &&
      ActiveTasks().GetLevelRewardState(entry->level, AwardType::ForPay) == AwardState::None;
  // The number shown is one less than the entry's level: level 11 reads as 10.
  TextLevel->SetText(Format(LanguageMgr::LanguageUI("UI_Lobby_BattlePass_Prefab_7"), entry->level - 1));
  // The milestone colour wins over the other two, reached or not.
  TextLevel->color = style == UIWarOrderRewardItem::Milestone ? kMilestone : is_ahead ? kAhead : kReached;
  NormalAwardObj->OnInit(*entry, AwardType::Normal, style);
  GoldAwardObj->OnInit(*entry, AwardType::ForPay, style);
}

void UIWarOrderExtraItem::Refresh() {
  if (!ActiveTasks().curActive) return;
  const int count = ActiveTasks().curActive->extraAwardNum;
  TextLevel->SetText("∞");
  TextLevel->color = count > 0 ? kReached : kAhead;
  TextWhat->color = count > 0 ? kOnPaper : kOnDusk;
  ReceiveAwardObj->SetActive(count > 0);
  RedPointController::CreateRedPoint(RedPointTran.Get(), RedPointType::RedImgAndNum, count);
}

void UIWarOrderExtraItem::OnClickExtraAward() {
  const auto& season = ActiveTasks().curActive;
  if (!season) return;
  // Rewards of the ordinary levels come first: while one is waiting, a tip is shown and nothing is
  // requested. The gilded track counts only once the ticket is paid for, or a player without it
  // could never get past this check.
  if (ActiveTasks().ExistsAwardItem(season->level, AwardType::Normal) ||
      (season->pState && ActiveTasks().ExistsAwardItem(season->level, AwardType::ForPay)))
    return ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_BattlePass_Tips05"));
  if (season->extraAwardNum > 0) return Singleton<ActiveTaskController>::Ref().OnReq2071();
  // Nothing to take yet: the tip is placed half this column's width to the side of the reward, 100
  // for a width of 200.
  const engine::Object& at = Object();
  UITools::ShowAwardTips(LanguageMgr::LanguageUI("UI_BattlePass_Tips08"), ReceiveAwardObj->Position(),
                         {at.Size().x / 2, 0});
}

}  // namespace Game
