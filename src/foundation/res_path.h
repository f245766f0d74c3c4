#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Res {

/// Names and places of files. Bundles that came with the program lie below `PATH_DYNAMIC`.
struct Path {
  static std::string PATH_DYNAMIC();
  static std::string GetDynamicPath(std::string_view path);
  static std::optional<std::string> QueryFullDirector(std::string_view path);  // when that folder exists
  static std::optional<std::string> QueryFullFile(std::string_view path);      // when that file exists
  /// The part below PATH_DYNAMIC.
  static std::optional<std::string> GetShortPath(std::string_view path);
  // The whole name when it has no such part.
  static std::string GetFileDirector(std::string_view fullName);
  static std::string GetFileName(std::string_view fullName);
  static std::string GetFileExtName(std::string_view fullName);
};

}  // namespace Res
