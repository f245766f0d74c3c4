#include "lobby/player_controller.h"

#include "foundation/app_info.h"
#include "foundation/start_up.h"
#include "lobby/player_model.h"
#include "net/login_model.h"
#include "net/sdk_manager.h"

namespace Game {

static const AtStart<PlayerController> kStarts("PlayerController");

void PlayerController::ShowUserCenter() {
  const PlayerModel::Account& account = Singleton<PlayerModel>::Ref().AccountInfo;
  SDKManager::GetInstance().DoUserCenter(account.userId, account.nickname);
}

void PlayerController::ShowCustomer(bool enterGame) {
  const PlayerModel& player = Singleton<PlayerModel>::Ref();
  SDKManager::GetInstance().ServiceShowService(
      Singleton<LoginModel>::Ref().serverID, player.AccountInfo.userId, player.AccountInfo.nickname,
      player.BaseInfo.playerLv, player.BaseInfo.vipLevel, AppInfo::BundleVersion,
      Singleton<SDKData>::Ref().Uuid, enterGame);
}

}  // namespace Game
