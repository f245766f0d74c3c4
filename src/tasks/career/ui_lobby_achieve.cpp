/*
 * Draws one career chapter at a time: InitUI reads the current chapter from the achievement model
 * and spreads its tasks over the ordinary rows and the closing item. Both kinds of item pass their
 * task through Achievement::Set, which joins the server's state to the table row, and then draw
 * only from that copy. A claim goes out as a request to the controller and changes nothing here;
 * the new look comes with the next InitUI, run on entering and by the bound events. Icons and
 * cards are borrowed, so each redraw and OnDestroy returns the old one.
 */
#include "tasks/career/ui_lobby_achieve.h"

#include <fmt/format.h>

#include <algorithm>

#include "config/task_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/cards/card_detail.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "tasks/achieve_task_controller.h"
#include "ui/award/award_items.h"
#include "ui/award/common_card_detail.h"
#include "ui/parts/give_back.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/item_icons.h"

namespace Game {

DESCRIBED(UILobbyAchieveItem)
DESCRIBED(UILobbyAchieveFinalItem)
DESCRIBED(UILobbyAchieve)

namespace {

using State = Achievement::State;
using Award = AchieveTaskModel::AwardData;

// Index into the row's sprite and colour lists: an open prize takes entry 1, while an unfinished
// task and a claimed one share entry 0.
size_t LookOf(State state) {
  return state == State::Available ? 1 : 0;
}

}  // namespace

// The table is searched before anything is assigned, which is why a failed call leaves the earlier
// achievement whole.
bool Achievement::Set(int itsChapter, const Protocol::Task& task) {
  const auto* row = AchieveTaskModel::GetTask(task.id());
  if (!row) return false;
  *this = {itsChapter, task.id(), task.step(), AchieveTaskModel::StateOf(task), row};
  return true;
}

void Achievement::Claim() const {
  // cfg stays null until a Set has succeeded, so a click on an item that was never filled sends no
  // request.
  if (cfg && state == State::Available) Singleton<AchieveTaskController>::Ref().OnReq2702(chapter, id);
}

// ---------------------------------------------------------------- a row

void UILobbyAchieveItem::Refresh(int chapter, const Protocol::Task& task) {
  // Must be read before Set overwrites task_. The id is compared because the same row shows other
  // tasks when the chapter changes.
  const bool was_open = task_.id == task.id() && task_.state == State::Available;
  if (!task_.Set(chapter, task)) return;
  const int target = task_.cfg->conPara1;
  TextTitle->SetText(task_.cfg->taskDesc());
  SetPicture(Scene, task_.cfg->taskIcon);
  // Step 7 of 10 fills 0.7 and step 12 of 10 stops at 1. A target of zero or less counts as full,
  // which also avoids the division.
  Prpgress->fill =
      target > 0 ? std::min(1.0f, static_cast<float>(task_.step) / static_cast<float>(target)) : 1;
  TextPrpgress->SetText(
      task_.state == State::None
          ? Format("<color=#fff0b1>{0}</color><color=#feb470>/{1}</color>", task_.step, target)
          : "<color=#fff0b1>" + LanguageMgr::LanguageUI("UI_AchieveTaskFinishTips") + "</color>");
  const size_t look = LookOf(task_.state);
  // Each list is checked by its own length; one that is too short leaves the present sprite or
  // colour in place.
  if (look < bgs.size()) bg->sprite = bgs[look];
  if (look < textTitleColors.size()) TextTitle->color = textTitleColors[look];
  if (look < textNoColors.size()) TextNo->color = textNoColors[look];
  finishFlag->Object().SetActive(task_.state == State::Received);
  // The stamp moves only when this very task went from open to claimed since the last refresh, not
  // when paging to a task claimed long ago.
  if (was_open && task_.state == State::Received) finishFlag->Play("stamp");
  Vfx->SetActive(task_.state == State::Available);
  TakeObj->SetActive(task_.state == State::Available);
  Object().Get<engine::Button>()->interactable = task_.state == State::Available;
  ShowIcon();
}

void UILobbyAchieveItem::ShowIcon() {
  // Every refresh borrows a new icon, so the old one goes back first, even if the award turns out
  // to be empty.
  GiveBack(icon_);
  AwardNum->SetActive(false);  // the icon has its own
  const Award award = AchieveTaskModel::GetAwardDataFromAwardID(task_.cfg->awardID);
  if (award.ItemID == 0) return;
  auto* icon = UxShareManager::CreateShareUI<UICommonItemIconBase>(
      award.ItemType == ItemType::TalentStone ? UxShareManager::CommonTalentStoneIconItem
                                              : UxShareManager::ItemIcon,
      ImgIcon.Get());
  if (icon) icon->Init(award.ItemID, award.Num);
  icon_ = icon;
}

void UILobbyAchieveItem::OnClickAwardTips() {
  const auto* award = task_.cfg ? Cfg_Award_JsonReader::GetConfig(task_.cfg->awardID) : nullptr;
  // Follows task to award to its first item; a gap anywhere in that chain ends in no tip.
  const auto* item = award && award->itemId1 > 0 ? Cfg_Item_JsonReader::GetConfig(award->itemId1) : nullptr;
  if (item) UITools::ShowItemTips(item->itemName(), item->itemDesc(), 1);
}

void UILobbyAchieveItem::OnDestroy() {
  GiveBack(icon_);
}

// ---------------------------------------------------------------- the end of a chapter

void UILobbyAchieveFinalItem::Refresh(int chapter, const Protocol::Task& task) {
  if (!task_.Set(chapter, task)) return;
  TextInfo->SetText(LanguageMgr::LanguageUI(task_.state == State::None ? "UI_Lobby_Career_Prefab_1"
                                                                       : "UI_Lobby_Career_Prefab_2"));
  finishFlag->SetActive(task_.state == State::Received);
  Vfx->SetActive(task_.state == State::Available);
  BtnTake->interactable = task_.state == State::Available;
  BtnTake->Object().SetActive(task_.state != State::Received);
  // Shown only if this prize is claimed and the table has no row for the next chapter number.
  TextEnd->SetActive(task_.state == State::Received && !AchieveTaskModel::GetCareerTask(chapter + 1));
  // Here the step counts finished tasks: a step of 2 lights stars 0 and 1 and darkens the rest.
  for (size_t i = 0; i < Stars.size(); ++i) Stars[i]->SetActive(static_cast<int>(i) < task_.step);

  GiveBack(card_);
  const Award award = AchieveTaskModel::GetAwardDataFromAwardID(task_.cfg->awardID);
  const auto* item = Cfg_Item_JsonReader::GetConfig(award.ItemID);
  if (!item) return;
  TextPrize->SetText(Format(LanguageMgr::LanguageUI("UI_Lobby_Career_Joins"), item->itemName()));
  if (award.IsCard()) {
    // A hero item names its card in para1, whereas other card items use their own id as the card's
    // id.
    const int card = award.ItemType == ItemType::Hero ? item->para1 : award.ItemID;
    if (award.ItemType == ItemType::Hero) SetPicture(Home, fmt::format("SglPic_HeroSkinBG_{}", card));
    auto* shown =
        UxShareManager::CreateShareUI<CommonCardDetail>(UxShareManager::CommonCardDetail, ImgIcon.Get());
    if (shown) {
      shown->Init(CreateSingleCardDetail(card, 0, -1, 0, 1), false, false);
      shown->Object().SetLocalScale(engine::Vec3(0.8f));
    }
    card_ = shown;
  } else {
    // Whatever is not a card is drawn as a big talent stone.
    auto* stone = UxShareManager::CreateShareUI<UICommonTalentStoneItem>(
        UxShareManager::CommonTalentStoneItemBig, ImgIcon.Get());
    if (stone) stone->Init(award.ItemID, award.Num, true);
    card_ = stone;
  }
}

void UILobbyAchieveFinalItem::OnDestroy() {
  GiveBack(card_);
}

// ---------------------------------------------------------------- the screen

std::string UILobbyAchieve::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_Lobby_MainLayer_Prefab_15");
}

void UILobbyAchieve::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  SetPicture(ImgBg, "SglPic_Bg_Career");
  InitUI();
}

void UILobbyAchieve::InitUI() {
  // Set ahead of the early return, so paging stays up to date even when the chapter has nothing to
  // draw.
  BtnNext->interactable = AchieveTaskController::CheckNextButton();
  BtnPre->interactable = AchieveTaskController::CheckPreButton();
  const auto chapter = AchieveTasks().GetAchievementTaskByChapter(AchieveTasks().curChapter);
  const auto* row = AchieveTaskModel::GetCareerTask(AchieveTasks().curChapter);
  // The check for empty tasks also guards the access to task 0 below.
  if (!chapter || !row || chapter->tasks().empty()) return;
  TextChapterName->SetText(LanguageMgr::LanguageUI(row->chapterName));
  for (int i = 0; i < static_cast<int>(ItemTask.size()); ++i) {
    // Task 0 belongs to the closing item, so row i shows task i + 1. With four tasks, rows 0 to 2
    // show tasks 1 to 3 and further rows are hidden; tasks beyond the last row are not drawn.
    const bool there = i + 1 < chapter->tasks_size();
    ItemTask[static_cast<size_t>(i)]->Object().SetActive(there);
    if (there) ItemTask[static_cast<size_t>(i)]->Refresh(chapter->chapter(), chapter->tasks(i + 1));
  }
  ItemFinallTask->Refresh(chapter->chapter(), chapter->tasks(0));
}

void UILobbyAchieve::OnClickNext() {
  // Nothing is redrawn here: InitUI is bound to kChapterChanged.
  AchieveTaskController::NextChapter();
}
void UILobbyAchieve::OnClickPre() {
  Singleton<AchieveTaskController>::Ref().PreChapter();
}

}  // namespace Game
