/*
 * Checks what becomes of messages and requests that reach a player around the loading of a
 * battle's stage. Each test signs in, sets off a battle or the replay of one, and lets something
 * else happen at a chosen moment: an invitation, a dismissal, a question, a present. It then looks
 * at the player's screen, and where a friend is involved also at the answer he gets. The client is
 * driven through the visitor, while accounts, sessions and battles of the sandbox are touched
 * inside servers.loop.Do.
 */
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <utility>

#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "engine/ui/button.h"
#include "foundation/constant.h"
#include "foundation/screens.h"
#include "foundation/singleton.h"
#include "model/player/player_model.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "protocol/friend_fight.h"
#include "sandbox/battle/guests.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/matches/battles.h"
#include "sandbox/people/people.h"
#include "sandbox/people/posts.h"
#include "sandbox/state.pb.h"
#include "social/friend_controller.h"
#include "tests/app/road.h"
#include "tests/receive.h"
#include "tests/sandbox/raw_player.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/layer_type.h"

namespace Game {
namespace {

/// What reaches a player while the stage of a battle loads. For two seconds the lobby still stands behind the
/// curtain, and hears all of it.
class BetweenScenes : public Road {
 protected:
  // Ends in the lobby, one second after its first screen has appeared. Me() has the visitor's id
  // only after this, so the helpers that use it must come later.
  void SignIn() {
    Start("English");
    visitor->Type("UserNameField", "Maren");
    visitor->Tap("BtnStart");
    ASSERT_TRUE(visitor->WaitFor("PlayerInfoRoot"));
    visitor->Watch(1);
  }
  static int Me() { return Singleton<PlayerModel>::Ref().AccountInfo.userId; }

  /// A battle of others, which is over.
  std::shared_ptr<const Protocol::FightingADuel> Duel() {
    auto duel = std::make_shared<Protocol::FightingADuel>();
    servers.loop.Do([&] {
      using sandbox::Looking;
      // The second search depends on the first: it is given the id that was just found, and a
      // declaration initialises its names from left to right.
      const int one = sandbox::FindPerson(servers, Looking::ToPlay),
                other = sandbox::FindPerson(servers, Looking::ToPlay, one);
      servers.battles->PlayOut({sandbox::GuestAs(servers, one), sandbox::GuestAs(servers, other)},
                               sandbox::kStandard);
      // The battle just played out is taken from the end of the first player's records. Its tvid
      // is the id by which FindBattle fills the duel, and by which the tests request the replay.
      const std::string id = servers.accounts.Find(one)->player->brs().rbegin()->tvid();
      EXPECT_TRUE(sandbox::FindBattle(servers, one, other, id, *duel));
    });
    return duel;
  }
  void OpenDuel() {
    FriendController::ShowWatchTvDialog(Duel(), 0);
    visitor->Watch(0.5f);
  }
  void BeginBattle() {
    servers.loop.Do([&] {
      // The guest is built from the account as it is at this moment, and the rival is chosen for
      // him. The same type has to go to RivalOf and to Begin.
      const auto guest = sandbox::battle::GuestOf(*servers.accounts.Find(Me())->player);
      constexpr int kType = sandbox::kStandard;
      servers.battles->Begin({guest, sandbox::RivalOf(servers, guest, 0, kType)}, kType);
    });
  }
  void WaitForStage() {
    ASSERT_TRUE(visitor->WaitUntil("the stage", [] { return PVP::Stage::Scene().IsLive(); }));
    visitor->Watch(1);
  }

  void MakeFriend() {
    ben = std::make_unique<sandbox::RawPlayer>(servers, "ben");
    servers.loop.Do([&] {
      // The loop runs twice, with the pair turned round, so that each of the two follows the
      // other.
      for (const auto& [who, whom] : {std::pair(Me(), ben->id), std::pair(ben->id, Me())})
        (*servers.accounts.Find(who)->saved->mutable_follows())[whom].set_since(servers.clock.Now());
    });
  }
  /// To a draft.
  void Invite() {
    // Ben sends this and the visitor is the one invited, so MakeFriend must have run before: it
    // creates ben.
    Protocol::request1911 invitation;
    invitation.set_friendid(Me());
    invitation.set_status(1);
    invitation.set_battetype(sandbox::kArenaOfFriends);
    ben->Send(1911, invitation);
  }

  static constexpr const char* kCurtain = "UI_Common_VsLayer_Prefab";
  static constexpr const char* kInvitation = "UI_Lobby_TheFriendReceiveFight_Dialog_Prefab";
  static constexpr int kRefused = static_cast<int>(Protocol::FriendFight::Refuse);
  std::unique_ptr<sandbox::RawPlayer> ben;
};

TEST_F(BetweenScenes, OthersSeeThatHeWatches) {
  SignIn();
  OpenDuel();
  visitor->Tap("WatchButton");
  ASSERT_TRUE(visitor->WaitFor(kCurtain));
  // A short moment after the curtain has appeared, so the lobby is still there behind it and the
  // stage is not yet reached.
  visitor->Watch(0.3f);
  EXPECT_EQ(servers.loop.Do([&] { return sandbox::DoingOf(servers, Me()); }),
            static_cast<int>(Constant::EnumGameModelType::TvBattle));
}

TEST_F(BetweenScenes, AnInvitationThatWasOnItsWayIsRefused) {
  SignIn();
  MakeFriend();
  OpenDuel();
  visitor->Tap("WatchButton");
  ASSERT_TRUE(visitor->WaitFor(kCurtain));
  visitor->Watch(0.3f);
  // The test above shows that the server has him down as watching by now. Setting this back to 0
  // recreates the moment before it knew, so the invitation still goes out to him.
  servers.loop.Do([&] { servers.game.Find(Me())->doing = 0; });  // as his friend has seen him
  Invite();
  visitor->Watch(0.5f);
  EXPECT_FALSE(Visitor::Find(kInvitation));
  EXPECT_EQ(ben->Get<Protocol::response1913>(1913).status(), kRefused);
}

TEST_F(BetweenScenes, NoDraftBeginsForWhoHasAcceptedItTooLate) {
  SignIn();
  MakeFriend();
  const auto duel = Duel();
  Invite();
  ASSERT_TRUE(visitor->WaitFor(kInvitation));
  visitor->Watch(0.5f);
  // The replay is requested while the invitation is open, and only then is the button tapped. The
  // answer to the request and his acceptance are thus on their way together.
  Singleton<PvpSceneController>::Ref().Req1140(duel->tvid(), 0);  // which he had asked for before
  visitor->TapAt(Visitor::PlaceOf(Visitor::Find(kInvitation)->GetBelow<engine::Button>()->Object()));
  WaitForStage();
  // Each Get takes the next 1913 that ben has received, so the order matters: first the
  // acceptance, then the refusal that follows once the stage has come.
  EXPECT_NE(ben->Get<Protocol::response1913>(1913).status(), kRefused) << "he has accepted";
  EXPECT_EQ(ben->Get<Protocol::response1913>(1913).status(), kRefused);
}

TEST_F(BetweenScenes, HisOwnBattleIsNotTakenAwayByOneThatHeWantedToSee) {
  SignIn();
  const auto duel = Duel();
  BeginBattle();
  // The client must know of his own battle before the replay is requested. Otherwise the replay
  // could come first and the test would show nothing.
  ASSERT_TRUE(visitor->WaitUntil("his battle", [] { return Battle().IsBattleExist; }));
  Singleton<PvpSceneController>::Ref().Req1140(duel->tvid(), 0);
  WaitForStage();
  EXPECT_FALSE(Battle().IsTv);
  EXPECT_FALSE(Battle().battleResult.HasResult);
}

TEST_F(BetweenScenes, WhoeverIsSentAwayReadsItOnTheStage) {
  SignIn();
  BeginBattle();
  ASSERT_TRUE(visitor->WaitFor(kCurtain));
  Protocol::response1004 push;
  push.set_message("Somebody else has signed in with your name.");
  Receive(1004, push);
  WaitForStage();
  // The push came while the curtain was up, so the alert has to outlast the change to the stage.
  // Its button then leads back to the login, where BtnStart is.
  ASSERT_TRUE(LayerManager::IsOpen(LayerType::AlertDialogLayer));
  visitor->Tap("OkBtn");
  EXPECT_TRUE(visitor->WaitFor("BtnStart"));
}

TEST_F(BetweenScenes, NobodyIsAskedWhatHasBeenSettledBefore) {
  SignIn();
  BeginBattle();
  ASSERT_TRUE(visitor->WaitFor(kCurtain));
  // The question is asked and closed again while the curtain is still up. An id other than 0 shows
  // that it was really taken, so the missing alert at the end is due to Close.
  const int question = Screens::Get().Ask({.words = "No answer. Try again?"});
  EXPECT_NE(question, 0);
  Screens::Get().Close(question);
  WaitForStage();
  EXPECT_FALSE(Screens::Get().AlertIsOpen());
}

TEST_F(BetweenScenes, APresentWaitsUntilTheBattleIsOver) {
  SignIn();
  BeginBattle();
  WaitForStage();
  servers.loop.Do([&] {
    sandbox::Change::Make(servers, Me(), [](sandbox::Change& change) {
      Protocol::response1604 push;
      *push.add_awards() = change.Give(sandbox::kCoins, 5);
      change.Push(1604, push);
    });
  });
  visitor->Watch(1);
  const std::string list = LayerType::UI_ItemList_Prefab.Name();
  EXPECT_FALSE(Visitor::Find(list));
  // One second on the stage has shown no list. Only leaving the battle and going home may bring
  // it, which also proves that the present was kept and not dropped.
  Singleton<PvpSceneController>::Ref().ExitFight();
  Screens::Get().Go(Screens::Place::Home);
  EXPECT_TRUE(visitor->WaitFor(list));
}

}  // namespace
}  // namespace Game
