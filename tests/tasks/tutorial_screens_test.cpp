/*
 * Walks through the tutorial's screens on a test stage, with the config tables and the interface
 * bundles loaded. A test fills the models through Login or picks an act through ComeTo, opens a
 * screen, lets frames pass, taps, and then looks for objects by name or asks Hint which hint is
 * up. Server answers are built in the tests and handed over through FillModels or Receive. Models,
 * controller and layers are shared, so the order of logging in, opening and closing matters within
 * a test.
 */
#include <google/protobuf/text_format.h>

#include <cmath>

#include "cards/lineup/team_lineup_controller.h"
#include "config/cfg_mgr.h"
#include "config/guide_tables.h"
#include "config/load_config_mgr.h"
#include "engine/ui/button.h"
#include "foundation/message_center.h"
#include "model/cards/card_detail.h"
#include "model/cards/team_lineup_model.h"
#include "model/player/player_model.h"
#include "model/player/tutorial_model.h"
#include "net/connection_events.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/TutorialResponse.pb.h"
#include "tasks/interludes.h"
#include "tasks/tutorial_controller.h"
#include "tasks/tutorial_field_items.h"
#include "tasks/ui_tutorial_layer.h"
#include "tasks/ui_tutorial_level_reward_layer.h"
#include "tests/receive.h"
#include "tests/ui/stage.h"
#include "ui/award/card_detail_cell.h"
#include "ui/tiles/common_card_item.h"
#include "ui/tiles/common_card_simple.h"

namespace Game {
namespace {

class TutorialScreens : public GameStage {
 protected:
  TutorialScreens() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    for (const char* bundle : {"tutoriallevel", "draw", "lobby", "battle"})
      AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_" + std::string(bundle) +
                                                     ".bundle");
  }
  // The lineups and the tables live in singletons that outlast the fixture, so they are emptied
  // for the next test.
  ~TutorialScreens() override {
    Singleton<TeamLineupModel>::Ref().ClearAll();
    Singleton<CfgMgr>::Ref().Clear();
  }

  /// Somebody with one hero, who is in his lineup.
  static void Login(const std::string& more = "") {
    Protocol::response1002 reply;
    // The extra text lands in the same player message, where a repeated field adds to what is
    // there: one more roles entry gives two heroes, while the lineup still holds Odo and three
    // empty places. Text that does not parse ends Login before FillModels, so the models stay as
    // they were.
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(R"(
        tutorials {tutorialID: 5} roles {roleuid: "odo" rolecfgid: 1001 rolelv: 1}
        lineups {itype: 1 lineupId: 0 used: 1 members {roleuid: "odo"} members {} members {} members {}} )" +
                                                                  more,
                                                              reply.mutable_pyr()));
    FillModels(reply);
  }
  // Leaves exactly one entry in the model, so a later call replaces the level instead of adding to
  // it.
  static void ComeTo(int level) {
    TutorialModel& model = Singleton<TutorialModel>::Ref();
    model.Clear();
    model.Add(std::make_shared<TutorialModel::Tutorial>(TutorialModel::Tutorial{.id = level}));
  }
  // Counts 60 frames to the second and adds one, so that what is due at that very moment has
  // happened: half a second is 31 frames.
  void Wait(float seconds) { Step(static_cast<int>(seconds * 60) + 1); }
  static bool Shows(const LayerType& layer) { return Find(layer.Name()) != nullptr; }
  // The number of the hint on the screen, or 0 when the tutorial layer is not there; the tests use
  // 0 for "no hint".
  static int Hint() {
    const engine::Object* layer = Find(LayerType::UI_Tutorial_Prefab.Name());
    return layer ? layer->Get<UITutorialLayer>()->GetIntent()->Extras().Get(UITutorialLayer::TutorialTypeKey)
                 : 0;
  }

  TutorialController& tutorial = Singleton<TutorialController>::Ref();
};

/// Each act on the map: behind its curtain, open, over, or over and stamped.
std::string Acts() {
  std::string acts;
  for (engine::Object* item : engine::World::Get().Find("GridLayout")->Children()) {
    // The start button is asked about first, so an open act is an 'o' whatever else it shows.
    // "Xxo-" reads: stamped, over, open, behind its curtain.
    const auto shows = [&](const char* part) { return item->FindBelow(part)->Active(); };
    acts += shows("StartButton") ? 'o' : !shows("TaskImg") ? '-' : shows("CompleteMark") ? 'X' : 'x';
  }
  return acts;
}

// At level 3 the map first shows "Xx--", and about two seconds in "Xxo-". The act just finished
// keeps its small x, because its stamp is the separate CompleteEffect, which is checked on its
// own; the CompleteMark belongs to the acts before it.
TEST_F(TutorialScreens, TheMapStampsTheLastActAndOpensTheNext) {
  struct Case {
    int level;
    const char *before, *after;
  };
  for (const Case& map : {Case{2, "x---", "xo--"}, {3, "Xx--", "Xxo-"}, {4, "XXx-", "XXxo"}}) {
    SCOPED_TRACE(map.level);
    ComeTo(map.level);
    tutorial.ShowUIPreludeTaskLayer();
    Wait(0.9f);
    EXPECT_EQ(Acts(), map.before);
    EXPECT_FALSE(Find("CompleteEffect")->Active());
    Wait(1.1f);
    EXPECT_EQ(Acts(), map.after);
    EXPECT_TRUE(Find("CompleteEffect")->Active());
    // The next round needs a newly opened map, since the change from before to after is played on
    // opening.
    LayerManager::Close(LayerType::UI_TutorialLevel_Prelude_Task_Prefab);
    Step(2);
  }
  // At the first level no act is over yet, and a page of its own is shown. Its button is named by
  // its path because the acts in the grid have a StartButton too.
  ComeTo(1);
  tutorial.ShowUIPreludeTaskLayer();
  Wait(0.1f);
  EXPECT_FALSE(Find("OtherLevelObj")->Active());
  Tap("UIMainLayer/FirstLevelObj/StartButton");
  EXPECT_FALSE(Shows(LayerType::UI_TutorialLevel_Prelude_Task_Prefab));
}

// An answer without lineups must empty the model, not leave the old one standing. The reference
// taken before the answer sees the change, so the list is not fetched again.
TEST_F(TutorialScreens, TheEndOfAnActTellsAllLineupsThereAre) {
  Login();
  const auto& lineups = Singleton<TeamLineupModel>::Ref().GetTeamLineups();
  EXPECT_EQ(lineups.size(), 1u);
  Receive(2202, Protocol::response2202());
  EXPECT_TRUE(lineups.empty());
}

// The same button is tapped twice: after 0.9 seconds it must do nothing, and 0.3 seconds later it
// must call back once and close the layer.
TEST_F(TutorialScreens, WonCardsAreSeenBeforeOneGoesOn) {
  Login();
  int gone_on = 0;
  TutorialController::Cards cards;
  for (const int id : {1004, 1003, 2001, 3001, 3002})
    cards.push_back(CreateSingleCardDetail(id, 0, -1, 0, 1));
  LayerManager::ShowLayer(LayerType::UI_TutorialLevel_Reward_Prefab, Intent::ACTION_TOUCH_BLOCK,
                          Bundle()
                              .Put(UITutorialLevelRewardLayer::CardDetailListKey, cards)
                              .Put(UITutorialInterlude::kCallback, [&] { ++gone_on; }));
  Wait(0.9f);
  EXPECT_EQ(Find("Grid")->GetAllBelow<UICardDetailCell>().size(), 5u);
  Tap("ContinueButton");
  EXPECT_EQ(gone_on, 0);
  Wait(0.3f);
  Tap("ContinueButton");
  Step(2);
  EXPECT_EQ(gone_on, 1);
  EXPECT_FALSE(Find("ContinueButton"));
}

// Follows the whole chain: welcome, the hint to draw, the card with its own hint, then the map.
// The waits give each step time to bring up what the next tap or check looks for. Level 1 is set
// beforehand because the map at the end reads it.
TEST_F(TutorialScreens, TheFirstCardLeadsToTheMap) {
  Login();
  ComeTo(1);
  int closed = 0;
  tutorial.ShowUIFirstCardLayer([&] { ++closed; });
  Step(2);
  Tap("WelcomeButton");
  Wait(0.5f);
  EXPECT_EQ(Hint(), static_cast<int>(TutorialController::TutorialType::DrawCard));
  Tap("Touch");
  Wait(1.2f);
  EXPECT_EQ(Find("DrawCardObj")->GetBelow<UICardDetailCell>()->GetCardDetail()->id,
            TutorialController::kFirstHero);
  EXPECT_EQ(Hint(), static_cast<int>(TutorialController::TutorialType::FirstHero));
  Tap("OKButton");
  Step(2);
  EXPECT_EQ(closed, 1);
  EXPECT_TRUE(Shows(LayerType::UI_TutorialLevel_Prelude_Task_Prefab));
  EXPECT_EQ(Hint(), 0);
}

// Time and place are tried apart. The owl's spot is tapped too early and does nothing; later the
// bow is tapped and does nothing either; only the owl's spot at the later time closes the layer.
TEST_F(TutorialScreens, TheOwlLeavesWhenHeIsTappedButNotAtOnce) {
  tutorial.ShowVictoryLayer(1);
  Wait(0.3f);
  const engine::Vec2 owl{100, 620};
  Tap(owl);
  EXPECT_TRUE(Shows(LayerType::UI_Tutorial_Victory_Prefab));
  Wait(0.4f);
  Tap(engine::Vec2(780, 660));  // the bow's
  EXPECT_TRUE(Shows(LayerType::UI_Tutorial_Victory_Prefab));
  Tap(owl);
  EXPECT_FALSE(Shows(LayerType::UI_Tutorial_Victory_Prefab));
}

TEST_F(TutorialScreens, WhoseNewNameWasTakenWithoutAnAnswerIsNotAskedAgain) {
  bool goes_on = false;
  // A reference to the player's own field, so writing to it changes what the layer finds after the
  // reconnection.
  auto& is_new = Singleton<PlayerModel>::Ref().BaseInfo.isNewbie;
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_separated.bundle");
  tutorial.ShowChangeNameLayer([&] { goes_on = true; });
  // The order matters: while he still counts as new the layer must stay open, and that same layer
  // must then close and call back once he does not.
  for (const bool asked : {true, false}) {
    is_new = asked;
    MessageCenter::DispatchMessage(kReconnected);
    Step(2);
    EXPECT_EQ(goes_on, !asked);
    EXPECT_EQ(Shows(LayerType::UI_Tutorial_ChangeName), asked);
  }
}

TEST_F(TutorialScreens, TheOwlPointsAtTheButtonThatHeMeans) {
  using Type = TutorialController::TutorialType;
  // The name of the object that the first light falls on, or an empty string when there is no
  // layer, no light or no target.
  const auto lit = [&]() -> std::string {
    const engine::Object* layer = Find(LayerType::UI_Tutorial_Prefab.Name());
    const auto lights =
        layer ? layer->Get<UITutorialLayer>()->GetParams().lights : std::vector<TutorialController::Light>();
    return !lights.empty() && lights.front().target ? lights.front().target->Name() : "";
  };
  Login(R"(roles {roleuid: "runa" rolecfgid: 1002 rolelv: 1})");
  for (const bool fights : {true, false}) {
    // Resets the stored state of this hint, so that it can come up in both rounds.
    engine::Settings::SetInt(TutorialController::TutorialStateKey("EditLineup"), 0);
    // Whether an action is passed decides which button the dialog offers for editing: with one it
    // is BtnEditCard, with an empty one BtnEditHere.
    TeamLineupController::ShowTeamLineupChooseDialog(TeamLineupModel::TeamLineupChooseType::Collect,
                                                     fights ? Action([] {}) : Action());
    Step(2);
    EXPECT_EQ(Hint(), static_cast<int>(Type::EditLineup));
    EXPECT_EQ(lit(), fights ? "BtnEditCard" : "BtnEditHere");
    tutorial.CloseTutorial(false);
    LayerManager::Close(LayerType::TeamLineupChooseDialog);
    Step(2);
  }
  // A bare object of this name is enough, as the hint finds its target by name; the lobby itself
  // is not opened.
  engine::Object::Create("StartBtn");
  tutorial.TriggerTutorial(Type::Idle);  // he has waited in the lobby for a while
  EXPECT_EQ(lit(), "StartBtn");
}

// The editor is opened three times: with Odo alone, who is already in the lineup, so no hint
// comes; with a second hero, which brings two hints in turn; and with both again, when the hints
// have been seen and stay away.
TEST_F(TutorialScreens, TheLineupIsExplainedOnceAndOnlyWithACardToSpare) {
  const auto edit = [&](const std::string& more) {
    Login(more);
    TeamLineupController::ShowTeamLineupMainLayer(TeamLineupModel::kOrdinary, "");
    Wait(0.4f);
  };
  const auto leave = [&] {
    LayerManager::Close(LayerType::UI_Lobby_TeamLineup_Prefab);
    Step(2);
  };
  edit("");
  EXPECT_EQ(Hint(), 0);
  leave();
  const std::string runa = R"(roles {roleuid: "runa" rolecfgid: 1002 rolelv: 1})";
  edit(runa);
  for (const auto hint : {TutorialController::TutorialType::Lineup,
                          TutorialController::TutorialType::AvailableCardsForLineup}) {
    EXPECT_EQ(Hint(), static_cast<int>(hint));
    Wait(0.4f);
    Tap(engine::Vec2(780, 700));
    Step(2);
  }
  EXPECT_EQ(Hint(), 0);
  leave();
  edit(runa);
  EXPECT_EQ(Hint(), 0);

  // Odo makes room, and stands in the list in the order of the collection.
  Tap(Find("LineupPanel")->GetBelow<CommonCardSimple>()->Object().Name());
  Step(2);
  // Odo was the only member, so taking him out leaves the lineup empty.
  EXPECT_TRUE(Singleton<TeamLineupModel>::Ref().GetTeamLineupBaseCardUIDs().empty());
  // Were he put at the end of the list, the first card would be runa's 1002.
  EXPECT_EQ(Find("CardsPanel")->GetBelow<CommonCardItem>()->GetBaseCard()->id, 1001);
}

TEST_F(TutorialScreens, ArrowsHangOnTheirSideAndPointAsTold) {
  struct Case {
    ArrowAlignment side;
    ArrowDirection points;
    // Where the hand belongs, in sizes of the sheet. For a sheet 50 high with its arrow at the
    // bottom, {0, -1} gives -50; a hand at -54 leaves the gap of 4.
    engine::Vec2 from_sheet;  // its size counts once for each 1, and 4 units are between them
    // The two styles' arrows are drawn facing opposite ways, so their angles differ by 180
    // degrees: 0 and 180, or 90 and 270.
    float first, second;      // degrees, in the two styles
  };
  engine::Object& canvas = *LayerManager::GetInstance().GetRootCanvas();
  for (const Case& arrow : {Case{ArrowAlignment::Bottom, ArrowDirection::Down, {0, -1}, 0, 180},
                            {ArrowAlignment::Top, ArrowDirection::Up, {0, 0}, 180, 0},
                            {ArrowAlignment::Right, ArrowDirection::Right, {1, 0}, 90, 270},
                            {ArrowAlignment::Left, ArrowDirection::Left, {0, 0}, 270, 90}}) {
    SCOPED_TRACE(static_cast<int>(arrow.side));
    const TutorialArrowedTextField field{{.Content = "There"}, arrow.side, arrow.points};
    const auto* first = CreateTutorialField<UITutorialArrowStyle1TextFieldItem>(field, canvas);
    const auto* second = CreateTutorialField<UITutorialArrowStyle2TextFieldItem>(field, canvas);
    ASSERT_TRUE(first && second);
    const engine::Object& hand = *first->Object().Find("ArrowTrans");
    EXPECT_NEAR(hand.LocalEuler().z, arrow.first, 0.1f);
    EXPECT_NEAR(second->Object().Find("ArrowTrans")->LocalEuler().z, arrow.second, 0.1f);
    const engine::Vec2 place = hand.AnchoredPosition() - first->Object().Size() * arrow.from_sheet;
    // The gap lies along x for left and right and along y for top and bottom; adding both lets one
    // check serve all four sides.
    EXPECT_NEAR(std::abs(place.x) + std::abs(place.y), 4, 0.1f);
  }
}

// The effect hangs below the hero and not below the hint, so destroying the hint does not take it
// along by itself; the hint has to remove it.
TEST_F(TutorialScreens, AHintTakesItsEffectInTheSceneAlongWhenItGoes) {
  engine::Object& canvas = *LayerManager::GetInstance().GetRootCanvas();
  engine::Object& hero = engine::Object::Create("hero");
  engine::Object::Create("figure", &hero);
  const Tutorial3DDecoratedEmotionCompositeField owl{
      {.TextField = {.Content = "Look at him"}}, "Battle_Applause", engine::Ref<engine::Object>(&hero), true};
  const TutorialMixedDecoratedEmotionTextCompositeField field{
      owl, {{{.Content = "This one"}}, {.Path = "UI_TutorialLevel_State_Item", .Position = {30, 40}}}};
  auto* hint = CreateTutorialField<UIMixedDecoratedEmotionTextCompositeFieldItem>(field, canvas);
  ASSERT_TRUE(hint);
  EXPECT_EQ(hint->Object().GetAllBelow<engine::Text>().size(), 2u);
  EXPECT_EQ(hint->Object().GetBelow<UITutorialLevelStateItem>()->Object().AnchoredPosition(),
            engine::Vec2(30, 40));
  // Has to hold before the second child is asked for: the effect comes first and the figure after
  // it.
  ASSERT_EQ(hero.Children().size(), 2u);
  EXPECT_EQ(hero.Child(1)->Name(), "figure") << "the effect is behind him";
  hint->Object().Destroy();
  // The removal is looked at some frames after the call to Destroy.
  Step(2);
  EXPECT_EQ(hero.Children().size(), 1u);
}

// Goes through every row of the tutorial table, so a new row is tested without a change here. The
// texts of a layer are joined, which means one filled text is enough, while a semicolon in any of
// them fails.
TEST_F(TutorialScreens, EveryHintSaysSomething) {
  for (const auto& [id, row] : Cfg_Tutorial_JsonReader::DataInFile()) {
    SCOPED_TRACE(id);
    // The root canvas serves as the target of the light, so hints that need one can be shown
    // without their own screens.
    tutorial.ShowUITutorialLayer(static_cast<TutorialController::TutorialType>(id),
                                 {.lights = {{LayerManager::GetInstance().GetRootCanvas()}}});
    Step();
    std::string words;
    for (const engine::Text* text : Find(LayerType::UI_Tutorial_Prefab.Name())->GetAllBelow<engine::Text>())
      words += text->text;
    EXPECT_FALSE(words.empty());
    EXPECT_EQ(words.find(';'), words.npos);
  }
}

}  // namespace
}  // namespace Game
