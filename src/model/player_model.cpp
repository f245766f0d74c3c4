/*
 * Copies the signed-in player's data out of the login reply and tells which functions the server
 * has opened. Two login handlers fill separate parts, the account with its base data and the
 * cool-downs. Function states are looked up in functionSweitchMap under the names that
 * GetFunctionName gives.
 */
#include "model/player_model.h"

#include <algorithm>
#include <array>

#include "battle/core/pvp_scene_model.h"
#include "config/load_config_mgr.h"
#include "config/settings_tables.h"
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

std::string_view PlayerModel::GetFunctionName(FunctionType type) {
  // The index is the value of FunctionType, so the names must stay in the order of that enum.
  static constexpr std::array<std::string_view, 7> kNames = {
      "exchangeCodeSwitch", "guideSwitch",       "duelModeSwitch",              "peakModSwitch",
      "taskSwitch",         "signInAwardSwitch", "crystalExtractPurchaseSwitch"};
  const auto index = static_cast<size_t>(type);
  return index < kNames.size() ? kNames[index] : std::string_view();
}

PlayerModel::FunctionState PlayerModel::GetFunctionState(FunctionType type) const {
  const auto found = functionSweitchMap.find(GetFunctionName(type));
  // A function of which nothing is known is closed. The clamp keeps the cast within the enum: -1
  // becomes Close, 5 becomes Used.
  return found == functionSweitchMap.end() ? FunctionState::Close
                                           : static_cast<FunctionState>(std::clamp(found->second, 0, 2));
}

int PlayerModel::GetFunctionParameter(FunctionType type) {
  const auto* row = Cfg_FunctionSwitch_JsonReader::GetConfig(GetFunctionName(type));
  return row ? row->parameter : 0;
}

void PlayerModel::ParsePlayerInfo(const Protocol::response1002& reply) {
  const Protocol::Account& account = reply.pyr().actinfo();
  const Protocol::Base& base = reply.pyr().baseinfo();
  AccountInfo = {account.uuid(), account.userid(), account.nickname(), account.comebackawardtime()};
  // Fills the first four members in the order of their declaration and resets the others to their
  // defaults, so the single assignments have to follow it.
  BaseInfo = {base.viplevel(), base.playerlv(), base.battlecount(), base.newhandchangename()};
  BaseInfo.favouriteCardId = base.favouritecardid();
  BaseInfo.logCount = base.beatpoints();
  BaseInfo.maxLog = LoadConfigMgr::GetGlobalInt("maxNumOfNewPlayerLog");
  CollectingModel::ParseAvatar(base.avatar(), BaseInfo.avatarID, BaseInfo.avatarFrameID);
}

void PlayerModel::AddCoolDown(const Protocol::response1002& reply) {
  // Without this, a second login would list every entry twice.
  _Cools.clear();
  for (const Protocol::CoolDown& entry : reply.pyr().cools()) _Cools.push_back({entry.what(), entry.count()});
}

bool PlayerModel::IsMyTeam(std::string_view teamId) {
  return Singleton<PvpSceneModel>::Ref().IsMyTeam(teamId);
}

bool PlayerModel::IsMyTeam(int userId) {
  // Sides are compared as text, so 42 is looked up as "42".
  return IsMyTeam(std::to_string(userId));
}

}  // namespace Game
