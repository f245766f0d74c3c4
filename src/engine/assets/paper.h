#pragma once

#include <cstdint>
#include <vector>

namespace engine {

/// What flat colours need to look like card under a lamp. It is added when pixels are unpacked: grain does
/// not pack.
enum class Paper : std::uint8_t {
  None,
  Grain,  // fibres, and an edge that catches light
  Lamp,   // also light that falls from above on the left, for people
  Stage,  // also light in the middle, for what stands behind everything
  Count
};

/// Premultiplied pixels, four bytes each.
void GivePaper(std::vector<std::uint8_t>& pixels, int width, int height, Paper paper);

}  // namespace engine
