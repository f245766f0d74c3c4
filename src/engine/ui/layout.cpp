/*
 * Sizes and places the children of layout objects, and fits rectangles to their content. Enabled
 * workers join one shared pass, which calls `Work` on them for widths first and then for heights,
 * sorted by depth. A group collects its children, mixes what their places depend on into a
 * signature, and arranges them when that differs from the last one for the axis. Wanted sizes
 * travel up through `PreferredSize` and `Preferred`; places and sizes travel down through `Put`.
 * `LayoutNow` does the same work at once for one object and what is below it, whatever the
 * signatures say.
 */
#include "engine/ui/layout.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <memory>

#include "engine/core/object.h"
#include "engine/core/world.h"
#include "engine/ui/image.h"

namespace engine {

DESCRIBED(LayoutElement)
DESCRIBED(LayoutWorker)
DESCRIBED(LayoutGroup)
DESCRIBED(LineLayout)
DESCRIBED(HorizontalLayout)
DESCRIBED(VerticalLayout)
DESCRIBED(GridLayout)
DESCRIBED(ContentSizeFitter)
namespace {

/// All layouts that are awake, parents before children.
class LayoutPass {
 public:
  // The system's lambda owns the pass, and `g_pass` only points at it. When the world lets go of
  // the system, the deleter clears the pointer, so a later call makes a new pass instead of using
  // a dead one.
  static LayoutPass& Get() {
    if (!g_pass) {
      const std::shared_ptr<LayoutPass> made(new LayoutPass, [](LayoutPass* gone) {
        g_pass = nullptr;
        delete gone;
      });
      g_pass = made.get();
      World::Get().AddSystem(Phase::Layout, {}, [made] { made->Run(); });
    }
    return *g_pass;
  }
  // Unlike `Get`, this makes nothing: a worker that is disabled after the pass has gone must not
  // bring it back.
  static LayoutPass* Existing() { return g_pass; }

  void Add(LayoutWorker& worker) {
    int depth = 0;
    for (const Object* above = worker.Object().Parent(); above; above = above->Parent()) ++depth;
    workers_.push_back({&worker, depth});
    sorted_ = false;
  }
  // Only blanks the entry, because `Run` may be walking the vector by index just now. The next
  // `Run` erases the holes.
  void Remove(const LayoutWorker& worker) {
    for (Entry& entry : workers_)
      if (entry.worker == &worker) entry.worker = nullptr;
    holes_ = true;
  }

 private:
  struct Entry {
    LayoutWorker* worker;  // none: it has gone
    int depth;
  };

  void Run() {
    if (holes_) std::erase_if(workers_, [](const Entry& entry) { return !entry.worker; });
    if (!sorted_) std::ranges::sort(workers_, {}, &Entry::depth);
    // Both flags are reset before the work starts, so that workers who come or go during it set
    // them again for the next run.
    holes_ = false;
    sorted_ = true;
    // Heights come second because they may depend on widths, as with wrapped text or the number of
    // columns in a grid. The size is read anew at each step and entries are taken by index, since
    // `Work` may enable further workers and make the vector move.
    for (const int axis : {0, 1})
      for (size_t i = 0; i < workers_.size(); ++i)
        if (workers_[i].worker) workers_[i].worker->Work(axis, false);
  }

  std::vector<Entry> workers_;
  bool sorted_ = true, holes_ = false;
  inline static LayoutPass* g_pass = nullptr;
};

/// Tells whether anything has changed since the last time, all but surely.
class Mix {
 public:
  void Add(uint64_t value) { sum_ = (sum_ ^ value) * 0x9E3779B97F4A7C15ull + (sum_ >> 29); }
  void Add(float value) {
    uint32_t bits;
    std::memcpy(&bits, &value, sizeof(bits));
    Add(uint64_t{bits});
  }
  // Never 0, while `seen_` starts at 0: the first `Work` of a group on an axis therefore always
  // arranges.
  uint64_t Sum() const { return sum_ | 1; }

 private:
  uint64_t sum_ = 0x1234567;
};

/// Somebody who comes back, out of a pool, stands where he likes.
void Add(Mix& mix, const Object& child) {
  // The address goes in as well as the order, so two siblings that change places change the sum.
  mix.Add(reinterpret_cast<uintptr_t>(&child));
  mix.Add(uint64_t{child.Arrivals()});
}

/// Texts that are drawn at double size and half scale take up what they show.
float UnitOf(const Object& object) {
  const Text* text = object.Get<Text>();
  return text ? text->unit : 1;
}

/// Puts the child's edge at `start` from the parent's left or upper edge.
void Put(Object& child, const Object& parent, int axis, float start, float size) {
  const float unit = UnitOf(child);
  // Places are relative to the parent's pivot, with y upwards, while `start` counts from the left
  // or the top. With a parent of 200, a child of 50, both pivots 0.5 and `start` 10, x becomes
  // -100 + 10 + 25 = -65 and y becomes -100 + 200 - 10 - 25 = 65.
  const float from = -parent.Pivot()[axis] * parent.Size()[axis], pivot = child.Pivot()[axis];
  const float place =
      axis == 0 ? from + start + size * pivot : from + parent.Size()[1] - start - size * (1 - pivot);
  Vec2 own = child.Size();
  // `size` is in the parent's measure and the child's own size is in its unit: 100 at unit 0.5 is
  // stored as 200. Differences below a thousandth are not written, so rounding does not cause
  // changes again and again.
  if (std::abs(own[axis] - size / unit) > 1e-3f) {
    own[axis] = size / unit;
    child.SetSize(own);
  }
  Vec3 position = child.LocalPosition();
  if (std::abs(position[axis] - place) < 1e-3f) return;
  position[axis] = place;
  child.SetLocalPosition(position);
}

float SizeOf(const Object& child, int axis) {
  return child.Size()[axis] * UnitOf(child);
}

}  // namespace

void LayoutWorker::OnEnable() {
  LayoutPass::Get().Add(*this);
}

void LayoutWorker::OnDisable() {
  if (LayoutPass* pass = LayoutPass::Existing()) pass->Remove(*this);
}

// A preferred size of 0 or more in a LayoutElement decides at once, raised to the minimum if need
// be. Otherwise the largest wish among text, image and group counts, and again no less than the
// minimum: text of 50 with `min_width` 80 gives 80. Disabled components have no say.
float PreferredSize(const Object& object, int axis) {
  float wanted = 0, least = 0;
  for (const Component* component : object.Components()) {
    if (!component->Enabled()) continue;
    if (auto* element = As<const LayoutElement>(component)) {
      const float given = axis == 0 ? element->preferred_width : element->preferred_height;
      least = std::max(axis == 0 ? element->min_width : element->min_height, 0.f);
      if (given >= 0) return std::max(given, least);
    } else if (auto* text = As<const Text>(component)) {
      wanted = std::max(wanted, axis == 0 ? text->PreferredWidth() : text->PreferredHeight());
    } else if (auto* image = As<const Image>(component)) {
      // A sprite with a border or a tray does not press its own size on the layout.
      if (image->sprite && !image->sprite->tray && image->sprite->border == Vec4(0))
        wanted = std::max(wanted, image->sprite->VisibleSize()[axis]);
    } else if (auto* group = As<const LayoutGroup>(component)) {
      wanted = std::max(wanted, group->Preferred(axis));
    }
  }
  return std::max(wanted, least);
}

// Collects the workers before the first one runs, so that changes they make to the tree do not
// disturb the walk. The references are tested again before use because one worker's work may
// remove another.
void LayoutNow(Object& object) {
  std::vector<Ref<LayoutWorker>> workers;
  object.EachBelow(
      [&](Object& below) {
        for (Component* component : below.Components())
          if (auto* worker = As<LayoutWorker>(component); worker && worker->Enabled())
            workers.push_back(worker);
        return true;
      },
      false);
  for (const int axis : {0, 1})
    for (const Ref<LayoutWorker>& worker : workers)
      if (worker) worker->Work(axis, true);
}

// ---------------------------------------------------------------- groups

const std::vector<Object*>& LayoutGroup::Children() const {
  // The buffer belongs to this group, so measuring children that are groups themselves leaves it
  // alone; calling this again on the same group refills it.
  children_.clear();
  for (engine::Object* child : Object().Children()) {
    if (!child->ActiveSelf() || !child->IsRect() || child->Destroying()) continue;
    const auto* element = child->Get<LayoutElement>();
    if (!element || !element->ignore_layout) children_.push_back(child);
  }
  return children_;
}

float LayoutGroup::Alignment(int axis) const {
  // Relies on the anchors being numbered in rows of three, from left to right and top to bottom.
  // Value 5 gives 5 % 3 = 2, so 1 across, and 5 / 3 = 1, so 0.5 down.
  const int place = static_cast<int>(align_children);
  return static_cast<float>(axis == 0 ? place % 3 : place / 3) * 0.5f;
}

void LayoutGroup::Work(int axis, bool force) {
  const std::vector<engine::Object*>& children = Children();
  const uint64_t now = Signature(axis, children);
  if (now == seen_[axis] && !force) return;
  // The signature is kept for each axis by itself, since the two are arranged in separate rounds.
  seen_[axis] = now;
  Arrange(axis, children);
}

float LineLayout::Preferred(int axis) const {
  float sum = 0, most = 0;
  int count = 0;
  for (const engine::Object* child : Children()) {
    const float size = Controls(axis) ? PreferredSize(*child, axis) : SizeOf(*child, axis);
    sum += size;
    most = std::max(most, size);
    ++count;
  }
  // Along the line sizes add up, with spacing only between children; across it the largest counts.
  // Three children of 50 with spacing 10 and padding 5 on both sides need 10 + 150 + 20 = 180.
  return Padding(axis) +
         (axis == Along() ? sum + spacing * static_cast<float>(std::max(count - 1, 0)) : most);
}

uint64_t LineLayout::Signature(int axis, const std::vector<engine::Object*>& children) const {
  Mix mix;
  mix.Add(Object().Size()[axis]);
  // The leading padding is mixed in besides the sum of both sides: moving 5 from right to left
  // keeps the sum but shifts the children.
  mix.Add(axis == 0 ? padding[0] : padding[1]);
  mix.Add(Padding(axis));
  mix.Add(spacing);
  mix.Add(uint64_t{static_cast<uint64_t>(align_children) << 4 | static_cast<uint64_t>(reversed) << 2 |
                   static_cast<uint64_t>(Controls(axis)) << 1 | static_cast<uint64_t>(Expands(axis))});
  for (const engine::Object* child : children) {
    Add(mix, *child);
    // Takes the same size that `Arrange` will use, so a text that grows deep inside a controlled
    // child moves its siblings too.
    mix.Add(Controls(axis) ? PreferredSize(*child, axis) : SizeOf(*child, axis));
    mix.Add(UnitOf(*child));
  }
  return mix.Sum();
}

void LineLayout::Arrange(int axis, const std::vector<engine::Object*>& children) {
  const float room = Object().Size()[axis] - Padding(axis), start = axis == 0 ? padding[0] : padding[1];
  const bool controls = Controls(axis), expands = Expands(axis);
  // Across the line the children do not affect each other. Expanding fills the room only if the
  // size is controlled as well; a child larger than the room hangs over according to the
  // alignment.
  if (axis != Along()) {
    for (engine::Object* child : children) {
      float size = controls ? PreferredSize(*child, axis) : SizeOf(*child, axis);
      if (controls && expands) size = room;
      Put(*child, Object(), axis, start + (room - size) * Alignment(axis), size);
    }
    return;
  }

  std::vector<float> sizes, shares;
  float sum = spacing * static_cast<float>(std::max<int>(static_cast<int>(children.size()) - 1, 0)), all = 0;
  for (engine::Object* child : children) {
    const auto* element = child->Get<LayoutElement>();
    float share = element ? (axis == 0 ? element->flexible_width : element->flexible_height) : -1;
    // A negative share means that none was given; then `expands` decides between an equal part and
    // nothing.
    if (share < 0) share = expands ? 1 : 0;
    sizes.push_back(controls ? PreferredSize(*child, axis) : SizeOf(*child, axis));
    shares.push_back(share);
    sum += sizes.back();
    all += share;
  }
  const float left = room - sum;
  if (left < 0 && controls) {  // too narrow: everybody gives, down to what he needs at least
    std::vector<float> least;
    float needed = 0, given = 0;
    for (size_t i = 0; i < children.size(); ++i) {
      const auto* element = children[i]->Get<LayoutElement>();
      const float wanted = element ? (axis == 0 ? element->min_width : element->min_height) : 0;
      // The minimum is capped at the wanted size, so that giving way never makes a child larger.
      least.push_back(std::clamp(wanted, 0.f, sizes[i]));
      needed += least[i];
      given += sizes[i];
    }
    const float spare = given - needed;
    // The part above the minimum shrinks by one factor for all. Wishes of 80 and 60 with minimums
    // 40 and 20 in a room of 100: `left` is -40, `spare` 80, `kept` 0.5, and the sizes become 60
    // and 40. If even the minimums do not fit, `kept` is 0 and the line runs over.
    const float kept = spare > 0 ? std::max(spare + left, 0.f) / spare : 0;
    for (size_t i = 0; i < sizes.size(); ++i) sizes[i] = least[i] + (sizes[i] - least[i]) * kept;
  }
  const bool spreads = left > 0 && all > 0;
  // Shared-out room leaves nothing to align, and after shrinking `left` is still the old negative
  // value, so both begin at the edge. Children that are not controlled and too long are still
  // aligned, and overhang both ends when centred.
  float at = start + (spreads ? 0 : (left < 0 && controls ? 0 : left * Alignment(axis)));
  for (size_t i = 0; i < children.size(); ++i) {
    const size_t which = reversed ? children.size() - 1 - i : i;
    // With 60 left and shares 1 and 2, the slots grow by 20 and 40. A child whose size is not
    // controlled keeps it and is aligned within its slot.
    const float slot = sizes[which] + (spreads ? left * shares[which] / all : 0);
    const float size = controls ? slot : sizes[which];
    Put(*children[which], Object(), axis, at + (slot - size) * Alignment(axis), size);
    at += slot + spacing;
  }
}

void GridLayout::Shape(int count, int& across, int& down) const {
  // Counts as at least one child, so neither dimension is 0 when the grid is empty. Fixed columns
  // win over fixed rows, and the other number is rounded up: 7 children in 3 columns need (7 + 2)
  // / 3 = 3 rows.
  count = std::max(count, 1);
  if (columns > 0) {
    across = columns;
    down = (count + columns - 1) / columns;
  } else if (rows > 0) {
    down = rows;
    across = (count + rows - 1) / rows;
  } else {
    const float room = Object().Size().x - Padding(0);
    // One gap is added to the room because the last cell has none after it: 320 wide with cells of
    // 100 and gaps of 10 gives 330 / 110 = 3. The small addend keeps rounding from costing a
    // column.
    across = std::max(1, static_cast<int>((room + gap.x + 0.001f) / std::max(cell.x + gap.x, 1.f)));
    down = (count + across - 1) / across;
  }
}

float GridLayout::Preferred(int axis) const {
  int shape[2];
  const int count = static_cast<int>(Children().size());
  Shape(count, shape[0], shape[1]);
  // With nothing fixed the wanted width is that of one single row, because the columns that fit
  // depend on the very width being asked for. The height uses the rows that result from the
  // present width.
  const auto cells = static_cast<float>(axis == 0 && columns == 0 && rows == 0 ? count : shape[axis]);
  return Padding(axis) + std::max(cells * (cell[axis] + gap[axis]) - gap[axis], 0.f);
}

uint64_t GridLayout::Signature(int axis, const std::vector<engine::Object*>& children) const {
  Mix mix;
  // Both dimensions count for either axis: a new width can change the number of rows, and with it
  // the vertical places.
  mix.Add(Object().Size().x);
  mix.Add(Object().Size().y);
  for (int i = 0; i < 4; ++i) mix.Add(padding[i]);
  for (const float value : {cell.x, cell.y, gap.x, gap.y}) mix.Add(value);
  mix.Add(uint64_t{static_cast<uint64_t>(align_children) << 2 | static_cast<uint64_t>(aligns_last_row) << 1 |
                   static_cast<uint64_t>(by_column)});
  mix.Add(static_cast<uint64_t>(columns) << 32 | static_cast<uint64_t>(rows));
  for (const engine::Object* child : children) Add(mix, *child);
  return mix.Sum();
}

void GridLayout::Arrange(int axis, const std::vector<engine::Object*>& children) {
  int shape[2];
  Shape(static_cast<int>(children.size()), shape[0], shape[1]);
  // Aligns the cells in use and not the empty columns: filled row by row, 2 children in 4 columns
  // are centred as a block of 2.
  const int used = by_column
                       ? shape[axis]
                       : std::min(shape[axis], axis == 0 ? static_cast<int>(children.size()) : shape[1]);
  const float step = cell[axis] + gap[axis];
  const float room = Object().Size()[axis] - Padding(axis) - (static_cast<float>(used) * step - gap[axis]);
  const float start = (axis == 0 ? padding[0] : padding[1]) + room * Alignment(axis);
  const int count = static_cast<int>(children.size());
  // From this index on the children stand in a short last row. With 7 children in 3 columns it is
  // 6, and centring indents by (3 - 1) * 0.5 = 1 step. A lone row gets no indent, since `used` has
  // already narrowed it.
  const int last = aligns_last_row && !by_column && axis == 0 ? count - count % shape[0] : count;
  const float indent =
      count > shape[0] ? static_cast<float>(shape[0] - count % shape[0]) * step * Alignment(0) : 0;
  for (size_t i = 0; i < children.size(); ++i) {
    const int index = static_cast<int>(i);
    const int place = by_column ? (axis == 0 ? index / shape[1] : index % shape[1])
                                : (axis == 0 ? index % shape[0] : index / shape[0]);
    Put(*children[i], Object(), axis, start + static_cast<float>(place) * step + (index < last ? 0 : indent),
        cell[axis]);
  }
}

// Needs neither signature nor `force`, as it compares the wanted size with the actual one. The
// wish is in the parent's measure and is divided by the unit before it is stored.
void ContentSizeFitter::Work(int axis, bool) {
  if (!(axis == 0 ? fit_width : fit_height)) return;
  const float unit = UnitOf(Object());
  const float wanted = PreferredSize(Object(), axis) / unit;
  Vec2 size = Object().Size();
  if (std::abs(size[axis] - wanted) < 1e-3f) return;
  size[axis] = wanted;
  Object().SetSize(size);
}

}  // namespace engine
