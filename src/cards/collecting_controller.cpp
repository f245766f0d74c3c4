#include "cards/collecting_controller.h"

#include <any>
#include <utility>

#include "battle/core/pvp_scene_model.h"
#include "battle/core/team.h"
#include "config/battle_tables.h"
#include "foundation/message_center.h"
#include "foundation/start_up.h"
#include "model/collecting_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/BattleRequest.pb.h"
#include "proto/proto_Response/BattleResponse.pb.h"

namespace Game {

static const AtStart<CollectingController> kStarts("CollectingController");

CollectingController::CollectingController() {
  Singleton<PBNetMgr>::Ref().RegMessage(1121, this, &CollectingController::OnRsp1121);
}

void CollectingController::Req1121(int emojiID) {
  const PVP::TeamPtr team = Singleton<PvpSceneModel>::Ref().GetMyTeam();
  if (!team) return;
  Protocol::request1121 request;
  request.set_teamid(team->TeamId);
  request.set_emoji(emojiID);
  Singleton<PBNetMgr>::Ref().SendMessage(1121, request, {}, true,
                                         PBNetMgr::EnumLoadingStyle::WeakNetWorkLoading);
}

void CollectingController::OnRsp1121(const Protocol::response1121& rsp) {
  const auto* record = Cfg_Emotion_JsonReader::GetConfig(rsp.emoji());
  if (!record) return;
  CollectingModel::EmojiIcon emoji{record->id, record->activeItem, record->image, -1};
  MessageCenter::DispatchMessage(PlayEmojiEvent, std::any(std::move(emoji)),
                                 Singleton<PvpSceneModel>::Ref().IsMyTeam(rsp.teamid()));
}

}  // namespace Game
