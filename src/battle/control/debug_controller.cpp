/*
 * Carries out the entries of the battle menu. Those that end or leave a battle put their work into
 * the callback of a confirmation box, so that nothing is sent before the player agrees. The log
 * and the display messages need no question and go out at once.
 */
#include "battle/control/debug_controller.h"

#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "engine/core/log.h"
#include "foundation/app_info.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/debug_model.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "ui/parts/ui_tools.h"

namespace Game {

namespace {

std::string Words(const char* key) {
  return LanguageMgr::LanguageUI(key);
}

void GiveUp() {
  Net().Req1121(Constant::SurrenderEmojiID);
  BattleResult& result = Battle().battleResult;
  // Only a result that exists and is not marked IsShowResultImmd is shown from here, without a
  // request. In the other cases the request goes out.
  if (!result.HasResult || result.IsShowResultImmd) return Net().OnReq1113(1);
  // It is decided already, and only the replay lags behind.
  engine::LogUsual("OnClickExit ShowEnd....................");
  result.ShowEnd();
}

void LeaveWatching() {
  // The fight is left, and then the scene changed, only in the callback of this request.
  Net().Req1130(Battle().WatcherUserID, 2, [] {
    Net().ExitFight();
    PVP::Stage::Screens().EnterHomeScene();
  });
}

}  // namespace

void DebugController::OnClickExit() {
  UITools::ShowConfirm("", Words("ui_battle_7"), Words("UI_Common_Alert_Dialog_Prefab_2"), GiveUp);
}
void DebugController::OnClickExitWatch() {
  UITools::ShowConfirm(Words("ui_battle_6"), LeaveWatching);
}
void DebugController::OnExitTrialMode() {
  UITools::ShowConfirm(Words("ui_battle_41"), [] { Net().OnReq1113(1); });
}

void DebugController::OnClickWin() {
  if (!AppInfo::IsDebug() || Battle().IsSpectator()) return;
  // A finished game does not even bring up the question.
  if (Hand().CheckGameFinish()) return;
  UITools::ShowConfirm(Words("ui_battle_5"), [] {
    AudioMgr::StopEffect();
    Net().OnReq1113(2);
  });
}

void DebugController::ShowFightLog() {
  Net().ShowFightLog();
}
void DebugController::DispatchShowFPS() {
  MessageCenter::DispatchMessage(DebugModel::ShowFPSChange);
}
void DebugController::DispatchShowBattleUIChange() {
  MessageCenter::DispatchMessage(DebugModel::ShowBattleUIChange);
}

}  // namespace Game
