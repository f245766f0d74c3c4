// Singletons, the main-thread queue, the server's clock and timed actions.

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "foundation/timer.h"

namespace {

using namespace Game;

TEST(Singleton, IsMadeOnceAndAnewAfterDel) {
  struct Counter {
    int value = 0;
  };
  Counter& first = Singleton<Counter>::Ref();
  first.value = 3;
  EXPECT_EQ(&Singleton<Counter>::Create(), &first);
  Singleton<Counter>::Del();
  EXPECT_EQ(Singleton<Counter>::Ref().value, 0);
  // An object handed out before Del has to stay readable after it, since the holder of the
  // reference is not told.
  EXPECT_EQ(first.value, 3);
  Singleton<Counter>::Ref().value = 4;
  Singletons::DelAll();
  EXPECT_EQ(Singleton<Counter>::Ref().value, 0);
}

class MainThread : public testing::Test {
 protected:
  MainThread() {
    engine::Object::Create("start").Add<DoOnMainThread>();
    DoOnMainThread::OpenLoadingIcon = [this](float, int) { ++opened; };
    DoOnMainThread::CloseLoadingIcon = [this] { ++closed; };
  }
  // The icon callbacks are static and capture this fixture, so they are reset before it is gone.
  ~MainThread() override {
    DoOnMainThread::ClearNetWorkInfo();
    DoOnMainThread::OpenLoadingIcon = nullptr;
    DoOnMainThread::CloseLoadingIcon = nullptr;
  }
  engine::World world;
  int opened = 0, closed = 0;
};

// Nothing runs inside Post, so the text is empty until the step. Then "1" posts its follower
// behind "2", and the queue is worked until it is empty: "123" in one frame. The null action is
// passed over without stopping those behind it.
TEST_F(MainThread, RunsWhatOtherThreadsPostInOrderAndInTheSameFrame) {
  std::string told;
  std::thread([&] {
    DoOnMainThread::Post([&] {
      told += "1";
      DoOnMainThread::Post([&] { told += "3"; });
    });
    DoOnMainThread::Post(nullptr);
    DoOnMainThread::Post([&] { told += "2"; });
  }).join();
  EXPECT_EQ(told, "");
  world.Step(0.1f);
  EXPECT_EQ(told, "123");
}

// A throw ends the pass of that frame and is logged. The broken action must have left the queue by
// then, or it would fail again in the second step and ran would stay 0.
TEST_F(MainThread, AFailingActionLeavesTheOthersToTheNextFrame) {
  engine::LogRecorder log;
  int ran = 0;
  DoOnMainThread::Post([] { throw std::runtime_error("broken action"); });
  DoOnMainThread::Post([&] { ++ran; });
  world.Step(0.1f);
  EXPECT_EQ(ran, 0);
  EXPECT_TRUE(log.Has("broken action"));
  world.Step(0.1f);
  EXPECT_EQ(ran, 1);
}

// While 1201 is pending, 1202 neither opens a second icon nor closes the first, and 0 does not
// stand for any request. Hiding 1201 twice closes once, after which a new request can open the
// icon again.
TEST_F(MainThread, TheLoadingIconWaitsForTheFirstRequestOnly) {
  DoOnMainThread::ShowNetWorkLoading(1201, 0);
  DoOnMainThread::ShowNetWorkLoading(1202, 0);
  world.Step(0.1f);
  EXPECT_EQ(opened, 1);
  DoOnMainThread::HideNetWorkLoading(1202);
  DoOnMainThread::HideNetWorkLoading(0);
  EXPECT_EQ(closed, 0);
  DoOnMainThread::HideNetWorkLoading(1201);
  DoOnMainThread::HideNetWorkLoading(1201);
  EXPECT_EQ(closed, 1);
  DoOnMainThread::ShowNetWorkLoading(1203, 0);
  world.Step(0.1f);
  EXPECT_EQ(opened, 2);
}

/// The zone has summer time, and its offset has changed since 1970.
class Clock : public testing::Test {
 protected:
  Clock() {
    // An empty optional means TZ was not set, so the destructor knows to unset it instead of
    // restoring a text.
    if (const char* zone = getenv("TZ")) old_zone = zone;
    SetZone("Europe/London");
    SetDeviceClock([this] { return device_ms; });
  }
  ~Clock() override {
    // The replaced clock reads device_ms of this fixture and must not outlive it.
    SetDeviceClock(nullptr);
    old_zone ? SetZone(*old_zone) : (unsetenv("TZ"), tzset());
  }
  static void SetZone(const std::string& zone) {
    setenv("TZ", zone.c_str(), 1);
    tzset();
  }
  std::optional<std::string> old_zone;
  engine::World world;
  int64_t device_ms = 1'000'000'000'000;
  // Del comes first so that each test gets new TimeTools without the server time of the one
  // before.
  TimeTools& tools = (Singleton<TimeTools>::Del(), Singleton<TimeTools>::Ref());
};

TEST_F(Clock, FollowsTheServerAndTheTimeSinceStartUp) {
  world.Step(3);
  EXPECT_EQ(tools.GetServerTime(), 3);
  tools.UpdateServerTime(1'700'000'000'500);
  world.Step(10);
  EXPECT_EQ(tools.GetServerTime(), 1'700'000'010);
  EXPECT_EQ(tools.GetServerTimeMs(), 1'700'000'010'500);
  // Only the low 32 bits are kept and read as signed: 1'700'000'010'500 leaves 3'487'928'580,
  // which becomes -807'038'716.
  EXPECT_EQ(tools.GetServerTimeMsTolua(), static_cast<int32_t>(1'700'000'010'500 & 0xffffffff));
  EXPECT_EQ(tools.GetServerTimePb(), 1'700'000'000);  // the device's clock has not moved
  device_ms += 60'000;
  EXPECT_EQ(tools.GetServerTimePb(), 1'700'000'060);
  // Both ends belong to the period, so one of a single second still contains that second.
  EXPECT_TRUE(tools.IsDuringPeriod(1'700'000'010, 1'700'000'010));
  EXPECT_FALSE(tools.IsDuringPeriod(1'700'000'011, 1'800'000'000));
}

// The same UTC hour, 09:00, is 10:00 in July and 9:00 in January. London was an hour ahead of UTC
// all through 1970, so an offset taken at the epoch would be wrong for the January date.
TEST_F(Clock, DatesTakeTheOffsetOfTheirMoment) {
  const DateTime summer = TimeTools::ConvertToDateTime(1'626'339'600);  // 2021-07-15 09:00 UTC
  EXPECT_EQ(summer.ToString("yyyy/MM/dd  HH:mm:ss"), "2021/07/15  10:00:00");
  EXPECT_EQ(summer.DayOfWeek, DayOfWeek::Thursday);
  EXPECT_EQ(TimeTools::ConvertToDateTime(1'610'701'200).ToString("M-d H"), "1-15 9");
  EXPECT_GE(TimeTools::ConvertToDateTime(INT64_MAX).Year, 9999);  // servers may send anything
  EXPECT_EQ(TimeTools::ConvertDateTimeToInt(DateTime::Local(2021, 7, 15, 10)), 1'626'339'600);
}

// The server time is 1000 seconds here. An end at 1001 leaves one second, which is true with all
// parts 0; only an end already reached gives false. The 59 seconds of the last row are dropped,
// not rounded up to a fifth minute.
TEST_F(Clock, WhatIsLeftIsCutIntoWholeParts) {
  tools.UpdateServerTime(1'000'000);
  struct Case {
    int64_t end;
    bool left;
    int days, hours, minutes;
  };
  for (const Case& row : {Case{1000, false, 0, 0, 0}, Case{1001, true, 0, 0, 0},
                          Case{1000 + 2 * 86400 + 3 * 3600 + 4 * 60 + 59, true, 2, 3, 4}}) {
    // The parts start at 9 so that one left unwritten shows, also when nothing is left.
    int days = 9, hours = 9, minutes = 9;
    EXPECT_EQ(TimeTools::Convert(row.end, days, hours, minutes), row.left);
    EXPECT_EQ(std::tuple(days, hours, minutes), std::tuple(row.days, row.hours, row.minutes)) << row.end;
  }
}

// The action waits 1 second, then repeats twice at 0.5 seconds, passing the repeats left counting
// the current one: 2, then 1. It has waited 0.9 seconds at the pause; the 5 paused seconds do not
// count, so 0.05 more is still too early.
TEST(TimedActions, StartRepeatPauseAndEnd) {
  engine::World world;
  TimeActiomManager::Create();
  std::string told;
  const auto action = TimeActiomManager::Instance->CreateTimeAction()->Init(
      1, 0.5f, 2, [&] { told += "start "; }, [&](int left) { told += fmt::format("{} ", left); },
      [&] { told += "end"; });
  action->Run();
  for (int i = 0; i < 9; ++i) world.Step(0.1f);
  EXPECT_EQ(told, "");
  action->Pause();
  for (int i = 0; i < 50; ++i) world.Step(0.1f);
  action->Resume();
  world.Step(0.05f);
  EXPECT_EQ(told, "");
  for (int i = 0; i < 20; ++i) world.Step(0.1f);
  EXPECT_EQ(told, "start 2 1 end");

  told.clear();
  const auto timer = Timer::Create()->Start(2, [&] { told += "s"; }, [&] { told += "!"; });
  for (int i = 0; i < 25; ++i) world.Step(0.1f);
  EXPECT_EQ(told, "ss!");
}

}  // namespace
