#pragma once

#include <string>

#include "battle/core/battle_events.h"
#include "battle/core/battle_reconnect_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace Game {

/// The clock of a turn. It follows the server's time, shows the last seconds, and says when they are over.
class PVPRoundTimer : public engine::Component {
 public:
  void TimerStart(bool turnMe, int endTime);  // server time in seconds

  void Start() override;
  void OnDestroy() override { StopTimerAudio(); }

 private:
  void OnRoundTimer(const std::string& teamId, int endTime);
  void OnRoundTimerStop();
  void ShowRound();
  void TakeUpTurn();

  void Tick();
  void TimeOut();
  void StopCountdown();
  void PlayStart(int left);
  void PlayEnd();
  void PlayTimerAudio(int left);
  void StopTimerAudio();

  engine::Ref<engine::Object> TranRoot;  // the number and what belongs to it
  engine::Ref<engine::Text> TextTime, TextRound;
  engine::Ref<engine::Image> ImgTimeBar;
  engine::Ref<engine::Object> FxCountDownWarningEffect;
  engine::Color FontTime1, FontTime2;  // of the number, and of the last five seconds

  int show_time_max_ = 15;  // from here on the number shows
  int end_time_ = 0;
  bool mine_ = false;
  bool warns_ = false;  // the warning is still to come
  std::string sound_;
  int ticking_ = -1, hurrying_ = -1;

  DESCRIBE(PVPRoundTimer, engine::Component,
           FIELDS(TranRoot, TextTime, TextRound, ImgTimeBar, FxCountDownWarningEffect, FontTime1, FontTime2),
           EVENTS(OnRoundTimer, PVP::RoleEvent::RoundTimer, OnRoundTimerStop, PVP::RoleEvent::RoundTimerStop,
                  ShowRound, PVP::CardEvent::EventTurnEvent, ShowRound, PVP::RoleEvent::ReConnectInitTurn,
                  TakeUpTurn, BattleReconnectController::RebuiltEvent,  //
                  TakeUpTurn, PvpSceneController::TurnGoesOnEvent))
};

}  // namespace Game
