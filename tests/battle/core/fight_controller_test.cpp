/*
 * Feeds the fight controller with packed protobuf events, as if they came from the server, and
 * checks what the stage is told to show and what state the battle model ends in. The fixture puts
 * the scene into PostMsg; the tests hand over events through Send and its wrappers, and Play then
 * runs frames until no event is left and the scene is back in PostMsg. What a test expects before
 * Play is the effect of receipt alone, and what it expects afterwards is the effect of the replay.
 * The controllers and models are singletons, so the fixture leaves the fight when a test ends.
 */
#include "battle/core/fight_controller.h"

#include <google/protobuf/any.pb.h>

#include "battle/core/battle_events.h"
#include "battle/core/fight_model.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "config/skill_tables.h"
#include "engine/core/signal.h"
#include "foundation/message_center.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "tests/battle/battle_stage.h"
#include "tests/battle/no_pictures.h"

namespace {

using namespace Game;
using PVP::SceneState;

/// Feeds the replay with events, and notes what the stage is asked to show.
class Replay : public BattleStage {
 protected:
  struct Notes : PVP::PerformStage {
    explicit Notes(std::string& text) : text(text) {}
    float BeginSuperSkill(const PVP::RolePtr&, int) override {
      text += "super ";
      // Seconds the announcement takes. At Play's 0.1 seconds a frame this makes the seven frames
      // that ASuperSkillWaitsForItsAnnouncement asks for.
      return 0.7f;
    }
    void EndSuperSkill() override { text += "light "; }
    void OpenSkill(const PVP::SkillOpening& skill) override {
      text += fmt::format("{} ", skill.skill->skill_id);
    }
    void ShowHit(const PVP::SkillHit& hit) override { text += fmt::format("hit{} ", hit.defender->Id); }
    // Refers to the fixture's shown, which is declared before notes and therefore outlives it.
    std::string& text;
  };

  Replay() {
    battle.Init(Start());
    // Play counts the replay as finished in PostMsg alone, so the scene has to start there.
    states_->SetState(SceneState::PostMsg, false);
  }
  // The members still live while this body runs, so leaving the fight reaches the stage of the
  // test and not one already destroyed.
  ~Replay() override { fight.ExitFight(); }

  // Each call makes a batch of its own with a single event. The Any carries the name of the
  // message type, by which the receiver can tell the events apart.
  template <class Event>
  void Send(const Event& event) {
    google::protobuf::RepeatedPtrField<google::protobuf::Any> events;
    events.Add()->PackFrom(event);
    fight.RecvPBFrameMsg(events);
  }
  // The uid stands for this one use, and the events that belong to it repeat it; the card id says
  // which skill is used.
  void Use(const std::string& uid, int card = 10020) {
    Protocol::SkillStartFragment start;
    start.set_skuid(uid);
    start.set_skcfgid(card);
    Send(start);
  }
  void EndUse(const std::string& uid, const std::string& attacker = "10001_1002") {
    Protocol::SkillEndFragment end;
    end.set_skuid(uid);
    end.set_atkcell(attacker);
    Send(end);
  }
  // The number goes into the start alone. The end names just the use.
  void Package(const std::string& uid, int number, bool begin) {
    if (begin) {
      Protocol::ShowPkgStartFragment start;
      start.set_skillid(uid);
      start.set_uid(number);
      Send(start);
    } else {
      Protocol::ShowPkgEndFragment end;
      end.set_skillid(uid);
      Send(end);
    }
  }
  // The value is the new total and the change is the difference to show: a health of 20 with -10
  // means 20 are left. Type 1 sets health, 2 a team's mana, 3 anger, and 4 is for the shield; who
  // is a cell such as 101_1005, or a team such as 10001 for mana.
  void Value(const std::string& uid, int type, const std::string& who, float value, float change,
             const std::string& look = "A", int effect = 1) {
    Protocol::AttributeEvent event;
    event.set_ty(type);
    event.set_skillid(uid);
    event.set_defcell(who);
    event.set_fvalue(value);
    event.set_fvalueshow(change);
    event.set_strshowtype(look);
    event.set_skeffcfgid(effect);
    Send(event);
  }
  /// Frames until nothing is left, at most ten seconds of them.
  int Play(float frame = 0.1f) {
    int frames = 0;
    // About 100 frames at 0.1 seconds and 1000 at 0.01, so a replay that hangs ends the loop and
    // fails in the expectations that follow.
    for (; frames < 10 / frame; ++frames) {
      Step(1, frame);
      engine::Guard("the scene", [this] { states_->Update(); });  // as the world does
      // The break skips the increment, so a replay that is done within its first frame returns 0.
      // Both conditions are needed: the last event may have left the queue while its scene state
      // still runs.
      if (!Singleton<FightModel>::Ref().HasFrameMsg() && states_->GetState() == SceneState::PostMsg) break;
    }
    return frames;
  }

  FightController& fight = Singleton<FightController>::Ref();
  std::string shown;
  NoPictures stage;
  // Declared after stage, because it has to take the place of the performing stage that NoPictures
  // puts up.
  PVP::OnStage<PVP::PerformStage> notes{std::make_unique<Notes>(shown)};
  PVP::SceneStates* states_ = stage.states;
};

TEST_F(Replay, PlaysAUseStepByStep) {
  struct Numbers {
    void OnHp(PVP::RolePtr role, bool, std::string look, PVP::FrameEvent kind, bool) {
      text += fmt::format("{}{}{}:{} ", kind == PVP::FrameEvent::Shield ? "S" : "H", look, role->ChangeHp,
                          role->CurHp);
    }
    std::string text;
  } numbers;
  MessageCenter::AddMsgListener(PVP::RoleEvent::UpdateHpEvent, &numbers, &Numbers::OnHp);

  Use("skill21");
  Value("skill21", 2, "10001", 1, -2);
  Package("skill21", 1, true);
  // The shield takes these 5, so the listener hears of a change of 0 with all 30 health left:
  // SS0:30.
  Value("skill21", 4, "101_1005", 0, -5, "S");
  // Blows of one package against the same role are shown as one number: -3 and -5 give -8 at the
  // last total of 20, hence HA-8:20 and a single hit1005.
  Value("skill21", 1, "101_1005", 25, -3);
  Value("skill21", 1, "101_1005", 20, -5);
  Value("skill21", 1, "101_1006", 30, -4);  // what it had before: no number
  Value("skill21", 3, "101_1005", 8, 8);
  Package("skill21", 1, false);
  EndUse("skill21");
  const PVP::RolePtr hit = battle.GetRole("101_1005");
  Play();
  EXPECT_EQ(shown, "10020 hit1005 hit1006 ");
  EXPECT_EQ(numbers.text, "SS0:30 HA-8:20 HA0:30 ");
  EXPECT_EQ(hit->CurHp, 20);
  EXPECT_EQ(hit->Anger, 8);
  EXPECT_EQ(battle.GetMyTeam()->Mananow, 1);
  EXPECT_EQ(battle.GetMyTeam()->ClientMananow, 1);
  EXPECT_EQ(log.Count(engine::LogLevel::Warning), 0);
}

// The death is announced on receipt, before a frame has run, while the role stays alive until the
// replay reaches the blow. Code that listens for the death must not expect IsAlive to be false
// yet.
TEST_F(Replay, KillsAtOnceAndShowsItLater) {
  std::string dead;
  struct Hand {
    void OnDie(std::string cell) { dead += cell; }
    std::string& dead;
  } hand{dead};
  MessageCenter::AddMsgListener(PVP::CardEvent::CardOwnerDieEvent, &hand, &Hand::OnDie);
  const PVP::RolePtr role = battle.GetRole("101_1005");
  Use("skill21");
  Package("skill21", 1, true);
  Value("skill21", 4, "101_1005", 0, -4, "S");
  Value("skill21", 1, "101_1005", 0, -30);
  Package("skill21", 1, false);
  EXPECT_EQ(dead, "101_1005");
  EXPECT_TRUE(role->IsAlive());
  EndUse("skill21");
  Value("turn", 1, "101_1006", 20, -4);  // no part of it
  Play();
  ASSERT_EQ(battle.Falls.size(), 1u);
  EXPECT_EQ(battle.Falls[0].cellid, "101_1005");
  EXPECT_EQ(battle.Falls[0].skill, 10020);
  // The 4 taken by the shield and the 30 of health add up to 34. What 101_1006 loses under another
  // uid is not counted.
  EXPECT_EQ(battle.Falls[0].blow, 34);
  EXPECT_FALSE(role->IsAlive());
  EXPECT_FALSE(role->IsNeedRefresh);
  // A later use that brings the health above 0 raises the fallen role again.
  Value("skill22", 1, "101_1005", 5, 5);
  Play();
  EXPECT_TRUE(role->IsAlive());
}

/// Whether the server tells the card ahead of its use or inside of it.
TEST_F(Replay, MarksWhomTheRivalsCardIsFor) {
  struct Marks : PVP::HeroStage {
    void SetHeroTargetEffect(const PVP::RolePtr& role, bool show) override {
      if (show) marked += fmt::format("{} ", role->Id);
    }
    std::string marked;
  };
  auto made = std::make_unique<Marks>();
  // The stage takes over the object below, so this pointer is good for as long as heroes lives.
  Marks* marks = made.get();
  const PVP::OnStage<PVP::HeroStage> heroes{std::move(made)};
  Singleton<PvpNCardController>::Ref().Start();
  Protocol::CardGroupEvent card;
  card.set_teamid("101");
  card.set_skuid("skill21");
  Add(card.mutable_cards(), "skill21", 10051, "101_1005")
      ->set_ty(static_cast<int>(PVP::CardEventType::RemoveCard));
  for (const bool inside : {false, true}) {
    SCOPED_TRACE(inside);
    marks->marked.clear();
    if (!inside) Send(card);
    Use("skill21");
    if (inside) Send(card);
    Value("skill21", 1, "10001_1002", 20, -10);
    // This changes no value, and still 1004 counts as a target of the card.
    Value("skill21", 5, "10001_1004", 0, 0);
    // The uid is not that of the card, so 1001 stays unmarked although the event arrives between
    // the start and the end of skill21.
    Value("talent7", 1, "10001_1001", 29, -1);  // an answer to it
    EndUse("skill21", "101_1005");
    Use("skill22");
    // No card event has told of skill22, so 1003 is not marked either.
    Value("skill22", 1, "10001_1003", 20, -10);
    EndUse("skill22", "101_1005");
    Play();
    EXPECT_EQ(marks->marked, "1002 1004 ");
  }
}

TEST_F(Replay, EveryStepTakesItsTime) {
  constexpr int kBlow = 2;
  const float blow = Cfg_SkillEffect_JsonReader::GetConfig(kBlow)->showInterval;
  for (const auto& [turn, attacker] : {std::pair("10001", "10001_1002"), {"101", "101_1005"}}) {
    // No turn event is sent here, so the team is set by hand; the rival's skills have to take as
    // long as one's own.
    battle.SetCurrentTeamID(turn);
    Use("skill21");
    for (const int step : {1, 2}) {
      Package("skill21", step, true);
      Value("skill21", 1, "101_1006", 20, -1, "A", kBlow);
      Package("skill21", step, false);
    }
    EndUse("skill21", attacker);
    // Two packages with one blow each take twice the interval from the table. Frames of 0.01
    // seconds measure it, and the tolerance allows for about six of them.
    EXPECT_NEAR(static_cast<float>(Play(0.01f)) * 0.01f, 2 * blow, 0.06f) << turn;
  }
}

TEST_F(Replay, ASuperSkillWaitsForItsAnnouncement) {
  Use("skill1002", 10023);
  Value("skill1002", 1, "101_1005", 10, -20);
  EndUse("skill1002");
  EXPECT_GE(Play(), 7);
  // The order matters: the announcement comes before the attacker's opening, and the light goes
  // back after the last hit.
  EXPECT_EQ(shown, "super 10023 hit1005 light ");
}

TEST_F(Replay, CountsTurns) {
  Protocol::TriggerStartFragment start;
  Protocol::TriggerEndFragment end;
  start.set_trigger("trigger_turn_start");
  end.set_trigger("trigger_turn_start");
  Protocol::TurnEvent turn;
  for (const auto& [team, hp] : {std::pair("10001", 20), {"101", 10}, {"10001", 0}}) {
    Send(start);
    Value("turn", 1, "101_1005", hp, -10);
    Send(end);
    turn.set_teamid(team);
    turn.set_mp(4);
    turn.set_cardnum(9);
    Send(turn);
  }
  Play();
  EXPECT_EQ(shown, "hit1005 hit1005 hit1005 ") << "nobody leaps for what a trigger does";
  // Half rounds count from 0, so three turn events lead to 2, and two half rounds make a round, so
  // RoundNum is 1.
  EXPECT_EQ(battle.halfRoundNum, 2);
  EXPECT_EQ(battle.RoundNum, 1);
  ASSERT_EQ(battle.Falls.size(), 1u);
  // The deadly blow arrives ahead of the third turn event and is still booked under 2.
  EXPECT_EQ(battle.Falls[0].round, 2);
  EXPECT_TRUE(battle.CheckTurnMe());
  EXPECT_EQ(battle.GetMyTeam()->ClientManamax, 4);
  EXPECT_EQ(battle.GetOtherTeam()->CardNum, 9);
}

TEST_F(Replay, TheLibraryOnlyGrowsBetweenDraws) {
  Protocol::CardLibEvent library;
  library.set_teamid("101");
  library.set_num(5);
  // With ty 1 the larger number wins: 8 stays 8 against the 5 of the event, and 3 becomes 5. With
  // ty 0 the 5 is taken as it is, even if that lowers the count.
  for (const auto& [before, ty, after] : {std::tuple(8, 1, 8), {3, 1, 5}, {8, 0, 5}, {3, 0, 5}}) {
    battle.GetOtherTeam()->CardNum = before;
    library.set_ty(ty);
    Send(library);
    Play();
    EXPECT_EQ(battle.GetOtherTeam()->CardNum, after);
  }
}

TEST_F(Replay, ARefusedCardComesBackAlsoOnceTheTurnHasEnded) {
  Protocol::BCard record;
  record.set_uid("skill21");
  record.set_cardid(10021);
  record.set_cellid("10001_1002");
  const PVP::CardPtr card = Cards().AddCard(record, PVP::TeamType::My);
  battle.SetTurnMe(false);
  for (const int reason : {6, 2}) {
    // The client takes the card out of the hand before the server has agreed. The refusal below
    // gives a reason but no card, so the client itself has to remember what to put back. The
    // second pass uses the same card again.
    Cards().TryRemoveCard(card);
    ASSERT_TRUE(Cards().GetCards(PVP::TeamType::My).empty());
    Protocol::ErrEvent refusal;
    refusal.set_ty(reason);
    Send(refusal);
    Play();
    EXPECT_EQ(Cards().GetCards(PVP::TeamType::My).size(), 1) << reason;
  }
}

/// Each costs a line in the log and nothing else: the last event always has its effect.
TEST_F(Replay, GoesOnAfterBrokenEvents) {
  google::protobuf::RepeatedPtrField<google::protobuf::Any> events;
  events.Add()->set_type_url("type.googleapis.com/Protocol.FromTheFuture");
  // An Any names its message after a slash, and this one has no slash.
  events.Add()->set_type_url("Protocol.TurnEvent");
  events.Add();
  events.Add()->set_type_url("type.googleapis.com/Protocol.AttributeEvent");
  // The bytes break off in the middle, so the type is known but the message cannot be parsed.
  events[3].set_value("\x12\xff");
  fight.RecvPBFrameMsg(events);
  Use("skill21", 987654);
  // The same uid as the use before it, this time with a card that exists. This is the use that
  // stays open.
  Use("skill21");
  Value("skill21", 77, "101_1005", 1, 1);
  Value("skill21", -1, "101_1005", 1, 1);
  Value("skill21", 1, "nobody", 0, 1);
  // No whole number can hold 1e30 or the NaN of the next line; one goes to an unknown team, the
  // other to a real role.
  Value("skill21", 2, "nobody", 1e30f, 1);
  Value("skill21", 1, "101_1006", std::numeric_limits<float>::quiet_NaN(), 1, "A", 987654);
  // The end of a package whose use has not begun; the talent, the trigger and skill98 below end
  // without a start as well.
  Package("skill99", 1, false);
  Protocol::StateEvent state;
  state.set_ownerid("nobody_at_all");
  Send(state);
  state.set_ownerid("nobody");
  state.set_ty(9);
  Send(state);
  Send(Protocol::TalentEndFragment());
  Send(Protocol::TriggerEndFragment());
  Send(Protocol::ErrEvent());
  Protocol::TurnEvent turn;  // the end of skill21 never comes
  turn.set_teamid("101");
  // A new turn closes the use that is still open, and that is what the log has to tell.
  Send(turn);
  Value("skill22", 1, "101_1005", 12, -18);
  EndUse("skill98");
  Play();
  // The last blow came through: 30 less 18.
  EXPECT_EQ(battle.GetRole("101_1005")->CurHp, 12);
  EXPECT_EQ(states_->GetState(), SceneState::PostMsg);
  EXPECT_TRUE(log.Has("The end of the use skill21 never came"));
  // One error in all, so the other broken events must be logged at a different level.
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);
}

// It does not return, and the tests go on after it, so the failure leaves the picture that calls
// it as an exception.
[[noreturn]] void UseMissingWidget() {
  engine::UsedEmpty(typeid(engine::Object));
}

TEST_F(Replay, DealsOnAfterACardThatCannotBeShown) {
  struct Hands : PVP::CardStage {
    void PlayAddCardAnim(const PVP::CardPtr& card, PVP::TeamType, PVP::Once) override {
      // The exception leaves before done has been called. A Once whose last copy is dropped runs
      // by itself, and this lets the dealing go on to the second card.
      if (card->Id == "first") UseMissingWidget();
    }
  };
  const PVP::OnStage<PVP::CardStage> hands{std::make_unique<Hands>()};
  Singleton<PvpNCardController>::Ref().Start();
  for (const char* uid : {"first", "second"}) {
    Protocol::CardGroupEvent drawn;
    drawn.set_teamid("10001");
    Add(drawn.mutable_cards(), uid, 10021, "10001_1002");
    Send(drawn);
    Play();
    EXPECT_TRUE(cards.GetCard(PVP::TeamType::My, uid)) << uid;
  }
  EXPECT_FALSE(Singleton<PvpNCardController>::Ref().IsCardPlaying());
  EXPECT_EQ(states_->GetState(), SceneState::PostMsg);
}

TEST_F(Replay, AnOfferThatCannotBeShownHoldsNothingUp) {
  struct Offers : PVP::CardStage {
    void CreateCardView(const PVP::CardPtr&, PVP::TeamType) override { UseMissingWidget(); }
  };
  const PVP::OnStage<PVP::CardStage> offers{std::make_unique<Offers>()};
  Protocol::ShowChooseCardEvent offer;
  offer.set_teamid("101");
  offer.set_ty(1);
  Add(offer.mutable_cards(), "one", 10051, "101_1005");
  Send(offer);
  // Sent behind the offer that fails, so it has its effect only if the replay does not wait for a
  // choice.
  Value("skill22", 1, "101_1005", 12, -18);
  Play();
  EXPECT_EQ(battle.GetRole("101_1005")->CurHp, 12);
  EXPECT_EQ(states_->GetState(), SceneState::PostMsg);
}

/// Whatever of it cannot be shown, a skill strikes, and so does the next.
TEST_F(Replay, StrikesUnseen) {
  // A local class cannot use the automatic variables of the function around it, so the name and
  // the check are static.
  static std::string_view missing;
  static const auto use = [](std::string_view what) {
    if (what == missing) UseMissingWidget();
  };
  struct Performs : PVP::PerformStage {
    float BeginSuperSkill(const PVP::RolePtr&, int) override {
      use("the announcement");
      return 0;
    }
    void OpenSkill(const PVP::SkillOpening&) override { use("the attacker"); }
    void ShowHit(const PVP::SkillHit&) override { use("the hit"); }
    void EndSuperSkill() override { use("the light"); }
  };
  struct Heroes : PVP::HeroStage {
    void RefreshRoleStatus(const PVP::RolePtr&) override { use("the fallen"); }
  };
  struct Bars {
    void OnHp(engine::Args) { use("the bar"); }
  } bars;
  MessageCenter::AddMsgListener(PVP::RoleEvent::UpdateHpEvent, &bars, &Bars::OnHp);
  const PVP::OnStage<PVP::PerformStage> performs{std::make_unique<Performs>()};
  const PVP::OnStage<PVP::HeroStage> heroes{std::make_unique<Heroes>()};
  for (const char* what :
       {"the announcement", "the attacker", "the bar", "the hit", "the light", "the fallen"}) {
    missing = what;
    const PVP::RolePtr first = battle.GetRole("101_1005"), second = battle.GetRole("101_1006"),
                       beside = battle.GetRole("101_1007");
    // The pass before has left 0, 12 and 25, so all three start again from 30.
    first->CurHp = second->CurHp = beside->CurHp = 30;
    Use("skill1002", 10023);
    Package("skill1002", 1, true);
    Value("skill1002", 1, "101_1005", 0, -30);
    Value("skill1002", 1, "101_1007", 25, -5);
    Package("skill1002", 1, false);
    EndUse("skill1002");
    Value("skill22", 1, "101_1006", 12, -18);
    Play();
    EXPECT_EQ(first->CurHp, 0) << what;
    EXPECT_EQ(beside->CurHp, 25) << what;
    EXPECT_EQ(second->CurHp, 12) << what;
    EXPECT_EQ(states_->GetState(), SceneState::PostMsg) << what;
    // Each pass begins with an empty fight, so that nothing left over from one failure can hide or
    // cause the next.
    fight.ExitFight();
    states_->SetState(SceneState::PostMsg, false);
  }
}

TEST_F(Replay, AHandThatFailsAtNewsLosesNoneOfThem) {
  struct Hand {
    void OnDie(std::string) { UseMissingWidget(); }
  } hand;
  MessageCenter::AddMsgListener(PVP::CardEvent::CardOwnerDieEvent, &hand, &Hand::OnDie);
  google::protobuf::RepeatedPtrField<google::protobuf::Any> events;
  Protocol::AttributeEvent blow;
  blow.set_ty(1);
  // The value is not set and reads as 0, so the blow kills, and the listener fails while the batch
  // is still being received.
  blow.set_skillid("skill21");
  blow.set_defcell("101_1005");
  events.Add()->PackFrom(blow);
  Protocol::TurnEvent turn;
  turn.set_teamid("101");
  // Both events travel in one batch: if the failure at the first ended the loop, the turn would be
  // lost with it.
  events.Add()->PackFrom(turn);
  engine::Guard("the dispatcher", [&] { fight.RecvPBFrameMsg(events); });
  Play();
  EXPECT_EQ(battle.GetRole("101_1005")->CurHp, 0);
  EXPECT_FALSE(battle.CheckTurnMe());
}

TEST_F(Replay, WhoComesBackGetsHisHandThoughHisHeroesCannotBeShown) {
  struct Heroes : PVP::HeroStage {
    void ReLoadRole(const PVP::RolePtr&) override { UseMissingWidget(); }
  };
  struct Hands : PVP::CardStage {
    void CreateCardView(const PVP::CardPtr& card, PVP::TeamType) override { shown += card->Id; }
    std::string shown;
  };
  const PVP::OnStage<PVP::HeroStage> heroes{std::make_unique<Heroes>()};
  auto made = std::make_unique<Hands>();
  const Hands& hands = *made;
  const PVP::OnStage<PVP::CardStage> shows{std::move(made)};
  Protocol::response1111 again = Start(2);
  Add(again.mutable_teams(0)->mutable_nowskills(), "skill21", 10021, "10001_1002", 2);
  // The snapshot restores the roles and the hand. The failure at a role must not keep the card
  // from its view.
  engine::Guard("the dispatcher", [&] { Net().ProcressEvent1111(again); });
  EXPECT_EQ(hands.shown, "skill21");
}

TEST_F(Replay, IsLeftThoughItsCardsCannotBeCleared) {
  struct Hands : PVP::CardStage {
    void Clear() override { UseMissingWidget(); }
  };
  const PVP::OnStage<PVP::CardStage> hands{std::make_unique<Hands>()};
  // The lock belongs to the hand and not to the battle, so it would last into the next one if the
  // failing Clear cut the exit short.
  Hand().Lock(HandLock::Moves);
  engine::Guard("the way home", [] { Net().ExitFight(); });
  EXPECT_FALSE(Hand().CheckLockCardTouch()) << "in the next battle";
  EXPECT_EQ(states_->GetState(), SceneState::None);
}

/// They have a result message of their own.
TEST_F(Replay, BattlesAmongFriendsHaveAnEnd) {
  Value("skill21", 1, "101_1005", 12, -18);
  Protocol::response1920 result;
  result.set_endtype(1);
  result.set_battleresult(1);
  result.set_battletype(static_cast<int>(PVP::BattleType::Psw_FairVs));
  Protocol::Lv1Msg frame;
  frame.mutable_fields()->set_cmdid(1920);
  frame.set_lv2msg(result.SerializeAsString());
  Singleton<PBNetMgr>::Ref().Dispatcher().OnDispatch(frame.SerializeAsString());
  EXPECT_EQ(states_->GetState(), SceneState::PostMsg) << "the last blow is still to come";
  // Play waits for PostMsg, but this battle comes to rest in EndFight, so a fixed ten seconds are
  // run instead.
  for (int i = 0; i < 100; ++i) {
    Step(1, 0.1f);
    states_->Update();
  }
  EXPECT_EQ(battle.GetRole("101_1005")->CurHp, 12);
  EXPECT_EQ(states_->GetState(), SceneState::EndFight);
  EXPECT_TRUE(battle.battleResult.IsWin);
}

TEST_F(Replay, LeavingInTheMiddleOfABlowIsSafe) {
  struct Exit {
    // Leaves the fight from inside the event that is being replayed. The blow in hand keeps its
    // effect, 12, while the one behind it, which would set 2, must be dropped.
    void OnHp() { Singleton<FightController>::Ref().ExitFight(); }
  } exit;
  MessageCenter::AddMsgListener(PVP::RoleEvent::UpdateHpEvent, &exit, &Exit::OnHp);
  Use("skill21");
  Value("skill21", 1, "101_1005", 12, -18);
  EndUse("skill21");
  Value("skill22", 1, "101_1005", 2, -10);
  Play();
  EXPECT_EQ(battle.GetRole("101_1005")->CurHp, 12);
}

TEST(SceneStates, ReturnToWhatWasBefore) {
  PVP::SceneStates states;
  states.SetState(SceneState::PostMsg, false);
  states.SetState(SceneState::Pause, true);
  states.Update();
  EXPECT_EQ(states.GetState(), SceneState::Pause);
  states.PopState();
  // One state was laid over PostMsg, so the second call finds nothing to go back to and must leave
  // PostMsg in place.
  states.PopState();
  EXPECT_EQ(states.GetState(), SceneState::PostMsg);
  // Nobody is left who would end this one.
  states.SetState(SceneState::CardShow, true);
  states.Update();
  EXPECT_EQ(states.GetState(), SceneState::PostMsg);
}

}  // namespace
