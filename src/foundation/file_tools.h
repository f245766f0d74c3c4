#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

namespace Game {

/// Files and folders, with failures told by the result and a warning instead of an exception.
struct FileTools {
  using Path = std::filesystem::path;

  static int64_t GetFileLength(const Path& filePath);  // 0 when it is missing
  /// Makes the target's folder; an existing target is a failure.
  static bool ReNameFile(const Path& filePath, const Path& newFilePath);
  static bool ReNameDir(const Path& dirPath, const Path& newDirPath);
  /// Makes the target's folder and replaces an existing target.
  static bool CopyFile(const Path& filePath, const Path& destFileName);
  static bool RemoveFile(const Path& filePath);
  static void CopyFolder(const Path& sourcePath, const Path& destPath);

  /// Replaces the whole file in one step: a reader sees the old content or the new.
  static bool TouchFile(const Path& filePath, std::string_view text);

  /// 32 lower-case hexadecimal digits. Throws std::runtime_error when the file cannot be read.
  static std::string GetMD5(const Path& fileName);
  static std::string GetMD5ByString(std::string_view text);

  /// False when the file cannot be read; nothing is logged.
  static bool ReadWhole(const Path& filePath, std::string& out);
};

}  // namespace Game
