/*
 * Turns packed assets into an update: the bytes of the changed bundles and a list that names them
 * with digest and size. MakeRelease takes the bundles it is given, adds a copy of the tables with
 * the new version unless they are among them, and appends a line for each to the list.
 * ChangeBundle repacks in memory, so the packed files are only read.
 */
#include "sandbox/servers/release.h"

#include <zip.h>

#include <deque>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/assets/bundle_file.h"
#include "foundation/asset_bundle_model.h"
#include "foundation/file_tools.h"
#include "net/download_model.h"
#include "net/update_files.h"

namespace sandbox {

namespace {

constexpr const char* kTables = "assets/hotres/cfg.bundle";
constexpr const char* kSettings = "assets/hotres/cfg/cfg_globalconfig_json.json";

void SetVersion(std::string& settings, const std::string& version) {
  auto rows = nlohmann::ordered_json::parse(settings);
  for (auto& [key, row] : rows.items())
    if (row.value("id", "") == "version") row["value"] = version;
  settings = rows.dump();
}

}  // namespace

std::string ChangeBundle(const std::filesystem::path& bundle,
                         const std::function<void(std::string&, std::string&)>& change) {
  const auto packed = engine::BundleFile::Open(bundle);
  if (!packed) throw std::runtime_error(bundle.string() + " cannot be read");
  zip_source_t* out = zip_source_buffer_create(nullptr, 0, 0, nullptr);
  // zip_close gives up the archive's own reference; this second one keeps the buffer for reading
  // the result below.
  zip_source_keep(out);
  zip_t* archive = zip_open_from_source(out, ZIP_TRUNCATE, nullptr);
  // A deque because its elements stay where they are as it grows: zip_source_buffer copies
  // nothing, and in a vector the bytes of short strings would move with them.
  std::deque<std::string> kept;  // the archive reads them when it closes
  for (std::string name : packed->AssetPaths()) {
    std::string& bytes = kept.emplace_back(packed->Read(name));
    change(name, bytes);
    if (name.empty()) continue;
    const zip_int64_t entry =
        zip_file_add(archive, name.c_str(), zip_source_buffer(archive, bytes.data(), bytes.size(), 0), 0);
    zip_set_file_compression(archive, static_cast<zip_uint64_t>(entry), ZIP_CM_STORE, 0);
  }
  const bool is_written = zip_close(archive) == 0;
  zip_stat_t whole;
  std::string bytes;
  // If any of this fails, the result is an empty string, not an exception.
  if (is_written && zip_source_stat(out, &whole) == 0 && zip_source_open(out) == 0) {
    bytes.resize(whole.size);
    zip_source_read(out, bytes.data(), bytes.size());
    zip_source_close(out);
  }
  zip_source_free(out);
  return bytes;
}

Release MakeRelease(const std::filesystem::path& data, const std::string& version, Bundles news) {
  const std::filesystem::path packed = data / Game::AssetBundleModel::PlatformPath;
  // Tables that the caller brings are taken as they are, without setting the version in them.
  if (!news.contains(kTables))
    news[kTables] = ChangeBundle(packed / kTables, [&](const std::string& name, std::string& bytes) {
      if (name == kSettings) SetVersion(bytes, version);
    });
  std::string list;
  Game::FileTools::ReadWhole((packed / Game::DownloadModel::VersionFileName).string(), list);
  for (const auto& [path, bytes] : news) {
    const std::string digest = Game::FileTools::GetMD5ByString(bytes);
    list = Game::WithoutBundle(list, path) + path + "|" + digest + "|" + std::to_string(bytes.size()) + "|" +
           digest + "\n";
  }
  return {version, std::move(news), std::move(list)};
}

}  // namespace sandbox
