#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace Game {

/// What the classes of this program cannot read in the templates of packed data: "file:line: what".
std::vector<std::string> FaultsInTemplates(const std::filesystem::path& data);

}  // namespace Game
