/*
 * Feeds server messages to the client and then checks what its models and open layers say about a
 * draft run. The fixture Run puts a started run with one win into PeakModel, and its tests change
 * or end that run through Receive, SetNewPeak or FillModels. DraftBegins starts without a run: it
 * arranges the lobby, puts in a clock of its own, lets the server begin a draft and looks which
 * layer is open.
 */
#include <fmt/format.h>

#include <string>
#include <utility>

#include "arena/new_arena_controller.h"
#include "arena/peak_controller.h"
#include "config/load_config_mgr.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/message_center.h"
#include "model/battles/peak_model.h"
#include "model/player/player_model.h"
#include "net/connection_events.h"
#include "net/login_data.h"
#include "net/update_heartbeat.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "social/friend_controller.h"
#include "tests/receive.h"
#include "tests/ui/stage.h"
#include "ui/award/choose_award_layers.h"
#include "ui/award/common_card_detail.h"
#include "ui/stack/shot_of.h"
#include "ui/tiles/skill_icon.h"

namespace Game {
namespace {

// The battle type that these tests write into messages 1444 and 1449.
constexpr int kDraft = 6;

/// Somebody in the middle of a run through the draft tournament.
class Run : public GameStage {
 protected:
  // The tests read this back as PrePeakState::Start and one win, and they measure later changes
  // against these two values.
  Run() {
    Protocol::NewPeak run;
    run.set_currstate(2);
    run.add_battleresult(1);
    peak.SetNewPeak(run);
  }

  PeakModel& peak = Singleton<PeakModel>::Ref();
};

// None of the five messages has a run set in it, not even the two of type kDraft. A handler that
// took the absent field for an empty run would lose the state and the win. The model is not set up
// again between messages, so the harm done by one would also show after the next.
TEST_F(Run, SurvivesWhatDoesNotSpeakOfIt) {
  Protocol::response1441 arena;
  arena.mutable_rank()->set_rank(1);
  Protocol::response1444 battle;
  battle.set_battletype(kDraft);
  Protocol::response1449 prize;
  prize.set_battletype(kDraft);
  const struct {
    int number;
    // A reference, because MessageLite is abstract. The two unnamed messages in the list live as
    // long as the array, since braces bind them directly to this member.
    const google::protobuf::MessageLite& body;
  } messages[] = {{1441, arena},
                  {1444, battle},
                  {1449, prize},
                  {1451, Protocol::response1451()},
                  {1452, Protocol::response1452()}};
  for (const auto& [number, body] : messages) {
    Receive(number, body);
    EXPECT_EQ(peak.State(), PeakModel::PrePeakState::Start) << number;
    EXPECT_EQ(peak.GetWinNum(), 1) << number;
  }
}

TEST_F(Run, CountsABattleWhoseEndIsHeardLater) {
  Protocol::response1444 battle;
  battle.set_battletype(kDraft);
  // This refers to the run inside the battle message, so setting the score to 21 below changes
  // what the second Receive sends.
  Protocol::NewPeak& run = *battle.mutable_newpeak();
  run.set_currstate(2);
  for (int i = 0; i < 2; ++i) run.add_battleresult(1);
  run.mutable_ranking()->set_score(20);
  Receive(1444, battle);
  EXPECT_EQ(peak.GetWinNum(), 2);
  run.mutable_ranking()->set_score(21);
  Receive(1444, battle);
  // The 20 came with the first message; the second must keep it as the score before, not overwrite
  // it with its own 21.
  EXPECT_EQ(peak.lastScore, 20);
}

TEST_F(Run, ItsPrizeIsOneHero) {
  Singleton<LoadConfigMgr>::Ref().LoadAll();
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  UISelectAwardLayer::ResItemNum = 30;  // of what was opened before
  Protocol::NewPeak run;
  run.set_currstate(3);
  for (int i = 0; i < 7; ++i) run.add_battleresult(1);
  peak.SetNewPeak(run);
  // With state 3 and seven wins this button must open the choice of a prize.
  Singleton<PeakController>::Ref().RotationStarButtonFunc();
  ASSERT_TRUE(LayerManager::IsOpen(LayerType::UI_SelectItemLayer_Prefab));

  Protocol::response1452 prize;
  prize.set_itemid(1003);
  prize.add_awards()->mutable_originaward()->mutable_bagitem()->set_itemid(1003);
  // Index 0 is the award added one line above; a second add_awards() would make it two prizes.
  prize.mutable_awards(0)->mutable_originaward()->mutable_bagitem()->set_itemnum(1);
  LayerManager::CloseLayer();
  Receive(1452, prize);
  Step(2);
  // The amount must come from the itemnum of 1 in the message; a stale ResItemNum would give x30.
  EXPECT_EQ(Find("TextItemNum")->Get<engine::Text>()->text, "x1");
}

TEST_F(Run, BelongsToWhoSignedIn) {
  Protocol::response1002 another;
  // This makes the player present with all his fields at their defaults: a login that knows of no
  // run, so the old one must go.
  another.mutable_pyr();
  FillModels(another);
  EXPECT_EQ(peak.State(), PeakModel::PrePeakState::None);
}

TEST_F(Run, ARatedBattleTellsWhenZestGrewLast) {
  Protocol::response1444 battle;
  battle.set_battletype(kDraft);
  // The message has no run in it, so this time has to be read independently of one.
  battle.mutable_cheese()->set_cheeseupdatetime(1'800'000'000);
  Receive(1444, battle);
  EXPECT_EQ(Singleton<PlayerModel>::Ref().CheeseData.cheeseUpdateTime, 1'800'000'000);
}

TEST_F(Run, AHeroHasTheSkillsOfTheCostumeInWhichHeWasTaken) {
  Singleton<LoadConfigMgr>::Ref().LoadAll();
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  Protocol::response1002 login;
  login.mutable_pyr();
  FillModels(login);
  ShotOf::All()["draft.theirs"].open();
  Step(2);
  constexpr int kHero = 1001, kCostume = 10011;
  const auto hero = std::dynamic_pointer_cast<HeroCard>(Singleton<CardModel>::Ref().GetBaseCard(kHero));
  for (const int taken : {0, kCostume}) {
    // The two always differ: a hero taken in 0 wears 10011 at home, and one taken in 10011 wears
    // 0. A picture drawn from the home costume therefore fails in both rounds.
    hero->activeSkinID = kCostume - taken;  // at home he wears the other one
    Protocol::response1471 pick;
    pick.set_scardid(kHero);
    pick.set_sskinid(taken);
    // The pick bears the player's own id, and the checks below look for the hero on the left side.
    pick.set_suserid(Singleton<PlayerModel>::Ref().AccountInfo.userId);
    Receive(1471, pick);
    Receive(1473, Protocol::response1473());  // now his rival chooses
    auto* skill = Find("LeftPanelSkill")->GetBelow<SkillIcon>();
    ASSERT_TRUE(skill);
    skill->OnClickIcon();
    // The underscores matter: 1001 is also the beginning of 10011, so without them the bare hero
    // would be found in the name of his costume.
    const std::string worn = fmt::format("_{}_", taken ? taken : kHero);
    EXPECT_NE(skill->Object().GetBelow<engine::Image>()->sprite->name.find(worn), worn.npos);
    EXPECT_NE(Find("LeftCard")->GetBelow<CommonCardDetail>()->GetCardDetail()->icon.find(worn), worn.npos);
  }
}

/// What lies open and what was arranged when the server begins a draft.
struct Beginning {
  // Becomes the end of the test's name, so it must be unique in the list and free of spaces.
  const char* name;
  bool looks_for_a_rival;
  int came_back;  // so many seconds ago; 0: the line was never broken
  // Goes into chooseBattleType. In the rows without a search, 11 and 17 let the draft open, while
  // 1 and 3 do not.
  int arranged;
  bool opens;
};
class DraftBegins : public GameStage, public testing::WithParamInterface<Beginning> {};
TEST_P(DraftBegins, WhereItIsAwaited) {
  const Beginning& row = GetParam();
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  LayerManager::ShowLayer(LayerType::UI_Lobby_Main_Prefab, LayerKind::RootScreen);
  Singleton<FriendController>::Ref().chooseBattleType = row.arranged;
  if (row.looks_for_a_rival) NewArenaController::ShowPVPMatchLayer(PVP::BattleType::Peak);
  // Static, so the rows run in one process share it: it is read once from the real clock, before
  // that is replaced, and then moves on by 1000 seconds a row. A reconnection in one row is thus
  // long past in the next.
  static double now = UpdateHeartbeat::RealClock();  // each begins long after the one before
  now += 1000;
  // The old clock is kept here and put back right after the message, before anything is checked.
  const auto clock = std::exchange(UpdateHeartbeat::RealClock, [] { return now; });
  // The reconnection is heard at the old time and the draft came_back seconds later, so the order
  // of these two lines makes the gap.
  if (row.came_back) MessageCenter::DispatchMessage(kReconnected);
  now += row.came_back;
  Receive(1470, Protocol::response1470());
  UpdateHeartbeat::RealClock = clock;
  EXPECT_EQ(LayerManager::IsOpen(LayerType::UI_Lobby_Peak_MainLayer_Prefab), row.opens);
  // This holds in each row: where the search was shown, the beginning of the draft must also have
  // closed it.
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::Ux_PVP_Match_Prefab));
  // The singleton goes back to 1, the value of the rows in which nothing is arranged.
  Singleton<FriendController>::Ref().chooseBattleType = 1;
}
INSTANTIATE_TEST_SUITE_P(Lobby, DraftBegins,
                         testing::Values(Beginning{"nobody_asked", false, 0, 1, false},
                                         Beginning{"a_rival_was_found", true, 0, 1, true},
                                         Beginning{"friends_play_fair", false, 0, 3, false},
                                         Beginning{"friends_draft", false, 0, 11, true},
                                         Beginning{"strangers_draft_twins", false, 0, 17, true},
                                         Beginning{"the_line_was_broken_meanwhile", true, 1, 1, true},
                                         Beginning{"the_line_was_broken_long_ago", false, 60, 1, false}),
                         [](const auto& row) { return std::string(row.param.name); });

}  // namespace
}  // namespace Game
