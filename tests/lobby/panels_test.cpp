/*
 * Checks the panels of the lobby and the models behind them: the pass, the star road, the arena,
 * the choice of mode, posts, news, activities and what a battle brings home. The usual path is
 * that a test changes a singleton model, sends the message a panel listens to, steps some frames
 * and reads the words or pictures on the stage. Panels that count up hold the old value back until
 * the message of arrival comes, so many tests look before it, during the count and after it. Some
 * open the lobby themselves, because what is in the models at that moment decides what it shows
 * first.
 */
#include <google/protobuf/any.pb.h>

#include "battle/core/pvp_scene_model.h"
#include "config/cfg_mgr.h"
#include "config/guide_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "config/task_tables.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "foundation/message_center.h"
#include "foundation/time_tools.h"
#include "lobby/main_ui_controller.h"
#include "lobby/panels/star_info.h"
#include "lobby/panels/ui_activity_task_show.h"
#include "lobby/panels/ui_arena_vic_or_def_view.h"
#include "lobby/panels/ui_lobby_main_moment_item.h"
#include "lobby/panels/ui_main_ui_star_reward.h"
#include "lobby/panels/ui_main_ui_war_order.h"
#include "model/battles/new_arena_model.h"
#include "model/battles/npc_model.h"
#include "model/battles/peak_model.h"
#include "model/offers/active_task_model.h"
#include "model/offers/activity_model.h"
#include "model/people/moment_model.h"
#include "model/people/social_events.h"
#include "model/player/item_model.h"
#include "model/player/marquee_model.h"
#include "model/player/player_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "shop/active_task_controller.h"
#include "tests/ui/stage.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/parts/ui_tools.h"

namespace Game {
namespace {

using AwardType = ActiveTaskModel::AwardType;
using AwardState = ActiveTaskModel::AwardState;
using PVPType = MainUIModel::PVPType;

class LobbyPanels : public GameStage {
 protected:
  // The pass starts with 150 experience and the free reward of level 1 already taken; the numbers
  // in the tests below build on that. The lobby is not opened here, so a test can still change the
  // models first.
  LobbyPanels() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
    reply.mutable_pyr()->mutable_actinfo()->set_userid(10001);
    Protocol::Active& pass = *reply.mutable_pyr()->mutable_active();
    pass.set_seasonid(1);
    pass.set_allexp(150);  // 10 beyond level 3
    Protocol::ActiveRecord& taken = *pass.add_awards();
    taken.set_activelv(1);
    taken.set_awardtype(1);
    taken.set_receivestate(1);
    for (Protocol::Ranking* season :
         {reply.mutable_pyr()->mutable_ranking(), reply.mutable_pyr()->mutable_standard()}) {
      season->set_rank(1);
      season->set_score(8);
    }
    FillModels(reply);
  }
  // The switches that a test sets live in the player's singleton and would otherwise open or close
  // doors in the next test.
  ~LobbyPanels() override {
    FillModels({});
    Singleton<PlayerModel>::Ref().functionSweitchMap.clear();
    Singleton<CfgMgr>::Ref().Clear();
  }

  // May be called again within a test, to see what a newly shown lobby makes of the models as they
  // are then.
  void OpenLobby() {
    Singleton<MainUIController>::Ref().ShowMainUILayout();
    Step(2);
  }
  static std::string Words(std::string_view name) { return Find(name)->Get<engine::Text>()->text; }
  // The second number is what the player owns afterwards, not what is added: 370 after the 150 of
  // the constructor means a gain of 220.
  static void Gain(int item, int total) {
    Protocol::AwardMsg award;
    award.mutable_bagitem()->set_itemid(item);
    award.mutable_bagitem()->set_itemnum(total);
    Singleton<ItemModel>::Ref().ParseAward(award);
  }

  // Kept as a member so that a test can change a part of it and fill the models again, for example
  // as another player.
  Protocol::response1002 reply;
};

TEST_F(LobbyPanels, APassRewardIsDueWithItsLevelAndThePaidOneWithThePass) {
  ActiveTaskModel& pass = Singleton<ActiveTaskModel>::Ref();
  struct Case {
    int level;
    AwardType type;
    AwardState free, paid;
  };
  // Each row holds the state without the paid pass and then with it. Level 1 is taken, level 3 has
  // been reached, and level 4 is still ahead, whatever was paid.
  const Case cases[] = {{1, AwardType::Normal, AwardState::Received, AwardState::Received},
                        {3, AwardType::Normal, AwardState::CanReceived, AwardState::CanReceived},
                        {3, AwardType::ForPay, AwardState::None, AwardState::CanReceived},
                        {4, AwardType::Normal, AwardState::None, AwardState::None}};
  for (const Case& one : cases)
    EXPECT_EQ(pass.GetLevelRewardState(one.level, one.type), one.free) << one.level;
  // The free rewards of levels 2 and 3 are due, as that of level 1 was taken.
  EXPECT_EQ(pass.GetRedPointNum(-1), 2);
  Protocol::Active bought = reply.pyr().active();
  bought.set_pstate(1);
  pass.ParseActive(bought);
  for (const Case& one : cases)
    EXPECT_EQ(pass.GetLevelRewardState(one.level, one.type), one.paid) << one.level;
  // The pass adds the paid rewards of levels 1, 2 and 3 to the two free ones.
  EXPECT_EQ(pass.GetRedPointNum(-1), 5);
  // Level 1 has its paid reward left and level 2 has both, which makes 3.
  EXPECT_EQ(pass.GetRedPointNum(1), 3) << "also the level after it";
}

TEST_F(LobbyPanels, WonExperienceFillsThePassLevelByLevel) {
  OpenLobby();
  EXPECT_EQ(Words("TextLevel"), "3");
  auto* panel = Find("WarOrderItem")->Get<UIMainUIWarOrder>();
  Gain(120603, 370);  // level 5, and 10 more
  // Must come between the gain and the message: the panel prepares the count but goes on showing
  // the old level.
  panel->SetProgressInfo();
  EXPECT_EQ(Words("TextLevel"), "3") << "until it has arrived";
  MessageCenter::DispatchMessage(kWarOrderGains);
  Step(60);
  // The level in between has to be seen. A panel that jumped from 3 to 5 would fail here and still
  // pass at the end.
  EXPECT_EQ(Words("TextLevel"), "4");
  Step(150);
  EXPECT_EQ(Words("TextLevel"), "5");
  // Level 5 begins at 360, so 370 fills 10 of the 140 that lead to the next level.
  EXPECT_NEAR(Find("ImgProgress")->Get<engine::Image>()->fill, 10 / 140.f, 0.001f);
}

TEST_F(LobbyPanels, BehindItsLastLevelThePassCountsToTheNextReward) {
  // Two gains before the lobby opens give the panel a former amount and a new one. Both lie 4200
  // above the number shown: 4315 gives 115, which stays until the message, and 4335 then gives
  // 135.
  Gain(120603, 4315);
  Gain(120603, 4335);
  OpenLobby();
  Find("WarOrderItem")->Get<UIMainUIWarOrder>()->SetProgressInfo();
  EXPECT_EQ(Words("TextExp"), "115");
  MessageCenter::DispatchMessage(kWarOrderGains);
  Step(90);
  EXPECT_EQ(Words("TextExp"), "135");
}

TEST_F(LobbyPanels, APassThatIsCoveredWhileItFillsIsFullAfterwards) {
  OpenLobby();
  engine::Object* panel = Find("WarOrderItem");
  const auto gain = [&](int total) {
    Gain(120603, total);
    panel->Get<UIMainUIWarOrder>()->SetProgressInfo();
    MessageCenter::DispatchMessage(kWarOrderGains);
  };
  // The loop below steps until the level's text has swollen to 1.4, so that the panel is switched
  // off in the middle of its pulse.
  gain(370);
  while (Find("TextLevel")->LocalScale().x < 1.4f) Step(1);
  panel->SetActive(false);
  Step(60);
  panel->SetActive(true);
  // No frame passes between switching on and these checks, so the panel must bring itself to the
  // final state at once, with the text at its normal size.
  EXPECT_EQ(Words("TextLevel"), "5");
  EXPECT_EQ(Find("TextLevel")->LocalScale().x, 1);
  gain(380);
  Step(60);
  EXPECT_EQ(Words("TextExp"), "20") << "and goes on";
}

TEST_F(LobbyPanels, APassThatIsCoveredWhenItsGainsArriveComesDownAgain) {
  OpenLobby();
  engine::Object* panel = Find("WarOrderItem");
  // The panel is lifted above the others first. The message then reaches it while it is switched
  // off and no animation of its own can run to the end.
  panel->Get<UIMainUIWarOrder>()->UpSortingOrder(30);
  panel->SetActive(false);
  MessageCenter::DispatchMessage(kWarOrderGains);
  panel->SetActive(true);
  Step(300);
  EXPECT_FALSE(panel->Get<engine::Canvas>()->override_sorting) << "dialogs would lie below it";
}

TEST_F(LobbyPanels, APassIsOnlyLiftedForWhatFliesToIt) {
  OpenLobby();
  const engine::Canvas& panel = *Find("WarOrderItem")->Get<engine::Canvas>();
  Awards applause;
  // This is the item that the pass counts, so the award flies to its panel.
  applause.Add()->mutable_realaward()->mutable_bagitem()->set_itemid(120603);
  constexpr int kApplauseFlies = 18;
  Singleton<ResourceAnimController>::Ref().AddEventID(kApplauseFlies, true);
  // Both claims come before a single frame has passed, so the panel is asked to rise twice and
  // must still come down when all has landed.
  for (int claim = 0; claim < 2; ++claim) ActiveTaskController::ShowAward(applause, true);
  EXPECT_TRUE(panel.override_sorting);
  Step(400);
  EXPECT_FALSE(panel.override_sorting) << "dialogs would lie below it";
}

TEST_F(LobbyPanels, ThePassDoesNotWaitForWhatNeverComes) {
  OpenLobby();
  Gain(120603, 370);
  // From here on the message of arrival is left out. After 60 frames the old level must still
  // stand, and after 240 the panel must have gone on by itself.
  Find("WarOrderItem")->Get<UIMainUIWarOrder>()->SetProgressInfo();
  Step(60);
  EXPECT_EQ(Words("TextLevel"), "3");
  Step(180);
  EXPECT_EQ(Words("TextLevel"), "5");
}

TEST_F(LobbyPanels, WonStarsFillTheRoadLevelByLevel) {
  NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  // Tells the model a level, a number of stars and the state of one reward: 0 makes it claimable
  // and lights the effect, -1 does not.
  const auto tell = [&](int level, int stars, int due) {
    Protocol::NewArena road;
    road.set_starlv(level);
    road.set_stars(stars);
    Protocol::ArenaReward& reward = *road.add_rewards();
    reward.set_awardcode(5);
    reward.set_receivestate(due);
    arena.ParseNewArena(road);
  };
  tell(2, 1, -1);
  engine::Object* canvas = LayerManager::GetInstance().GetRootCanvas();
  auto* panel = UIMainUIStarReward::Load(*canvas);
  const auto bundle = std::make_shared<Bundle>();
  panel->OnEnter(bundle);
  EXPECT_EQ(Words("TxtTotalStarNum"), "1");
  EXPECT_FLOAT_EQ(Find("ImgStarSlice")->Get<engine::Image>()->fill, 0);
  panel->OnLeave();

  // The news comes while the panel is away. On its return it knows both the state it last showed
  // and the new one, and can count from one to the other.
  tell(4, 6, 0);
  panel->OnEnter(bundle);
  EXPECT_TRUE(Find("AwardEffect")->Active());
  // Holds the old level until the stars have arrived. The effect goes out as well, although the
  // reward is already due.
  panel->SetStar();
  EXPECT_EQ(Words("TxtStarLevel"), "1") << "until they have arrived";
  EXPECT_FALSE(Find("AwardEffect")->Active());
  // Six stars lead over two levels, and the steps below look at each: the text goes from 1 to 2
  // and then to 3. It stands one below the level told, which is 4.
  MessageCenter::DispatchMessage(kStarsCount, 1.2f, 6);
  Step(27);  // 0.45 s
  EXPECT_EQ(Words("TxtStarLevel"), "2");
  Step(24);
  EXPECT_EQ(Words("TxtStarLevel"), "3");
  Step(30);
  EXPECT_EQ(Words("TxtTotalStarNum"), "6");
  EXPECT_NEAR(Find("ImgStarSlice")->Get<engine::Image>()->fill, 1 / 3.f, 0.001f) << "of the way from 5 to 8";

  tell(99, 1000, -1);
  const auto& steps = Cfg_ArenaStarTotal_JsonReader::Get<Cfg_ArenaStarTotal_JsonReader>()->ListData;
  // The last level is read from the table, so the check still holds when the road gets longer.
  // There the count is empty and another text takes its place.
  tell(steps.back()->lv, 1000, -1);
  panel->OnEnter(bundle);
  EXPECT_EQ(Words("TxtTotalStarNum"), "") << "nothing more to count";
  EXPECT_NE(Words("TxtMaxLevel"), "");
  // The panel was loaded by hand onto the root canvas, so it has to be removed by hand, and at
  // once.
  panel->Object().DestroyNow();
}

TEST_F(LobbyPanels, StarsStandOnAnArcAndAppearOneByOne) {
  engine::Object* made = UITools::LoadPrefab(LoadConfigMgr::GetResourceCode("UI_Lobby_StarArc"),
                                             LayerManager::GetInstance().GetRootCanvas());
  auto* arc = made->Get<StarInfo>();
  // Hidden stars are included, so an index means a fixed place on the arc, whatever the number
  // that is lit.
  const auto stars = made->GetAllBelow<SingleStar>(true);
  const auto lit = [&] {
    return std::ranges::count_if(stars, [](auto* star) {
      return star->Object().FindBelow("Star")->template Get<engine::Image>()->Enabled();
    });
  };
  arc->StarNum = 3;
  Step(2);
  EXPECT_EQ(lit(), 3);
  // Index 2 stands in the middle, and index 4 mirrors index 0 on the other side.
  EXPECT_NEAR(stars[2]->Object().LocalPosition().x, 0, 0.1f);
  EXPECT_NEAR(stars[4]->Object().LocalPosition().x, -stars[0]->Object().LocalPosition().x, 0.1f);
  arc->StarNum = 4;
  // The fourth star, index 3, comes with an animation: it starts larger than its place and shrinks
  // to 1, and is then counted with the others.
  arc->Refresh(SingleStar::State::AddAnim);
  Step(3);
  engine::Object* coming = stars[3]->Object().FindBelow("AddStarAnim");
  EXPECT_GT(coming->LocalScale().x, 1.2f) << "it is on its way for more than a frame";
  Step(30);
  EXPECT_NEAR(coming->LocalScale().x, 1, 0.01f);
  EXPECT_EQ(lit(), 4);
  // Switching off and on must not take away what the animation has lit.
  made->SetActive(false);
  made->SetActive(true);
  EXPECT_EQ(lit(), 4) << "also when it is shown again";
  made->DestroyNow();
}

TEST_F(LobbyPanels, TheArenaPromisesWhatItPays) {
  auto* panel = UIArenaVicOrDefView::Load(*LayerManager::GetInstance().GetRootCanvas());
  panel->OnEnter(nullptr);
  Protocol::NewPeak run;
  // The turn state decides whether the panel names the prize alone or puts the words for "each
  // ticket" before it.
  const auto show = [&](bool free) {
    run.set_turnstate(free);
    Singleton<PeakModel>::Ref().SetNewPeak(run);
    MessageCenter::DispatchMessage(kArenaTold);
  };
  // The win is added after each pass, so the run holds exactly as many wins as the counter says,
  // from 0 to 7.
  for (int wins = 0; wins <= 7; ++wins, run.add_battleresult(1)) {
    const auto* row =
        Cfg_PeakAward_JsonReader::Get<Cfg_PeakAward_JsonReader>()->GetPeakAwardDataByWinNum(wins);
    // The remainder is 0 for no win and for seven, and in both cases the hero of one's choice
    // stands first. From 1 to 6 the text starts with the first item, without a line break before
    // it.
    std::string paid = wins % 7 ? "" : "自选英雄";  // all seven, also as long as none is won
    for (const auto& thing : Cfg_Award_JsonReader::BuildAwardItemList(row->award2))
      if (thing.num > 0)
        paid += fmt::format("{}{} x{}", paid.empty() ? "" : "\n",
                            Cfg_Item_JsonReader::GetConfig(thing.id)->itemName(), thing.num);
    show(true);
    EXPECT_EQ(Words("TextBottonDes"), paid) << wins;
    show(false);
    EXPECT_EQ(Words("TextBottonDes"), "每张票：\n" + paid) << wins << ": he may have taken several";
  }
  // Three losses end the run without a win. The panel must now name what is really paid, not the
  // seven-win prize that it promised for the same number of wins above.
  run.clear_battleresult();
  for (int losses = 0; losses < 3; ++losses) run.add_battleresult(0);
  run.set_currstate(static_cast<int>(PeakModel::PrePeakState::RewardUnclaimed));
  show(true);
  EXPECT_EQ(Words("TextBottonDes"), "金币 x50") << "nothing more is to be won";
  panel->Object().DestroyNow();
}

TEST_F(LobbyPanels, ADraftShowsItsPoolByColourAndBecomesALineup) {
  PeakModel& draft = Singleton<PeakModel>::Ref();
  google::protobuf::RepeatedField<int32_t> pool;
  // Four heroes, one piece of equipment, one item and a number that no table knows.
  for (const int card : {1001, 1002, 1003, 1004, 2001, 3001, 999999}) pool.Add(card);
  draft.ParseCardPool(pool, {}, 7);
  ASSERT_EQ(draft.heroPeakCards.size(), 4u) << "nobody knows the last one";
  // Sorted downwards, the heroes fill the columns from the top: the second one stands below the
  // first, and the fourth heads column 1. So a column holds three.
  EXPECT_TRUE(std::ranges::is_sorted(draft.heroPeakCards, std::greater(), &PeakModel::PeakCard::order));
  EXPECT_EQ(draft.GetPeakCard(1)->id, draft.heroPeakCards[3].id) << "column by column";
  EXPECT_EQ(draft.GetPeakCard(0, 1)->id, draft.heroPeakCards[1].id);
  // Equipment begins in column 3 and items in column 5, however many heroes there are before them.
  // An empty place gives null.
  EXPECT_EQ(draft.GetPeakCard(3, 0)->id, 2001);
  EXPECT_EQ(draft.GetPeakCard(5, 0)->id, 3001);
  EXPECT_EQ(draft.GetPeakCard(5, 1), nullptr);

  Protocol::PeakStage stage;
  Protocol::Peak& mine = *stage.mutable_left();
  for (const int hero : {1001, 1004}) {
    Protocol::Role& role = *mine.add_roles();
    role.set_rolecfgid(hero);
    role.set_rolelv(7);
  }
  // One piece of equipment for two heroes: they are matched by position, so the first gets 2001
  // and the second is left with 0.
  mine.add_equips()->set_equipid(2001);
  mine.add_items(3001);
  draft.ParsePeakStage(stage);
  const auto lineup = draft.ChangeTeamLineupData();
  ASSERT_EQ(lineup->teamLineupMembers.size(), 2u);
  EXPECT_EQ(lineup->teamLineupMembers[0].equipID, 2001);
  EXPECT_EQ(lineup->teamLineupMembers[1].roleID, 1004);
  EXPECT_EQ(lineup->teamLineupMembers[1].equipID, 0);
  EXPECT_EQ(lineup->itemIDs, std::vector{3001});
  draft.Clear();

  const auto rivals = NpcModel::CreateHerosFromNpc(101);
  ASSERT_FALSE(rivals.empty());
  EXPECT_EQ(rivals[0]->lv, NpcModel::GetCfg(101)->heroLv0);
  // An unknown number gives an empty list, not a team without values.
  EXPECT_TRUE(NpcModel::CreateHerosFromNpc(999999).empty());
}

TEST_F(LobbyPanels, TheModeIsChosenOnceAndKeptForEachPlayer) {
  OpenLobby();
  EXPECT_TRUE(Find("Standard")->Active());
  MainUIController& lobby = Singleton<MainUIController>::Ref();
  auto& functions = Singleton<PlayerModel>::Ref().functionSweitchMap;

  // With 1 the mode is shown but closed, and with 2 it opens. The picture on the poster tells
  // which.
  functions["peakModSwitch"] = 1;  // not yet
  lobby.OnShowSelectLobbyDialog();
  Step(60);
  const engine::Object* poster = Find("Bill_ranked")->FindBelow("PicObj");
  Protocol::NewArena road;
  for (const int stars : {4, 5}) {  // the fifth lets him take it, on the star road
    road.set_stars(stars);
    Singleton<NewArenaModel>::Ref().ParseNewArena(road);
    MessageCenter::DispatchMessage(kFunctionsOpened);
    EXPECT_FALSE(poster->ActiveSelf()) << stars << " stars";
  }
  // A tap on the closed mode must change nothing: the choice stays and the dialogue stays open.
  Tap("Bill_ranked");
  EXPECT_EQ(Singleton<MainUIModel>::Ref().CurrentSelectLobby, PVPType::Normal);
  EXPECT_TRUE(LayerManager::IsOpen(LayerType::UI_MainLobbyType_Dialog_Prefab));
  functions["peakModSwitch"] = 2;
  MessageCenter::DispatchMessage(kFunctionsOpened);
  EXPECT_TRUE(poster->ActiveSelf());
  Tap("Bill_ranked");
  Step(2);
  EXPECT_EQ(Singleton<MainUIModel>::Ref().CurrentSelectLobby, PVPType::Rank);
  EXPECT_TRUE(Find("Ranked")->Active());
  EXPECT_FALSE(Find("Standard")->Active());

  OpenLobby();
  EXPECT_TRUE(Find("Ranked")->Active()) << "it is kept";
  // The same reply with another user number stands for a second player on the same device. The
  // choice is kept for each number, so he starts with the standard mode.
  reply.mutable_pyr()->mutable_actinfo()->set_userid(10002);
  FillModels(reply);
  OpenLobby();
  EXPECT_TRUE(Find("Standard")->Active()) << "another player has a choice of his own";
}

TEST_F(LobbyPanels, LatestPostsShowAsFarAsThereAreAny) {
  OpenLobby();
  // Three posts arrive, but one has no words and one is of a type that cannot be unpacked. A
  // single row may remain, without a gap for the others.
  google::protobuf::RepeatedPtrField<google::protobuf::Any> posts;
  Protocol::SwapInfo offer;
  posts.Add()->PackFrom(offer);  // no words to show
  Protocol::Tweet post;
  post.set_nickname("Tobin");
  post.set_content("<b>Ten</b> wins");
  posts.Add()->PackFrom(post);
  posts.Add()->set_type_url("type.googleapis.com/Protocol.Unknown");
  constexpr auto kWorld = MomentModel::CircleType::WorldChannel;
  Singleton<MomentModel>::Ref().Parse(0, posts.size(), posts, kWorld);
  MessageCenter::DispatchMessage(kMomentsRefreshed, kWorld);
  std::vector<engine::Object*> rows;
  // Hidden rows are collected too, so the check for active ones is what makes the count
  // meaningful.
  for (auto* row : LayerManager::GetInstance().GetRootCanvas()->GetAllBelow<UILobbyMainMomentItem>(true))
    if (row->Object().ActiveSelf()) rows.push_back(&row->Object());
  ASSERT_EQ(rows.size(), 1u);
  const auto* words = rows[0]->FindBelow("ContentTxt")->Get<engine::Text>();
  EXPECT_TRUE(words->text.ends_with("<b>Ten</b> wins")) << words->text;
  EXPECT_FALSE(words->tags) << "what players write is shown as it is";
}

TEST_F(LobbyPanels, TheMoreImportantNewsPassesFirst) {
  const int now = static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
  MarqueeModel& news = Singleton<MarqueeModel>::Ref();
  // Start and end are given in seconds from now, so the cases hold whenever the test runs.
  const auto tell = [&](const char* id, int from, int to, int priority) {
    Protocol::Marquee one;
    one.set_mid(id);
    one.set_st(now + from);
    one.set_et(now + to);
    one.set_priority(priority);
    news.Update(one);
  };
  // The highest priority of all, but already over, so it must never be chosen.
  tell("old", -100, -50, 9);
  tell("later", 600, 900, 2);
  tell("soon", 60, 900, 1);
  int64_t delay = 0;
  EXPECT_EQ(news.GetFirstValidMarquee(), nullptr);
  // Of the two that are still to come, the more important one is given, though it starts in 600
  // seconds and the other in 60. The tolerance of 2 covers the time that passes after the clock
  // was read.
  EXPECT_EQ(news.GetUpcomingMarquee(delay)->mId, "later");
  EXPECT_NEAR(static_cast<double>(delay), 600, 2);
  tell("now", -10, 900, 1);
  // The same id replaces the earlier entry. "soon" is now running with priority 5 and passes
  // before "now", which has 1.
  tell("soon", -5, 900, 5);
  EXPECT_EQ(news.GetFirstValidMarquee()->mId, "soon");
  news.Remove("soon");
  EXPECT_EQ(news.GetFirstValidMarquee()->mId, "now");
  news.Clear();
}

TEST_F(LobbyPanels, NewsLeaveAStripThatIsStillWhole) {
  Protocol::Marquee news;
  news.set_et(static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime()) + 900);
  news.set_msg("Ask the Stage Manager.");
  Singleton<MarqueeModel>::Ref().Update(news);
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  Step(60);
  const engine::Object& strip = *Find("ScrollObj");
  const engine::Object& words = *strip.FindBelow("ContentTxt");
  // Gives the place of a point on an object in the world, where a share of 0 is its left edge and
  // 1 its right one. This makes edges of different objects comparable.
  const auto x = [](const engine::Object& object, float share) {
    const engine::Rect rect = object.LocalRect();
    return object.LocalToWorld({rect.min.x + share * rect.size.x, 0, 0}).x;
  };
  ASSERT_EQ(strip.Parent()->Get<engine::CanvasGroup>()->alpha, 1);
  // While the strip is fully opaque, some part of the words must reach its right edge. The limit
  // of 3600 frames ends the test if the strip never fades.
  for (int frames = 0; strip.Parent()->Get<engine::CanvasGroup>()->alpha == 1; ++frames) {
    ASSERT_LT(frames, 3600);
    ASSERT_TRUE(std::ranges::any_of(words.Children(), [&](const engine::Object* part) {
      return x(*part, 1) > x(strip, 1) - 1;
    })) << "it shrinks onto the last words";
    Step();
  }
  // It begins to fade when the end of the words has just reached its left edge, not before.
  EXPECT_NEAR(x(words, 1), x(strip, 0), 2);
  Singleton<MarqueeModel>::Ref().Clear();
}

TEST_F(LobbyPanels, ActivitiesMayChangeBeforeTheirBannerIsLaidOut) {
  // The recorder is made before the lobby, so it also hears what is logged while the layout is
  // built.
  engine::LogRecorder log;
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  Singleton<ActivityModel>::Ref().ActivityLobbyIcons = {"a.png", "b.png"};
  // Sent before any frame has passed, when the list has not yet been laid out. The two pages must
  // be there after the steps.
  MessageCenter::DispatchMessage(kActivitiesChanged);
  EXPECT_FALSE(log.Has("has no row template"));
  Step(2);
  EXPECT_EQ(Find("ActivityShow")->GetAllBelow<UIActivityDrawItem>().size(), 2u);
}

TEST_F(LobbyPanels, ABannerThatTurnsIsTappedButNotPulled) {
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  ActivityModel& model = Singleton<ActivityModel>::Ref();
  model.ActivityLobbyIcons = {"icon.coin", "icon.diamond"};
  MessageCenter::DispatchMessage(kActivitiesChanged);
  Step(5);
  engine::Object& banner = *Find("ActivityShow");
  const engine::Vec3 place = engine::Camera::Main()->WorldToScreen(banner.Position());
  // The camera counts from the bottom and the pointer from the top of the 720 high stage, so the
  // height is turned round.
  const engine::Vec2 middle(place.x, 720 - place.y);
  int taps = 0;
  for (UIActivityDrawItem* page : banner.GetAllBelow<UIActivityDrawItem>())
    page->Object().GetBelow<engine::Button>()->OnClick.Add(page, [&] { ++taps; });
  // Starts the turn, and five frames later it is under way. The tap must still reach a page, and
  // exactly once.
  banner.Get<UIActivityTaskShow>()->AutoNext();
  Step(5);
  engine::Input::Get().Press(middle);
  Step();
  engine::Input::Get().Release(middle);
  Step();
  EXPECT_EQ(taps, 1);
  auto* list = banner.GetBelow<engine::ListView>();
  const engine::Vec2 turning = list->Offset();
  engine::PointerEvent wheel;
  wheel.wheel = 1;
  // The offset is compared without a step in between, so any difference would come from the wheel
  // and not from the turning.
  list->OnWheel(wheel);
  EXPECT_EQ(list->Offset(), turning);
  engine::Input::Get().Press(middle);
  // The pointer is pulled 118 to the right in 60 frames while it is held down. The list must not
  // follow it, but end exactly one page on, with page 1 in view.
  for (int way = 0; way < 60; ++way) {  // until the page has long turned
    engine::Input::Get().Move({middle.x + 2.f * static_cast<float>(way), middle.y});
    Step();
  }
  EXPECT_FALSE(list->Dragging());
  EXPECT_NEAR(list->Offset().x, list->ViewSize().x, 1);
  EXPECT_TRUE(list->ShownItem(1));
  engine::Input::Get().Release(middle);
}

TEST_F(LobbyPanels, ActivitiesCountWhatCanBeClaimed) {
  ActivityModel& model = Singleton<ActivityModel>::Ref();
  Protocol::CommonActivity tasks;
  const auto* row = Cfg_EventConfig_JsonReader::GetConfig(3);
  ASSERT_GE(row->taskID.size(), 2u);
  for (size_t i = 0; i < 2; ++i) {
    Protocol::ActivityTask& task = *tasks.add_tasks();
    task.set_taskid(row->taskID[i]);
    // Far more than the task asks for. The step shown must stop at the required number, which is
    // checked below.
    task.set_finishnum(1000);
    task.set_state(static_cast<int>(i));  // the second one was claimed
    task.set_taskstate(i == 1);
  }
  Protocol::SignStats days;
  model.ParseCommonActivity(3, tasks);
  model.ParseSignActivity(1, &days);
  model.ParseCommonActivity(999, tasks);  // nothing of that kind
  model.SetInitActivity();
  model.InitActiviyConfig();
  // Activity 999 is in no table and is dropped. Number 1 stands first, although 3 was parsed
  // before it.
  ASSERT_EQ(model.ActivityList.size(), 2u);
  EXPECT_EQ(model.ActivityList[0]->id, 1);
  // One finished task that is not yet claimed, and one day to sign, make 2.
  EXPECT_EQ(model.GetActivityRedNum(), 2);
  EXPECT_EQ(model.GetActivityNewRedNum(), 1);
  EXPECT_EQ(model.Find(3)->activityTask[0].step, model.Find(3)->activityTask[0].taskCfg->conPara1);
  EXPECT_EQ(model.Find(3)->activityTask[2].ActivityStats, ActivityModel::ActivityOpnSta::None);
  // Claiming the task and signing the day take away one each, so nothing is left.
  model.ParseActivityAwardState(3, row->taskID[0]);
  model.RefreshSignActivity([&] {
    days.set_issign(true);
    return days;
  }());
  EXPECT_EQ(model.GetActivityRedNum(), 0);
}

TEST_F(LobbyPanels, WhatABattleHasWonFliesToItsPurseOnce) {
  // The purse already holds the prize when the lobby opens: 130 coins include the 30 just won.
  Gain(120600, 130);
  Gain(120603, 155);
  PvpSceneModel& battle = Battle();
  battle.IsTvForResource = battle.IsWatchForResource = false;
  Protocol::GameResult won;
  won.set_wingold(30);
  (*won.mutable_excas())[155] = 5;
  battle.battleResult.type = PVP::BattleType::Standard;
  battle.battleResult.GameResult = std::make_unique<Protocol::GameResult>(won);
  OpenLobby();
  // The lobby first shows the amount without the prize, 130 less 30, and counts up as the coins
  // arrive.
  EXPECT_EQ(Words("CoinNum"), "100");
  Step(600);
  EXPECT_EQ(Words("CoinNum"), "130");
  // Level 3 begins at 140, so a total of 155 shows 15.
  EXPECT_EQ(Words("TextExp"), "15");
  // The second opening must show the full amount at once. If the result were still waiting, it
  // would read 100 again and the coins would fly twice.
  OpenLobby();
  EXPECT_EQ(Words("CoinNum"), "130");
}

TEST_F(LobbyPanels, ADoorWithoutAScreenSaysSoAndLeavesTheLobbyOpen) {
  OpenLobby();
  // The name belongs to no prefab. The call must give null and leave no entry behind, so that the
  // lobby is still the current layer two frames later.
  EXPECT_EQ(LayerManager::ShowLayer(LayerType("UI_Nothing_Prefab"), LayerKind::Screen), nullptr);
  Step(2);
  EXPECT_TRUE(LayerManager::GetCurLayerIntent()->LayerType.SameName(LayerType::UI_Lobby_Main_Prefab));
}

}  // namespace
}  // namespace Game
