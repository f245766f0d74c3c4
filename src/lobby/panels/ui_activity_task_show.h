#pragma once

#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/offers/task_events.h"
#include "ui/parts/page_view.h"

namespace Game {

/// The lobby's banner of what is on: a page for each activity, which turns by itself and by the finger.
class UIActivityTaskShow : public engine::Component {
 public:
  /// With the lobby, and whenever other activities may be open.
  void OnInitUI();
  void OnResume();
  void OnPause();
  int GetTotalItemDataCount() const;
  void GotoPageIndex(int pageIndex);
  void AutoNext();

  void Awake() override;

 private:
  engine::Routine InitUI();
  void RefreshUI();
  void Flip();
  void SetAllowFlip(bool allow);
  void StartTurning(float seconds);
  engine::Object* OnGetItemByIndex(engine::ListView& list, int index);
  void OnBeginDrag();
  void OnEndDrag(int nearestItemIndex);
  void OnSnapNearestChanged(int index);

  static constexpr const char* DRAW_ITEM_NAME = "UI_Lobby_Draw_ActivityItem";
  static constexpr const char* AUTO_NEXT = "AutoNext";
  static constexpr float FLIP_ANIM_DURATION = 0.8f, kBackToStart = 0.1f, DRAG_DURING_TIME = 7;

  engine::Ref<ScrollPageAnimation> ScrollListView;
  engine::Ref<engine::Object> ContentTrans, Frame;  // without activities there is no frame either

  std::vector<std::string> _iconPaths;
  float _pageWidth = 320;
  int _pageIndex = 0;
  float _autoActivityRotationTime = 0;  // seconds
  bool isReady_ = false;                // the list knows its pages
  bool allowFlip_ = true;
  bool _dragFlag = false;

  DESCRIBE(UIActivityTaskShow, engine::Component, FIELDS(ScrollListView, ContentTrans, Frame),
           EVENTS(RefreshUI, kActivitiesChanged))
};

/// One page: what is on, and a tap opens it.
class UIActivityDrawItem : public engine::Component {
 public:
  void OnInitUI(const std::string& iconPath, int index);
  void OnDrawItemClicked();

 private:
  engine::Ref<engine::Image> ImgIcon;
  engine::Ref<engine::Text> TextName;
  int _index = 0;

  DESCRIBE(UIActivityDrawItem, engine::Component, FIELDS(ImgIcon, TextName), METHODS(OnDrawItemClicked))
};

}  // namespace Game
