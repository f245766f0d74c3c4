#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/recycle_asset.h"
#include "ui/parts/tab_group.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// What a screen tells the lobby about the bar across its top.
struct TopBarsWish {
  BaseLayer* owner;
  engine::Object* parent;
  std::string title;
  int state_mask;                 // of UIMainUITopBars::StateMask
  std::function<bool()> on_back;  // true: the screen takes care of it itself
};

/// Base of the screens whose tabs switch between views. Views are made when first shown and kept.
///
/// A screen overrides `InitTabView`, and sets "TabType" in its arguments to start on another tab.
class UIGeneralTabBarsLayer : public BaseLayer {
 public:
  /// Makes the pooled top bar; the lobby sets it.
  inline static std::function<RecycleAsset*(const TopBarsWish&)> CreateTopBars;

  /// None: the tab has no view.
  virtual IUIView* InitTabView(int tabIndex) = 0;
  /// True holds the selection back until somebody calls `entry.Callback(entry)`.
  virtual bool OnTabBarPreSelected(UITabEntry& entry) { return false; }
  virtual void InitUI();
  virtual std::string TopBarTitle() { return {}; }
  virtual int TopBarStateMask() { return 72; }  // back button and all resources
  virtual bool OnViewWillDismiss() { return false; }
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

  engine::Ref<engine::Object> TopBarsTrans, ContentTrans;
  engine::Ref<::Game::UITabGroup> UITabGroup;
  int TabTypeCount = 0;  // every `TabIndex` lies below
  std::vector<engine::Ref<IUIView>> views_;
  int curTabIndex_ = 0;
  engine::Ref<RecycleAsset> topBars_;
  BundlePtr bundle_;

  DESCRIBE(UIGeneralTabBarsLayer, BaseLayer, FIELDS(TabTypeCount),
           OPTIONAL(TopBarsTrans, ContentTrans, UITabGroup))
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
