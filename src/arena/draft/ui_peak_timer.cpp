/*
 * Runs the draft's countdown as a bar, a number and sounds, all measured against the server's
 * clock. Init stops whatever ran before, sets the bar going as one long tween and starts Tick,
 * which refreshes the number and sound once a second. Stop ends all of these together and also
 * serves OnDestroy. The small stage icon at the end merely switches between two sets of colours.
 */
#include "arena/draft/ui_peak_timer.h"

#include <algorithm>
#include <string>

#include "foundation/fmod_component.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"

namespace Game {

DESCRIBED(UIPeakTimerogerss)
DESCRIBED(UIPeakStageIcon)

namespace {

constexpr float kPlainSize = 24, kLargestSize = 56, kLargeSize = 30;
constexpr float kSwellSeconds = 0.3f;

int Now() {
  return static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
}

}  // namespace

void UIPeakTimerogerss::Init(int totalTime, int endTime, bool isMy) {
  // Without this an earlier Tick would go on writing its own time over the new one.
  Stop();
  // Must be set before RefreshUI and DoFillProgress, which both cap the time by it.
  _totalTime = totalTime;
  ImgProgress->fill = 1;
  ImgProgress->color = isMy ? DefaultColor : CustomColor;
  SideMine->SetActive(isMy);
  SideTheirs->SetActive(!isMy);
  RefreshUI(totalTime);
  DoFillProgress(endTime - Now());
  timer_ = Run(Tick(endTime));
}

void UIPeakTimerogerss::Stop() {
  if (CountDownEffect) CountDownEffect->SetActive(false);
  swell_.Kill();
  fill_.Kill();
  timer_.Stop();
  StopTimerAudio();
}

engine::Routine UIPeakTimerogerss::Tick(int endTime) {
  // The time left is computed afresh from the clock on each round, so late wake-ups do not add up.
  // The last round shows 0.
  for (int left = endTime - Now(); left >= 0; left = endTime - Now()) {
    RefreshUI(left);
    co_await engine::Seconds(1);
  }
}

void UIPeakTimerogerss::RefreshUI(int time) {
  // Before the stage has properly begun more than the total may be left: 33 seconds of 30 show as
  // 30.
  time = std::min(time, _totalTime);
  // A swell still running would keep writing its font size over the one set below.
  swell_.Kill();
  CountDownEffect->SetActive(false);
  if (time > COUNT_DOWN_SECONDS) {
    TextTime->font_size = kPlainSize / TextTime->unit;
    TextTime->SetText(std::to_string(time) + LanguageMgr::LanguageUI("ui_lobby_peak_count_down_unit"));
  } else {
    TextTime->font_size = kLargestSize / TextTime->unit;
    // The number jumps to size 56 and shrinks to 30 in 0.3 seconds, again for each of the last
    // seconds.
    swell_ = engine::ValueTo(
        *TextTime, [text = TextTime] { return text->font_size; },
        [text = TextTime](float size) { text->font_size = size; }, kLargeSize / TextTime->unit,
        kSwellSeconds);
    CountDownEffect->SetActive(time > 0);  // anew, so that it pulses
    TextTime->SetText(std::to_string(time));
  }
  PlayTimerAudio(time);
}

void UIPeakTimerogerss::PlayTimerAudio(int sec) {
  // The ticking starts once and its ID is kept, so the following seconds do not start it again.
  // The sound at zero is not remembered, so StopTimerAudio does not cut it off.
  if (sec > COUNT_DOWN_SECONDS)
    StopTimerAudio();
  else if (sec < 1)
    FmodComponent::PlayAudioByKey("CountDown3");
  else if (_curPlayAudioID < 0)
    _curPlayAudioID = FmodComponent::PlayAudioByKey("CountDown2");
}

void UIPeakTimerogerss::StopTimerAudio() {
  if (_curPlayAudioID >= 0) FmodComponent::StopAudio(_curPlayAudioID);
  _curPlayAudioID = -1;
}

void UIPeakTimerogerss::DoFillProgress(int leftTime) {
  if (leftTime <= 0 || _totalTime <= 0) return;
  // With 12 of 30 seconds left the bar starts at 0.4 and empties in 12 seconds. With 33 left it
  // stays full for 3 seconds, then empties in 30.
  ImgProgress->fill = std::min(1.f, static_cast<float>(leftTime) / static_cast<float>(_totalTime));
  fill_ = engine::FillTo(*ImgProgress, 0, static_cast<float>(std::min(leftTime, _totalTime)))
              .SetEase(engine::Ease::Linear)
              .SetDelay(static_cast<float>(std::max(0, leftTime - _totalTime)));
}

void UIPeakStageIcon::Init(int stage, const std::string& name) {
  TextNO->SetText(std::to_string(stage));
  TextName->SetText(name);
}

void UIPeakStageIcon::Show(bool on) {
  ImageOn->Object().SetActive(on);
  TextNO->color = on ? _TextNOColorOn : _TextNOColorOff;
  TextName->color = on ? _TextNameColorOn : _TextNameColorOff;
}

}  // namespace Game
