#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "foundation/extra.h"
#include "model/offers/activity_model.h"
#include "model/offers/task_events.h"
#include "model/player/red_point_events.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"
#include "ui/tiles/common_hero_voice.h"

namespace Game {

/// A task of an activity: open, ready to be claimed, claimed, still locked, or over.
class UIActivityCommonTaskItem : public engine::Component {
 public:
  /// Its pictures stand in the event's row; the template's own serve where that names none.
  void OnInitUIPath(const Cfg_EventConfig_JsonData* event);
  void SetTaskStats(const ActivityModel::ActivityTask& task);

  void OnClickAward();
  void OnClickAwardTips() { ShowTips(0); }
  void OnClickAward2Tips() { ShowTips(1); }
  void OnClickChange();

 private:
  void Reset();
  void SetTaskStatus();
  void SetNoneStatus();
  void SetContentTxt();
  void SetAwardIcon();
  void ShowTips(int place);

  engine::Ref<engine::Image> ImgBg, ImgAward, ImgAward2, ImgStamp;
  engine::Ref<engine::Image> Scene;   // what is to be done
  engine::Ref<engine::Object> Photo;  // shows it
  engine::Ref<engine::Object> AwardPanel, Award2Obj, LockObj, ChallengeObj, SkinMark, SkinMark2, GlowObj,
      TakeObj;
  engine::Ref<engine::Text> TextAwardNum, TextAwardNum2, TextProgress, TextTask, TextTime, TextEnd, TextLock,
      TextChallenge;

  int _awardId = 0;  // 0: the picture of a locked one
  bool _taskIsOpen = true;
  const Cfg_EventConfig_JsonData* _eventCfg = nullptr;
  ActivityModel::ActivityTask _taskData;
  double clickTime = -1;

  DESCRIBE(UIActivityCommonTaskItem, engine::Component,
           FIELDS(ImgBg, ImgAward, ImgAward2, ImgStamp, AwardPanel, Award2Obj, LockObj, ChallengeObj,
                  SkinMark, SkinMark2, GlowObj, TakeObj, TextAwardNum, TextAwardNum2, TextProgress, TextTask,
                  TextTime, TextEnd, TextLock, TextChallenge, Scene, Photo),
           METHODS(OnClickAward, OnClickAwardTips, OnClickAward2Tips, OnClickChange))
};

/// The page of an activity with tasks, four at a time.
class UIActivityCommon : public UIView<UIActivityCommon> {
 public:
  static constexpr Extra<ActivityModel::Item> kActivityItem{"activityItem"};

  static constexpr std::string_view kViewPath = LayerType::CommonActiviy;
  static constexpr int everyPageCount = 4;

  void OnEnter(const BundlePtr& bundle) override;
  void OnLeave() override;

  void OnClickSwitchTab(int index);
  void OnClickGoto();
  void OnClickTips();

  int GetCurItemCount(int index) const;  // -1: of the page that is shown
  std::string GetActivityTime() const;

 private:
  using Task = ActivityModel::ActivityTask;

  void OnInitUI();
  void OnRefreshUI();
  void ShowTab();
  void ClickTab(int index);
  void CreateListView();
  void SetContentData();
  void SetBtnShow();
  void SetHeroVoice();
  int GetHeroVoiceCondition() const;
  void AsyncRedPoint();
  std::vector<Task> TasksOf(int page) const;
  void RefreshRedPoint();
  void RefreshActivityAward(int activityId);

  engine::Ref<engine::Image> ImgBg, ImgTitle, ImgFrame;
  engine::Ref<engine::Text> TextName, TextDesc, TextTime, TextGoto;
  engine::Ref<engine::Object> GotoObj, TipsObj, TimeObj;
  engine::Ref<engine::Object> Heading;  // where the tabs are, when there is no other page
  engine::Ref<engine::ListView> TaskList;
  engine::Ref<CommonHeroVoice> Voice;
  std::vector<engine::Ref<engine::Toggle>> Tabs;
  std::vector<engine::Ref<engine::Object>> RedPoints;

  ActivityModel::Item _activityItem;
  int curIndex = -1;

  DESCRIBE(UIActivityCommon, IUIView,
           FIELDS(ImgBg, ImgTitle, ImgFrame, TextName, TextDesc, TextTime, TextGoto, GotoObj, TipsObj,
                  TimeObj, Heading, TaskList, Voice, Tabs, RedPoints),
           METHODS(OnClickSwitchTab, OnClickGoto, OnClickTips),
           EVENTS(RefreshActivityAward, kActivityAwardTaken, RefreshRedPoint, kActivityTaskMarksChanged))
};

}  // namespace Game
