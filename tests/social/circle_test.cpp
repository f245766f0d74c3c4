/*
 * Plays the circle's posts, replies, likes and challenges through a logged-in client, with ben as
 * another player on the same servers. Actions start in the controller, a row's click handlers or
 * ben's raw messages; the answers change MomentModel, and the rows follow it. Open waits for a
 * tab's first page, RowOf finds the row that shows a post, and Say fills in and submits the dialog
 * that is open. Since answers arrive later, the tests poll with Until before comparing. A table at
 * the end checks the parsing of watch codes without any client.
 */
#include <google/protobuf/any.pb.h>

#include <algorithm>
#include <ctime>
#include <set>
#include <string>

#include "battle/core/pvp_scene_model.h"
#include "engine/motion/particles.h"
#include "engine/ui/input_field.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "lobby/main_ui_controller.h"
#include "lobby/settings_controller.h"
#include "lobby/ui_settings_layer.h"
#include "model/people/moment_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "sandbox/people/posts.h"
#include "social/duel_item.h"
#include "social/friend_controller.h"
#include "social/post_dialogs.h"
#include "social/ui_circle_layer.h"
#include "social/watch_dialogs.h"
#include "tests/login/login_flow.h"
#include "tests/sandbox/raw_player.h"
#include "ui/parts/ui_tools.h"

namespace Game {
namespace {

using Tab = FriendController::CircleTab;
using Circle = MomentModel::CircleType;

/// What this thread has worked, in milliseconds: others may keep it waiting.
double Worked() {
  // The clock reports seconds and nanoseconds apart: 0 s and 1500000 ns become 1e-6 * 1500000 =
  // 1.5 milliseconds.
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return 1e3 * static_cast<double>(time.tv_sec) + 1e-6 * static_cast<double>(time.tv_nsec);
}

/// The whole client in its circle, and somebody else who reads it.
class TheCircle : public LoginFlow {
 protected:
  // The bundle is loaded before the layout that is built from it. The lobby then stays beneath the
  // circle and asks for posts by itself, which is why some tests send one more request and wait
  // for it before they compare.
  TheCircle() {
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
    Singleton<MainUIController>::Ref().ShowMainUILayout();
    ben = std::make_unique<sandbox::RawPlayer>(servers, "ben");
    ben->Get<Protocol::response1002>(1002);
  }
  static int Me() { return Singleton<PlayerModel>::Ref().AccountInfo.userId; }
  // This is the model's live list, not a copy: counts and entries change under the reference
  // whenever the client takes in an answer.
  static MomentModel::Moments& Posts(Circle circle) { return *Singleton<MomentModel>::Ref().Get(circle); }
  // A PageIndex of 0 tells that the first page has been read. The step afterwards lets the list
  // build its rows, without which RowOf would find nothing.
  void Open(Tab tab, Circle circle) {
    FriendController::ShowCircleLayer(tab);
    EXPECT_TRUE(Until([&] { return Posts(circle).PageIndex == 0; }));
    Step();
  }
  static engine::Object& CircleScreen() {
    return LayerManager::GetLayer<UICircleLayer>(LayerType::CircleLayer)->Object();
  }
  // Hidden rows are skipped because the list uses rows again and they may still hold an old post.
  // The result names a row, not a post: after scrolling or a deletion it may show another one.
  // Null means that no visible row shows the post.
  template <class Row>
  Row* RowOf(const std::string& id) {
    for (Row* row : CircleScreen().GetAllBelow<Row>())
      if (row->Object().Active() && row->Moment() && row->Moment()->TweetId == id) return row;
    return nullptr;
  }
  // Matches the beginning of the object's name and takes the first hit. The fallback is static
  // because a reference is returned, and its words make a failed comparison easy to read.
  static const std::string& Words(const engine::Component& in, std::string_view name) {
    for (const engine::Text* text : in.Object().GetAllBelow<engine::Text>())
      if (text->Object().Name().starts_with(name)) return text->text;
    static const std::string nothing = "no such text";
    return nothing;
  }
  // Finds the dialog through the base class, so the same helper serves for posts, replies and
  // challenges. Editing ends before submitting, as it does for a player who leaves the field to
  // tap the button. The assertion leaves only Say, and the calling test goes on.
  void Say(const std::string& words) {
    engine::InputField* field = Find("ContentInputField")->Get<engine::InputField>();
    auto* dialog = field->Object().GetAbove<UIFriendGroupMomentBase>();
    ASSERT_TRUE(dialog);
    field->SetText(words);
    dialog->OnInputFieldEndEdit();
    dialog->OnSubmitClicked();
  }

  // Reports ben as being in the Moments mode. The challenge tests send this before he offers or
  // takes up a duel.
  void BenReads() {
    Protocol::request1605 reads;
    reads.set_ty(static_cast<int>(Constant::EnumGameModelType::Moments));
    ben->Send(1605, reads);
  }

  FriendController& controller = Singleton<FriendController>::Ref();
  std::unique_ptr<sandbox::RawPlayer> ben;
};

// One post lives through everything, and each stage builds on the one before: its replies go from
// 0 to 1, 2, 1, 7, 8 and 9. A step that is moved or dropped shifts all later numbers.
TEST_F(TheCircle, APostIsReadLikedAnsweredAndTakenDown) {
  Open(Tab::Mine, Circle::Mine);
  EXPECT_TRUE(Find("Empty")->Active()) << "somebody invites the first words";
  LayerManager::ShowLayer(LayerType::FriendGroupPostMomentLayer, LayerKind::PopUpOnBlur);
  // Four lines are one more than a folded row shows. The size tag has to come back exactly as
  // typed, folded or not.
  const std::string said = "<size=400>One\ntwo\nthree\nfour";
  Say(said);
  EXPECT_TRUE(Until([&] { return Posts(Circle::Mine).Count() == 1 && Shows(LayerType::CircleLayer); }));
  const std::string id = (*Posts(Circle::Mine).Get(0))->TweetId;
  // A post of the player's own appears among his friends' posts as well; the deletion at the end
  // must clear both lists.
  EXPECT_EQ(Posts(Circle::Friends).Count(), 1);
  auto* row = RowOf<UIFriendGroupMomentItem>(id);
  ASSERT_TRUE(row);
  EXPECT_EQ(Words(*row, "ContentTxt"), "<size=400>One\ntwo\nthree");
  const float height = row->Object().Size().y;
  row->OnMoreOrLessClicked();
  EXPECT_EQ(Words(*row, "ContentTxt"), said);
  EXPECT_GT(row->Object().Size().y, height);

  // The argument lets the search find inactive objects, too, as the sparks rest until somebody
  // likes the post.
  const auto* sparks = row->Object().GetBelow<engine::ParticleSystem>(true);
  ASSERT_TRUE(sparks);
  row->OnLikeButtonClicked();
  EXPECT_TRUE(Until([&] { return sparks->Object().Active() && Words(*row, "LikeNumTxt") == "1"; }));
  // Setting the post anew stands for the list handing the row out again: an effect that was still
  // playing must not carry over.
  row->SetMoment(row->Moment());
  EXPECT_FALSE(sparks->Object().Active()) << "a row that is used again";

  Protocol::request1939 like;
  like.set_userid(Me());
  like.set_tweetid(id);
  ben->Send(1939, like);
  Protocol::request1932 answer;
  answer.set_publisherid(Me());
  answer.set_tweetid(id);
  answer.set_content("Encore!");
  ben->Send(1932, answer);
  // Ben sent his like before his answer, so once the answer is there the likes can be read without
  // another wait.
  EXPECT_TRUE(Until([&] { return row->Moment()->Replys.size() == 1; }));
  EXPECT_EQ(Words(*row, "LikeNumTxt"), "2");
  row->OnMoreReplyClicked();
  auto* line = row->Object().GetBelow<UIFriendGroupMomentReplyItem>();
  ASSERT_TRUE(line);
  EXPECT_TRUE(Words(*line, "ContentTxt").ends_with("Encore!"));

  line->OnItemClicked();  // answers ben
  ASSERT_TRUE(Shows(LayerType::FriendGroupReplyMomentLayer));
  Say("Thank you!");
  EXPECT_TRUE(Until([&] { return row->Moment()->Replys.size() == 2 && Shows(LayerType::CircleLayer); }));
  // A reply opened from ben's line is addressed to him, not just to the post.
  EXPECT_EQ(row->Moment()->Replys[1].AtId, ben->id);
  const auto lines = [&] { return row->Object().GetAllBelow<UIFriendGroupMomentReplyItem>().size(); };
  controller.OnReq1937(id, row->Moment()->Replys[1].ReplyId, Me(), {}, Circle::Mine);
  EXPECT_TRUE(Until([&] { return lines() == 1; }));

  for (int i = 0; i < 6; ++i) ben->Send(1932, answer);
  EXPECT_TRUE(Until([&] { return row->Moment()->Replys.size() == 7; }));
  // Keeps the post while the row shows an empty one. Switching away and back folds the replies
  // again, so five of the seven are shown.
  const MomentModel::Moment post = row->Moment();
  row->SetMoment(std::make_shared<MomentModel::TweetModel>());
  row->SetMoment(post);
  EXPECT_EQ(lines(), 5u) << "the others wait for a tap";
  row->OnCommentClicked();
  Say("Bravo!");
  EXPECT_TRUE(Until([&] { return row->Moment()->Replys.size() == 8; }));
  EXPECT_EQ(lines(), 5u) << "his own words wait with them";
  row->OnMoreReplyClicked();
  EXPECT_EQ(lines(), 8u);
  // All eight replies are unfolded now, so a new one has nothing hidden before it and appears at
  // once as the ninth line.
  row->OnCommentClicked();
  Say("Encore!");
  EXPECT_TRUE(Until([&] { return lines() == 9; })) << "nothing waits before them";

  bool gone = false;
  row->OnRequestDeleteMoment(row->Moment(), [&] { gone = true; });
  EXPECT_TRUE(Until([&] { return gone; }));
  EXPECT_EQ(Posts(Circle::Mine).Count() + Posts(Circle::Friends).Count(), 0);
}

// The question "delete this?" must remember its post, not its row or position, because the list
// can move while the dialog is open.
TEST_F(TheCircle, ThePostGoesThatHeWasAskedAboutThoughOthersHaveGoneMeanwhile) {
  Open(Tab::Mine, Circle::Mine);
  for (const char* words : {"Keep me", "Take me down", "On top"})
    controller.OnReq1931(words, {}, Me(), "", 0);
  const auto& posts = Posts(Circle::Mine);
  ASSERT_TRUE(Until([&] { return posts.Count() == 3; }));
  Step();
  // The newest post comes first: "On top" is at 0, "Take me down" at 1 and "Keep me" at 2. The ids
  // are copied because the posts themselves are about to go.
  const std::string top = (*posts.Get(0))->TweetId, kept = (*posts.Get(2))->TweetId;
  auto* row = RowOf<UIFriendGroupMomentItem>((*posts.Get(1))->TweetId);
  ASSERT_TRUE(row);
  row->OnDeleteClicked();
  controller.OnReq1936(top, {}, Circle::Mine);
  ASSERT_TRUE(Until([&] { return posts.Count() == 2; }));
  // Gives the list time to refill its rows. The row whose deletion was asked for now shows "Keep
  // me", so a handler that looked at the row only on confirmation would delete the wrong post.
  Step(30);
  EXPECT_EQ(row->Moment()->TweetId, kept);
  Tap("OkBtn");
  ASSERT_TRUE(Until([&] { return posts.Count() == 1; }));
  EXPECT_EQ((*posts.Get(0))->TweetId, kept);
}

TEST_F(TheCircle, WhatHeHasReadStaysWhenAHintEndsBelowIt) {
  // Blocks until the page's callback has come; false means that there was no answer, not that the
  // page was empty.
  const auto read = [&](int page, Circle circle) {
    bool told = false;
    controller.OnReq1933(page, false, circle, [&] { told = true; });
    return Until([&] { return told; });
  };
  for (int i = 0; i < 15; ++i) controller.OnReq1931("Day " + std::to_string(i), {}, Me(), "", 0);
  // The alert opens first, so it lies beneath the circle. Closing it must not make the circle
  // start over from page 0, which would throw away the second page just read.
  UITools::ShowAlert("Hm");
  Open(Tab::WorldChannel, Circle::WorldChannel);
  ASSERT_TRUE(read(1, Circle::WorldChannel));
  LayerManager::Close(LayerType::AlertDialogLayer);
  ASSERT_TRUE(Shows(LayerType::CircleLayer));
  // Three steps of ten seconds leave time for an unwanted reload to be sent.
  Step(3, 10);
  ASSERT_TRUE(read(0, Circle::Mine));  // whatever the lobby has asked for has come by then
  EXPECT_EQ(Posts(Circle::WorldChannel).PageIndex, 1);
}

TEST_F(TheCircle, PagesGoOnWhereTheyWereWhateverIsPostedTakenDownAndLostMeanwhile) {
  controller.OnReq1902(ben->id, 2);
  for (int i = 0; i < 15; ++i) controller.OnReq1931("Day " + std::to_string(i), {}, Me(), "", 0);
  EXPECT_TRUE(Until([&] { return Posts(Circle::Mine).Count() == 15; }));
  const auto& posts = Posts(Circle::Friends);
  const auto read = [&](int page) {
    bool told = false;
    controller.OnReq1933(page, false, Circle::Friends, [&] { told = true; });
    return Until([&] { return told; });
  };
  ASSERT_TRUE(read(0));
  // One id is on the page already read, the other on a page still to come. Deleting both and
  // adding posts on top shifts the page borders in both directions.
  const std::string first = (*posts.Get(0))->TweetId, last = (*Posts(Circle::Mine).list.back()).TweetId;
  ASSERT_EQ(posts.GetMomentListIndex(last), -1) << "it is on a later page";
  for (const std::string& id : {first, last}) controller.OnReq1936(id, {}, Circle::Mine);
  controller.OnReq1931("One more", {}, Me(), "", 0);
  Protocol::request1931 others;
  others.set_tweet("Me too!");
  ben->Send(1931, others);
  ben->Get<Protocol::response1934>(1934);
  EXPECT_TRUE(Until([&] { return Posts(Circle::Mine).Count() == 14; }));
  // Only the player's own connection is closed; ben's stays up. Paging has to go on across the new
  // login.
  servers.loop.Do([&] { servers.game.Find(Me())->Close(); });
  ASSERT_TRUE(UntilTold("back "));

  // The bound of 99 ends the loop if the pages never run out, and the check below then reports it.
  for (int page = 1; posts.HasMoreData() && page < 99; ++page) ASSERT_TRUE(read(page));
  EXPECT_FALSE(posts.HasMoreData());
  std::set<std::string> shown;
  int mine = 0;
  for (const MomentModel::Moment& post : posts.list) {
    EXPECT_TRUE(shown.insert(post->TweetId).second) << post->TweetId << " comes twice";
    mine += post->PublisherId == Me();
  }
  // Fifteen posts, less two deleted, plus one more. Ben's post is left out of the count and
  // checked only for not appearing twice.
  EXPECT_EQ(mine, 14);
}

TEST_F(TheCircle, WhatHeLikedAsHisLineBrokeMayBeLikedAgain) {
  controller.OnReq1931("Encore!", {}, Me(), "", 0);
  ASSERT_TRUE(Until([&] { return Posts(Circle::Mine).Count() == 1; }));
  const std::string id = Posts(Circle::Mine).list.at(0)->TweetId;
  // The like is stored and the line closed in one change, so the client cannot hear of the like
  // before it is cut off.
  Change([&](sandbox::Change& change) {
    sandbox::FindPost(change, Me(), id)->mutable_tweet()->add_likes(Me());
    change.servers.game.Find(Me())->Close();
  });
  ASSERT_TRUE(UntilTold("back "));
  bool heard = false;
  // The server already holds this like, yet the repeated request must still call back.
  controller.OnReq1939(Me(), id, {}, Circle::Mine, [&] { heard = true; });
  EXPECT_TRUE(Until([&] { return heard; })) << "others applaud, too, so their number tells nothing";
}

TEST_F(TheCircle, APostIsNewUntilItIsOnThePageThatHeReads) {
  // Adds each person's account to the saved follows, so that Friends has many authors and
  // somebody's next words are never far off.
  Change([](sandbox::Change& change) {
    for (const sandbox::Accounts::Account* one : change.servers.accounts.All())
      if (const int id = one->player->actinfo().userid(); sandbox::Accounts::IsPerson(id))
        (*change.saved.mutable_follows())[id].set_since(1);
  });
  const MomentModel::Moments& posts = Posts(Circle::Friends);
  const auto read = [&](int page, Circle circle) {
    bool told = false;
    controller.OnReq1933(page, false, circle, [&] { told = true; });
    return Until([&] { return told; });
  };
  // Looks for the smallest number of seconds after which the latest words differ and moves the
  // clock by just that: if they first change 7 seconds from now, it advances 7. Then it reads the
  // page, and after it a page of another circle as a barrier.
  const auto read_once_somebody_writes = [&](int page) {
    servers.loop.Do([&] {
      int seconds = 1;
      while (sandbox::LatestWords(servers.clock.Now() + seconds) == sandbox::LatestWords(servers.clock.Now()))
        ++seconds;
      servers.clock.Advance(seconds);
    });
    return read(page, Circle::Friends) &&
           read(0, Circle::Mine);  // whatever follows the first has come by then
  };
  ASSERT_TRUE(read(0, Circle::Friends));
  const int before = posts.Total();
  ASSERT_TRUE(read_once_somebody_writes(0));
  EXPECT_GT(posts.Total(), before);
  EXPECT_EQ(posts.NewMsgNum, 0);
  // The new post belongs on page 0, but page 1 is read, so it stays counted as new. Above, page 0
  // itself was read and nothing remained.
  ASSERT_TRUE(read_once_somebody_writes(1));
  EXPECT_EQ(posts.NewMsgNum, 1);
}

TEST_F(TheCircle, ADeletedReplyUnderSomebodysPostIsGoneAndTheOthersKeepTheirWords) {
  controller.OnReq1902(ben->id, 2);
  // Waits until ben has been told, so that the follow is in force before he posts; his post would
  // otherwise not be announced.
  ben->Get<Protocol::response1910>(1910);
  Open(Tab::Friends, Circle::Friends);
  Protocol::request1931 post;
  post.set_tweet("Who was there?");
  ben->Send(1931, post);
  EXPECT_TRUE(Until([&] { return Posts(Circle::Friends).NewMsgNum == 1; }));
  CircleScreen().GetBelow<UITabGroup>()->Selected()->Tab->OnClick();  // the open one reads its news
  EXPECT_TRUE(Until([&] { return Posts(Circle::Friends).Count() == 1; }));
  Step();
  const std::string id = (*Posts(Circle::Friends).Get(0))->TweetId;
  auto* row = RowOf<UIFriendGroupMomentItem>(id);
  ASSERT_TRUE(row);
  const auto replies = [&] { return row->Moment()->Replys.size(); };
  for (const char* words : {"I was!", "Me too!"}) {
    const size_t before = replies();
    row->OnCommentClicked();
    Say(words);
    // The dialog must be gone before the next round, or Say could type into the old one.
    EXPECT_TRUE(Until([&] { return replies() > before && Shows(LayerType::CircleLayer); }));
  }
  // The third argument is the author of the post, ben, although the reply is the player's own.
  controller.OnReq1937(id, row->Moment()->Replys[0].ReplyId, ben->id, {}, Circle::Friends);
  EXPECT_TRUE(Until([&] { return replies() == 1; })) << "no \"more replies\"";
  const auto lines = row->Object().GetAllBelow<UIFriendGroupMomentReplyItem>();
  ASSERT_EQ(lines.size(), 1u);
  EXPECT_TRUE(Words(*lines[0], "ContentTxt").ends_with("Me too!")) << Words(*lines[0], "ContentTxt");
}

TEST_F(TheCircle, WhoAnswersSomebodyOfTheHouseReadsHisOwnWords) {
  Open(Tab::WorldChannel, Circle::WorldChannel);
  const auto& posts = Posts(Circle::WorldChannel).list;
  // The channel mixes several kinds of posts, so the first with plain text is picked. It has to be
  // near the top, since only posts in view have a row.
  const auto newest = std::ranges::find(posts, MomentModel::TweetType::Text,
                                        [](const MomentModel::Moment& post) { return post->Type; });
  ASSERT_NE(newest, posts.end());
  auto* row = RowOf<UIFriendGroupMomentItem>((*newest)->TweetId);
  ASSERT_TRUE(row);
  servers.loop.Do([&] { servers.clock.Advance(30); });  // others read it, too
  row->OnCommentClicked();
  Say("So do I!");
  EXPECT_TRUE(Until([&] {
    // Looks through all lines instead of counting them, since others may have replied while the
    // clock moved on.
    return std::ranges::any_of(row->Object().GetAllBelow<UIFriendGroupMomentReplyItem>(),
                               [](auto* line) { return Words(*line, "ContentTxt").ends_with("So do I!"); });
  }));
}

// The player has a challenge of his own waiting while he accepts ben's, and it must still be known
// once the battle has begun.
TEST_F(TheCircle, AChallengeInTheFeedIsTakenUpFoughtAndSeenAgain) {
  Open(Tab::WorldChannel, Circle::WorldChannel);
  BenReads();
  Protocol::request1950 offer;
  offer.set_status(1);
  offer.set_battetype(3);
  offer.set_content("Who dares?");
  ben->Send(1950, offer);
  const std::string id = ben->Get<Protocol::response1950>(1950).tweetid();
  const auto& mine = Singleton<MomentModel>::Ref().FightingOneDuel;
  // Has to be set first: OnReq1950 is given only the status and the words, and the kind of battle
  // comes from this field.
  controller.chooseBattleType = static_cast<int>(PVP::BattleType::UnlimitVs);
  controller.OnReq1950(1, "Or I dare you");
  ASSERT_TRUE(Until([&] { return mine.TimeTicks > 0; }));
  const std::string waiting = mine.Id;
  // Ben's offer was made after the tab had been opened, so the page is read again to bring it into
  // the list.
  controller.OnReq1933(0, false, Circle::WorldChannel);
  EXPECT_TRUE(Until([&] { return RowOf<UIFriendGroupFightItem>(id) != nullptr; }));
  RowOf<UIFriendGroupFightItem>(id)->OnAcceptButtonClicked();
  EXPECT_EQ(ben->Get<Protocol::response1952>(1952).tweetid(), id);
  EXPECT_FALSE(ben->Get<Protocol::response1111>(1111).battleid().empty());
  EXPECT_TRUE(Until([&] { return Battle().battleID != ""; }));
  EXPECT_TRUE(Until([&] { return mine.TimeTicks > 0 && mine.Id == waiting; })) << "a second one is refused";
}

// The player never opens the world channel here; sending the challenge must be enough for others
// to take it up.
TEST_F(TheCircle, WhoSendsAChallengeFromAnyTabCanBeMet) {
  Open(Tab::Official, Circle::Official);
  controller.chooseBattleType = static_cast<int>(PVP::BattleType::ArenaVs);
  FriendController::ShowInviteFightDialog(std::make_shared<Protocol::FightingADuel>());
  Step();
  Say("Who dares?");
  const auto& duel = Singleton<MomentModel>::Ref().FightingOneDuel;
  // Waits for both the confirmed challenge and the closed dialog, because the id is needed for
  // ben's request.
  ASSERT_TRUE(
      Until([&] { return duel.TimeTicks > 0 && !LayerManager::IsOpen(LayerType::FriendGroupInviteFight); }));
  BenReads();
  Protocol::request1951 takes;
  takes.set_publisherid(Me());
  takes.set_tweetid(duel.Id);
  ben->Send(1951, takes);
  int errcode = 0;
  ben->Get<Protocol::response1951>(1951, &errcode);
  EXPECT_EQ(errcode, 0) << "he seems to be still writing";
}

TEST_F(TheCircle, AChallengeIsKnownAgainAfterALostConnection) {
  MomentModel::FightingADuelData& duel = Singleton<MomentModel>::Ref().FightingOneDuel;
  controller.chooseBattleType = static_cast<int>(PVP::BattleType::ArenaVs);
  controller.OnReq1950(1, "Who dares?");
  ASSERT_TRUE(Until([&] { return duel.TimeTicks > 0; }));
  // Copied before the model is cleared, so that the challenge brought back by the new connection
  // can be compared with it.
  const std::string id = duel.Id;
  duel.Clear();  // as if the reply had been lost, too
  servers.loop.Do([&] { servers.game.CloseAll(); });
  EXPECT_TRUE(UntilLater([&] { return duel.TimeTicks > 0; })) << "a second one would be refused";
  EXPECT_EQ(duel.Id, id);
}

TEST_F(TheCircle, SpeaksTheLanguageThatWasChosenOverALostLine) {
  // Gives the words of the first post in the channel, or nothing while none is loaded.
  const auto first = [] {
    const auto posts = Singleton<MomentModel>::Ref().Match<MomentModel::TweetModel>(Circle::WorldChannel, 1);
    return posts.empty() || !posts[0] ? "" : posts[0]->Content;
  };
  ASSERT_TRUE(Until([&] { return first() != ""; }));
  const std::string before = first();
  LayerManager::ShowLayer(LayerType::UI_SettingsLayer_Prefab, LayerKind::PopUpTapOutside,
                          Bundle().Put(UISettingsLayer::kIsFight, false));
  Step();
  // The next request for posts is answered with a closed connection. It is set up before the
  // language changes, so the reload that the change causes is the one that gets lost.
  servers.game.Spoil(1933, sandbox::Fault::Close);
  const double asked = engine::World::Get().Time.real_now;
  // Picks whichever language is not in use, so the test does not depend on the one it starts with.
  const bool is_english = Singleton<LanguageMgr>::Ref().GetLanguage() == "English";
  Singleton<SettingsController>::Ref().SetLang(is_english ? "Chinese" : "English");
  EXPECT_TRUE(UntilLater([&] { return first() != before; })) << before;
  EXPECT_LT(engine::World::Get().Time.real_now - asked, 60) << "only when the lobby asked by itself";
}

// A challenge of this kind does not go straight into a battle when accepted; it opens another
// screen first.
TEST_F(TheCircle, ADraftInTheFeedOpensForWhoTakesItUp) {
  Open(Tab::WorldChannel, Circle::WorldChannel);
  BenReads();
  Protocol::request1950 offer;
  offer.set_status(1);
  offer.set_battetype(static_cast<int>(PVP::BattleType::ArenaVs));
  offer.set_content("One pool, two thieves.");
  ben->Send(1950, offer);
  const std::string id = ben->Get<Protocol::response1950>(1950).tweetid();
  controller.OnReq1933(0, false, Circle::WorldChannel);
  EXPECT_TRUE(Until([&] { return RowOf<UIFriendGroupFightItem>(id) != nullptr; }));
  RowOf<UIFriendGroupFightItem>(id)->OnAcceptButtonClicked();
  EXPECT_TRUE(Until([] { return LayerManager::IsOpen(LayerType::UI_Lobby_Peak_MainLayer_Prefab); }));
}

TEST_F(TheCircle, AnswersComeInPages) {
  Open(Tab::Mine, Circle::Mine);
  // The row is built straight from its prefab and filled by hand, so no server is needed for a
  // hundred replies.
  auto* row = UITools::LoadPrefab(LoadConfigMgr::GetResourceCode("UI_Moment_Item"), &CircleScreen())
                  ->Get<UIFriendGroupMomentItem>();
  auto post = std::make_shared<MomentModel::TweetModel>();
  post->Replys.resize(100);
  row->SetMoment(post);
  // Each tap unfolds more than the last: 5 + 25 = 30, 30 + 50 = 80, and then the remaining 20.
  for (const size_t shown : {5u, 30u, 80u, 100u}) {
    EXPECT_EQ(row->Object().GetAllBelow<UIFriendGroupMomentReplyItem>().size(), shown);
    row->OnMoreReplyClicked();
  }
}

TEST_F(TheCircle, APostAboutABattleThatIsMissingTakesNoTaps) {
  Open(Tab::Mine, Circle::Mine);
  auto* row = UITools::LoadPrefab(LoadConfigMgr::GetResourceCode("UI_Moment_Fight_Item"), &CircleScreen())
                  ->Get<UIFriendGroupFightItem>();
  // A default model describes no battle, so the row has nothing to comment on and must not open
  // the reply dialog.
  row->SetMoment(std::make_shared<MomentModel::FightModel>());
  row->OnCommentClicked();
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::FriendGroupReplyMomentLayer));
}

TEST_F(TheCircle, AThousandPostsScrollInRowsThatAreUsedAgain) {
  Open(Tab::WorldChannel, Circle::WorldChannel);
  constexpr int kPosts = 1000, kPage = 10;
  // A hundred pages of ten go straight into the model, past the servers. The list hears of them
  // once, after the loop, and not page by page.
  for (int page = 0; page < kPosts / kPage; ++page) {
    MomentModel::Payloads posts;
    for (int i = 0; i < kPage; ++i) {
      Protocol::Tweet post;
      post.set_tweetid(std::to_string(page * kPage + i));
      post.set_publisherid(90001 + i);
      post.set_nickname("Somebody");
      post.set_avatar("101_200");
      // The tenth post of a page gets nine lines and nine replies, the first none, so the rows
      // differ widely in height and the list cannot rely on a common one.
      for (int line = 0; line < i; ++line) {
        post.set_content(post.content() + "Another line of a post that is long, and then a little longer.\n");
        Protocol::Reply& reply = *post.add_replys();
        reply.set_replyid(post.tweetid() + "_" + std::to_string(line));
        reply.set_reviewerid(90001 + line);
        reply.set_nickname("Someone else");
        reply.set_reviewercontent("Well said!");
      }
      posts.Add()->PackFrom(post);
    }
    Singleton<MomentModel>::Ref().Parse(page, kPosts, posts, Circle::WorldChannel);
  }
  MessageCenter::DispatchMessage(kMomentsRefreshed, Circle::WorldChannel);
  auto* list = CircleScreen().GetBelow<engine::ListView>();
  std::vector<double> frames;
  for (int i = 0; i < 400; ++i) {
    const double begun = Worked();
    // Scrolls 60 units a frame, to 399 * 60 = 23940 at the end, so new posts keep coming into view
    // while the time is measured.
    list->SetOffset({0, 60.f * static_cast<float>(i)});
    Step();
    frames.push_back(Worked() - begun);
  }
  const float place = list->Offset().y;
  // News about posts may rebuild rows, but the reader must stay where he is, to within one unit.
  const auto moved = [&](const char* what) {
    Step(3);
    EXPECT_NEAR(list->Offset().y, place, 1) << what;
  };
  moved("alone");
  MessageCenter::DispatchMessage(kMomentChanged, *Posts(Circle::WorldChannel).Get(list->FirstShownIndex()));
  moved("a post has changed");
  MessageCenter::DispatchMessage(kMomentsRefreshed, Circle::WorldChannel);
  moved("the list has been read again");
  std::ranges::sort(frames);
  // The median of the 400 frames is compared, so that a few slow ones, such as the first, do not
  // decide the result.
  EXPECT_LT(frames[frames.size() / 2], 8) << "milliseconds";
  EXPECT_GT(list->FirstShownIndex(), 40);
  // Hidden rows are counted, too: fewer than twelve in all have to serve a thousand posts.
  EXPECT_LT(list->Object().GetAllBelow<UIFriendGroupMomentItem>(true).size(), 12u);
}

// The name becomes part of the test's name, so it may hold only letters, digits and underscores.
// The ids default to 0, which is what a text without them must give.
struct CodeCase {
  const char *name, *text;
  bool is_code;
  int user = 0, other = 0;
};
class WatchCodes : public testing::TestWithParam<CodeCase> {};
// The copied text is trimmed before it is parsed. The ids are compared even where parsing fails,
// so a refused text must not leave half a result behind.
TEST_P(WatchCodes, AreFoundInWhatWasCopied) {
  UIWatchVideoLayer::Code code;
  const CodeCase& row = GetParam();
  EXPECT_EQ(UIWatchVideoLayer::Parse(UIWatchVideoLayer::TrimAdditionalInformation(row.text), code),
            row.is_code);
  EXPECT_EQ(code.userId, row.user);
  EXPECT_EQ(code.vsUserId, row.other);
}
// The texts cover remark lines that begin with #, three kinds of line ends, and blanks around the
// code. Being a code and naming a user are separate matters: "half_a_number" is accepted, yet both
// its ids are 0.
INSTANTIATE_TEST_SUITE_P(
    Texts, WatchCodes,
    testing::Values(CodeCase{"below_remarks", "#Anna invites you\r\n#to the show\nMTI6YWJjOjM0", true, 12,
                             34},
                    CodeCase{"on_an_old_machine", "#Anna invites you\rMTI6YWJj\r", true, 12, 0},
                    CodeCase{"among_blanks", " \n MTI6YWJj ", true, 12, 0},
                    CodeCase{"half_a_number", "MTJ4OmFiYzozNHg=", true, 0, 0},
                    CodeCase{"without_rival", "MTI6YWJj", true, 12, 0}, CodeCase{"no_battle", "MTI=", false},
                    CodeCase{"cut", "MTI6Y", false}, CodeCase{"not_plain", "MTI6/////w==", false},
                    CodeCase{"nothing", "", false}),
    [](const auto& row) { return std::string(row.param.name); });

}  // namespace
}  // namespace Game
