/*
 * Builds the names and places of downloaded files, adds up and formats sizes, and notes where a
 * transfer broke off. The package name and its marker come from the same three AppInfo values, so
 * a build with another version looks for another zip and another marker.
 */
#include "net/download_model.h"

#include <utility>

#include "engine/core/log.h"
#include "engine/services/device.h"
#include "foundation/app_info.h"
#include "foundation/asset_bundle_model.h"
#include "foundation/file_tools.h"

namespace Game {
namespace {

/// "1,024.00"
std::string WithGroups(double value) {
  std::string text = fmt::format("{:.2f}", value);
  // The start skips the two decimals, the point and three digits: "1234567.00" has 10 characters,
  // so commas go in at 4 and then at 1, giving "1,234,567.00". The cast to int lets short texts
  // such as "1.50" start below 0 and skip the loop.
  for (auto at = static_cast<int>(text.size()) - 6; at > 0; at -= 3) text.insert(at, ",");
  return text;
}

}  // namespace

void DownloadModel::CutOff(const std::string& path, int64_t byte) {
  const std::string place = fmt::format("{} {}", path, byte);
  // exchange stores the new place and returns the previous one. Two equal places in a row raise
  // Failures to the limit at once; a different one is just remembered.
  if (std::exchange(cut_off_at_, place) == place) Failures = kPatience;
}

std::string DownloadModel::LocalPathBase() {
  return engine::Device::PersistentFolder().string();
}

std::string DownloadModel::BundlePath(std::string_view path) {
  return (engine::Device::PersistentFolder() / AssetBundleModel::PlatformPath / path).string();
}

int64_t DownloadModel::GetUpdateFileSize(const std::vector<FileInfo>& files) {
  int64_t sum = 0;
  // A sum too large for 64 bits is answered with the maximum and does not wrap to a negative size.
  for (const FileInfo& file : files)
    if (__builtin_add_overflow(sum, file.size, &sum)) return INT64_MAX;
  return sum;
}

std::string DownloadModel::GetByteStr(int64_t size) {
  const auto bytes = static_cast<float>(size);
  // The limits are exclusive: 1048576 bytes give "1,024.00KB", 1572864 give "1.50MB".
  if (size > 1 << 30) return WithGroups(bytes * 0x1p-30f) + "GB";
  if (size > 1 << 20) return WithGroups(bytes * 0x1p-20f) + "MB";
  return WithGroups(bytes * 0x1p-10f) + "KB";
}

std::string DownloadModel::GetObbName(std::string_view suffix) {
  return fmt::format("main_{}_{}_{}_{}.{}", AppInfo::ApplicationIdentifier, AppInfo::BundleVersion,
                     AppInfo::SvnVersion, "Android", suffix);
}

std::string DownloadModel::GetVersionMd5File() {
  const std::string name =
      "obb" + AppInfo::ApplicationIdentifier + AppInfo::BundleVersion + AppInfo::SvnVersion;
  const std::string digest = FileTools::GetMD5ByString(name);
  engine::LogInfo("GetVersionMd5File fileName:{}, fileNameMd5:{}", name, digest);
  return digest;
}

std::string DownloadModel::GetVersionMd5FilePath() {
  const std::string path = LocalPathBase() + "/Assetbundles/" + GetVersionMd5File();
  engine::LogInfo("GetVersionMd5FilePath :{}", path);
  return path;
}

}  // namespace Game
