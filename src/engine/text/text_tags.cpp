/*
 * Turns tagged text into one ink index per character plus the table of inks that those indices
 * point into. `Read` walks the characters and tries `ReadTag` at every '<'; what is refused there
 * stays ordinary text. An accepted tag changes the list of open tags, and from that list the ink
 * for the characters that follow is built anew.
 */
#include "engine/text/text_tags.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <optional>
#include <string>

namespace engine {
namespace {

// Bounds the search for '>', so that a stray '<' in a long text does not cost a scan to its end.
constexpr size_t kLongestTag = 40;

enum class Part { Color, Size, Bold, Italic };
constexpr std::array<std::pair<std::string_view, Part>, 4> kParts{
    {{"color", Part::Color}, {"size", Part::Size}, {"b", Part::Bold}, {"i", Part::Italic}}};

struct Tag {
  Part part;
  bool closes;
  size_t length;  // from < to >
  Ink value;      // its one part is set
};

// The names are compared exactly; upper case works in a tag only because `ReadTag` lowers the
// letters first. Orange, 0xffa500, splits into 255, 165 and 0 and becomes about (1, 0.647, 0).
bool ReadColor(std::string_view text, Color& out) {
  constexpr std::pair<std::string_view, uint32_t> kNames[] = {
      {"red", 0xff0000},    {"green", 0x008000},  {"blue", 0x0000ff},
      {"yellow", 0xffff00}, {"orange", 0xffa500}, {"grey", 0x808080},
      {"cyan", 0x00ffff},   {"purple", 0x800080}, {"lime", 0x00ff00}};
  if (Parse(text, out)) return true;
  for (const auto& [name, rgb] : kNames) {
    if (name != text) continue;
    out = Color(static_cast<float>(rgb >> 16) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
                static_cast<float>(rgb & 255) / 255);
    return true;
  }
  return false;
}

std::optional<Tag> ReadTag(std::u32string_view text) {
  std::string inside;
  for (size_t i = 1; i < std::min(text.size(), kLongestTag) && text[i] != U'>'; ++i) {
    // A second '<' ends the attempt: in "<<b>" the first one stays text and the second is then
    // tried by itself.
    if (text[i] >= 128 || text[i] == U'<') return std::nullopt;
    inside.push_back(static_cast<char>(text[i] >= 'A' && text[i] <= 'Z' ? text[i] + 32 : text[i]));
  }
  const size_t length = inside.size() + 2;
  // Without a '>' in reach the length points past the text or at another character, and both mean
  // that this is no tag.
  if (length > text.size() || text[length - 1] != U'>') return std::nullopt;
  std::string_view name = inside;
  const bool closes = name.starts_with('/');
  if (closes) name.remove_prefix(1);
  std::string_view value;
  if (const size_t equals = name.find('='); equals != name.npos) {
    value = name.substr(equals + 1);
    name = name.substr(0, equals);
    if (value.size() > 1 && value.front() == '"' && value.back() == '"')
      value = value.substr(1, value.size() - 2);
  }
  const auto part = std::ranges::find(kParts, name, &std::pair<std::string_view, Part>::first);
  if (part == kParts.end()) return std::nullopt;
  Tag tag{part->second, closes, length, {}};
  // A closing tag must carry no value: "</color>" is taken, "</color=red>" stays text.
  if (closes) return value.empty() ? std::optional(tag) : std::nullopt;
  switch (tag.part) {
    case Part::Color:
      tag.value.colored = true;
      if (!ReadColor(value, tag.value.color)) return std::nullopt;
      break;
    case Part::Size: {
      const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), tag.value.size);
      // The number must fill the whole value, so "24px" is refused. The negated comparison also
      // refuses NaN; 0 is refused because in an `Ink` it means the size of the text.
      if (error != std::errc() || end != value.data() + value.size() || !(tag.value.size > 0))
        return std::nullopt;
      break;
    }
    default:
      if (!value.empty()) return std::nullopt;
  }
  return tag;
}

}  // namespace

void TaggedText::Read(std::u32string_view text, bool tags) {
  kinds.assign(1, Ink{});
  inks.assign(text.size(), 0);
  if (!tags || text.find(U'<') == text.npos) return;

  std::vector<Tag> open;
  uint16_t now = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    const std::optional<Tag> tag = text[i] == U'<' ? ReadTag(text.substr(i)) : std::nullopt;
    if (!tag) {
      inks[i] = now;
      continue;
    }
    std::fill_n(inks.begin() + static_cast<std::ptrdiff_t>(i), tag->length, kTag);
    // One less than the length, as the loop's own step adds the last one.
    i += tag->length - 1;
    if (tag->closes) {
      // Closes the innermost open tag of this kind, even across others: after "<b><i>x</b>" italic
      // stays on. With none open, the closing tag is still hidden but changes nothing.
      const auto last =
          std::find_if(open.rbegin(), open.rend(), [&](const Tag& each) { return each.part == tag->part; });
      if (last == open.rend()) continue;
      // A reverse iterator's `base()` is the element after it, hence the `next` before converting.
      open.erase(std::next(last).base());
    } else {
      open.push_back(*tag);
    }
    Ink ink;
    // Goes from the outermost to the innermost tag, so the last colour and size win while bold and
    // italic add up. After "<size=10><size=20></size>" the size is 10 again.
    for (const Tag& each : open) {
      if (each.part == Part::Color) {
        ink.colored = true;
        ink.color = each.value.color;
      }
      if (each.part == Part::Size) ink.size = each.value.size;
      ink.bold |= each.part == Part::Bold;
      ink.italic |= each.part == Part::Italic;
    }
    // Index 0 is the plain ink, used again whenever no tag is open. The cap keeps indices below
    // `kTag`; once it is reached, further changes share the last ink stored.
    now = open.empty() ? 0 : static_cast<uint16_t>(std::min(kinds.size(), size_t{kTag} - 1));
    if (now == kinds.size()) kinds.push_back(ink);
  }
}

}  // namespace engine
