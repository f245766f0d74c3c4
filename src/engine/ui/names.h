#pragma once

#include <initializer_list>
#include <string_view>

#include "engine/core/describe.h"

namespace engine {

/// Reads one of an enumeration's names, which stand in its order, or its number.
template <class E>
bool ParseName(std::string_view text, std::initializer_list<std::string_view> names, E& out) {
  int64_t number = 0;
  for (std::string_view name : names) {
    if (name == text) {
      out = static_cast<E>(number);
      return true;
    }
    ++number;
  }
  const int64_t count = number;
  if (!ParseText(text, number) || number < 0 || number >= count) return false;
  out = static_cast<E>(number);
  return true;
}

}  // namespace engine
