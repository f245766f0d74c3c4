#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Game {

/// What the resource update is about to fetch: `Singleton<DownloadModel>`.
class DownloadModel {
 public:
  /// One bundle, as the resource server's list and our own journal name it.
  struct FileInfo {
    std::string path;  // below the bundle folder, here and there
    std::string hash;  // tells versions apart
    std::string crc;   // MD5, lower-case hexadecimal
    int64_t size = 0;
    bool finish = false;  // journal only: downloaded and verified
    bool operator==(const FileInfo&) const = default;
  };
  enum class Status {
    Error = -1,
    DownloadStart = 1,
    DownloadEnd,
    UnZipStart,
    UnZipEnd,
    UpgradeApp,
    UpgradeRes,
    NotUpgrade,
    DownloadAllFinish,
    UnZipError,
    FileCheckError,
    IOError,
  };
  enum class FileInfoType { Start, Finish, Fail, Remove };

  std::vector<FileInfo> FileInfos;
  /// An update is being looked for or asked about, or its quit dialog is open: no reconnect now.
  bool UpgradeResFinish = false;
  int Failures = 0;         // since the last update that came in
  std::string NotThisTime;  // the version that the player does without until the game starts anew
  void Clear() { FileInfos.clear(); }
  /// An attempt has ended at this byte of a file. The second one that does has lost its player's patience.
  void CutOff(const std::string& path, int64_t byte);
  static constexpr int kPatience = 3;  // failures, before he may do without

  static constexpr const char* VersionFileName = "updateFiles";
  static constexpr const char* LastDownloadFileInfo = "LastDownloadFileInfo";
  /// The folder of what was downloaded.
  static std::string LocalPathBase();
  /// The downloaded bundles' folder with `path` in it.
  static std::string BundlePath(std::string_view path = {});

  static int64_t GetUpdateFileSize(const std::vector<FileInfo>& files);
  static std::string GetByteStr(int64_t size);  // "1.50MB"

  // The expansion package of this build, and the file that tells that it has been unpacked.
  static std::string GetObbName(std::string_view suffix);
  static std::string GetVersionMd5File();
  static std::string GetVersionMd5FilePath();

 private:
  std::string cut_off_at_;
};

}  // namespace Game
