/*
 * Turns the XML text of a drawing into the bytes of one picture entry. MakePicture reads the root
 * element first; a tray goes to MakeTray, which stores style numbers instead of pixels. For other
 * drawings SDL_image draws the SVG once at the largest scale, Shrink averages that down for the
 * smaller ones, and Packed compresses each. The entry then holds the header, one index record per
 * scale and the packed pixels, both in the same ascending order.
 */
#include "picture_maker.h"

#include <SDL_image.h>
#include <zstd.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <memory>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>
#include <vector>

#include "engine/assets/paper.h"
#include "engine/assets/picture_format.h"

namespace pack {
namespace {

using engine::Edges;

/// Premultiplied pixels.
struct Pixels {
  int width, height;
  std::vector<std::uint8_t> bytes;
};

// Copies the value as it lies in memory, byte order and padding included, so T must be a plain
// type and the reader must use the same layout.
template <typename T>
void Append(std::string& bytes, const T& value) {
  bytes.append(reinterpret_cast<const char*>(&value), sizeof(T));
}

// Stops at the first word that is no number: "1 2 x 3" gives 1 and 2, and empty text gives an
// empty list. The callers check what they got.
std::vector<float> Numbers(const char* text) {
  std::istringstream words(text);
  std::vector<float> numbers;
  for (float number; words >> number;) numbers.push_back(number);
  return numbers;
}

Edges ReadEdges(const pugi::xml_attribute& attribute) {
  const auto numbers = Numbers(attribute.value());
  // A missing attribute gives default edges, while one that is present but empty has no numbers
  // and throws below.
  if (!attribute) return {};
  if (numbers.size() != 4) throw std::runtime_error(std::string(attribute.name()) + " wants four numbers");
  return {numbers[0], numbers[1], numbers[2], numbers[3]};
}

/// "#rrggbb" or "#rrggbbaa".
glm::vec4 ReadColour(const pugi::xml_attribute& attribute, glm::vec4 otherwise) {
  if (!attribute) return otherwise;
  const std::string text = attribute.value();
  char* end = nullptr;
  const unsigned long long value = std::strtoull(text.c_str() + (text.starts_with('#') ? 1 : 0), &end, 16);
  if ((text.size() != 7 && text.size() != 9) || *end)
    throw std::runtime_error('"' + text + "\" is no colour");
  // Six digits are moved up to make room for a full alpha: "#ff8000" becomes 0xff8000ff, which
  // gives about (1, 0.5, 0, 1).
  const auto rgba = static_cast<std::uint32_t>(text.size() == 7 ? value << 8 | 0xff : value);
  return glm::vec4(rgba >> 24, rgba >> 16 & 255, rgba >> 8 & 255, rgba & 255) / 255.0f;
}

std::string MakeTray(const pugi::xml_node& root, engine::PictureHeader header) {
  engine::TrayStyle style;
  style.colour = ReadColour(root.attribute("colour"), style.colour);
  style.line = ReadColour(root.attribute("line"), style.line);
  style.glow = ReadColour(root.attribute("glow"), style.glow);
  style.cut = root.attribute("cut").as_float(style.cut);
  style.rim = root.attribute("rim").as_float(style.rim);
  style.shadow = root.attribute("shadow").as_float(style.shadow);
  style.drop = root.attribute("drop").as_float(style.drop);
  style.line_inset = root.attribute("line_inset").as_float(style.line_inset);
  style.line_width = root.attribute("line_width").as_float(style.line_width);
  header.is_tray = 1;
  header.is_sunk = root.attribute("sunk").as_bool();
  std::string bytes;
  Append(bytes, header);
  // Writes the numbers without names, so the reader has to visit the style in the same order.
  engine::EachNumber(style, [&](float number) { Append(bytes, number); });
  return bytes;
}

Pixels Draw(const std::string& svg, int width, int height) {
  const std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> stream(
      SDL_RWFromConstMem(svg.data(), static_cast<int>(svg.size())), SDL_RWclose);
  const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
      stream ? IMG_LoadSizedSVG_RW(stream.get(), width, height) : nullptr, SDL_FreeSurface);
  if (!surface) throw std::runtime_error(std::string("it cannot be drawn: ") + SDL_GetError());
  Pixels out{width, height, std::vector<std::uint8_t>(std::size_t{4} * width * height)};
  // Copies only what both sizes share; pixels that the surface does not reach stay zero, which is
  // transparent.
  for (int y = 0; y < std::min(height, surface->h); ++y) {
    // Rows of a surface may have padding, so each start comes from the pitch and not from the
    // width.
    const auto* from = static_cast<const std::uint8_t*>(surface->pixels) + std::ptrdiff_t{y} * surface->pitch;
    std::uint8_t* to = &out.bytes[std::size_t{4} * width * y];
    for (int x = 0; x < std::min(width, surface->w); ++x, from += 4, to += 4) {
      // Multiplies by alpha, with 127 added to round to the nearest: 200 at alpha 128 gives (25600
      // + 127) / 255 = 100.
      for (int i = 0; i < 3; ++i) to[i] = static_cast<std::uint8_t>((from[i] * from[3] + 127) / 255);
      to[3] = from[3];
    }
  }
  return out;
}

/// What a smaller pixel covers of the larger ones along one side, each with its share.
struct Cover {
  int first;
  std::vector<float> shares;
};
// From 3 pixels to 2 the step is 1.5: the first takes pixel 0 with 0.67 and pixel 1 with 0.33, the
// second takes pixel 1 with 0.33 and pixel 2 with 0.67. The shares of one Cover thus add up to 1.
std::vector<Cover> Covers(int large, int small) {
  const float step = static_cast<float>(large) / static_cast<float>(small);
  std::vector<Cover> covers;
  for (int i = 0; i < small; ++i) {
    const float from = static_cast<float>(i) * step, to = from + step;
    Cover& cover = covers.emplace_back(Cover{static_cast<int>(from), {}});
    // The small margin keeps a rounding error in the end position from adding a pixel with hardly
    // any share.
    for (int at = cover.first; at < large && static_cast<float>(at) < to - 1e-3f; ++at) {
      const float inside = std::min(to, static_cast<float>(at + 1)) - std::max(from, static_cast<float>(at));
      cover.shares.push_back(inside / step);
    }
  }
  return covers;
}

/// Averages the pixels under each smaller one.
Pixels Shrink(const Pixels& large, int width, int height) {
  Pixels out{width, height, std::vector<std::uint8_t>(std::size_t{4} * width * height)};
  const std::vector<Cover> columns = Covers(large.width, width), rows = Covers(large.height, height);
  std::uint8_t* to = out.bytes.data();
  for (const Cover& row : rows) {
    for (const Cover& column : columns) {
      // Row share times column share is the weight of a pixel. As the colours are premultiplied,
      // transparent pixels do not tint the average.
      float sum[4] = {};
      for (size_t y = 0; y < row.shares.size(); ++y) {
        const std::uint8_t* from =
            &large
                 .bytes[std::size_t{4} * ((row.first + y) * static_cast<size_t>(large.width) + column.first)];
        for (const float share : column.shares)
          for (float& part : sum) part += row.shares[y] * share * static_cast<float>(*from++);
      }
      for (const float part : sum) *to++ = static_cast<std::uint8_t>(std::min(255.0f, part + 0.5f));
    }
  }
  return out;
}

// The position in the list is the enum value, so both must keep the same order; a missing
// attribute reads as "" and gives the first.
engine::Paper ReadPaper(const pugi::xml_attribute& attribute) {
  constexpr std::string_view kNames[] = {"", "grain", "lamp", "stage"};
  const auto found = std::ranges::find(kNames, std::string_view(attribute.value()));
  if (found == std::end(kNames)) throw std::runtime_error("data-paper is grain, lamp or stage");
  return static_cast<engine::Paper>(found - kNames);
}

std::string Packed(const Pixels& pixels, engine::Paper paper) {
  constexpr int kLevel = 12;  // higher ones take minutes for the last percent
  // Kept for the next picture: its tables are larger than most of them.
  thread_local const std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> tables(ZSTD_createCCtx(),
                                                                                 ZSTD_freeCCtx);
  std::string packed(ZSTD_compressBound(pixels.bytes.size()), '\0');
  packed.resize(ZSTD_compressCCtx(tables.get(), packed.data(), packed.size(), pixels.bytes.data(),
                                  pixels.bytes.size(), kLevel));
  // The paper is one uncompressed byte before the zstd data, and counts in the stored size.
  return static_cast<char>(paper) + packed;
}

}  // namespace

std::string MakePicture(const std::string& drawing) {
  pugi::xml_document document;
  const auto read = document.load_buffer(drawing.data(), drawing.size());
  const pugi::xml_node root = document.document_element();
  engine::PictureHeader header;
  header.width = root.attribute("width").as_float();
  header.height = root.attribute("height").as_float();
  if (!read || header.width <= 0 || header.height <= 0) {
    throw std::runtime_error("it is no drawing with a width and a height");
  }
  header.margins = ReadEdges(root.attribute("data-slice"));
  header.inset = ReadEdges(root.attribute("data-inset"));
  if (std::string_view(root.name()) == "tray") return MakeTray(root, header);

  // Drawn once at the largest scale; averaging that down gives smoother edges than drawing small.
  auto scales = Numbers(root.attribute("data-scales").as_string("1 1.5 2"));
  // Ascending order makes back() the largest scale and lets the check of front() cover them all.
  std::ranges::sort(scales);
  if (scales.empty() || scales.front() <= 0) throw std::runtime_error("data-scales wants numbers above 0");
  const auto pixels = [&](float length, float scale) { return static_cast<int>(std::ceil(length * scale)); };
  const Pixels largest =
      Draw(drawing, pixels(header.width, scales.back()), pixels(header.height, scales.back()));

  const engine::Paper paper = ReadPaper(root.attribute("data-paper"));
  std::string index, packed;
  for (float scale : scales) {
    const Pixels sized = scale == scales.back()
                             ? largest
                             : Shrink(largest, pixels(header.width, scale), pixels(header.height, scale));
    const std::string bytes = Packed(sized, paper);
    // No offset is given here: the packed data follow in the same order, so a reader finds one by
    // adding the sizes before it.
    Append(index, engine::StoredScale{scale, static_cast<std::uint16_t>(sized.width),
                                      static_cast<std::uint16_t>(sized.height),
                                      static_cast<std::uint32_t>(bytes.size())});
    packed += bytes;
  }
  header.scale_count = static_cast<std::uint16_t>(scales.size());
  std::string bytes;
  Append(bytes, header);
  return bytes + index + packed;
}

}  // namespace pack
