/*
 * Keeps a row of page marks in step with a list that snaps to pages. ScrollPageAnimation fills the
 * list, hands the page count to the marks and passes on drag and snap events; UIPageView moves its
 * highlight onto the mark of the page it is told. A finished drag chooses the page to rest on, and
 * the list's report of a new nearest page then moves the highlight.
 */
#include "ui/parts/page_view.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/layout.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UIPageView)
DESCRIBED(ScrollPageAnimation)

void UIPageView::Init(int pageCount, int highlightIndex) {
  if (!mark_) mark_ = engine::Template::Of(*PageItem);
  for (int made = 1; static_cast<int>(pageItems_.size()) < pageCount; ++made) {
    engine::Object* mark = mark_->Make(ContentLayout.Get());
    mark->SetName(PageItem->Name() + "_" + std::to_string(made));
    UITools::AddChildToParent(ContentLayout.Get(), mark);
    pageItems_.push_back(mark);
  }
  PageItem->SetActive(false);
  // Surplus marks are hidden and kept for later: after 5 pages, a call with 3 leaves two inactive,
  // and a further one with 5 shows them again.
  for (size_t i = 0; i < pageItems_.size(); ++i)
    if (pageItems_[i]) pageItems_[i]->SetActive(static_cast<int>(i) < pageCount);
  pageCount_ = pageCount;
  Highlight->SetActive(pageCount > 0);
  Highlight->SetAsLastSibling();
  ForceRebuildLayoutImmediate();
  // The highlight copies the position of a mark, so it waits for the end of the frame, when the
  // layout has placed the marks. An inactive object starts no routine and leaves the highlight
  // where it was.
  if (Object().Active()) Run(HighlightLater(highlightIndex));
}

engine::Routine UIPageView::HighlightLater(int index) {
  co_await engine::EndOfFrame();
  OnSnapPageItem(index);
}

void UIPageView::OnSnapPageItem(int itemIndex) {
  // Hidden marks may lie beyond pageCount_, so the number of marks alone is no sufficient bound.
  // Without pages even index 0 ends here.
  if (itemIndex < 0 || itemIndex >= pageCount_ || itemIndex >= static_cast<int>(pageItems_.size())) return;
  const engine::Ref<engine::Object>& mark = pageItems_[itemIndex];
  if (!mark) return;
  Highlight->SetAnchors(mark->AnchorMin(), mark->AnchorMax());
  Highlight->SetAnchoredPosition(mark->AnchoredPosition());
}

void UIPageView::OnSnapNearestChanged(engine::ListView* listView, engine::Object*) {
  if (listView) OnSnapPageItem(listView->SnapNearestIndex());
}

void UIPageView::ForceRebuildLayoutImmediate() {
  UITools::ForceRebuildLayoutImmediate(ContentLayout.Get());
}

// ---------------------------------------------------------------- paged list

void ScrollPageAnimation::Init(engine::ListView::Factory onGetItemByIndex, int pageCount, bool enableSnap,
                               BeginDrag onBeginDrag, PageAction onEndDrag, PageAction onSnapNearestChanged) {
  pageCount_ = pageCount;
  List->snap_speed = 99999;  // comes to rest on a page however fast it moves
  UITools::InitListView(List.Get(), pageCount, std::move(onGetItemByIndex));
  if (Pages) Pages->Init(pageCount, 0);
  // The listeners are added once, however often Init runs. They read the callbacks from the
  // members, so a later Init replaces these without a second call for each event.
  if (!std::exchange(hooked_, true)) {
    List->OnDragBegins.Add(this, [this](const engine::PointerEvent& event) {
      if (onBeginDrag_) onBeginDrag_(event);
    });
    List->OnDragEnds.Add(this, [this](const engine::PointerEvent& event) { OnEndDrag(event); });
    List->OnSnapNearestChanged.Add(this, [this](engine::Object* item) {
      // With snapping off, neither the marks nor the caller hear of a new nearest page.
      if (!enableSnap_) return;
      if (Pages) Pages->OnSnapNearestChanged(List.Get(), item);
      if (onSnapNearestChanged_) onSnapNearestChanged_(CurSnapNearestItemIndex());
    });
  }
  SetEnableSnap(enableSnap);
  onBeginDrag_ = std::move(onBeginDrag);
  onEndDrag_ = std::move(onEndDrag);
  onSnapNearestChanged_ = std::move(onSnapNearestChanged);
}

void ScrollPageAnimation::Refresh(int pageCount, int snapNearestItemIndex, bool resetPos) {
  pageCount_ = pageCount;
  UITools::RefreshListView(List.Get(), pageCount, resetPos);
  if (Pages) Pages->Init(pageCount, snapNearestItemIndex);
}

void ScrollPageAnimation::SnapToItem(int itemIndex) {
  List->SetSnapTarget(itemIndex);  // or the list would go back to the page at which it rested last
  if (Pages) Pages->OnSnapPageItem(itemIndex);
}

void ScrollPageAnimation::SetEnableSnap(bool enable) {
  enableSnap_ = enable;
  List->snap = enable;
}

void ScrollPageAnimation::OnEndDrag(const engine::PointerEvent& event) {
  const float speed = List->velocity.x;
  int page = std::max(0, CurSnapNearestItemIndex());
  // Without a shown item there is no corner to compare the movement with.
  if (!List->ShownItem(page)) {
    List->ClearSnapData();
  } else {
    if (std::abs(speed) >= 50 && !event.cancelled) {  // a flick goes one page on
      // The corner tells on which side of its resting place the page lies. Page 2 at -40 with
      // speed -300 goes on to 3, and at 20 with speed 300 back to 1. At -40 with speed 300 it is
      // already returning, so 2 stays.
      const float corner = List->ItemCorner(page).x;
      if (corner >= 0 && speed > 0)
        --page;
      else if (corner <= 0 && speed <= 0)
        ++page;
    }
    List->SetSnapTarget(page);
  }
  if (onEndDrag_) onEndDrag_(page);
}

}  // namespace Game
