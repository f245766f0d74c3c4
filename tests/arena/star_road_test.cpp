/*
 * Plays the rewards of the star road and of the ladders against a sandbox server, from the login
 * to the coins. The tests change the player's record on the server's side, wait until the client's
 * models show it, and then tap or look at the layers. Since the answers come later, a check of
 * something new waits with Until, while a check that nothing more happens lets some steps pass
 * first.
 */
#include <algorithm>

#include "arena/new_arena_controller.h"
#include "arena/ranks/rank_des_dialog_layer.h"
#include "arena/road/ui_lobby_star_reward.h"
#include "foundation/start_up.h"
#include "model/battles/match_level_model.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "tests/login/login_flow.h"
#include "ui/parts/ui_tools.h"

namespace Game {
namespace {

/// A player on the star road, and the server that pays him.
class StarRoad : public LoginFlow {
 protected:
  // EXPECT is used because GoogleTest's ASSERT cannot return from a constructor. A login that
  // fails is therefore reported, but the body of the test still runs.
  StarRoad() {
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
    StartUp::TouchSingletons();
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
  }
  void Win(int stars) {
    // The stars are set in the record on the servers' loop, not in the client's model, so the
    // client has to learn of them like any other news.
    servers.loop.Do([&] {
      sandbox::Change::Make(
          servers, Singleton<PlayerModel>::Ref().AccountInfo.userId,
          [&](sandbox::Change& change) { change.player.mutable_newarena()->set_stars(stars); });
    });
    // newArena is tested first because the wait may begin before the model has one.
    EXPECT_TRUE(Until([&] { return model.newArena && model.newArena->star == stars; }));
  }
  /// On the reward that waits.
  void Take() {
    const auto due = model.newArena->GetAvailableStarReward();
    // A failed ASSERT leaves this helper alone; the test that called it goes on.
    ASSERT_TRUE(due);
    // The row is built straight from its prefab, so a reward can be taken without opening the
    // road.
    engine::Object* made =
        UITools::LoadPrefab(LoadConfigMgr::GetResourceCode("UI_Lobby_PVPNew_StarRewardItem_Prefab"));
    auto* row = made ? made->Get<UILobbyStarRewardItem>() : nullptr;
    ASSERT_TRUE(row);
    row->Init(due);
    // Read before the taps, while the row still shows the reward as waiting.
    taken = made->FindBelow("TextAwardDes")->Get<engine::Text>()->text;
    row->OnClickItem();
    // No step lies between the two taps, so the second comes before the client has worked through
    // an answer to the first.
    row->OnClickItem();  // he taps twice
    // The wait looks at the very entry that was due, so the answer must update that entry and not
    // merely put another in its place.
    EXPECT_TRUE(Until([&] { return due->status == NewArenaModel::StarRewardStatus::Received; }));
  }
  static PlayerModel::FunctionState StateOf(PlayerModel::FunctionType function) {
    return Singleton<PlayerModel>::Ref().GetFunctionState(function);
  }

  NewArenaModel& model = Singleton<NewArenaModel>::Ref();
  std::string taken;  // as the road called it
};

TEST_F(StarRoad, AModeOpensWhenItIsTakenAndEachRewardIsPaidOnce) {
  using enum PlayerModel::FunctionState;
  constexpr auto kArena = PlayerModel::FunctionType::Func_DuelMode,
                 kRanked = PlayerModel::FunctionType::Func_PeakMode;
  EXPECT_TRUE(Until([&] { return StateOf(kArena) == Open; }));  // told after the login
  Win(5);
  EXPECT_EQ(StateOf(kArena), Open) << "stars alone open nothing";
  const int coins = Singleton<ItemModel>::Ref().GetMyCoin();
  Take();
  // A second payment gets time to arrive; it would make the sum 600 instead of 300.
  Step(30);
  EXPECT_EQ(Singleton<ItemModel>::Ref().GetMyCoin(), coins + 300);
  EXPECT_TRUE(taken.ends_with(" x300")) << taken;
  Take();
  EXPECT_TRUE(Until([&] { return StateOf(kArena) == Used; }));
  // Taking the reward of one mode must leave the next as it was until its own reward is taken.
  EXPECT_EQ(StateOf(kRanked), Open);
  Take();
  EXPECT_TRUE(Until([&] { return StateOf(kRanked) == Used; }));
  EXPECT_FALSE(model.newArena->GetAvailableStarReward());
}

TEST_F(StarRoad, WhatWasTakenBeforeTheLineBrokeIsDrawnAsTaken) {
  Win(5);
  NewArenaController::ShowNewArenaStarRewardLayer();
  Step(5);
  const auto* road = LayerManager::GetLayer<UILobbyStarReward>(LayerType::StarReward);
  ASSERT_TRUE(road);
  // Collects the rows anew at each call, so it also counts rightly if the list has made other rows
  // meanwhile.
  const auto waiting = [&] {
    return std::ranges::count_if(road->Object().GetAllBelow<UILobbyStarRewardItem>(), [](const auto* row) {
      const engine::Object* mark = row->Object().FindBelow("ImgStatusAvailable");
      return mark && mark->Active();
    });
  };
  // Three rewards can be taken one after the other with five stars, as the first test does, yet
  // the road marks just one of them as waiting.
  EXPECT_EQ(waiting(), 1);
  // The rewards are marked as received on the server without a tap, so the open road has to follow
  // the model by itself.
  Change([](sandbox::Change& change) {
    for (Protocol::ArenaReward& reward : *change.player.mutable_newarena()->mutable_rewards())
      if (reward.receivestate() == 0) reward.set_receivestate(1);
  });
  EXPECT_TRUE(Until([&] { return waiting() == 0; }));
}

TEST_F(StarRoad, AButtonLeadsToTheNextGiftWhileItIsOutOfSight) {
  Win(5);
  NewArenaController::ShowNewArenaStarRewardLayer();
  Step(5);
  auto* road = LayerManager::GetLayer<UILobbyStarReward>(LayerType::StarReward);
  ASSERT_TRUE(road);
  const auto shows = [](const char* button) { return Find(button)->Active(); };
  EXPECT_FALSE(shows("TopJumpButton") || shows("BottomJumpButton"));
  auto* list = road->Object().GetBelow<engine::ListView>();
  // From just out of place to far away. Each round begins where the jump of the last one ended,
  // with both buttons hidden.
  for (const float way : {50.f, 100.f, 150.f, 900.f}) {
    list->SetOffset({0, way});
    Step(2);
    EXPECT_TRUE(shows("TopJumpButton")) << way;
    road->OnClickMoveToStartPos();
    // The way back gets thirty steps, where a change of the buttons needs two.
    Step(30);
    EXPECT_FALSE(shows("TopJumpButton") || shows("BottomJumpButton")) << way;
  }
  // He takes them all, and the list stays where it is.
  Change([](sandbox::Change& change) {
    for (Protocol::ArenaReward& reward : *change.player.mutable_newarena()->mutable_rewards())
      reward.set_receivestate(1);
  });
  EXPECT_TRUE(Until([&] { return shows("BottomJumpButton"); }));
}

TEST_F(StarRoad, TheLastSeasonPaysOnceAndEachLadderCountsForItself) {
  Change([](sandbox::Change& change) {
    change.player.mutable_ranking()->set_lastmonthscore(19);  // the fifth rank
    change.player.mutable_standard()->set_maxscore(7);        // the third one
  });
  // The claim below must not go out before the client knows last season's score.
  ASSERT_TRUE(Until([&] { return model.ranking->lastmonthscore() == 19; }));
  const int coins = Singleton<ItemModel>::Ref().GetMyCoin();
  NewArenaController& arena = Singleton<NewArenaController>::Ref();
  // Both requests leave without a step between them. Paid twice, they would bring 2800 coins
  // instead of 1400.
  for (int tap = 0; tap < 2; ++tap) arena.OnReq1449(2, 7, 0);
  EXPECT_TRUE(Until([&] { return model.ranking->monthrewardst() == 1; }));
  Step(30);
  EXPECT_EQ(Singleton<ItemModel>::Ref().GetMyCoin(), coins + 1400);

  const auto due = [](const auto& rewards) {
    return std::ranges::count(rewards, NewArenaModel::RewardStatus::Available,
                              &NewArenaModel::DuelReward::status);
  };
  // The 7 was given to the standard ladder alone: three rewards wait there, and the other ladder
  // must still show a single one.
  EXPECT_EQ(due(model.StandardRewards()), 3);
  EXPECT_EQ(due(model.DuelRewards()), 1);
}

TEST_F(StarRoad, TheLastPageOfTheSeasonsRewardsHoldsTheRest) {
  Protocol::Ranking season;
  season.set_month("2026-12");
  season.set_rank(6);
  model.ParseStandard(season);
  constexpr int kStandard = 5;
  const BaseLayer* ladder =
      LayerManager::ShowLayer(LayerType::UI_RankDes_Dialog_Prefab, LayerKind::DialogTapOutside,
                              Bundle().Put(MatchLevelModel::BattleTypeKey, kStandard));
  ASSERT_TRUE(ladder);
  // With true, the hidden steps are found too: all five places of a page are counted here, and
  // below the three that are in use.
  const auto steps = ladder->Object().GetAllBelow<RankStep>(true);
  EXPECT_EQ(steps.size(), 5u);
  // ActiveSelf asks for the step's own switch, whatever its parents do.
  EXPECT_EQ(std::ranges::count_if(steps, [](const RankStep* step) { return step->Object().ActiveSelf(); }),
            3);
}

}  // namespace
}  // namespace Game
