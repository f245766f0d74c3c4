/*
 * Checks what a player's name label, avatar and escaped name show, given what the client knows of
 * the player. The fixture fills the models from a login reply built by hand and adds two records
 * to the shared name model. The tests take labels from the factory and read their marks, send an
 * answer through the message centre, or release labels to see them reused. The models are
 * singletons, so the destructor fills them with an empty reply and clears the tables.
 */
#include "ui/tiles/player_name.h"

#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/text/text_tags.h"
#include "foundation/message_center.h"
#include "model/player/player_name_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "tests/ui/stage.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/player_avatar.h"

namespace Game {
namespace {

// The login reply names kMe as the player and kFriend as followed; kTold is known from a saved
// record alone, and kStranger from nothing until an answer arrives.
constexpr int kMe = 10001, kFriend = 10002, kTold = 10003, kStranger = 10004;

class PlayerViews : public GameStage {
 protected:
  PlayerViews() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    Login(true);
    Singleton<PlayerNameModel>::Ref().SavePlayerNameData({"Told", kTold, true, true});
    Singleton<PlayerNameModel>::Ref().SavePlayerNameData({"Friend", kFriend, true, false});
  }
  ~PlayerViews() override {
    FillModels(Empty());
    Singleton<CfgMgr>::Ref().Clear();
  }
  static Protocol::response1002 Empty() {
    Protocol::response1002 reply;
    reply.mutable_pyr()->mutable_active();
    return reply;
  }
  static void Login(bool paid) {
    Protocol::response1002 reply = Empty();
    reply.mutable_pyr()->mutable_actinfo()->set_userid(kMe);
    reply.mutable_pyr()->mutable_active()->set_pstate(paid);
    Protocol::Friend& one = *reply.mutable_pyr()->add_friends();
    one.set_friendid(kFriend);
    one.set_attention(true);
    FillModels(reply);
  }
  engine::Object* Root() {
    engine::Object& root = engine::Object::Create("Root", LayerManager::GetInstance().GetRootCanvas());
    root.MakeRect();
    return &root;
  }
  /// The marks that show, of war order, followed and official.
  static std::string Marks(const PlayerNameFactory::Holder& holder) {
    std::string marks;
    // The first letters B, F and O differ, so the result names the marks in this fixed order, as
    // BF for a followed player with the war order.
    for (const char* mark : {"BattlePassFlag", "FriendAttentionFlag", "OfficialFlag"})
      if (holder->PlayName()->Object().Find(mark)->ActiveSelf()) marks += mark[0];
    return marks;
  }
  PlayerNameFactory::Holder Show(int id) {
    PlayerNameFactory::Holder holder;
    PlayerNameFactory::OnCreatePlayerName(holder, Root(), "Maren", id, 18, "#241a26");
    return holder;
  }
};

TEST_F(PlayerViews, MarksFollowFromWhatIsKnown) {
  struct Case {
    int id;
    const char* marks;
  };
  for (const Case& row : {Case{kMe, "B"}, Case{kFriend, "F"}, Case{kTold, "BF"}, Case{kStranger, ""}})
    EXPECT_EQ(Marks(Show(row.id)), row.marks) << row.id;
  // With the records cleared and the paid flag off, nothing is left that could give kMe the B it
  // had above.
  Singleton<PlayerNameModel>::Ref().Clear();
  Login(false);
  EXPECT_EQ(Marks(Show(kMe)), "");
}

TEST_F(PlayerViews, TheServersAnswerReachesTheNamesOfThatPlayer) {
  const auto asked = Show(kStranger);
  const auto other = Show(kTold);
  const auto answer = [](int id) { MessageCenter::DispatchMessage(kPlayerNameTold, id, "Runa", true, 2); };
  answer(kStranger);
  EXPECT_EQ(Marks(asked), "BF");
  EXPECT_EQ(asked->PlayerNameData()->name, "Runa");
  EXPECT_EQ(other->PlayerNameData()->name, "Maren");
  // A label takes data for its own id alone: this record carries kTold, so the label of kStranger
  // keeps Runa.
  asked->SetPlayerNameData({"Wrong", kTold});
  EXPECT_EQ(asked->PlayerNameData()->name, "Runa");

  // A reset label no longer listens for its player, so the repeated answer must leave both marks
  // and name empty; joining them lets one comparison cover both.
  PlayerNameFactory::OnResetPlayerName(asked);
  answer(kStranger);
  EXPECT_EQ(Marks(asked) + asked->PlayerNameData()->name, "");
}

TEST_F(PlayerViews, MarksGrowWithTheName) {
  const auto holder = Show(kTold);
  Step(2);
  const engine::Object& name = holder->PlayName()->Object();
  EXPECT_NEAR(name.Find("BattlePassFlag")->Size().x, 21.76f, 1e-3f);
  const auto* followed = name.Find("FriendAttentionFlag")->Get<engine::LayoutElement>();
  EXPECT_NEAR(followed->preferred_width, 20.48f, 1e-3f);
  EXPECT_NEAR(followed->preferred_height, 17.92f, 1e-3f);
}

TEST_F(PlayerViews, HoldersAreUsedAgainTheLastOneFirst) {
  auto first = Show(kMe);
  auto second = Show(kMe);
  const PlayerNameBase* last = second.get();
  PlayerNameFactory::OnReleasePlayerName(first);
  PlayerNameFactory::OnReleasePlayerName(second);
  // The first release has emptied the holder, so this one must add nothing to the pool.
  PlayerNameFactory::OnReleasePlayerName(second);
  EXPECT_FALSE(second);
  EXPECT_EQ(Show(kMe).get(), last);
}

TEST_F(PlayerViews, AFullMemoryForgetsTheOldestNames) {
  PlayerNameModel names;
  names.maxCacheCount = 2;
  // With room for two, the last ids 4 and 5 stay; the second save of 1 must not keep it alive past
  // the newer ones.
  for (const int id : {1, 2, 1, 3, 4, 5}) names.SavePlayerNameData({"", id});
  for (const int id : {1, 2, 3}) EXPECT_FALSE(names.GetPlayerNameData(id)) << id;
  for (const int id : {4, 5}) EXPECT_TRUE(names.GetPlayerNameData(id)) << id;
}

TEST_F(PlayerViews, AnAvatarFromThePoolShowsNobody) {
  auto* avatar = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, Root());
  ASSERT_TRUE(avatar);
  const auto* icon = avatar->Object().Find("AvatarIcon")->Get<engine::Image>();
  const auto nobody = icon->sprite;
  int taps = 0;
  // Adds the id instead of counting, so one tap makes 100 and an unwanted second one would make
  // 200.
  avatar->SetClickAction([&](PlayerAvatar* tapped) { taps += tapped->avatarID; });
  avatar->Init(100, 0);
  EXPECT_NE(icon->sprite, nobody);
  Step();
  Tap("AvatarIcon");
  EXPECT_EQ(taps, 100);
  avatar->RemoveClick();
  Tap("AvatarIcon");
  avatar->DoRecycle();
  // The pool hands back the same object, so icon still points into it and can show that both
  // picture and click action were reset.
  ASSERT_EQ(UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, Root()), avatar);
  EXPECT_EQ(icon->sprite, nobody);
  Tap("AvatarIcon");
  EXPECT_EQ(taps, 100);
}

TEST(NamesInWords, AreShownAsTheyWereTyped) {
  const std::string words = "Stop following " + InWords("<size=90>Bo</size> & <b>") + "?";
  engine::TaggedText tagged;
  tagged.Read(std::u32string(words.begin(), words.end()), true);
  std::string shown;
  for (size_t i = 0; i < words.size(); ++i) {
    // Each byte became one character above, so i is the same place in both. Characters read as
    // tags are skipped, which leaves what a reader sees; ink 0 for the rest shows that the tags
    // typed into the name had no effect.
    if (tagged.inks[i] == engine::TaggedText::kTag) continue;
    shown += words[i];
    EXPECT_EQ(tagged.inks[i], 0);
  }
  EXPECT_EQ(shown, "Stop following <size=90>Bo</size> & <b>?");
}

}  // namespace
}  // namespace Game
