/*
 * Checks what a player sees once a battle is over: the result, the stars of his rank, and the
 * account with ranks, fallen heroes and the rival's applause. The tests fill the arena and battle
 * models directly or through Receive, open a layer by hand or through PvpSceneController, and read
 * the objects on the screen after a few steps. Most of the cases turn on order: which score counts
 * as the one before, and whether news came before the page or the message that uses it. Tests that
 * go round more than once close the account after each round, so that the next opens it anew.
 */
#include "battle/around/ui_battle_result_info_layer.h"
#include "battle/core/battle_types.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/stage.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/language_mgr.h"
#include "model/battles/new_arena_model.h"
#include "model/offers/active_task_model.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "tests/battle/battle_stage.h"
#include "tests/receive.h"

namespace Game {
namespace {

// One row of the test of the arc. The last score of a rank lights all its stars and the first
// lights one: 10 to 11 in the rank that begins with 9 ends with 11 - 9 + 1 = 3 of 5 lit, and 25 to
// 26 changes from an arc of six to one of seven with 26 - 26 + 1 = 1 lit.
struct Change {
  const char* name;
  int before, after;      // points; a rank begins with 9, 14, 26 and 33 of them
  std::vector<int> rows;  // how many stars are on the arc, one after the other
  // How many stars shine after the last frame; 0 also where no arc is shown, as at the top.
  int lit;
};

class RankChange : public BattleStage, public testing::WithParamInterface<Change> {
 protected:
  RankChange() { AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_battle.bundle"); }

  /// On the arc: how many there are, and how many of them shine.
  static std::pair<int, int> Stars() {
    std::pair<int, int> stars;
    const engine::Object* arc = Find("TranScore");
    // A missing or hidden arc counts as no stars, which the caller leaves out of its rows.
    if (!arc || !arc->Active()) return stars;
    for (const engine::Object* star : arc->Children()) {
      if (!star->Active()) continue;
      ++stars.first;
      // A star in the middle of fading counts as lit once it is more than half visible.
      stars.second += star->Find("On")->Get<engine::Image>()->color.a > 0.5f;
    }
    return stars;
  }
};

TEST_P(RankChange, ShowsTheStarsOfTheOldRankAndThenOfTheNew) {
  Protocol::Ranking season;
  season.set_score(GetParam().after);
  NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  // The score after the battle is the current one of the season; the score before it is saved
  // separately on the next line, and the layer has to tell the two apart.
  arena.ParseStandard(season);
  arena.SaveLastStandardScore(GetParam().before);
  arena.SaveLables({});
  // Without the layers' own animation, the frames below show the arc alone.
  LayerManager::SetEnableLayerAnim(false);
  LayerManager::ShowLayer(
      LayerType::UIBattleResultRankLayer, LayerKind::PopUp,
      Bundle().Put(PVP::ScreenStage::kBattleType, static_cast<int>(PVP::BattleType::Standard)));
  std::vector<int> rows;
  for (int frame = 0; frame < 600; ++frame) {
    Step();
    const int stars = Stars().first;
    // Only a change is noted, and frames without stars are skipped. Six stars, a gap and then
    // seven give {6, 7}, while an arc of five that stays or comes back gives a single {5}.
    if (stars > 0 && (rows.empty() || rows.back() != stars)) rows.push_back(stars);
  }
  EXPECT_EQ(rows, GetParam().rows);
  EXPECT_EQ(Stars().second, GetParam().lit);
}

INSTANTIATE_TEST_SUITE_P(
    Standard, RankChange,
    testing::Values(Change{"one_more", 10, 11, {5}, 3}, Change{"one_less", 11, 10, {5}, 2},
                    Change{"promoted", 25, 26, {6, 7}, 1}, Change{"demoted", 26, 25, {7, 6}, 6},
                    Change{"down_from_the_top", 33, 32, {7}, 7}, Change{"up_to_the_top", 32, 33, {}, 0}),
    [](const auto& row) { return std::string(row.param.name); });

TEST_F(BattleStage, AfterTheResultComesTheRankAndInReplaysTheDetails) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_battle.bundle");
  for (const bool is_replay : {false, true}) {
    // Each round starts from a fresh root screen, so what the first round opened is not taken for
    // the second's next layer.
    LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, LayerKind::RootScreen);
    battle.IsTv = is_replay;
    Singleton<PvpSceneController>::Ref().ShowBattleResultLayer(PVP::BattleType::Standard, true);
    ASSERT_TRUE(LayerManager::IsOpen(LayerType::Ux_Battle_ResultLayer_Prefab));
    Step(2);
    // Closing the result is what must bring up the next layer; nothing else asks for it here.
    LayerManager::Close(LayerType::Ux_Battle_ResultLayer_Prefab);
    Step(2);
    const LayerType& next = LayerManager::GetCurLayerIntent()->LayerType;
    EXPECT_TRUE(
        next.SameName(is_replay ? LayerType::UIBattleResultInfoLayer : LayerType::UIBattleResultRankLayer))
        << next.Name();
    // A point near the left edge, 2% of the width in, where a layer that does not cover the whole
    // screen would let the touch through.
    const engine::Graphic* hit =
        engine::EventSystem::HitTest(engine::ScreenSize() * engine::Vec2(0.02f, 0.4f));
    ASSERT_TRUE(hit) << "nor can the battle below be touched";
    // It is not enough that something is hit: it must belong to the layer that has just opened.
    EXPECT_TRUE(hit->Object().IsChildOf(LayerManager::GetLayer<BaseLayer>(next)->Object()));
  }
}

TEST_F(BattleStage, TheLastScreenNamesTheRankThatTheBattleHasBrought) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_battle.bundle");
  Protocol::Ranking season;
  season.set_score(5);  // here the third rank begins
  Singleton<NewArenaModel>::Ref().ParseStandard(season);
  season.set_score(0);
  // The two ladders get different scores, 5 and 0, so a rank read from the wrong one shows up as
  // Rank_1 in place of Rank_3 or the other way round.
  Singleton<NewArenaModel>::Ref().ParseRanking(season);
  struct Row {
    const char* name;
    PVP::BattleType type;
    bool is_replay, is_watched;
    // The language key of the rank expected on the player's side; the rival's is Rank_4 in all
    // rows.
    const char* own;
  };
  for (const Row& row : {Row{"risen", PVP::BattleType::Standard, false, false, "Rank_3"},
                         Row{"fallen", PVP::BattleType::Ranking, false, false, "Rank_1"},
                         Row{"a replay", PVP::BattleType::Standard, true, false, "Rank_2"},
                         Row{"a watched battle", PVP::BattleType::Standard, false, true, "Rank_2"}}) {
    SCOPED_TRACE(row.name);
    Protocol::response1111 start = Start();
    start.set_battletype(static_cast<int>(row.type));
    // The ranks with which the battle began. In a battle of his own the player's 2 gives way to
    // the rank of his season, but a replay or a watched battle must keep it, since his season has
    // nothing to do with it.
    start.mutable_teams(0)->set_rank(2);
    start.mutable_teams(1)->set_rank(4);
    battle.Init(start);
    battle.IsTv = row.is_replay;
    battle.IsWatch = row.is_watched;
    Singleton<PvpSceneController>::Ref().ShowBattleResultInfoLayer(row.type);
    Step(2);
    std::vector<std::string> ranks;
    // The order of the children matters: the player's own rank comes first, then the rival's.
    for (const engine::Object* part :
         LayerManager::GetLayer<BaseLayer>(LayerType::UIBattleResultInfoLayer)->Object().Children())
      if (part->Name() == "RankObj") ranks.push_back(part->GetBelow<engine::Text>()->text);
    EXPECT_EQ(ranks, std::vector({LanguageMgr::LanguageUI(row.own), LanguageMgr::LanguageUI("Rank_4")}));
    LayerManager::Close(LayerType::UIBattleResultInfoLayer);
    Step(2);
  }
}

TEST_F(BattleStage, WhoFellBeforeTheLineBrokeLiesInTheAccountToo) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_battle.bundle");
  Protocol::response1111 now = Start();
  // He is down from the very start of what the client hears. The logs written below tell of no
  // fall, so the account can know it only from these zero points.
  now.mutable_teams(0)->mutable_cells(1)->set_hpnow(0);
  battle.Init(now);
  for (const Protocol::BCell& cell : now.teams(0).cells())
    battle.BattleShowLogs.push_back(
        {.teamid = now.teams(0).teamid(), .cellid = cell.cellid(), .roleid = cell.heroid()});
  Singleton<PvpSceneController>::Ref().ShowBattleResultInfoLayer(PVP::BattleType::Standard);
  Step(2);
  const engine::Object& account =
      LayerManager::GetLayer<BaseLayer>(LayerType::UIBattleResultInfoLayer)->Object();
  std::vector<bool> fell;
  // Places that are not in use are passed over, so the list has one entry for each hero shown; the
  // second is the one with no points left.
  for (const UIBattleResultInfoHeroPos* place : account.GetAllBelow<UIBattleResultInfoHeroPos>())
    if (place->Object().Active()) fell.push_back(place->Object().FindBelow("Fallen")->ActiveSelf());
  EXPECT_EQ(fell, (std::vector{false, true, false, false}));
}

TEST_F(BattleStage, WhatTheRivalThinksIsReadHoweverLateItsPageOpens) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_battle.bundle");
  battle.Init(Start());
  // Both messages come before the page exists, and they are sent just once. The page must
  // therefore find them kept somewhere when it opens.
  Protocol::response1975 applause;
  applause.mutable_social()->set_friendid(101);
  Receive(1975, applause);
  Protocol::response1910 change;
  Protocol::FriendOpt& fan = *change.add_friends();
  fan.set_ty(2);
  fan.set_opt(1);
  fan.mutable_friend_()->set_friendid(101);
  Receive(1910, change);
  for (const bool is_told : {true, false}) {
    Singleton<PvpSceneController>::Ref().ShowBattleResultInfoLayer(PVP::BattleType::Training);
    Step(2);
    EXPECT_EQ(Find("BePraisedTipsObj")->Active(), is_told);
    EXPECT_EQ(Find("FollowedTipsObj")->Active(), is_told);
    LayerManager::Close(LayerType::UIBattleResultInfoLayer);
    Step(2);
    // Init has to forget the applause: the second round gets no new message and must show neither
    // tip.
    battle.Init(Start());  // the next battle
  }
}

/// When the line was down at the end, the login has told it all before.
TEST_F(BattleStage, ARatedBattleShowsWhatItHasWonAlsoWhenTheLoginHasCountedIt) {
  NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  ActiveTaskModel& ticket = Singleton<ActiveTaskModel>::Ref();
  Protocol::response1444 end;
  // The state after the battle, as the message tells it. One star was won, so the score before was
  // 4 - 1 = 3; two gains of 30 were made, so the experience before was 180 - 60 = 120, which is
  // below the 140 of the third level and gives lastLv 2.
  end.mutable_ranking()->set_rank(2);
  end.mutable_ranking()->set_score(4);
  end.mutable_result()->add_star()->set_tfstars(1);
  (*end.mutable_result()->mutable_excas())[150] = 30;  // the third level begins with 140
  (*end.mutable_result()->mutable_incas())[180] = 30;
  end.mutable_active()->set_allexp(180);
  for (const PVP::BattleType type : {PVP::BattleType::Standard, PVP::BattleType::Ranking}) {
    for (const bool has_counted : {false, true}) {
      Protocol::Ranking season = end.ranking();
      Protocol::Active applause = end.active();
      // Without the login's count the models still hold 3 and 120. With it they already hold 4 and
      // 180, and the values before the battle can no longer be read from them.
      if (!has_counted) season.set_score(3);
      if (!has_counted) applause.set_allexp(120);
      arena.ParseStandard(season);
      arena.ParseRanking(season);
      ticket.ParseActive(applause);
      end.set_battletype(static_cast<int>(type));
      Receive(1444, end);
      // Each type of battle keeps its score before in a field of its own, and both ways must lead
      // to the same 3.
      EXPECT_EQ(type == PVP::BattleType::Standard ? arena.lastStandarScore : arena.lastScore, 3)
          << has_counted;
      EXPECT_EQ(battle.battleResult.lastLv, 2) << has_counted;
      EXPECT_EQ(battle.battleResult.lastExp, 60) << has_counted;
      // The total is taken from the message and not added to: 180 in both cases, never 240.
      EXPECT_EQ(ticket.curActive->allExp, 180);
    }
  }
}

/// He owns none of these cards.
TEST_F(BattleStage, OnlyOnHisOwnSideIsAPlayerToldWhatWasLent) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_battle.bundle");
  battle.IsTv = true;
  // First from the player's own side, then from the other one. The side is set before Init, and
  // the text may appear in the first round alone.
  for (const int watched : {10001, 101}) {
    battle.WatcherUserID = watched;
    battle.Init(Start());
    battle.ParseBattleShowLog({});
    Singleton<PvpSceneController>::Ref().ShowBattleResultInfoLayer(PVP::BattleType::Training);
    Step(2);
    EXPECT_EQ(Find("TextInfoA")->Active(), watched == 10001) << "watched from the side of " << watched;
    LayerManager::Close(LayerType::UIBattleResultInfoLayer);
    Step(2);
  }
  battle.ResetTvStatus();
}

}  // namespace
}  // namespace Game
