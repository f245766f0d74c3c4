/*
 * Plays the part of the phone's Activity on a desktop: OnCall picks the action by the method's
 * name, and an unknown name goes to the publisher as a line of text. For films it keeps size, file
 * and address from the setup calls, which therefore come before preparing and starting. Results go
 * back as the same messages a phone would send, through Report.
 */
#include "publisher/desktop_activity.h"

#include "engine/core/log.h"
#include "engine/services/device.h"
#include "engine/services/film_recorder.h"
#include "engine/window/window.h"
#include "foundation/screens.h"

namespace Game {

DesktopActivity::DesktopActivity() = default;
DesktopActivity::~DesktopActivity() = default;

engine::Value DesktopActivity::OnCall(std::string_view method, engine::Args arguments) {
  // A missing argument reads as empty text or 0, so a short call never reaches past the list.
  const auto text = [&](size_t i) { return i < arguments.size() ? arguments[i].ToText() : std::string(); };
  const auto number = [&](size_t i) {
    return i < arguments.size() ? static_cast<int>(arguments[i].ToInt()) : 0;
  };

  if (method == "QBSDK2BridgeDoInit") return publisher.CallFunc(text(0), "doInit", text(1));
  if (method == "QBSDK2BridgeCallFunc") return publisher.CallFunc(text(0), text(1), text(2));
  if (method == "GetDeviceId") return engine::Device::UniqueId();
  if (method == "ExitGame") {
    engine::LeaveGame();

  } else if (method == "com.vorlen.wendmark.AndroidUtil.GetAndroidVersion") {
    // Asked for one reason: whether this device can record.
    constexpr int kRecent = 30;
    return engine::FilmRecorder::Available() ? kRecent : 0;
  } else if (method == "setupVideo") {
    width_ = number(0), height_ = number(1), bit_rate_ = number(2), rate_ = number(3);
  } else if (method == "setCallback") {
    object_ = text(0), method_ = text(1);
  } else if (method == "setFileName") {
    film_file_ = engine::Device::PersistentFolder() / (text(0) + ".mp4");
  } else if (method == "prepareRecorder") {
    PrepareRecorder();
  } else if (method == "startRecording") {
    StartRecording();
  } else if (method == "stopRecording") {
    StopRecording();
  } else if (method == "pause" || method == "resume") {
    if (film_) film_->SetPaused(method == "pause");
  } else if (method == "cleanUpRecorder") {
    // Blocks until the recorder has ended, so that a caller can look for the film right
    // afterwards.
    if (film_) film_->WaitForEnd();
    film_ = nullptr;

  } else if (method == "hasPermission") {
    return true;
  } else if (method == "requestPermission") {
    // Nobody is asked. The answer goes to the object named by setCallback, which has to have come
    // first.
    Tell(object_, "OnAllow", {});
  } else if (method == "refreshGallery") {
    // Nobody here keeps a list of films.
  } else if (method == "openGallery") {
    engine::Device::OpenFolder(engine::Device::VideoFolder());
  } else if (method == "makeToast") {
    Screens::Get().Tell(text(0));

  } else {
    std::string report(method);
    for (size_t i = 0; i < arguments.size(); ++i) report += " " + text(i);
    publisher.Hear(std::move(report));
  }
  return {};
}

void DesktopActivity::Report(const char* text) const {
  Tell(object_, method_, text);
}

/// What an earlier film has left must not pass for the next one.
void DesktopActivity::PrepareRecorder() {
  film_ = nullptr;
  std::error_code error;
  std::filesystem::remove(film_file_, error);
  // Below 2 a side would be rounded to 0 in StartRecording. A film that was not there to remove is
  // no error.
  const bool ready = engine::FilmRecorder::Available() && width_ > 1 && height_ > 1 && !error;
  Report(ready ? "init_record_success" : "init_record_error");
}

void DesktopActivity::StartRecording() {
  if (film_) return;
  // Halving and doubling makes both sides even: 853 becomes 852, and 480 stays.
  const engine::FilmRecorder::Settings settings{.file = film_file_,
                                                .width = width_ / 2 * 2,
                                                .height = height_ / 2 * 2,
                                                .bit_rate = bit_rate_,
                                                .rate = rate_};
  film_ = engine::FilmRecorder::Start(settings, [this] { LoseFilm(); });
  Report(film_ ? "start_record" : "init_record_error");
}

void DesktopActivity::StopRecording() {
  if (!film_) return;
  // Said before the file is complete. Until Finish answers, film_ stays set and StartRecording
  // does nothing; a failure follows as "init_record_error".
  Report("stop_record");
  film_->Finish([this](bool complete) {
    if (!complete) return LoseFilm();
    film_ = nullptr;
  });
}

void DesktopActivity::LoseFilm() {
  engine::LogError("The film could not be written to {}", film_file_.string());
  // Let go before the report, so that whoever hears it finds no film running.
  film_ = nullptr;
  Report("init_record_error");
}

}  // namespace Game
