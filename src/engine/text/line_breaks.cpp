/*
 * Asks ICU where a line may begin, using a UTF-16 copy of the text, and carries the answers back
 * to whole characters. Afterwards some breaks between Chinese characters are taken away, but none
 * is added. One break iterator serves all calls, so they must not overlap.
 */
#include "engine/text/line_breaks.h"

#include <unicode/ubrk.h>
#include <unicode/uchar.h>

#include <memory>

namespace engine {
namespace {

bool IsIdeograph(char32_t character) {
  return u_hasBinaryProperty(static_cast<UChar32>(character), UCHAR_IDEOGRAPHIC);
}

/// Chinese may break anywhere, but a number keeps what it counts (8点), and no character ends a text alone.
void KeepTogether(std::u32string_view text, std::vector<bool>& breaks) {
  bool is_last = true;  // only punctuation follows in this paragraph
  // Goes backwards to know what follows. In "好的吧。" the full stop leaves is_last true, so the break
  // before 吧 goes; 吧 then makes it false and the one before 的 stays.
  for (size_t i = text.size(); i-- > 1;) {
    const auto character = static_cast<UChar32>(text[i]), before = static_cast<UChar32>(text[i - 1]);
    if (IsIdeograph(text[i]) && (u_isdigit(before) || (is_last && IsIdeograph(text[i - 1]))))
      breaks[i] = false;
    is_last = character == U'\n' || (is_last && u_ispunct(character));
  }
}

}  // namespace

void FindLineBreaks(std::u32string_view text, std::vector<bool>& out) {
  struct Close {
    void operator()(UBreakIterator* breaks) const { ubrk_close(breaks); }
  };
  static const std::unique_ptr<UBreakIterator, Close> breaks = [] {
    UErrorCode error = U_ZERO_ERROR;
    return std::unique_ptr<UBreakIterator, Close>(ubrk_open(UBRK_LINE, "zh@lb=strict", nullptr, 0, &error));
  }();

  out.assign(text.size(), false);
  std::u16string units;
  std::vector<uint32_t> places;  // the character that each unit belongs to
  units.reserve(text.size());
  places.reserve(text.size() + 1);
  for (uint32_t i = 0; i < text.size(); ++i) {
    const char32_t character = text[i];
    if (character >= 0x10000) {
      // The upper half of a surrogate pair, with the 0x10000 already taken off in the constant:
      // U+1F600 gives 0xd83d here and 0xde00 below.
      units.push_back(static_cast<char16_t>(0xd7c0 + (character >> 10)));
      places.push_back(i);
    }
    units.push_back(static_cast<char16_t>(character >= 0x10000 ? 0xdc00 + (character & 0x3ff) : character));
    places.push_back(i);
  }
  UErrorCode error = U_ZERO_ERROR;
  if (breaks) ubrk_setText(breaks.get(), units.data(), static_cast<int32_t>(units.size()), &error);
  if (!breaks || U_FAILURE(error)) {  // without ICU's rules: after every blank
    for (size_t i = 1; i < text.size(); ++i) out[i] = text[i - 1] == U' ';
    return;
  }
  // The last boundary is the end of the text, which has no character to mark.
  for (int32_t at = ubrk_next(breaks.get()); at != UBRK_DONE; at = ubrk_next(breaks.get()))
    if (at < static_cast<int32_t>(places.size())) out[places[at]] = true;
  KeepTogether(text, out);
}

}  // namespace engine
