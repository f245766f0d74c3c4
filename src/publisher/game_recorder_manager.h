#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"

namespace Game {

class AndroidRecord;
class ImageDrag;

/// Films the game when the player wants it: from a button that floats over every screen, or each battle by
/// itself. Lives as long as the game.
class GameRecorderManager : public engine::Component {
 public:
  static constexpr engine::Event<> UpdateImageDragEvent{"GameRecorderManager.UpdateImageDrag"};
  static GameRecorderManager& Instance();

  bool JudgeMechineSupportRecording() const;
  /// Recording is switched off for everybody.
  bool ForceCloseRecording() const { return _openRecording == 0; }
  /// What the player has chosen: 1 a button, 2 off, 3 every battle; 0 nothing yet.
  int GetPlayerRecorderData() const;
  /// Ends a recording that runs, without a film.
  void SavePlayerRecorderData(int sign);
  /// For each new scene, and after a new choice: shows or hides the button, or films the battle that begins.
  void JudgeShowRecorder();

  void StartRecorder();
  void StopRecorder();    // and saves the film
  void CancelRecorder();  // without a film
  void PlayRecorder();    // starts or stops
  void StopAutoRecorder();

  void SetRecordDtate(bool isStart);  // as the recorder tells
  bool GetRecordState() const { return _isRecording; }
  void OnStartIosRecording() { SetRecordDtate(true); }
  void OnStopIosRecording() { SetRecordDtate(false); }

  void LoadDragWindow();
  void HideDragWindow();
  void OnClickOpenGallery();

  void Awake() override;
  void OnEnable() override { _isPaused = false; }
  void OnApplicationPause(bool paused) override;
  void OnApplicationFocus(bool focused) override { _isPaused = !focused; }
  /// A film that runs, or is not saved yet, still is.
  void OnApplicationQuit() override;
  void OnDestroy() override;

 private:
  bool _isRecording = false;
  bool _isPaused = false;
  int _openRecording = 0;
  int _androidSupportRecrodAPI = 0;
  engine::Ref<AndroidRecord> _androidUtils;
  engine::Ref<ImageDrag> _imageDrap;

  DESCRIBE(GameRecorderManager, engine::Component)
};

}  // namespace Game
