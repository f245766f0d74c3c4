#pragma once

#include <string>
#include <string_view>

namespace engine {

/// The characters of a text. Bytes that are no character read as U+FFFD, one for each.
std::u32string ToCharacters(std::string_view text);
/// Appends to `out`, so that a buffer can be used again.
void ToCharacters(std::string_view text, std::u32string& out);
std::string ToUtf8(std::u32string_view characters);

}  // namespace engine
