#pragma once

#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace Game {

/// The clock of a draft: a bar that runs dry, and the seconds, large and loud for the last five.
class UIPeakTimerogerss : public engine::Component {
 public:
  static constexpr int COUNT_DOWN_SECONDS = 5;

  /// `totalTime`: a full bar, in seconds. `endTime`: by the server's clock.
  void Init(int totalTime, int endTime, bool isMy);
  void Stop();

  void Awake() override { CountDownEffect->SetActive(false); }
  void OnDestroy() override { Stop(); }

 private:
  engine::Routine Tick(int endTime);
  void RefreshUI(int time);
  void PlayTimerAudio(int sec);
  void StopTimerAudio();
  void DoFillProgress(int leftTime);

  engine::Ref<engine::Image> ImgProgress;
  engine::Ref<engine::Text> TextTime;
  engine::Ref<engine::Object> CountDownEffect, SideMine, SideTheirs;  // whose time it is
  engine::Color DefaultColor, CustomColor;                            // his own, and his rival's
  int _totalTime = 0;
  engine::RoutineHandle timer_;
  engine::Tween swell_, fill_;
  int _curPlayAudioID = -1;  // of the ticking; -1: none

  DESCRIBE(UIPeakTimerogerss, engine::Component,
           FIELDS(ImgProgress, TextTime, CountDownEffect, SideMine, SideTheirs, DefaultColor, CustomColor))
};

/// A stage of the tournament: its number and name.
class UIPeakStageIcon : public engine::Component {
 public:
  void Init(int stage, const std::string& name);
  void Active() { Show(true); }
  void UnActive() { Show(false); }

 private:
  void Show(bool on);

  engine::Ref<engine::Text> TextNO, TextName;
  engine::Ref<engine::Image> ImageOn;
  engine::Color _TextNOColorOn{1, 1, 1, 1}, _TextNOColorOff{0.275f, 0.133f, 0.039f, 1};
  engine::Color _TextNameColorOn{1, 0.98f, 0.753f, 1}, _TextNameColorOff{0.329f, 0.161f, 0.047f, 1};

  DESCRIBE(UIPeakStageIcon, engine::Component,
           FIELDS(TextNO, TextName, ImageOn, _TextNOColorOn, _TextNOColorOff, _TextNameColorOn,
                  _TextNameColorOff))
};

}  // namespace Game
