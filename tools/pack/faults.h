#pragma once

#include <algorithm>
#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace pack {

/// What is wrong with the assets, one line for each: "file:line: what". Any of them stops the build.
class Faults {
 public:
  void Add(std::string_view file, std::size_t line, std::string_view what) {
    lines_.push_back(std::string(file) + ":" + std::to_string(line) + ": " + std::string(what));
  }
  void Add(std::string line) { lines_.push_back(std::move(line)); }
  const std::vector<std::string>& Lines() const { return lines_; }

 private:
  std::vector<std::string> lines_;
};

/// The line that the character at `offset` stands on, counted from 1.
inline std::size_t LineAt(std::string_view text, std::size_t offset) {
  return 1 + static_cast<std::size_t>(std::ranges::count(text.substr(0, offset), '\n'));
}

}  // namespace pack
