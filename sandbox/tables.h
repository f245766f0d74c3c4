#pragma once

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace sandbox {

/// The game's own tables, out of the packed assets.
class Tables {
 public:
  /// `data` is the folder that the packer has written; without one every table is empty.
  explicit Tables(const std::filesystem::path& data);

  const nlohmann::json& Rows(const std::string& table) const;  // "Cfg_Hero_Json"
  std::string Setting(std::string_view key) const;             // of the global settings

 private:
  std::map<std::string, nlohmann::json> tables_;
};

/// "3;5;8"
std::vector<int> Numbers(std::string_view list);

}  // namespace sandbox
