/*
 * Runs a layer whose tabs each show a view, created when its tab is first selected and kept until
 * the layer exits. A selection arrives from the tab group, swaps the views and records the current
 * index. The second class adds a highlight that follows that index.
 */
#include "ui/tab_bars_layer.h"

#include "engine/motion/tween.h"
#include "engine/ui/layout.h"

namespace Game {

void UIGeneralTabBarsLayer::Awake() {
  // A negative count would turn into a huge size. With a count of 3, tabs 0 to 2 are accepted and
  // 3 is ignored by OnTabSelected.
  _views.resize(std::max(TabTypeCount, 0));
  InitUI();
}

void UIGeneralTabBarsLayer::InitUI() {
  if (!_topBars && CreateTopBars)
    _topBars = CreateTopBars({this, TopBarsTrans.Get(), TopBarTitle(), TopBarStateMask(),
                              [self = engine::Ref(this)] { return self && self->OnViewWillDismiss(); }});
  if (!UITabGroup) return;
  for (UITabEntry* entry : UITabGroup->Object().GetAllBelow<UITabEntry>()) {
    entry->OnPreSelected = [this](UITabEntry& one) { OnTabPreSelected(one); };
    entry->OnSelected = [this](UITabEntry& one) { OnTabSelected(one); };
    UITabGroup->AddEntry(entry);
  }
}

void UIGeneralTabBarsLayer::OnEnter(const IntentPtr& intent) {
  BaseLayer::OnEnter(intent);
  // Must be set before the selection below, which hands it to the view. Without extras, tab 0 is
  // chosen.
  _bundle = intent->GetExtras();
  OnSelectTabEvent(_bundle ? _bundle->GetInt("TabType") : 0);
}

void UIGeneralTabBarsLayer::OnSelectTabEvent(int tab) {
  if (UITabGroup) UITabGroup->SelectTabEntry(tab);
}

void UIGeneralTabBarsLayer::OnTabPreSelected(UITabEntry& entry) {
  // True from the hook ends the matter here, and the entry's callback isn't run.
  if (OnTabBarPreSelected(entry)) return;
  if (const UITabEntry::EntryAction go_on = entry.Callback) go_on(entry);
}

IUIView* UIGeneralTabBarsLayer::CurrentView() const {
  return _curTabIndex >= 0 && _curTabIndex < static_cast<int>(_views.size()) ? _views[_curTabIndex].Get()
                                                                             : nullptr;
}

void UIGeneralTabBarsLayer::OnTabSelected(UITabEntry& entry) {
  const int tab = entry.TabIndex;
  if (tab < 0 || tab >= static_cast<int>(_views.size())) return;
  // A view that could not be made leaves its slot empty, so the next selection of that tab tries
  // again.
  IUIView* view = _views[tab] ? _views[tab].Get() : InitTabView(tab);
  // Selecting the current tab again skips the leaving, but its view still gets OnEnter once more.
  if (IUIView* old = tab == _curTabIndex ? nullptr : CurrentView()) {
    old->OnLeave();
    old->Object().SetActive(false);
  }
  if (view) {
    view->Object().SetActive(true);
    view->OnEnter(_bundle);
    _views[tab] = view;
  }
  _curTabIndex = tab;
}

void UIGeneralTabBarsLayer::SetEntryActive(int position, bool active) {
  if (UITabGroup) UITabGroup->SetEntryActive(position, active);
}

void UIGeneralTabBarsLayer::OnResume() {
  BaseLayer::OnResume();
  if (IUIView* view = CurrentView()) view->OnResume();
}

void UIGeneralTabBarsLayer::OnExit() {
  BaseLayer::OnExit();
  if (_topBars) _topBars->DoRecycle();
  _topBars = nullptr;
  // Has to come before the clearing, since CurrentView looks the view up in that list.
  if (IUIView* view = CurrentView()) view->OnLeave();
  _views.clear();
  _bundle = nullptr;
}

// ---------------------------------------------------------------- with a highlight

void UITabBarsLayer::OnEnter(const IntentPtr& intent) {
  UIGeneralTabBarsLayer::OnEnter(intent);
  Run(PlaceHighlight());
}

engine::Routine UITabBarsLayer::PlaceHighlight() {
  co_await engine::EndOfFrame();  // the tabs have their places now
  OnTabEntryHighlight(false);
  _initialized = true;
}

void UITabBarsLayer::OnSelectTabEvent(int tab) {
  if (UITabGroup) UITabGroup->SelectTabIndex(tab);
}

void UITabBarsLayer::OnTabSelected(UITabEntry& entry) {
  // The base updates the current index, which the highlight then reads. Until PlaceHighlight has
  // run, the highlight jumps instead of gliding.
  UIGeneralTabBarsLayer::OnTabSelected(entry);
  OnTabEntryHighlight(_initialized);
}

void UITabBarsLayer::OnTabEntryHighlight(bool animated) {
  const UITabEntry* entry = UITabGroup ? UITabGroup->GetEntry(_curTabIndex) : nullptr;
  if (!entry || !HighlightTrans) return;
  // Forces the layout so that the position read next is up to date.
  if (!animated && TabGroupLayout) engine::LayoutNow(*TabGroupLayout);
  const engine::Vec2 place = entry->Object().AnchoredPosition();
  // The glide changes just the height; the horizontal place comes from the earlier jump.
  if (animated)
    engine::MoveAnchoredTo(*HighlightTrans, engine::Axis::Y, place.y, 0.4f).SetEase(engine::Ease::OutQuad);
  else
    HighlightTrans->SetAnchoredPosition(place);
}

}  // namespace Game
