#include "lobby/home_scene.h"

#include "foundation/fmod_component.h"
#include "foundation/singleton.h"
#include "lobby/main_ui_controller.h"
#include "net/login_controller.h"
#include "net/game_recorder_manager.h"

namespace Game {

void HomeScene::Start() {
  LoadUILobby();
  GameRecorderManager::Instance().JudgeShowRecorder();
}

void HomeScene::LoadUILobby() {
  FmodComponent::PlayBGMByKey("UxMain");
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  LoginController::LoginLog(801);
}

}  // namespace Game
