#include "arena/new_arena_controller.h"
#include "arena/road/ui_lobby_star_reward.h"
#include "foundation/start_up.h"
#include "model/item_model.h"
#include "model/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "tests/login/login_flow.h"
#include "ui/parts/ui_tools.h"

namespace Game {
namespace {

/// A player on the star road, and the server that pays him.
class StarRoad : public LoginFlow {
 protected:
  StarRoad() {
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
    StartUp::TouchSingletons();
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
  }
  void Win(int stars) {
    servers.loop.Do([&] {
      sandbox::Change::Make(servers, Singleton<PlayerModel>::Ref().AccountInfo.userId,
                            [&](sandbox::Change& change) { change.player.mutable_newarena()->set_stars(stars); });
    });
    EXPECT_TRUE(Until([&] { return model.newArena && model.newArena->star == stars; }));
  }
  /// On the reward that waits.
  void Take() {
    const auto due = model.newArena->GetAvailableStarReward();
    ASSERT_TRUE(due);
    engine::Object* made =
        UITools::LoadPrefab(LoadConfigMgr::GetResourceCode("UI_Lobby_PVPNew_StarRewardItem_Prefab"));
    auto* row = made ? made->Get<UILobbyStarRewardItem>() : nullptr;
    ASSERT_TRUE(row);
    row->Init(due);
    row->OnClickItem();
    row->OnClickItem();  // he taps twice
    EXPECT_TRUE(Until([&] { return due->status == NewArenaModel::StarRewardStatus::Received; }));
  }
  static PlayerModel::FunctionState StateOf(PlayerModel::FunctionType function) {
    return Singleton<PlayerModel>::Ref().GetFunctionState(function);
  }

  NewArenaModel& model = Singleton<NewArenaModel>::Ref();
};

TEST_F(StarRoad, AModeOpensWhenItIsTakenAndEachRewardIsPaidOnce) {
  using enum PlayerModel::FunctionState;
  constexpr auto kArena = PlayerModel::FunctionType::Func_DuelMode, kRanked = PlayerModel::FunctionType::Func_PeakMode;
  EXPECT_EQ(StateOf(kArena), Open);
  Win(5);
  EXPECT_EQ(StateOf(kArena), Open) << "stars alone open nothing";
  const int coins = Singleton<ItemModel>::Ref().GetMyCoin();
  Take();
  Step(30);
  EXPECT_EQ(Singleton<ItemModel>::Ref().GetMyCoin(), coins + 300);
  Take();
  EXPECT_TRUE(Until([&] { return StateOf(kArena) == Used; }));
  EXPECT_EQ(StateOf(kRanked), Open);
  Take();
  EXPECT_TRUE(Until([&] { return StateOf(kRanked) == Used; }));
  EXPECT_FALSE(model.newArena->GetAvailableStarReward());
}

}  // namespace
}  // namespace Game
