#pragma once

#include <functional>
#include <future>
#include <string>

#include "engine/core/component.h"

namespace Game {

enum class AndroidPermission {
  ACCESS_COARSE_LOCATION,
  ACCESS_FINE_LOCATION,
  ADD_VOICEMAIL,
  BODY_SENSORS,
  CALL_PHONE,
  CAMERA,
  GET_ACCOUNTS,
  PROCESS_OUTGOING_CALLS,
  READ_CALENDAR,
  READ_CALL_LOG,
  READ_CONTACTS,
  READ_EXTERNAL_STORAGE,
  READ_PHONE_STATE,
  READ_SMS,
  RECEIVE_MMS,
  RECEIVE_SMS,
  RECEIVE_WAP_PUSH,
  RECORD_AUDIO,
  SEND_SMS,
  USE_SIP,
  WRITE_CALENDAR,
  WRITE_CALL_LOG,
  WRITE_CONTACTS,
  WRITE_EXTERNAL_STORAGE
};

/// The way to the device's screen recorder, which answers to this object by its name: sets it up, asks for
/// permissions, and brings finished films to where the user keeps his.
class AndroidRecord : public engine::Component {
 public:
  using Answer = std::function<void()>;

  static constexpr const char* ObjectName = "AndroidRecord";
  static constexpr const char* VIDEO_NAME = "Record";
  static AndroidRecord& Create();

  void PrepareRecorder();
  void StartRecording();
  void StopRecording();
  void PauseRecording();
  void ResumeRecording();
  void SaveVideoToGallery();
  /// The same without a later frame, and without questions: the game is being left.
  void SaveAtOnce();
  /// The next film waits: it would take this one's place.
  bool IsSaving() const { return saving_.Running(); }

  static bool IsPermitted(AndroidPermission permission);
  static void RequestPermission(AndroidPermission permission, Answer onAllow, Answer onDeny,
                                Answer onDenyAndNeverAskAgain);
  static std::string GetPermissionStrr(AndroidPermission permission);
  static void RefreshGallery(const std::string& path);
  static void OpenGallery();
  static void ShowToast(const std::string& message);
  static void ShareAndroid(const std::string& body, const std::string& subject, const std::string& url,
                           const std::string& filePath, const std::string& mimeType, bool chooser,
                           const std::string& chooserText);

  // What the device answers.
  void VideoRecorderCallback(const std::string& message);
  void OnAllow();
  void OnDeny();
  void OnDenyAndNeverAskAgain();

  void Start() override;
  void OnDestroy() override;

  /// Of the film for this screen: never more than 480 lines.
  struct Size {
    int width, height;
  };
  static Size VideoSize(int screen_width, int screen_height);
  /// "Video_2021_3_5_9_7_2.mp4", after the local time.
  static std::string VideoName();

 private:
  engine::Routine MoveToGallery();
  static void Answered(Answer& answer);

  inline static Answer onAllowCallback, onDenyCallback, onDenyAndNeverAskAgainCallback;
  engine::RoutineHandle saving_;
  std::shared_future<bool> moving_;  // the last film; whether it could be
  bool lost_ = false;                // there will be no film to save

  DESCRIBE(AndroidRecord, engine::Component,
           METHODS(VideoRecorderCallback, OnAllow, OnDeny, OnDenyAndNeverAskAgain))
};

/// The screen recorder of the other phones. This edition has none: it does nothing, and answers false.
class ReplayKitUnity : public engine::Component {
 public:
  static ReplayKitUnity& Instance();
  void InitReplayKitUnity();
  void StartRecording() {}
  void CancelRecording() {}
  void StopRecording() {}
  bool IsScreenRecorderAvailable() const { return false; }
  bool IsRecording() const { return false; }
  bool IsCameraEnabled() const { return false; }
  void SetCameraEnabled(bool) {}
  bool IsMicrophoneEnabled() const { return false; }
  void SetMicrophoneEnabled(bool) {}

  // What that recorder answers.
  void OnStartRecording();
  void OnCancelRecording();
  void OnStopRecording();
  void OnStopRecordingWithError(const std::string& error);
  void OnFinishPreview(const std::string& activityType);

  inline static std::function<void()> onStartRecordingCallback, onCancelRecordingCallback,
      onStopRecordingCallback;
  inline static std::function<void(const std::string&)> onStopRecordingWithErrorCallback,
      onFinishPreviewCallback;

  void Awake() override;
  void OnDestroy() override;

  DESCRIBE(ReplayKitUnity, engine::Component,
           METHODS(OnStartRecording, OnCancelRecording, OnStopRecording, OnStopRecordingWithError,
                   OnFinishPreview))
};

}  // namespace Game
