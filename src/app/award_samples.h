#pragma once

#include <functional>
#include <map>
#include <string>

namespace Game {

/// Pictures of the award screens, by the key of their template.
std::map<std::string, std::function<void()>> AwardSamples();

}  // namespace Game
