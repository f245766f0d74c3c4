/*
 * Downloads the pending bundles one at a time into ".tmp" files, compares their MD5 and renames
 * them once no bundle is pending. Execute reads the journal back from disk, DownloadAllFiles takes
 * the front of the pending list, and DownloadFile notes its steps through
 * UpdateLastDownloadFileInfo, which also takes a finished bundle off that list. The loop ends when
 * the list is empty or IsStop is set. DownloadFinish then moves the bundles, moves the file list,
 * drops the journal and stores the new version, in that order.
 */
#include "net/download_mgr.h"

#include <algorithm>
#include <filesystem>

#include "engine/core/log.h"
#include "engine/services/settings.h"
#include "foundation/asset_bundle_model.h"
#include "foundation/file_tools.h"
#include "foundation/singleton.h"
#include "net/login_controller.h"
#include "net/login_model.h"
#include "net/my_download_handler.h"

namespace Game {

using Status = DownloadModel::Status;
using FileInfoType = DownloadModel::FileInfoType;

namespace {

// The list lives in the shared model, not in this object, so bundles finished by one attempt are
// no longer pending for the next.
FileInfos& Pending() {
  return Singleton<DownloadModel>::Ref().FileInfos;
}

template <class List>
auto FindPath(List& files, const std::string& path) {
  return std::find_if(files.begin(), files.end(), [&](const auto& file) { return file.path == path; });
}

// A half-loaded bundle and a verified one that waits for PutInPlace have the same name; the finish
// flag in the journal tells them apart.
std::string Arrived(const DownloadModel::FileInfo& file) {
  return DownloadModel::BundlePath(file.path) + ".tmp";
}

// A file that cannot be hashed is logged and leaves crc empty, so the exception becomes a failed
// check and does not leave the coroutine. The comparison is one of text: upper-case digits would
// not match.
bool CheckAbCrc(const DownloadModel::FileInfo& file) {
  std::string crc;
  try {
    crc = FileTools::GetMD5(Arrived(file));
  } catch (const std::exception& error) {
    engine::LogWarning("{}", error.what());
  }
  engine::LogInfo("CheckAbCrc {}, crc: {}, result: {}", file.path, file.crc,
                  crc == file.crc ? "True" : "False");
  return crc == file.crc;
}

void Discard(const std::string& path) {
  std::error_code ignored;
  std::filesystem::remove(path, ignored);
}

}  // namespace

FileInfos DownloadMgr::GetLastDownloadFileInfos() {
  std::string text;
  FileTools::ReadWhole(DownloadModel::BundlePath(DownloadModel::LastDownloadFileInfo), text);
  FileInfos journal = ReadLastDownloadFileInfo(text);
  std::error_code ignored;
  std::erase_if(journal, [&](const FileInfo& file) {  // a bundle may have been thrown away since
    // Both names are looked up because PutInPlace may have moved some bundles before it was
    // interrupted. Unfinished entries stay even without a file; GetLocalFileLength then gives 0
    // for them.
    return file.finish && !std::filesystem::exists(Arrived(file), ignored) &&
           !std::filesystem::exists(DownloadModel::BundlePath(file.path), ignored);
  });
  return journal;
}

std::string DownloadMgr::GetBundleUrl(std::string_view path) {
  const std::string folder(AssetBundleModel::PlatformPath);
  return UrlPathCombine(Singleton<LoginModel>::Ref().resUrl, folder + "/" + std::string(path));
}

void DownloadMgr::StartDownload(engine::Component* host, Callback callback) {
  LoginController::LoginLog(606);
  Begin(host, std::move(callback), Execute());
}

float DownloadMgr::GetProcess() {
  // The test keeps a total of 0 from being divided by.
  return GetLength() < 1 ? 0 : static_cast<float>(GetCurrentLength()) / static_cast<float>(GetLength());
}

engine::Routine DownloadMgr::Execute() {
  downloadFilesInfo_.clear();
  // Paths must be unique in the list, since later updates change the first match. Of duplicates in
  // the file, the first is kept.
  for (FileInfo& file : GetLastDownloadFileInfos())
    if (FindPath(downloadFilesInfo_, file.path) == downloadFilesInfo_.end())
      downloadFilesInfo_.push_back(std::move(file));
  co_await DownloadAllFiles();
}

engine::Routine DownloadMgr::DownloadAllFiles() {
  // An empty list does not end the routine: the loop is skipped, and DownloadFinish still places
  // bundles that an earlier attempt has verified.
  if (Pending().empty()) Report(Status::NotUpgrade);
  localFileLength_ = 0;
  downloadFileSize_ = DownloadModel::GetUpdateFileSize(Pending());
  while (!Pending().empty()) {
    co_await DownloadFile(Pending().front());
    if (IsStop) co_return;
  }
  DownloadFinish();
  Release();
}

// The file is taken by value: the caller passes the front of the pending list, and that element is
// erased while this coroutine still runs.
engine::Routine DownloadMgr::DownloadFile(FileInfo file) {
  const std::string partial = Arrived(file);
  // Must come before the Start entry below, which overwrites the old hash. Afterwards the hashes
  // would match in any case, and leftovers of another version would be continued.
  const int64_t there = GetLocalFileLength(file, partial);
  UpdateLastDownloadFileInfo(file, FileInfoType::Start);
  co_await Fetch(GetBundleUrl(file.path), partial, there, file.size, timeOut_);

  Outcome outcome = Judge();
  if (outcome.status == Status::DownloadEnd) {
    // The length is added after the check, so a rejected file does not count towards the finished
    // bytes.
    if (CheckAbCrc(file)) {
      localFileLength_ += downloadHandlerFile_->GetLength();
      UpdateLastDownloadFileInfo(file, FileInfoType::Finish);
      co_return;
    }
    outcome = {Status::FileCheckError, file.path, "FileCheckError, " + file.path};
  }
  if (outcome.resumable) Singleton<DownloadModel>::Ref().CutOff(file.path, downloadHandlerFile_->GetLength());
  LoginController::LoginLog(607, outcome.resumable ? "True" : outcome.log);
  Report(outcome.status, outcome.text);
  StopDownload();
  // File and journal entry go together: a resumable failure keeps both for the next attempt, other
  // failures remove both.
  if (!outcome.resumable) Discard(partial);
  UpdateLastDownloadFileInfo(file, outcome.resumable ? FileInfoType::Fail : FileInfoType::Remove);
}

/// What an earlier attempt has left of this very version.
int64_t DownloadMgr::GetLocalFileLength(const FileInfo& file, const std::string& partial) const {
  const auto known = FindPath(downloadFilesInfo_, file.path);
  // Bytes are reused when the entry is unfinished and of the same hash. If the journal says "a"
  // and the list now says "b", going on would join two versions in one file.
  if (known == downloadFilesInfo_.end() || known->finish || known->hash != file.hash) return 0;
  std::error_code missing;
  const auto length = static_cast<int64_t>(std::filesystem::file_size(partial, missing));
  if (missing) return 0;
  engine::LogInfo("Continue Download:{}, from:{}", partial, length);
  return length;
}

void DownloadMgr::UpdateLastDownloadFileInfo(FileInfo file, FileInfoType type) {
  file.finish = type == FileInfoType::Finish;
  // Start and Fail leave the bundle pending, so that it is tried again.
  if (file.finish)
    if (const auto done = FindPath(Pending(), file.path); done != Pending().end()) Pending().erase(done);
  // Remove relies on an existing entry, which DownloadFile has made with Start; for an unknown
  // path this would add one.
  const auto known = FindPath(downloadFilesInfo_, file.path);
  if (known == downloadFilesInfo_.end())
    downloadFilesInfo_.push_back(std::move(file));
  else if (type == FileInfoType::Remove)
    downloadFilesInfo_.erase(known);
  else
    *known = std::move(file);

  const std::string journal = DownloadModel::BundlePath(DownloadModel::LastDownloadFileInfo);
  // The whole journal is rewritten at each change. If that fails it is deleted, so that it does
  // not go on telling an older state.
  if (!FileTools::TouchFile(journal, WriteLastDownloadFileInfo(downloadFilesInfo_))) Discard(journal);
}

std::string DownloadMgr::PutInPlace() const {
  std::error_code failure, none;
  for (const FileInfo& file : downloadFilesInfo_) {
    // A bundle without a ".tmp" file is skipped, which lets a pass that stopped halfway be run
    // again.
    if (!file.finish || !std::filesystem::exists(Arrived(file), none)) continue;  // or it is in its place
    std::filesystem::rename(Arrived(file), DownloadModel::BundlePath(file.path), failure);
    if (failure) return failure.message();
  }
  return {};
}

void DownloadMgr::DownloadFinish() {
  engine::LogInfo("DownloadAllFiles finish.......");
  // Returning here keeps the journal and the old version number, so the next attempt finds the
  // verified bundles and tries to place them again.
  if (const std::string failure = PutInPlace(); !failure.empty()) {
    LoginController::LoginLog(607, failure);
    return Report(Status::IOError, failure);
  }
  const std::string list = DownloadModel::BundlePath(DownloadModel::VersionFileName);
  std::error_code failure;
  std::filesystem::rename(list + ".tmp", list, failure);
  // If the new list cannot take its place, the old one goes too and does not stay beside bundles
  // that have changed.
  if (failure) {
    engine::LogWarning("cannot rename {}.tmp: {}", list, failure.message());
    Discard(list);
  }
  // Not earlier: PutInPlace needs the journal to know which ".tmp" files are verified.
  Discard(DownloadModel::BundlePath(DownloadModel::LastDownloadFileInfo));
  const std::string& version = Singleton<LoginModel>::Ref().resVersion;
  engine::LogInfo("ResetResVersion :{}", version);
  // Stored after the bundles are in place; an interruption before this leaves the former version
  // on record.
  engine::Settings::SetText("ResVersion", version);
  engine::Settings::Save();
  Singleton<DownloadModel>::Ref().Failures = 0;
  LoginController::LoginLog(608);
  Report(Status::DownloadAllFinish);
}

}  // namespace Game
