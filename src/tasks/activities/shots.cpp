// How the activities are shown for their pictures.

#include "config/guide_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/offers/activity_model.h"
#include "model/offers/task_events.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "shop/active_task_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

/// `days`: what is left of the subscription. `taken`: today's gift.
void ShowActivities(int tab, int days = 18, bool taken = false) {
  TimeTools& clock = Singleton<TimeTools>::Ref();
  // The server clock counts seconds and subExpires milliseconds, hence the factor of 1000. With
  // days = -2 the subscription ended two days ago. It is set first because the pot below copies
  // it.
  Singleton<PlayerModel>::Ref().AccountInfo.subExpires = (clock.GetServerTime() + days * 86400) * 1000;
  ActivityModel& model = Singleton<ActivityModel>::Ref();
  // Emptied first, so that a shot does not depend on the activities that an earlier one left.
  model.ClearActivityList();

  Protocol::SignStats stamps;
  stamps.set_signid(3);
  stamps.set_section(Protocol::FRIST_SECTION);
  model.ParseSignActivity(1, &stamps);

  constexpr int kFestival = 5;
  // Only the first event of this type is taken; if the table has none, no festival activity is
  // added.
  for (const auto& [id, event] : Cfg_EventConfig_JsonReader::DataInFile())
    if (event.eventType == kFestival) {
      stamps.set_signid(9);
      stamps.set_section(Protocol::SECOND_SECTION);
      model.ParseSignActivity(id, &stamps);
      break;
    }

  Protocol::MagicLimbec pot;
  pot.set_subexpires(Singleton<PlayerModel>::Ref().AccountInfo.subExpires);
  Protocol::ActivityTask& gift = *pot.add_tasks();
  gift.set_taskid(3011);
  gift.set_finishnum(1);
  // The flag becomes the number 1 for a gift that is taken and 0 for one that is not.
  gift.set_state(taken);
  // In seconds: 19800 puts it five and a half hours after the present.
  gift.set_time(static_cast<int>(clock.GetServerTime()) + 19800);
  model.ParseActivityMagiclimbec(2, pot);

  Protocol::CommonActivity lanterns;
  // Each triple is task id, finished count and state. The last two share state 0 and differ in
  // their count.
  for (const auto& [id, done, state] : {std::tuple{3001, 3, 1}, {3002, 3, 0}, {3003, 2, 0}}) {
    Protocol::ActivityTask& task = *lanterns.add_tasks();
    task.set_taskid(id);
    task.set_finishnum(done);
    task.set_state(state);
  }
  model.ParseCommonActivity(3, lanterns);
  // Runs once all the activities are parsed. The layer is opened before the message is dispatched,
  // so that it is there to hear it.
  model.InitActiviyConfig();
  ActiveTaskController::ShowActiveLayer(tab);
  MessageCenter::DispatchMessage(kActivitiesChanged);
}

const ShotOf kShots({
    {"UI_Lobby_Active_Prefab", [] { ShowActivities(0); }},
    {"activities.stamped",
     [] {
       // The page is opened unsigned, then the same day 3 of the same section is refreshed with
       // issign set, so the shot shows the change made on an open page.
       ShowActivities(0);
       Protocol::SignStats stamps;
       stamps.set_signid(3);
       stamps.set_section(Protocol::FRIST_SECTION);
       stamps.set_issign(true);
       Singleton<ActivityModel>::Ref().RefreshSignActivity(stamps);
       MessageCenter::DispatchMessage(kSignInChanged);
     }},
    {"activities.pot", [] { ShowActivities(1); }},
    {"activities.pot.empty", [] { ShowActivities(1, 18, true); }},
    {"activities.pot.cold", [] { ShowActivities(1, -2); }},
    {"activities.tasks", [] { ShowActivities(2); }},
    {"activities.festival", [] { ShowActivities(3); }},
    {"UI_CommonActivity_Scroll_Dialog_Prefab",
     [] {
       const auto word = [](const char* key) { return LanguageMgr::LanguageUI(key); };
       UITools::ShowActiviyScrollDialog(word("UI_MagicDistiller_19"), word("UI_MagicDistiller_20"));
     }},
});

}  // namespace

}  // namespace Game
