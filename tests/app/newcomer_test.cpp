/*
 * Plays a newcomer's first evening from the login to the lobby, once through all four acts and
 * once by skipping them. The Newcomer leads from one station to the next until a given condition
 * holds, and the fixture's helpers decide battles or cut the line on the server's side. In
 * between, the tests check the hints, the films and what each act brings. The stations follow one
 * another in a fixed order, so each step relies on the one before it.
 */
#include "app/newcomer.h"

#include <gtest/gtest.h>

#include <string>

#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "battle/perform/hero_voice_and_tips.h"
#include "engine/core/world.h"
#include "engine/window/input.h"
#include "foundation/singleton.h"
#include "lobby/player_controller.h"
#include "lobby/ui_settings_layer.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "model/player/tutorial_model.h"
#include "sandbox/matches/battles.h"
#include "tasks/tutorial_controller.h"
#include "tasks/ui_tutorial_layer.h"
#include "tests/app/road.h"
#include "tests/app/wander/sight.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/layer_type.h"

namespace Game {
namespace {

/// Somebody who has never seen the game.
class FirstEvening : public Road {
 protected:
  FirstEvening() : Road({.data = GameStage::Data(), .welcome = true, .tutorial = true}) {
    // The pace has to be set before Start, so that the battles of this evening already run with
    // it.
    servers.battle_times.pace = 0;
    Start();
  }

  static int Me() { return Singleton<PlayerModel>::Ref().AccountInfo.userId; }
  static int Level() { return Singleton<TutorialModel>::Ref().CurTutorialLevel(); }
  // A live stage is not enough: it may still be loading its resources, or the fight may be over
  // already.
  static bool IsPlaying() {
    return PVP::Stage::Scene().IsLive() && PVP::Stage::Scene().GetState() != PVP::SceneState::LoadingRes &&
           PVP::Stage::Scene().GetState() != PVP::SceneState::EndFight;
  }
  /// The hint that shows; 0: none.
  static int Hint() {
    const engine::Object* layer = Visitor::Find(LayerType::UI_Tutorial_Prefab.Name());
    const auto* hint = layer ? layer->Get<UITutorialLayer>() : nullptr;
    // A hint that is leaving counts as none, so a wait cannot be met by the one before. A missing
    // layer, or one without the component, gives 0 too.
    return hint && !hint->IsLeaving() ? hint->GetIntent()->Extras().Get(UITutorialLayer::TutorialTypeKey) : 0;
  }
  bool WaitForHint(TutorialController::TutorialType type) {
    return visitor->WaitUntil(
        "hint " + std::to_string(static_cast<int>(type)), [=] { return Hint() == static_cast<int>(type); },
        60);
  }
  /// Nobody waits for the end of a battle that is decided anyway.
  void End(bool won) {
    servers.loop.Do([&] {
      const auto* place = servers.battles->Find(Me());
      ASSERT_TRUE(place);
      // Seats are 0 and 1, so 1 - seat is the rival: for a player in seat 1 who is to win, seat 0
      // gives up. The room is put into a RoomPtr of its own for the call, because place only
      // points into the records of the battles.
      sandbox::Battles::RoomPtr(place->room)->GiveUp(won ? 1 - place->seat : place->seat);
    });
  }
  /// For a moment only: the client comes back by itself.
  void CutConnection() {
    servers.loop.Do([&] {
      // Without a session there is nothing to close, and the helper only waits until he is back.
      if (sandbox::Session* session = servers.game.Find(Me())) session->Close();
    });
    visitor->Watch(3);
    visitor->WaitUntil(
        "he is back", [&] { return servers.loop.Do([&] { return servers.game.Find(Me()) != nullptr; }); },
        60);
  }
};

TEST_F(FirstEvening, LeadsThroughFourActsIntoTheLobbyAlsoOverLostConnections) {
  using Hints = TutorialController::TutorialType;
  visitor->Type("UserNameField", "Maren");
  visitor->Tap("BtnStart");
  Newcomer newcomer(*visitor, [](const std::string&) {});
  BattleVisitor player(*visitor, [](const std::string&) {});
  // Each act runs the same way: reach it, try what is special about it, win it, and see what it
  // has brought. Conditions on the number add the special parts, such as the lost connection in
  // acts 2 and 4.
  for (int act = 1; act <= 4; ++act) {
    SCOPED_TRACE("act " + std::to_string(act));
    newcomer.GoOn("the act", [&] { return Level() == act && IsPlaying(); });
    ASSERT_FALSE(visitor->Lost());
    if (act == 1) {
      ASSERT_TRUE(WaitForHint(Hints::DragCard));
      EXPECT_FALSE(engine::World::Get().FindComponent<HeroVoiceAndTips>())
          << "he speaks into the owl's words";
      visitor->TapAt(engine::ScreenSize() * 0.5f);  // beside the light: it is still there
      ASSERT_TRUE(WaitForHint(Hints::DragCard));
      // Each page must lie above the hint while it is open. Back closes it again, and after both
      // pages the same hint has to be there as before.
      for (const char* page : {"BtnHelp", "BtnHistory"}) {
        visitor->Tap(page);
        visitor->Watch(1);
        EXPECT_NE(Sight::Layer(), LayerType::UI_Tutorial_Prefab.Name()) << "the owl covers what he reads";
        engine::Input::Get().Tap(engine::Key::Back);
        visitor->Watch(0.1f);
      }
      ASSERT_TRUE(WaitForHint(Hints::DragCard));
      // The power is read before the card is played, so the check is on the difference: from 5 it
      // must fall to exactly 2.
      const int mana = Battle().GetPower();
      EXPECT_TRUE(player.FollowHint());
      EXPECT_TRUE(visitor->WaitUntil("the comet is paid", [&] { return Battle().GetPower() == mana - 3; }));
    }
    if (act == 3) ASSERT_TRUE(WaitForHint(Hints::ColoredCards));
    if (act == 2 || act == 4) {
      CutConnection();
      ASSERT_TRUE(visitor->WaitUntil("he plays on", IsPlaying, 60));
    }
    if (act == 2) {  // lost: film and lesson lead back into the act, also over a lost connection
      // Only act 2 is lost first. The line is cut again after the film and the lesson, and the act
      // must then begin once more at the same level.
      End(false);
      for (const LayerType* again :
           {&LayerType::UI_TutorialLevel_Video, &LayerType::UI_TutorialLevel_Playing_Instrution}) {
        newcomer.GoOn(again->Name(), [&] { return Visitor::Find(again->Name()) != nullptr; });
      }
      CutConnection();
      newcomer.GoOn("the act once more", [&] { return Level() == act && IsPlaying(); });
      ASSERT_FALSE(visitor->Lost());
    }
    End(true);
    ASSERT_TRUE(visitor->WaitFor("BowBtn", 60));
    EXPECT_TRUE(visitor->WaitFor(LayerType::UI_Tutorial_Victory_Prefab.Name(), 60));
    // The fourth act has no page of this kind. The list below holds three, for acts 1 to 3, so act
    // 4 would read past its end.
    if (act == 4) break;
    const LayerType* won[] = {&LayerType::UI_TutorialLevel_Hero_Profile_1,
                              &LayerType::UI_TutorialLevel_Hero_Profile_2,
                              &LayerType::UI_TutorialLevel_Equip_Profile};
    newcomer.GoOn("what the act has brought", [&] { return Visitor::Find(won[act - 1]->Name()) != nullptr; });
    ASSERT_FALSE(visitor->Lost());
  }
  newcomer.GoOn("his company",
                [] { return Visitor::Find(LayerType::UI_TutorialLevel_Reward_Prefab.Name()); });
  // The line is also cut between the last reward and the poster, where no battle is running that
  // he could be led back into.
  CutConnection();
  newcomer.GoOn("his poster", [] { return Visitor::Find("NameInputField") != nullptr; });
  EXPECT_FALSE(Visitor::Find("ConfirmButton")) << "nobody stands on it yet";
  visitor->Type("NameInputField", "Maren");
  newcomer.GoOn("the lobby", [] { return Visitor::Find("StartBtn") != nullptr; });
  ASSERT_FALSE(visitor->Lost());
  newcomer.Arrive();
  ASSERT_FALSE(visitor->Lost());
  EXPECT_EQ(Singleton<PlayerModel>::Ref().AccountInfo.nickname, "Maren");
  EXPECT_FALSE(Singleton<PlayerModel>::Ref().BaseInfo.isNewbie);
  constexpr int kDrawTicket = 120608;
  // Items come by their id. Three tickets, neither more nor less, show that the lost connections
  // have not repeated a gift.
  EXPECT_EQ(Singleton<ItemModel>::Ref().GetItem(kDrawTicket)->num, 3);
  EXPECT_EQ(Complaints(), "") << "all of this is as it should be";
}

TEST_F(FirstEvening, EndsInTheLobbyAlsoForWhoSkipsTheActs) {
  visitor->Type("UserNameField", "Ottilie");
  visitor->Tap("BtnStart");
  Newcomer newcomer(*visitor, [](const std::string&) {});
  // Who is called away from its film learns what the act is about all the same.
  newcomer.GoOn("the film",
                [] { return Visitor::Find(LayerType::UI_TutorialLevel_Video.Name()) != nullptr; });
  CutConnection();
  bool was_taught = false;
  newcomer.GoOn("the first act", [&] {
    // The lesson is on screen only for a while and is gone once he plays, so each time the
    // condition is asked it is noted whether the lesson shows. The |= keeps a true that was found
    // once.
    was_taught |= Visitor::Find(LayerType::UI_TutorialLevel_Playing_Instrution.Name()) != nullptr;
    return IsPlaying();
  });
  EXPECT_TRUE(was_taught);
  ASSERT_FALSE(visitor->Lost());
  Singleton<PlayerController>::Ref().ShowSettingsLayer(true);
  ASSERT_TRUE(visitor->WaitFor(LayerType::UI_SettingsLayer_Prefab.Name()));
  EXPECT_FALSE(Visitor::Find("BtnSkipTutorial"));
  // The settings show no button for skipping here, so its handler is called on the layer itself.
  LayerManager::GetLayer<UISettingsLayer>(LayerType::UI_SettingsLayer_Prefab)->OnClickSkipTutorial();
  newcomer.GoOn("the lobby", [] { return Visitor::Find("StartBtn") != nullptr; });
  EXPECT_FALSE(visitor->Lost());
  // Skipping must leave the same mark as playing all acts: the level stands at Count, and he is no
  // longer a newbie.
  EXPECT_EQ(Level(), TutorialModel::Count);
  EXPECT_FALSE(Singleton<PlayerModel>::Ref().BaseInfo.isNewbie);
}

}  // namespace
}  // namespace Game
