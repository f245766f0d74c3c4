/*
 * Brings the downloaded bundles to the version that the server offers, and discards those that
 * prove bad. Start lets CheckUpgradeRes decide whether there is something to do; then Execute
 * fetches the new list, checks it, compares it with what is installed and asks the player, whose
 * answer leads to the upgrade or back to the login. The steps share the versions kept in Settings,
 * the flags in Downloads() and the routine behind g_asking. While the game runs, single bundles
 * are dropped or fetched by the installed list.
 */
#include "net/check_download_mgr.h"

#include <algorithm>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <set>

#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "engine/services/settings.h"
#include "engine/services/web_request.h"
#include "foundation/app_info.h"
#include "foundation/asset_bundle.h"
#include "foundation/asset_bundle_model.h"
#include "foundation/file_tools.h"
#include "foundation/language_mgr.h"
#include "foundation/screens.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "net/download_asset.h"
#include "net/download_mgr.h"
#include "net/login_controller.h"
#include "net/login_model.h"
#include "net/signature.h"
#include "net/update_files.h"
#include "net/update_heartbeat.h"

namespace Game {

namespace fs = std::filesystem;

namespace {

using Host = engine::Ref<engine::Component>;

// What the asset loader asks for.
const bool kLoaderKnows = [] {
  AssetBundle::DropDownload = &CheckDownloadMgr::DropBundle;
  AssetBundle::Fetch = &CheckDownloadMgr::CheckNeedDownloadFile;
  return true;
}();

constexpr float kListTimeOut = 10, kBundleTimeOut = 600;
constexpr int kPutOffFor = 12 * 60 * 60;  // seconds
// 16 << 20 is 16777216 bytes. The limit applies while the list is received and again before it is
// read.
constexpr uintmax_t kLongestList = 16 << 20;
constexpr const char* kWipedFor = "WipedForResVersion";  // the server's version then
constexpr const char *kPutOff = "PutOffResVersion", *kPutOffUntil = "PutOffResVersionUntil";
constexpr const char* kUseless = "UselessResVersion";  // the latest with something useless in it

DownloadModel& Downloads() {
  return Singleton<DownloadModel>::Ref();
}
LoginController& Login() {
  return Singleton<LoginController>::Ref();
}

std::string InstalledList() {
  return DownloadModel::BundlePath(DownloadModel::VersionFileName);
}
std::string BuiltInList() {
  return AssetBundleModel::ResRealPath + "/" + DownloadModel::VersionFileName;
}
std::string NewList() {
  // The new list lies beside the installed one, so a failed or refused check leaves the installed
  // list as it was.
  return InstalledList() + ".tmp";
}

engine::Routine Execute(Host host);
engine::RoutineHandle g_asking;  // of the latest check

void AskForList(Host host) {
  // Two routines at once would write to the same list file.
  g_asking.Stop();
  g_asking = host->Run(Execute(host));
}

void ShowError(const std::string& message, Host host) {
  engine::LogWarning("{}", message);
  const auto again = [host] {
    // Tested when the player answers, since the host may be gone by then.
    if (host) AskForList(host);
  };
  CheckDownloadMgr::AskToTryAgain(message, again, CheckDownloadMgr::PutOff);
}

bool IsPutOff(const std::string& version) {
  const int64_t left = engine::Settings::GetInt(kPutOffUntil) - std::time(nullptr);
  // The upper limit guards against a clock that was set back: put off for 12 hours and then set
  // back by a day, 36 hours would be left, and the delay no longer counts.
  return version == engine::Settings::GetText(kPutOff) && left > 0 && left <= kPutOffFor;
}

void OnAccept() {
  Downloads().UpgradeResFinish = false;
  Screens::Get().Leave();
  Screens::Get().Go(Screens::Place::Upgrade);
}

void OnRefuse() {
  LoginController::LoginLog(605);
  // IsAsking reads this flag; left set, it could still report an open question after the refusal.
  Downloads().UpgradeResFinish = false;
  Downloads().Clear();
  if (Login().ReturnToLoginScene()) return;
  Screens::Get().CloseTop();
  Login().LoginStep(LoginModel::LoginStep::LoginScene);
}

void ShowDownloadLayer(const std::string& size) {
  Screens::Get().Ask({.kind = Screens::Question::Kind::Confirm,
                      .rank = Screens::Question::Rank::Replaces,
                      .words = Format(LanguageMgr::LanguageUI("system_7"), size),
                      .button = LanguageMgr::LanguageUI("system_11"),
                      .yes = OnAccept,
                      .no = OnRefuse});
}

/// What is wrong with a list that has arrived; empty when it can be used.
std::string ReadNewList(const std::string& signature, FileInfos& files) {
  std::error_code ignored;
  std::string text;
  // The size is checked first so that an oversized file is never loaded. If it cannot be
  // determined, file_size returns the largest possible value, so a missing file is refused here
  // too.
  if (fs::file_size(NewList(), ignored) > kLongestList || !FileTools::ReadWhole(NewList(), text))
    return "unreadable list";
  // The signature covers the text as it arrived, so it is checked before anything is parsed.
  // Without a key Execute fetches no signature, and the same condition skips the check here.
  if (!AppInfo::updateKey.empty() && !VerifySignature(text, signature, AppInfo::updateKey))
    return "wrong signature";
  UpdateList list = ReadResVersionFile(text);
  if (!list.sound) return "unreadable list";
  // `files` is touched only once the list has passed every check.
  files = std::move(list.files);
  return {};
}

/// Bundles that were not downloaded are those that came with the program, whatever the last list has left
/// out.
FileInfos ReadInstalled() {
  std::string list, built_in;
  FileTools::ReadWhole(InstalledList(), list);
  FileTools::ReadWhole(BuiltInList(), built_in);
  FileInfos installed = ReadResVersionFile(list).files;
  std::error_code ignored;
  for (DownloadModel::FileInfo& file : ReadResVersionFile(built_in).files)
    if (!fs::exists(DownloadModel::BundlePath(file.path), ignored)) installed.push_back(std::move(file));
  return installed;
}

void ProcressUpdateFile(const FileInfos& list) {
  FileInfos pending = GetUpdateFiles(list, ReadInstalled(), DownloadMgr::GetLastDownloadFileInfos());
  engine::LogInfo("CompareUpdateFile:{}, updateFile count:{}", DownloadModel::VersionFileName,
                  pending.size());
  // Has to be computed before the move, which takes the entries out of `pending`.
  const int64_t size = DownloadModel::GetUpdateFileSize(pending);
  Downloads().FileInfos = std::move(pending);
  ShowDownloadLayer(DownloadModel::GetByteStr(size));
}

/// Asks the resource server for its list, then the player.
engine::Routine Execute(Host host) {
  const std::string address = DownloadMgr::GetBundleUrl(DownloadModel::VersionFileName);
  engine::LogInfo("DownloadResVersion:{}", address);
  Login().LoginStep(LoginModel::LoginStep::HotUpdate);
  LoginController::LoginLog(602);

  engine::WebRequest request = engine::WebRequest::Get(address);
  // A destructor does this so that the request also ends when the routine is stopped while it
  // waits at a co_await.
  const struct Release {
    ~Release() { request.Abort(); }  // another check writes the same file
    engine::WebRequest& request;
  } release{request};
  request.SetTimeout(kListTimeOut).SetMost(kLongestList).ToFile(NewList()).Send(host);
  co_await request;
  engine::WebRequest signature;
  // The signature is asked for only when there is a list to check and a key to check it with.
  // Otherwise the request stays empty, and ReadNewList does not look at its text.
  if (request.Reply().Ok() && !AppInfo::updateKey.empty()) {
    signature = engine::WebRequest::Get(address + ".sig");
    signature.SetTimeout(kListTimeOut).Send(host);
    co_await signature;
  }

  FileInfos list;
  std::string error = request.Reply().error;
  // A transfer that went well can still bring a bad list, so the verdict on the content replaces
  // the transfer's error.
  if (request.Reply().Ok()) error = ReadNewList(signature.Reply().text, list);
  if (!error.empty()) {
    std::error_code ignored;
    // A list that was turned down must not stay behind under the name of a received one.
    fs::remove(NewList(), ignored);
    const std::string message = Format(LanguageMgr::LanguageUI("system_6"), error, request.Reply().status);
    ShowError(message, host);
    LoginController::LoginLog(603, message);
    co_return;
  }
  engine::LogInfo("File successfully downloaded and saved to {}", NewList());
  LoginController::LoginLog(604);
  ProcressUpdateFile(list);
}

/// Whether a downloaded file, if it is there, is as its list says.
bool IsAsPublished(const DownloadModel::FileInfo& file) {
  const std::string path = DownloadModel::BundlePath(file.path);
  std::error_code ignored;
  // Lets RejectDownloads run through the whole list even if some of its bundles were never
  // downloaded.
  if (!fs::exists(path, ignored)) return true;
  try {
    return FileTools::GetMD5(path) == file.crc;
  } catch (const std::exception&) {
    // A file that cannot be read counts as damaged here, so the release is not blamed for it.
    return false;
  }
}

/// The version that is installed now has come with something useless in it.
void RememberAsUseless() {
  // Has to run while "ResVersion" is still set; both callers delete the setting only afterwards.
  // With no version installed, nothing is marked.
  if (const std::string version = engine::Settings::GetText("ResVersion"); !version.empty())
    engine::Settings::SetText(kUseless, version);
}

/// The bundles that are being fetched one by one.
std::set<std::string>& Underway() {
  static std::set<std::string> paths;
  return paths;
}

/// Under a name of its own until it has proved to be whole.
engine::Routine DownloadOneFileOc(Host host, DownloadModel::FileInfo file) {
  // Marks the path as busy for as long as the routine lives. The destructor frees it on every way
  // out, so a bundle whose download failed can be asked for again.
  const struct Entry {
    explicit Entry(std::string name) : path(std::move(name)) { Underway().insert(path); }
    ~Entry() { Underway().erase(path); }
    std::string path;
  } underway(file.path);
  const std::string address = DownloadMgr::GetBundleUrl(file.path);
  const std::string target = DownloadModel::BundlePath(file.path), arrived = target + ".single";
  engine::LogInfo("Download:{} ===> {}", address, target);
  engine::WebRequest request = engine::WebRequest::Get(address);
  request.SetTimeout(kBundleTimeOut)
      .SetMost(static_cast<uint64_t>(std::max<int64_t>(0, file.size)))
      .ToFile(arrived)
      .Send(host);
  co_await request;
  if (!request.Reply().Ok()) {
    engine::LogError("{}", request.Reply().error);
    co_return;
  }
  std::error_code failure;
  // Only a file with the listed checksum gets the real name. Until the rename, the loader finds
  // the old bundle or none, but not a half-written one.
  if (FileTools::GetMD5(arrived) == file.crc) {
    fs::rename(arrived, target, failure);
    if (failure)
      engine::LogError("cannot rename {}: {}", arrived, failure.message());
    else
      engine::LogInfo("File successfully downloaded and saved to {}", target);
  } else {
    engine::LogError("{} has arrived damaged", file.path);
    fs::remove(arrived, failure);
  }
}

}  // namespace

// --- the check

bool CheckDownloadMgr::Start(engine::Component* host) {
  if (!CheckUpgradeRes()) return false;
  // Also needed by IsAsking, which answers false as long as this flag is not set.
  Downloads().UpgradeResFinish = true;        // a login again would only come back here
  if (!g_asking.Running()) AskForList(host);  // who taps again and again would never get an answer
  return true;
}

bool CheckDownloadMgr::CheckUpgradeRes() {
  const std::string installed = engine::Settings::GetText("ResVersion");
  const std::string& offered = Singleton<LoginModel>::Ref().resVersion;
  engine::LogInfo("resVersion:{}, serverResVersion:{}", installed, offered);
  // The useless mark and the delay are kept in Settings, while NotThisTime is kept in the model.
  // All three are tested before CheckResVersionError, since that can delete every download.
  if (!offered.empty() && (offered == engine::Settings::GetText(kUseless) ||
                           offered == Downloads().NotThisTime || IsPutOff(offered)))
    return false;
  // If the offered version simply differs from the installed one, the right side is not evaluated
  // and nothing is wiped: with 5 installed and 6 offered, the bundles of 5 stay for the
  // comparison.
  return (!offered.empty() && offered != installed) || CheckResVersionError();
}

void CheckDownloadMgr::StopDownload() {
  g_asking.Stop();
}

void CheckDownloadMgr::AskToTryAgain(const std::string& message, std::function<void()> again,
                                     std::function<void()> without) {
  using Question = Screens::Question;
  // If kPatience were 3, the first two failures would offer just another try, and the third would
  // also offer to go on without the update.
  if (++Downloads().Failures < DownloadModel::kPatience) {
    Screens::Get().Ask({.rank = Question::Rank::Replaces, .words = message, .yes = again});
    return;
  }
  const auto go_on = [without] {
    // CheckUpgradeRes compares with this, so the login that follows is not held up by the same
    // version again.
    Downloads().NotThisTime = Singleton<LoginModel>::Ref().resVersion;
    Downloads().UpgradeResFinish = false;
    Downloads().Clear();
    // Runs last, so that the caller's step already finds the flags and the file list reset.
    if (without) without();
  };
  Screens::Get().Ask({.kind = Question::Kind::Confirm,
                      .rank = Question::Rank::Replaces,
                      .words = message + "\n" + LanguageMgr::LanguageUI("ui_upgrade_without"),
                      .button = LanguageMgr::LanguageUI("system_11"),
                      .yes = go_on,
                      .no = again});
}

void CheckDownloadMgr::PutOff() {
  // The version is stored along with the time, so a different one is offered at once.
  engine::Settings::SetText(kPutOff, Singleton<LoginModel>::Ref().resVersion);
  engine::Settings::SetInt(kPutOffUntil, static_cast<int>(std::time(nullptr)) + kPutOffFor);
  engine::Settings::Save();
}

bool CheckDownloadMgr::IsAsking() {
  // Another scene or dialog may have swept the update's away, unanswered.
  return Downloads().UpgradeResFinish && (g_asking.Running() || Screens::Get().IsAsking());
}

bool CheckDownloadMgr::CheckResVersionError() {
  const std::string loaded = LoadConfigMgr::GetGlobalText("version"),
                    installed = engine::Settings::GetText("ResVersion");
  const std::string& offered = Singleton<LoginModel>::Ref().resVersion;
  engine::LogInfo("cfgResVersion:{}, serverResVersion:{}", loaded, offered);
  if (loaded.empty() || offered.empty()) return false;
  // No error if tables, server and settings agree, or if the settings name no version. With tables
  // at 6 but 7 both offered and installed, the downloads do not match their label and are wiped.
  if (loaded == offered && (installed.empty() || installed == offered)) return false;
  // A release whose tables name another version than its server would be fetched for ever.
  if (engine::Settings::GetText(kWipedFor) == offered) return false;
  ClearDownLoadRes();
  engine::Settings::SetText(kWipedFor, offered);
  engine::Settings::Save();
  return true;
}

// --- at start-up

void CheckDownloadMgr::CheckAndClearAppVersion() {
  const std::string last = engine::Settings::GetText("AppVersionCode");
  engine::LogUsual("CheckAppVersion appVer:{},SvnVersion:{} ", last, AppInfo::SvnVersion);
  if (last == AppInfo::SvnVersion) return;
  // No stored number means a first start: there is nothing to clear, and only the number is
  // written.
  if (!last.empty()) {
    ClearDownLoadRes();
    // The useless mark goes as well, so a release that the previous program could not use is
    // offered to this one.
    for (const char* key : {"ServerName", "ServerID", "UserName", kUseless}) engine::Settings::Delete(key);
  }
  // Stored after the clearing, so a start that is cut short in between clears again the next time.
  engine::Settings::SetText("AppVersionCode", AppInfo::SvnVersion);
  engine::Settings::Save();
}

void CheckDownloadMgr::ClearDownLoadRes() {
  engine::LogUsual("ClearDownLoadRes start");
  const std::string folder = DownloadModel::BundlePath();
  std::error_code failure;
  if (fs::exists(folder, failure)) {
    fs::remove_all(folder, failure);
    // A failure here is only logged; the version is forgotten all the same.
    if (failure) engine::LogWarning("cannot delete {}: {}", folder, failure.message());
    engine::LogUsual("CheckAppVersion del {} finish", folder);
  }
  // With no installed version, CheckUpgradeRes treats whatever is offered as new. Saving the
  // settings is left to the callers.
  engine::Settings::Delete("ResVersion");
  DownloadAsset::ClearDownLoadRes();
  DownloadAsset::ClearVersionMd5File();
  engine::LogUsual("ClearDownLoadRes end");
}

bool CheckDownloadMgr::HasDownloads() {
  std::error_code none;
  // is_empty also answers false when it fails, for example because the folder is missing, so the
  // error code has to be tested after it.
  return !fs::is_empty(DownloadModel::BundlePath(), none) && !none;
}

void CheckDownloadMgr::RejectDownloads() {
  std::string list;
  // If each downloaded file matches its checksum, the release itself is at fault and is marked. A
  // single mismatch points to damage on this device, and the same version may be fetched again.
  if (FileTools::ReadWhole(InstalledList(), list) &&
      std::ranges::all_of(ReadResVersionFile(list).files, IsAsPublished))
    RememberAsUseless();
  ClearDownLoadRes();
  engine::Settings::Save();
}

bool CheckDownloadMgr::CheckObb() {
  engine::LogInfo("CheckObb obb:{}", AppInfo::obb);
  if (AppInfo::obb == "0") return false;
  const std::string path = DownloadModel::GetVersionMd5FilePath();
  std::string marker;
  // The marker must hold exactly the expected text with "_1" at its end; a missing, unreadable or
  // older marker means that the download is needed.
  const bool needed =
      !FileTools::ReadWhole(path, marker) || marker != DownloadModel::GetVersionMd5File() + "_1";
  engine::LogInfo("CheckObb versionMd5FilePath:{}, needDownloadObb:{}", path, needed ? "True" : "False");
  if (!needed) return false;
  Login().LoginStep(LoginModel::LoginStep::DownloadObb);
  Screens::Get().Go(Screens::Place::Obb);
  return true;
}

// --- while the game runs

bool CheckDownloadMgr::CheckNeedDownloadFile(std::string_view bundle) {
  std::string list;
  // False means that no download can help, as there is no installed list or the bundle is not on
  // it.
  if (!FileTools::ReadWhole(InstalledList(), list)) return false;
  const auto file = FindBundle(list, bundle);
  if (!file) return false;
  UpdateHeartbeat& host = UpdateHeartbeat::Instance();
  // A bundle already on its way is not fetched twice, yet the answer is still true. The routine
  // takes its own copy of the entry because it outlives this call.
  if (!Underway().contains(file->path)) host.Run(DownloadOneFileOc(&host, *file));
  return true;
}

bool CheckDownloadMgr::DropBundle(std::string_view bundle) {
  const std::string path = DownloadModel::BundlePath(bundle);
  std::error_code failure;
  if (!std::ifstream(path)) return false;  // what cannot be read may be sound
  std::string list;
  FileTools::ReadWhole(InstalledList(), list);
  const auto listed = FindBundle(list, bundle);
  // Decided before the file is removed, because IsAsPublished accepts a missing file. An entry
  // with another path says nothing about this one.
  const bool came_useless = listed && listed->path == bundle && IsAsPublished(*listed);
  if (!fs::remove(path, failure)) return false;
  engine::LogWarning("{} {}", bundle,
                     came_useless ? "has come useless" : "was damaged and will be fetched again");
  if (came_useless) RememberAsUseless();
  // ReadInstalled trusts the list without looking for the files, so an entry left here would pass
  // for an installed bundle and not be fetched again.
  if (!list.empty()) FileTools::TouchFile(InstalledList(), WithoutBundle(list, bundle));
  // Makes the next check see a difference from the offered version and ask for the update, unless
  // that version has been marked useless.
  engine::Settings::Delete("ResVersion");
  engine::Settings::Save();
  return true;
}

std::string CheckDownloadMgr::DownloadDebugInfo() {
  std::string info, list;
  if (fs::exists(NewList())) info += "updateFiles.tmp exit.  \n";
  // The installed list is appended in full, the new one is only mentioned.
  if (FileTools::ReadWhole(InstalledList(), list)) info += "updateFiles exit.  \n" + list;
  return info;
}

}  // namespace Game
