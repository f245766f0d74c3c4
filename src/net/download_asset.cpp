/*
 * Coroutines fetch one zip into the data folder, unpack it there and leave a marker file behind.
 * StartDownload hands DownloadObb to Begin. DownloadObb first asks the server for the size,
 * fetches unless the archive on disk already has that length, and then awaits UnZipCo. The size
 * travels in downloadFileSize_ from the probe to the comparison and to Fetch. Progress and errors
 * go out through Report, and a failed fetch ends the chain before unpacking.
 */
#include "net/download_asset.h"

#include <charconv>
#include <filesystem>

#include "engine/core/log.h"
#include "foundation/app_info.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/file_tools.h"
#include "foundation/screens.h"
#include "foundation/singleton.h"
#include "foundation/zip_tools.h"
#include "net/login_controller.h"
#include "net/login_model.h"
#include "net/my_download_handler.h"
#include "net/signature.h"
#include "net/update_files.h"

namespace Game {

using Status = DownloadModel::Status;

namespace {

constexpr float kShortTimeOut = 10;  // of requests that bring no content

std::string Archive() {
  return (std::filesystem::path(DownloadModel::LocalPathBase()) / DownloadModel::GetObbName("zip")).string();
}
// The length of this file is the offset at which the next fetch goes on, so deleting it means
// starting from byte 0.
std::string PartialArchive() {
  return Archive() + ".tmp";
}

// The error_code overload keeps a missing file from throwing; callers do not learn whether
// anything was deleted.
void Remove(const std::string& path) {
  std::error_code ignored;
  std::filesystem::remove(path, ignored);
}

// A missing file counts as 0 bytes, which is also the right offset for a fresh fetch. The error
// has to be tested, since file_size then returns the largest unsigned value, not 0.
int64_t LengthOf(const std::string& path) {
  std::error_code missing;
  const auto length = static_cast<int64_t>(std::filesystem::file_size(path, missing));
  return missing ? 0 : length;
}

}  // namespace

/// Lets bundles through, and writes the marker once all are unpacked.
class DownloadAsset::XUnzipCallback : public ZipTools::UnzipCallback {
 public:
  bool OnPreUnzip(const ZipTools::Entry& entry) override {
    const std::string_view name = entry.Name, folder = "Assetbundles";
    // A separator must follow the folder name at once: "Assetbundles/a" passes, while
    // "Assetbundles2/a" leaves "2/a", whose first separator stands at 1, and is refused.
    const bool wanted = name.starts_with(folder) && (name.substr(folder.size()).find_first_of("/\\") == 0);
    if (!wanted) engine::LogWarning("{} is no part of the expansion package", name);
    return wanted;
  }
  // The marker is written after a good result and not before, so an unpacking that broke off does
  // not leave one. A marker that cannot be written counts as a failed unpacking.
  void OnFinished(bool result, const std::string& msg) override {
    const std::string marker = DownloadModel::GetVersionMd5FilePath();
    if (!result)
      failure = msg.empty() ? "unzip fail" : "unzip fail \n " + msg;
    else if (!FileTools::TouchFile(marker, DownloadModel::GetVersionMd5File() + "_1"))
      failure = "unzip fail \n cannot write " + marker;
  }

  // Empty means that nothing has gone wrong. UnZipCo puts a signature error here too, so one test
  // covers both steps.
  std::string failure;
};

std::string DownloadAsset::GetObbUrl() {
  return UrlPathCombine(Singleton<LoginModel>::Ref().obbUrl, DownloadModel::GetObbName("zip"));
}

void DownloadAsset::ClearDownLoadRes() {
  engine::LogInfo("ClearDownLoadRes *.zip, *.tmp");
  std::error_code ignored;
  // A folder that cannot be opened gives an end iterator, and the loop does not run. Subfolders
  // are not entered, so unpacked bundles stay.
  for (const auto& entry : std::filesystem::directory_iterator(DownloadModel::LocalPathBase(), ignored)) {
    const std::filesystem::path kind = entry.path().extension();
    if (entry.is_regular_file(ignored) && (kind == ".zip" || kind == ".tmp")) Remove(entry.path());
  }
}

void DownloadAsset::ClearVersionMd5File() {
  Remove(DownloadModel::GetVersionMd5FilePath());
}

void DownloadAsset::StartDownload(engine::Component* host, Callback callback) {
  LoginController::LoginLog(301);
  Begin(host, std::move(callback), DownloadObb());
}

engine::Routine DownloadAsset::DownloadObb() {
  const std::string address = GetObbUrl();
  co_await GetFileSizeCo(address);
  // The second test matters because a missing archive also measures 0: with an unknown or zero
  // size, equal lengths would not prove a finished download.
  if (LengthOf(Archive()) != downloadFileSize_ || downloadFileSize_ <= 0) {
    co_await Fetch(address, PartialArchive(), LengthOf(PartialArchive()), downloadFileSize_, timeOut_);
    const Outcome outcome = Judge();
    if (outcome.status != Status::DownloadEnd) {
      if (outcome.resumable) engine::LogInfo("Download isNetworkError:{}", outcome.text);
      LoginController::LoginLog(304, outcome.log);
      Report(outcome.status, outcome.text);
      StopDownload();
      // A resumable failure keeps the partial file, and the next attempt passes its length to
      // Fetch. After other failures its bytes are of no use, and the next attempt begins at 0.
      if (!outcome.resumable) Remove(PartialArchive());
      co_return;
    }
    LoginController::LoginLog(305);
  }
  co_await UnZipCo();
}

/// -1 when the server does not tell.
engine::Routine DownloadAsset::GetFileSizeCo(std::string address) {
  // Set before the wait, so that a failed probe leaves -1 and not the size from an earlier
  // attempt.
  downloadFileSize_ = -1;
  engine::WebRequest probe = engine::WebRequest::Head(address);
  probe.SetTimeout(kShortTimeOut).Send(this);
  co_await probe;
  if (!probe.Reply().Ok()) {
    engine::LogInfo("Error While Getting Length: {}", probe.Reply().error);
    co_return;
  }
  const std::string length = probe.Reply().Header("Content-Length");
  downloadFileSize_ = 0;
  const auto [end, error] = std::from_chars(length.data(), length.data() + length.size(), downloadFileSize_);
  // from_chars stops at the first character that is no digit, so the end is compared too: "123ab"
  // would otherwise pass as 123.
  if (!length.empty() && (error != std::errc() || end != length.data() + length.size()))
    downloadFileSize_ = -1;
  engine::LogInfo("Download downloadFileSize:{}", downloadFileSize_);
}

engine::Routine DownloadAsset::UnZipCo() {
  IsStop = true;
  engine::LogInfo("Download finish.......");
  LoginController::LoginLog(306);
  Report(Status::UnZipStart, "unzip star");
  // UnzipFile below runs without being awaited, so this frame is the listener's chance to react to
  // UnZipStart before the work begins.
  co_await engine::NextFrame();

  XUnzipCallback result;
  // With a key set, the archive is checked against its ".sig" file before unpacking. A mismatch
  // fills the failure, which skips UnzipFile and leads to the error report.
  if (!AppInfo::updateKey.empty()) {
    engine::WebRequest signature = engine::WebRequest::Get(GetObbUrl() + ".sig");
    signature.SetTimeout(kShortTimeOut).Send(this);
    co_await signature;
    if (!VerifyFile(Archive(), signature.Reply().text, AppInfo::updateKey))
      result.failure = "unzip fail \n wrong signature";
  }
  if (result.failure.empty()) {
    engine::LogInfo("Download zipPath:{}, outPath:{}", Archive(), DownloadModel::LocalPathBase());
    ZipTools::UnzipFile(std::filesystem::path(Archive()), DownloadModel::LocalPathBase(), {}, &result);
  }
  // The archive stays on disk here. While its length still matches the server's, a new attempt
  // skips the download and unpacks the same file again, unless RemoveDownloadFailFiles has been
  // called in between.
  if (!result.failure.empty()) {
    LoginController::LoginLog(307, result.failure);
    Report(Status::UnZipError, result.failure);
    co_return;
  }
  LoginController::LoginLog(308);
  Report(Status::UnZipEnd, "unzip finish");
  co_await engine::NextFrame();
  Report(Status::DownloadAllFinish);
  Release();
}

// Both names have to go: a whole archive would be taken as downloaded, and a partial one would be
// continued.
void DownloadAsset::RemoveDownloadFailFiles() {
  Remove(PartialArchive());
  Remove(Archive());
}

// The packages are deleted first, as their content is unpacked by now. The change of screen is
// left to the callback of the bundle load.
void DownloadAsset::OnDownloadFinish() {
  ClearDownLoadRes();
  AssetBundleManager::Instance().LoadAssetBundleAsync(
      {"assets/hotres/ui/ui_common.bundle", "assets/hotres/materials.bundle", "assets/hotres/audio.bundle"},
      {}, [] { Screens::Get().Go(Screens::Place::Login); });
}

float DownloadAsset::GetProcess() {
  return downloadHandlerFile_ ? downloadHandlerFile_->GetProgress() : 0;
}

}  // namespace Game
