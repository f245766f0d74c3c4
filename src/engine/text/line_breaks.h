#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

/// Marks the characters before which a line may begin: after blanks and hyphens, between Chinese or Japanese
/// characters but never before closing punctuation or after an opening one, by syllables in Thai. A Chinese
/// number keeps its counter, and the last line more than one character.
void FindLineBreaks(std::u32string_view text, std::vector<bool>& out);

}  // namespace engine
