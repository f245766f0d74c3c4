/*
 * Declares the page marks and the paged list that drives them. The list works without marks, since
 * Pages is optional; where they are set, Init and Refresh pass the page count on to them. Init has
 * to come first, because it fills the list and connects its events.
 */
#pragma once

#include <functional>
#include <vector>

#include "engine/core/template.h"
#include "engine/ui/list_view.h"

namespace Game {

/// One mark for each page and a highlight on the current one.
class UIPageView : public engine::Component {
 public:
  // Can be called again with another count; marks are made only where too few exist.
  void Init(int pageCount, int highlightIndex);
  // Ignores an index without a page, so the highlight keeps its place.
  void OnSnapPageItem(int itemIndex);
  void OnSnapNearestChanged(engine::ListView* listView, engine::Object* item);
  void ForceRebuildLayoutImmediate();

  int PageCount() const { return pageCount_; }

 private:
  engine::Routine HighlightLater(int index);

  engine::Ref<engine::Object> ContentLayout, PageItem, Highlight;
  // Taken from PageItem at the first Init and used for all later marks.
  engine::TemplatePtr mark_;
  std::vector<engine::Ref<engine::Object>> pageItems_;  // only ever grows
  // May be less than the number of pageItems_, whose rest is hidden.
  int pageCount_ = 0;

  DESCRIBE(UIPageView, engine::Component, FIELDS(ContentLayout, PageItem, Highlight))
};

/// A list that shows one page at a time and comes to rest on it.
class ScrollPageAnimation : public engine::Component {
 public:
  using BeginDrag = std::function<void(const engine::PointerEvent&)>;
  using PageAction = std::function<void(int)>;

  void Init(engine::ListView::Factory onGetItemByIndex, int pageCount, bool enableSnap = true,
            BeginDrag onBeginDrag = {}, PageAction onEndDrag = {}, PageAction onSnapNearestChanged = {});
  // Keeps the callbacks and the snap setting of the last Init.
  void Refresh(int pageCount, int snapNearestItemIndex, bool resetPos);
  void SnapToItem(int itemIndex);
  int CurSnapNearestItemIndex() const { return List->SnapNearestIndex(); }
  bool EnableSnap() const { return enableSnap_; }
  void SetEnableSnap(bool enable);
  void SetEnableDrag(bool enable) { List->horizontal = enable; }

 private:
  void OnEndDrag(const engine::PointerEvent& event);

  engine::Ref<engine::ListView> List;
  engine::Ref<UIPageView> Pages;
  int pageCount_ = 0;
  BeginDrag onBeginDrag_;
  PageAction onEndDrag_, onSnapNearestChanged_;
  // Kept equal to the list's own snap flag by SetEnableSnap.
  bool enableSnap_ = true;
  // Whether the list's events are connected, which must happen only once.
  bool hooked_ = false;

  DESCRIBE(ScrollPageAnimation, engine::Component, FIELDS(List), OPTIONAL(Pages))
};

}  // namespace Game
