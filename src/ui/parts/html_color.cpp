/*
 * Reads a colour from hex digits or a name. Both ways lead to one 32-bit number, red in the
 * highest byte and alpha in the lowest, which is split into four floats at the end.
 */
#include "ui/parts/html_color.h"

#include <charconv>
#include <string>

namespace Game {

namespace {

struct Named {
  std::string_view name;
  uint32_t rgb;
};
constexpr Named kNames[] = {
    {"aqua", 0x00ffff},   {"black", 0x000000},     {"blue", 0x0000ff},    {"brown", 0xa52a2a},
    {"cyan", 0x00ffff},   {"darkblue", 0x0000a0},  {"fuchsia", 0xff00ff}, {"green", 0x008000},
    {"grey", 0x808080},   {"lightblue", 0xadd8e6}, {"lime", 0x00ff00},    {"magenta", 0xff00ff},
    {"maroon", 0x800000}, {"navy", 0x000080},      {"olive", 0x808000},   {"orange", 0xffa500},
    {"purple", 0x800080}, {"red", 0xff0000},       {"silver", 0xc0c0c0},  {"teal", 0x008080},
    {"white", 0xffffff},  {"yellow", 0xffff00},
};

}  // namespace

bool ParseHtmlColor(std::string_view text, engine::Color& out) {
  out = engine::Color::Clear;
  uint32_t value = 0;
  if (text.starts_with('#')) {
    std::string digits(text.substr(1));
    // Short forms are widened step by step: "f80" becomes "ff8800" and then "ff8800ff", which is
    // opaque.
    if (digits.size() == 3) digits = {digits[0], digits[0], digits[1], digits[1], digits[2], digits[2]};
    if (digits.size() == 6) digits += "ff";
    const char* end = digits.data() + digits.size();
    // Eight hex digits just fit 32 bits. Stopping before the end means that another character
    // stood among them.
    if (digits.size() != 8 || std::from_chars(digits.data(), end, value, 16).ptr != end) return false;
  } else {
    std::string name(text);
    for (char& letter : name)
      if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    const Named* found = nullptr;
    for (const Named& row : kNames)
      if (row.name == name) found = &row;
    if (!found) return false;
    // Makes room for full alpha: 0xffa500 becomes 0xffa500ff.
    value = found->rgb << 8 | 0xff;
  }
  const auto part = [&](int shift) { return static_cast<float>(value >> shift & 0xff) / 255; };
  out = {part(24), part(16), part(8), part(0)};
  return true;
}

}  // namespace Game
