/*
 * Fills the lobby's view of the chapter in curMaxChapter from two sources: the player's progress
 * from the model and the title from the config row. The first task of the chapter supplies both
 * the progress marks and the award id, which ShowPrize turns into a card or a stone. Taps on the
 * view and on the card lead to the same screen.
 */
#include "lobby/panels/ui_main_ui_achieve_task.h"

#include "config/task_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "tasks/achieve_task_controller.h"
#include "ui/award/award_items.h"
#include "ui/parts/give_back.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/common_card_simple.h"

namespace Game {

DESCRIBED(UIMainUIAchieveTask)

void UIMainUIAchieveTask::OnEnter(const BundlePtr& bundle) {
  Object().SetActive(true);
  Refresh();
  RedPointController::CreateRedPoint(BattlePassRedPointTran.Get(), RedPointConst::achieveTask);
}

void UIMainUIAchieveTask::OnLeave() {
  Object().SetActive(false);
}

void UIMainUIAchieveTask::Refresh() {
  const auto chapter = AchieveTasks().GetAchievementTaskByChapter(AchieveTasks().curMaxChapter);
  const auto* row = AchieveTaskModel::GetCareerTask(AchieveTasks().curMaxChapter);
  // If any of these is missing, the view keeps its earlier content; the check for tasks has to
  // come before tasks(0).
  if (!chapter || !row || chapter->tasks().empty()) return;
  const Protocol::Task& last = chapter->tasks(0);
  TxtTitle->SetText(LanguageMgr::LanguageUI(row->chapterName));
  // A step of 3 turns on the marks 0 to 2 and turns off the rest.
  for (size_t i = 0; i < PrpgressObjs.size(); ++i)
    PrpgressObjs[i]->SetActive(static_cast<int>(i) < last.step());
  if (const auto* task = AchieveTaskModel::GetTask(last.id())) ShowPrize(task->awardID);
}

void UIMainUIAchieveTask::ShowPrize(int awardId) {
  // Given back before the early return, so an award without an item doesn't leave the previous
  // prize standing.
  GiveBack(icon_);
  const AchieveTaskModel::AwardData award = AchieveTaskModel::GetAwardDataFromAwardID(awardId);
  if (award.ItemID == 0) return;
  const size_t back = award.IsCard() ? 0 : 1;
  if (back < bgs.size()) ImgAwardBg->sprite = bgs[back];
  AwardNumObj->SetActive(false);
  if (award.IsCard()) {
    auto* tile =
        UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple, ImgAward.Get());
    if (tile) {
      tile->Init(award.ItemID);
      // The tile has a click action of its own, so it gets the same target as OnClickEnter.
      tile->SetClickAction([](CommonCardSimple*) { AchieveTaskController::OpenAchieveLayer(); });
      tile->HideRarity(true);
      tile->HideStar();
      tile->SetTalentActive(false);
    }
    // Kept for the next GiveBack; without it the tile would stay in ImgAward under the next one.
    icon_ = tile;
  } else {
    auto* stone = UxShareManager::CreateShareUI<UICommonTalentStoneItem>(
        UxShareManager::CommonTalentStoneItem, ImgAward.Get());
    if (stone) stone->Init(award.ItemID, award.Num, false);
    icon_ = stone;
  }
}

void UIMainUIAchieveTask::OnClickEnter() {
  AchieveTaskController::OpenAchieveLayer();
}

void UIMainUIAchieveTask::OnDestroy() {
  GiveBack(icon_);
}

}  // namespace Game
