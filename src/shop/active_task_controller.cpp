#include "shop/active_task_controller.h"

#include <google/protobuf/any.pb.h>

#include <utility>

#include "foundation/start_up.h"
#include "model/active_task_model.h"
#include "model/activity_model.h"
#include "model/player_events.h"
#include "model/player_model.h"
#include "model/player_name_model.h"
#include "model/task_events.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/ActivityRequest.pb.h"
#include "proto/proto_Response/ActiveTaskResponse.pb.h"
#include "proto/proto_Response/ActivityResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/award/award_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

static const AtStart<ActiveTaskController> kStarts("ActiveTaskController");

ActiveTaskController::ActiveTaskController() {
  PBNetMgr& net = Singleton<PBNetMgr>::Ref();
  net.RegMessage(PID2061, this, &ActiveTaskController::OnRsp2061);
  net.RegMessage(PID2066, this, &ActiveTaskController::OnRsp2066);
  net.RegMessage(PID2506, this, &ActiveTaskController::OnRsp2506);
  net.RegMessage(PID2510, this, &ActiveTaskController::OnRsp2510);
}

// ---------------------------------------------------------------- the season pass

void ActiveTaskController::ShowWarOrderLayer() {
  LayerManager::ShowLayer(LayerType::WarOrderLayer, LayerKind::Screen);
}

void ActiveTaskController::ShowTaskLayer() {
  LayerManager::ShowLayer(LayerType::TaskLayer, LayerKind::PopUpTapOutside);
}

void ActiveTaskController::OnRsp2061(const Protocol::response2061& reply) {
  Singleton<ActiveTaskModel>::Ref().ParseActive(reply.active());
  Singleton<PlayerNameModel>::Ref().Clear();  // names show who has paid
  UITools::DispatchMessage(ProtRsp2061);
  UITools::DispatchMessage(kWarOrderMarksChanged);
  UITools::DispatchMessage(kWarOrderChanged);
}

void ActiveTaskController::OnRsp2066(const Protocol::response2066& push) {
  UITools::HideCommonLoadingIcon();
  Singleton<ActiveTaskModel>::Ref().ParseActive(push.active());
  Singleton<AwardController>::Ref().ShowCommonAward(push.awards(), true, "", true);
  UITools::DispatchMessage(ProtRsp2066, &push.awards());
  UITools::DispatchMessage(kWarOrderMarksChanged);
  UITools::DispatchMessage(kItemGained);
  UITools::DispatchMessage(kWarOrderChanged);
}

// ---------------------------------------------------------------- activities

void ActiveTaskController::OnReq2506(ReplyAction callback) {
  Singleton<PBNetMgr>::Ref().SendMessage(PID2506, Protocol::request2506(), std::move(callback));
}

void ActiveTaskController::ShowActiveLayer(int tabSelect, std::function<void()> callback) {
  LayerManager::ShowLayer(LayerType::MainActiveLayer, LayerKind::Screen,
                          Bundle().PutInt("tabSelect", tabSelect).PutObject("cancel", std::move(callback)));
}

void ActiveTaskController::OnRsp2506(const Protocol::response2506& reply) {
  UITools::HideCommonLoadingIcon();
  ActivityModel& model = Singleton<ActivityModel>::Ref();
  model.ClearActivityList();
  for (const auto& [id, any] : reply.activitys()) {
    Protocol::MagicLimbec subscription;
    Protocol::CommonActivity tasks;
    Protocol::SignStats days;
    if (any.UnpackTo(&subscription)) {
      Singleton<PlayerModel>::Ref().AccountInfo.subExpires = subscription.subexpires();
      model.ParseActivityMagiclimbec(id, subscription);
    } else if (any.UnpackTo(&tasks)) {
      model.ParseCommonActivity(id, tasks);
    } else if (any.UnpackTo(&days)) {
      model.ParseSignActivity(id, &days);
    }
  }
  model.SetInitActivity();
  model.InitActiviyConfig();
  UITools::DispatchMessage(kActivitiesChanged);
}

// ---------------------------------------------------------------- for players who return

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
