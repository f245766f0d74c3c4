#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/tray_shape.h"

namespace engine {

/// Distances from the four edges of a picture, in design pixels.
struct Edges {
  float left = 0, top = 0, right = 0, bottom = 0;
  bool operator==(const Edges&) const = default;
};

/// A picture's pixels at one size, still packed.
struct PackedCopy {
  int width = 0, height = 0;
  std::string pixels;
};

/// A picture as a bundle holds it, decoded at one of its scales.
struct PictureData {
  float width = 0, height = 0;  // design pixels, whatever the scale
  Edges margins;                // what a nine-slice keeps unstretched; all zero: stretched as a whole
  Edges inset;                  // from the edges to the visible shape: room for shadow and outline

  float scale = 1;                        // pixels to one design pixel
  int pixel_width = 0, pixel_height = 0;  // both 0 for a tray
  std::vector<std::uint8_t> pixels;       // red, green, blue, alpha; premultiplied; top row first
  /// At this scale, then larger ones for places in which the picture is shown larger than usual; large
  /// pictures have none of these. Never empty but for a tray.
  std::vector<PackedCopy> copies;

  /// Set for panels, buttons, rows and fields: drawn by TrayShape at any size instead of from pixels.
  std::optional<TrayStyle> tray;
};

/// Unpacked; empty when they are not that many.
std::vector<std::uint8_t> UnpackPixels(const PackedCopy& copy);

/// What the first `kPictureStart` bytes of a picture entry tell: all but the pixels, also of its copies.
constexpr std::size_t kPictureStart = 256;
std::optional<PictureData> DescribePicture(std::string_view start, float scale);

/// Decodes a picture entry of a bundle at the smallest stored scale that reaches `scale`, or else the largest
/// one. Nothing when the bytes are no picture or disagree with the sizes they state.
std::optional<PictureData> DecodePicture(std::string_view bytes, float scale);

}  // namespace engine
