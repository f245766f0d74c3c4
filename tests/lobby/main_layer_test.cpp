/*
 * Opens the lobby's main screen on a test stage, with two owned heroes from a made-up login reply,
 * and checks the hero's speech, his portrait and the badges on the buttons. The tests change
 * models that are singletons, send the message that tells of the change, and then read the objects
 * on the stage by name. Some leave the message out on purpose, to see that a tap or a rebuilt
 * lobby looks at the models itself. The tables, the bundle and the models must be in place before
 * the layout is shown.
 */
#include <algorithm>
#include <cmath>

#include "config/cfg_mgr.h"
#include "config/hero_pictures.h"
#include "config/load_config_mgr.h"
#include "config/skin_tables.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "foundation/message_center.h"
#include "lobby/main_ui_controller.h"
#include "model/cards/card_detail_model.h"
#include "model/offers/achieve_task_model.h"
#include "model/player/player_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "tasks/achieve_task_controller.h"
#include "tests/ui/stage.h"
#include "ui/parts/common_red_point.h"
#include "ui/parts/living_hero.h"
#include "ui/parts/picture.h"

namespace Game {
namespace {

class LobbyLayer : public GameStage {
 protected:
  static constexpr int kWinABattle = 1006;

  // The favourite is set after the models are filled and before the layout is shown, so the first
  // portrait is already that of hero 1001. The two steps give the new layer its first frames
  // before a test looks for objects in it.
  LobbyLayer() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
    Protocol::response1002 reply;
    for (const int hero : {1001, 1002}) {
      Protocol::Role& role = *reply.mutable_pyr()->add_roles();
      role.set_rolecfgid(hero);
      role.set_rolelv(1);
      Protocol::Card& card = *reply.mutable_pyr()->add_cards();
      card.set_cardid(hero);
      card.set_star(4);
    }
    FillModels(reply);
    Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId = 1001;
    Singleton<MainUIController>::Ref().ShowMainUILayout();
    Step(2);
  }
  // Models and tables outlive the fixture, so an empty reply is filled in and the tables are
  // cleared, or the next test would start with these heroes.
  ~LobbyLayer() override {
    FillModels({});
    Singleton<CfgMgr>::Ref().Clear();
  }

  /// What the hero says when he is touched.
  std::string Touch() {
    Tap("PortraitArea");
    Step(30);  // no voice without a device: the words stand there at once
    // A closed dialogue box gives an empty string, which is how a silent hero is told from a
    // speaking one.
    return Find("DialogBox")->ActiveSelf() ? Find("VoiceWords")->Get<engine::Text>()->text : "";
  }
  // The lines are asked of the card in the model, so the expectations follow the tables. The tests
  // ask for 1001 and 1002, both of whom the constructor has given a card.
  static std::vector<std::string> LinesOf(int hero) {
    std::vector<std::string> lines;
    const auto card = Singleton<CardModel>::Ref().Get(hero);
    for (const VoiceItem& voice : HeroVoices(static_cast<const HeroCard*>(card.get())).VoiceList)
      lines.push_back(voice.VoiceWords);
    return lines;
  }
};

TEST_F(LobbyLayer, TheFavouriteHeroSaysHisLinesInTurn) {
  const std::vector<std::string> lines = LinesOf(1001);
  ASSERT_EQ(lines.size(), 4u);
  // Four touches go through the four lines in order, and the fifth must begin again with the
  // first.
  for (const std::string& line : lines) EXPECT_EQ(Touch(), line);
  EXPECT_EQ(Touch(), lines[0]);
}

TEST_F(LobbyLayer, EveryHeroStandsThereInEachMoodAndAnswersATap) {
  auto& portrait = dynamic_cast<LivingHero&>(*Find("Portrait")->Get<engine::Image>());
  // Puts a whole pose into one number, the sum of the turns and upward shifts of its joints, so
  // that two moments can be compared by a subtraction.
  const auto lies = [&portrait] {
    float all = 0;
    for (const Limbs::Joint& joint : portrait.pose()) all += joint.turn + joint.move.y;
    return all;
  };
  for (const auto& [key, skin] : Cfg_HeroSkin_JsonReader::DataInFile()) {
    const std::string bust = skin.peakPortrait, figure = FigureOf(bust);
    for (const std::string& picture :
         {bust, InMood(bust, Mood::Triumphant), InMood(bust, Mood::Striking), figure}) {
      portrait.sprite = engine::FindSprite(picture);
      Step(60);
      ASSERT_TRUE(portrait.HasPose()) << picture;
      // A movement whose name begins with "figure" must find its poses on the full figure, the
      // others on the busts. Those of the "troupe" are left out for both.
      for (const Limbs::Movement& movement : portrait.Movements)
        for (const Limbs::Step& step : movement.steps)
          if (!movement.name.starts_with("troupe") &&
              movement.name.starts_with("figure") == (picture == figure)) {
            EXPECT_TRUE(portrait.body()->poses.contains(step.pose)) << picture << " " << step.pose;
          }
      // The rest position is taken right before the tap. The farthest distance from it counts, not
      // the last one, because a movement may have come back by the end.
      const float before = lies();
      portrait.Touched->OnClick();
      float farthest = 0;
      for (int frame = 0; frame < 20; ++frame, Step())
        farthest = std::max(farthest, std::abs(lies() - before));
      EXPECT_GT(farthest, 5) << picture;
    }
  }
}

TEST_F(LobbyLayer, ANewFavouriteStartsWithHisFirstLine) {
  // This first touch opens the box and uses up a line, so both the closing and the new start have
  // something to undo.
  Touch();
  Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId = 1002;
  MessageCenter::DispatchMessage(kFavouriteHeroChanged, 1002);
  EXPECT_FALSE(Find("DialogBox")->ActiveSelf());
  EXPECT_EQ(Touch(), LinesOf(1002)[0]);
}

// Mail and notices have buttons and badges of their own beside it.
TEST_F(LobbyLayer, TheMenuIsLitOnlyForWhatLiesInIt) {
  // The order matters, because a path stays lit once it is set: with the feedback in front, its
  // badge would still be on when mail and notices are checked.
  for (const auto& [path, lit] : {std::pair(RedPointConst::mail, false),
                                  {RedPointConst::notice, false},
                                  {RedPointConst::customerServiceFeedback, true}}) {
    Singleton<RedPointManager>::Ref().SetInvoke(path, 1, RedPointType::Img);
    const auto* badge = Find("MenuBtn")->GetBelow<CommonRedPoint>(true);
    EXPECT_EQ(badge && badge->Object().ActiveSelf(), lit) << path;
  }
  Find("MenuBtn")->Get<engine::Button>()->OnClick();
  engine::Object& row = *Find("BtnOtherObj")->FindBelow("HelpDeskBtn");
  row.SetActive(true);  // for those who have accounts of the publisher's
  Step();
  const auto* badge = row.GetBelow<CommonRedPoint>(true);
  EXPECT_TRUE(badge && badge->Object().Active()) << "and inside, whoever has lit it is";
}

TEST_F(LobbyLayer, BothBadgesOfTheCareerGoWithItsPrize) {
  // Adds one for each of the two places whose badge exists and is visible, so the result lies
  // between 0 and 2.
  const auto badges = [] {
    int shown = 0;
    for (const char* name : {"CareerBtn", "BattlePassRedPointTran"}) {
      const auto* badge = Find(name)->GetBelow<CommonRedPoint>(true);
      shown += badge && badge->Object().Active();
    }
    return shown;
  };
  Protocol::AchievementTask chapter;
  chapter.set_chapter(1);
  Protocol::Task& task = *chapter.add_tasks();
  task.set_id(kWinABattle);
  task.set_step(1);
  AchieveTaskController::InitAchievementTask(chapter);
  MessageCenter::DispatchMessage(kChapterChanged, 1);
  EXPECT_EQ(badges(), 2);
  AchieveTasks().UpdateAchievementTask(1, kWinABattle);
  MessageCenter::DispatchMessage(kChapterChanged, 1);
  EXPECT_EQ(badges(), 0);
}

TEST_F(LobbyLayer, WhatWaitsGlowsAlsoInALobbyThatIsBuiltAnew) {
  // Counts the visible effects among the neighbours of the career button, which share its parent.
  const auto glows = [] {
    return std::ranges::count_if(Find("CareerBtn")->Parent()->Children(), [](const engine::Object* part) {
      return part->Name() == "HighlightEffect" && part->Active();
    });
  };
  EXPECT_EQ(glows(), 0);
  Protocol::AchievementTask chapter;
  chapter.set_chapter(1);
  Protocol::Task& task = *chapter.add_tasks();
  task.set_id(kWinABattle);
  task.set_step(1);
  AchieveTaskController::InitAchievementTask(chapter);
  // No chapter message is sent here. The rebuilt lobby has to find the waiting prize in the model
  // by itself.
  LayerManager::RefreshAllLayer();
  Step(2);
  EXPECT_EQ(glows(), 1);
  Singleton<RedPointManager>::Ref().SetInvoke(RedPointConst::shop, 3, RedPointType::Img);
  EXPECT_EQ(glows(), 2);
  AchieveTasks().UpdateAchievementTask(1, kWinABattle);
  MessageCenter::DispatchMessage(kChapterChanged, 1);
  EXPECT_EQ(glows(), 0);
}

// Neither number is among the two cards given. No message is sent after the change, so the tap
// itself must notice that the favourite has no card.
TEST_F(LobbyLayer, AHeroWhoIsNotOwnedKeepsSilent) {
  Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId = 1003;
  EXPECT_EQ(Touch(), "");
  Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId = 120600;
  EXPECT_EQ(Touch(), "");
}

}  // namespace
}  // namespace Game
