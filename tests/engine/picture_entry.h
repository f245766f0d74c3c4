#pragma once

#include <zstd.h>

#include <cstdint>
#include <cstring>
#include <string>
#include <vector>

#include "engine/assets/picture_format.h"

namespace engine {

struct PlainCopy {
  float scale;
  uint32_t color;  // its four bytes are red, green, blue and alpha from the lowest on
};

/// A square picture as a bundle holds it, each copy of one colour.
inline std::string PictureEntry(int side, const std::vector<PlainCopy>& copies) {
  PictureHeader header;
  header.scale_count = static_cast<uint16_t>(copies.size());
  header.width = header.height = static_cast<float>(side);
  std::string entry(reinterpret_cast<const char*>(&header), sizeof header), all;
  for (const auto& [scale, color] : copies) {
    const auto pixels = static_cast<uint16_t>(static_cast<float>(side) * scale);
    const std::vector<uint32_t> plain(size_t{1} * pixels * pixels, color);
    std::string packed(ZSTD_compressBound(plain.size() * 4), '\0');
    packed.resize(ZSTD_compress(packed.data(), packed.size(), plain.data(), plain.size() * 4, 1));
    packed.insert(0, 1, '\0');  // no paper
    const StoredScale stored{scale, pixels, pixels, static_cast<uint32_t>(packed.size())};
    entry.append(reinterpret_cast<const char*>(&stored), sizeof stored);
    all += packed;
  }
  return entry + all;
}

}  // namespace engine
