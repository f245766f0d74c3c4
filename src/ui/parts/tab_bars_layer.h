#pragma once

#include <vector>

#include "foundation/extra.h"
#include "ui/parts/tab_group.h"
#include "ui/stack/titled_layer.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// Base of the screens whose tabs switch between views. Views are made when first shown and kept.
///
/// A screen overrides `InitTabView`, and sets "TabType" in its arguments to start on another tab.
class UIGeneralTabBarsLayer : public TitledLayer {
 public:
  static constexpr Extra<int> kTabType{"TabType"};

  /// None: the tab has no view.
  virtual IUIView* InitTabView(int tabIndex) = 0;
  /// True holds the selection back until somebody calls `entry.Callback(entry)`.
  virtual bool OnTabBarPreSelected(UITabEntry& entry) { return false; }
  virtual void InitUI();
  virtual void OnTabSelected(UITabEntry& entry);

  /// Selects a tab by its `TabIndex`.
  virtual void OnSelectTabEvent(int tab);
  void OnTabPreSelected(UITabEntry& entry);
  void SetEntryActive(int position, bool active);

  void Awake() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnResume() override;

 protected:
  IUIView* CurrentView() const;

  engine::Ref<engine::Object> ContentTrans;
  engine::Ref<::Game::UITabGroup> UITabGroup;
  int TabTypeCount = 0;  // every `TabIndex` lies below
  std::vector<engine::Ref<IUIView>> views_;
  int curTabIndex_ = 0;
  BundlePtr bundle_;

  DESCRIBE(UIGeneralTabBarsLayer, TitledLayer, FIELDS(TabTypeCount), OPTIONAL(ContentTrans, UITabGroup))
};

/// The same with a bar that follows the selected tab. Tabs are selected by their place in the list.
class UITabBarsLayer : public UIGeneralTabBarsLayer {
 public:
  void OnTabSelected(UITabEntry& entry) override;
  virtual void OnTabEntryHighlight(bool animated);
  void OnSelectTabEvent(int tab) override;
  void OnEnter(const IntentPtr& intent) override;

 protected:
  engine::Ref<engine::Object> HighlightTrans, TabGroupLayout;

 private:
  engine::Routine PlaceHighlight();

  bool initialized_ = false;

  DESCRIBE(UITabBarsLayer, UIGeneralTabBarsLayer, OPTIONAL(HighlightTrans, TabGroupLayout))
};

}  // namespace Game
