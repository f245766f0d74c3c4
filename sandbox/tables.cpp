/*
 * Loads tables from the packed assets and looks up settings and texts in them. Get() in the header
 * calls Read once for a table and keeps the result, even an empty one, so a failed read isn't
 * tried again. Lookups that find no row give an empty text or 0.
 */
#include "sandbox/tables.h"

#include <charconv>
#include <cstdlib>

#include "config/cfg_json.h"
#include "config/settings_tables.h"
#include "engine/assets/bundle_file.h"
#include "engine/core/log.h"

namespace sandbox {

Tables::Tables(const std::filesystem::path& data) : data_(data) {
  if (!data.empty())
    bundle_ = engine::BundleFile::Open(data / "Assetbundles/Android/assets/hotres/cfg.bundle");
}

void Tables::Read(Game::CfgFileBase& file, std::string name) const {
  if (!bundle_) return;
  std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
  try {
    const simdjson::padded_string text(bundle_->Read("assets/hotres/cfg/" + name));
    // Owns the document that `rows` points into, so it must outlive Init().
    simdjson::dom::parser parser;
    Game::CfgJson rows{parser.parse(text)};
    file.Init(&rows);
  } catch (const std::exception& error) {
    engine::LogWarning("{} cannot be read: {}", name, error.what());
    file.Clear();  // rather none than half of them
  }
}

std::string Tables::Setting(std::string_view key) const {
  const auto* row = Row<Game::Cfg_GlobalConfig_JsonReader>(key);
  return row ? row->value : "";
}

int Tables::Number(std::string_view setting) const {
  return std::atoi(Setting(setting).c_str());
}

const Game::Cfg_Language_JsonData& Tables::Text(std::string_view key) const {
  // Static, because the caller gets a reference.
  static const Game::Cfg_Language_JsonData none;
  const auto* row = Row<Game::Cfg_Language_JsonReader>(key);
  return row ? *row : none;
}

// Pieces that don't start with a number or overflow an int are dropped, which moves later ones up:
// "3;;8" gives 3 and 8.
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
