/*
 * Reads a picture's description, chooses among its stored scales and unpacks the pixels.
 * DescribePicture checks the numbers and copies out the packed data; it also works on the mere
 * start of a picture, and then leaves copies empty whose data is not there. DecodePicture builds
 * on it but insists on all the data, and unpacks the first copy, which is the chosen scale. A tray
 * is numbers alone and has no pixels to unpack.
 */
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
constexpr int kLargestCopy = 768;  // for large places: of things and people, not of what fills a screen
constexpr std::size_t kLargestRatio = 1 << 15;  // of a zstd frame: unpacked to packed

template <typename T>
bool Take(std::string_view& bytes, T& value) {
  // On failure neither the value nor the view changes. memcpy is used because the bytes may lie at
  // any alignment.
  if (bytes.size() < sizeof(T)) return false;
  std::memcpy(&value, bytes.data(), sizeof(T));
  bytes.remove_prefix(sizeof(T));
  return true;
}

}  // namespace

std::optional<PictureData> DescribePicture(std::string_view bytes, float scale) {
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
      // After the first failure nothing more is taken, as && stops there.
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
  // The first that is large enough: for a wanted scale of 2, stored scales of 1, 1.95 and 4 give
  // 1.95. If none is, the last one serves.
  auto chosen =
      std::ranges::find_if(stored, [&](const StoredScale& each) { return each.scale >= scale * kNear; });
  if (chosen == stored.end()) --chosen;
  picture.scale = chosen->scale;
  picture.pixel_width = chosen->pixel_width;
  picture.pixel_height = chosen->pixel_height;

  std::size_t from = 0;  // the pixels of each follow those of the one before
  for (auto each = stored.begin(); each != stored.end(); from += each++->packed_size) {
    const int side = std::max(each->pixel_width, each->pixel_height);
    // Skipped copies still move `from` on, in the loop's own step: with packed sizes of 100, 300
    // and 900, the second starts at 100. The chosen one is kept at any size up to kLargestSide, so
    // it comes first in copies.
    if (each < chosen || (each > chosen && side > kLargestCopy)) continue;
    const std::size_t size = std::size_t{4} * each->pixel_width * each->pixel_height;
    // Refuses sizes that the packed data could hardly fill, before memory is taken for them: 1024
    // by 1024 pixels are 4 MiB and need at least 128 packed bytes.
    if (size == 0 || side > kLargestSide || size / kLargestRatio > each->packed_size) return std::nullopt;
    // Testing `from` first keeps the subtraction from wrapping below zero.
    const bool is_there = from <= bytes.size() && each->packed_size <= bytes.size() - from;
    picture.copies.push_back({each->pixel_width, each->pixel_height,
                              std::string(is_there ? bytes.substr(from, each->packed_size) : "")});
  }
  return picture;
}

std::optional<PictureData> DecodePicture(std::string_view bytes, float scale) {
  std::optional<PictureData> picture = DescribePicture(bytes, scale);
  if (!picture || picture->tray) return picture;
  // The last copy lies furthest back, so when it is there, those before it are too.
  if (picture->copies.back().pixels.empty()) return std::nullopt;  // it ends early
  picture->pixels = UnpackPixels(picture->copies.front());
  return picture->pixels.empty() ? std::nullopt : std::move(picture);
}

std::vector<std::uint8_t> UnpackPixels(const PackedCopy& copy) {
  std::string_view packed = copy.pixels;
  Paper paper;
  if (!Take(packed, paper)) return {};
  std::vector<std::uint8_t> pixels(std::size_t{4} * copy.width * copy.height);
  // zstd reports errors as very large sizes, so this one comparison catches a failure as well as a
  // frame that is too short.
  if (ZSTD_decompress(pixels.data(), pixels.size(), packed.data(), packed.size()) != pixels.size()) return {};
  GivePaper(pixels, copy.width, copy.height, paper);
  return pixels;
}

}  // namespace engine
