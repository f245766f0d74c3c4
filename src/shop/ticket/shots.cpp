// How the season ticket is shown for its pictures.

#include <initializer_list>

#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/offers/active_task_model.h"
#include "proto/proto_Response/ActiveTaskResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "shop/active_task_controller.h"
#include "shop/ticket/ui_battle_pass_layer.h"
#include "shop/ticket/ui_war_order_buy_toast.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

/// A season in which the first rewards have been taken. `paid`: 1 with the gilded row.
void Season(int applause, int paid, int taken, int extras) {
  // Replaces whatever season the model holds, so each picture starts from the same state.
  Protocol::Active season;
  season.set_seasonid(1);
  season.set_allexp(applause);
  season.set_pstate(paid);
  season.set_extraawardnum(extras);
  // Track 1 is recorded for each level taken, track 2 only when paid: `taken` 4 with `paid` 1
  // gives 8 records, `taken` 5 with `paid` 0 gives 5.
  for (int level = 1; level <= taken; ++level)
    for (int track = 1; track <= 1 + paid; ++track) {
      Protocol::ActiveRecord& record = *season.add_awards();
      record.set_activelv(level);
      record.set_awardtype(track);
      record.set_receivestate(1);
    }
  Singleton<ActiveTaskModel>::Ref().ParseActive(season);
}

void Ticket(int applause, int paid, int taken, int extras) {
  // The season has to be in the model before the layer opens.
  Season(applause, paid, taken, extras);
  ActiveTaskController::ShowWarOrderLayer();
}

void Tasks(std::initializer_list<std::pair<int, int>> steps) {
  Protocol::ActiveTasks tasks;
  Protocol::ActiveTask& today = *tasks.add_daytasks();
  // 17 hours and one minute from now, 61260 seconds.
  today.set_nextrefreshtime(static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime() + 17 * 3600 + 60));
  // Each pair is a task id and the steps done. An empty list still leaves a day with its refresh
  // time, but without tasks.
  for (const auto& [id, step] : steps) {
    Protocol::Task& task = *today.add_tasks();
    task.set_id(id);
    task.set_step(step);
  }
  Singleton<ActiveTaskModel>::Ref().ParseActiveTaskData(tasks);
  ActiveTaskController::ShowTaskLayer();
}

// The entries are lambdas, so no model is touched until a picture is asked for.
const ShotOf kShots({
    {"UI_Lobby_WarOrder_Prefab", [] { Ticket(950, 0, 5, 0); }},
    {"ticket.gilded", [] { Ticket(950, 1, 4, 0); }},
    // No screen holds the panel.
    {"UI_Lobby_BattlePass_Prefab",
     [] {
       // The panel is loaded straight onto the root canvas. The season comes first, as the panel's
       // Awake builds the level rewards from it.
       Season(950, 0, 4, 0);
       UIBattlePassLayer::Load(*LayerManager::GetInstance().GetRootCanvas())->OnEnter(nullptr);
     }},
    {"ticket.last", [] { Ticket(3450, 1, 9, 2); }},
    {"UI_BuyWarOrder_Toast_Prefab",
     [] {
       // The ticket is opened first, so the toast pops up over it.
       Ticket(950, 0, 5, 0);
       LayerManager::ShowLayer(LayerType::UI_BuyWarOrder_Prefab, LayerKind::PopUpTapOutside,
                               Bundle().Put(UIWarOrderBuyToast::kWarOrderSeasonID, 1));
     }},
    {"UI_Lobby_BattlePassTask_Prefab",
     [] { Tasks({{2002, 1}, {2003, 10}, {2004, 1}, {2005, 0}, {2006, 0}}); }},
    {"ticket.tasks.none", [] { Tasks({}); }},
});

}  // namespace

}  // namespace Game
