#include <google/protobuf/any.pb.h>

#include <algorithm>

#include "proto/proto_Request/ActivityRequest.pb.h"
#include "proto/proto_Request/CommonRequest.pb.h"
#include "proto/proto_Response/ActiveTaskResponse.pb.h"
#include "proto/proto_Response/ActivityResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/state.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

/// Somebody who comes every evening, for two months.
class Evenings : public testing::Test {
 protected:
  void Make(const std::function<void(Change&)>& work) {
    servers.loop.Do([&] { Change::Make(servers, anna.id, work); });
  }
  /// Today's stamp.
  bool Stamp(int choice = 0) {
    request2507 request;
    request.set_activityid(1);
    request.set_selectid(choice);
    anna.Forget();
    anna.Send(2507, request);
    anna.Settle();
    return anna.Heard(2505);
  }

  /// The trunk of day seven lets him choose.
  int AnyChoice() {
    return servers.loop.Do([&] {
      const int group = servers.tables.Row("Cfg_Item_Json", 7006)->value("para1", 0);
      for (const nlohmann::json& row : servers.tables.Rows("Cfg_SelectAward_Json"))
        if (row.value("selectId", 0) == group) return row.value("itemId", 0);
      return 0;
    });
  }

  Sandbox servers{{.data = GameStage::Data()}};
  RawPlayer anna{servers, "anna"};
};

TEST_F(Evenings, EachHasSomethingToDoToClaimAndToLookForwardTo) {
  int festivals = 0, weeks = 0, last_lit = 0;
  for (int day = 0; day < 60; ++day) {
    int to_do = 0, to_claim = 0, ahead = 0, lit = 0;
    Make([&](Change& change) {
      const int now = change.Now();
      for (const ActiveTask& set : change.saved.pass_tasks().daytasks()) {
        to_do += set.tasks_size();
        ahead += set.nextrefreshtime() > now;
      }
      for (const auto& [id, stamps] : change.saved.activities().sign_in()) {
        to_claim += !stamps.issign();
        festivals += stamps.section() == SECOND_SECTION;
        ahead += change.tables.Row("Cfg_SignInReward_Json", stamps.signid() % 7 + 1) != nullptr;
      }
      for (const auto& [id, activity] : change.saved.activities().common())
        for (const ActivityTask& task : activity.tasks()) lit += task.finishnum();
      change.Did(1);  // he plays
    });
    EXPECT_GE(to_do, 3) << "day " << day;
    EXPECT_GE(to_claim, 1) << "day " << day;
    EXPECT_GE(ahead, 2) << "day " << day;
    weeks += lit < last_lit;
    last_lit = lit;
    EXPECT_TRUE(Stamp() || Stamp(AnyChoice())) << "day " << day;
    servers.loop.Do([&] { servers.clock.Advance(Clock::kDay); });
  }
  EXPECT_GE(festivals, 20);
  EXPECT_GE(weeks, 8) << "the lanterns are lit anew each Monday";
}

TEST_F(Evenings, AStampWaitsForWhoMissesADayAndIsPaidOnce) {
  EXPECT_TRUE(Stamp());
  EXPECT_FALSE(Stamp());
  for (int day = 0; day < 3; ++day) servers.loop.Do([&] { servers.clock.Advance(Clock::kDay); });
  Make([](Change& change) {
    EXPECT_EQ(change.saved.activities().sign_in().at(1).signid(), 2);
    EXPECT_FALSE(change.saved.activities().sign_in().at(1).issign());
  });
}

TEST_F(Evenings, WhatWasSeenIsNotNewAgain) {
  request2102 seen;
  (*(*seen.mutable_redpos())[ACTIVITY_TASK].mutable_redposs())[3].add_taskid(3001);
  anna.Send(2102, seen);
  anna.Settle();
  Make([](Change& change) {
    for (const ActivityTask& task : change.saved.activities().common().at(3).tasks())
      EXPECT_EQ(task.taskstate(), task.taskid() != 3001);
  });
}

}  // namespace
}  // namespace sandbox
