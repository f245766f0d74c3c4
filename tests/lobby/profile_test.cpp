/*
 * Tests a player's name and profile at three depths: figures computed from a server reply, pages
 * opened on a test stage, and follow requests answered by a server. The page tests put a
 * PlayerProfile into the shared PlayerModel and hand the same one to PlayerController, which opens
 * the page. Profile loads the configuration first, and Renaming builds on it to drive the rename
 * dialog; Following derives from LoginFlow instead, because its taps need a logged-in session.
 * PlayerModel and CfgMgr are singletons, so what one test puts there can be met by the next unless
 * it is replaced or cleared.
 */
#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "engine/ui/input_field.h"
#include "lobby/player_controller.h"
#include "lobby/profile/ui_main_profiler_dialog.h"
#include "lobby/profile/ui_profile_info_view.h"
#include "model/people/social_events.h"
#include "model/player/player_model.h"
#include "model/player/player_profile.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "tests/login/login_flow.h"
#include "tests/sandbox/raw_player.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/tab_group.h"

namespace Game {
namespace {

// The state is read from the count of the "changeName" counter: -1 still means the free first
// change, 0 the one paid change, 1 no further change. A count outside that range, such as -2, is
// refused as well, so an unexpected number never gives a rename away.
TEST(PlayerModel, ARenameIsFreeOnceThenPaidThenRefused) {
  using enum PlayerModel::RenameState;
  PlayerModel player;
  // Before any counter has arrived the player counts as never renamed, the same answer as for -1.
  EXPECT_EQ(player.GetReNameState(), ReName_First);
  for (const auto& [count, state] : {std::pair(-1, ReName_First),
                                     {0, ReName_ChangeOne},
                                     {1, ReName_ChangeMore},
                                     {-2, ReName_ChangeMore}}) {
    Protocol::CoolDown counter;
    counter.set_what("changeName");
    counter.set_count(count);
    player.UpdateCoolDown(counter);
    EXPECT_EQ(player.GetReNameState(), state) << count;
  }
  // Four updates under the same name leave one entry, so a counter replaces its predecessor and
  // does not pile up beside it.
  EXPECT_EQ(player._Cools.size(), 1u);
}

class Profile : public GameStage {
 protected:
  Profile() { Singleton<LoadConfigMgr>::Ref().LoadAll(); }
  ~Profile() override { Singleton<CfgMgr>::Ref().Clear(); }

  // Adds a card with the figures of a single season. The ranked number is written as victories and
  // as battles alike, so ranked games in these tests are all won; standard games take separate
  // numbers for won and fought.
  static void AddCard(Protocol::response1608& reply, int id, int type, int season, int standard, int fought,
                      int ranked = 0) {
    Protocol::Card& card = *reply.add_cards();
    card.set_cardid(id);
    card.set_cardtype(type);
    Protocol::BattleWinData& wins = *card.add_battlewindata();
    wins.set_seasonid(season);
    wins.set_arenawincount(standard);
    wins.set_arenabattlecount(fought);
    wins.set_rankingwincount(ranked);
    wins.set_rankbattlecount(ranked);
  }
};

// Cards go by victories, most first, and equal ones by the lower id: 1002 and 2001 both have 2
// victories and come out in that order although 2001 was added earlier. With any mode, 1001 has 3
// + 1 victories in 4 + 1 battles, which is 80 percent; 2 of 3 gives 66, so the percentage is cut
// off, not rounded. A card without battles in the chosen season and mode stays in the list with
// zeros, as 1002 does for season 7, and its rate is 0 where a division by zero would threaten.
TEST_F(Profile, CardsAreListedByTheVictoriesThatCount) {
  Protocol::response1608 reply;
  AddCard(reply, 3001, 6, 7, 0, 2);
  AddCard(reply, 2001, 5, 7, 2, 3);
  AddCard(reply, 1001, 3, 7, 3, 4, 1);
  AddCard(reply, 1002, 3, 6, 2, 3);
  PlayerProfile profile(reply);
  struct Case {
    int type, season, mode;
    std::string rows;  // card:victories:percent
  };
  for (const Case& row : {
           Case{PlayerProfile::kAnyCard, PlayerProfile::kAnySeason, PlayerProfile::kAnyMode,
                "1001:4:80 1002:2:66 2001:2:66 3001:0:0 "},
           Case{PlayerProfile::kHeroCard, PlayerProfile::kAnySeason, PlayerProfile::kArena,
                "1001:3:75 1002:2:66 "},
           Case{PlayerProfile::kAnyCard, 7, PlayerProfile::kRanked, "1001:1:100 1002:0:0 2001:0:0 3001:0:0 "},
           Case{PlayerProfile::kItemCard, 6, PlayerProfile::kAnyMode, "3001:0:0 "},
       }) {
    // The same profile serves the four rows, so a call has to replace the list of the call before;
    // appended cards would show up as extra entries in the next row.
    profile.CreateCardsProfiles(row.type, row.season, row.mode);
    std::string rows;
    for (const auto& card : profile.cardProfiles)
      rows += std::to_string(card.cfgId) + ":" + std::to_string(card.winNum) + ":" +
              std::to_string(card.battleWinRate) + " ";
    EXPECT_EQ(rows, row.rows);
  }
  // Counts the four cards of the reply whatever their type. The last listing held a single item
  // card, so the number does not follow the filter.
  EXPECT_EQ(profile.ownHeroCardNum, 4);
}

// The records arrive as 100, 300, 200 and are in falling order of time as soon as the profile is
// constructed; no further call is needed to sort them.
TEST_F(Profile, TheNewestBattleComesFirst) {
  Protocol::response1608 reply;
  for (const int time : {100, 300, 200}) reply.add_records()->set_time(time);
  const PlayerProfile profile(reply);
  EXPECT_EQ(profile.records[0].time(), 300);
  EXPECT_EQ(profile.records[2].time(), 100);
}

// Leaves every other field of the reply at its protobuf default and visits each tab, to show that
// a page copes with missing data. The name holds a piece of markup that has to reach the text
// field unchanged.
TEST_F(Profile, EveryPageDoesWithAPlayerOfWhomOnlyTheNameIsKnown) {
  Protocol::response1608 reply;
  reply.set_userid(10388);
  reply.set_nickname("Orla <b>Finch");
  PlayerModel& player = Singleton<PlayerModel>::Ref();
  player.ProfileData = std::make_shared<PlayerProfile>(reply);
  // Starts recording before the page is built, so that errors logged while it opens are caught
  // along with those from the tabs.
  engine::LogRecorder log;
  Singleton<PlayerController>::Ref().ShowProfileMainLayer(player.ProfileData);
  Step(3);
  EXPECT_EQ(Find("NameTxt")->Get<engine::Text>()->text, "Orla <b>Finch");
  EXPECT_TRUE(Find("BtnFollow")->Active());
  for (UITabEntry* tab : Find("UITabGroup")->GetAllBelow<UITabEntry>()) {
    tab->Tab->OnClick();
    Step(2);
  }
  for (const engine::LogRecorder::Line& line : log.Lines())
    EXPECT_LT(line.level, engine::LogLevel::Error) << line.text;
}

// Leaves the page on the battle records, saves its state, closes it and shows it again from the
// same intent. The information page must be there afterwards, so the tab chosen earlier does not
// carry over.
TEST_F(Profile, OpensOnItsFirstPageAfterAReplay) {
  PlayerModel& player = Singleton<PlayerModel>::Ref();
  player.ProfileData = std::make_shared<PlayerProfile>(Protocol::response1608());
  Singleton<PlayerController>::Ref().ShowProfileMainLayer(player.ProfileData);
  Step(3);
  Find("UITabGroup")->GetAllBelow<UITabEntry>()[UIMainProfilerDialog::BattleRecord]->Tab->OnClick();
  Step(3);
  const IntentPtr screen = LayerManager::GetCurLayerIntent();
  // The state has to be saved while the layer still exists; after CloseLayer there would be no
  // layer to ask.
  LayerManager::GetLayer<BaseLayer>(screen->LayerType)->OnSaveInstanceState(*screen->NewOutState());
  LayerManager::CloseLayer();
  Step(3);
  BaseLayer* again = LayerManager::ShowLayer(screen);
  ASSERT_TRUE(again);
  Step(3);
  EXPECT_TRUE(again->Object().GetBelow<UIProfileInfoView>());
}

// Stacks a root screen, the shop and an alert under the profile, then probes the screen at 50 by
// 50 points, from 0.01 to 0.99 of its width and height. A point that hits nothing is fine; a hit
// on an object outside the profile adds that object's name to the string, so a failure tells which
// objects were reached.
TEST_F(Profile, NoTouchGoesThroughAScreenToWhatLiesHiddenBelow) {
  LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, LayerKind::RootScreen);
  LayerManager::ShowLayer(LayerType::ShopLayer, LayerKind::Screen);
  LayerManager::ShowLayer(LayerType::AlertDialogLayer, LayerKind::PopUp);
  PlayerModel& player = Singleton<PlayerModel>::Ref();
  player.ProfileData = std::make_shared<PlayerProfile>(Protocol::response1608());
  Singleton<PlayerController>::Ref().ShowProfileMainLayer(player.ProfileData);
  Step(30);
  const IntentPtr top = LayerManager::GetCurLayerIntent();
  EXPECT_TRUE(top->LayerType == LayerType::ProfileMainLayer);
  const engine::Object& screen = LayerManager::GetLayer<BaseLayer>(top->LayerType)->Object();
  const engine::Vec2 size = engine::ScreenSize();
  std::string through;
  for (float x = 0.01f; x < 1; x += 0.02f)
    for (float y = 0.01f; y < 1; y += 0.02f)
      if (const engine::Graphic* hit = engine::EventSystem::HitTest(size * engine::Vec2(x, y));
          hit && !hit->Object().IsChildOf(screen))
        through += hit->Object().Name() + " ";
  EXPECT_EQ(through, "");
}

// Drives the rename dialog once per call of Try, which returns the message and leaves the state of
// the input field in kept.
class Renaming : public Profile {
 protected:
  /// What the dialog says to this name; nothing when it is sent, or not worth it.
  std::string Try(const std::string& name, int renames) {
    Protocol::CoolDown counter;
    counter.set_what("changeName");
    counter.set_count(renames);
    PlayerModel& player = Singleton<PlayerModel>::Ref();
    player.UpdateCoolDown(counter);
    // The present name is set beside the counter because the dialog treats an unchanged name
    // differently from a new one.
    player.AccountInfo.nickname = "Maren";
    Singleton<PlayerController>::Ref().ShowReNameLayer("Maren");
    Step(2);
    Find("NameInputField")->Get<engine::InputField>()->SetText(name);
    Find("ConfirmNameBtn")->Get<engine::Button>()->OnClick();
    Step(2);
    const auto* toast = world.FindComponent<GameManaTips>();
    // The words are copied now, since the toast may be gone after the frames that follow.
    const std::string said = toast ? toast->text->text : "";
    kept = Find("NameInputField") ? Find("NameInputField")->Get<engine::InputField>()->text : "closed";
    LayerManager::Close(LayerType::UI_Profile_RenameLayer_Prefab);
    // Lets 180 frames pass so that the toast of this name has left the world; otherwise the next
    // call would find it and report the wrong message.
    Step(60 * 3);
    return said;
  }
  // What the field held after the last confirmation, or "closed" if the dialog had gone by then.
  std::string kept;
};

// Blanks are ignored and the dialog stays open. " Maren " is the present name once trimmed, so the
// dialog closes without a word. "Orla" fails for its count of 1, not for its letters. Seven
// Chinese characters pass and eight do not, so the limit lies between them. In "TheADMIN" the five
// offending letters are found in spite of the capitals and replaced by stars in the field, ready
// to be edited.
TEST_F(Renaming, SaysWhatIsWrongWithAName) {
  struct Case {
    const char* name;
    int renames;
    const char* says;  // key of a text
    const char* kept = nullptr;
  };
  for (const Case& row : {
           Case{"   ", -1, "", "   "},
           Case{" Maren ", -1, "", "closed"},
           Case{"Orla", 1, "profile_20"},
           Case{"Orla Finch", -1, "profile_11"},
           Case{"七个字的名字啊", -1, ""},
           Case{"八个字的名字啊呀", -1, "profile_10"},
           Case{"TheADMIN", -1, "profile_21", "The*****"},
       }) {
    SCOPED_TRACE(row.name);
    EXPECT_EQ(Try(row.name, row.renames), *row.says ? LanguageMgr::LanguageUI(row.says) : "");
    // Unless a row says otherwise, the field must still hold the name exactly as it was typed.
    EXPECT_EQ(kept, row.kept ? row.kept : row.name);
  }
}

class Following : public LoginFlow {
 protected:
  Following() {
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  }
  // The model outlives the fixture, so the last page's profile is dropped here and not left to a
  // later test.
  ~Following() override { Singleton<PlayerModel>::Ref().ProfileData = nullptr; }
  /// Opens the page of this player, taps twice on its button, and tells what it says then.
  std::string Follow(int user) {
    Protocol::response1608 reply;
    reply.set_userid(user);
    PlayerModel& player = Singleton<PlayerModel>::Ref();
    player.ProfileData = std::make_shared<PlayerProfile>(reply);
    Singleton<PlayerController>::Ref().ShowProfileMainLayer(player.ProfileData);
    Step(3);
    bool answered = false;
    // Listens before the tap, so that even an immediate answer is noticed.
    const MessageHandler hears =
        MessageCenter::AddMsgListener(kFollowAnswered, [&](engine::Args) { answered = true; });
    Find("BtnFollow")->Get<engine::Button>()->OnClick();
    EXPECT_TRUE(Until([&] { return answered; }));
    Step(3);
    // The second tap happens only if the first one led to a follow; for an unknown player this
    // button stays hidden.
    if (Find("BtnFollowing")->Active()) Find("BtnFollowing")->Get<engine::Button>()->OnClick();
    // No event tells that nothing will come, so the wait is counted in frames: the condition holds
    // at the eleventh look.
    int frames = 0;
    EXPECT_TRUE(Until([&] { return ++frames > 10; }));  // an answer to that would have come
    // The handler refers to a local variable and must be gone before this function returns.
    MessageCenter::RemoveMsgListener(kFollowAnswered, hears);
    const std::string says =
        Find("BtnFollow")->Active() ? "follow" : "following " + Find("TextFans")->Get<engine::Text>()->text;
    LayerManager::CloseLayer();
    Step(60);
    return says;
  }
};

// Nobody has the id 999999, so the answer leaves the button at "follow". For ben it changes to
// "following" with one fan, and the second tap takes neither away.
TEST_F(Following, IsDoneWhenTheServerSaysSo) {
  constexpr int kNobody = 999999;
  EXPECT_EQ(Follow(kNobody), "follow");
  // The temporary player lives until the whole expression is done, which covers the call of
  // Follow.
  EXPECT_EQ(Follow(sandbox::RawPlayer(servers, "ben").id), "following 1");
}

// Asking for one's own profile while its page lies under the shop updates the data and leaves the
// shop in front. Asking for ben must bring the profile page to the top, now with his name.
TEST_F(Following, SomebodyIsSeenThoughOnesOwnPageLiesBelow) {
  const sandbox::RawPlayer ben(servers, "ben");
  const auto look_at = [&](int user) {
    Singleton<PlayerController>::Ref().ShowProfile(user);
    // A reference to the model's pointer, not a copy of it, so the wait sees the profile that
    // replaces the old one.
    const auto& seen = Singleton<PlayerModel>::Ref().ProfileData;
    EXPECT_TRUE(Until([&] { return seen && seen->userId == user; }));
    Step(3);
  };
  const int me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
  look_at(me);
  LayerManager::ShowLayer(LayerType::ShopLayer, LayerKind::Screen);
  look_at(me);
  EXPECT_TRUE(Shows(LayerType::ShopLayer)) << "he only owns more now";
  look_at(ben.id);
  EXPECT_TRUE(Shows(LayerType::ProfileMainLayer));
  EXPECT_EQ(Find("NameTxt")->Get<engine::Text>()->text, "ben");
}

}  // namespace
}  // namespace Game
