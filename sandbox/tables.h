#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class BundleFile;
}

namespace sandbox {

/// The game's own tables, out of the packed assets. Each is read when it is first asked for; on the loop
/// only.
class Tables {
 public:
  /// `data` is the folder that the packer has written; without one every table is empty.
  explicit Tables(const std::filesystem::path& data);

  /// All rows of "Cfg_Hero_Json"; none when there is no such table.
  const std::vector<nlohmann::json>& Rows(const std::string& table) const { return Get(table).rows; }
  /// The row with this number; none when there is none.
  const nlohmann::json* Row(const std::string& table, int key) const;
  std::string Setting(std::string_view key) const;  // of the global settings
  int Number(std::string_view setting) const;       // 0 when it is none
  /// A text of the language tables, in English or in Chinese.
  std::string Text(std::string_view key, const std::string& column = "en") const;

 private:
  struct Table {
    std::vector<nlohmann::json> rows;
    std::map<std::string, size_t> places;  // by key
  };
  const Table& Get(const std::string& table) const;

  std::shared_ptr<const engine::BundleFile> bundle_;
  mutable std::map<std::string, Table> tables_;
};

/// "3;5;8"
std::vector<int> Numbers(std::string_view list);

}  // namespace sandbox
