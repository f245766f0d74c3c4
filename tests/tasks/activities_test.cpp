/*
 * Plays the event pages through a logged-in client against sandbox servers whose clock the tests
 * move. The fixture sets the time, logs in and opens the dialog, so a test starts with the
 * festival running. Tests then change the player or the clock on the servers and read the outcome
 * from the shared ActivityList, the item counts and the widgets. Answers arrive some frames later,
 * so Until waits for them and Step gives the screen time to follow.
 */
#include <algorithm>

#include "config/guide_tables.h"
#include "config/item_tables.h"
#include "config/task_tables.h"
#include "foundation/message_center.h"
#include "model/offers/activity_model.h"
#include "model/offers/task_events.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "publisher/qb_sdk2_bridge_callback.h"
#include "sandbox/change.h"
#include "sandbox/state.pb.h"
#include "shop/active_task_controller.h"
#include "shop/payment.h"
#include "tasks/activities/ui_activity_common.h"
#include "tasks/activities/ui_activity_magic_limbec.h"
#include "tasks/activities/ui_lobby_sign.h"
#include "tasks/activities/ui_main_active_dialog.h"
#include "tests/login/login_flow.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/parts/ui_tools.h"

namespace Game {
namespace {

using Type = ActivityModel::ActivityType;
using Status = ActivityModel::ActivityStatus;

/// A player before the events, during a festival that ends while he is there.
class EventPages : public LoginFlow {
 protected:
  // Finds the Daily2 event that starts soonest after the servers' present time; a zero in begins
  // means none is found yet. With starts in two and in five days, the one in two days wins, and
  // the clock goes an hour past its start.
  EventPages() {
    int now = servers.loop.Do([&] { return servers.clock.Now(); }), begins = 0;
    for (const auto& [id, event] : Cfg_EventConfig_JsonReader::DataInFile())
      if (static_cast<Type>(event.eventType) == Type::Daily2 && event.startDate > now &&
          (!begins || event.startDate < begins)) {
        // Both dates come from the same row, so festival_ends belongs to the event whose start was
        // chosen, in whatever order the rows are read.
        begins = static_cast<int>(event.startDate);
        festival_ends = static_cast<int>(event.endDate);
      }
    PassUntil(begins + 3600);
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
    ActiveTaskController::ShowActiveLayer(0, {});
    EXPECT_TRUE(Until([&] { return Screen().Object().GetBelow<UIActiveTaskTabEntry>() != nullptr; }));
    servers.loop.Do([] {});  // knows where he is
    Step(5);
  }
  // Takes a point in time, not a span. The clock is read and moved in one job on the servers'
  // loop.
  void PassUntil(int time) {
    servers.loop.Do([&] { servers.clock.Advance(time - servers.clock.Now()); });
  }
  void PassTheNight() {
    PassUntil(servers.loop.Do([&] { return servers.clock.Midnight(); }) + 1);
  }
  // Gives null once the list has no such event, which the festival's test waits for. Other callers
  // use the result unchecked, so their event must be in the list.
  ActivityModel::Item Event(Type type) const {
    const auto found =
        std::ranges::find(model.ActivityList, type, [](const auto& event) { return event->activityType; });
    return found == model.ActivityList.end() ? nullptr : *found;
  }
  static UIMainActiveDialog& Screen() {
    return *LayerManager::GetLayer<UIMainActiveDialog>(LayerType::MainActiveLayer);
  }
  /// The page of the first event of this kind.
  template <class Page>
  Page* Open(Type type) {
    // A tab is chosen by its event's place in ActivityList: the third event is opened with 2.
    const auto place = std::ranges::find(model.ActivityList, Event(type));
    Screen().OnSelectTabEvent(static_cast<int>(place - model.ActivityList.begin()));
    Step(5);
    return Screen().Object().GetBelow<Page>();
  }
  int Coins() const { return Singleton<ItemModel>::Ref().GetMyCoin(); }

  ActivityModel& model = Singleton<ActivityModel>::Ref();
  int festival_ends = 0;
};

// The server is told of just as much as the task asks for, then the award is claimed twice at once
// and again after the answer. With 10 items before and an award of 5, the end must be 15.
TEST_F(EventPages, ADoneTaskIsPaidOnce) {
  const ActivityModel::ActivityTask task = Event(Type::Custom)->activityTask.front();
  Change([&](sandbox::Change& change) {
    change.Did(static_cast<sandbox::Feat>(task.taskCfg->conType), task.taskCfg->conPara1);
  });
  Singleton<ActiveTaskController>::Ref().OnReq2506();
  const auto now = [&] { return Event(Type::Custom)->activityTask.front().taskStats; };
  ASSERT_TRUE(Until([&] { return now() == Status::Received; }));
  auto* page = Open<UIActivityCommon>(Type::Custom);
  ASSERT_TRUE(page);
  // Taps the rows of unfinished tasks too, so the final count also shows that those pay none of
  // this item.
  const auto claim = [&] {
    for (auto* row : page->Object().GetAllBelow<UIActivityCommonTaskItem>()) row->OnClickAward();
  };
  const auto* reward = Cfg_Award_JsonReader::GetConfig(task.taskCfg->awardID);
  const int before = Singleton<ItemModel>::Ref().GetNum(reward->itemId1);
  claim();
  claim();
  EXPECT_TRUE(Until([&] { return now() == Status::Finished; }));
  Step(30);
  claim();
  Step(30);
  EXPECT_EQ(Singleton<ItemModel>::Ref().GetNum(reward->itemId1), before + reward->itemNum1);
}

// The page stays open throughout. In signStats a 1 is a stamp still to be taken and a 2 one that
// is taken; each midnight must turn 2 back to 1 and raise signId by one.
TEST_F(EventPages, EachMidnightBringsTheNextStampToTheOpenPage) {
  auto* page = Open<UILobbySign>(Type::Daily);
  ASSERT_TRUE(page);
  const auto stamps = [&] { return *Event(Type::Daily)->signStats; };
  page->Object().GetAllBelow<UISignItem>().at(2)->OnClickAward();
  EXPECT_FALSE(Singleton<ResourceAnimController>::Ref().Play(1, 1))
      << "the third day's coins are still to come";
  constexpr int kOfTheFirstDay = 215;
  const auto* reward = Cfg_Award_JsonReader::GetConfig(kOfTheFirstDay);
  const int before = Singleton<ItemModel>::Ref().GetNum(reward->itemId1);
  for (int day = 1; day <= 2; ++day) {
    SCOPED_TRACE(day);
    EXPECT_EQ(stamps().signId, day);
    page->OnClickAward();
    page->OnClickAward();  // twice
    ASSERT_TRUE(Until([&] { return stamps().signStats == 2; }));
    Step(30);
    PassTheNight();
    ASSERT_TRUE(Until([&] { return stamps().signStats == 1; })) << "the new day reaches the open page";
    Step(5);
  }
  // Two days are signed by now, yet the first day's item has grown by one award only: the second
  // tap and the second day must add none of it.
  EXPECT_EQ(Singleton<ItemModel>::Ref().GetNum(reward->itemId1), before + reward->itemNum1);
  const auto days = page->Object().GetAllBelow<UISignItem>();
  EXPECT_EQ(days.at(1)->GetState(), UISignItem::Signed);
  EXPECT_EQ(days.at(2)->GetState(), UISignItem::Today);
  page->OnClickAward();
  ASSERT_TRUE(Until([&] { return stamps().signStats == 2; }));
  // Looked at before any further Step, while the number is still where it sets out.
  EXPECT_NEAR(Find("Number")->Position().x, days.at(2)->Object().Position().x, 0.1f) << "coins fly from it";
}

TEST_F(EventPages, AFestivalThatEndsMakesRoom) {
  ASSERT_TRUE(Open<UILobbySign2>(Type::Daily2));
  PassUntil(festival_ends + 1);
  ASSERT_TRUE(Until([&] { return !Event(Type::Daily2); }));
  Step(5);
  EXPECT_FALSE(Screen().Object().GetBelow<UILobbySign2>());
  EXPECT_TRUE(Screen().Object().GetBelow<IUIView>()) << "another page is open";
}

// The subscription ends without a word from the server, so the client has to find out by asking.
// Three minutes pass, yet listeners may be told once, not once a minute.
TEST_F(EventPages, AnEmptyPotWhoseSubscriptionEndsAsksUntilItIsTold) {
  // The time is in milliseconds, which no longer fit into 32 bits; hence the int64_t in the
  // product below.
  const auto subscribe = [&](int64_t ends) {
    Change([&](sandbox::Change& change) { change.player.mutable_actinfo()->set_subexpires(ends); });
  };
  subscribe((servers.loop.Do([&] { return servers.clock.Now(); }) + 86400) * int64_t{1000});
  Singleton<ActiveTaskController>::Ref().OnReq2506();
  const auto now = [&] { return Event(Type::Magic)->curStatus; };
  ASSERT_TRUE(Until([&] { return now() == Status::Received; }));
  Open<UIActivityMagicLimbec>(Type::Magic)->OnClickAward();
  ASSERT_TRUE(Until([&] { return now() == Status::Finished; }));
  Step(30);

  subscribe(0);
  Singleton<PlayerModel>::Ref().AccountInfo.subExpires = 0;
  int told = 0;
  const MessageHandler count =
      MessageCenter::AddMsgListener(kActivitiesChanged.name, MessageHandler([&](engine::Args) { ++told; }));
  constexpr int kMinute = 60 * 60;  // frames
  Step(kMinute + 10);
  EXPECT_TRUE(Until([&] { return now() == Status::None; }));
  servers.loop.Do([] {});
  Step(2 * kMinute);
  EXPECT_EQ(told, 1);
  // The listener holds a reference to the local told, so it has to go before the test returns.
  MessageCenter::RemoveMsgListener(kActivitiesChanged, count);
}

// The gift becomes ready twice: first by a subscription from elsewhere after a payment failed
// here, then by a payment that succeeds here. Only the second may hop, so the failed try must
// leave nothing behind.
TEST_F(EventPages, TheFirstGiftHopsOutForWhoeverHasPaidHere) {
  AppInfo::publisherPay = true;
  QBSDK2BridgeCallback::Instance();
  auto* page = Open<UIActivityMagicLimbec>(Type::Magic);
  const auto becomes = [&](Status status) {
    return Until([&] { return Event(Type::Magic)->curStatus == status; });
  };
  const auto hops = [] { return Find("ImgLeftFrame")->LocalScale().x < 1; };
  // A negative number of days gives a subscription that is already over: -1 ended yesterday.
  const auto lasts = [&](int days) {
    const int64_t ends = servers.loop.Do([&] { return servers.clock.Now(); }) + days * 86400;
    Change([&](sandbox::Change& change) { change.player.mutable_actinfo()->set_subexpires(ends * 1000); });
    Singleton<ActiveTaskController>::Ref().OnReq2506();
  };

  AppInfo::publisherFails = "doPay";
  page->OnCallBackOnReCharge();
  // The failed payment has to run to its end before failures are switched off, or it might succeed
  // after all.
  EXPECT_TRUE(Until([] { return !UITools::IsCommonLoadingIcon(); }));
  AppInfo::publisherFails = "";
  lasts(1);
  EXPECT_TRUE(becomes(Status::Received));
  EXPECT_FALSE(hops()) << "it was paid elsewhere";

  lasts(-1);
  EXPECT_TRUE(becomes(Status::None));
  Step(190);  // the guard against double taps lasts three seconds
  page->OnCallBackOnReCharge();
  EXPECT_TRUE(becomes(Status::Received));
  EXPECT_TRUE(hops());
  // These outlive the test, so they are put back for the next one.
  AppInfo::publisherPay = false;
  Singleton<Payment>::Del();
}

}  // namespace
}  // namespace Game
