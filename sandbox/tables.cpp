#include "sandbox/tables.h"

#include <charconv>
#include <cstdlib>

#include "config/cfg_json.h"
#include "engine/assets/bundle_file.h"
#include "engine/core/log.h"

namespace sandbox {

Tables::Tables(const std::filesystem::path& data) {
  if (!data.empty())
    bundle_ = engine::BundleFile::Open(data / "Assetbundles/Android/assets/hotres/cfg.bundle");
}

void Tables::Read(Game::CfgFileBase& file, std::string name) const {
  if (!bundle_) return;
  std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
  try {
    const simdjson::padded_string text(bundle_->Read("assets/hotres/cfg/" + name));
    simdjson::dom::parser parser;
    Game::CfgJson rows{parser.parse(text)};
    file.Init(&rows);
  } catch (const std::exception& error) {
    engine::LogWarning("{} cannot be read: {}", name, error.what());
    file.Clear();  // rather none than half of them
  }
}

const Tables::Table& Tables::Get(const std::string& table) const {
  const auto [found, is_new] = tables_.try_emplace(table);
  if (!is_new || !bundle_) return found->second;
  std::string path = "assets/hotres/cfg/" + table + ".json";
  for (char& c : path) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  nlohmann::json rows = nlohmann::json::parse(bundle_->Read(path), nullptr, false);
  if (!rows.is_object()) return found->second;
  for (auto& [key, row] : rows.items()) {
    found->second.places[key] = found->second.rows.size();
    found->second.rows.push_back(std::move(row));
  }
  return found->second;
}

const nlohmann::json* Tables::Row(const std::string& table, int key) const {
  const Table& all = Get(table);
  const auto place = all.places.find(std::to_string(key));
  return place == all.places.end() ? nullptr : &all.rows[place->second];
}

std::string Tables::Setting(std::string_view key) const {
  for (const nlohmann::json& row : Rows("Cfg_GlobalConfig_Json"))
    if (row.value("id", "") == key) return row.value("value", "");
  return {};
}

int Tables::Number(std::string_view setting) const {
  return std::atoi(Setting(setting).c_str());
}

std::string Tables::Text(std::string_view key, const std::string& column) const {
  for (const nlohmann::json& row : Rows("Cfg_Language_Json"))
    if (row.value("id", "") == key) return row.value(column, "");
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
