/*
 * Shows how far the player has come through the tutorial acts and starts the next one. OnEnter
 * picks one of two views: the first act has a plain one, while later acts get a map whose items
 * are set to done, current or still to come. GoOnTo then stamps the act before, moves the corner
 * and has the current item turn over, which uncovers its start button. That button leads back
 * through the action given to Init into OnStartFight.
 */
#include "tasks/ui_tutorial_level_prelude_task_layer.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/core/battle_events.h"
#include "config/guide_tables.h"
#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/message_center.h"
#include "model/player/tutorial_model.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(UITutorialLevelPreludeTaskItem)
DESCRIBED(UITutorialLevelPreludeTaskLayer)

// ---------------------------------------------------------------- an act

void UITutorialLevelPreludeTaskItem::Awake() {
  TaskImg->Object().SetActive(false);
  HighlightEffectObj->SetActive(false);
  StartButton->Object().SetActive(false);
  CompleteMark->SetActive(false);
}

void UITutorialLevelPreludeTaskItem::Init(const std::string& imagePath, Action onButtonClicked) {
  start_ = std::move(onButtonClicked);
  // An empty path leaves the picture that the image already has.
  if (!imagePath.empty()) SetPicture(TaskImg, imagePath);
}

// A finished act shows its picture in gray, and one still to come stays hidden behind InitImg.
// Without `mark` the stamp keeps the state it had, which after Awake is hidden.
void UITutorialLevelPreludeTaskItem::InactivateTask(bool complete, bool mark) {
  TaskImg->Object().SetActive(complete);
  TaskImg->material = complete ? GrayMaterial : nullptr;
  TaskImg->color = engine::Color::White;
  if (mark) CompleteMark->SetActive(complete);
}

void UITutorialLevelPreludeTaskItem::ActivateCurTask() {
  AudioMgr::PlayEffect("NewerLevelUnlock");
  Run(TurnOver());
}

engine::Routine UITutorialLevelPreludeTaskItem::TurnOver() {
  constexpr std::array ROTATE_TO_EULER_ANGLES{34.f, 53.f, 90.f, 127.f, 146.f};
  const auto angle = [&](int index) {
    return ROTATE_TO_EULER_ANGLES[static_cast<size_t>(std::clamp(index, 0, 4))];
  };
  // The curtain and the face pass the turn on to each other. For TaskID 2 the curtain turns to 53
  // degrees and vanishes, and the face starts at -127 and turns to 0. Each such pair of angles
  // lies 180 degrees apart, so both stand in the same plane at the moment of the swap. The order
  // of the angle table keeps this true.
  co_await engine::RotateLocalTo(*InitImg, {0, angle(TaskID - 1), 0}, ROTATE_ANIM_TIME);
  InitImg->SetActive(false);
  engine::Object& face = TaskImg->Object();
  face.SetLocalEuler({0, -angle(5 - TaskID), 0});
  face.SetActive(true);
  co_await engine::RotateLocalTo(face, {0, 0, 0}, ROTATE_ANIM_TIME);
  HighlightEffectObj->SetActive(true);
  StartButton->Object().SetActive(true);
  for (engine::Graphic* part : {static_cast<engine::Graphic*>(StartButton->Get<engine::Image>()),
                                static_cast<engine::Graphic*>(&*StartButtonTxt)}) {
    // Made invisible at once, so that the fade that follows starts from nothing.
    part->CrossFade(0, 0);
    part->CrossFade(1, ALPHA_FADE_TIME);
  }
}

void UITutorialLevelPreludeTaskItem::OnStartClicked() {
  if (start_) start_();
}

// ---------------------------------------------------------------- the map

void UITutorialLevelPreludeTaskLayer::OnEnter(const IntentPtr& intent) {
  UITutorialInterlude::OnEnter(intent);
  const int level = Singleton<TutorialModel>::Ref().CurTutorialLevel();
  const bool is_first = level <= FIRST_LEVEL_TASK_ID;
  FirstLevelObj->SetActive(is_first);
  OtherLevelObj->SetActive(!is_first);
  const auto* act = Cfg_NewerLevel_JsonReader::GetConfig(level);
  (is_first ? FirstLevelTitleTxt : TitleTxt)->SetText(act ? act->name() : "");
  SetPicture(is_first ? FirstLevelCurTaskImg : CurTaskImg, act ? act->levelPicPath() : "");
  // The first act has no act before it to stamp and no corner to move, so the items and GoOnTo are
  // left out.
  if (is_first) return;
  for (const auto& item : TaskItems) {
    const auto* its = Cfg_NewerLevel_JsonReader::GetConfig(item->TaskID);
    item->Init(its ? its->levelIconPath() : "", [this] { OnStartFight(); });
    // At level 3, act 1 is gray and stamped, act 2 is gray but unstamped, and act 4 is hidden. Act
    // 3 is skipped here and keeps its state from Awake until ActivateCurTask.
    if (item->TaskID != level) item->InactivateTask(item->TaskID < level, item->TaskID < level - 1);
  }
  Run(GoOnTo(level));
}

// Levels count from 1 and the list from 0, so TaskItems has to stand in the order of TaskID. A
// level outside the list gives null, which GoOnTo checks for.
UITutorialLevelPreludeTaskItem* UITutorialLevelPreludeTaskLayer::ItemOf(int level) const {
  return level >= 1 && static_cast<size_t>(level) <= TaskItems.size()
             ? TaskItems[static_cast<size_t>(level) - 1].Get()
             : nullptr;
}

engine::Routine UITutorialLevelPreludeTaskLayer::GoOnTo(int level) {
  constexpr float kUntilTheStampDries = 0.3f;
  const float step = GridLayout->cell.x + GridLayout->gap.x;
  const engine::Vec2 start = CornerTrans->AnchoredPosition();
  // Places the corner on the act before: at level 3 one step from `start`, and later two. Both
  // places are reckoned from the `start` read before the first move.
  CornerTrans->SetAnchoredPosition({start.x + step * static_cast<float>(level - 2), start.y});
  CompleteEffect->SetActive(false);
  co_await engine::Seconds(DELAY_TIME);
  if (UITutorialLevelPreludeTaskItem* done = ItemOf(level - 1)) {
    // The stamp has another parent than the act, so the act's world position is converted into the
    // space of the stamp's parent. It starts one item size away and moves in.
    const engine::Vec3 place = CompleteEffect->Parent()->WorldToLocal(done->Object().Position());
    const engine::Vec2 size = done->Object().Size();
    CompleteEffect->SetLocalPosition(place - engine::Vec3(size, 0));
    CompleteEffect->SetActive(true);
    engine::MoveLocalTo(*CompleteEffect, place, TASK_MOVE_ANIM_TIME);
    AudioMgr::PlayEffect("Btn003");
    // The move is not awaited; this pause covers its 0.05 seconds and leaves the stamp standing
    // for a moment before the corner goes on.
    co_await engine::Seconds(kUntilTheStampDries);
  }
  engine::MoveAnchoredTo(*CornerTrans, {start.x + step * static_cast<float>(level - 1), start.y},
                         TASK_MOVE_ANIM_TIME);
  if (UITutorialLevelPreludeTaskItem* now = ItemOf(level)) now->ActivateCurTask();
}

void UITutorialLevelPreludeTaskLayer::OnStartFight() {
  MessageCenter::DispatchMessage(PVP::CardEvent::CardPowerFull);
  CloseSelf();
  Singleton<TutorialController>::Ref().OnStartFight();
}

}  // namespace Game
