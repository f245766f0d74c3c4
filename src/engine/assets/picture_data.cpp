#include "engine/assets/picture_data.h"

#include <zstd.h>

#include <algorithm>
#include <cmath>
#include <cstring>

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

/// The pixels of the chosen scale among those that follow the description.
struct Block {
  std::size_t from = 0, packed_size = 0;
};

std::optional<PictureData> Describe(std::string_view& bytes, float scale, Block& block) {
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

  std::vector<StoredScale> stored(header.scale_count);
  for (StoredScale& each : stored) {
    if (!Take(bytes, each)) return std::nullopt;
  }
  if (stored.empty()) return std::nullopt;
  constexpr float kNear = 0.97f;  // nobody sees so little softness, but larger ones take twice the room
  auto chosen =
      std::ranges::find_if(stored, [&](const StoredScale& each) { return each.scale >= scale * kNear; });
  if (chosen == stored.end()) --chosen;
  for (auto before = stored.begin(); before != chosen; ++before) block.from += before->packed_size;
  block.packed_size = chosen->packed_size;

  const std::size_t size = std::size_t{4} * chosen->pixel_width * chosen->pixel_height;
  if (size == 0 || std::max(chosen->pixel_width, chosen->pixel_height) > kLargestSide ||
      size / kLargestRatio > chosen->packed_size) {
    return std::nullopt;
  }
  picture.scale = chosen->scale;
  picture.pixel_width = chosen->pixel_width;
  picture.pixel_height = chosen->pixel_height;
  return picture;
}

}  // namespace

std::optional<PictureData> DescribePicture(std::string_view start, float scale) {
  Block ignored;
  return Describe(start, scale, ignored);
}

std::optional<PictureData> DecodePicture(std::string_view bytes, float scale) {
  Block ignored;
  std::string_view rest = bytes;
  std::optional<PictureData> picture = Describe(rest, scale, ignored);
  if (!picture || picture->tray) return picture;
  picture->pixels = UnpackPixels(PackedPixels(bytes, scale), picture->pixel_width, picture->pixel_height);
  return picture->pixels.empty() ? std::nullopt : std::move(picture);
}

std::string_view PackedPixels(std::string_view bytes, float scale) {
  Block block;
  const std::optional<PictureData> picture = Describe(bytes, scale, block);
  if (!picture || picture->tray || block.from > bytes.size() || block.packed_size > bytes.size() - block.from)
    return {};
  return bytes.substr(block.from, block.packed_size);
}

std::vector<std::uint8_t> UnpackPixels(std::string_view packed, int width, int height) {
  Paper paper;
  if (!Take(packed, paper)) return {};
  std::vector<std::uint8_t> pixels(std::size_t{4} * width * height);
  if (ZSTD_decompress(pixels.data(), pixels.size(), packed.data(), packed.size()) != pixels.size()) return {};
  GivePaper(pixels, width, height, paper);
  return pixels;
}

}  // namespace engine
