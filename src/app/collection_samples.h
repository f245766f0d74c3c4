#pragma once

#include <functional>
#include <map>
#include <string>

namespace Game {

/// Pictures of the small views of the collection, many states side by side, by the key of their template.
std::map<std::string, std::function<void()>> CollectionSamples();

}  // namespace Game
