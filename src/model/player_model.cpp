#include "model/player_model.h"

#include "battle/core/pvp_scene_model.h"
#include "config/load_config_mgr.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "model/collecting_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

static const AtStart<PlayerModel> kStarts("PlayerModel");
static const AtLogin kInfo("PlayerModel.ParsePlayerInfo", [](const Protocol::response1002& reply) {
  Singleton<PlayerModel>::Ref().ParsePlayerInfo(reply);
});
static const AtLogin kCools("PlayerModel.AddCoolDown", [](const Protocol::response1002& reply) {
  Singleton<PlayerModel>::Ref().AddCoolDown(reply);
});

void PlayerModel::ParsePlayerInfo(const Protocol::response1002& reply) {
  const Protocol::Account& account = reply.pyr().actinfo();
  const Protocol::Base& base = reply.pyr().baseinfo();
  AccountInfo = {account.uuid(), account.userid(), account.nickname(), account.comebackawardtime()};
  BaseInfo = {base.viplevel(), base.playerlv(), base.battlecount(), base.newhandchangename()};
  BaseInfo.favouriteCardId = base.favouritecardid();
  BaseInfo.logCount = base.beatpoints();
  BaseInfo.maxLog = LoadConfigMgr::GetGlobalInt("maxNumOfNewPlayerLog");
  CollectingModel::ParseAvatar(base.avatar(), BaseInfo.avatarID, BaseInfo.avatarFrameID);
}

void PlayerModel::AddCoolDown(const Protocol::response1002& reply) {
  _Cools.clear();
  for (const Protocol::CoolDown& entry : reply.pyr().cools()) _Cools.push_back({entry.what(), entry.count()});
}

bool PlayerModel::IsMyTeam(std::string_view teamId) {
  return Singleton<PvpSceneModel>::Ref().IsMyTeam(teamId);
}

bool PlayerModel::IsMyTeam(int userId) {
  return IsMyTeam(std::to_string(userId));
}

}  // namespace Game
