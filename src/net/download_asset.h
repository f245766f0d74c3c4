#pragma once

#include <string>

#include "net/download.h"

namespace Game {

/// Brings the expansion package of this build, unpacks it and leaves a marker that says so.
class DownloadAsset : public FileDownload {
 public:
  void StartDownload(engine::Component* host, Callback callback) override;
  /// Throws a package away that cannot be unpacked.
  void RemoveDownloadFailFiles() override;
  /// Goes on to the login screen.
  void OnDownloadFinish() override;
  float GetProcess() override;

  static std::string GetObbUrl();
  /// Deletes packages, whole and partial, in the data folder.
  static void ClearDownLoadRes();
  /// The package counts as not unpacked.
  static void ClearVersionMd5File();

 private:
  class XUnzipCallback;
  static constexpr float timeOut_ = 30000;  // seconds for the package

  engine::Routine DownloadObb();
  engine::Routine GetFileSizeCo(std::string address);
  engine::Routine UnZipCo();
};

}  // namespace Game
