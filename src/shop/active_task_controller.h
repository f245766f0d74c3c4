#pragma once

#include <functional>

#include "foundation/constant.h"
#include "model/offers/active_task_model.h"
#include "net/reply_action.h"
#include "ui/award/award_model.h"

namespace Game {

/// The season ticket with its tasks, the sign-in and the activities: `Singleton<ActiveTaskController>`. What
/// has changed is told by the events of model/offers/task_events.h.
class ActiveTaskController {
 public:
  /// How a chosen award is shown: as it is, or merged from the item that offered it.
  using AnimType = Constant::EnumAnimType;
  using AwardType = ActiveTaskModel::AwardType;

  // --- the season ticket
  void OnReq2061(ReplyAction callback = {});
  /// Claims what a level brings; the reply may ask for a choice first.
  void OnReq2064(int activeLv, AwardType awardType, ReplyAction callback = {});
  void OnReq2065(int activeLv, AwardType awardType, int itemId, AnimType animType, ReplyAction callback = {});
  void OnReq2066(ReplyAction callback = {});
  void OnReq2067(ReplyAction callback = {});  // the player knows that a new season has begun
  void OnReq2068(ReplyAction callback = {});  // its tasks
  void OnReq2069(ActiveTaskModel::ActiveType activeType, int taskId, int itemId = 0,
                 ReplyAction callback = {});
  void OnReq2070(ReplyAction callback = {});  // buys a level
  /// Beyond the last level: what the next extra is, and taking it.
  void OnReq2071(ReplyAction callback = {});
  void OnReq2072(int selectItemId, AnimType animType, ReplyAction callback = {});

  // --- sign-in and activities
  void OnReq2505(int signId, int itemId, ReplyAction callback = {});
  void OnReq2506(ReplyAction callback = {});  // what is on
  /// `taskId` 0: a day of the sign-in. `selectId`: what the player has chosen, else 0.
  void OnReq2507(int activityId, int taskId, int selectId, ReplyAction callback = {});
  void OnReq2508(int activityId, int taskId, ReplyAction callback = {});
  void OnReq2509(int activityId, int taskId, ReplyAction callback = {});  // its battle
  /// Claims the award for returning players; the reply shows it and closes its dialog.
  void OnReq2510(ReplyAction callback = {});

  // --- screens
  static void ShowWarOrderLayer();
  /// The same, with the choice of paid tickets open.
  static void ShowBattlePassBuyToast();
  static void ShowTaskLayer();
  /// The activities, beginning with one of them, by its place in ActivityModel.
  static void ShowActiveLayer(int tabSelect, std::function<void()> callback = {});
  /// Runs the callback when the dialog closes.
  static void ShowBackRewardLayer(std::function<void()> callback = {});
  static void CloseBackRewardLayer();
  static void ShowAward(const Awards& awards, bool liftTicket);
  static void ShowSignAward(const Awards& awards);
};

}  // namespace Game
