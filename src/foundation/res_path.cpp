/*
 * Joins paths onto the bundle root, strips that root off again, and cuts full names into parts by
 * text alone. The two `Query` methods ask the disk through an error code, so a failed check gives
 * none instead of an exception.
 */
#include "foundation/res_path.h"

#include <filesystem>

#include "engine/core/log.h"
#include "engine/services/device.h"

namespace Res {

std::string Path::PATH_DYNAMIC() {
  return engine::Device::BuiltInFolder().string() + "/Assetbundles/Android/";
}

std::string Path::GetDynamicPath(std::string_view path) {
  return PATH_DYNAMIC() + std::string(path);
}

std::optional<std::string> Path::QueryFullDirector(std::string_view path) {
  std::error_code error;
  const std::string full = GetDynamicPath(path);
  return std::filesystem::is_directory(full, error) ? std::optional(full) : std::nullopt;
}

std::optional<std::string> Path::QueryFullFile(std::string_view path) {
  std::error_code error;
  const std::string full = GetDynamicPath(path);
  engine::LogInfo("path~~:={}", full);
  return std::filesystem::is_regular_file(full, error) ? std::optional(full) : std::nullopt;
}

// The root ends in a slash, so the rest starts without one: root + "a/b" gives "a/b".
std::optional<std::string> Path::GetShortPath(std::string_view path) {
  const std::string root = PATH_DYNAMIC();
  return path.starts_with(root) ? std::optional(std::string(path.substr(root.size()))) : std::nullopt;
}

std::string Path::GetFileDirector(std::string_view fullName) {
  return std::string(fullName.substr(0, fullName.rfind('/')));
}
// Without a slash `rfind` gives npos, and npos + 1 wraps to 0, so the whole name stays.
std::string Path::GetFileName(std::string_view fullName) {
  return std::string(fullName.substr(fullName.rfind('/') + 1));
}
std::string Path::GetFileExtName(std::string_view fullName) {
  return std::string(fullName.substr(fullName.rfind('.') + 1));
}

}  // namespace Res
