/*
 * Puts a header for refreshing and a footer for loading more around the data rows of a list.
 * `GetItem` makes these two and returns null for the rows between them. `Ask` lets one request run
 * at a time, and `Finish` counts and builds the rows anew, called by the request's callback or by
 * `LateUpdate` when no answer can be expected any more.
 */
#include "engine/core/world.h"
#include "engine/ui/button.h"
#include "engine/ui/list_view.h"

namespace engine {
namespace {

constexpr float kHeaderHeight = 64;  // while it is loading

}  // namespace

void ListPager::Init(ListView& list, std::function<int()> data_count, std::function<bool()> has_more,
                     std::function<void(Finished)> refresh, std::function<void(Finished)> load_more) {
  list_ = list;
  data_count_ = std::move(data_count);
  has_more_ = std::move(has_more);
  refresh_ = std::move(refresh);
  load_more_ = std::move(load_more);
  loading_ = Request::None;
}

int ListPager::RowCount() const {
  if (!data_count_) return 0;
  // With a header, data row 0 stands at list index 1.
  return (refresh_ ? 1 : 0) + data_count_() + (has_more_() ? 1 : 0);
}

engine::Object* ListPager::GetItem(ListView& list, int index) {
  if (!data_count_) return nullptr;
  if (refresh_ && index == 0) return list.NewItem(Header);
  if (!has_more_() || index != RowCount() - 1) return nullptr;
  engine::Object* row = list.NewItem(Footer);
  if (!row) return nullptr;
  if (auto* button = row->GetBelow<Button>(true)) {
    button->interactable = loading_ != Request::More;
    button->OnClick.Set(this, [this] { Ask(Request::More); });
  }
  return row;
}

void ListPager::Ask(Request what) {
  if (loading_ != Request::None || !list_) return;
  const auto& ask = what == Request::Refresh ? refresh_ : load_more_;
  if (!ask) return;
  // Set before the request is made, as it may answer at once, and before the footer is rebuilt,
  // which disables its button.
  loading_ = what;
  since_ = World::Get().Time.real_now;
  if (what == Request::More) list_->RefreshItem(RowCount() - 1);
  // The callback holds the only lasting reference to this token. If it is dropped uncalled,
  // `waits_` expires and `LateUpdate` ends the wait before the time-out.
  const auto waits = std::make_shared<char>();
  waits_ = waits;
  ask([self = Ref<ListPager>(this), waits] {
    if (self && self->waits_.lock() == waits) self->Finish();  // else he waits for another page by now
  });
}

void ListPager::Finish() {
  loading_ = Request::None;
  if (!list_) return;
  list_->SetCount(RowCount(), false);
  list_->RefreshShownItems();
}

void ListPager::LateUpdate() {
  if (!list_) return;
  const bool may_come = !waits_.expired() && World::Get().Time.real_now - since_ <= time_out;
  if (loading_ != Request::None && !may_come) Finish();
  if (!refresh_) return;
  const float pulled = std::max(-list_->Offset().y, 0.f);
  if (list_->Dragging()) {
    // Judged anew during the drag, so pushing the list back before letting go cancels the refresh;
    // `exchange` makes a release ask just once.
    pulled_ = pulled >= pull_distance;
  } else if (std::exchange(pulled_, false)) {
    Ask(Request::Refresh);
  }
  engine::Object* header = list_->ShownItem(0);
  if (!header) return;
  const bool loading = loading_ == Request::Refresh;
  header->SetHeight(loading ? kHeaderHeight : 0);
  for (engine::Object* part : header->Children()) part->SetActive(loading || pulled > 4);
  if (engine::Object* icon = header->FindBelow("Icon")) {
    const float turned = loading ? static_cast<float>(World::Get().Time.real_now - since_) * 360 : pulled * 2;
    icon->SetLocalEuler({0, 0, -turned});
  }
}

}  // namespace engine
