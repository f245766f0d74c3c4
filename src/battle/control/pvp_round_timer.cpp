/*
 * Counts a turn down against the server's clock and shows its last seconds with a number, a bar, a
 * warning and sounds. TimerStart resets the display, stores the end time and starts the repeating
 * Tick, which works out the seconds left from the server's time on each call, so a late tick does
 * not shift the end. TimeOut clears the display and announces the end by message. TakeUpTurn
 * brings the clock in line with the turn stored in the scene model.
 */
#include "battle/control/pvp_round_timer.h"

#include <algorithm>

#include "battle/core/pvp_scene_model.h"
#include "battle/perform/hero_voice_tips_controller.h"
#include "config/load_config_mgr.h"
#include "engine/motion/tween.h"
#include "foundation/fmod_component.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"

namespace Game {

DESCRIBED(PVPRoundTimer)

namespace {

constexpr const char* kCountdown = "PVPRoundTimer";

}  // namespace

void PVPRoundTimer::Start() {
  // Read before TakeUpTurn, whose first tick already compares against it.
  show_time_max_ = LoadConfigMgr::GetGlobalInt("maxShowRoundTime", show_time_max_);
  TakeUpTurn();
}

/// The battle was joined, or built anew, in the middle of a turn or before the first one.
void PVPRoundTimer::TakeUpTurn() {
  ShowRound();
  StopCountdown();
  StopTimerAudio();
  PlayEnd();
  FxCountDownWarningEffect->SetActive(false);
  const PvpSceneModel::RoundTimeOut& turn = Battle().roundTimeOut;
  // An EndTime of 0 or less leaves the clock stopped and blank.
  if (turn.EndTime > 0) OnRoundTimer(turn.TeamID, turn.EndTime);
}

void PVPRoundTimer::ShowRound() {
  // The shown number starts at 1: a RoundNum of -1 or 0 gives 1, and 4 gives 5.
  TextRound->SetText(Format(LanguageMgr::LanguageUI("battle_round"), std::max(Battle().RoundNum, 0) + 1));
}

void PVPRoundTimer::OnRoundTimer(const std::string& teamId, int endTime) {
  TimerStart(Battle().IsMyTeam(teamId), endTime);
}

void PVPRoundTimer::OnRoundTimerStop() {
  StopCountdown();
  PlayEnd();
}

void PVPRoundTimer::TimerStart(bool turnMe, int endTime) {
  mine_ = turnMe;
  // A tween still running would go on moving the bar after it has been filled.
  engine::KillTweens(*ImgTimeBar);
  ImgTimeBar->fill = 1;
  FxCountDownWarningEffect->SetActive(false);
  PlayEnd();
  StopTimerAudio();
  StopCountdown();
  if (Battle().battleStatus != PVP::BattleStatus::None) return;
  end_time_ = endTime;
  warns_ = true;
  // Real time: the server's clock does not slow down with the game.
  Invoke(kCountdown, 1, 1, [this] { Tick(); }, engine::Clock::Real);
  // Shows the time without waiting for the first repeat. It comes after Invoke, so that a turn
  // already over can cancel the repeat in TimeOut.
  Tick();
}

void PVPRoundTimer::Tick() {
  const int left = end_time_ - static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
  if (left < 1 || Battle().battleStatus != PVP::BattleStatus::None) return TimeOut();
  // With a limit of 15, 16 seconds left show nothing and 15 show the number.
  if (left > show_time_max_) {
    PlayEnd();
    FxCountDownWarningEffect->SetActive(false);
    return;
  }
  PlayStart(left);
  // Once a turn, and only with 6 seconds or more left: a turn taken up at 4 gets no warning.
  if (left >= 6 && warns_) {
    warns_ = false;
    auto& voices = Singleton<HeroVoiceTipsController>::Ref();
    voices.ResetTime();
    voices.DoTimingVoice(mine_ ? PVP::TeamType::My : PVP::TeamType::Other);
    FxCountDownWarningEffect->SetActive(true);
  }
  if (mine_) engine::FillTo(*ImgTimeBar, static_cast<float>(left) / show_time_max_, 0.3f);
  PlayTimerAudio(left);
}

void PVPRoundTimer::TimeOut() {
  StopCountdown();
  PlayEnd();
  StopTimerAudio();
  FxCountDownWarningEffect->SetActive(false);
  if (mine_) {
    engine::KillTweens(*ImgTimeBar);
    ImgTimeBar->fill = 1;
  }
  // Sent last, so listeners find the countdown already stopped.
  MessageCenter::DispatchMessage(PVP::RoleEvent::TimeOut);
}

void PVPRoundTimer::StopCountdown() {
  CancelInvoke(kCountdown);
}

void PVPRoundTimer::PlayStart(int left) {
  TranRoot->SetActive(true);
  TextTime->SetText(std::to_string(left));
  TextTime->color = left < 6 ? FontTime2 : FontTime1;
}

void PVPRoundTimer::PlayEnd() {
  TextTime->SetText("");
  TranRoot->SetActive(false);
}

// sound_ names the last sound started, so the calls of each second start it once: CountDown from
// 15 to 6, CountDown2 below that.
void PVPRoundTimer::PlayTimerAudio(int left) {
  if (left == 1) {
    FmodComponent::PlayAudioByKey("CountDown3");
  } else if (left < 6 && sound_ != "CountDown2") {
    FmodComponent::StopAudio(ticking_);
    sound_ = "CountDown2";
    hurrying_ = FmodComponent::PlayAudioByKey(sound_);
  } else if (left >= 6 && left <= 15 && sound_ != "CountDown") {
    sound_ = "CountDown";
    ticking_ = FmodComponent::PlayAudioByKey(sound_);
  }
}

void PVPRoundTimer::StopTimerAudio() {
  sound_.clear();
  // An id of -1 means no sound, so a second call stops nothing.
  for (int* id : {&ticking_, &hurrying_}) {
    if (*id >= 0) FmodComponent::StopAudio(*id);
    *id = -1;
  }
}

}  // namespace Game
