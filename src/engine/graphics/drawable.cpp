/*
 * Finds a sorting layer's number by its name.
 */
#include "engine/graphics/drawable.h"

#include <algorithm>
#include <array>

#include "engine/core/log.h"

namespace engine {

DESCRIBED(Drawable)

int SortingLayer(std::string_view name) {
  // The index is the result: "UI" gives 2, and an unknown name falls back to 0 after a warning.
  constexpr std::array<std::string_view, 4> kLayers{"Default", "FX", "UI", "UITOP"};
  const auto found = std::ranges::find(kLayers, name);
  if (found != kLayers.end()) return static_cast<int>(found - kLayers.begin());
  LogWarning("There is no sorting layer \"{}\"", name);
  return 0;
}

}  // namespace engine
