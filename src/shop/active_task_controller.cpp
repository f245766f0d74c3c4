#include "shop/active_task_controller.h"

#include <utility>

#include "foundation/start_up.h"
#include "model/player_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/ActivityRequest.pb.h"
#include "proto/proto_Response/ActivityResponse.pb.h"
#include "ui/award/award_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

static const AtStart<ActiveTaskController> kStarts("ActiveTaskController");

ActiveTaskController::ActiveTaskController() {
  Singleton<PBNetMgr>::Ref().RegMessage(PID2510, this, &ActiveTaskController::OnRsp2510);
}

void ActiveTaskController::OnReq2510(ReplyAction callback) {
  Singleton<PBNetMgr>::Ref().SendMessage(PID2510, Protocol::request2510(), std::move(callback));
}

void ActiveTaskController::ShowBackRewardLayer(std::function<void()> callback) {
  LayerManager::ShowLayer(LayerType::BackAwardLayer, LayerKind::PopUpTapOutside,
                          Bundle().PutObject("callback", std::move(callback)));
}

void ActiveTaskController::OnRsp2510(const Protocol::response2510& reply) {
  Singleton<PlayerModel>::Ref().AccountInfo.comebackAwardTime = 0;
  Singleton<AwardController>::Ref().ShowCommonAward(reply.awards(), true, "", true);
  UITools::DispatchMessage(ProtRsp2510);
  LayerManager::CloseLayerJustName(LayerType::BackAwardLayer);
}

}  // namespace Game
