#pragma once

#include <string>
#include <string_view>

namespace Game {

/// A global setting of the tables as text; empty when it is missing.
std::string GlobalText(std::string_view key);
/// As a whole number; `otherwise` when it is missing or none.
int GlobalInt(std::string_view key, int otherwise);

}  // namespace Game
