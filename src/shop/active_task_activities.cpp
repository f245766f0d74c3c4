// The sign-in and the activities: what ActiveTaskController asks the server about them, and hears.

#include <google/protobuf/any.pb.h>

#include <algorithm>
#include <utility>

#include "config/item_tables.h"
#include "engine/core/log.h"
#include "foundation/message_center.h"
#include "model/offers/activity_model.h"
#include "model/offers/task_events.h"
#include "model/player/player_model.h"
#include "model/player/reports.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "proto/proto_Request/ActivityRequest.pb.h"
#include "proto/proto_Response/ActivityResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "shop/active_task_controller.h"
#include "ui/award/award_controller.h"
#include "ui/parts/ui_tools.h"

namespace Game {

namespace {

ActivityModel& Activities() {
  return Singleton<ActivityModel>::Ref();
}

// Zero, negative and unknown items give None, which leads the switches below to their default.
ItemType TypeOf(int item) {
  const auto* row = item > 0 ? Cfg_Item_JsonReader::GetConfig(item) : nullptr;
  return row ? row->GetItemType() : ItemType::None;
}

/// The same request, for those that name a task of an activity.
template <class Request>
Request For(int activityId, int taskId) {
  Request request;
  request.set_activityid(activityId);
  request.set_taskid(taskId);
  return request;
}

void TellBattle() {
  ReportDoing(Constant::EnumGameModelType::ActivityBattle);
}

}  // namespace

// ---------------------------------------------------------------- requests

void ActiveTaskController::OnReq2505(int signId, int itemId, ReplyAction callback) {
  // The reply goes to HearSignIn, which updates the model and shows the award.
  Protocol::request2505 request;
  request.set_signid(signId);
  request.set_itemid(itemId);
  AskOnce(request, std::move(callback));
}

void ActiveTaskController::OnReq2506(ReplyAction callback) {
  engine::LogUsual("OnReq2506");
  Ask(Protocol::request2506(), std::move(callback));
}

void ActiveTaskController::OnReq2507(int activityId, int taskId, int selectId, ReplyAction callback) {
  auto request = For<Protocol::request2507>(activityId, taskId);
  // For a plain award without a choice, HearActivityChoice passes the id of the first item here.
  request.set_selectid(selectId);
  AskOnce(request, std::move(callback));
}

void ActiveTaskController::OnReq2508(int activityId, int taskId, ReplyAction callback) {
  // The first of two steps: the reply says what can be had, and HearActivityChoice then claims it
  // with OnReq2507, after asking the player if needed.
  Ask(For<Protocol::request2508>(activityId, taskId), std::move(callback));
}

void ActiveTaskController::OnReq2509(int activityId, int taskId, ReplyAction callback) {
  TellBattle();
  Ask(For<Protocol::request2509>(activityId, taskId), std::move(callback));
}

void ActiveTaskController::OnReq2510(ReplyAction callback) {
  TellBattle();
  AskOnce(Protocol::request2510(), std::move(callback));
}

// ---------------------------------------------------------------- replies

namespace {

// The model is refreshed before the messages go out, so listeners read the new marks. They are
// sent even when there is no award to show.
void HearSignIn(const Protocol::response2505& reply) {
  Activities().RefreshSignActivity(reply.signdata());
  if (!reply.awards().empty()) {
    AwardController& shows = Singleton<AwardController>::Ref();
    // The type of the magic item chooses the display; without such an item the type is None and
    // the plain sign-in award appears.
    switch (TypeOf(reply.magicitemid())) {
      case ItemType::MiniDrawBox:
        // The draw shows showawards, while the other two displays take awards.
        shows.ShowSingleDrawCardLayer(reply.showawards(), {}, true, {});
        break;
      case ItemType::TargetedCard:
        shows.ShowMergeAward(reply.magicitemid(), reply.awards(), true, {});
        break;
      default:
        ActiveTaskController::ShowSignAward(reply.awards());
    }
  }
  MessageCenter::DispatchMessage(kSignInMarksChanged);
  MessageCenter::DispatchMessage(kSignInChanged);
}
// Constructing this object ties the number to the handler, so nothing calls HearSignIn by name.
// The number has to fit the response type.
const FromServer kSignIn(2505, HearSignIn);

void HearRunningActivities(const Protocol::response2506& reply) {
  engine::LogUsual("OnRsp2506");
  UITools::HideCommonLoadingIcon();
  // The reply replaces the whole list: an activity that is missing from it is gone afterwards.
  Activities().ClearActivityList();
  for (const auto& [id, any] : reply.activitys()) {
    Protocol::MagicLimbec subscription;
    Protocol::CommonActivity tasks;
    Protocol::SignStats days;
    // UnpackTo returns false when the packed message is of another type, so the chain finds the
    // right one by trying. An activity of a fourth kind is passed over.
    if (any.UnpackTo(&subscription)) {
      Singleton<PlayerModel>::Ref().AccountInfo.subExpires = subscription.subexpires();
      Activities().ParseActivityMagiclimbec(id, subscription);
    } else if (any.UnpackTo(&tasks)) {
      Activities().ParseCommonActivity(id, tasks);
    } else if (any.UnpackTo(&days)) {
      Activities().ParseSignActivity(id, &days);
    }
  }
  // Both follow the loop, when the model has been filled, and precede the message that makes
  // others read it.
  Activities().SetInitActivity();
  Activities().InitActiviyConfig();
  MessageCenter::DispatchMessage(kActivitiesChanged);
}
const FromServer kRunningActivities(2506, HearRunningActivities);

void HearActivityAward(const Protocol::response2507& reply) {
  const Protocol::CommAwardsResult& result = reply.awardsresult();
  // May be null when the table has no such award; the switch below allows for that.
  const auto* award = Cfg_Award_JsonReader::GetConfig(
      Activities().GetActivityTaskAwardId(reply.activityid(), reply.taskid()));
  const int merged = result.magicitemshow().magicitemid(), kept = result.magicitemshow().magicawardid();
  AwardController& shows = Singleton<AwardController>::Ref();
  // The merged item decides if there is one, otherwise the first item of the configured award:
  // with merged at 0 and itemId1 at 501, the type is that of 501. With neither it is None.
  switch (TypeOf(merged > 0 ? merged : award ? award->itemId1 : 0)) {
    case ItemType::MiniDrawBox:
      shows.ShowSingleDrawCardLayer(result.awardsresult(), {}, true, {});
      break;
    case ItemType::TargetedCard: {
      Awards of_merge;
      // A single award is taken as it is. Of several, those with the kept item are picked: from
      // items 7, 8 and 9 with kept at 8, just 8 goes into the merge display.
      for (const Protocol::CAwardMsg& each : result.awards())
        if (result.awards_size() < 2 || each.originaward().bagitem().itemid() == kept) *of_merge.Add() = each;
      // The full list follows through the callback. It is copied into the lambda, as the reply may
      // be gone by then.
      shows.ShowMergeAward(merged, of_merge, false, [all = result.awards()] { Award(all).Present(); });
      break;
    }
    default:
      Award(result.awards()).Present();
  }
  // Marks the task before the message, so that whoever hears it finds the new state.
  Activities().ParseActivityAwardState(reply.activityid(), reply.taskid());
  MessageCenter::DispatchMessage(kActivityAwardTaken, reply.activityid());
}
const FromServer kActivityAward(2507, HearActivityAward);

void HearActivityChoice(const Protocol::response2508& reply) {
  if (!reply.has_awardsshow()) return;
  // The server's numbers: kOneOf is 2.
  enum AwardType { kAll = 1, kOneOf };
  const int activity = reply.activityid(), task = reply.taskid();
  const auto& items = reply.awardsshow().items();
  // Holds copies of both ids, so a dialog can call it long after this function has returned.
  const auto claim = [=](int chosen) {
    Singleton<ActiveTaskController>::Ref().OnReq2507(activity, task, chosen);
  };
  if (reply.awardsshow().awardtype() == kOneOf) return AwardController::ShowSelectItemLayer(items, claim);
  // An unknown type or an empty list claims nothing; below, items[0] relies on this.
  if (reply.awardsshow().awardtype() != kAll || items.empty()) return;
  const auto dust = std::ranges::find_if(items, [](const Protocol::ItemRecord& item) {
    return TypeOf(item.itemid()) == ItemType::TargetedCard;
  });
  // Without a targeted card there is nothing to ask, and the claim goes out at once.
  if (dust == items.end()) return claim(items[0].itemid());
  // Here the claim waits for the dialog, which gets the first targeted card and its number.
  AwardController::ShowTargetedChoice(dust->itemid(), dust->itemnum(), claim);
}
const FromServer kActivityChoice(2508, HearActivityChoice);

void HearReturnAward(const Protocol::response2510& reply) {
  // Cleared before the message, so listeners no longer see the award as waiting; the layer closes
  // last.
  Singleton<PlayerModel>::Ref().AccountInfo.comebackAwardTime = 0;
  ActiveTaskController::ShowAward(reply.awards(), false);
  MessageCenter::DispatchMessage(kReturnAwardTaken);
  ActiveTaskController::CloseBackRewardLayer();
}
const FromServer kReturnAward(2510, HearReturnAward);

}  // namespace

}  // namespace Game
