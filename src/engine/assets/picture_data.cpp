#include "engine/assets/picture_data.h"

#include <zstd.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <utility>
#include <vector>

#include "engine/assets/paper.h"
#include "engine/assets/picture_format.h"

namespace engine {
namespace {

constexpr int kLargestSide = 8192;
constexpr std::size_t kLargestRatio = 1 << 15;  // of a zstd frame: unpacked to packed

template <typename T>
bool Take(std::string_view& bytes, T& value) {
  if (bytes.size() < sizeof(T)) return false;
  std::memcpy(&value, bytes.data(), sizeof(T));
  bytes.remove_prefix(sizeof(T));
  return true;
}

/// Copies for large places: of things and people, not of what fills a screen.
constexpr int kLargestCopy = 768;

/// One of the stored sizes, and where its pixels begin behind the description.
struct Block {
  std::size_t from = 0;
  StoredScale stored;
};

/// `copies`: the size that fits the scale, then the larger ones.
std::optional<PictureData> Describe(std::string_view& bytes, float scale, std::vector<Block>& copies) {
  PictureHeader header;
  if (!Take(bytes, header) || header.mark != kPictureMark) return std::nullopt;
  const Edges &margins = header.margins, &inset = header.inset;
  for (const float length : {header.width, header.height, margins.left, margins.top, margins.right,
                             margins.bottom, inset.left, inset.top, inset.right, inset.bottom})
    if (!(length >= 0 && length <= kLargestSide)) return std::nullopt;
  PictureData picture{header.width, header.height, margins, inset};
  if (header.is_tray) {
    TrayStyle& tray = picture.tray.emplace();
    tray.sunk = header.is_sunk != 0;
    bool whole = true;
    EachNumber(tray, [&](float& number) {
      whole = whole && Take(bytes, number) && std::abs(number) <= kLargestSide;
    });
    return whole ? std::optional(std::move(picture)) : std::nullopt;
  }

  std::vector<Block> stored(header.scale_count);
  std::size_t from = 0;
  for (Block& each : stored) {
    if (!Take(bytes, each.stored)) return std::nullopt;
    each.from = std::exchange(from, from + each.stored.packed_size);
  }
  if (stored.empty()) return std::nullopt;
  constexpr float kNear = 0.97f;  // nobody sees so little softness, but larger ones take twice the room
  auto chosen =
      std::ranges::find_if(stored, [&](const Block& each) { return each.stored.scale >= scale * kNear; });
  if (chosen == stored.end()) --chosen;
  for (; chosen != stored.end(); ++chosen) {
    const StoredScale& copy = chosen->stored;
    const int side = std::max(copy.pixel_width, copy.pixel_height);
    if (!copies.empty() && side > kLargestCopy) break;
    const std::size_t size = std::size_t{4} * copy.pixel_width * copy.pixel_height;
    if (size == 0 || side > kLargestSide || size / kLargestRatio > copy.packed_size) return std::nullopt;
    copies.push_back(*chosen);
  }
  const StoredScale &usual = copies.front().stored, &largest = copies.back().stored;
  picture.scale = usual.scale;
  picture.pixel_width = usual.pixel_width;
  picture.pixel_height = usual.pixel_height;
  picture.largest_width = largest.pixel_width;
  picture.largest_height = largest.pixel_height;
  return picture;
}

}  // namespace

std::optional<PictureData> DescribePicture(std::string_view start, float scale) {
  std::vector<Block> ignored;
  return Describe(start, scale, ignored);
}

std::optional<PictureData> DecodePicture(std::string_view bytes, float scale) {
  std::vector<Block> ignored;
  std::string_view rest = bytes;
  std::optional<PictureData> picture = Describe(rest, scale, ignored);
  if (!picture || picture->tray) return picture;
  const std::vector<PackedCopy> copies = PackedCopies(bytes, scale);
  if (!copies.empty()) picture->pixels = UnpackPixels(copies.front());
  return picture->pixels.empty() ? std::nullopt : std::move(picture);
}

std::vector<PackedCopy> PackedCopies(std::string_view bytes, float scale) {
  std::vector<Block> blocks;
  std::vector<PackedCopy> copies;
  if (!Describe(bytes, scale, blocks)) return copies;
  for (const auto& [from, stored] : blocks) {
    if (from > bytes.size() || stored.packed_size > bytes.size() - from) return {};
    copies.push_back(
        {stored.pixel_width, stored.pixel_height, std::string(bytes.substr(from, stored.packed_size))});
  }
  return copies;
}

std::vector<std::uint8_t> UnpackPixels(const PackedCopy& copy) {
  std::string_view packed = copy.pixels;
  Paper paper;
  if (!Take(packed, paper)) return {};
  std::vector<std::uint8_t> pixels(std::size_t{4} * copy.width * copy.height);
  if (ZSTD_decompress(pixels.data(), pixels.size(), packed.data(), packed.size()) != pixels.size()) return {};
  GivePaper(pixels, copy.width, copy.height, paper);
  return pixels;
}

}  // namespace engine
