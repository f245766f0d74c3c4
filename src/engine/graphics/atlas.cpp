/*
 * Packs small pictures into large shared textures and queues their pixels for the renderer.
 * Atlas::Add tries the packer of one page after another, opens a new page when none has room, and
 * records an upload that waits for TakeUploads. The pointer it returns gives the place back when
 * its last copy goes. The packer splits shelves and gaps on taking and joins free neighbours on
 * freeing.
 */
#include "engine/graphics/atlas.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "engine/graphics/canvas.h"

namespace engine {

// Takes the first free gap that is wide enough. A wider one is split: 100 from a gap of 2048 at 0
// leaves a free gap of 1948 at 100.
std::optional<int> ShelfPacker::TakeFrom(Shelf& shelf, int width) {
  for (size_t i = 0; i < shelf.gaps.size(); ++i) {
    Gap& gap = shelf.gaps[i];
    if (gap.used || gap.width < width) continue;
    // Read before the insertion below, which may move the gaps and leave the reference dangling.
    const int x = gap.x;
    if (gap.width > width) {
      const Gap rest{gap.x + width, gap.width - width, false};
      gap.width = width;
      gap.used = true;
      shelf.gaps.insert(shelf.gaps.begin() + static_cast<std::ptrdiff_t>(i) + 1, rest);
    } else {
      gap.used = true;
    }
    return x;
  }
  return std::nullopt;
}

std::optional<ShelfPacker::Place> ShelfPacker::Take(int width, int height) {
  if (width > width_ || height > height_) return std::nullopt;
  // Rows of a few heights waste a little of each and can be used again by many.
  const int step = height <= 32 ? 4 : height <= 128 ? 16 : 64;
  // Rounds up to the step: 21 becomes 24, 40 becomes 48 and 130 becomes 192, but not beyond the
  // area.
  const int wanted = std::min((height + step - 1) / step * step, height_);
  // A shelf in use may be higher than wanted by half, at least 8: for 24, shelves up to 36 are
  // accepted.
  const int waste = std::max(wanted / 2, 8);
  Shelf* empty = nullptr;
  for (Shelf& shelf : shelves_) {
    if (shelf.height < height) continue;
    if (shelf.Empty()) {
      // Empty shelves are a second choice, and the lowest that fits is remembered.
      if (!empty || shelf.height < empty->height) empty = &shelf;
      continue;
    }
    if (shelf.height > wanted + waste) continue;
    if (const auto x = TakeFrom(shelf, width)) return Place{*x, shelf.y};
  }
  if (!empty) {
    const int top = shelves_.empty() ? 0 : shelves_.back().y + shelves_.back().height;
    if (top + height > height_) return std::nullopt;
    // The last shelf may be lower than wanted: with 42 lines left, a height of 40 gets 42 instead
    // of 48.
    shelves_.push_back({top, std::min(wanted, height_ - top), {{0, width_, false}}});
    empty = &shelves_.back();
  } else if (empty->height > wanted) {
    const int spare = empty->height - wanted, y = empty->y;
    empty->height = wanted;
    const auto at = shelves_.begin() + (empty - shelves_.data()) + 1;
    // Inserting may move the shelves, so the pointer is taken again from the new one, just before
    // which the cut shelf lies.
    empty = &*shelves_.insert(at, {y + wanted, spare, {{0, width_, false}}}) - 1;
  }
  // The shelf is one free gap over the full width here, and the width was checked at the top, so
  // TakeFrom finds a place.
  return Place{*TakeFrom(*empty, width), empty->y};
}

void ShelfPacker::Free(Place place) {
  const auto shelf = std::ranges::find(shelves_, place.y, &Shelf::y);
  if (shelf == shelves_.end()) return;
  auto& gaps = shelf->gaps;
  const auto gap = std::ranges::find(gaps, place.x, &Gap::x);
  if (gap == gaps.end()) return;
  gap->used = false;
  const auto join = [](auto& list, size_t i, auto both) {  // with the next one
    if (i + 1 >= list.size() || !both(list[i], list[i + 1])) return false;
    list.erase(list.begin() + static_cast<std::ptrdiff_t>(i) + 1);
    return true;
  };
  const auto free_both = [](Gap& a, const Gap& b) {
    if (a.used || b.used) return false;
    a.width += b.width;
    return true;
  };
  auto i = static_cast<size_t>(gap - gaps.begin());
  // The next gap is joined first, which leaves index i valid for joining with the one before. Free
  // gaps never lie side by side beforehand, so these two joins are enough; the same goes for empty
  // shelves below.
  join(gaps, i, free_both);
  if (i > 0) join(gaps, i - 1, free_both);
  if (!shelf->Empty()) return;
  const auto empty_both = [](Shelf& a, const Shelf& b) {
    if (!a.Empty() || !b.Empty()) return false;
    a.height += b.height;
    return true;
  };
  i = static_cast<size_t>(shelf - shelves_.begin());
  join(shelves_, i, empty_both);
  if (i > 0) join(shelves_, i - 1, empty_both);
}

Atlas& Atlas::Get() {
  static Atlas atlas;
  return atlas;
}

Atlas::SpotPtr Atlas::Add(int width, int height, std::span<const uint8_t> pixels, int margin) {
  const int wide = width + 2 * margin, high = height + 2 * margin;
  // A picture must fit on one page with its margins and bring all its pixels, or the result is
  // null.
  if (width <= 0 || height <= 0 || wide > side_ || high > side_ || pixels.size() < size_t{4} * width * height)
    return nullptr;
  std::shared_ptr<Page> page;
  std::optional<ShelfPacker::Place> place;
  for (const auto& each : pages_) {
    if ((place = each->packer.Take(wide, high))) {
      page = each;
      break;
    }
  }
  if (!page) {
    page = std::make_shared<Page>(std::make_shared<Texture>(), ShelfPacker(side_, side_));
    page->texture->name = "atlas";
    page->texture->width = page->texture->height = side_;
    place = page->packer.Take(wide, high);
    pages_.push_back(page);
  }

  Upload upload{page->texture.get(), place->x, place->y, wide, high, {}};
  // The new bytes are zero, so the margin beyond the copied edge stays transparent.
  upload.pixels.resize(size_t{4} * wide * high);
  const size_t row = size_t{4} * width;
  // Runs one line past the top and bottom, where clamp repeats the first and last row. The edge
  // copy writes one pixel outside the picture, so the margin must be at least 1.
  for (int y = -1; y <= height; ++y) {
    const uint8_t* from = pixels.data() + row * std::clamp(y, 0, height - 1);
    uint8_t* to = upload.pixels.data() + size_t{4} * (wide * (y + margin) + margin);
    std::memcpy(to - 4, from, 4);
    std::memcpy(to, from, row);
    std::memcpy(to + row, from + row - 4, 4);
  }
  // Uploads have to be copied in this order: if a place is freed and taken again before then, the
  // later picture must win.
  uploads_.push_back(std::move(upload));

  const Vec2 from(place->x + margin, place->y + margin);
  // The deleter holds the page, so its packer is still there for Free after Reset has dropped the
  // page.
  return {new Spot{page->texture, from, *place}, [page](const Spot* spot) {
            page->packer.Free(spot->place);
            delete spot;
          }};
}

std::vector<Atlas::Upload> Atlas::TakeUploads() {
  return std::exchange(uploads_, {});
}

void Atlas::Reset() {
  for (const auto& page : pages_) page->texture->on_device = nullptr;  // hidden texts hold on to their pages
  pages_.clear();
  // Uploads point at textures without owning them, so they go together with the pages.
  uploads_.clear();
  ++resets_;
  side_ = DesignScale() > 1.4f ? 4096 : 2048;  // sharper screens show larger pictures
}

// Needs a width and height of at least 1. Odd sizes round down: from 5 columns come 2, and the
// last is left out. A single row or column is read twice.
std::vector<uint8_t> HalfSize(std::span<const uint8_t> pixels, int width, int height) {
  const int wide = std::max(width / 2, 1), high = std::max(height / 2, 1);
  std::vector<uint8_t> half(size_t{4} * wide * high);
  const auto at = [&](int x, int y) {
    return pixels.data() + size_t{4} * (size_t{1} * std::min(y, height - 1) * width + std::min(x, width - 1));
  };
  for (int y = 0; y < high; ++y) {
    for (int x = 0; x < wide; ++x) {
      const uint8_t* corners[4] = {at(2 * x, 2 * y), at(2 * x + 1, 2 * y), at(2 * x, 2 * y + 1),
                                   at(2 * x + 1, 2 * y + 1)};
      for (int part = 0; part < 4; ++part) {
        const int sum = corners[0][part] + corners[1][part] + corners[2][part] + corners[3][part];
        // Adding 2 rounds to the nearest: a sum of 2 gives 1, a sum of 1 gives 0, and four times
        // 255 stays 255.
        half[size_t{4} * (size_t{1} * y * wide + x) + part] = static_cast<uint8_t>((sum + 2) / 4);
      }
    }
  }
  return half;
}

}  // namespace engine
