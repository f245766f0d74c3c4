#include "net/login_controller.h"

#include "battle/core/pvp_scene_controller.h"
#include "engine/core/log.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "net/pb_net_mgr.h"
#include "ui/game_scene_manager.h"
#include "ui/layer_manager.h"

namespace Game {

LoginController::LoginController() : _mPBNetMgr(Singleton<PBNetMgr>::Ref()) {}

void LoginController::StartLogin(engine::Component*, int, bool, StatusCallback callback) {
  callback(ClientSocket::EStatus::CONN_ERR);
}

bool LoginController::ReturnToLoginScene() {
  if (GameSceneManager::GetCurScene() == SceneType::LoginScene.Name) return false;
  ClearData();
  return true;
}

void LoginController::ClearData() {
  Singleton<PvpSceneController>::Ref().ExitFight();
  LayerManager::GetInstance().ClearSceneData();
  StartUp::ClearModels();
  GameSceneManager::Instance().EnterLoginScene(true);
  _reconnectCount = 0;
  _isReconnectIng = false;
  _isReconnectTimeOut = false;
}

void LoginController::LoginStep(LoginModel::LoginStep step) {
  engine::LogInfo("LoginStep {}", static_cast<int>(step));
  MessageCenter::DispatchMessage(LoginStepEvent, static_cast<int>(step));
}

void LoginController::LoginLog(int code, const std::string& info) {
  engine::LogInfo("LoginLog {} {}", code, info);
}

}  // namespace Game
