/*
 * Looks global settings up through the hook Tables::GlobalConfig, and falls back to empty text or
 * the caller's number when there is no usable value.
 */
#include "net/settings.h"

#include <charconv>

#include "foundation/tables.h"

namespace Game {

std::string GlobalText(std::string_view key) {
  const auto value = Tables::GlobalConfig ? Tables::GlobalConfig(key) : std::nullopt;
  return std::string(value.value_or(""));
}

int GlobalInt(std::string_view key, int otherwise) {
  const std::string text = GlobalText(key);
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // Leftover characters count as failure: "12a" gives `otherwise`, not 12.
  return error == std::errc() && end == text.data() + text.size() ? number : otherwise;
}

}  // namespace Game
