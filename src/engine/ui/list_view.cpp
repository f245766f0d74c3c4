/*
 * Shows a long list with rows only for the part in view and a margin around it, and reuses rows
 * through one pool per template. `Arrange` is the centre: it measures the shown rows, frees those
 * out of range, asks the factory for missing ones through `RowOf`, and places them. `Sizes` holds
 * measured or guessed extents as partial sums, which turn an index into an offset and back. While
 * the factory runs, `making_` holds its index and keeps `Arrange` and `Refresh` from starting.
 * Snapping and positions are worked out afterwards from the rows that are shown.
 */
#include "engine/ui/list_view.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/ui/button.h"
#include "engine/ui/event_system.h"
#include "engine/ui/layout.h"

namespace engine {

DESCRIBED(ListItem)
DESCRIBED(ListView)
DESCRIBED(ListPager)
namespace {

constexpr float kMargin = 60;  // design pixels beyond the view in which rows exist already

void (*g_new_row)(engine::Object&) = nullptr;

}  // namespace

void ListItem::SizeChanged() {
  // A row that its factory resizes needs no call here, because `Arrange` measures it when it is
  // handed over.
  if (list_ && list_->making_ < 0) list_->Arrange();
}

// ---------------------------------------------------------------- sizes

void ListView::Sizes::Reset(int count, float size) {
  // `sums_` is a binary indexed tree: entry i holds the sum of the `i & -i` sizes that end with
  // number i - 1. Entry 6 covers sizes 4 and 5, so with equal sizes it is simply twice the size.
  sizes_.assign(static_cast<size_t>(std::max(count, 0)), size);
  sums_.resize(sizes_.size() + 1);
  for (size_t i = 1; i < sums_.size(); ++i)
    sums_[i] = static_cast<double>(size) * static_cast<double>(i & -i);
}

// Keeps the known sizes and gives new rows the guess. The tree is rebuilt in one sweep: by the
// time an entry is reached it is complete, and it passes its sum on to the next entry that covers
// it.
void ListView::Sizes::Resize(int count, float size) {
  sizes_.resize(static_cast<size_t>(std::max(count, 0)), size);
  sums_.assign(sizes_.size() + 1, 0);
  for (size_t i = 1; i < sums_.size(); ++i) {
    sums_[i] += sizes_[i - 1];
    if (const size_t above = i + (i & -i); above < sums_.size()) sums_[above] += sums_[i];
  }
}

void ListView::Sizes::Set(int index, float size) {
  float& now = sizes_[static_cast<size_t>(index)];
  const double more = static_cast<double>(size) - now;
  now = size;
  // Adds the difference to the entries that cover this row: for index 4 among 8 rows these are 5,
  // 6 and 8.
  for (size_t i = static_cast<size_t>(index) + 1; i < sums_.size(); i += i & -i) sums_[i] += more;
}

double ListView::Sizes::Before(int index) const {
  double sum = 0;
  // Strips the lowest bit each time: the first 6 sizes are entry 6 plus entry 4. An index beyond
  // the end gives the total.
  for (size_t i = std::min(static_cast<size_t>(std::max(index, 0)), sizes_.size()); i > 0; i -= i & -i)
    sum += sums_[i];
  return sum;
}

int ListView::Sizes::At(double position) const {
  size_t at = 0;
  // Goes down the tree in halving steps, keeping those that do not pass the position. With sizes
  // 10, 20 and 30, position 30 takes the step of 2, which leaves 0, and ends at row 2. A position
  // past the end gives the number of rows.
  for (size_t step = std::bit_floor(sizes_.size()); step > 0; step /= 2) {
    if (at + step >= sums_.size() || sums_[at + step] > position) continue;
    at += step;
    position -= sums_[at];
  }
  return static_cast<int>(at);
}

// ---------------------------------------------------------------- rows

void ListView::Prepare() {
  if (prepared_) return;
  prepared_ = true;
  if (!Content) Content = Object().Find("Content");
  if (!Content) Content = Object::Create("Content", &Object());
  Content->MakeRect();
  const int axis = Axis();
  Content->SetPivot({0, 1});
  // Content is stretched across the scrolling axis and fixed at its start along it, so the size
  // delta set by `Arrange` is the whole length there.
  if (axis == 1)
    Content->SetAnchors({0, 1}, {1, 1});
  else
    Content->SetAnchors({0, 0}, {0, 1});
  Content->SetSizeDelta(Vec2(0));
  Content->SetAnchoredPosition(Vec2(0));
  // What already lies in Content serves as row templates and is hidden. The first hidden child
  // found there, or else in the list's own object, becomes the default template.
  for (engine::Object* child : Content->Children()) child->SetActive(false);
  for (const engine::Object* holder : {Content.Get(), &Object()})
    for (const engine::Object* child : holder->Children())
      if (first_template_.empty() && !child->ActiveSelf()) first_template_ = child->Name();
}

engine::Object* ListView::NewItem(std::string_view template_name) {
  Prepare();
  auto found = pools_.find(template_name);
  if (found == pools_.end()) {
    // Templates are looked for in Content, then in the list's object, then by `FindTemplate`; what
    // is found is kept with its pool.
    const engine::Object* inside = Content->Find(template_name);
    if (!inside) inside = Object().Find(template_name);
    TemplatePtr made_from = inside ? Template::Of(*inside) : FindTemplate(template_name);
    if (!made_from) {
      LogError("{} has no row template {}", Describe(*this), template_name);
      return nullptr;
    }
    found = pools_.emplace(template_name, Pool{std::move(made_from), {}}).first;
  }
  auto& free = found->second.free;
  std::erase_if(free, [](const Ref<engine::Object>& row) { return !row || row->Destroying(); });
  engine::Object* row = nullptr;
  if (!free.empty()) {
    // Prefers the row that last showed this same index, so a refresh gives rows back to their old
    // places. Otherwise it takes the one that was freed last.
    auto best = std::ranges::find_if(free, [this](const Ref<engine::Object>& candidate) {
      return candidate->Get<ListItem>()->index_ == making_;
    });
    if (best == free.end()) best = free.end() - 1;
    row = best->Get();
    free.erase(best);
  } else {
    row = found->second.made_from->Make(Content.Get());
    if (!row) return nullptr;
    // Called for rows that are newly made, not for those that come out of the pool.
    if (g_new_row) g_new_row(*row);
    row->GetOrAdd<ListItem>().template_ = template_name;
  }
  auto* item = row->Get<ListItem>();
  item->list_ = this;
  item->index_ = making_;
  // Forgets the last position told, so that `TellPositions` informs the row about its new place.
  item->position_ = -1;
  row->SetActive(true);
  return row;
}

engine::Object* ListView::NewRow(std::string_view template_name, int index) {
  Prepare();
  engine::Object* row = NewItem(template_name.empty() ? first_template_ : template_name);
  if (auto* button = row ? row->Get<Button>() : nullptr)
    button->OnClick.Set(this, [this, index] { OnClickRow(index); });
  return row;
}

void ListView::OnNewRow(void (*call)(engine::Object& row)) {
  g_new_row = call;
}

// The row stays active in the pool: `Arrange` hides what is left over only at its end, which
// spares a reused row from being switched off and on. A row without a pool of ours was made by the
// factory in another way and is destroyed.
void ListView::Free(Shown& shown) {
  if (!shown.row) return;
  const auto pool = pools_.find(shown.row->Get<ListItem>()->template_);
  if (pool != pools_.end())
    pool->second.free.push_back(shown.row);
  else
    shown.row->Destroy();
  shown.row = nullptr;
}

engine::Object* ListView::RowOf(int index) {
  // Tells `NewItem` which index is being made and holds off `Arrange` until the factory is done.
  making_ = index;
  engine::Object* row = nullptr;
  Guard(Describe(*this), [&] { row = factory_(*this, index); });
  making_ = -1;
  if (!row) return nullptr;
  auto& item = row->GetOrAdd<ListItem>();  // the factory may have made it in another way
  item.list_ = this;
  item.index_ = index;
  if (row->Parent() != Content.Get()) row->SetParent(Content.Get());
  // The size must be right now, since the caller measures the row next.
  LayoutNow(*row);
  return row;
}

// What a row takes up along the list, spacing included. A missing, hidden or empty row takes 0 and
// so leaves no double gap.
float ListView::Step(const Shown& shown) const {
  if (!shown.row || !shown.row->ActiveSelf()) return 0;
  const float size = shown.row->Size()[Axis()] * shown.row->LocalScale()[Axis()];
  return size > 0 ? size + spacing : 0;
}

void ListView::Place(const Shown& shown) {
  if (!shown.row) return;
  const int axis = Axis();
  const auto start = static_cast<float>(StartOf(shown.index));
  const float size = shown.row->Size()[axis] * shown.row->LocalScale()[axis],
              pivot = shown.row->Pivot()[axis];
  Vec3 place = shown.row->LocalPosition();
  // Rows run downwards while y grows upwards: a row of 40 with pivot 0.5 that starts at 100 is
  // placed at -100 - 20 = -120.
  const float wanted = axis == 0 ? start + size * pivot : -start - size * (1 - pivot);
  if (place[axis] == wanted) return;
  place[axis] = wanted;
  shown.row->SetLocalPosition(place);
}

void ListView::Arrange() {
  if (!factory_ || making_ >= 0 || !Running()) return;
  const int axis = Axis();
  const float view = ViewSize()[axis];
  double offset = Offset()[axis];
  const double began = offset;

  // The first row in sight stays where it is when rows before it turn out larger or smaller.
  int held = -1;
  for (const Shown& shown : shown_)
    if (shown.row && StartOf(shown.index) + sizes_.Get(shown.index) > offset) {
      held = shown.index;
      break;
    }
  const double held_start = held >= 0 ? StartOf(held) : 0;
  // Measured only after `held_start` has been taken, as the difference between the two is what
  // moves the offset.
  for (const Shown& shown : shown_) sizes_.Set(shown.index, Step(shown));

  std::vector<Shown> before = std::move(shown_);
  shown_.clear();
  const auto correct = [&] {
    // If the held row began at 500 and a row above it grew by 30, it now begins at 530, and an
    // offset of 520 becomes 550. At or before the start of the list nothing is held.
    if (held >= 0 && began > 0) offset = began + StartOf(held) - held_start;
  };
  correct();
  int index = sizes_.At(std::max(offset - lead - kMargin, 0.0));
  for (Shown& shown : before)
    if (shown.index < index) Free(shown);
  // `before` and the new range both ascend by index, so one walk over them tells which rows stay,
  // which are freed and which must be made.
  auto next = std::ranges::find_if(before, [&](const Shown& shown) { return shown.index >= index; });
  const int rows = count_;
  for (; index < count_ && StartOf(index) < offset + view + kMargin; ++index) {
    Shown shown{index, {}};
    while (next != before.end() && next->index < index) Free(*next++);
    if (next != before.end() && next->index == index) {
      shown = *next++;
    } else {
      shown.row = RowOf(index);
      if (count_ != rows || !Running()) break;  // the factory has changed the list
      // The first real size replaces the guess. If no row precedes it, it is taken for the whole
      // list: 1000 rows with a first one of 80 are 80000 long until others are measured.
      if (const float size = Step(shown); !guessed_ && size > 0) {
        guessed_ = true;
        guess_ = size;
        if (shown_.empty()) sizes_.Reset(count_, guess_);
      }
    }
    sizes_.Set(index, Step(shown));
    shown_.push_back(std::move(shown));
    // Repeated inside the loop because a row just measured may lie before the held one, and the
    // loop's own limit depends on the offset.
    correct();
  }
  for (; next != before.end(); ++next) Free(*next);
  if (const int last = FindLast(); last >= 0) offset = std::min(offset, StartOf(last + 1) - view);

  for (auto& [name, pool] : pools_)
    for (const Ref<engine::Object>& row : pool.free)
      if (row) row->SetActive(false);
  // The sizes contain spacing after the last row too, which is taken off: 3 rows of 100 with
  // spacing 10 are 330 - 10 = 320 long.
  float length = static_cast<float>(lead + tail + sizes_.Before(count_)) - (count_ > 0 ? spacing : 0);
  Vec2 size = Content->SizeDelta();
  size[axis] = std::max(length, 0.f);
  Content->SetSizeDelta(size);
  for (const Shown& shown : shown_) Place(shown);
  if (offset != began) {
    Vec2 by(0);
    by[axis] = static_cast<float>(offset - began);
    SetOffset(Offset() + by);
    Shifted(by);
  }
}

// Acts when the factory gave nothing for the whole range in view, though rows precede it. It asks
// backwards until a row appears, so the view can end there, and inserts at the front to keep
// `shown_` in order. -1 means that the offset needs no such limit.
int ListView::FindLast() {
  if (shown_.empty() || shown_[0].index == 0) return -1;
  if (std::ranges::any_of(shown_, [](const Shown& shown) { return static_cast<bool>(shown.row); })) return -1;
  for (int index = shown_[0].index - 1; index >= 0; --index) {
    Shown shown{index, RowOf(index)};
    sizes_.Set(index, Step(shown));
    shown_.insert(shown_.begin(), shown);
    if (shown.row) return index;
  }
  return -1;
}

void ListView::Refresh() {
  if (making_ >= 0) return;
  for (Shown& shown : shown_) Free(shown);
  shown_.clear();
  Arrange();
}

void ListView::InitListView(int count, Factory factory) {
  Prepare();
  factory_ = std::move(factory);
  guessed_ = false;
  ClearSnapData();
  // No count equals -1, so `SetCount` does not take its short way out, even if the number of rows
  // is the same as before.
  count_ = -1;
  SetCount(count, true);
}

void ListView::ShowRows(int count, Factory factory) {
  if (!factory_) return InitListView(count, std::move(factory));
  factory_ = std::move(factory);
  // With an equal count `SetCount` would keep the present rows, but the new factory has to fill
  // them again.
  count == count_ ? Refresh() : SetCount(count, false);
}

void ListView::SetCount(int count, bool reset) {
  Prepare();
  if (!factory_)
    factory_ = [](ListView& list, int index) -> engine::Object* {
      engine::Object* row = list.NewItem(list.first_template_);
      if (row) row->Get<ListItem>()->OnUpdateItem(index);
      return row;
    };
  count = std::max(count, 0);
  const int before = std::exchange(count_, count);
  if (reset) ScrollToStart();
  if (count == before) return Arrange();
  if (count < before) EventSystem::Get().PressedHasGone(*Content);  // others may have moved up
  for (Shown& shown : shown_) Free(shown);
  shown_.clear();
  // A reset forgets measured sizes, while otherwise the known ones remain, so the scroll place
  // still fits the same rows.
  if (reset)
    sizes_.Reset(count, guess_);
  else
    sizes_.Resize(count, guess_);
  Arrange();
}

void ListView::Clear() {
  data = {};
  SetCount(0);
}

void ListView::RefreshShownItems() {
  Refresh();
}

void ListView::RefreshItem(int index) {
  // A row that is not shown needs nothing, as it will be made when it comes into view. The loop
  // must end at `Arrange`, which rebuilds the vector it walks.
  for (Shown& shown : shown_) {
    if (shown.index != index || making_ >= 0) continue;
    Free(shown);
    shown.row = RowOf(index);
    return Arrange();
  }
}

void ListView::MoveToItem(int index, float offset) {
  if (count_ == 0) return ScrollToStart();
  index = std::clamp(index, 0, count_ - 1);
  StopMovement();
  snap_target_ = -1;
  // The rows on the way there may have other sizes than expected: look twice.
  for (int i = 0; i < 2; ++i) {
    Vec2 place = Offset();
    place[Axis()] = static_cast<float>(StartOf(index)) - offset;
    SetOffset(place);
    Arrange();
  }
  const Vec2 now = Offset();
  // Near the end the wanted row cannot reach the asked place, so the part outside the scroll range
  // is taken back.
  SetOffset(now - Beyond(now));
  Arrange();
}

int ListView::FirstShownIndex() const {
  const double offset = Offset()[Axis()];
  for (const Shown& shown : shown_)
    if (shown.row && StartOf(shown.index) + sizes_.Get(shown.index) > offset + 0.5) return shown.index;
  return -1;
}

int ListView::ShownCount() const {
  const double offset = Offset()[Axis()], end = offset + ViewSize()[Axis()];
  return static_cast<int>(std::ranges::count_if(shown_, [&](const Shown& shown) {
    const double start = StartOf(shown.index);
    // Half a pixel of tolerance at both ends keeps rows that only touch the edge from being
    // counted.
    return shown.row && start + sizes_.Get(shown.index) > offset + 0.5 && start < end - 0.5;
  }));
}

engine::Object* ListView::ShownItem(int index) const {
  for (const Shown& shown : shown_)
    if (shown.index == index) return shown.row.Get();
  return nullptr;
}

Vec2 ListView::ItemCorner(int index) const {
  Vec2 corner = -Offset();
  // The count itself is allowed as an index and gives the place where the next row would begin.
  if (index >= 0 && index <= count_) corner[Axis()] += static_cast<float>(StartOf(index));
  return corner;
}

float ListView::ItemSize(int index) const {
  return index >= 0 && index < count_ ? std::max(sizes_.Get(index) - spacing, 0.f) : 0;
}

// ---------------------------------------------------------------- motion

float ListView::SnapOffset(int index) const {
  const auto start = static_cast<float>(StartOf(index));
  // Centring puts the middle of the row in the middle of the view: start 300, size 100 and view
  // 400 give 300 - 150 = 150.
  return snap_center ? start + (ItemSize(index) - ViewSize()[Axis()]) * 0.5f : start;
}

void ListView::FindNearest() {
  if (!snap) return;
  const float offset = Offset()[Axis()];
  const Shown* best = nullptr;
  for (const Shown& shown : shown_) {
    if (!shown.row) continue;
    // A tie keeps the earlier row, and the notice below goes out only when the nearest index has
    // changed.
    if (!best || std::abs(SnapOffset(shown.index) - offset) < std::abs(SnapOffset(best->index) - offset))
      best = &shown;
  }
  if (!best || best->index == nearest_) return;
  nearest_ = best->index;
  OnSnapNearestChanged(best->row.Get());
}

void ListView::TellPositions() {
  const int axis = Axis();
  const float view = ViewSize()[axis];
  const double offset = Offset()[axis];
  // Walks a copy, because `OnPosition` may change the list and with it `shown_`.
  for (const Shown& shown : std::vector<Shown>(shown_)) {
    auto* item = shown.row ? shown.row->Get<ListItem>() : nullptr;
    if (!item) continue;
    const float size = ItemSize(shown.index);
    const auto away = static_cast<float>(StartOf(shown.index) - offset) + (size - view) * 0.5f;
    // 0.5 is the middle of the view, 0 and 1 are where the row has just left it. A row of 100 at
    // the start of a view of 400 is 150 before the middle: 0.5 - 150 / 500 = 0.2.
    const float position = std::abs(away) < 0.5f ? 0.5f : 0.5f + away / std::max(view + size, 1.f);
    if (position == item->position_) continue;
    item->position_ = position;
    Guard(Describe(*item), [&] { item->OnPosition(position); });
  }
}

bool ListView::FindRest(Vec2& offset) {
  if (!snap || count_ == 0) return false;
  const int axis = Axis();
  const int target = snap_target_ >= 0 ? snap_target_ : nearest_;
  if (target < 0 || target >= count_) return false;
  // An explicit target holds at any speed; the nearest row takes over only once the motion has
  // slowed to `snap_speed`.
  if (snap_target_ < 0 && std::abs(velocity[axis]) > snap_speed) return false;
  offset[axis] = SnapOffset(target);
  offset -= Beyond(offset);
  return true;
}

void ListView::SetSnapTarget(int index) {
  snap_target_ = count_ > 0 ? std::clamp(index, 0, count_ - 1) : -1;
}

void ListView::ClearSnapData() {
  snap_target_ = nearest_ = -1;
}

void ListView::OnBeginDrag(const PointerEvent& event) {
  // The finger overrules a snap target that was set earlier.
  snap_target_ = -1;
  ScrollView::OnBeginDrag(event);
}

void ListView::LateUpdate() {
  Arrange();  // rows may have changed their sizes
  ScrollView::LateUpdate();
  // Scrolling has moved the view, so rows are made and freed once more before the nearest row and
  // the positions are read from them.
  Arrange();
  FindNearest();
  TellPositions();
}

}  // namespace engine
