/*
 * Converts between UTF-8 and code points with ICU's macros.
 */
#include "engine/text/utf8.h"

#include <unicode/utf8.h>

namespace engine {

void ToCharacters(std::string_view text, std::u32string& out) {
  const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
  const auto length = static_cast<int32_t>(text.size());
  for (int32_t i = 0; i < length;) {
    UChar32 character;
    // Moves `i` past what it has read, which is why the loop has no step of its own.
    U8_NEXT_OR_FFFD(bytes, i, length, character);
    out.push_back(static_cast<char32_t>(character));
  }
}

std::u32string ToCharacters(std::string_view text) {
  std::u32string out;
  ToCharacters(text, out);
  return out;
}

std::string ToUtf8(std::u32string_view characters) {
  std::string out;
  for (const char32_t character : characters) {
    uint8_t bytes[U8_MAX_LENGTH];
    int32_t length = 0;
    UBool failed = false;
    U8_APPEND(bytes, length, U8_MAX_LENGTH, static_cast<UChar32>(character), failed);
    // Surrogates and values above 0x10FFFF have no UTF-8 form; they are left out and the rest goes
    // on.
    if (!failed) out.append(reinterpret_cast<const char*>(bytes), static_cast<size_t>(length));
  }
  return out;
}

}  // namespace engine
