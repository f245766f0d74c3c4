#include "shop/active_task_controller.h"

#include <algorithm>
#include <utility>

#include "config/item_tables.h"
#include "config/task_tables.h"
#include "foundation/constant.h"
#include "foundation/message_center.h"
#include "foundation/start_up.h"
#include "model/player_events.h"
#include "model/player_name_model.h"
#include "model/red_point_events.h"
#include "model/shop_model.h"
#include "model/task_events.h"
#include "net/pb_net_mgr.h"
#include "net/sdk_manager.h"
#include "proto/proto_Request/ActiveTaskRequest.pb.h"
#include "proto/proto_Response/ActiveTaskResponse.pb.h"
#include "proto/proto_Response/ActivityResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "shop/payment.h"
#include "shop/ticket/ui_war_order_layer.h"
#include "tasks/activities/ui_main_active_dialog.h"
#include "ui/award/award_controller.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

const AtStart<ActiveTaskController> kStartActiveTaskController("ActiveTaskController");

template <class Request>
void Send(int number, const Request& request, ReplyAction callback, bool showLoading = false) {
  Singleton<PBNetMgr>::Ref().SendMessage(number, request, std::move(callback), showLoading);
}

/// The item of an award as it was given, before anything was converted; 0 for one without.
int ItemOf(const Protocol::CAwardMsg& award) {
  return award.realaward().bagitem().itemid();
}

bool IsCurrency(int item) {
  return item == Constant::CoinItemId || item == Constant::DiamondItemId ||
         item == Constant::AppearanceItemId;
}

}  // namespace

ActiveTaskController::ActiveTaskController() {
  PBNetMgr& net = Singleton<PBNetMgr>::Ref();
  using Self = ActiveTaskController;
  net.RegMessage(2061, this, &Self::OnRsp2061);
  net.RegMessage(2064, this, &Self::OnRsp2064);
  net.RegMessage(2065, this, &Self::OnRsp2065);
  net.RegMessage(2066, this, &Self::OnRsp2066);
  net.RegMessage(2067, this, &Self::OnRsp2067);
  net.RegMessage(2068, this, &Self::OnRsp2068);
  net.RegMessage(2069, this, &Self::OnRsp2069);
  net.RegMessage(2070, this, &Self::OnRsp2070);
  net.RegMessage(2071, this, &Self::OnRsp2071);
  net.RegMessage(2072, this, &Self::OnRsp2072);
  net.RegMessage(2505, this, &Self::OnRsp2505);
  net.RegMessage(2506, this, &Self::OnRsp2506);
  net.RegMessage(2507, this, &Self::OnRsp2507);
  net.RegMessage(2508, this, &Self::OnRsp2508);
  net.RegMessage(2510, this, &Self::OnRsp2510);
}

// ---------------------------------------------------------------- requests

void ActiveTaskController::OnReq2061(ReplyAction callback) {
  Send(2061, Protocol::request2061(), std::move(callback), true);
}

void ActiveTaskController::OnReq2064(int activeLv, AwardType awardType, ReplyAction callback) {
  Protocol::request2064 request;
  request.set_activelv(activeLv);
  request.set_awardtype(static_cast<int>(awardType));
  Send(2064, request, std::move(callback), true);
}

void ActiveTaskController::OnReq2065(int activeLv, AwardType awardType, int itemId, AnimType animType,
                                     ReplyAction callback) {
  Protocol::request2065 request;
  request.set_activelv(activeLv);
  request.set_awardtype(static_cast<int>(awardType));
  request.set_sitemid(itemId);
  request.set_animtype(static_cast<int>(animType));
  Send(2065, request, std::move(callback));
}

void ActiveTaskController::OnReq2066(ReplyAction callback) {
  Send(2066, Protocol::request2066(), std::move(callback), true);
}

void ActiveTaskController::OnReq2067(ReplyAction callback) {
  Send(2067, Protocol::request2067(), std::move(callback));
}

void ActiveTaskController::OnReq2068(ReplyAction callback) {
  Send(2068, Protocol::request2068(), std::move(callback));
}

void ActiveTaskController::OnReq2069(ActiveTaskModel::ActiveType activeType, int taskId, int itemId,
                                     ReplyAction callback) {
  Protocol::request2069 request;
  request.set_activetype(static_cast<int>(activeType));
  request.set_taskid(taskId);
  request.set_sitemid(itemId);
  Send(2069, request, std::move(callback));
}

void ActiveTaskController::OnReq2070(ReplyAction callback) {
  Send(2070, Protocol::request2070(), std::move(callback));
}

void ActiveTaskController::OnReq2071(ReplyAction callback) {
  Send(2071, Protocol::request2071(), std::move(callback));
}

void ActiveTaskController::OnReq2072(int selectItemId, AnimType animType, ReplyAction callback) {
  Protocol::request2072 request;
  request.set_selectitemid(selectItemId);
  request.set_animtype(static_cast<int>(animType));
  Send(2072, request, std::move(callback));
}

// ---------------------------------------------------------------- what the season ticket brings

void ActiveTaskController::ShowActiveAward(const Awards& awards, int awardLevel, AwardType awardType) {
  const int track = static_cast<int>(awardType);
  if (IsCurrency(ItemOf(awards[0]))) {
    Award(awards).Keep().LetFly();
    return MessageCenter::DispatchMessage(kLevelRewardTaken, awardLevel, track);
  }
  Award(awards).Present([=] { MessageCenter::DispatchMessage(kLevelRewardTaken, awardLevel, track); });
  MessageCenter::DispatchMessage(kEntriesChanged);
}

void ActiveTaskController::ShowAward(const Awards& awards, bool liftTicket) {
  if (awards.empty()) return;
  if (awards.size() > 1 || ItemOf(awards[0]) != Constant::ActiveItemId) return Award(awards).Present();
  const Award applause(awards);
  applause.Keep();
  MessageCenter::DispatchMessage(kWarOrderShowsBefore);
  if (liftTicket) MessageCenter::DispatchMessage(kWarOrderLifted);
  applause.LetFly();
}

void ActiveTaskController::ShowSignAward(const Awards& awards) {
  if (awards.empty()) return;
  if (awards.size() == 1 && IsCurrency(ItemOf(awards[0])) && !ActiveTasks().IsOptionalItemReward)
    return Award(awards).Keep().LetFly();
  Award(awards).Present();
}

void ActiveTaskController::OnRsp2061(const Protocol::response2061& reply) {
  ActiveTasks().ParseActive(reply.active());
  Singleton<PlayerNameModel>::Ref().Clear();  // names show who has paid
  MessageCenter::DispatchMessage(kWarOrderTold);
  MessageCenter::DispatchMessage(kWarOrderMarksChanged);
  MessageCenter::DispatchMessage(kWarOrderChanged);
}

void ActiveTaskController::OnRsp2064(const Protocol::response2064& reply) {
  enum RewardType { kGiven = 1, kChooseCard, kChooseItem };
  const int level = reply.activelv();
  const auto track = static_cast<AwardType>(reply.awardtype());
  const auto claim = [this, level, track](AnimType anim) {
    return [=, this](int chosen) {
      if (chosen > 0) OnReq2065(level, track, chosen, anim);
    };
  };
  switch (reply.rewardtype()) {
    case kGiven:
      ActiveTasks().ParseActive(reply.active());
      MessageCenter::DispatchMessage(kWarOrderMarksChanged);
      if (reply.awards().empty())
        MessageCenter::DispatchMessage(kLevelRewardTaken, level, reply.awardtype());
      else
        ShowActiveAward(reply.awards(), level, track);
      break;
    case kChooseCard:
      if (!reply.items().empty())
        AwardController::ShowSelectAwardLayer(0, reply.items(), {}, claim(AnimType::Merge), "", true, true);
      break;
    case kChooseItem:
      if (!reply.items().empty()) AwardController::ShowSelectItemLayer(reply.items(), claim(AnimType::None));
      break;
    default:
      break;
  }
}

void ActiveTaskController::OnRsp2065(const Protocol::response2065& reply) {
  ActiveTasks().ParseActive(reply.active());
  MessageCenter::DispatchMessage(kLevelRewardChosen, std::make_shared<const Protocol::response2065>(reply));
  MessageCenter::DispatchMessage(kWarOrderMarksChanged);
  MessageCenter::DispatchMessage(kItemGained);
  MessageCenter::DispatchMessage(kEntriesChanged);
}

void ActiveTaskController::OnRsp2066(const Protocol::response2066& push) {
  UITools::HideCommonLoadingIcon();
  ActiveTasks().ParseActive(push.active());
  if (const auto* season = Cfg_ActiveSeason_JsonReader::GetActiveSeasonConfig(push.active().seasonid()))
    Singleton<Payment>::Ref().Delivered(ShopModel::RechargeID(
        push.active().pstate() == 2 ? season->spBattlePassRechargeTag : season->goldBattlePassRechargeTag));
  Award(push.awards()).Present();
  MessageCenter::DispatchMessage(kWarOrderPaid);
  MessageCenter::DispatchMessage(kWarOrderMarksChanged);
  MessageCenter::DispatchMessage(kItemGained);
  MessageCenter::DispatchMessage(kWarOrderChanged);
}

void ActiveTaskController::OnRsp2067(const Protocol::response2067&) {
  ActiveTasks().SetResetPromptState(true);
}

void ActiveTaskController::OnRsp2068(const Protocol::response2068& reply) {
  ActiveTasks().ParseActiveTaskData(reply.activetasks());
  MessageCenter::DispatchMessage(kWarOrderTasksTold);
}

void ActiveTaskController::OnRsp2069(const Protocol::response2069& reply) {
  ActiveTasks().RefreshActiveTaskData(reply.taskid(),
                                      static_cast<ActiveTaskModel::ActiveType>(reply.activetype()));
  ShowAward(reply.awards(), true);
  MessageCenter::DispatchMessage(kWarOrderTaskDone);
  SDKManager::AddSDKEvents("reportFinishTask", 0);
}

void ActiveTaskController::OnRsp2070(const Protocol::response2070& reply) {
  ActiveTasks().ParseActive(reply.active());
  AwardController::OnRefreshAward(reply.consumeawards());
  MessageCenter::DispatchMessage(kItemGained);
  MessageCenter::DispatchMessage(kLevelBought);
  MessageCenter::DispatchMessage(kWarOrderChanged);
}

void ActiveTaskController::OnRsp2071(const Protocol::response2071& reply) {
  if (reply.showawards().empty()) return;
  const Protocol::ItemRecord& extra = reply.showawards(0);
  const auto* item = Cfg_Item_JsonReader::GetConfig(extra.itemid());
  if (!item || item->GetItemType() != ItemType::TargetedCard)
    return OnReq2072(extra.itemid(), AnimType::None);
  AwardController::ShowTargetedChoice(extra.itemid(), extra.itemnum(),
                                      [this](int chosen) { OnReq2072(chosen, AnimType::Merge); });
}

void ActiveTaskController::OnRsp2072(const Protocol::response2072& reply) {
  if (reply.animtype() != 0)
    Singleton<AwardController>::Ref().ShowMergeAward(reply.itemid(), reply.awards(), true, {});
  else
    ShowAward(reply.awards(), false);
  ActiveTasks().UpdateActiveExtraCheeseConvert(reply.extraawardnum());
  MessageCenter::DispatchMessage(kExtraAwardTaken);
}

// ---------------------------------------------------------------- screens

void ActiveTaskController::ShowWarOrderLayer() {
  LayerManager::ShowLayer(LayerType::WarOrderLayer, LayerKind::Screen);
}

void ActiveTaskController::ShowBattlePassBuyToast() {
  LayerManager::ShowLayer(LayerType::WarOrderLayer, LayerKind::Screen,
                          Bundle().Put(UIWarOrderLayer::kCallBuyBattlePass, true));
}

void ActiveTaskController::ShowTaskLayer() {
  LayerManager::ShowLayer(LayerType::TaskLayer, LayerKind::PopUpTapOutside);
}

void ActiveTaskController::ShowActiveLayer(int tabSelect, std::function<void()> callback) {
  LayerManager::ShowLayer(LayerType::MainActiveLayer, LayerKind::Screen,
                          Bundle()
                              .Put(UIMainActiveDialog::kTabSelect, tabSelect)
                              .Put(UIMainActiveDialog::kCancel, std::move(callback)));
}

void ActiveTaskController::ShowBackRewardLayer(std::function<void()> callback) {
  LayerManager::ShowLayer(LayerType::BackAwardLayer, LayerKind::PopUpTapOutside,
                          Bundle().Put(DialogExtra::kCallback, std::move(callback)));
}

void ActiveTaskController::CloseBackRewardLayer() {
  LayerManager::Close(LayerType::BackAwardLayer);
}

}  // namespace Game
