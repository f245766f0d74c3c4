#include "tests/app/road.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <memory>
#include <string>

#include "battle/around/ui_battle_trial_mode_view.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Response/GameLevelResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/matches/battles.h"
#include "sandbox/people/people.h"
#include "tests/receive.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {
namespace {

TEST_F(Road, AFrameThatHungHoldsTheGameButNoClock) {
  Start();
  const engine::Time before = client->world.Time;
  // One frame of three seconds moves Time.now by 0.25 only, while real_now takes all 3.
  // Road::KeepUp measures its lead by real_now, so the servers' clock isn't held back by that
  // limit.
  client->Frame(3);
  EXPECT_NEAR(client->world.Time.now - before.now, 0.25, 0.001);
  EXPECT_NEAR(client->world.Time.real_now - before.real_now, 3, 0.001);
}

TEST_F(Road, LeadsFromTheFirstFrameIntoTheLobby) {
  Start();
  EXPECT_TRUE(visitor->Type("UserNameField", "Maren"));
  EXPECT_TRUE(visitor->Tap("BtnStart"));
  ASSERT_TRUE(visitor->WaitFor("PlayerInfoRoot"));
  EXPECT_GT(Singleton<PlayerModel>::Ref().AccountInfo.userId, 0);
  EXPECT_EQ(Complaints(), "");
}

TEST_F(Road, AnAwardInTheLobbyReachesThePurse) {
  Start();
  visitor->Type("UserNameField", "Maren");
  visitor->Tap("BtnStart");
  ASSERT_TRUE(visitor->WaitFor("CoinIcon"));
  // Read before the push, so that the expected sum doesn't depend on what the account owns: with
  // 500 coins the label has to read "570".
  const int coins = Singleton<ItemModel>::Ref().GetMyCoin();
  servers.loop.Do([&] {
    sandbox::Session& session = *servers.game.Find(Singleton<PlayerModel>::Ref().AccountInfo.userId);
    Protocol::response1604 push;
    *push.add_awards() = sandbox::Give(session.Player(), servers.tables, Constant::CoinItemId, 70);
    session.Push(1604, push);
  });
  EXPECT_TRUE(visitor->Tap("ConfirmBtn"));
  EXPECT_TRUE(visitor->WaitUntil("the coins are counted", [&] {
    return Visitor::Find("CoinNum_AutoReSize")->Get<engine::Text>()->text == std::to_string(coins + 70);
  }));
}

TEST_F(Road, ATrialThatEndsBeforeTheStageStandsLeadsBackIntoTheLobby) {
  Start();
  visitor->Type("UserNameField", "Maren");
  visitor->Tap("BtnStart");
  ASSERT_TRUE(visitor->WaitFor("PlayerInfoRoot"));
  constexpr int kHero = 1001;
  constexpr float kUntilTheLobbyStandsAgain = 7;
  Singleton<PvpSceneController>::Ref().Req1501(kHero, 0);
  ASSERT_TRUE(visitor->WaitUntil("the battle begins", [] { return Battle().IsBattleExist; }));
  // The end has to come after the client knows of the battle and before its stage is built, hence
  // the wait for IsBattleExist and not for a widget of the stage.
  Receive(1502, Protocol::response1502());
  visitor->Watch(kUntilTheLobbyStandsAgain);
  EXPECT_EQ(GameSceneManager::GetCurScene(), "Scene_Home");
  EXPECT_EQ(Complaints(), "");
}

TEST_F(Road, AtATrialHeroesTakeTheirSuperSkillsAlongAndGoNoFartherThanTheyAreSent) {
  servers.battle_times.pace = 0;
  Start();
  visitor->Type("UserNameField", "Maren");
  visitor->Tap("BtnStart");
  ASSERT_TRUE(visitor->WaitFor("PlayerInfoRoot"));
  constexpr int kHero = 1010;  // strikes one enemy
  Singleton<PvpSceneController>::Ref().Req1501(kHero, 0);
  ASSERT_TRUE(visitor->WaitFor("BtnOk"));
  const int me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
  const auto heroes = [&] {
    return servers.loop.Do([&] { return servers.battles->Find(me)->room->Now().heroes; });
  };
  // His index in the servers' list, counted from 0. Both iterators must belong to one list, and
  // heroes() returns a new one at each call, so it is kept in a variable first.
  const auto place = [&] {
    const auto all = heroes();
    return std::ranges::find(all, kHero, &sandbox::battle::Hero::id) - all.begin();
  };
  auto* menu = engine::World::Get().FindComponent<UIBattleTrialModeView>();
  ASSERT_TRUE(menu);
  menu->OnMovePosition(1);  // not in his turn: refused
  visitor->Tap("BtnOk");
  const auto may_move = [] { return Visitor::Find("MenuButton")->Get<engine::Button>()->interactable; };
  ASSERT_TRUE(visitor->WaitUntil("his turn", may_move, 60));
  // Still 0, so the move asked for before his turn neither took effect nor was kept for later. The
  // same call now brings him to 1.
  ASSERT_EQ(place(), 0);
  menu->OnMovePosition(1);
  EXPECT_TRUE(visitor->WaitUntil("he has moved", [&] { return place() == 1; }));

  servers.loop.Do([&] {
    const sandbox::Battles::RoomPtr room = servers.battles->Find(me)->room;
    // Everybody gets full anger, so that the checks below can tell whose was spent: he stands at
    // index 1 since his move and must drop to 0, while index 0 keeps kFullAnger.
    const auto enrage = [](sandbox::battle::Battle& now) {
      for (auto& hero : now.heroes) hero.anger = sandbox::battle::kFullAnger;
    };
    room->Change(0, enrage, /*knows=*/true);
  });
  const PVP::RolePtr hero = Battle().GetRole(kHero, Battle().MyTeamIndex);
  hero->SuperSkillData->ExecuteSuperSkill(Battle().GetRandomRole(PVP::TeamType::Other));
  EXPECT_TRUE(visitor->WaitUntil("he has cast his own", [&] { return heroes()[1].anger == 0; }));
  EXPECT_EQ(heroes()[0].anger, sandbox::battle::kFullAnger);
}

TEST_F(Road, ABattleIsSeenAgainThoughTheLineIsLostAndBackBeforeTheStageStands) {
  Start();
  visitor->Type("UserNameField", "Maren");
  visitor->Tap("BtnStart");
  ASSERT_TRUE(visitor->WaitFor("PlayerInfoRoot"));
  const std::string battle = servers.loop.Do([&] {
    using sandbox::Looking;
    const int one = sandbox::FindPerson(servers, Looking::ToPlay),
              other = sandbox::FindPerson(servers, Looking::ToPlay, one);
    servers.battles->PlayOut({sandbox::GuestAs(servers, one), sandbox::GuestAs(servers, other)},
                             sandbox::kStandard);
    // The battle has just been played out in this same call, so the last of the first guest's
    // records is the one to watch.
    return servers.accounts.Find(one)->player->brs().rbegin()->tvid();
  });
  Singleton<PvpSceneController>::Ref().Req1140(battle, 0);
  ASSERT_TRUE(visitor->WaitFor("UI_Common_VsLayer_Prefab"));
  Receive(1120, Protocol::response1120());  // he plays none
  EXPECT_TRUE(visitor->WaitUntil("the stage", [] { return PVP::Stage::Scene().IsLive(); }));
  // A dialog might come up late, so its absence counts only after two more seconds.
  visitor->Watch(2);
  EXPECT_FALSE(Visitor::Find("UI_Common_Alert_Dialog_Prefab"));
}

TEST_F(Road, AFailedServerListCanBeAskedForAgain) {
  // Spoiled before Start, because the list is asked for on the way to the login screen. The second
  // request has to get a proper answer, or the tap on OkBtn would never lead to UserNameField.
  servers.centre.http.Spoil("getSvrList", {.status = 500});
  Start();
  ASSERT_TRUE(visitor->WaitFor("OkBtn"));
  EXPECT_EQ(Visitor::Find("StepText_AutoReSize")->Get<engine::Text>()->text,
            LanguageMgr::LanguageUI("ui_login_step_4001"));
  EXPECT_FALSE(Visitor::Find("UserNameField"));
  EXPECT_TRUE(visitor->Tap("OkBtn"));
  EXPECT_TRUE(visitor->WaitFor("UserNameField"));
}

}  // namespace
}  // namespace Game
