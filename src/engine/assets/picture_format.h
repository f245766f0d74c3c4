#pragma once

#include <cstdint>

#include "engine/assets/picture_data.h"

namespace engine {

// A picture entry: PictureHeader, then one StoredScale for each stored scale, smallest first, then their
// pixels, each as its Paper and one zstd frame. A tray has no scales; the numbers of its style follow the
// header.

constexpr std::uint32_t kPictureMark = 0x31434950;  // "PIC1"

struct PictureHeader {
  std::uint32_t mark = kPictureMark;
  std::uint16_t scale_count = 0;
  std::uint8_t is_tray = 0;
  std::uint8_t is_sunk = 0;  // trays only
  float width = 0, height = 0;
  Edges margins, inset;
};

struct StoredScale {
  float scale = 1;
  std::uint16_t pixel_width = 0, pixel_height = 0;
  std::uint32_t packed_size = 0;
};

/// Calls `each` with every number of a tray's style (const or not), in the order of the file.
template <typename Style, typename Each>
void EachNumber(Style& style, Each each) {
  for (auto* colour : {&style.colour, &style.line, &style.glow}) {
    for (int i = 0; i < 4; ++i) each((*colour)[i]);
  }
  for (auto* length :
       {&style.cut, &style.rim, &style.shadow, &style.drop, &style.line_inset, &style.line_width}) {
    each(*length);
  }
}

}  // namespace engine
