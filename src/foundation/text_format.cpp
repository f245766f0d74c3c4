/*
 * Fills numbered places in a single pass, so braces inside an inserted value are not read again.
 */
#include "foundation/text_format.h"

#include <charconv>

namespace Game {

std::string FillPlaces(std::string_view text, std::span<const std::string> values) {
  std::string filled;
  filled.reserve(text.size() + 32);
  for (size_t i = 0; i < text.size(); ++i) {
    const char letter = text[i];
    const bool brace = letter == '{' || letter == '}';
    // Tested before places, so that "{{0}}" becomes "{0}" and takes no value.
    if (brace && i + 1 < text.size() && text[i + 1] == letter) {
      filled += letter;
      ++i;
      continue;
    }
    size_t place = 0;
    const size_t end = letter == '{' ? text.find('}', i) : text.npos;
    // The number must reach right up to the closing brace: "{0:d}" and "{x}" stay as they are.
    if (end != text.npos && end > i + 1 &&
        std::from_chars(text.data() + i + 1, text.data() + end, place).ptr == text.data() + end &&
        place < values.size()) {
      filled += values[place];
      i = end;
    } else {
      filled += letter;
    }
  }
  return filled;
}

}  // namespace Game
