#include "sandbox/tables.h"

#include <charconv>

#include "engine/assets/bundle_file.h"

namespace sandbox {

Tables::Tables(const std::filesystem::path& data) {
  if (data.empty()) return;
  const auto bundle = engine::BundleFile::Open(data / "Assetbundles/Android/assets/hotres/cfg.bundle");
  if (!bundle) return;
  for (const std::string& path : bundle->AssetPaths())
    if (path.ends_with(".json"))
      tables_[std::filesystem::path(path).stem().string()] =
          nlohmann::json::parse(bundle->Read(path), nullptr, false);
}

const nlohmann::json& Tables::Rows(const std::string& table) const {
  static const nlohmann::json none = nlohmann::json::array();
  std::string name = table;
  for (char& c : name) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  const auto found = tables_.find(name);
  return found == tables_.end() || !found->second.is_array() ? none : found->second;
}

std::string Tables::Setting(std::string_view key) const {
  for (const nlohmann::json& row : Rows("Cfg_GlobalConfig_Json"))
    if (row.value("id", "") == key) return row.value("value", "");
  return {};
}

std::vector<int> Numbers(std::string_view list) {
  std::vector<int> numbers;
  while (!list.empty()) {
    const size_t end = std::min(list.find(';'), list.size());
    int number = 0;
    if (std::from_chars(list.data(), list.data() + end, number).ec == std::errc()) numbers.push_back(number);
    list.remove_prefix(std::min(end + 1, list.size()));
  }
  return numbers;
}

}  // namespace sandbox
