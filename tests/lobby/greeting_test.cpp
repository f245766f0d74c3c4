#include <set>

#include "foundation/asset_bundle_manager.h"
#include "foundation/time_tools.h"
#include "lobby/main_ui_controller.h"
#include "lobby/settings_controller.h"
#include "model/player/item_model.h"
#include "model/player/marquee_model.h"
#include "model/player/player_model.h"
#include "model/player/tutorial_model.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/CommonResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "tests/login/login_flow.h"
#include "ui/parts/common_red_point.h"
#include "ui/parts/ui_tools.h"

namespace Game {
namespace {

/// What a player meets when he enters the lobby.
class Greeting : public LoginFlow {
 protected:
  Greeting() { AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle"); }
  /// The layers over the lobby, in the order in which they came; each is closed at once.
  std::vector<LayerType> Meet(size_t count) {
    std::vector<LayerType> met;
    UntilLater([&] {
      const IntentPtr top = LayerManager::GetCurLayerIntent();
      if (!Shows(LayerType::UI_Lobby_Main_Prefab)) {
        met.push_back(top->LayerType);
        LayerManager::CloseLayer();
      }
      return met.size() == count;
    });
    return met;
  }
};

TEST_F(Greeting, OneThingComesAfterTheOtherAndNothingOverAnother) {
  servers.loop.Do([&] { servers.centre.answers.notices = {{1, "New", "..."}}; });
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  const auto awards = std::make_shared<google::protobuf::RepeatedPtrField<Protocol::CAwardMsg>>();
  int held = 0;
  Change([&](sandbox::Change& change) {
    *awards->Add() = change.Give(120600, 5);
    Protocol::response2101 later;
    *later.add_awards() = change.Give(120600, 7);
    held = later.awards(0).realaward().bagitem().itemnum();
    change.Push(2101, later);
  });
  Singleton<TutorialModel>::Ref().Awards = awards;
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  UITools::ShowAlert("First of all");
  Step(90);
  EXPECT_FALSE(Shows(LayerType::Ux_Main_NoticeLayer_Prefab)) << "somebody else is speaking";
  const std::vector<LayerType> met = Meet(4);
  ASSERT_EQ(met.size(), 4u);
  EXPECT_TRUE(met[1].SameName(LayerType::Ux_Main_NoticeLayer_Prefab));
  EXPECT_TRUE(met[2].SameName(LayerType::UI_ItemList_Prefab));
  EXPECT_TRUE(met[3].SameName(LayerType::UI_Tutorial_Prefab));
  EXPECT_FALSE(Singleton<TutorialModel>::Ref().Awards);
  EXPECT_EQ(Singleton<ItemModel>::Ref().GetMyCoin(), held) << "what came after the act's reward";
}

TEST_F(Greeting, PresentsComeBeforeTheNewsAndNeverBetweenThePlayerAndHisBattle) {
  servers.loop.Do([&] { servers.centre.answers.notices = {{1, "New", "..."}}; });
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  Step(2);
  Tap("StartBtn");
  ASSERT_TRUE(Shows(LayerType::TeamLineupChooseDialog));
  const auto coins = [] { return Singleton<ItemModel>::Ref().GetMyCoin(); };
  const int before = coins();
  Change([](sandbox::Change& change) {
    Protocol::response1604 push;
    *push.add_awards() = change.Give(120600, 5);
    change.Push(1604, push);
  });
  ASSERT_TRUE(UntilLater([&] { return coins() > before; }));
  Step(90);
  EXPECT_TRUE(Shows(LayerType::TeamLineupChooseDialog));
  LayerManager::Close(LayerType::TeamLineupChooseDialog);
  const std::vector<LayerType> met = Meet(2);
  ASSERT_EQ(met.size(), 2u);
  EXPECT_TRUE(met[0].SameName(LayerType::UI_ItemList_Prefab));
  EXPECT_TRUE(met[1].SameName(LayerType::Ux_Main_NoticeLayer_Prefab));
}

TEST_F(Greeting, EachLineOfTheDayPassesAndMidnightBringsOthers) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  const auto lines = [&] {
    std::set<std::string> seen;
    const int64_t now = servers.loop.Do([&] { return servers.clock.NowMs(); });
    for (int minute = 0; minute < 20; ++minute) {
      Singleton<TimeTools>::Ref().UpdateServerTime(now + minute * 60'000);
      const MarqueeModel::Marquee* line = Singleton<MarqueeModel>::Ref().GetFirstValidMarquee();
      seen.insert(line ? line->msg : "nothing");
    }
    return seen;
  };
  const std::set<std::string> today = lines();
  EXPECT_EQ(today.size(), 2u);
  servers.loop.Do([&] { servers.clock.Advance(servers.clock.Midnight() - servers.clock.Now() + 1); });
  std::set<std::string> tomorrow;
  EXPECT_TRUE(Until([&] { return (tomorrow = lines()) != today && !tomorrow.contains("nothing"); }));
  EXPECT_EQ(tomorrow.size(), 2u);
}

TEST_F(Greeting, InAnotherLanguageTheLobbyOnlyGoesOn) {
  servers.loop.Do([&] { servers.centre.answers.notices = {{1, "New", "..."}}; });
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  ASSERT_TRUE(Meet(2)[0].SameName(LayerType::Ux_Main_NoticeLayer_Prefab));

  servers.loop.Do([&] { servers.centre.answers.notices = {{1, "新消息", "……"}}; });
  Singleton<SettingsController>::Ref().SetLang("ChineseSimplified");
  LayerManager::RefreshAllLayer();
  EXPECT_TRUE(UntilLater([] {
    const MarqueeModel::Marquee* line = Singleton<MarqueeModel>::Ref().GetFirstValidMarquee();
    return line && line->msg.front() < 0;
  }));
  const auto* badge = Find("TaskRedPointTran")->GetBelow<CommonRedPoint>(true);
  ASSERT_TRUE(badge);
  for (const int tasks : {0, 1}) {
    Singleton<RedPointManager>::Ref().SetInvoke(RedPointConst::task, tasks, RedPointType::Img);
    EXPECT_EQ(badge->Object().ActiveSelf(), tasks > 0);
  }
  UntilLater([steps = 300]() mutable { return --steps == 0; });  // it would open within seconds
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::Ux_Main_NoticeLayer_Prefab));
}

}  // namespace
}  // namespace Game
