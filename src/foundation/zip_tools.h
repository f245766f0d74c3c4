#pragma once

#include <cstdint>
#include <filesystem>
#include <istream>
#include <span>
#include <string>
#include <string_view>

struct zip;

namespace Game {

/// ZIP archives in and out. Failures are told by the result, a warning and the callback's `OnFinished`.
struct ZipTools {
  using Path = std::filesystem::path;

  struct Entry {
    std::string Name;
    bool IsDirectory = false;
    uint64_t Size = 0;
  };

  class UnzipCallback {
   public:
    virtual ~UnzipCallback() = default;
    virtual bool OnPreUnzip(const Entry& entry) { return true; }  // false leaves the entry out
    virtual void OnPostUnzip(const Entry& entry) {}               // its file is complete
    virtual void OnFinished(bool result, const std::string& msg) {}
  };

  class ZipCallback {
   public:
    virtual ~ZipCallback() = default;
    virtual bool OnPreZip(const Entry& entry) { return true; }
    virtual void OnPostZip(const Entry& entry) {}
    virtual void OnFinished(bool result) {}
  };

  /// Into `outputPath`, in the archive's order, replacing existing files; nothing is ever written outside it.
  /// A file appears under its name only once it is complete.
  static bool UnzipFile(const Path& filePathName, const Path& outputPath, const std::string& password = {},
                        UnzipCallback* unzipCallback = nullptr);
  static bool UnzipFile(std::istream& inputStream, const Path& outputPath, const std::string& password = {},
                        UnzipCallback* unzipCallback = nullptr);
  static bool UnzipFile(std::string_view fileBytes, const Path& outputPath, const std::string& password = {},
                        UnzipCallback* unzipCallback = nullptr);

  static bool Zip(std::span<const Path> fileOrDirectoryArray, const Path& outputPathName,
                  const std::string& password = {}, ZipCallback* zipCallback = nullptr) {
    return Zip(6, fileOrDirectoryArray, outputPathName, password, zipCallback);
  }
  static bool Zip(int level, std::span<const Path> fileOrDirectoryArray, const Path& outputPathName,
                  const std::string& password = {}, ZipCallback* zipCallback = nullptr);
};

}  // namespace Game
