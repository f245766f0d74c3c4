#pragma once

#include <algorithm>
#include <filesystem>
#include <map>
#include <memory>
#include <ranges>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_tables.h"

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
  /// For another thread, too: it reads the packed assets through a file of its own.
  Tables(const Tables& other) : Tables(other.data_) { records_ = other.records_; }
  Tables& operator=(const Tables&) = delete;

  /// All rows of a table, as the client knows them; none when there is no such table:
  ///
  ///     for (const auto& hero : tables.Rows<Game::Cfg_Hero_JsonReader>()) ...
  ///
  /// Ordered by the text of their keys (10 before 2): what a seed draws from them depends on it.
  template <class Reader>
  auto Rows() const {
    return std::views::transform(std::views::all(Get<Reader>().rows),
                                 [](const void* row) -> const typename Reader::Row& {
                                   return *static_cast<const typename Reader::Row*>(row);
                                 });
  }
  /// The row with this key; none when there is none.
  template <class Reader>
  const typename Reader::Row* Row(typename Reader::Key key) const {
    return static_cast<typename Reader::CfgFile&>(*Get<Reader>().file).Rows().Get(key);
  }

  std::string Setting(std::string_view key) const;  // of the global settings
  int Number(std::string_view setting) const;       // 0 when it is none
  /// A text in all its languages; empty in each when there is none.
  const Game::Cfg_Language_JsonData& Text(std::string_view key) const;

 private:
  struct Records {
    std::shared_ptr<Game::CfgFileBase> file;
    std::vector<const void*> rows;  // in it
  };
  template <class Reader>
  const Records& Get() const {
    using File = typename Reader::CfgFile;  // without the indexes that the client builds
    const auto [found, is_new] = records_.try_emplace(File::FileName());
    Records& records = found->second;
    if (!is_new) return records;
    auto file = std::make_shared<File>();
    Read(*file, File::FileName());
    std::vector<std::pair<std::string, const void*>> rows;
    for (const auto& [key, row] : file->Rows()) rows.emplace_back(TextOf(key), &row);
    std::ranges::sort(rows);
    for (const auto& [key, row] : rows) records.rows.push_back(row);
    records.file = std::move(file);
    return records;
  }
  void Read(Game::CfgFileBase& file, std::string name) const;
  static std::string TextOf(int key) { return std::to_string(key); }
  static std::string TextOf(std::string_view key) { return std::string(key); }

  const std::filesystem::path data_;
  std::shared_ptr<const engine::BundleFile> bundle_;
  mutable std::map<std::string, Records> records_;
};

/// "3;5;8"
std::vector<int> Numbers(std::string_view list);

}  // namespace sandbox
