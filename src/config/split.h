#pragma once

#include <algorithm>
#include <charconv>
#include <optional>
#include <string_view>
#include <vector>

// Lists and numbers inside the texts of tables: "1001;1002".

namespace Game {

/// Empty parts stay; an empty text has no parts.
inline std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  while (!text.empty()) {
    const size_t end = text.find(separator);
    parts.push_back(text.substr(0, end));
    if (end == text.npos) return parts;
    text.remove_prefix(end + 1);
    if (text.empty()) parts.push_back(text);
  }
  return parts;
}

inline std::optional<int> ParseInt(std::string_view text) {
  int number = 0;
  if (text.starts_with('+')) text.remove_prefix(1);
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

/// Ids joined by ';'. Whatever is no number is left out.
inline std::vector<int> SplitInts(std::string_view text) {
  std::vector<int> numbers;
  for (std::string_view part : Split(text, ';'))
    if (const auto number = ParseInt(part)) numbers.push_back(*number);
  return numbers;
}

template <class T>
bool Contains(const std::vector<T>& list, const T& value) {
  return std::find(list.begin(), list.end(), value) != list.end();
}

}  // namespace Game
