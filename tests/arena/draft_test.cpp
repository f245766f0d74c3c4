/*
 * Plays drafts through the client against the test's own servers, and disturbs them by cutting the
 * line, starting the client again or letting server time pass. A tournament or a friend's
 * invitation leads to stage 1, where Mark and Take pick card after card until stage 2, the lineup.
 * The checks mostly read the client's PeakModel and the open pages. Signing in comes first,
 * because OnServer and Me take the player's id from PlayerModel.
 */
#include "sandbox/battle/draft.h"

#include <algorithm>

#include "arena/draft/draft_card.h"
#include "arena/draft/ui_peak_stage1_view.h"
#include "arena/peak_controller.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "foundation/message_center.h"
#include "model/people/mail_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battle/guests.h"
#include "sandbox/change.h"
#include "sandbox/matches/battles.h"
#include "sandbox/people/people.h"
#include "sandbox/state.pb.h"
#include "tests/app/road.h"
#include "tests/sandbox/raw_player.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/layer_type.h"
#include "ui/tiles/team_lineup_drag_action.h"

namespace Game {
namespace {

/// A tournament played by hand, while the line breaks and the program ends at the worst moments.
class DraftRoad : public Road {
 protected:
  DraftRoad() { servers.battle_times.pace = 0.05f; }

  void SignIn() {
    Start("English");
    visitor->WaitFor("BtnStart");
    if (Visitor::Find("UserNameField")) visitor->Type("UserNameField", "Maren");
    visitor->Tap("BtnStart");
    ASSERT_TRUE(visitor->WaitFor("PlayerInfoRoot"));
  }
  // Ends the client but leaves the servers running, so the draft he finds after signing in again
  // is the one they kept.
  void Restart() {
    visitor.reset();
    client.reset();
    SignIn();
  }
  /// Until the server has told the draft anew.
  void BreakLine() {
    bool told = false;
    // Listens before the line is cut, so that the answer cannot be missed. Stage 1 is told anew by
    // 1473, the lineup by 1480.
    const auto handler = MessageCenter::AddMsgListener(
        Stage() == 1 ? PeakController::ProtRsp1473 : PeakController::ProtRsp1480,
        MessageHandler([&](engine::Args) { told = true; }));
    servers.loop.Do([&] { servers.game.CloseAll(); });
    // An EXPECT, because the listener has to be removed even when this fails: it holds a reference
    // to the local told.
    EXPECT_TRUE(visitor->WaitUntil("the draft again", [&] { return told; }, 40));
    MessageCenter::RemoveMsgListener(Stage() == 1 ? PeakController::ProtRsp1473 : PeakController::ProtRsp1480,
                                     handler);
    visitor->Watch(0.5f);
  }
  // Changes the account of whoever is signed in, on the server's loop, so it needs a SignIn before
  // it.
  template <class Work>
  void OnServer(Work work) {
    servers.loop.Do([&] {
      sandbox::Change::Make(servers, Singleton<PlayerModel>::Ref().AccountInfo.userId,
                            [&](sandbox::Change& change) { work(change); });
    });
  }

  void BeginTournament() {
    SignIn();
    OnServer([](sandbox::Change& change) { change.Open("duelModeSwitch"); });
    visitor->Watch(1);
    visitor->Tap("ImgLobbyType");
    visitor->Tap("Bill_arena");
    visitor->Watch(0.5f);
    visitor->Tap("StartBtn");
    visitor->Tap("BtnFree");
    ASSERT_TRUE(visitor->WaitUntil("a draft", [&] { return Stage() == 1; }, 40));
  }
  void BeginWithFriend() {
    SignIn();
    visitor->Watch(1);
    ben_ = std::make_unique<sandbox::RawPlayer>(servers, "ben");
    const int me = Me();
    servers.loop.Do([&] {
      // Two rounds, one each way: he follows ben, and ben follows him.
      for (const auto& [who, whom] : {std::pair(me, ben_->id), std::pair(ben_->id, me)})
        (*servers.accounts.Find(who)->saved->mutable_follows())[whom].set_since(servers.clock.Now());
    });
    Protocol::request1911 invitation;
    invitation.set_friendid(me);
    invitation.set_status(1);
    invitation.set_battetype(sandbox::kArenaOfFriends);
    ben_->Send(1911, invitation);
    const char* const dialog = "UI_Lobby_TheFriendReceiveFight_Dialog_Prefab";
    ASSERT_TRUE(visitor->WaitFor(dialog));
    visitor->Watch(0.5f);
    visitor->TapAt(Visitor::PlaceOf(Visitor::Find(dialog)->GetBelow<engine::Button>()->Object()));
    visitor->Watch(0.5f);
    // Ben takes the 1913 that follows the tap before he sends 1914, and then the draft begins.
    ben_->Get<Protocol::response1913>(1913);
    Protocol::request1914 chosen;
    chosen.set_friendid(me);
    ben_->Send(1914, chosen);
    ASSERT_TRUE(visitor->WaitUntil("a draft", [&] { return Stage() == 1; }, 40));
  }
  // Picks until Mark finds stage 1 over. Stage 2 alone is not enough afterwards: the page with
  // TranDrag may open later than the model changes, and the next steps tap on it.
  void PickAll() {
    while (!visitor->Lost() && Mark()) Take();
    ASSERT_TRUE(
        visitor->WaitUntil("the lineup", [&] { return Stage() == 2 && Visitor::Find("TranDrag"); }, 40));
    visitor->Watch(1.5f);
  }
  void ReadTalents() {
    const auto all = LayerManager::GetInstance().GetRootCanvas()->GetAllBelow<TeamLineupDragAction>();
    const auto hero = std::ranges::find(all, "HeroBox", [](auto* box) { return box->Object().Name(); });
    ASSERT_NE(hero, all.end());
    visitor->TapAt(Visitor::PlaceOf((*hero)->Object()));
    ASSERT_TRUE(visitor->WaitFor(kTalents));
  }
  /// The line is away, and whatever he was in goes on and ends. Whether a battle was among it.
  bool StayAway(int minutes) {
    return servers.loop.Do([&, me = Me()] {
      servers.game.CloseAll();
      bool has_played = false;
      for (int i = 0; i < minutes; ++i) {
        // Time moves first and the look comes after it, so a battle that has begun by then is
        // played out in the same minute. Minutes without one simply pass.
        servers.clock.Advance(60);
        const auto* place = servers.battles->Find(me);
        if (!place || !place->IsPlaying()) continue;
        has_played = true;
        sandbox::Battles::RoomPtr(place->room)->PlayOut();
      }
      return has_played;
    });
  }

  static constexpr const char* kTalents = "UI_Common_Hero_Talent_Prefab";
  std::unique_ptr<sandbox::RawPlayer> ben_;

  static int Me() { return Singleton<PlayerModel>::Ref().AccountInfo.userId; }
  // 0 without a draft, 1 while cards are picked, 2 for the lineup.
  int Stage() const { return peak().peakStageObj.peakStage ? peak().peakStageObj.peakStage->stage() : 0; }
  // Counts only his own side, the left one: two heroes and one piece of equipment make 3.
  int Picked() const {
    if (!Stage()) return 0;
    const Protocol::Peak& mine = peak().peakStageObj.peakStage->left();
    return mine.roles_size() + mine.equips_size() + mine.items_size();
  }
  static PeakModel& peak() { return Singleton<PeakModel>::Ref(); }

  static bool MayTake() {
    const engine::Object* button = Visitor::Find("BtnOk");
    return button && button->Get<engine::Button>()->interactable;
  }
  // Clicks the first free card directly, not through a place on the screen, and does nothing when
  // none is free.
  static void TapFreeCard() {
    for (DraftCard* card : LayerManager::GetInstance().GetRootCanvas()->GetAllBelow<DraftCard>())
      if (card->Object().Active() && card->GetState() == DraftCard::State::Free) return card->OnClickCard();
  }

  /// The next card that he may take, with his finger on it.
  bool Mark() {
    // Waits for his turn or for the end of stage 1, since the last pick need not be his; the
    // second look at Stage tells the two apart. A wait that runs out gives false as well.
    if (!visitor->WaitUntil(
            "his turn", [&] { return Stage() != 1 || (peak().IsTurnMy() && Visitor::Find("BtnOk")); }, 60) ||
        Stage() != 1)
      return false;
    // While the cards are being dealt, taps count for nothing.
    return visitor->WaitUntil("a card", [] {
      TapFreeCard();
      return MayTake();
    });
  }
  void Take() {
    // Counted before the tap, so that a higher number means this card has arrived. The last card
    // can end stage 1, so leaving it counts, too.
    const int before = Picked();
    visitor->Tap("BtnOk");
    visitor->WaitUntil("the card", [&] { return Picked() > before || Stage() != 1; });
  }
};

TEST_F(DraftRoad, LeadsBackToEachStepAndCostsOneEntry) {
  ASSERT_NO_FATAL_FAILURE(BeginTournament());
  EXPECT_EQ(peak().State(), PeakModel::PrePeakState::Start) << "the free entry is used up now, not before";

  ASSERT_TRUE(Mark());
  visitor->Watch(0.3f);  // the server knows it
  BreakLine();
  ASSERT_TRUE(Visitor::Find("BtnOk")->Get<engine::Button>()->interactable) << "what he had marked still is";
  Take();
  EXPECT_EQ(Picked(), 1);
  Restart();
  ASSERT_TRUE(visitor->WaitFor("BtnOk"));
  EXPECT_GE(Picked(), 1);

  ASSERT_TRUE(Mark());
  // Nothing lets time pass between these two calls, so the second card is tapped while the first
  // is still on its way.
  LayerManager::GetInstance().GetRootCanvas()->GetBelow<UIPeakStage1View>()->OnClickOK();
  TapFreeCard();
  EXPECT_FALSE(MayTake()) << "one at a time";
  while (!visitor->Lost() && Mark()) Take();
  ASSERT_TRUE(
      visitor->WaitUntil("the lineup", [&] { return Stage() == 2 && Visitor::Find("TranDrag"); }, 40));
  visitor->Watch(0.5f);
  // A function, so that each check reads the stage as the model has it then; a reference kept over
  // a break or a restart could be stale.
  const auto mine = [&]() -> const Protocol::Peak& { return peak().peakStageObj.peakStage->left(); };
  const auto drag = [&](std::string_view kind, size_t from, size_t to) {
    std::vector<engine::Object*> places;
    for (auto* place : LayerManager::GetInstance().GetRootCanvas()->GetAllBelow<TeamLineupDragAction>())
      if (place->Object().Name() == kind) places.push_back(&place->Object());
    ASSERT_EQ(places.size(), 4u) << kind;
    visitor->Drag(Visitor::PlaceOf(*places[from]), Visitor::PlaceOf(*places[to]));
    visitor->Watch(0.5f);
  };
  // Read before the drags, because the ids are to turn up at other indexes: the hero goes from 2
  // to 0, the equipment from 3 to 1.
  const int moved = mine().roles(2).rolecfgid(), worn = mine().equips(3).equipid();
  drag("HeroBox", 2, 0);
  drag("EquipBox", 3, 1);
  // Nothing is dragged again from here on, so the order must survive first a new line and then a
  // new client.
  BreakLine();
  EXPECT_EQ(mine().roles(0).rolecfgid(), moved);
  EXPECT_EQ(mine().equips(1).equipid(), worn);
  Restart();
  ASSERT_TRUE(visitor->WaitFor("TranDrag"));
  EXPECT_EQ(mine().roles(0).rolecfgid(), moved);
  EXPECT_EQ(mine().equips(1).equipid(), worn);
  visitor->Tap("BtnOk");
  EXPECT_TRUE(visitor->WaitUntil(
      "the battle", [] { return GameSceneManager::Instance().CurSceneType() == SceneType::PVPScene; }, 40));
}

// How long he is away by the server's clock, and what he was doing: still picking unless lines_up,
// in a tournament unless with_friend, and with something open on top if reads.
struct Absence {
  int minutes;
  bool lines_up = false, with_friend = false, reads = false;
};

class Absences : public DraftRoad, public testing::WithParamInterface<Absence> {};

TEST_P(Absences, EndInTheLobbyWithHowTheBattleEndedToldOnce) {
  const auto [minutes, lines_up, with_friend, reads] = GetParam();
  if (with_friend)
    ASSERT_NO_FATAL_FAILURE(BeginWithFriend());
  else
    ASSERT_NO_FATAL_FAILURE(BeginTournament());
  if (lines_up) ASSERT_NO_FATAL_FAILURE(PickAll());
  if (reads && lines_up && with_friend)
    ASSERT_NO_FATAL_FAILURE(ReadTalents());
  else if (reads)
    UITools::ShowAlert("Whatever it is.");
  visitor->Watch(0.5f);
  ASSERT_TRUE(StayAway(minutes));

  // All words of the alert in one string, empty while none is open, so it can be searched at any
  // moment.
  const auto words = [] {
    const engine::Object* dialog = Visitor::Find("UI_Common_Alert_Dialog_Prefab");
    std::string all;
    if (dialog)
      for (const engine::Text* text : dialog->GetAllBelow<engine::Text>()) all += text->text;
    return all;
  };
  const auto reads_end = [&] { return words().find("while you were away") != std::string::npos; };
  EXPECT_TRUE(visitor->WaitUntil("news of his battle", reads_end, 40));
  // The words about a gain must be there exactly when with_friend is false.
  EXPECT_EQ(words().find("It brought you") != std::string::npos, !with_friend) << words();
  EXPECT_FALSE(LayerManager::IsOpen(LayerType::UI_Lobby_Peak_MainLayer_Prefab));
  visitor->Watch(0.5f);
  visitor->TapAt({5, 5});
  visitor->Watch(1);
  EXPECT_EQ(LayerManager::GetCurLayerIntent()->LayerType.Name(), "UI_Lobby_Main_Prefab");

  // The second cut gives the news a chance to come again. Waiting until the server has him back,
  // and a second more, keeps the check from passing only because it looked too early.
  servers.game.CloseAll();
  EXPECT_TRUE(visitor->WaitUntil(
      "the line", [&] { return servers.loop.Do([&] { return servers.game.Find(Me()) != nullptr; }); }));
  visitor->Watch(1);
  EXPECT_FALSE(reads_end()) << "he knows it";
}

// An hour away from the picking of a tournament; ten minutes from its lineup with an alert open;
// one minute from a friend's lineup with the talents open.
INSTANTIATE_TEST_SUITE_P(Draft, Absences,
                         testing::Values(Absence{60}, Absence{10, true, false, true},
                                         Absence{1, true, true, true}));

TEST_F(DraftRoad, ABattleFoundWhileTheLineWentIsReadOfAboveTheLineups) {
  servers.battle_times.pace = 1;  // the search lasts
  SignIn();
  visitor->Watch(1);
  visitor->Tap("StartBtn");
  ASSERT_TRUE(visitor->WaitFor("BtnFight"));
  visitor->Watch(0.5f);
  visitor->Tap("BtnFight");
  ASSERT_TRUE(visitor->WaitFor("UI_Lobby_Match_Prefab"));
  // Beginning the battle and cutting the line are one piece of work on the server's loop, so that
  // the client doesn't learn of the battle in between. The minute in StayAway then plays it to its
  // end.
  ASSERT_TRUE(servers.loop.Do([&] {
    const auto guest = sandbox::battle::GuestOf(*servers.accounts.Find(Me())->player);
    constexpr int kType = sandbox::kStandard;
    servers.battles->Begin({guest, sandbox::RivalOf(servers, guest, 0, kType)}, kType);
    return StayAway(1);  // before he hears of it
  }));
  EXPECT_TRUE(visitor->WaitFor("UI_Common_Alert_Dialog_Prefab"));
  // Gives a page that opens late the time to cover the alert, which the next check would notice.
  visitor->Watch(2);
  EXPECT_EQ(LayerManager::GetCurLayerIntent()->LayerType.Name(), "UI_Common_Alert_Dialog_Prefab");
}

TEST_F(DraftRoad, ItsTalentsCloseWhenTheLineIsBack) {
  // Goes on by whole days, by none if today is one already, and before the tournament, so that its
  // draft falls on such a day.
  servers.loop.Do([&] {
    while (!sandbox::battle::Draft::IsDayOfTalents(servers.tables, servers.clock.Today()))
      servers.clock.Advance(sandbox::Clock::kDay);
  });
  ASSERT_NO_FATAL_FAILURE(BeginTournament());
  ASSERT_NO_FATAL_FAILURE(PickAll());
  ASSERT_NO_FATAL_FAILURE(ReadTalents());
  BreakLine();
  visitor->Watch(2);
  EXPECT_FALSE(Visitor::Find(kTalents));
}

}  // namespace
}  // namespace Game
