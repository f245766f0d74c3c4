#include "engine/ui/list_view.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/state.pb.h"
#include "shop/draws/draw_card_record_model.h"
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
  static engine::ListView& List() { return *Find("Records")->GetBelow<engine::ListView>(); }

  const Paged<DrawCardRecordModel::DrawCardRecordItem>& records =
      Singleton<DrawCardRecordModel>::Ref().Records();
};

TEST_F(DrawRecords, ComeFiftyAtATimeAndEachKindOfPoolHasItsOwn) {
  ASSERT_TRUE(Until([&] { return records.Count() == 50; }));
  Step(2);
  EXPECT_EQ(List().Count(), 51) << "the last row asks for more";
  List().MoveToItem(50);
  Step(30);
  ASSERT_TRUE(List().ShownItem(50));
  List().ShownItem(50)->SetName("Earlier");
  Tap("Earlier");
  ASSERT_TRUE(Until([&] { return records.Count() == 57; }));
  EXPECT_EQ(records.Get(56)->Name(), "狐面提布");
  EXPECT_TRUE(records.Get(56)->IsNew);
  EXPECT_FALSE(records.HasMoreData());
  EXPECT_FALSE(Shows("Empty"));

  Tap(engine::Vec2(126, 200));  // the special pools
  EXPECT_TRUE(Until([&] { return Shows("Empty"); }));
  EXPECT_EQ(records.Count(), 0);
  Tap(engine::Vec2(126, 128));
  EXPECT_TRUE(Until([&] { return records.Count() == 50; }));
}

}  // namespace
}  // namespace Game
