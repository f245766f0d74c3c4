#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/state.pb.h"
#include "shop/draws/draw_records_layer.h"
#include "shop/shop_controller.h"
#include "tests/login/login_flow.h"

namespace Game {
namespace {

/// Somebody who has drawn 57 cards from the standing pools, and looks back.
class DrawRecords : public LoginFlow {
 protected:
  DrawRecords() {
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
    Change([](sandbox::Change& change) {
      sandbox::Draws& draws = *change.saved.add_draws();
      draws.set_pool_type(2);
      for (int i = 0; i < 57; ++i) {
        Protocol::DrawCardRecord& record = *draws.add_records();
        record.mutable_carditem()->set_itemid(i == 56 ? 1005 : 2001);
        record.set_isnew(i == 56);
      }
    });
    ShopController::ShowDrawCardRecordsLayer(2);
  }
  static bool Shows(std::string_view name) {
    const engine::Object* object = Find(name);
    return object && object->Active();
  }
  static std::string Page() { return Find("PageText")->Get<engine::Text>()->text; }
  static bool LeadsOn(std::string_view button) { return Find(button)->Get<engine::Button>()->interactable; }
  static std::vector<UIDrawCardRecordItem*> Rows() {
    return Find("Records")->GetAllBelow<UIDrawCardRecordItem>();
  }

  const Paged<DrawCardRecordModel::DrawCardRecordItem>& records =
      Singleton<DrawCardRecordModel>::Ref().Records();
};

TEST_F(DrawRecords, TurnLikeABookAndEachKindOfPoolHasItsOwn) {
  ASSERT_TRUE(Until([&] { return records.Count() == 50; }));
  EXPECT_FALSE(LeadsOn("PreviousButton"));
  for (const char* page : {"1", "2", "3", "4", "5"}) {
    Step(2);
    EXPECT_EQ(Page(), page);
    EXPECT_EQ(Rows().size(), 10u);
    EXPECT_EQ(records.Count(), 50);
    Tap("NextButton");
  }
  ASSERT_TRUE(Until([&] { return records.Count() == 57; }));
  Step(2);
  EXPECT_EQ(Page(), "6");
  ASSERT_EQ(Rows().size(), 7u);
  EXPECT_EQ(Rows().back()->Object().FindBelow("DescText")->Get<engine::Text>()->text, "狐面提布");
  EXPECT_FALSE(LeadsOn("NextButton"));
  Tap("PreviousButton");
  EXPECT_EQ(Page(), "5");

  Tap(engine::Vec2(126, 200));  // the special pools
  EXPECT_TRUE(Until([&] { return Shows("Empty"); }));
  EXPECT_EQ(Page(), "1");
  EXPECT_FALSE(LeadsOn("PreviousButton") || LeadsOn("NextButton"));
  Tap(engine::Vec2(126, 128));
  EXPECT_TRUE(Until([&] { return records.Count() == 50; }));
  EXPECT_FALSE(Shows("Empty"));
}

TEST_F(DrawRecords, AreNotMissedBeforeTheServerHasAnswered) {
  const auto select = [](int pools) { Find("UITabGroup")->Get<UITabGroup>()->SelectTabEntry(pools); };
  EXPECT_FALSE(Shows("Empty"));
  ASSERT_TRUE(Until([&] { return records.Count() == 50; }));
  select(3);
  EXPECT_FALSE(Shows("Empty"));
  EXPECT_TRUE(Rows().empty()) << "those are of other pools";
  EXPECT_TRUE(Until([] { return Shows("Empty"); }));
  select(2);
  Singleton<DrawCardRecordModel>::Ref().Parse(5, 0, 0, std::vector<Protocol::DrawCardRecord>());
  MessageCenter::DispatchMessage(kDrawRecordsTold, 5, 0);
  EXPECT_FALSE(Shows("Empty")) << "another tab was told so";
  EXPECT_TRUE(Until([&] { return Rows().size() == 10u; }));
}

}  // namespace
}  // namespace Game
