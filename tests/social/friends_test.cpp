/*
 * Tests the social side of the client: follows, challenges, password rooms, the lists of people
 * and praise after a battle. The client runs whole in its lobby, while ben and a few others send
 * bare protocol messages to the same sandbox server, so each test checks what one side's action
 * does to the other side's models, screens or messages. Most challenge tests first let the two
 * follow each other, then send 1911 to invite and 1912 to answer, and ben hears the outcome as a
 * status in 1913. Several tests cut the connection on purpose to see what survives a reconnect.
 * The last test needs no server and checks the sorting of FriendModel alone.
 */
#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "cards/lineup/team_lineup_controller.h"
#include "config/load_config_mgr.h"
#include "engine/services/settings.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "lobby/mail/mail_controller.h"
#include "lobby/main_ui_controller.h"
#include "model/battles/requests.h"
#include "model/people/friend_model.h"
#include "model/people/social_events.h"
#include "model/people/social_model.h"
#include "model/player/player_model.h"
#include "model/player/player_name_model.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Request/PwdMatchRequest.pb.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/PwdMatchResponse.pb.h"
#include "sandbox/state.pb.h"
#include "social/friend_battle_dialogs.h"
#include "social/friend_controller.h"
#include "social/person_cells.h"
#include "social/ui_social_layer.h"
#include "tests/login/login_flow.h"
#include "tests/receive.h"
#include "tests/sandbox/raw_player.h"
#include "ui/dialogs/toast.h"
#include "ui/tiles/player_name.h"

namespace Game {
namespace {

using Type = FriendModel::EnumFriendType;

/// The whole client in its lobby, and somebody who signs in after it.
class Friends : public LoginFlow {
 protected:
  // Ben signs in after the lobby is up, so the client learns of him from messages and not from its
  // own login.
  Friends() {
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
    Singleton<MainUIController>::Ref().ShowMainUILayout();
    ben = std::make_unique<sandbox::RawPlayer>(servers, "ben");
    ben->Get<Protocol::response1002>(1002);
  }
  static int Me() { return Singleton<PlayerModel>::Ref().AccountInfo.userId; }
  // Gives -1 while ben isn't in the friend list, 0 when he is a friend but away, and otherwise
  // what he is doing.
  int StatusOfBen() const {
    const FriendModel::Friend* one = friends.Find(Type::Friend, ben->id);
    return one ? one->status : -1;
  }
  // Works only after FollowEachOther, because the wait reads ben's status from the friend list and
  // would see -1 until it gives up.
  void BenDoes(Constant::EnumGameModelType what) {
    Protocol::request1605 report;
    report.set_ty(static_cast<int>(what));
    ben->Send(1605, report);
    EXPECT_TRUE(Until([&] { return StatusOfBen() == static_cast<int>(what); }));
  }
  // Both directions are needed before ben counts as a friend. The wait for a status above 0 covers
  // two things at once: he is in the list, and he is online. It may be called when the client
  // follows him already.
  void FollowEachOther() {
    controller.OnReq1902(ben->id, 2);
    Protocol::request1902 back;
    back.add_friendids(Me());
    ben->Send(1902, back);
    EXPECT_TRUE(Until([&] { return StatusOfBen() > 0; }));
  }
  // Serves 1911 and 1912, whose requests have the same three fields. The status depends on the
  // number: in 1911, 1 invites and 2 takes the invitation back; in 1912, 1 accepts and 2 refuses.
  // Nothing checks that Request and number belong together.
  template <class Request>
  void BenAnswers(int number, int status, int type = 3) {
    Request request;
    request.set_friendid(Me());
    request.set_status(status);
    request.set_battetype(type);
    ben->Send(number, request);
  }
  // Writes to the client's model only; the server knows nothing of this person.
  void Know(Type type, int id, int friends_of_his = 0) {
    FriendModel::Friend one;
    one.friendID = id;
    one.friendCount = friends_of_his;
    friends.AppendOne(type, one);
  }
  /// Every tip until none is left.
  std::vector<std::string> Reads() {
    // Looks at the tip again and again and notes its text when it is a different one from last
    // time. If the looks find nothing, A, A, B and nothing, the result is A and B. It ends only
    // after at least one tip has been read, so calling it where none comes fails the test.
    std::vector<std::string> read;
    engine::Ref<GameManaTips> last;
    const auto is_over = [&] {
      GameManaTips* tip = world.FindComponent<GameManaTips>();
      if (tip && tip != last.Get()) read.push_back(tip->text->text);
      last = tip;
      return !tip && !read.empty();
    };
    EXPECT_TRUE(UntilLater(is_over));
    return read;
  }
  // Refers to the label's own text, so a kept reference follows later changes. The named object
  // must exist.
  static const std::string& Words(std::string_view name) { return Find(name)->Get<engine::Text>()->text; }

  FriendModel& friends = Singleton<FriendModel>::Ref();
  FriendController& controller = Singleton<FriendController>::Ref();
  std::unique_ptr<sandbox::RawPlayer> ben;
};

TEST_F(Friends, WhoComesLaterIsAFriendAtOnceAndSeenInWhatHeDoes) {
  Know(Type::Recent, ben->id);  // they have met in a battle
  // Somebody met in a battle isn't a friend yet, so he doesn't count although he is online.
  EXPECT_EQ(friends.GetOnlineFriendNum(), 0);
  FollowEachOther();
  EXPECT_EQ(friends.GetOnlineFriendNum(), 1);
  BenDoes(Constant::EnumGameModelType::Shop);
  bool closed = false;
  // His status says that he is in the shop, so the challenge must stop there without running the
  // callback.
  controller.Challenge(ben->id, "ben", StatusOfBen(), [&] { closed = true; });
  EXPECT_FALSE(closed) << "nobody is called away from the till";

  BenAnswers<Protocol::request1911>(1911, 2);  // nothing to take back: harmless
  // Destroying the raw player ends his connection. He has to go offline in the model and yet
  // remain a friend.
  ben = nullptr;
  EXPECT_TRUE(Until([&] { return friends.GetOnlineFriendNum() == 0; }));
  EXPECT_EQ(friends.GetAllFriendNum(), 1);
  ben = std::make_unique<sandbox::RawPlayer>(servers, "ben");
  EXPECT_TRUE(Until([&] { return friends.GetOnlineFriendNum() == 1; })) << "he is back";
}

TEST_F(Friends, TheHeartBesideANameTellsWhetherThePlayerFollowsHim) {
  // Builds a new name each time. Comparing it with one made earlier checks both ways to a heart:
  // being told of a change, and starting from what the model knows.
  const auto show = [&] {
    engine::Object& root = engine::Object::Create("Root", LayerManager::GetInstance().GetRootCanvas());
    root.MakeRect();
    PlayerNameFactory::Holder name;
    PlayerNameFactory::OnCreatePlayerName(name, &root, "ben", ben->id, 18, "#241a26");
    return name;
  };
  const auto has_heart = [](const PlayerNameFactory::Holder& name) {
    return name->PlayerNameData()->attentionFlag;
  };
  const auto shown = show();
  // Waits until the data for ben's name are in the model, so that the follow below changes
  // something already known.
  ASSERT_TRUE(Until([&] { return Singleton<PlayerNameModel>::Ref().GetPlayerNameData(ben->id); }));
  controller.OnReq1902(ben->id, 2);
  EXPECT_TRUE(Until([&] { return has_heart(shown); }));
  EXPECT_TRUE(has_heart(show()));
  FollowEachOther();
  EXPECT_TRUE(has_heart(shown) && has_heart(show())) << "ben follows back";
  const auto plain = show();
  // This name is given its data by hand, with the flag left at its default. A later message about
  // ben's sign must not light a heart on it.
  plain->SetPlayerNameData({.name = "ben", .playerId = ben->id});  // as battles show him
  Protocol::request1606 words;
  words.set_sign("Break a leg");
  ben->Send(1606, words);
  EXPECT_TRUE(Until([&] { return friends.FindById(ben->id)->sign == words.sign(); }));
  EXPECT_FALSE(has_heart(plain)) << "that says nothing new of his name";
  // Ben still follows the player, which shows that the heart depends on the player's own follow
  // alone.
  controller.OnReq1903(ben->id);
  EXPECT_TRUE(Until([&] { return !has_heart(shown); }));
  EXPECT_FALSE(has_heart(show())) << "only ben follows";
}

TEST_F(Friends, AChallengeGoesItsWayAndEndsWhenTheOtherRefuses) {
  FollowEachOther();
  controller.chooseBattleType = 3;
  controller.ShowFriendSendFightDialog(ben->id, "ben");
  controller.OnReq1911(ben->id, 1);
  // A status of 1 tells ben that he is invited. Sending the challenge also starts a pause before
  // the next one.
  EXPECT_EQ(ben->Get<Protocol::response1913>(1913).status(), 1);
  EXPECT_GT(friends.SecondsToNextFight(), 25);

  BenAnswers<Protocol::request1912>(1912, 1);
  EXPECT_TRUE(Until([&] { return Shows(LayerType::TeamLineupChooseDialog); }));
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::FriendSendFightDialogLayer));
  controller.OnSelectedLineup(ben->id);
  EXPECT_TRUE(Until([&] { return Shows(LayerType::FriendLineupWaitDialogLayer); }));
  EXPECT_EQ(Words("TheirName"), "ben") << "not the player himself";

  // A refusal can still come after an acceptance, while the player waits for ben's lineup, and has
  // to end that waiting.
  BenAnswers<Protocol::request1912>(1912, 2);
  EXPECT_TRUE(Until([&] { return !Shows(LayerType::FriendLineupWaitDialogLayer); }));
  EXPECT_EQ(controller.chooseBattleType, 1) << "no later draft is taken for this one";
}

TEST_F(Friends, OthersSeeThatHeWaitsNoLongerAndWhatHeDoesAfterALostConnection) {
  using State = Constant::EnumGameModelType;
  // Asks the server what it believes the player is doing, which is what his friends are shown.
  // Without a session, as during a lost connection, the answer is None.
  const auto seen = [&] {
    return servers.loop.Do([&] {
      const sandbox::Session* session = servers.game.Find(Me());
      return session ? static_cast<State>(session->doing) : State::None;
    });
  };
  const auto sees = [&](State doing) { return UntilLater([&] { return seen() == doing; }); };
  FollowEachOther();
  ASSERT_TRUE(sees(State::StandardModeIdle));
  Singleton<MailController>::Ref().ShowMailLayer();  // a screen that doesn't say what he does there
  controller.ShowFriendSendFightDialog(ben->id, "ben");
  EXPECT_TRUE(sees(State::WaitBattle));
  LayerManager::Close(LayerType::FriendSendFightDialogLayer);
  EXPECT_TRUE(sees(State::StandardModeIdle));
  // Closed from the server's side, so the client has to reconnect by itself. The new session knows
  // nothing of the old one, and the client has to report its state again.
  servers.loop.Do([&] { servers.game.Find(Me())->Close(); });
  ASSERT_TRUE(UntilTold("back "));
  EXPECT_TRUE(sees(State::StandardModeIdle));
}

TEST_F(Friends, AChallengeThatDoesNotArriveIsNotWaitedFor) {
  FollowEachOther();
  controller.chooseBattleType = 3;
  bool heard = false;
  // Sends a challenge the way the dialogs do and says whether the waiting dialog is open right
  // afterwards. The handler keeps its own copy of arrived because the reply comes after the
  // callback has returned.
  const auto challenge = [&] {
    controller.SendChallenge(ben->id, "ben", [&](const ReplyAction& arrived) {
      controller.OnReq1911(ben->id, 1, [&heard, arrived](const Protocol::AddField& head) {
        arrived(head);
        heard = true;
      });
    });
    return LayerManager::IsOpen(LayerType::FriendSendFightDialogLayer);
  };
  const auto waits = [] { return LayerManager::IsOpen(LayerType::FriendSendFightDialogLayer); };
  // The server drops the connection over this request, so no reply arrives and the waiting dialog
  // has to close.
  servers.game.Spoil(1911, sandbox::Fault::Close);
  EXPECT_TRUE(challenge());
  EXPECT_TRUE(Until([] { return !Singleton<PBNetMgr>::Ref().IsConnected(); }));
  EXPECT_TRUE(UntilLater([&] { return !waits(); })) << "it was lost on its way";
  EXPECT_FALSE(challenge()) << "there is no line yet";
  // A challenge that never got through must not start the pause before the next one.
  EXPECT_EQ(friends.SecondsToNextFight(), 0) << "neither counts";

  ASSERT_TRUE(UntilTold("back "));
  // Clears the first "back ", so that the search for it further down can only find the next
  // reconnect.
  told.clear();
  EXPECT_TRUE(challenge());
  EXPECT_EQ(ben->Get<Protocol::response1913>(1913).status(), 1);
  // The reply has to be in before the connection is cut. From then on ben is known to have been
  // asked, and losing the line must not close the dialog as it did above.
  ASSERT_TRUE(Until([&] { return heard; }));
  servers.loop.Do([&] { servers.game.Find(Me())->Close(); });
  ASSERT_TRUE(UntilLater([&] { return told.find("back ") != told.npos; }));
  EXPECT_TRUE(waits()) << "he has been asked";
}

TEST_F(Friends, BackLeavesTheLineupOfAChallengeForBoth) {
  FollowEachOther();
  BenAnswers<Protocol::request1911>(1911, 1);
  EXPECT_TRUE(Until([&] { return Shows(LayerType::FriendReceiveFightDialogLayer); }));
  controller.OnReq1912(ben->id, 1);
  EXPECT_TRUE(Until([&] { return Shows(LayerType::TeamLineupChooseDialog); }));
  // Without this, ben's next 1913 could be one from before the player went back. Status 4 is what
  // leaving the lineup sends him.
  ben->Forget();
  LayerManager::GoBack();
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::TeamLineupChooseDialog));
  EXPECT_EQ(ben->Get<Protocol::response1913>(1913).status(), 4);
}

TEST_F(Friends, WhoeverAcceptsPlaysHisPartnerAndNoStranger) {
  const auto searches = [] { return LayerManager::IsOpen(LayerType::Ux_PVP_Match_Prefab); };
  // The invitation arrives once while the player only chooses his lineup and once while he is
  // already searching for a rival.
  for (const bool is_searching : {false, true}) {
    SCOPED_TRACE(is_searching);
    TeamLineupController::ShowTeamLineupChooseDialog(TeamLineupModel::TeamLineupChooseType::PreGroup, [] {
      SearchRival(NewArenaModel::MatchType::BeginMatch, PVP::BattleType::Standard);
    });
    Step(30);
    if (is_searching) Tap("BtnFight");
    // In the first round this holds at once; in the second it waits until the search has begun.
    ASSERT_TRUE(Until([&] { return searches() == is_searching; }));
    Protocol::request3102 invitation;  // a password has brought them together before
    invitation.set_targetuserid(Me());
    invitation.set_battletype(12);
    ben->Send(3102, invitation);
    ASSERT_TRUE(Until([&] { return Shows(LayerType::FriendReceiveFightDialogLayer); }));
    LayerManager::GetLayer<UIFriendReceiveFightDialogLayer>(LayerType::FriendReceiveFightDialogLayer)
        ->OnAcceptClicked();
    ASSERT_TRUE(Until([&] { return Shows(LayerType::TeamLineupChooseDialog); }));
    // Accepting must end the search, or he could be matched with a stranger while his partner
    // waits.
    EXPECT_FALSE(searches());
    Step(30);
    // The same button that would have started a search must now send the lineup to the partner.
    // The callback given to the first dialog must not run.
    Tap("BtnFight");
    ASSERT_TRUE(Until([&] { return Shows(LayerType::FriendLineupWaitDialogLayer); }));
    // Ends this round, so that the next one starts without a challenge in progress.
    BenAnswers<Protocol::request1912>(1912, 2);
    ASSERT_TRUE(Until([&] { return !Shows(LayerType::FriendLineupWaitDialogLayer); }));
  }
}

TEST_F(Friends, WhoeverWaitsForALineupReadsThatTimeRanOutWhoseverClockIsFirst) {
  constexpr int kTimeOver = 10;
  FollowEachOther();
  // Takes away the tips that the new friendship brings, since the check below expects exactly one
  // tip.
  Reads();  // that he does
  for (const bool is_his_own : {false, true}) {
    BenAnswers<Protocol::request1911>(1911, 1);
    EXPECT_TRUE(Until([&] { return Shows(LayerType::FriendReceiveFightDialogLayer); }));
    controller.OnReq1912(ben->id, 1);
    EXPECT_TRUE(Until([&] { return Shows(LayerType::TeamLineupChooseDialog); }));
    controller.OnSelectedLineup(ben->id);
    EXPECT_TRUE(Until([&] { return Shows(LayerType::FriendLineupWaitDialogLayer); }));
    ben->Forget();
    // Either the client's time runs out first, in 32 steps of 1, or the server's clock jumps by
    // 30. In both cases there must be one tip and not two, and ben must be told the same status.
    if (is_his_own)
      Step(32, 1);
    else
      servers.loop.Do([&] { servers.clock.Advance(30); });
    EXPECT_THAT(Reads(), testing::ElementsAre(LanguageMgr::LanguageUI("duel_time_over"))) << is_his_own;
    EXPECT_FALSE(LayerManager::IsOpen(LayerType::FriendLineupWaitDialogLayer));
    EXPECT_EQ(ben->Get<Protocol::response1913>(1913).status(), kTimeOver);
  }
}

TEST_F(Friends, WhoeverAcceptsTooLateReadsThatTheOtherOnePlays) {
  FollowEachOther();
  Reads();  // that he does
  servers.loop.Do([&] { servers.battle_times.pace = 0; });
  BenAnswers<Protocol::request1911>(1911, 1);
  EXPECT_TRUE(Until([&] { return Shows(LayerType::FriendReceiveFightDialogLayer); }));
  // Ben looks for a rival himself after inviting the player. Once his 1111 has arrived he is in a
  // battle, so accepting his invitation comes too late.
  Protocol::request1443 search;
  search.set_itype(1);
  search.set_battletype(5);
  ben->Send(1443, search);
  ben->Get<Protocol::response1111>(1111);
  controller.OnReq1912(ben->id, 1);
  EXPECT_THAT(Reads(), testing::ElementsAre(Format(LanguageMgr::LanguageUI("friend_54"), "ben")));
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::FriendReceiveFightDialogLayer));
}

TEST_F(Friends, ADraftWithAFriendOpensWhereverHeIsAndAgainAfterALostConnection) {
  constexpr int kDraft = 11;
  const auto drafts = [] { return LayerManager::IsOpen(LayerType::UI_Lobby_Peak_MainLayer_Prefab); };
  FollowEachOther();
  // Opens another screen first, so the invitation and the draft have to appear on top of something
  // other than the lobby.
  FriendController::ShowSocialLayer();
  BenAnswers<Protocol::request1911>(1911, 1, kDraft);
  EXPECT_TRUE(Until([&] { return Shows(LayerType::FriendReceiveFightDialogLayer); }));
  controller.OnReq1912(ben->id, 1);
  // For a draft, accepting gives ben status 7, and the draft opens only after he has answered with
  // 1914.
  EXPECT_EQ(ben->Get<Protocol::response1913>(1913).status(), 7);
  Protocol::request1914 chosen;
  chosen.set_friendid(Me());
  ben->Send(1914, chosen);
  ASSERT_TRUE(Until(drafts));

  // Closes the screen and sets back the chosen type, so that nothing in these two places says a
  // draft is going on. It has to come back from what the server says after the reconnect.
  LayerManager::Close(LayerType::UI_Lobby_Peak_MainLayer_Prefab);
  controller.chooseBattleType = 1;
  servers.loop.Do([&] { servers.game.Find(Me())->Close(); });
  EXPECT_TRUE(UntilLater(drafts)) << "it goes on";
}

TEST_F(Friends, BackLeavesTheQuestionWhetherToFollowARival) {
  // The question is asked only about somebody among the recent rivals, so he has to be known
  // first.
  Know(Type::Recent, 10777);
  FriendController::ShowBattleResultRequestFriendDialog(10777);
  Step(30);
  ASSERT_TRUE(Shows(LayerType::FriendBattleRequest));
  EXPECT_TRUE(LayerManager::GoBack());
  Step();
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::FriendBattleRequest));
}

TEST_F(Friends, ARivalIsOfferedAsAFriendWhereThereIsRoomAndWhoNeverWantsThatIsLeftAlone) {
  // Closes the question again if it opened, so that each call starts from the same state.
  const auto offers = [](int rival) {
    FriendController::ShowBattleResultRequestFriendDialog(rival);
    const bool is_open = LayerManager::IsOpen(LayerType::FriendBattleRequest);
    if (is_open) LayerManager::Close(LayerType::FriendBattleRequest);
    return is_open;
  };
  // Only kMet may be offered: kPopular has as many friends as one may have, kFriend is one
  // already, and kStranger isn't in any list.
  constexpr int kMet = 10777, kPopular = 10778, kFriend = 10779, kStranger = 10780;
  const int most = LoadConfigMgr::GetGlobalInt("friendMaxNumber");
  Know(Type::Recent, kMet);
  Know(Type::Recent, kPopular, most);
  Know(Type::Friend, kFriend);
  EXPECT_TRUE(offers(kMet));
  for (const int rival : {kPopular, kFriend, kStranger}) EXPECT_FALSE(offers(rival)) << rival;

  FriendController::ShowBattleResultRequestFriendDialog(kMet);
  Step(30);
  Tap("ToggleCheckBox");
  // Leaving the question with the box ticked is enough to store the choice; no button has to be
  // pressed.
  LayerManager::GoBack();
  EXPECT_FALSE(offers(kMet)) << "he has said so";
  // Takes the stored choice back. Otherwise the last check would pass because of it and say
  // nothing about the number of friends.
  engine::Settings::SetInt(FriendModel::NeverAskKey(), 0);

  // Fills the list up to the configured number. kFriend counts already, so with a limit of 5 the
  // ids 1 to 4 would be added.
  for (int id = 1; friends.GetAllFriendNum() < LoadConfigMgr::GetGlobalInt("friendRecommendation"); ++id)
    Know(Type::Friend, id);
  EXPECT_FALSE(offers(kMet)) << "he has friends enough";
}

TEST_F(Friends, TheTimeSinceSomebodyLeftIsToldInDaysOrInHoursAndMinutes) {
  constexpr int kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
  const auto now = static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
  const auto text = [](const char* key, auto... values) {
    return Format(LanguageMgr::LanguageUI(key), values...);
  };
  EXPECT_EQ(controller.MakeOfflineText(now - 5 * kHour - 20 * kMinute), text("friend_35", 5, 20));
  // A time in the future, as clocks that disagree may give, is shown as nothing and not as a
  // negative span.
  EXPECT_EQ(controller.MakeOfflineText(now + kHour), text("friend_35", 0, 0));
  EXPECT_EQ(controller.MakeOfflineText(now - 3 * kDay), text("friend_34", 3));
  // Long absences stop at 7 days and use a text of their own.
  EXPECT_EQ(controller.MakeOfflineText(now - 30 * kDay), text("friend_33", 7));
}

TEST_F(Friends, WhenBothAskAtOnceTheFirstInvitationWaitsForItsAnswer) {
  FollowEachOther();
  BenAnswers<Protocol::request1911>(1911, 1);
  // Lets the server deal with ben's invitation first, so that his is the earlier one although the
  // client hasn't shown it yet.
  ben->Settle();
  controller.ShowFriendSendFightDialog(ben->id, "ben");  // nothing has been heard of him yet
  controller.OnReq1911(ben->id, 1);
  EXPECT_TRUE(Until([&] { return Shows(LayerType::FriendReceiveFightDialogLayer); }));
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::FriendSendFightDialogLayer));
  // Sets up a partner from a password room, so that going back to matching has somewhere to go.
  // The invitation that is still unanswered must stay in front.
  controller.choosePwdFrind = FriendModel::Friend();
  controller.GoBackFriendMatching();  // what a server says to the slower one of two who know a password
  EXPECT_TRUE(Shows(LayerType::FriendReceiveFightDialogLayer));
  Step(30);
  Tap(engine::Vec2(958, 437));  // "I'm in"
  EXPECT_TRUE(Until([&] { return Shows(LayerType::TeamLineupChooseDialog); }));
}

TEST_F(Friends, NobodyIsMetByPasswordWithoutBeingNamed) {
  constexpr int kMet = 2;
  Protocol::response3101 reply;
  reply.set_result(kMet);
  reply.set_pwd(123456);
  // Starts without a partner, so that the check below can only fail because of the nameless reply.
  controller.choosePwdFrind.reset();
  Receive(3101, reply);
  EXPECT_FALSE(controller.choosePwdFrind);
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::FriendGroupMatching));
  // Calling mutable_player makes the field present. The same reply is now complete and opens the
  // room.
  reply.mutable_player()->set_friendid(ben->id);
  Receive(3101, reply);
  EXPECT_TRUE(Shows(LayerType::FriendGroupMatching));
}

TEST_F(Friends, WhoeverWasInvitedByAPartnerIsMetByTheirPasswordAgain) {
  constexpr int kMet = 2, kTakenBack = 2;
  const auto ben_enters = [&] {
    Protocol::request3101 enter;
    enter.set_op(1);
    enter.set_pwd(123456);
    ben->Send(3101, enter);
    return ben->Get<Protocol::response3101>(3101).result();
  };
  // The player enters the password first and waits; ben's entry with the same one brings them
  // together.
  controller.OnReq3101(1, 123456);
  ASSERT_TRUE(Until([&] { return Shows(LayerType::FriendGroupPasswordWaiting); }));
  EXPECT_EQ(ben_enters(), kMet);
  ASSERT_TRUE(Until([&] { return Shows(LayerType::FriendGroupMatching); }));

  Protocol::request3102 invitation;
  invitation.set_targetuserid(Me());
  invitation.set_battletype(12);
  // The password goes along with the invitation, so that the client can return to the same room if
  // nothing comes of it.
  invitation.set_pwd(123456);
  ben->Send(3102, invitation);
  ASSERT_TRUE(Until([&] { return Shows(LayerType::FriendReceiveFightDialogLayer); }));
  BenAnswers<Protocol::request1911>(1911, kTakenBack);
  ASSERT_TRUE(Until([&] { return Shows(LayerType::FriendGroupMatching); }));
  // The screen may be back before the server knows of it. Only when the server sees the player
  // searching again can ben's second entry meet him.
  EXPECT_TRUE(Until([&] {
    return servers.loop.Do([&] { return servers.game.Find(Me())->doing; }) ==
           static_cast<int>(Constant::EnumGameModelType::SearchMatching);
  }));
  EXPECT_EQ(ben_enters(), kMet);
}

TEST_F(Friends, BackLeavesTheRoomOfAPassword) {
  controller.OnReq3101(1, 123456);
  ASSERT_TRUE(Until([&] { return Shows(LayerType::FriendGroupPasswordWaiting); }));
  Step(30);
  LayerManager::GoBack();
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::FriendGroupPasswordWaiting));

  // Given to the client directly; ben hasn't entered any password. This reaches the second screen
  // without a real meeting.
  Protocol::response3101 met;
  met.set_result(2);
  met.set_pwd(123456);
  met.mutable_player()->set_friendid(ben->id);
  Receive(3101, met);
  ASSERT_TRUE(Shows(LayerType::FriendGroupMatching));
  Step(30);
  LayerManager::GoBack();
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::FriendGroupMatching));
}

TEST_F(Friends, WhomHeFollowsComesPageByPageHoweverTheListChangesMeanwhile) {
  std::vector<int> stars;
  Change([&](sandbox::Change& change) {
    for (int i = 0; i < 45; ++i) {
      // Each account gets a later since than the one before, which fixes the order of the list.
      // The ids are kept in stars as the expected content.
      stars.push_back(change.servers.accounts.Enter("star " + std::to_string(i)).player->actinfo().userid());
      (*change.saved.mutable_follows())[stars.back()].set_since(i + 1);
    }
  });
  controller.ShowSocialLayer();
  // Compares with the present size of stars, so it stays right after the changes below.
  const auto tells_all = [&] {
    return Words("TotalTxt") == Format(LanguageMgr::LanguageUI("UI_Lobby_Followers_Prefab_1"), stars.size());
  };
  const auto& list = *Singleton<SocialModel>::Ref().Get(SocialModel::SocialType::Followers);
  const auto read = [&](int page) {
    controller.OnReq1972(page, SocialModel::SocialType::Followers);
    return Until([&] { return list.PageIndex == page; });
  };
  ASSERT_TRUE(read(0));
  ASSERT_TRUE(list.HasMoreData());
  EXPECT_TRUE(tells_all()) << Words("TotalTxt");

  // The three ids are copied before the loop starts, so erasing from stars doesn't shift the later
  // ones. Removing people from pages already read moves the rest forward, which is where a simple
  // page count would skip somebody.
  for (const int star : {stars[40], stars[35], stars[2]}) {  // the third is on the last page
    controller.OnReq1903(star);
    std::erase(stars, star);
  }
  controller.OnReq1902(ben->id, 2);
  stars.push_back(ben->id);
  ASSERT_TRUE(Until([&] { return list.GetById(ben->id) != nullptr; }));

  // The bound on page keeps a list that claims to have more forever from hanging the test.
  for (int page = 1; list.HasMoreData() && page < 9; ++page) ASSERT_TRUE(read(page));
  std::vector<int> shown;
  for (const SocialModel::Social& one : list.list) shown.push_back(one.UserID);
  // The expected content is 45 less 3 plus ben, so 43 people. Each must appear exactly once, which
  // catches both gaps and repeats; the order is left open.
  EXPECT_THAT(shown, testing::UnorderedElementsAreArray(stars));
  EXPECT_FALSE(list.HasMoreData());
  EXPECT_TRUE(tells_all()) << Words("TotalTxt");
}

TEST_F(Friends, TheListsFollowWhatHappens) {
  controller.ShowSocialLayer();
  const auto& fans = *Singleton<SocialModel>::Ref().Get(SocialModel::SocialType::Fans);
  Protocol::request1902 follow;
  follow.add_friendids(Me());
  ben->Send(1902, follow);
  EXPECT_TRUE(Until([&] { return fans.NewMsgNum == 1; }));
  Tap(engine::Vec2(126, 199));  // the followers
  // Reading the first page counts as having seen the newcomers and sets their number back to 0.
  EXPECT_TRUE(Until([&] { return fans.PageIndex == 0 && fans.NewMsgNum == 0; })) << "they have been seen";
  const SocialModel::Social* known = fans.GetById(ben->id);
  ASSERT_TRUE(known);
  EXPECT_EQ(known->RelationshipState, SocialModel::Relation::Followed);
  controller.OnReq1902(ben->id, 2);
  // Looked up again instead of using known, since the list may have changed its entries in the
  // meantime.
  EXPECT_TRUE(Until([&] { return fans.GetById(ben->id)->IsFriend(); }));

  sandbox::RawPlayer cara(servers, "cara");
  cara.Send(1902, follow);
  EXPECT_TRUE(Until([&] { return fans.GetById(cara.id) != nullptr; }));
  cara.Settle();
  EXPECT_TRUE(Until([&] { return fans.NewMsgNum == 0; })) << "she stands in the list that he reads";
  // Dora follows after the connections were cut, so the client may miss the news. After the
  // reconnect the open list has to be read again for her to appear.
  servers.loop.Do([&] { servers.game.CloseAll(); });
  sandbox::RawPlayer dora(servers, "dora");
  dora.Send(1902, follow);
  dora.Settle();
  EXPECT_TRUE(UntilLater([&] { return fans.GetById(dora.id) && fans.NewMsgNum == 0; })) << "read again";
}

TEST_F(Friends, AListWhoseAnswerWasLostIsAskedForWhenItIsOpenedAgain) {
  controller.ShowSocialLayer();
  auto& followed = *Singleton<SocialModel>::Ref().Get(SocialModel::SocialType::Followers);
  const auto& total = Find("TotalTxt")->Get<engine::Text>()->text;
  // Checked before any waiting, while the answer is still on its way: no number is shown, not even
  // a 0.
  EXPECT_EQ(total, "") << "nobody knows yet";
  ASSERT_TRUE(Until([&] { return followed.PageIndex == 0; }));
  EXPECT_NE(total, "");
  Tap(engine::Vec2(126, 199));  // the followers
  // Leaves the list as if its answer had never come. Opening it again must then send a new
  // request.
  followed.Clear();
  Tap(engine::Vec2(126, 127));
  EXPECT_TRUE(Until([&] { return followed.PageIndex == 0; }));
}

TEST_F(Friends, SomebodyIsFoundByHisNumberFollowedAndLeftAgain) {
  controller.ShowSocialLayer();
  Step(30);
  auto* screen = LayerManager::GetLayer<UISocialLayer>(LayerType::UI_Lobby_Social_Layer);
  ASSERT_TRUE(screen);
  const auto& list = *Singleton<SocialModel>::Ref().Get(SocialModel::SocialType::Followers);
  ASSERT_TRUE(Until([&] { return list.PageIndex == 0; }));
  screen->OnSearchClicked();
  auto* search = screen->Object().GetBelow<UISocialSearch>();
  ASSERT_TRUE(search);
  const auto look_for = [&](const std::string& id) {
    search->Object().FindBelow("IDInputField")->Get<engine::InputField>()->SetText(id);
    search->OnSearchClicked();
  };
  const auto found = [&] { return search->Object().FindBelow("SocialItem")->Active(); };
  for (const std::string& nobody : {std::string(), std::to_string(Me()), std::string("123")})
    look_for(nobody);
  // An empty task in the server's loop gives it time for the searches just sent, and the steps let
  // the client handle replies. Only then does finding nobody mean anything.
  servers.loop.Do([] {});
  Step(5);
  EXPECT_FALSE(found());
  // The same three searches again, now with ben on show. There is no waiting this time: the old
  // result has to vanish at once, or the follow button would act on the wrong person.
  for (const std::string& nobody : {std::string(), std::to_string(Me()), std::string("123")}) {
    look_for(std::to_string(ben->id));
    ASSERT_TRUE(Until(found));
    look_for(nobody);
    EXPECT_FALSE(found() || Find("FollowObj")->Active()) << "ben does not stand under '" << nobody << "'";
  }
  look_for(std::to_string(ben->id));
  ASSERT_TRUE(Until(found));
  Tap("FollowObj");
  ASSERT_TRUE(Until([&] { return list.GetById(ben->id) != nullptr; }));
  EXPECT_TRUE(Until([&] { return !found(); })) << "ready for the next one";
  search->OnCloseClicked();
  Step(30);

  const auto cells = screen->Object().GetAllBelow<UISocialItem>();
  ASSERT_FALSE(cells.empty());
  // Opens ben's dialog from the entry in the followed list. Unfollowing asks for confirmation
  // first, hence the second tap.
  FriendController::ShowSocialInfoDialog(*list.GetById(ben->id));
  Step(30);
  Tap("UnfollowButton");
  Step(30);
  Tap("OkBtn");
  EXPECT_TRUE(Until([&] { return !list.GetById(ben->id); }));
  EXPECT_TRUE(Until([&] { return Shows(LayerType::UI_Lobby_Social_Layer); }));
  // He was the only one followed, so the list now has to say that it is empty.
  EXPECT_TRUE(Find("Empty")->Active());
}

TEST_F(Friends, PraiseWhoseAnswerWasLostCanBeGivenAgainAndIsRefusedOnce) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_battle.bundle");
  Protocol::response1111 start;
  start.set_teamid(std::to_string(Me()));
  // The teams are named after the players' ids, the player's own first and ben's second.
  for (const int player : {Me(), ben->id}) start.add_teams()->set_teamid(std::to_string(player));
  Battle().Init(start);
  // Puts a battle with ben into the server's records, so that there is something the praise can
  // refer to.
  Change([&](sandbox::Change& change) {
    Protocol::BattleRecord& battle = *change.player.add_brs();
    battle.set_tvid("theirs");
    battle.add_lineups()->set_userid(ben->id);
  });
  engine::Settings::SetInt("ServerID", 1);
  Singleton<PvpSceneController>::Ref().ShowBattleResultInfoLayer(PVP::BattleType::Training);
  Step(2);
  MessageCenter::AddMsgListener(kApplause, MessageHandler([this](engine::Args) { Tell("praised"); }));
  const auto may_praise = [] { return Find("PraiseButton")->Get<engine::Button>()->interactable; };
  // Clears told after each reconnect, so that the next call waits for a new one.
  const auto comes_back = [&] {
    const bool is_back = UntilLater([&] { return told.find("back ") != told.npos; });
    told.clear();
    return is_back;
  };

  servers.game.Spoil(1975, sandbox::Fault::Close);
  Tap("PraiseButton");
  ASSERT_TRUE(comes_back());
  EXPECT_TRUE(may_praise()) << "it may not have arrived";
  // The server now answers that the praise is out of date. The client has to take that as given
  // already and switch the button off, not offer another try.
  servers.game.Refuse(1975, sandbox::kStale);  // but it had
  Tap("PraiseButton");
  servers.loop.Do([] {});
  Step(5);
  EXPECT_FALSE(may_praise()) << "no further tap is refused";

  servers.game.CloseAll();
  ASSERT_TRUE(comes_back());
  Tap("PraiseButton");
  ASSERT_TRUE(UntilTold("praised "));
  // After the refusal, a reconnect made the button usable again. After praise that was answered, a
  // reconnect must leave it off.
  servers.game.CloseAll();
  ASSERT_TRUE(comes_back());
  EXPECT_FALSE(may_praise()) << "he has given it";
  // The battle is shared state, so it is emptied here and doesn't reach the tests that run after
  // this one.
  Battle().ClearAllBattle();
}

TEST(FriendList, KeepsItsOrderWhateverItHolds) {
  FriendModel model;
  model.InitAddFriend({}, {}, {});
  for (int id = 1; id <= 60; ++id) {
    FriendModel::Friend one;
    one.friendID = id;
    // Multiplication and remainder come before the addition: id 4 gives 28 % 26 = 2 and so the
    // letter c. This mixes the names, so that the list doesn't arrive sorted already.
    one.namePinYin = std::string(1, static_cast<char>('a' + id * 7 % 26));
    one.attention = id % 3 == 0;
    one.status = id % 4 == 0 ? 8 : 0;
    one.offlineTime = id * 11 % 17;
    // The first match decides, so 35 is Recent and not Apply. That makes 12 Recent, 7 Apply and 41
    // Friend entries, 60 in all.
    model.AppendOne(id % 5 == 0 ? Type::Recent : id % 7 == 0 ? Type::Apply : Type::Friend, one);
  }
  ASSERT_EQ(model.Count(), 60);
  for (int i = 1; i < model.Count(); ++i) {
    const FriendModel::Friend &before = model.List()[i - 1], &after = model.List()[i];
    EXPECT_LE(before.sortValue, after.sortValue);
    // Among friends who are away and have the same sortValue, whoever left last comes first. Other
    // ties are left open.
    const bool both_away = before.sortValue == after.sortValue && before.fty == Type::Friend &&
                           after.fty == Type::Friend && !before.status && !after.status;
    if (both_away) EXPECT_GE(before.offlineTime, after.offlineTime);
  }
}

}  // namespace
}  // namespace Game
