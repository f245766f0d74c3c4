/*
 * Joins a paged model to a list through callbacks that Bind stores. The pager supplies its own
 * rows and asks for more, while the other rows are made from a template and filled from the model.
 * Each answer for the first page ends in ShowRows, which reads the counts anew.
 */
#include "ui/parts/paged_view.h"

namespace Game {

DESCRIBED(PagedView)

void PagedView::Bind(std::function<Pages()> pages, Ask ask, Pull pull,
                     std::function<void(engine::Object&, int)> fill) {
  pages_ = std::move(pages);
  ask_ = std::move(ask);
  fill_ = std::move(fill);
  first_ = pull == Pull::Refreshes ? 1 : 0;
  const auto more = [this](engine::ListPager::Finished finished) {
    // While a fresh first page is on its way, the next one is 1, as the pages read so far will be
    // replaced; otherwise page 3 is followed by 4.
    ask_(anew_.expired() ? pages_().page + 1 : 1, std::move(finished));
  };
  const auto anew = [this](engine::ListPager::Finished finished) {
    ask_(0, [self = engine::Ref<PagedView>(this), finished = std::move(finished)] {
      if (self) self->ShowRows();
      finished();
    });
  };
  Pager->Init(
      *List, [this] { return pages_().count; }, [this] { return pages_().has_more; },
      first_ ? anew : std::function<void(engine::ListPager::Finished)>(), more);
  if (Empty) Empty->SetActive(false);  // nobody knows yet
  List->OnClickRow.Set(this, [this](int row) { OnClickRow(row - first_); });
  List->InitListView(pages_().count > 0 ? Pager->RowCount() : 0, [this](engine::ListView& list, int index) {
    if (engine::Object* row = Pager->GetItem(list, index)) return row;
    // With a refresh row on top first_ is 1, so row 3 holds entry 2.
    const int entry = index - first_;
    if (entry >= pages_().count) return static_cast<engine::Object*>(nullptr);
    const std::string_view kind = TemplateOf ? TemplateOf(entry) : RowTemplate;
    engine::Object* made = kind.empty() ? nullptr : list.NewRow(kind, index);
    if (made) fill_(*made, entry);
    return made;
  });
}

void PagedView::Refresh() {
  if (ask_) AskAnew(true);
}

void PagedView::Renew() {
  if (Object().Active() && pages_ && pages_().page <= 0) AskAnew(false);
}

void PagedView::AskAnew(bool reset) {
  // Only its lifetime counts: the callback holds it, so anew_ expires when that is dropped, even
  // if no answer came.
  const auto waits = std::make_shared<char>();
  anew_ = waits;
  ask_(0, [self = engine::Ref<PagedView>(this), waits, reset] {
    if (self) self->ShowRows(reset);
  });
}

void PagedView::ShowRows(bool reset) {
  if (!pages_) return;
  // A page below 0 keeps the mark hidden, even with a count of 0.
  if (Empty) Empty->SetActive(pages_().page >= 0 && pages_().count == 0);
  List->SetCount(Pager->RowCount(), reset);
  List->RefreshShownItems();
}

}  // namespace Game
