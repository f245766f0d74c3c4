/*
 * Switches a screen between views by tab. Entering stores the intent's extras and asks the group
 * for the starting tab; the choice comes back through OnTabSelected, which leaves the old view,
 * then makes or reuses the new one and enters it with those extras. The derived layer adds a
 * highlight that follows the chosen tab. Awake must size the view list before that, since a tab
 * outside it is ignored.
 */
#include "ui/parts/tab_bars_layer.h"

#include "engine/motion/tween.h"
#include "engine/ui/layout.h"

namespace Game {

DESCRIBED(UIGeneralTabBarsLayer)
DESCRIBED(UITabBarsLayer)

void UIGeneralTabBarsLayer::Awake() {
  // A negative count would turn into a huge size, so it is taken as zero.
  views_.resize(std::max(TabTypeCount, 0));
  InitUI();
}

void UIGeneralTabBarsLayer::InitUI() {
  TakeTopBar();
  if (!UITabGroup) return;
  UITabGroup->Collect([this](UITabEntry& one) { OnTabSelected(one); });
  // Collect fills the list that is walked here, so it has to come first.
  for (const auto& entry : UITabGroup->Entries())
    entry->OnPreSelected = [this](UITabEntry& one) { OnTabPreSelected(one); };
}

void UIGeneralTabBarsLayer::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  // Stored before the selection, because OnTabSelected passes it on to the view.
  bundle_ = intent->GetExtras();
  OnSelectTabEvent(bundle_ ? bundle_->Get(kTabType) : 0);
}

void UIGeneralTabBarsLayer::OnSelectTabEvent(int tab) {
  if (UITabGroup) UITabGroup->SelectTabEntry(tab);
}

void UIGeneralTabBarsLayer::OnTabPreSelected(UITabEntry& entry) {
  if (OnTabBarPreSelected(entry)) return;
  // Called through a copy, so the function survives if the call itself releases the entry.
  if (const UITabEntry::EntryAction go_on = entry.Callback) go_on(entry);
}

IUIView* UIGeneralTabBarsLayer::CurrentView() const {
  return curTabIndex_ >= 0 && curTabIndex_ < static_cast<int>(views_.size()) ? views_[curTabIndex_].Get()
                                                                             : nullptr;
}

void UIGeneralTabBarsLayer::OnTabSelected(UITabEntry& entry) {
  const int tab = entry.TabIndex;
  if (tab < 0 || tab >= static_cast<int>(views_.size())) return;
  IUIView* view = views_[tab] ? views_[tab].Get() : InitTabView(tab);
  // Choosing the current tab again leaves nothing: its view only gets another OnEnter.
  if (IUIView* old = tab == curTabIndex_ ? nullptr : CurrentView()) {
    old->OnLeave();
    old->Object().SetActive(false);
  }
  if (view) {
    view->Object().SetActive(true);
    view->OnEnter(bundle_);
    // A tab without a view stores nothing, so InitTabView is asked again next time.
    views_[tab] = view;
  }
  // Set last, because CurrentView above still needs the old index.
  curTabIndex_ = tab;
}

void UIGeneralTabBarsLayer::SetEntryActive(int position, bool active) {
  if (UITabGroup) UITabGroup->SetEntryActive(position, active);
}

void UIGeneralTabBarsLayer::OnResume() {
  BaseLayer::OnResume();
  if (IUIView* view = CurrentView()) view->OnResume();
}

void UIGeneralTabBarsLayer::OnExit() {
  TitledLayer::OnExit();
  if (IUIView* view = CurrentView()) view->OnLeave();
  views_.clear();
  bundle_ = nullptr;
}

// ---------------------------------------------------------------- with a highlight

void UITabBarsLayer::OnEnter(const IntentPtr& intent) {
  UIGeneralTabBarsLayer::OnEnter(intent);
  Run(PlaceHighlight());
}

engine::Routine UITabBarsLayer::PlaceHighlight() {
  co_await engine::EndOfFrame();  // the tabs have their places now
  OnTabEntryHighlight(false);
  initialized_ = true;
}

void UITabBarsLayer::OnSelectTabEvent(int tab) {
  // Here the number is a place in the list: 2 picks the third tab, whatever its TabIndex is.
  if (UITabGroup) UITabGroup->SelectTabIndex(tab);
}

void UITabBarsLayer::OnTabSelected(UITabEntry& entry) {
  UIGeneralTabBarsLayer::OnTabSelected(entry);
  // The base has set curTabIndex_ by now. Until PlaceHighlight has run once, the bar jumps instead
  // of gliding.
  OnTabEntryHighlight(initialized_);
}

void UITabBarsLayer::OnTabEntryHighlight(bool animated) {
  const UITabEntry* entry = UITabGroup ? UITabGroup->GetEntry(curTabIndex_) : nullptr;
  if (!entry || !HighlightTrans) return;
  // Brings the layout up to date before the tab's position is read below.
  if (!animated && TabGroupLayout) engine::LayoutNow(*TabGroupLayout);
  const engine::Vec2 place = entry->Object().AnchoredPosition();
  // The glide changes only y; x stays as the last direct placing left it.
  if (animated)
    engine::MoveAnchoredTo(*HighlightTrans, engine::Axis::Y, place.y, 0.4f).SetEase(engine::Ease::OutQuad);
  else
    HighlightTrans->SetAnchoredPosition(place);
}

}  // namespace Game
