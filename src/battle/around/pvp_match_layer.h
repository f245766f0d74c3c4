#pragma once

#include <string>

#include "battle/core/battle_types.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/player/player_events.h"
#include "net/connection_events.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// The wait for a rival: the seconds so far, a tip every few of them, and the way back.
class PvpMatchLayer : public BaseLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnApplicationPause(bool paused) override;
  /// Asks to stop looking. The screen stays until the server has answered.
  void OnClickClose();
  void CloseMatchLayer();

 private:
  void OnRspReconn();  // a battle that runs already takes over
  void OnMatchingEvent(int itype, int battleType, bool haveBattle);
  engine::Routine ShowTimer();
  engine::Routine ShowRivals();  // who might it be?
  void SetTime(int time);
  void SetTips();
  static std::string GetLoadingTips();

  engine::Ref<engine::Text> TextTime, TextTips, TextButtonName, TextMode, TextName;
  engine::Ref<engine::Image> ImgBg, MyBust, RivalBust;
  std::string ImgBgPath = "SglPic_Match_BgImg";
  int UpdateTipsTime = 5;
  int leftTime_ = 0;  // seconds since the screen opened
  PVP::BattleType battleType_ = PVP::BattleType::None;
  engine::RoutineHandle timer_, rivals_;

  DESCRIBE(PvpMatchLayer, BaseLayer,
           FIELDS(TextTime, TextTips, TextButtonName, TextMode, TextName, MyBust, RivalBust, ImgBgPath,
                  UpdateTipsTime),
           OPTIONAL(ImgBg), METHODS(OnClickClose),
           EVENTS(OnRspReconn, kReconnected, OnMatchingEvent, kMatching))
};

}  // namespace Game
