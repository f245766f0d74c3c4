/*
 * Starts the lobby. The arena rank goes to SystemOpenModel first; then a newcomer gets the
 * renaming tutorial, whose follow-up enters the home scene again, and everyone else gets music,
 * the main screen and the arena's reconnection at once.
 */
#include "lobby/home_scene.h"

#include "arena/peak_controller.h"
#include "foundation/fmod_component.h"
#include "foundation/singleton.h"
#include "lobby/main_ui_controller.h"
#include "lobby/unlock/system_open_model.h"
#include "model/battles/new_arena_model.h"
#include "model/player/player_model.h"
#include "net/login_controller.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "publisher/game_recorder_manager.h"
#include "tasks/tutorial_controller.h"

namespace Game {

DESCRIBED(HomeScene)

void HomeScene::Start() {
  const auto& standard = Singleton<NewArenaModel>::Ref().standard;
  // Without a standard record the rank counts as 0.
  Singleton<SystemOpenModel>::Ref().Init(standard ? standard->rank() : 0);
  if (Singleton<PlayerModel>::Ref().BaseInfo.isNewbie)
    Singleton<TutorialController>::Ref().TriggerTutorial(
        TutorialController::TutorialType::ForceChangeName,
        {.next = [] { GameSceneManager::Instance().EnterHomeScene(true); }});
  else
    LoadUILobby();
  // Runs on both paths, also while a newcomer has no lobby yet.
  GameRecorderManager::Instance().JudgeShowRecorder();
}

void HomeScene::LoadUILobby() {
  FmodComponent::PlayBGMByKey("UxMain");
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  PeakController::StartPeakByReconnect();
  LoginController::LoginLog(801);
}

}  // namespace Game
