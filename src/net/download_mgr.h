#pragma once

#include <string>
#include <string_view>

#include "net/download.h"
#include "net/update_files.h"

namespace Game {

/// Brings the bundles of an update, one after another, and makes it the installed one when all are there:
/// until then the game has the old ones. A journal remembers what is done and what has begun, so that every
/// attempt goes on where the last one ended.
class DownloadMgr : public FileDownload {
 public:
  DownloadMgr() { filesWait_ = true; }
  void StartDownload(engine::Component* host, Callback callback) override;
  float GetProcess() override;

  /// The journal of the update under way; empty when there is none.
  static FileInfos GetLastDownloadFileInfos();
  /// The address of a file of the bundle folder on the resource server.
  static std::string GetBundleUrl(std::string_view path);

 private:
  using FileInfo = DownloadModel::FileInfo;

  static constexpr float timeOut_ = 100;  // seconds for a file

  engine::Routine Execute();
  engine::Routine DownloadAllFiles();
  engine::Routine DownloadFile(FileInfo file);
  int64_t GetLocalFileLength(const FileInfo& file, const std::string& partial) const;
  void UpdateLastDownloadFileInfo(FileInfo file, DownloadModel::FileInfoType type);
  void DownloadFinish();
  /// What has gone wrong; empty when all have their places.
  std::string PutInPlace() const;

  FileInfos downloadFilesInfo_;  // the journal
};

}  // namespace Game
