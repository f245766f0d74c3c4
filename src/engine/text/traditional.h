#pragma once

#include <string>

namespace engine {

/// Simplified Chinese in traditional characters; everything else stays.
std::string ToTraditional(const std::string& simplified);

}  // namespace engine
