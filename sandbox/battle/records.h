#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace Protocol {
class response1140;
}

namespace sandbox::battle {

/// The latest battles, to be seen again.
class Records {
 public:
  /// They outlive the server in `folder`; an empty one keeps them in memory only.
  explicit Records(std::filesystem::path folder);

  /// The number of the next battle. None is ever given twice.
  std::string NewId() { return std::to_string(++last_); }
  /// Somebody has this one already.
  void Pass(std::string_view id);
  void Keep(const Protocol::response1140& record);
  std::optional<Protocol::response1140> Find(std::string_view id) const;

 private:
  std::filesystem::path FileOf(int number) const;

  std::filesystem::path folder_;
  std::map<int, std::string> kept_;  // empty when it lies in a file
  int last_ = 0;
};

}  // namespace sandbox::battle
