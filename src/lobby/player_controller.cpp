#include "lobby/player_controller.h"

#include <algorithm>

#include "foundation/app_info.h"
#include "foundation/message_center.h"
#include "foundation/start_up.h"
#include "model/card_model.h"
#include "model/player_model.h"
#include "model/player_name_model.h"
#include "net/login_model.h"
#include "net/pb_net_mgr.h"
#include "net/sdk_manager.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "ui/award/award_controller.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/tiles/common_card_simple.h"
#include "ui/tiles/player_name.h"

namespace Game {

static const AtStart<PlayerController> kStarts("PlayerController");

PlayerController::PlayerController() {
  PBNetMgr& net = Singleton<PBNetMgr>::Ref();
  net.RegMessage(PID1604, this, &PlayerController::OnRsp1604);
  net.RegMessage(PID1616, this, &PlayerController::OnRsp1616);
  net.RegMessage(PID1617, this, &PlayerController::OnRsp1617);
}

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

void PlayerController::OnReq1605(Constant::EnumGameModelType ty) {
  if (ty == lastGameModelType_) return;
  lastGameModelType_ = ty;
  Protocol::request1605 request;
  request.set_ty(static_cast<int>(ty));
  Singleton<PBNetMgr>::Ref().SendMessage(PID1605, request);
}

void PlayerController::OnReq1617(const std::vector<int>& userIds, ReplyAction callback) {
  if (userIds.empty()) return;
  Protocol::request1617 request;
  request.mutable_userid()->Add(userIds.begin(), userIds.end());
  Singleton<PBNetMgr>::Ref().SendMessage(PID1617, request, std::move(callback));
}

void PlayerController::OnReq1617(int userId, ReplyAction callback) {
  if (userId >= kFirstPlayerId) OnReq1617(std::vector{userId}, std::move(callback));
}

void PlayerController::OnReq1618(int stepId) {
  PlayerModel::Base& player = Singleton<PlayerModel>::Ref().BaseInfo;
  if (player.IsLogLimited()) return;
  Protocol::request1618 request;
  request.set_stepid(stepId);
  Singleton<PBNetMgr>::Ref().SendMessage(PID1618, request);
  ++player.logCount;
}

void PlayerController::OnRsp1604(const Protocol::response1604& push) {
  if (push.isalert() == 0)
    Singleton<AwardController>::Ref().ShowCommonAward(push.awards(), true, "", true);
  else
    AwardController::RefreshAward(push.awards());
  MessageCenter::DispatchMessage(RefreshPlayerInfo);
}

void PlayerController::OnRsp1616(const Protocol::response1616& push) {
  for (const auto& [name, state] : push.unlocks())
    Singleton<PlayerModel>::Ref().functionSweitchMap.insert_or_assign(name, state);
  MessageCenter::DispatchMessage(RefreshUnlockFunc);
}

void PlayerController::OnRsp1617(const Protocol::response1617& reply) {
  const bool paid = reply.activestate() > 0;
  Singleton<PlayerNameModel>::Ref().SavePlayerNameData(
      {reply.nickname(), reply.userid(), paid, reply.attention()});
  MessageCenter::DispatchMessage(RefreshPlayerNameEvent, reply.userid(), reply.nickname(), reply.attention(),
                                 reply.activestate());
}

PlayerName* PlayerController::ShowPlayerName(const PlayerNickName& nameData, engine::Object* parent,
                                             int fontSize, const std::string& fontColor) {
  PlayerName* shown = parent ? parent->GetBelow<PlayerName>(true) : nullptr;
  if (!shown) {
    shown = UxShareManager::CreateShareUI<PlayerName>(UxShareManager::PlayerName, parent);
    if (!shown) return nullptr;
    shown->FontSize = fontSize;
    shown->FontColor = fontColor;
  }
  shown->SetNickNameData(nameData);
  return shown;
}

void PlayerController::ChangePlayNameData(PlayerName* playerName, const std::string& name, bool battlePass,
                                          bool attention) {
  if (!playerName) return;
  playerName->ChangeNickName(name);
  playerName->ChangeBattlePass(battlePass);
  playerName->ChangeFriendAttention(attention);
}

void PlayerController::AddPreLoadCommonCardSimple() {
  GameSceneManager::Instance().AddPreLoadFunc([] {
    const auto& cards = Singleton<CardModel>::Ref().Get();
    const auto hero =
        std::ranges::find(cards, CardItemType::HeroCard, [](const auto& card) { return card->ty; });
    if (hero == cards.end()) return;
    std::vector<CommonCardSimple*> tiles;
    for (int i = 0; i < 64; ++i) {
      auto* tile = UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple);
      if (!tile) break;
      tile->Init((*hero)->id);
      tiles.push_back(tile);
    }
    for (CommonCardSimple* tile : tiles) tile->DoRecycle();
  });
}

}  // namespace Game
