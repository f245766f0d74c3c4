#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/core/math.h"

namespace engine {

/// What the tags around a letter ask for.
struct Ink {
  float size = 0;  // 0: that of the text
  bool bold = false, italic = false;
  bool colored = false;
  Color color;
};

/// Reads <color=#rrggbb[aa]> (or a colour's name), <size=N>, <b> and <i>, closed by </color> and so on.
/// Anything else stays text. `inks[i]` tells which ink character i has, or `kTag` when it belongs to a tag.
struct TaggedText {
  static constexpr uint16_t kTag = 0xffff;
  std::vector<Ink> kinds;  // the first one is that of the text itself
  std::vector<uint16_t> inks;

  void Read(std::u32string_view text, bool tags);
};

}  // namespace engine
