/*
 * Fills one task row from its own copy of the task and sends the claim when it is clicked. OnInit
 * runs the three drawing steps, and their order counts: ShowTaskProgress sets the `state` that
 * FullUI then reads. ClickReward goes by the server's state and the step count instead, and shares
 * the time of the last claim with the other rows through the model.
 */
#include "shop/ticket/active_task_item.h"

#include <algorithm>

#include "config/item_tables.h"
#include "config/task_tables.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "shop/active_task_controller.h"
#include "ui/parts/picture.h"
#include "ui/parts/resource_anim_controller.h"

namespace Game {

DESCRIBED(ActiveTaskItem)

using AwardState = ActiveTaskModel::AwardState;

void ActiveTaskItem::OnInit(const ActiveTaskModel::WarOrderTask& taskData) {
  _taskData = taskData;
  ShowAwardIcon();
  ShowTaskProgress();
  FullUI();
}

void ActiveTaskItem::ShowTaskProgress() {
  const int target = _taskData.taskData->conPara1;
  const bool is_done = _taskData.step >= target;
  // In this copy `state` only tells whether the steps suffice: Received at or above the target,
  // CanReceived below it. Whether the award was really taken stays in `serverState`.
  _taskData.state = is_done ? AwardState::Received : AwardState::CanReceived;
  TextTask->SetText(is_done ? _taskData.taskData->taskCompleteDesc() : _taskData.taskData->taskDesc());
  TextFinished->SetText(is_done ? LanguageMgr::LanguageUI("UI_NewMainUI_TaskFinishState") : "");
  TextProgress->SetText(
      is_done ? "" : Format("<color=#FFF0B4>{0}</color><color=#FEB470>/{1}</color>", _taskData.step, target));
  // Step 3 of 10 fills 0.3 of the bar. More steps than needed stop at 1, and a target of 0 counts
  // as full, which also avoids dividing by it.
  ImgProgress->fill =
      target > 0 ? std::min(1.0f, static_cast<float>(_taskData.step) / static_cast<float>(target)) : 1;
  GlowObj->SetActive(is_done);
}

void ActiveTaskItem::FullUI() {
  const bool is_done = _taskData.state == AwardState::Received;
  UnfinishedObj->SetActive(!is_done);
  FinishedObj->SetActive(is_done);
  const std::string& portrait = _taskData.taskData->taskIcon;
  IconObj->SetActive(!portrait.empty());
  SetPicture(ImgIcon, portrait);
}

void ActiveTaskItem::ShowAwardIcon() {
  const auto* award = Cfg_Award_JsonReader::GetConfig(_taskData.taskData->awardID);
  AwardObj->SetActive(award);
  if (!award) return;
  // There is one picture and one number, so each part with an icon overwrites the one before it
  // and the last remains.
  for (const CfgAwardItem& line : Cfg_Award_JsonReader::BuildAwardItemList(award->id))
    if (const auto* item = Cfg_Item_JsonReader::GetConfig(line.id); item && !item->icon.empty()) {
      SetPicture(ImgAward, item->icon);
      TextAwardNum->SetText(std::to_string(line.num));
    }
}

// Searches the whole item table for the first item of this type whose `para1` is the number. The
// result points into the table; it is null for other types or when nothing matches.
const Cfg_Item_JsonData* ActiveTaskItem::GetItemData(ItemType itemType, int conPara) {
  if (itemType != ItemType::Hero && itemType != ItemType::Equip && itemType != ItemType::Battle)
    return nullptr;
  for (const auto& [id, item] : Cfg_Item_JsonReader::DataInFile())
    if (item.GetItemType() == itemType && item.para1 == conPara) return &item;
  return nullptr;
}

void ActiveTaskItem::ClickReward() {
  if (!_taskData.taskData) return;
  const int target = _taskData.taskData->conPara1;
  engine::LogUsual("ClickReward {}, {}, {}", static_cast<int>(_taskData.serverState), _taskData.step, target);
  if (_taskData.serverState == AwardState::Received || _taskData.step < target) return;
  constexpr double kBetweenClaims = 2;
  ActiveTaskModel& model = Singleton<ActiveTaskModel>::Ref();
  const double now = engine::World::Get().Time.real_now;
  // The time lies in the model, so a click on another row within 2 of the last claim is dropped
  // too.
  if (now - model.lastTaskItemClickTime < kBetweenClaims) return;
  model.lastTaskItemClickTime = now;
  constexpr int kApplauseFlies = 18;
  ResourceAnimController& flights = Singleton<ResourceAnimController>::Ref();
  // The flight starts at once from the award's picture and does not wait for the reply.
  flights.AddEvent(flights.CreateResourceEvent(kApplauseFlies, ImgAward->Object().Position()), true);
  Singleton<ActiveTaskController>::Ref().OnReq2069(_taskData.taskType, _taskData.taskId);
}

}  // namespace Game
