#pragma once

#include <array>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/offers/activity_model.h"
#include "model/offers/task_events.h"
#include "model/player/red_point_events.h"
#include "net/connection_events.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/parts/tab_group.h"
#include "ui/stack/titled_layer.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// A tab of the activities. They hang below each other on ropes.
class UIActiveTaskTabEntry : public UITabEntry {
 public:
  void InitUI(const std::string& tabName, int index, std::string_view rope, std::string_view icon);
  void RefreshRedPoint(int num, bool isNew);
  void SwapIn() override { Look(true); }
  void SwapOut() override { Look(false); }

 private:
  void Look(bool selected);

  engine::Ref<engine::Object> NormalIcon, HighlightIcon, RedPointTran;
  engine::Ref<engine::Image> ImgRope, ImgIcon;
  engine::Ref<engine::Text> Title;
  engine::Color TitleNormlColor{1, 1, 1, 1}, TitleHighlightColor = kTabHighlight;

  DESCRIBE(UIActiveTaskTabEntry, UITabEntry,
           FIELDS(NormalIcon, HighlightIcon, RedPointTran, ImgRope, ImgIcon, Title, TitleNormlColor,
                  TitleHighlightColor))
};

/// All that is on: a tab for each activity, and its page beside them. "tabSelect" says with which it begins,
/// "cancel" is called when it closes. Pages get their activity as "activityItem".
class UIMainActiveDialog : public TitledLayer {
 public:
  static constexpr auto kCancel = DialogExtra::kActivitiesClosed;
  static constexpr auto kTabSelect = DialogExtra::kActivity;

  std::string TopBarTitle() override;
  bool OnViewWillDismiss() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnResume() override;
  void OnExit() override;
  void OnSaveInstanceState(Bundle& outState) override;

  void OnSelectTabEvent(int index);

 private:
  using Item = ActivityModel::Item;

  void InitUI();
  void InitActiveTaskItem();
  void OnTabSelected(UITabEntry& entry);
  IUIView* PageOf(ActivityModel::ActivityType type);
  Item ItemAt(int index) const;

  void RefreshMainActiveDialog();
  void OnRefreshRedPoint();
  void OnReconnetEventOnReq2506();

  engine::Ref<engine::Image> ImgBg;
  engine::Ref<::Game::UITabGroup> UITabGroup;
  engine::Ref<engine::Object> ContentTrans, EmptyObj;

  std::array<engine::Ref<IUIView>, static_cast<size_t>(ActivityModel::ActivityType::Count)>
      _views;  // by type
  std::vector<Item> _activityItems;
  BundlePtr _bundle;
  Action _cancelAction;
  int _curTabType = 0;  // the selected tab's place
  engine::Ref<IUIView> shown_;

  DESCRIBE(UIMainActiveDialog, TitledLayer, FIELDS(ImgBg, UITabGroup, ContentTrans, EmptyObj),
           EVENTS(RefreshMainActiveDialog, kActivitiesChanged, OnRefreshRedPoint, kActivityAwardTaken,
                  OnRefreshRedPoint, kSignInMarksChanged, OnRefreshRedPoint, kActivityTaskMarksChanged,
                  OnReconnetEventOnReq2506, kReconnected))
};

/// A long text about an activity, with the terms of paying when there are some.
class CommonActivityScrollDialog : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnClickOK();
  void OnClickClose() { CloseSelf(); }
  void OnClickRule1();
  void OnClickRule2();

 private:
  engine::Ref<engine::Text> TextTitle, TextBody, TextButton;
  engine::Ref<engine::Image> ImgButton;
  engine::Ref<engine::Object> BtnRule1, BtnRule2, Line, ScrollObj;
  engine::Ref<engine::Object> Reader;  // keeps a short text company
  Action callbackOK_;

  DESCRIBE(CommonActivityScrollDialog, BaseDialogLayer,
           FIELDS(TextTitle, TextBody, TextButton, ImgButton, BtnRule1, BtnRule2, Line, ScrollObj, Reader),
           METHODS(OnClickOK, OnClickClose, OnClickRule1, OnClickRule2))
};

}  // namespace Game
