/*
 * Plays call-ups through a logged-in client and ben, a second player who speaks in raw messages to
 * the same sandbox servers. A request makes its sender a follower in the Apply state; the player's
 * answer binds or removes him, and wins after the binding finish awards that can then be claimed.
 * Tests send through FriendController or ben, change server records on servers.loop, and wait with
 * Until before they read CallupModel, because answers arrive later.
 */
#include <algorithm>

#include "engine/ui/text.h"
#include "lobby/main_ui_controller.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "sandbox/change.h"
#include "sandbox/state.pb.h"
#include "social/call_up_view.h"
#include "social/friend_controller.h"
#include "tests/login/login_flow.h"
#include "tests/sandbox/raw_player.h"

namespace Game {
namespace {

using Award = CallupModel::AwardState;
using Bind = CallupModel::BindState;

/// The whole client, and ben, who only speaks.
class CallUp : public LoginFlow {
 protected:
  // The order matters: the user id is read after the login has been reported, and Win changes the
  // server's record before Ask fetches the state that the tests start from. EXPECT is used because
  // gtest's fatal assertions cannot be used in a constructor, so a failed login does not stop the
  // test body.
  CallUp() {
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
    me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
    ben = std::make_unique<sandbox::RawPlayer>(servers, "ben");
    ben->Get<Protocol::response1002>(1002);
    Win(me, 10);
    Ask();
  }
  // Turns the request into a blocking one: the callback sets the flag and Until polls it. Tests
  // also use it as a barrier, since its answer comes after those to requests sent earlier.
  void Ask() {
    bool is_told = false;
    friends.OnReq1956({[&] { is_told = true; }});
    EXPECT_TRUE(Until([&] { return is_told; }));
  }
  // The pointer leads into Followers itself, so it holds until that list next changes; the tests
  // look it up afresh each time. Null means that the user is not among the followers.
  const CallupModel::CallUpRole* Friend(int user) const {
    const auto found = std::ranges::find(bonds.Followers, user, &CallupModel::CallUpRole::userId);
    return found != bonds.Followers.end() ? &*found : nullptr;
  }
  void BenAsks(int up) {
    Protocol::request1957 asks;
    asks.set_upuserid(up);
    ben->Send(1957, asks);
  }
  void BenWins(int times) { Win(ben->id, times); }
  // Adds to the count instead of setting it, so repeated calls pile up. The change runs on the
  // servers' loop, where the record belongs.
  void Win(int user, int times) {
    servers.loop.Do([&] {
      sandbox::Change::Make(servers, user, [&](sandbox::Change& change) {
        auto& road = *change.player.mutable_newarena();
        road.set_winbattlecount(road.winbattlecount() + times);
      });
    });
  }
  // Takes an index from 0, while OnReq1958 takes an award id from 1: claiming award 2 changes
  // StateOf(1).
  Award StateOf(size_t award) const { return bonds.StateOf(bonds.Awards.at(award)); }

  int me = 0;
  std::unique_ptr<sandbox::RawPlayer> ben;
  FriendController& friends = Singleton<FriendController>::Ref();
  const CallupModel& bonds = Singleton<CallupModel>::Ref();
};

TEST_F(CallUp, AFriendsWinsBecomeGiftsFromTheDayOnWhichHeIsBrought) {
  ASSERT_EQ(bonds.Awards.size(), 3u);
  EXPECT_EQ(StateOf(0), Award::FINSHED) << "people have come already";
  EXPECT_EQ(StateOf(1), Award::UNFINSHED);

  // These wins come before the binding on purpose: the count must still be 0 afterwards, and the
  // second award must wait for the ten wins that follow.
  BenWins(50);
  BenAsks(me);
  EXPECT_TRUE(ben->Get<Protocol::response1957>(1957).isup());
  ASSERT_TRUE(Until([&] { return Friend(ben->id); }));
  EXPECT_EQ(Friend(ben->id)->bindState, Bind::Apply);
  EXPECT_EQ(bonds.GetRedPointNum(), 1);
  friends.OnReq1959(ben->id, UIFriendCallupItem::AGREE);
  // Friend is dereferenced unchecked because agreeing keeps the entry; after a refusal it would be
  // null.
  ASSERT_TRUE(Until([&] { return Friend(ben->id)->IsBound(); }));
  EXPECT_EQ(Friend(ben->id)->winNum, 0) << "older wins don't count";
  EXPECT_EQ(ben->Get<Protocol::response1959>(1959).up().userid(), me);
  BenWins(10);
  EXPECT_TRUE(Until([&] { return StateOf(1) == Award::FINSHED; }));

  const int coins = Singleton<ItemModel>::Ref().GetNum(120600);
  // The claims go out back to back, before any answer can mark the award as collected. Paying the
  // repeated claim as well would add 1200 instead of the 600 checked below.
  friends.OnReq1958(2);
  friends.OnReq1958(2);
  friends.OnReq1958(3);  // not earned
  ASSERT_TRUE(Until([&] { return StateOf(1) == Award::COLLECTED; }));
  Ask();
  EXPECT_EQ(Singleton<ItemModel>::Ref().GetNum(120600), coins + 600);
  EXPECT_EQ(StateOf(2), Award::UNFINSHED);

  // Eight days later the bond has ended: the client drops ben, and he is told so. The awards are
  // then fetched again to show that their states outlive the bond.
  servers.loop.Do([&] { servers.clock.Advance(8 * sandbox::Clock::kDay); });
  EXPECT_TRUE(Until([&] { return !Friend(ben->id); }));
  EXPECT_TRUE(ben->Get<Protocol::response1962>(1962).unbinds(0).isup());
  Ask();
  EXPECT_EQ(StateOf(0), Award::FINSHED) << "it waits, though nobody is there any more";
  EXPECT_EQ(StateOf(1), Award::COLLECTED);
}

TEST_F(CallUp, AGiftWhoseAnswerWasLostIsNotOfferedAgain) {
  ASSERT_EQ(StateOf(0), Award::FINSHED);
  servers.loop.Do([&] {
    // Marks the gift as collected on the server alone, as a claim with a lost answer would. The
    // client still holds FINSHED until the cut below makes it connect again and learn the server's
    // state.
    sandbox::Change::Make(servers, me, [&](sandbox::Change& change) {
      change.saved.mutable_call_up()->mutable_awards(0)->set_awardstate(Protocol::CallUpAward::COLLECTED);
    });
  });
  servers.game.CloseAll();
  EXPECT_TRUE(UntilLater([&] { return StateOf(0) == Award::COLLECTED; }));
}

TEST_F(CallUp, WhoIsRefusedMayAskAgainAndOthersAreToldWhyNot) {
  BenAsks(me);
  ASSERT_TRUE(Until([&] { return Friend(ben->id); }));
  friends.OnReq1959(ben->id, UIFriendCallupItem::REFUSE);
  EXPECT_TRUE(Until([&] { return !Friend(ben->id); }));
  EXPECT_EQ(ben->Get<Protocol::response1959>(1959).bindstate(), Protocol::REFUSE);
  ben->Forget();
  // Three requests, three outcomes: id 5 belongs to nobody, the player can be asked again after
  // his refusal, and a repeat is turned down while the first still waits.
  BenAsks(5);
  EXPECT_EQ(ben->Get<Protocol::response1960>(1960).msgkey(), Protocol::response1960::IS_ERROR_USERID);
  BenAsks(me);
  EXPECT_TRUE(ben->Get<Protocol::response1957>(1957).isup());
  BenAsks(me);
  EXPECT_EQ(ben->Get<Protocol::response1960>(1960).msgkey(), Protocol::response1960::IS_BIND);

  // Ben's request already takes one place, so as many guests as the limit are sure to overfill the
  // list: with a limit of N and nobody but ben there, N - 1 guests get in and the last is refused.
  for (int i = 0; i < CallupModel::MAX_FOLLOWER_COUNT; ++i) {
    sandbox::RawPlayer guest(servers, "guest" + std::to_string(i));
    guest.Get<Protocol::response1002>(1002);
    Protocol::request1957 asks;
    asks.set_upuserid(me);
    guest.Send(1957, asks);
    if (bonds.Followers.size() < CallupModel::MAX_FOLLOWER_COUNT) {
      // Taken before both waits, so that growth during the wait for the guest's own answer counts
      // too.
      const size_t before = bonds.Followers.size();
      guest.Get<Protocol::response1957>(1957);
      ASSERT_TRUE(Until([&] { return bonds.Followers.size() > before; }));
    } else {
      EXPECT_EQ(guest.Get<Protocol::response1960>(1960).msgkey(), Protocol::response1960::UPLINE_ISHAVE_MAX);
    }
  }
}

TEST_F(CallUp, TheDialogAsksWhoHasBroughtThePlayer) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  // CheckID returns the number, or 0 for anything that cannot be used. Outer blanks and a plus are
  // accepted; 3000000000 exceeds the 2147483647 that an int can hold, and the player's own id
  // counts as none.
  for (const auto& [typed, id] : std::initializer_list<std::pair<std::string, int>>{{"", 0},
                                                                                    {" 12345 ", 12345},
                                                                                    {"+12345", 12345},
                                                                                    {"12a45", 0},
                                                                                    {"-4", 0},
                                                                                    {"3000000000", 0},
                                                                                    {"  ", 0},
                                                                                    {std::to_string(me), 0}})
    EXPECT_EQ(UIFriendAddCallupLayer::CheckID(typed), id) << typed;
  LayerManager::ShowLayer(LayerType::AddCallupLayer, LayerKind::PopUp);
  Step(5);
  auto* dialog = LayerManager::GetLayer<UIFriendAddCallupLayer>(LayerType::AddCallupLayer);
  ASSERT_TRUE(dialog);
  Find("IDInputField")->Get<engine::InputField>()->SetText("5");
  dialog->OnOKClicked();  // nobody: it stays open
  // The round trip gives the refusal time to arrive; checked at once, the dialog would be open
  // whatever the answer did.
  Ask();
  EXPECT_TRUE(LayerManager::IsOpen(LayerType::AddCallupLayer));
  Find("IDInputField")->Get<engine::InputField>()->SetText(std::to_string(ben->id));
  dialog->OnOKClicked();
  EXPECT_TRUE(Until([] { return !LayerManager::IsOpen(LayerType::AddCallupLayer); }));
  // The roles are reversed here: the player is the one who asks, so ben stands in Follow and not
  // in Followers.
  EXPECT_EQ(bonds.Follow.userId, ben->id);
  EXPECT_EQ(bonds.Follow.bindState, Bind::Apply);
}

TEST_F(CallUp, EachTapRefusesWhomThePlayerHasSeen) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  FriendController::ShowSocialLayer();
  std::vector<std::unique_ptr<sandbox::RawPlayer>> guests;
  for (const char* name : {"cara", "dan", "eve"}) {
    guests.push_back(std::make_unique<sandbox::RawPlayer>(servers, name));
    Protocol::request1957 asks;
    asks.set_upuserid(me);
    guests.back()->Send(1957, asks);
  }
  const size_t others = bonds.Followers.size();
  ASSERT_TRUE(Until([&] { return bonds.Followers.size() == others + guests.size(); }));
  ASSERT_TRUE(Until([&] { return Find("CallupButton") && Find("CallupButton")->Active(); }));
  Tap("CallupButton");
  Step(3);
  // The place is worked out once and kept. After a refusal the next row moves under the same
  // point, which is how a hasty second tap could hit somebody the player has not seen yet.
  const engine::Object& refuse = Find("Followers")->GetBelow<engine::Button>()->Object();
  const engine::Vec3 at =
      engine::Camera::Main()->WorldToScreen(refuse.LocalToWorld({refuse.LocalRect().Center(), 0}));
  // Lets the given seconds pass, clicks the fixed place and returns how many guests remain. The y
  // is mirrored within the height of 720, so 500 becomes 220; Ask makes sure that a refusal has
  // been answered before counting.
  const auto left_after = [&](float pause) {
    Step(1, pause);
    engine::Input::Get().Click({at.x, 720 - at.y});
    Step(2);
    Ask();
    return bonds.Followers.size() - others;
  };
  // Of three guests the first tap leaves two. The tap 0.2 seconds later is ignored, while pauses
  // of 1 and 0.5 seconds each let one more refusal through.
  EXPECT_EQ(left_after(1), 2u);
  EXPECT_EQ(left_after(0.2f), 2u) << "a hasty second tap";
  EXPECT_EQ(left_after(1), 1u);
  EXPECT_EQ(left_after(0.5f), 0u);
}

TEST_F(CallUp, ThePanelHearsNewsWhileItIsClosedAndGoesWithTheLastGift) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  FriendController::ShowSocialLayer();
  ASSERT_TRUE(Until([&] { return Find("CallupButton") && Find("CallupButton")->Active(); }));
  Tap("CallupButton");
  Step(3);
  // The panel is kept across closing and read again later, so closing must hide it and not destroy
  // it.
  auto* panel = Find("Followers")->GetAbove<UIFriendCallup>();
  ASSERT_TRUE(panel);
  panel->OnCloseClicked();
  BenAsks(me);
  ASSERT_TRUE(Until([&] { return Friend(ben->id); }));
  Step(3);
  Tap("CallupButton");
  Step(3);
  std::vector<std::string> names;
  for (const auto* row : Find("Followers")->GetAllBelow<UIFriendCallupItem>())
    names.push_back(row->Object().Find("NameTxt")->Get<engine::Text>()->text);
  // Exactly one row: the request that came while the panel was closed is neither missed nor listed
  // twice.
  EXPECT_EQ(std::ranges::count(names, "ben"), 1);

  servers.loop.Do([&] { servers.game.CloseAll(); });
  // Cara connects after the cut, so her own line stays up and her request reaches the server while
  // the player's client is away. The client has to fetch it once it is back.
  sandbox::RawPlayer cara(servers, "cara");
  Protocol::request1957 asks;
  asks.set_upuserid(me);
  cara.Send(1957, asks);
  cara.Settle();
  EXPECT_TRUE(UntilLater([&] { return Friend(cara.id); })) << "he has asked during the cut";

  servers.loop.Do([&] {
    sandbox::Change::Make(servers, me, [](sandbox::Change& change) {
      // With awards 2 and 3 collected on the server, award 1, finished since the fixture's setup,
      // is the last gift. The panel must stay until that one is claimed.
      for (const int award : {2, 3}) {
        Protocol::CallUpAward& taken = *change.saved.mutable_call_up()->add_awards();
        taken.set_awardid(award);
        taken.set_awardstate(Protocol::CallUpAward::COLLECTED);
      }
    });
  });
  Ask();
  EXPECT_TRUE(panel->Object().Active());
  friends.OnReq1958(1);
  EXPECT_TRUE(Until([&] { return !panel->Object().Active(); }));
  EXPECT_FALSE(Find("CallupButton") && Find("CallupButton")->Active());
  // Collecting the last gift also refuses requests that still wait, and new ones get the answer
  // for a full list although there is room.
  EXPECT_EQ(cara.Get<Protocol::response1959>(1959).bindstate(), Protocol::REFUSE)
      << "nobody answers any more";
  cara.Send(1957, asks);
  EXPECT_EQ(cara.Get<Protocol::response1960>(1960).msgkey(), Protocol::response1960::UPLINE_ISHAVE_MAX);
}

}  // namespace
}  // namespace Game
