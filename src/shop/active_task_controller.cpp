/*
 * Asks the server about the season ticket and turns its replies into model data, award displays
 * and messages to the screens. The OnReq methods fill and send a request; the handler registered
 * below under the same number does the rest. Handlers store new data in ActiveTasks() before
 * telling the screens what has changed, so that listeners find the model up to date. Two claims
 * may take a second trip: a 2064 reply can lead to 2065, and a 2071 reply to 2072, each naming the
 * item to take.
 */
#include "shop/active_task_controller.h"

#include <algorithm>
#include <utility>

#include "config/item_tables.h"
#include "config/task_tables.h"
#include "foundation/constant.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/offers/shop_model.h"
#include "model/offers/task_events.h"
#include "model/player/player_events.h"
#include "model/player/player_name_model.h"
#include "model/player/red_point_events.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "proto/proto_Request/ActiveTaskRequest.pb.h"
#include "proto/proto_Response/ActiveTaskResponse.pb.h"
#include "proto/proto_Response/ActivityResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "publisher/sdk_manager.h"
#include "shop/payment.h"
#include "ui/award/award_controller.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/dialogs/doors.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

/// The item of an award as it was given, before anything was converted; 0 for one without.
int ItemOf(const Protocol::CAwardMsg& award) {
  // Protobuf getters return default instances for unset submessages, so the chain needs no checks
  // and ends in 0.
  return award.realaward().bagitem().itemid();
}

bool IsCurrency(int item) {
  return item == Constant::CoinItemId || item == Constant::DiamondItemId ||
         item == Constant::AppearanceItemId;
}

}  // namespace

// ---------------------------------------------------------------- requests

void ActiveTaskController::OnReq2061(ReplyAction callback) {
  Ask(Protocol::request2061(), std::move(callback), Loading::Icon);
}

// HearLevelReward takes the reply and either gives the award or asks for a choice and goes on with
// OnReq2065. The track travels as the enum's plain number and is cast back there, so the values of
// AwardType belong to the protocol.
void ActiveTaskController::OnReq2064(int activeLv, AwardType awardType, ReplyAction callback) {
  Protocol::request2064 request;
  request.set_activelv(activeLv);
  request.set_awardtype(static_cast<int>(awardType));
  Ask(request, std::move(callback), Loading::Icon);
}

void ActiveTaskController::OnReq2065(int activeLv, AwardType awardType, int itemId, AnimType animType,
                                     ReplyAction callback) {
  Protocol::request2065 request;
  request.set_activelv(activeLv);
  request.set_awardtype(static_cast<int>(awardType));
  request.set_sitemid(itemId);
  request.set_animtype(static_cast<int>(animType));
  AskOnce(request, std::move(callback));
}

void ActiveTaskController::OnReq2066(ReplyAction callback) {
  Ask(Protocol::request2066(), std::move(callback), Loading::Icon);
}

void ActiveTaskController::OnReq2067(ReplyAction callback) {
  Ask(Protocol::request2067(), std::move(callback));
}

void ActiveTaskController::OnReq2068(ReplyAction callback) {
  Ask(Protocol::request2068(), std::move(callback));
}

void ActiveTaskController::OnReq2069(ActiveTaskModel::ActiveType activeType, int taskId, int itemId,
                                     ReplyAction callback) {
  Protocol::request2069 request;
  request.set_activetype(static_cast<int>(activeType));
  request.set_taskid(taskId);
  request.set_sitemid(itemId);
  AskOnce(request, std::move(callback));
}

void ActiveTaskController::OnReq2070(ReplyAction callback) {
  AskOnce(Protocol::request2070(), std::move(callback));
}

void ActiveTaskController::OnReq2071(ReplyAction callback) {
  Ask(Protocol::request2071(), std::move(callback));
}

void ActiveTaskController::OnReq2072(int selectItemId, AnimType animType, ReplyAction callback) {
  Protocol::request2072 request;
  request.set_selectitemid(selectItemId);
  request.set_animtype(static_cast<int>(animType));
  AskOnce(request, std::move(callback));
}

// ---------------------------------------------------------------- what the season ticket brings

void ActiveTaskController::ShowAward(const Awards& awards, bool liftTicket) {
  if (awards.empty()) return;
  // A lone ActiveItemId goes on to fly; two awards are presented even if one of them is
  // ActiveItemId.
  if (awards.size() > 1 || ItemOf(awards[0]) != Constant::ActiveItemId) return Award(awards).Present();
  if (!Award(awards).Keep().LetFly()) return;  // else the lobby's ticket would wait for it, above all dialogs
  MessageCenter::DispatchMessage(kWarOrderShowsBefore);
  // A finished task (2069) passes true; an extra award (2072) passes false and so sends just the
  // first message.
  if (liftTicket) MessageCenter::DispatchMessage(kWarOrderLifted);
}

// A lone currency award flies unless IsOptionalItemReward is set; with the flag set, even coins
// are presented like any other item.
void ActiveTaskController::ShowSignAward(const Awards& awards) {
  if (awards.empty()) return;
  if (awards.size() == 1 && IsCurrency(ItemOf(awards[0])) && !ActiveTasks().IsOptionalItemReward)
    Award(awards).Keep().LetFly();
  else
    Award(awards).Present();
}

namespace {

// Needs at least one award, since awards[0] picks the way for the whole list; HearLevelReward
// handles an empty one itself. For currency, kLevelRewardTaken goes out at once. Otherwise it is
// left to the callback given to Present, which copies level and track because it may run after
// this function has returned.
void ShowActiveAward(const Awards& awards, int awardLevel, ActiveTaskModel::AwardType awardType) {
  const int track = static_cast<int>(awardType);
  if (IsCurrency(ItemOf(awards[0]))) {
    Award(awards).Keep().LetFly();
    return MessageCenter::DispatchMessage(kLevelRewardTaken, awardLevel, track);
  }
  Award(awards).Present([=] { MessageCenter::DispatchMessage(kLevelRewardTaken, awardLevel, track); });
  MessageCenter::DispatchMessage(kEntriesChanged);
}

void HearTicket(const Protocol::response2061& reply) {
  ActiveTasks().ParseActive(reply.active());
  Singleton<PlayerNameModel>::Ref().Clear();  // names show who has paid
  MessageCenter::DispatchMessage(kWarOrderTold);
  MessageCenter::DispatchMessage(kWarOrderMarksChanged);
  MessageCenter::DispatchMessage(kWarOrderChanged);
}
// Built during static initialisation, this ties the message number to its handler, as the other
// FromServer constants do for theirs. The number must fit the reply type the handler takes.
const FromServer kTicket(2061, HearTicket);

void HearLevelReward(const Protocol::response2064& reply) {
  // These are the server's numbers, so the order matters: 2 and 3 ask for a choice. A reply
  // without the field reads 0 and changes nothing.
  enum RewardType { kGiven = 1, kChooseCard, kChooseItem };
  const int level = reply.activelv();
  const auto track = static_cast<ActiveTaskModel::AwardType>(reply.awardtype());
  // Builds the callback for a choice dialog, holding level and track by value since the handler
  // may be gone when the player chooses. For level 5 and chosen item 301 it calls OnReq2065(5,
  // track, 301, anim); 0 or less sends no claim.
  const auto claim = [level, track](Constant::EnumAnimType anim) {
    return [=](int chosen) {
      if (chosen > 0) Singleton<ActiveTaskController>::Ref().OnReq2065(level, track, chosen, anim);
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
    // Neither choice case touches the model or the marks, as nothing has been given yet;
    // HearChosenLevelReward updates them after the second trip.
    case kChooseCard:
      if (!reply.items().empty())
        AwardController::ShowSelectAwardLayer(0, reply.items(), {}, claim(Constant::EnumAnimType::Merge), "",
                                              true, true);
      break;
    case kChooseItem:
      if (!reply.items().empty())
        AwardController::ShowSelectItemLayer(reply.items(), claim(Constant::EnumAnimType::None));
      break;
    default:
      break;
  }
}
const FromServer kLevelReward(2064, HearLevelReward);

void HearChosenLevelReward(const Protocol::response2065& reply) {
  ActiveTasks().ParseActive(reply.active());
  // With a listener present, showing the award is left to it. The reply is copied into a shared
  // pointer so that it can be kept after this handler has returned.
  if (MessageCenter::Count(kLevelRewardChosen.name))
    MessageCenter::DispatchMessage(kLevelRewardChosen, std::make_shared<const Protocol::response2065>(reply));
  else
    Award(reply.awards()).Present();  // he has left the ticket meanwhile
  MessageCenter::DispatchMessage(kWarOrderMarksChanged);
  MessageCenter::DispatchMessage(kHoldingsChanged);
  MessageCenter::DispatchMessage(kEntriesChanged);
}
const FromServer kChosenLevelReward(2065, HearChosenLevelReward);

void HearPaidTicket(const Protocol::response2066& push) {
  UITools::HideCommonLoadingIcon();
  ActiveTasks().ParseActive(push.active());
  // A pstate of 2 reports the spBattlePassRechargeTag as delivered, any other value the
  // goldBattlePassRechargeTag. A season without a config row skips this step alone; the awards and
  // messages still follow.
  if (const auto* season = Cfg_ActiveSeason_JsonReader::GetActiveSeasonConfig(push.active().seasonid()))
    Singleton<Payment>::Ref().Delivered(ShopModel::RechargeID(
        push.active().pstate() == 2 ? season->spBattlePassRechargeTag : season->goldBattlePassRechargeTag));
  Award(push.awards()).Present();
  MessageCenter::DispatchMessage(kWarOrderPaid);
  MessageCenter::DispatchMessage(kWarOrderMarksChanged);
  MessageCenter::DispatchMessage(kHoldingsChanged);
  MessageCenter::DispatchMessage(kWarOrderChanged);
}
const FromServer kPaidTicket(2066, HearPaidTicket);

void HearNewSeason(const Protocol::response2067&) {
  ActiveTasks().SetResetPromptState(true);
}
const FromServer kNewSeason(2067, HearNewSeason);

void HearTicketTasks(const Protocol::response2068& reply) {
  ActiveTasks().ParseActiveTaskData(reply.activetasks());
  MessageCenter::DispatchMessage(kWarOrderTasksTold);
}
const FromServer kTicketTasks(2068, HearTicketTasks);

// The task is refreshed first, so listeners of kWarOrderTaskDone see its new state. That message
// goes out even for an empty award list, where ShowAward returns at once.
void HearTicketTaskDone(const Protocol::response2069& reply) {
  ActiveTasks().RefreshActiveTaskData(reply.taskid(),
                                      static_cast<ActiveTaskModel::ActiveType>(reply.activetype()));
  ActiveTaskController::ShowAward(reply.awards(), true);
  MessageCenter::DispatchMessage(kWarOrderTaskDone);
  SDKManager::AddSDKEvents("reportFinishTask", 0);
}
const FromServer kTicketTaskDone(2069, HearTicketTaskDone);

// The cost of the level goes to OnRefreshAward before kHoldingsChanged makes listeners look at the
// holdings again.
void HearExtraLevel(const Protocol::response2070& reply) {
  ActiveTasks().ParseActive(reply.active());
  AwardController::OnRefreshAward(reply.consumeawards());
  MessageCenter::DispatchMessage(kHoldingsChanged);
  MessageCenter::DispatchMessage(kLevelBought);
  MessageCenter::DispatchMessage(kWarOrderChanged);
}
const FromServer kExtraLevel(2070, HearExtraLevel);

// The reply names the extra, and OnReq2072 then claims it. A TargetedCard lets the player choose
// first; anything else, even an item without config, is claimed at once under its own id. Just the
// first entry counts, and an empty list ends the trip.
void HearTicketExtra(const Protocol::response2071& reply) {
  if (reply.showawards().empty()) return;
  const Protocol::ItemRecord& extra = reply.showawards(0);
  const auto* item = Cfg_Item_JsonReader::GetConfig(extra.itemid());
  if (!item || item->GetItemType() != ItemType::TargetedCard)
    return Singleton<ActiveTaskController>::Ref().OnReq2072(extra.itemid(), Constant::EnumAnimType::None);
  AwardController::ShowTargetedChoice(extra.itemid(), extra.itemnum(), [](int chosen) {
    Singleton<ActiveTaskController>::Ref().OnReq2072(chosen, Constant::EnumAnimType::Merge);
  });
}
const FromServer kTicketExtra(2071, HearTicketExtra);

// Any animtype but 0 shows the award as a merge; 0 goes through ShowAward without lifting the
// ticket. The extra count is stored before kExtraAwardTaken, so listeners read the new number.
void HearChosenExtra(const Protocol::response2072& reply) {
  if (reply.animtype() != 0)
    Singleton<AwardController>::Ref().ShowMergeAward(reply.itemid(), reply.awards(), true, {});
  else
    ActiveTaskController::ShowAward(reply.awards(), false);
  ActiveTasks().UpdateActiveExtraCheeseConvert(reply.extraawardnum());
  MessageCenter::DispatchMessage(kExtraAwardTaken);
}
const FromServer kChosenExtra(2072, HearChosenExtra);

}  // namespace

// ---------------------------------------------------------------- screens

void ActiveTaskController::ShowWarOrderLayer() {
  LayerManager::ShowLayer(LayerType::WarOrderLayer, LayerKind::Screen);
}

void ActiveTaskController::ShowBattlePassBuyToast() {
  ShowTicketOffer();
}

void ActiveTaskController::ShowTaskLayer() {
  LayerManager::ShowLayer(LayerType::TaskLayer, LayerKind::PopUpTapOutside);
}

void ActiveTaskController::ShowActiveLayer(int tabSelect, std::function<void()> callback) {
  ShowActivities(tabSelect, std::move(callback));
}

// The callback travels in the bundle under kCallback, where UIBackAwardLayer::OnEnter picks it up
// and hands it to SetNext.
void ActiveTaskController::ShowBackRewardLayer(std::function<void()> callback) {
  LayerManager::ShowLayer(LayerType::BackAwardLayer, LayerKind::PopUpTapOutside,
                          Bundle().Put(DialogExtra::kCallback, std::move(callback)));
}

void ActiveTaskController::CloseBackRewardLayer() {
  LayerManager::Close(LayerType::BackAwardLayer);
}

}  // namespace Game
