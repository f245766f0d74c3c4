#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/graphics/sprite.h"

namespace engine {

/// Hands out rectangles of one large area: rows of like heights, filled from left to right. Freed places are
/// used again.
class ShelfPacker {
 public:
  ShelfPacker(int width, int height) : width_(width), height_(height) {}
  struct Place {
    int x = 0, y = 0;
  };
  std::optional<Place> Take(int width, int height);
  void Free(Place place);
  void Clear() { shelves_.clear(); }

 private:
  struct Gap {
    int x, width;
    bool used;
  };
  struct Shelf {
    int y, height;
    std::vector<Gap> gaps;  // from left to right, without holes
    bool Empty() const { return gaps.size() == 1 && !gaps[0].used; }
  };
  static std::optional<int> TakeFrom(Shelf& shelf, int width);
  int width_, height_;
  std::vector<Shelf> shelves_;  // from top to bottom, without holes
};

/// The large textures in which letters and small pictures lie side by side, so that they can be drawn
/// together. Knows nothing of the graphics device: the renderer copies what has been added.
class Atlas {
 public:
  /// Around each picture: a copy of its edge, then transparent lines. Slanted pictures show what lies up to a
  /// pixel and a quarter outside, which is three of their own when they are drawn small.
  static constexpr int kMargin = 2, kWideMargin = 5;

  /// A picture's place; it is free again when the last copy of the pointer goes.
  struct Spot {
    TexturePtr page;
    Vec2 from;  // its upper left pixel
    ShelfPacker::Place place;
  };
  using SpotPtr = std::shared_ptr<const Spot>;

  static Atlas& Get();

  /// `pixels`: premultiplied RGBA, first row on top.
  SpotPtr Add(int width, int height, std::span<const uint8_t> pixels, int margin = kMargin);

  /// What the renderer has still to copy.
  struct Upload {
    Texture* page;
    int x, y, width, height;
    std::vector<uint8_t> pixels;
  };
  std::vector<Upload> TakeUploads();
  size_t PageCount() const { return pages_.size(); }
  /// Pixels of a page from edge to edge.
  int Side() const { return side_; }

  /// Forgets every place: the device is new, or most of what is here is no longer shown. Whoever remembers
  /// places compares the count of these events and adds its pictures again.
  void Reset();
  uint32_t Resets() const { return resets_; }

 private:
  struct Page {
    TexturePtr texture;
    ShelfPacker packer;
  };
  std::vector<std::shared_ptr<Page>> pages_;
  std::vector<Upload> uploads_;
  uint32_t resets_ = 1;
  int side_ = 2048;
};

/// Half as wide and high, each pixel the mean of four.
std::vector<uint8_t> HalfSize(std::span<const uint8_t> pixels, int width, int height);

}  // namespace engine
