#pragma once

#include <fmt/format.h>

#include <span>
#include <string>
#include <string_view>

namespace Game {

/// Fills the places "{0}", "{1}" ... of a text that comes from a table. A place without a value stays as it
/// is: a translator's slip must not stop the game. "{{" and "}}" are single braces.
std::string FillPlaces(std::string_view text, std::span<const std::string> values);

template <class... A>
std::string Format(std::string_view text, const A&... values) {
  const std::string filled[] = {fmt::format("{}", values)..., ""};
  return FillPlaces(text, std::span(filled, sizeof...(A)));
}

}  // namespace Game
