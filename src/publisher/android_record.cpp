/*
 * Drives the device's recorder by named calls to the current Activity, and hears back through
 * methods that the device finds by name. Start hands over the film's size and the address for
 * answers; then a film goes through preparing, recording, stopping and saving.
 * VideoRecorderCallback keeps the recording state in GameRecorderManager and marks a lost film,
 * for which the saving routine watches while it waits for the file. Permission questions share one
 * static set of answers, so one question can be open at a time. The second component passes a
 * recorder's events on to callbacks that may be unset.
 */
#include "publisher/android_record.h"

#include <fmt/format.h>

#include <chrono>
#include <filesystem>
#include <future>

#include "engine/core/log.h"
#include "engine/graphics/camera.h"
#include "engine/services/device.h"
#include "foundation/audio_mgr.h"
#include "foundation/date_time.h"
#include "foundation/language_mgr.h"
#include "publisher/activity.h"
#include "publisher/game_recorder_manager.h"

namespace Game {

// Works together with DESCRIBE in the class, whose METHODS list holds what can be called by name.
// A method that the device is to reach has to stand there too.
DESCRIBED(AndroidRecord)
DESCRIBED(ReplayKitUnity)

namespace fs = std::filesystem;

namespace {

constexpr int kMostLines = 480, kBitRate = 2'560'000, kFrameRate = 30;

// Indexed by the value of AndroidPermission, so both lists need the same order: CAMERA is 5 there
// and the sixth text here. An entry put into one list alone would ask for the wrong permission.
constexpr const char* kPermissions[] = {"ACCESS_COARSE_LOCATION",
                                        "ACCESS_FINE_LOCATION",
                                        "ADD_VOICEMAIL",
                                        "BODY_SENSORS",
                                        "CALL_PHONE",
                                        "CAMERA",
                                        "GET_ACCOUNTS",
                                        "PROCESS_OUTGOING_CALLS",
                                        "READ_CALENDAR",
                                        "READ_CALL_LOG",
                                        "READ_CONTACTS",
                                        "READ_EXTERNAL_STORAGE",
                                        "READ_PHONE_STATE",
                                        "READ_SMS",
                                        "RECEIVE_MMS",
                                        "RECEIVE_SMS",
                                        "RECEIVE_WAP_PUSH",
                                        "RECORD_AUDIO",
                                        "SEND_SMS",
                                        "USE_SIP",
                                        "WRITE_CALENDAR",
                                        "WRITE_CALL_LOG",
                                        "WRITE_CONTACTS",
                                        "WRITE_EXTERNAL_STORAGE"};

Activity& Device() {
  return Activity::Current();
}

/// With the permission at once, else when the player gives it.
void WhenPermitted(AndroidPermission permission, AndroidRecord::Answer work, const char* refusal) {
  // The work runs inside this call, before it returns; otherwise it runs later, from OnAllow.
  if (AndroidRecord::IsPermitted(permission)) return work();
  // Holds the bare pointer until the player answers, so the refusal has to outlive the call, as a
  // string literal does.
  const auto refuse = [refusal] { AndroidRecord::ShowToast(refusal); };
  AndroidRecord::RequestPermission(permission, std::move(work), refuse, refuse);
}

/// Where the recorder leaves its film.
fs::path NewFilm() {
  // Has to give the same path that the device makes of setFileName: the persistent folder, then
  // "Record.mp4".
  return engine::Device::PersistentFolder() / (std::string(AndroidRecord::VIDEO_NAME) + ".mp4");
}

/// The film may lie on another disk than the folder, and be long. Never over another film. False when it had
/// to stay.
bool Move(const fs::path& from, const fs::path& to) {
  std::error_code error;
  // A failure here is not looked at, since without the folder the rename and the copy fail too and
  // leave their own error.
  fs::create_directories(to.parent_path(), error);
  // Asked beforehand because a rename may replace an existing file without an error.
  if (fs::exists(to, error)) {
    error = std::make_error_code(std::errc::file_exists);
  } else {
    // Quick, but impossible between two disks; then the copy takes over. A successful copy clears
    // the error, so the last check sees only a real failure.
    fs::rename(from, to, error);
    if (error && fs::copy_file(from, to, error)) {
      std::error_code ignored;
      // The film has arrived by now, so a source that cannot be removed does not make the move a
      // failure.
      fs::remove(from, ignored);
    }
  }
  if (error)
    engine::LogError("The film stays in {}, {} was not possible: {}", from.string(), to.string(),
                     error.message());
  return !error;
}

void TellLoss() {
  AndroidRecord::ShowToast(LanguageMgr::LanguageUI("ui_common_film_lost"));
}

}  // namespace

AndroidRecord& AndroidRecord::Create() {
  return engine::Object::Create(ObjectName).Add<AndroidRecord>();
}

void AndroidRecord::Start() {
  Object().Persist();
  const engine::Vec2 screen = engine::ScreenSize();
  const Size size = VideoSize(static_cast<int>(screen.x), static_cast<int>(screen.y));
  Device().Call("setupVideo", size.width, size.height, kBitRate, kFrameRate);
  // Answers are addressed by these two texts. A renamed method needs its new name here and in
  // METHODS.
  Device().Call("setCallback", ObjectName, "VideoRecorderCallback");
}

void AndroidRecord::OnDestroy() {
  Device().Call("cleanUpRecorder");
}

AndroidRecord::Size AndroidRecord::VideoSize(int screen_width, int screen_height) {
  // A screen of 1920 x 1080 gives 1920 * 480 / 1080 = 853.3, cut to 853, beside 480 lines.
  const float scale = static_cast<float>(screen_width) * kMostLines / static_cast<float>(screen_height);
  return {screen_width <= kMostLines ? screen_width : static_cast<int>(scale),
          std::min(screen_height, kMostLines)};
}

// ---------------------------------------------------------------- recording

void AndroidRecord::PrepareRecorder() {
  // Otherwise the loss of an earlier film would end the saving of this one at once.
  lost_ = false;
  WhenPermitted(
      AndroidPermission::RECORD_AUDIO,
      [] {
        // Has to come before prepareRecorder, which works on the file named here.
        Device().Call("setFileName", VIDEO_NAME);
        Device().Call("prepareRecorder");
      },
      "Need microphone to record voice");
}

void AndroidRecord::StartRecording() {
  // The state changes when the device answers, in VideoRecorderCallback, and not through this
  // call.
  if (!GameRecorderManager::Instance().GetRecordState()) Device().Call("startRecording");
}
void AndroidRecord::StopRecording() {
  if (GameRecorderManager::Instance().GetRecordState()) Device().Call("stopRecording");
}
void AndroidRecord::PauseRecording() {
  Device().Call("pause");
}
void AndroidRecord::ResumeRecording() {
  Device().Call("resume");
}

void AndroidRecord::VideoRecorderCallback(const std::string& message) {
  GameRecorderManager& manager = GameRecorderManager::Instance();
  if (message == "start_record") {
    manager.SetRecordDtate(true);
    AudioMgr::UnPauseBackMusicSource();
  } else if (message == "stop_record" || message == "init_record_error") {
    // A film can still be lost after "stop_record", while its file is being finished. Then the
    // recording state is already false, no message comes from here, and MoveToGallery tells the
    // player when it sees the mark.
    lost_ = message == "init_record_error";
    if (lost_ && manager.GetRecordState()) TellLoss();  // nobody will save it
    manager.SetRecordDtate(false);
  }
}

// ---------------------------------------------------------------- finished films

void AndroidRecord::SaveVideoToGallery() {
  WhenPermitted(
      AndroidPermission::WRITE_EXTERNAL_STORAGE, [this] { saving_ = Run(MoveToGallery()); },
      "Need WRITE_EXTERNAL_STORAGE to save video");
}

std::string AndroidRecord::VideoName() {
  return "Video_" + DateTime::Now().ToString("yyyy_M_d_H_m_s") + ".mp4";
}

engine::Routine AndroidRecord::MoveToGallery() {
  co_await engine::NextFrame();
  // The name is made once and kept, since it contains the second: a later call would refresh the
  // gallery for a file that does not exist.
  const fs::path film = NewFilm(), saved = engine::Device::VideoFolder() / VideoName();
  // Looks again until one of the two happens; there is no time limit.
  co_await engine::Until([this, film] { return lost_ || fs::is_regular_file(film); });
  if (lost_) co_return TellLoss();
  // On a thread of its own, so that a long copy does not hold up the frames. The future is a
  // member because SaveAtOnce may have to wait for the same move.
  moving_ = std::async(std::launch::async, Move, film, saved);
  co_await engine::Until(
      [this] { return moving_.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
  // A shared future stays valid after get, so a later wait in SaveAtOnce returns immediately.
  if (!moving_.get()) co_return TellLoss();
  ShowToast("Save Video Success!");
  co_await engine::NextFrame();
  RefreshGallery(saved.string());
  AudioMgr::UnPauseBackMusicSource();
}

void AndroidRecord::SaveAtOnce() {
  if (!IsPermitted(AndroidPermission::WRITE_EXTERNAL_STORAGE)) return;
  Device().Call("cleanUpRecorder");  // once the film is complete
  // A move under way must end first, or two moves would reach for one film. If it succeeded, the
  // file is usually gone and nothing is left to do.
  if (moving_.valid()) moving_.wait();
  if (fs::exists(NewFilm())) Move(NewFilm(), engine::Device::VideoFolder() / VideoName());
}

void AndroidRecord::RefreshGallery(const std::string& path) {
  Device().Call("refreshGallery", path);
}
void AndroidRecord::OpenGallery() {
  Device().Call("openGallery");
}
void AndroidRecord::ShowToast(const std::string& message) {
  Device().Call("makeToast", message);
}

void AndroidRecord::ShareAndroid(const std::string& body, const std::string& subject, const std::string& url,
                                 const std::string& filePath, const std::string& mimeType, bool chooser,
                                 const std::string& chooserText) {
  const std::string stream = !url.empty() ? url : filePath.empty() ? "" : "file://" + filePath;
  Device().Call("share", mimeType, subject, body, stream, chooser ? chooserText : "");
}

// ---------------------------------------------------------------- permissions

std::string AndroidRecord::GetPermissionStrr(AndroidPermission permission) {
  return std::string("android.permission.") + kPermissions[static_cast<size_t>(permission)];
}

bool AndroidRecord::IsPermitted(AndroidPermission permission) {
  return Device().Call("hasPermission", GetPermissionStrr(permission)).ToBool();
}

void AndroidRecord::RequestPermission(AndroidPermission permission, Answer onAllow, Answer onDeny,
                                      Answer onDenyAndNeverAskAgain) {
  // Stored before the device is asked, since the answer may come during the call. A new question
  // replaces the answers of one still open.
  onAllowCallback = std::move(onAllow);
  onDenyCallback = std::move(onDeny);
  onDenyAndNeverAskAgainCallback = std::move(onDenyAndNeverAskAgain);
  Device().Call("requestPermission", GetPermissionStrr(permission));
}

/// Each question is answered once.
void AndroidRecord::Answered(Answer& answer) {
  // Taken out and all three cleared before the call, because the chosen answer may itself ask for
  // a permission, whose answers would otherwise be wiped out.
  const Answer chosen = std::move(answer);
  onAllowCallback = onDenyCallback = onDenyAndNeverAskAgainCallback = nullptr;
  if (chosen) chosen();
}

void AndroidRecord::OnAllow() {
  Answered(onAllowCallback);
}
void AndroidRecord::OnDeny() {
  Answered(onDenyCallback);
}
void AndroidRecord::OnDenyAndNeverAskAgain() {
  Answered(onDenyAndNeverAskAgainCallback);
}

// ---------------------------------------------------------------- the other phones

namespace {

engine::Ref<ReplayKitUnity> g_replay_kit;

}  // namespace

ReplayKitUnity& ReplayKitUnity::Instance() {
  if (!g_replay_kit) {
    engine::Object& object = engine::Object::Create("ReplayKitBridge");
    object.Persist();
    engine::LogInfo("ADDING REPLAYKIT SCRIPT{}", object.Name());
    // Awake fills g_replay_kit while the component is added; the return below relies on that.
    object.Add<ReplayKitUnity>();
  }
  return *g_replay_kit;
}

void ReplayKitUnity::Awake() {
  if (!g_replay_kit) g_replay_kit = this;
}
void ReplayKitUnity::OnDestroy() {
  engine::LogInfo("~ReplayKitBridge was destroy");
}
void ReplayKitUnity::InitReplayKitUnity() {
  engine::LogInfo("Init Ios ReplayKitUntiy");
}

void ReplayKitUnity::OnStartRecording() {
  // Calling an empty std::function throws, hence the test here and in the four handlers below.
  if (onStartRecordingCallback) onStartRecordingCallback();
}
void ReplayKitUnity::OnCancelRecording() {
  if (onCancelRecordingCallback) onCancelRecordingCallback();
}
void ReplayKitUnity::OnStopRecording() {
  if (onStopRecordingCallback) onStopRecordingCallback();
}
void ReplayKitUnity::OnStopRecordingWithError(const std::string& error) {
  if (onStopRecordingWithErrorCallback) onStopRecordingWithErrorCallback(error);
}
void ReplayKitUnity::OnFinishPreview(const std::string& activityType) {
  if (onFinishPreviewCallback) onFinishPreviewCallback(activityType);
}

}  // namespace Game
