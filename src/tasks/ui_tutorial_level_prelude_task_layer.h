#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/routine.h"
#include "engine/ui/layout.h"
#include "tasks/interludes.h"

namespace Game {

/// One act on the map: behind its curtain, open, or over and stamped.
class UITutorialLevelPreludeTaskItem : public engine::Component {
 public:
  static constexpr float ROTATE_ANIM_TIME = 0.25f, ALPHA_FADE_TIME = 0.4f;

  void Awake() override;
  void Init(const std::string& imagePath, Action onButtonClicked);
  /// Over, or still to come. `mark`: its stamp follows; the latest one falls onto it later.
  void InactivateTask(bool complete, bool mark);
  /// The curtain turns away, and he may begin.
  void ActivateCurTask();
  void OnStartClicked();

  int TaskID = 1;

 private:
  engine::Routine TurnOver();

  Action start_;
  engine::Ref<engine::Object> InitImg, CompleteMark, HighlightEffectObj;
  engine::Ref<engine::Image> TaskImg;
  engine::Ref<engine::Button> StartButton;
  engine::Ref<engine::Text> StartButtonTxt;
  engine::MaterialPtr GrayMaterial;

  DESCRIBE(UITutorialLevelPreludeTaskItem, engine::Component,
           FIELDS(TaskID, InitImg, CompleteMark, HighlightEffectObj, TaskImg, StartButton, StartButtonTxt,
                  GrayMaterial),
           METHODS(OnStartClicked))
};

/// The map of the four acts, over a battle that waits: what is done, and what comes now. Its button begins
/// it.
class UITutorialLevelPreludeTaskLayer : public UITutorialInterlude {
 public:
  static constexpr int FIRST_LEVEL_TASK_ID = 1;
  static constexpr float DELAY_TIME = 1, TASK_MOVE_ANIM_TIME = 0.05f;

  void OnEnter(const IntentPtr& intent) override;
  void OnStartFight();

 private:
  UITutorialLevelPreludeTaskItem* ItemOf(int level) const;
  /// The stamp falls onto the act before this one, then the corner moves on.
  engine::Routine GoOnTo(int level);

  engine::Ref<engine::Object> FirstLevelObj, OtherLevelObj, CornerTrans, CompleteEffect;
  engine::Ref<engine::Text> FirstLevelTitleTxt, TitleTxt;
  engine::Ref<engine::Image> FirstLevelCurTaskImg, CurTaskImg;
  engine::Ref<engine::GridLayout> GridLayout;
  std::vector<engine::Ref<UITutorialLevelPreludeTaskItem>> TaskItems;  // by level

  DESCRIBE(UITutorialLevelPreludeTaskLayer, UITutorialInterlude,
           FIELDS(FirstLevelObj, OtherLevelObj, CornerTrans, CompleteEffect, FirstLevelTitleTxt, TitleTxt,
                  FirstLevelCurTaskImg, CurTaskImg, GridLayout, TaskItems),
           METHODS(OnStartFight))
};

}  // namespace Game
