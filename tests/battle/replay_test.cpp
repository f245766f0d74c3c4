/*
 * Plays whole battles of a RefereedBattle through a Theatre into the client, then compares what
 * the client's models and its screen say with what the referee knows. Performance is the shared
 * fixture: it owns the theatre, and See() begins a battle by its number, settles the opening hands
 * and plays until the referee calls it over, looking for trouble after each play. Tests steer it
 * beforehand through `join`, `settle` and `theatre.each_frame`, a callback that watches or steps
 * in while frames pass. Settings such as LookOn(), Haunt() or Garble() come before the part of the
 * battle they are meant to affect. The parameterised suites take the battle's number, a way home
 * or a lesson as their parameter.
 */
#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "battle/around/ui_battle_trial_mode_view.h"
#include "battle/control/pvp_control_ui_layer.h"
#include "battle/control/pvp_role_click.h"
#include "battle/control/role_buff_item.h"
#include "battle/control/stage_view.h"
#include "battle/control/ui_battle_emoji_view.h"
#include "battle/control/ui_battle_turn_start.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/stage.h"
#include "battle/perform/hero_pos.h"
#include "battle/perform/hero_voice_and_tips.h"
#include "battle/perform/pvp_scene.h"
#include "battle/view/pvp_base_card_view.h"
#include "config/skill_tables.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/button.h"
#include "foundation/audio_mgr.h"
#include "foundation/debug_model.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/people/friend_model.h"
#include "model/player/tutorial_model.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "sandbox/battle/pace.h"
#include "sandbox/battle/think.h"
#include "sandbox/tables.h"
#include "tasks/tutorial_controller.h"
#include "tasks/ui_tutorial_layer.h"
#include "tests/battle/battle_stage.h"
#include "tests/battle/theatre.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/layer_manager.h"

namespace {

using namespace Game;

/// Battles through the whole client, with every picture, motion and dialog. `bench/battle/replay.cpp` sees
/// hundreds of them.
class Performance : public BattleStage {
 protected:
  // The member `theatre` is built before this body runs, so it exists before the scene manager is
  // created here. The fixed server time gives each test the same clock to start from.
  Performance() {
    GameSceneManager::Create();
    engine::SetLogLevel(engine::LogLevel::Off);  // which the manager has raised
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/audio.bundle");
    Singleton<TimeTools>::Ref().UpdateServerTime(1'800'000'000'000);
  }
  void TearDown() override {
    theatre.each_frame = nullptr;  // it looks at what the test has left behind
    BattleStage::TearDown();
  }

  // Built at the first call and then shared by the tests of this process. A RefereedBattle keeps a
  // reference to its rules, so they have to outlive each theatre, which a static does.
  static const sandbox::battle::Rules& Rules() {
    static const sandbox::battle::Rules rules{sandbox::Tables(Data())};
    return rules;
  }

  /// Somebody else looks on.
  void LookOn() {
    // 77 is neither the player (10001) nor the rival (101), so the account belongs to no side, and
    // the battle is told whose eyes it is watched through. Nothing here undoes it, so whoever
    // calls it stays an onlooker for the rest of the test.
    Singleton<PlayerModel>::Ref().AccountInfo.userId = 77;
    battle.WatcherUserID = 10001;
  }
  // `play` is the step repeated until the end, by default Theatre::Play. A failed ASSERT leaves
  // only this function, so a caller that loops over battles goes on to the next one; the trace
  // says which battle failed. Trouble is asked for after each play, so that the first play that
  // went wrong is the one reported.
  void See(unsigned seed, bool (Theatre::*play)() = &Theatre::Play) {
    SCOPED_TRACE("battle " + std::to_string(seed));
    ASSERT_TRUE(theatre.Begin(seed, join)) << theatre.Trouble();
    ASSERT_TRUE((theatre.*settle)()) << theatre.Trouble();
    for (int plays = 0; !theatre.battle().IsOver(); ++plays) {
      ASSERT_TRUE((theatre.*play)()) << theatre.Trouble();
      ASSERT_EQ(theatre.Trouble(), "") << "play " << plays;
    }
  }

  // How See() gets past the opening hands. A test that wants another way sets this before it calls
  // See().
  bool (Theatre::*settle)() = &Theatre::SettleHands;
  Theatre::Join join = Theatre::Join::New;
  Theatre theatre{Rules()};
};

// The parameter picks the battle: some tests use it as the seed itself, others multiply it by
// kBattles to get a range of seeds.
class Performances : public Performance, public testing::WithParamInterface<unsigned> {};

// No tutorial is on record here, unlike in CutLessons, which puts one there.
TEST_F(Performance, BeginsForBeginnersToo) {
  Singleton<TutorialModel>::Ref().InitTutorial({});
  See(1);
}

// Hides first and shows afterwards: the second pass proves that the root can still be reached and
// switched on once it has been inactive.
TEST_F(Performance, HasItsSceneryBackWhenTestersHaveHiddenIt) {
  ASSERT_TRUE(theatre.Begin(1)) << theatre.Trouble();
  DebugModel& switches = Singleton<DebugModel>::Ref();
  for (const bool show : {false, true}) {
    switches.SetIsShowScene(show);
    EXPECT_EQ(PvpScene::Instance()->sceneObjRoot->ActiveSelf(), show);
  }
}

// Test number p plays the seeds p * kBattles + i. With 2 battles and the parameters 0 to 3 that
// gives 0 and 1, 2 and 3, up to 6 and 7, so no seed is played twice within a test.
constexpr unsigned kBattles = 2;  // of each test: they run side by side

TEST_P(Performances, TellTheClientWhatTheServerKnows) {
  // The fixture has turned logging off. Without warnings switched on again, the check of the log
  // below would pass whatever happened.
  engine::SetLogLevel(engine::LogLevel::Warning);
  for (unsigned i = 0; i < kBattles; ++i) See(GetParam() * kBattles + i);
  EXPECT_FALSE(log.Has("ExecutePopMsg error")) << "FightController has no handler for one of the events";
}

/// While they are dealt, the first turn waits: else the decks count them twice. And whoever comes into a
/// battle while its scene is loaded sees them once.
TEST_F(Performance, OpenWithHandsThatAreSettledAtOnce) {
  using Join = Theatre::Join;
  // Watched has to come last: LookOn() changes the account for the rest of the test, and the other
  // two ways need the player himself.
  for (const Join way : {Join::New, Join::Again, Join::Watched})
    for (const bool at_once : {false, true}) {
      SCOPED_TRACE("join " + std::to_string(static_cast<int>(way)) + (at_once ? " at once" : ""));
      // The callback of the pass before refers to that pass's `settled`, which no longer exists,
      // so it goes before anything can run a frame.
      theatre.each_frame = nullptr;
      theatre.Leave();
      if (way == Join::Watched) LookOn();
      bool settled = false;
      // Answers for both sides once, either in the first frame that comes or in the first one in
      // which cards are being dealt. `settled` is set before Tell(), so that a frame run from
      // there could not answer again. This happens inside Begin(), which is why `settled` is
      // asserted straight after it.
      theatre.each_frame = [&] {
        if (settled || !(at_once || Singleton<PvpNCardController>::Ref().IsCardPlaying())) return;
        settled = true;
        for (const int side : {1, 0}) theatre.Tell(theatre.battle().AnyExchange(side));
      };
      ASSERT_TRUE(theatre.Begin(1, way)) << theatre.Trouble();
      ASSERT_TRUE(settled);
      EXPECT_EQ(theatre.Trouble(), "");
      for (const PVP::TeamType side : PVP::kSides)
        EXPECT_EQ(battle.GetTeam(side)->CardNum, battle.GetTeam(side)->CardLibraryNum);
    }
}

TEST_F(Performance, GoOnFromAnOpeningHandThatCameTwice) {
  ASSERT_TRUE(theatre.Begin(1)) << theatre.Trouble();
  // The hands are still open at this point, so coming back brings the opening hand a second time.
  // Settling and one play then show that the battle is not stuck.
  theatre.ComeBack();
  ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
  ASSERT_TRUE(theatre.SettleHands()) << theatre.Trouble();
  ASSERT_TRUE(theatre.Play()) << theatre.Trouble();
  EXPECT_EQ(theatre.Trouble(), "");
}

/// Whatever a battle has moved, covered or opened, the next one finds as if it were the first in this scene.
TEST_F(Performance, ARehearsalBeginsAgainAsIfNothingHadBeen) {
  // Goes by place first and by hero second, so the list is ordered by where heroes stand and not
  // by who they are. Two heroes that swap places leave it unchanged, provided that each figure
  // really moved to its new place. Four places on two sides give the eight values asserted below.
  const auto places = [&] {
    std::vector<float> all;
    for (int place = 0; place < PVP::kHeroPlaces; ++place)
      for (const PVP::RolePtr& role : battle.GetAllRoles())
        if (role->Pos == place && role->heroPos) all.push_back(role->heroPos->Object().Position().x);
    return all;
  };
  const auto may_end = [] { return Find("btnTurn")->Get<engine::Button>()->interactable; };
  ASSERT_TRUE(theatre.Begin(4) && theatre.SettleHands()) << theatre.Trouble();
  ASSERT_TRUE(UIBattleTrialModeView::Load(*LayerManager::GetInstance().GetRootCanvas()));
  const std::vector<float> home = places();
  ASSERT_EQ(home.size(), 8u);
  // At least twelve plays, so that there is something to clear away, and then on until it is the
  // player's turn.
  for (int plays = 0; plays < 12 || !battle.CheckTurnMe(); ++plays)
    ASSERT_TRUE(theatre.Play()) << theatre.Trouble();
  ASSERT_FALSE(theatre.battle().IsOver());

  // He is remembered by his CellId, because his place is about to change: {1, 0, 2, 3} swaps the
  // first two, so the hero from place 0 has to be found at place 1.
  const std::string first = battle.GetMyTeam()->Roles[0]->CellId;
  theatre.Rearrange({1, 0, 2, 3});
  ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
  EXPECT_EQ(theatre.Trouble(), "");
  EXPECT_EQ(battle.GetRole(first)->Pos, 1);
  EXPECT_EQ(places(), home) << "each stands where his place is";
  // Gives the turn button time to open again; the wait is in frames, so it does not depend on the
  // speed of the machine.
  for (int frames = 0; frames < 90; ++frames) theatre.Frame();
  EXPECT_TRUE(may_end());

  engine::World::Get().FindComponent<PvpRoleClick>()->ShowHeroInfoTipsDialog(battle.GetRole(first));
  // Written straight into the referee's battle, past Apply(), so no event tells the client. It can
  // learn of the 3 only from what ComeBack() brings. Index 1 is where the hero of the open sheet
  // stands since the swap.
  theatre.battle().now.heroes[1].health = 3;
  theatre.ComeBack();
  ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
  const engine::Object* health = Find("TextHp");
  ASSERT_TRUE(health) << "the sheet stays open";
  EXPECT_TRUE(health->Get<engine::Text>()->text.starts_with("3/")) << "and says what is so now";

  // Starts a countdown that ends 12 after the present server time, so it is still running when the
  // battle begins again. TextTime is checked to be visible first, or its absence afterwards would
  // prove nothing.
  const int soon = static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime()) + 12;
  MessageCenter::DispatchMessage(PVP::RoleEvent::RoundTimer, std::string("10001"), soon);
  EXPECT_TRUE(Find("TextTime")->Active());
  // The same seed as at the start, so the places can be compared with `home` once more.
  ASSERT_TRUE(theatre.BeginAgain(4)) << theatre.Trouble();
  EXPECT_FALSE(Find("TextTime")->Active()) << "the old turn's time no longer runs";
  EXPECT_EQ(places(), home);
  EXPECT_FALSE(may_end()) << "first he chooses his hand";
  const PVP::Cards hand = cards.GetCards(PVP::TeamType::My);
  EXPECT_GE(hand.size(), 3u);
  // A card without a view, or a view without its text, counts as a failure instead of being
  // followed as a null pointer.
  for (const PVP::CardPtr& card : hand) {
    const engine::Object* words = card->CardView ? card->CardView->Object().FindBelow("UiDesc") : nullptr;
    EXPECT_TRUE(words && words->Active()) << card->Name << " does not say what it does";
  }
  ASSERT_TRUE(theatre.SettleHands() && theatre.Play()) << theatre.Trouble();
  EXPECT_EQ(theatre.Trouble(), "");
}

TEST_F(Performance, ARehearsalThatBeginsAgainMutesNobodyAndHasNoSmallTalkToSkip) {
  ASSERT_TRUE(theatre.Begin(1)) << theatre.Trouble();
  engine::World::Get().FindComponent<UIBattleEmojiView>()->OnEnemyEmojiToggleClicked();
  // Both exchanges are told directly instead of through SettleHands(), so that the loop below can
  // stop in the very frame in which the button for skipping the talk appears.
  for (const int side : {1, 0}) theatre.Tell(theatre.battle().AnyExchange(side));
  const auto shows = [](const char* name) { return Find(name)->Active(); };
  for (int frames = 0; frames < 300 && !shows("BtnSkipHeroChat"); ++frames) theatre.Frame();
  // Both have to be in sight before the new beginning, or finding them gone afterwards would say
  // nothing about it.
  ASSERT_TRUE(shows("BtnSkipHeroChat") && shows("EnemyEmojiState"));
  ASSERT_TRUE(theatre.BeginAgain(1)) << theatre.Trouble();
  EXPECT_FALSE(shows("BtnSkipHeroChat"));
  EXPECT_FALSE(shows("EnemyEmojiState"));
}

TEST_F(Performance, HandAndButtonsStayWhileASuperSkillIsAnnounced) {
  ASSERT_TRUE(theatre.Begin(1) && theatre.SettleHands()) << theatre.Trouble();
  const engine::Object* hand = Find("MyHand");
  ASSERT_TRUE(hand);
  PVP::Stage::Performs().BeginSuperSkill(battle.GetMyTeam()->Roles[0], 0);
  // Looks at each of the 22 frames and not just at the last, since a short fade would be over by
  // then. Without a CanvasGroup above it nothing can fade the hand, so a null `view` passes.
  for (int frames = 0; frames < 22; ++frames) {
    theatre.Frame();
    const auto* view = hand->GetAbove<engine::CanvasGroup>();
    ASSERT_TRUE(!view || view->alpha == 1) << "whoever pauses a replay now could not go on";
  }
}

TEST_F(Performance, TheWayOutOfAHeldReplayIsOpen) {
  ASSERT_TRUE(theatre.Begin(1) && theatre.SettleHands()) << theatre.Trouble();
  // Time all but stands still, as in a held replay. The cover has to go and the toast has to
  // appear all the same, so neither may depend on scaled time: 90 frames at this scale are worth
  // less than a hundredth of one ordinary frame.
  engine::World::Get().Time.scale = 0.0001f;
  LayerManager::ShowLayer(LayerType::UI_SettingsLayer_Prefab, LayerKind::PopUpTapOutside);
  theatre.Frame();
  ASSERT_TRUE(Find("Cover"));
  for (int frames = 0; frames < 90; ++frames) theatre.Frame();
  EXPECT_FALSE(Find("Cover")) << "the book stays closed";
  ToastManage::MakeUIText("Copied");
  for (int frames = 0; frames < 20; ++frames) theatre.Frame();
  const auto* tip = engine::World::Get().FindComponent<GameManaTips>();
  ASSERT_TRUE(tip);
  EXPECT_EQ(tip->text->Object().GetAbove<engine::CanvasGroup>()->alpha, 1) << "nobody sees it";
  engine::World::Get().Time.scale = 1;
}

TEST_F(Performance, WordsAreWholeAtTheEdgeOfTheScreen) {
  engine::SetScreenSize({1280, 720});
  ASSERT_TRUE(theatre.Begin(1) && theatre.SettleHands()) << theatre.Trouble();
  for (const PVP::RolePtr& role : battle.GetAllRoles())
    PVP::Stage::Heroes().ShowWords(role, "A state with a long name");
  for (int frames = 0; frames < 12; ++frames) theatre.Frame();
  for (const PVP::RolePtr& role : battle.GetAllRoles()) {
    const auto* toast = role->heroPos->GetMiddleBip()->GetBelow<ToastText>();
    ASSERT_TRUE(toast);
    // The width is divided by `unit` to get the text's local measure, and by 2 because the ends
    // are taken at equal distances from its origin. A preferred width of 300 with a unit of 100
    // gives ends at -1.5 and 1.5. Both are then projected through the scene camera and have to
    // land within the 1280 pixels set above.
    const float half = toast->text->PreferredWidth() / toast->text->unit / 2;
    for (const float end : {-half, half}) {
      const engine::Vec3 place = toast->text->Object().LocalToWorld({end, 0, 0});
      const float x = StageView::SceneCamera()->WorldToScreen(place).x;
      EXPECT_TRUE(x >= 0 && x <= 1280) << role->CellId << ": " << x;
    }
  }
}

TEST_F(Performance, TheFirstTurnBeginsWhileHeroesAreStillTalking) {
  AudioMgr::Create();
  ASSERT_TRUE(theatre.Begin(2)) << theatre.Trouble();
  const auto speaks = [&] { return world.FindComponent<HeroVoiceAndTips>() != nullptr; };
  bool spoke = false, acts = false, spoke_meanwhile = false;
  // Waits for the first frame in which the player may act after somebody has spoken, and notes
  // whether a bubble is still there in that same frame. `acts` then ends the search, so later
  // frames cannot change the answer.
  theatre.each_frame = [&] {
    spoke |= speaks();
    const auto* hud = world.FindComponent<PvpControlUILayer>();
    if (acts || !spoke || !hud || !hud->MayAct()) return;
    acts = true;
    const auto* bubble = world.FindComponent<HeroVoiceAndTips>();
    spoke_meanwhile = bubble;
    // A lower order is drawn first, so the hud with its cards lies above the bubble.
    if (bubble)
      EXPECT_LT(bubble->Get<engine::Canvas>()->Order(), hud->GetUIRootCanvas()->Order()) << "it covers cards";
  };
  ASSERT_TRUE(theatre.SettleHands()) << theatre.Trouble();
  EXPECT_TRUE(acts && spoke_meanwhile);
}

TEST_F(Performance, NobodyAnswersWhoeverWasSilenced) {
  const engine::Object& audio = AudioMgr::Create()->Object();
  const auto is_heard = [&] {
    return std::ranges::any_of(audio.GetAllBelow<engine::SoundSource>(), &engine::SoundSource::IsPlaying);
  };
  ASSERT_TRUE(theatre.Begin(2)) << theatre.Trouble();
  const auto speaks = [] { return engine::World::Get().FindComponent<HeroVoiceAndTips>() != nullptr; };
  bool silenced = false, answered = false;
  // The answer is looked for before `silenced` is set, so the bubble that is being silenced does
  // not count as its own answer. Step(0) at the end lets the destroyed bubble go without time
  // passing; else the next frame could take it for a new one.
  theatre.each_frame = [&] {
    if (silenced) answered |= speaks();
    if (silenced || !speaks()) return;
    silenced = true;
    EXPECT_TRUE(is_heard());
    Singleton<PvpSceneController>::Ref().StopAllHeroChatTips();
    EXPECT_FALSE(is_heard());
    engine::World::Get().Step(0);  // what is destroyed goes with its frame
  };
  ASSERT_TRUE(theatre.SettleHands()) << theatre.Trouble();
  // Leaves time for an answer that would come late.
  for (int frames = 0; frames < 60; ++frames) theatre.Frame();
  EXPECT_TRUE(silenced);
  EXPECT_FALSE(answered);
}

TEST_F(Performance, CountsTheRivalsLibraryWhileHeExchangesHisHand) {
  constexpr int kRival = 1;
  bool has_exchanged = false;
  int missing = 0;
  // The rival's team does not exist in the first frames, hence the null check. `missing` keeps the
  // largest shortfall seen: a count of 20 beside a library of 21 would give 1, while a count above
  // the library leaves it at 0.
  theatre.each_frame = [&] {
    const PVP::TeamPtr rival = Battle().GetOtherTeam();
    if (!rival) return;
    missing = std::max(missing, rival->CardLibraryNum - rival->CardNum);
    // Picks the moment when the shown count is still two above the library, so the exchange falls
    // in the middle of the dealing. He gives back his whole hand, which moves as many cards as an
    // exchange can.
    if (has_exchanged || rival->CardNum != rival->CardLibraryNum + 2) return;
    has_exchanged = true;  // while his hand is still dealt
    RefereedBattle::Intention all{.kind = RefereedBattle::Intention::Kind::Exchange, .side = kRival};
    for (const auto& card : theatre.battle().now.sides[kRival].hand) all.cards.push_back(card.uid);
    theatre.Tell(all);
  };
  ASSERT_TRUE(theatre.Begin(3));
  EXPECT_TRUE(has_exchanged);
  EXPECT_EQ(missing, 0);
}

TEST_F(Performance, TakeAboutAsLongAsTheServerBelieves) {
  const sandbox::battle::Pace pace{sandbox::Tables(Data())};
  ASSERT_TRUE(theatre.Begin(1) && theatre.SettleHands()) << theatre.Trouble();
  float believed = 0;
  double seen = 0;
  while (!theatre.battle().IsOver()) {
    const RefereedBattle::Intention wish = theatre.battle().AnyPlay();
    sandbox::battle::Events events;
    // A trial run just for the events, from which the pace estimates a length. The battle itself
    // moves on with Tell() below.
    sandbox::battle::Apply(Rules(), theatre.battle().now, wish, &events);
    const double before = theatre.watched;
    theatre.Tell(wish);
    ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
    // The player's own plays and whatever is not a play are performed too, but stay out of both
    // sums.
    if (wish.kind != sandbox::battle::Intention::Kind::Play || wish.side == 0) continue;
    believed += pace.LengthOf(events);
    seen += theatre.watched - before;
  }
  // The ratio may lie between 0.75 and 1.25: 90 believed against 100 seen passes with 0.9, 130
  // against 100 does not. The sums run over the whole battle, so single plays may be further off.
  EXPECT_NEAR(believed / seen, 1, 0.25) << "a rival who waits too long is dull, one who hurries is not seen";
}

/// A rival with the pauses of a Room plays against somebody who watches everything to its end.
class RivalTurns : public Performance {
 protected:
  // Plays one battle and adds the length of the rival's turns to `seconds`, as somebody at the
  // screen would measure them. The rival acts by the clock, on an estimate of when the player has
  // seen everything; the player acts once Watch() has really shown it all. Two clocks are
  // therefore kept apart: `theatre.watched` is what has passed, `seen` what the rival believes.
  void Play(unsigned seed) {
    ASSERT_TRUE(theatre.Begin(seed) && theatre.SettleHands()) << theatre.Trouble();
    double began = 0;
    bool was_his = false;
    // Measures from the change to the rival's turn to the change away from it, as the client's
    // model shows it. That is later than in the referee's battle whenever performances are still
    // queued.
    theatre.each_frame = [&] {
      const bool is_his = battle.CurTeamID == "101";
      if (is_his && !was_his) began = theatre.watched;
      if (was_his && !is_his) seconds.push_back(theatre.watched - began);
      was_his = is_his;
    };
    double seen = theatre.watched;
    int plays = 0;
    while (!theatre.battle().IsOver()) {
      const sandbox::battle::Battle& now = theatre.battle().now;
      // Copied, because `now` is a reference and Tell() moves the battle behind it; the copy is
      // what tells afterwards whether the turn has ended.
      const int turn = now.half_rounds;
      const bool is_ai = now.turn == 1;
      // The last argument goes through 0, 50 and 100 with the seed: seed 5 leaves 2, which gives
      // 100. So the twelve seeds of the test use each value four times.
      const auto wish = sandbox::battle::Think(Rules(), now, now.turn, static_cast<int>(seed % 3 * 50));
      const bool is_play = wish.kind == sandbox::battle::Intention::Kind::Play;
      if (is_ai) {
        // Any(101) gives 0 to 100, so `luck` runs from 0 to 1 with both ends included.
        const float luck = static_cast<float>(theatre.battle().Any(101)) / 100;
        // Waits out what is believed to be still unseen, then the thinking time less the hint.
        // With 10 watched, 12 as `seen`, 3 to think and a hint of 1 that makes 2 + 3 - 1 = 4. The
        // hint's time is added for plays, so the end of a turn comes that much sooner.
        Wait(seen - theatre.watched + pace_.Thinks(plays > 0, luck) - pace_.kHint);
        if (is_play) Wait(pace_.kHint);
      } else {
        ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
        if (!is_play) battle.SetTurnMe(false);  // as his button does
      }
      sandbox::battle::Events events;
      // `now` is const here, so this yields the events and leaves the battle as it is until
      // Tell().
      sandbox::battle::Apply(Rules(), now, wish, &events);
      // New events start when the earlier ones are believed to be over, or now if that is past.
      // With `seen` at 12 and a length of 3, the result is 15 if 10 have been watched, but 17 if
      // 14 have.
      seen = std::max(seen, theatre.watched) + pace_.LengthOf(events);
      theatre.Tell(wish);
      // Counts the plays within one turn, since Thinks() is told whether this is the first. It
      // falls back to 0 as soon as `half_rounds` has moved on.
      plays = theatre.battle().now.half_rounds == turn ? plays + is_play : 0;
    }
    ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
    // The callback refers to `began` and `was_his`, which end with this function, while the
    // theatre lives on to the next seed.
    theatre.each_frame = nullptr;
  }

  std::vector<double> seconds;  // from "his turn" to "your turn", of each

 private:
  // Runs whole frames, so it may end up to one frame late. A time of zero or less runs none, which
  // happens when the player is already further than the rival believes.
  void Wait(double time) {
    for (const double until = theatre.watched + time; theatre.watched < until;) theatre.Frame();
  }

  const sandbox::battle::Pace pace_{sandbox::Tables(Data())};
};

TEST_F(RivalTurns, TakeFourteenSecondsAtMostButForOneInTwenty) {
  // Short frames, because turns are timed by the frames in which they change.
  theatre.frame = 1 / 60.f;
  // ASSERT inside Play() leaves only Play(); this wrapper ends the test as well. The turns of all
  // twelve battles are gathered in the same list.
  for (unsigned seed = 0; seed < 12; ++seed) ASSERT_NO_FATAL_FAILURE(Play(seed));
  ASSERT_GT(seconds.size(), 60u);
  const auto longer = std::ranges::count_if(seconds, [](double time) { return time > 14; });
  // A share and not a fixed number: of 100 turns five may be longer than 14 seconds, of 61 three.
  // The assertion above makes sure that there are enough turns for a share to mean something.
  EXPECT_LE(static_cast<double>(longer), 0.05 * static_cast<double>(seconds.size()));
}

// One way a battle can end for whoever sits at the screen. The flags default to a battle that he
// played himself and won, so a row names just what differs, up to its last special flag.
struct WayHome {
  const char* name;
  PVP::BattleType type;
  bool is_won = true, is_watched = false, is_replay = false, is_cut = false;
};

class WaysHome : public Performance, public testing::WithParamInterface<WayHome> {};

/// From the last blow through the result, the rank and the offer of friendship.
TEST_P(WaysHome, AreOpen) {
  const WayHome& way = GetParam();
  theatre.result_type = static_cast<int>(way.type);
  FriendModel::Friend rival;
  rival.friendID = 101;
  Singleton<FriendModel>::Ref().AppendOne(FriendModel::EnumFriendType::Recent, rival);
  if (way.is_watched || way.is_replay) LookOn();
  if (way.is_replay) {
    ASSERT_TRUE(theatre.SeeAgain(1)) << theatre.Trouble();
  } else {
    ASSERT_TRUE(theatre.Begin(1, way.is_watched ? Theatre::Join::Watched : Theatre::Join::New));
    ASSERT_TRUE(theatre.SettleHands()) << theatre.Trouble();
    battle.GetOtherTeam()->isAI = false;
    if (way.is_cut) theatre.Haunt(Theatre::Ghosts::Life);
    // `is_won` serves as the side that gives up: true is 1, the rival, so the player wins; false
    // is 0, the player himself.
    theatre.Tell({.kind = RefereedBattle::Intention::Kind::GiveUp, .side = static_cast<int8_t>(way.is_won)});
  }
  bool was_offered = false;
  // The offer may open and close again while GoHome() runs, so it is looked for in each frame and
  // remembered.
  theatre.each_frame = [&] { was_offered |= LayerManager::IsOpen(LayerType::FriendBattleRequest); };
  EXPECT_TRUE(theatre.GoHome()) << LayerManager::GetCurLayerIntent()->LayerType.Name();
  // Whoever has played is offered friendship, whether he won, lost or was cut off. Onlookers and
  // those who see a replay are not.
  EXPECT_EQ(was_offered, !way.is_watched && !way.is_replay);
}

INSTANTIATE_TEST_SUITE_P(Battles, WaysHome,
                         testing::Values(WayHome{"practice", PVP::BattleType::Training},
                                         WayHome{"standard", PVP::BattleType::Standard},
                                         WayHome{"lost", PVP::BattleType::Standard, false},
                                         WayHome{"ranked", PVP::BattleType::Ranking, false},
                                         WayHome{"cut", PVP::BattleType::Standard, true, false, false, true},
                                         WayHome{"watched", PVP::BattleType::Ranking, true, true},
                                         WayHome{"replay", PVP::BattleType::Standard, true, false, true}),
                         [](const auto& row) { return std::string(row.param.name); });

TEST_P(Performances, LetThePlayerDoWhateverIsAllowed) {
  // Here the opening hand is settled by hand too; the haunted test below leaves it to the default
  // and does just its plays by hand.
  settle = &Theatre::SettleByHand;
  theatre.each_frame = [] {
    const engine::Object *end = Find("btnTurn"), *glow = Find("Fx_CountDownEffect");
    if (end && !end->Get<engine::Button>()->interactable)
      EXPECT_FALSE(glow->Active()) << "nothing calls for a press that does nothing";
  };
  See(GetParam(), &Theatre::PlayByHand);
}

TEST_P(Performances, LetThePlayerActWhateverHappens) {
  theatre.Haunt(Theatre::Ghosts::Life);
  See(GetParam(), &Theatre::PlayByHand);
}

TEST_P(Performances, CanBeWatched) {
  LookOn();
  join = Theatre::Join::Watched;
  // Collects the titles over the whole battle. A set is enough, since each turn start repeats one
  // of two texts, and at the end exactly these two must be in it: one for each side's name.
  std::set<std::string> announced;
  theatre.each_frame = [&] {
    if (const auto* end = Find("btnTurn"))
      EXPECT_FALSE(end->Get<engine::Button>()->interactable || Find("Fx_CountDownEffect")->Active())
          << "only his friend ends the turn";
    const auto* turn = engine::World::Get().FindComponent<UIBattleTurnStart>();
    if (!turn) return;
    const auto* title = turn->Object().FindBelow("Title")->Get<engine::Text>();
    announced.insert(title->text);
    EXPECT_FALSE(title->tags) << "players choose their names";
  };
  See(GetParam());
  const auto turn_of = [](const PVP::TeamPtr& team) {
    return Format(LanguageMgr::LanguageUI("battle_turn_watched"), team->LangNickName());
  };
  EXPECT_EQ(announced, (std::set{turn_of(battle.GetMyTeam()), turn_of(battle.GetOtherTeam())}));
}

/// Somebody reads about a hero while others play, and while the connection is lost.
TEST_P(Performances, KeepAnOpenSheetTrue) {
  // Odd seeds look on and even ones play, so both kinds of sheet are covered by the same test.
  if (GetParam() % 2) {
    LookOn();
    join = Theatre::Join::Watched;
  }
  ASSERT_TRUE(theatre.Begin(GetParam(), join) && theatre.SettleHands()) << theatre.Trouble();
  const RefereedBattle& truth = theatre.battle();
  int read = 0;
  for (int plays = 0; !theatre.battle().IsOver(); ++plays) {
    // Goes round the cells, so that heroes of both sides get their turn. The sheet is opened
    // before the play and read after it, which is what shows whether it keeps up.
    const int cell = plays % sandbox::battle::kCells;
    LayerManager::Close(LayerType::UIBattleRoleInfoTips);
    engine::World::Get().FindComponent<PvpRoleClick>()->ShowHeroInfoTipsDialog(
        battle.GetRole(truth.stream.CellId(truth.now, cell)));
    ASSERT_TRUE(theatre.Play()) << theatre.Trouble();
    // Play 0 is included, so each battle loses its line at least once with a sheet open.
    if (plays % 7 == 0) theatre.ComeBack();
    ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
    theatre.Frame();
    if (!LayerManager::IsOpen(LayerType::UIBattleRoleInfoTips)) continue;  // he had to choose, or it is over

    const sandbox::battle::Hero& hero = truth.now.heroes[cell];
    const std::string& health = Find("TextHp")->Get<engine::Text>()->text;
    EXPECT_TRUE(health.starts_with(std::to_string(hero.health) + "/")) << health << " of " << hero.health;
    // Multisets, because a hero can have two states with the same name and the same turns left,
    // and the sheet has to list both.
    std::multiset<std::string> lasts, told;
    for (const sandbox::battle::State& state : hero.states) {
      const auto* row = Cfg_SkillState_JsonReader::GetConfig(Rules().state(state).id);
      // These rows are not expected on the sheet, so a line for one of them would fail the
      // comparison below.
      if (row->hide == 1 || row->mark == 5) continue;
      const int turns = sandbox::battle::TurnsLeft(Rules(), truth.now, cell, state);
      const bool is_counted = turns != sandbox::battle::kForGood;
      // Written as a name and a number: 2 turns left give "2", none left gives "over", and a state
      // for good gives nothing after the space.
      lasts.insert(row->name() + " " + (turns == 0 ? "over" : is_counted ? std::to_string(turns) : ""));
    }
    for (const RoleBuffItem* line : Find("TipsRoot")->GetAllBelow<RoleBuffItem>()) {
      const auto text = [&](const char* name) {
        return line->Object().FindBelow(name)->Get<engine::Text>()->text;
      };
      std::string number = text("TextTurns");
      // Brings the shown text into the same form. The word for "over" is compared first, as it
      // would lose its letters below; otherwise just the digits stay, so "2 turns" becomes "2" and
      // a text without digits becomes empty, like a state for good.
      if (number == LanguageMgr::LanguageUI("battle_role_over"))
        number = "over";
      else
        std::erase_if(number, [](char letter) { return letter < '0' || letter > '9'; });
      told.insert(text("TextBuffName") + " " + number);
    }
    ASSERT_EQ(told, lasts) << "of hero " << cell << " after play " << plays;
    read += static_cast<int>(told.size());
  }
  // Two empty lists are equal as well, so this makes sure that enough lines were really read.
  EXPECT_GT(read, 20);
}

TEST_P(Performances, CanBeSeenAgain) {
  LookOn();
  ASSERT_TRUE(theatre.SeeAgain(GetParam())) << theatre.Trouble();
  EXPECT_EQ(theatre.Trouble(), "");
}

/// Everything in sight by what it is, what it says or shows, and where.
using Sight = std::multimap<std::string, engine::Vec2>;

// Walks down from `object` and notes what can be seen. Something switched off or faded out hides
// whatever is below it, so the walk stops there. The key is made of the parent's name, the
// object's name and its words or picture, so a changed text counts as another thing, not as the
// same one changed.
void LookAt(const engine::Object& object, Sight& seen) {
  const auto* group = object.Get<engine::CanvasGroup>();
  const bool is_scenery = object.Name() == "sceneObjRoot";  // where gulls fly
  if (!object.ActiveSelf() || (group && group->alpha == 0) || is_scenery) return;
  for (engine::Component* component : object.Components()) {
    const auto* drawn = engine::As<engine::Drawable>(component);
    if (!drawn || !drawn->Running() || drawn->color.a == 0) continue;
    const auto* text = engine::As<engine::Text>(component);
    const auto* image = engine::As<engine::Image>(component);
    const std::string look = text ? text->text : image && image->sprite ? image->sprite->name : "";
    seen.emplace(object.Parent()->Name() + "/" + object.Name() + ": " + look, object.Position());
  }
  for (const engine::Object* child : object.Children()) LookAt(*child, seen);
}

bool Shows(const Sight& sight, const Sight::value_type& thing) {
  constexpr float kNear = 0.5f;  // figures and cards sway
  const auto [first, last] = sight.equal_range(thing.first);
  return std::any_of(first, last,
                     [&](const auto& one) { return glm::distance(one.second, thing.second) < kNear; });
}

/// The same battle before and after the line was lost: what he sees, also in the screens that he may open.
class LostLines : public Performance, public testing::WithParamInterface<unsigned> {
 protected:
  LostLines() { theatre.opening = 600; }

  /// One sight after the other: words fade, hands point.
  using Look = std::array<Sight, 4>;

  void Wait(int frames) {
    for (; frames > 0; --frames) theatre.Frame();
  }

  // Follows a fixed timetable, so that two calls can be compared: 15 frames for the emoji, 60 + 30
  // for each of three dialogs, 300 of waiting and 30 after each of four looks, 705 in all. Things
  // that depend on how long he has been idle are thus equally far along both times.
  Look LookAround() {
    constexpr int kUntilHeHesitates = 300;
    engine::Input::Get().Move({5, 5});  // no card lies there
    Sight dialogs;
    MessageCenter::DispatchMessage(kEmojiShown, {.ID = 1, .IconPath = "icon.speaker"}, false);
    Wait(15);
    LookAt(*Find("EnemyEmojiTips"), dialogs);
    // Shows a dialog, notes what is below `part` once it has had time to open, and closes it
    // before the next one. A failed ASSERT leaves just this lambda, so the remaining dialogs are
    // still looked at.
    const auto open = [&](const LayerType& type, std::string_view part, auto show) {
      show();
      Wait(60);
      const engine::Object* shown = Find(part);
      ASSERT_TRUE(shown) << type.Name();
      LookAt(*shown, dialogs);
      LayerManager::Close(type);
      Wait(30);
    };
    open(LayerType::UIBattleCardHistoryLayer, "TranRoot", [] { Net().ShowBattleCardHistoryLayer(); });
    open(LayerType::UIBattleStatusHelpLayer, "ScrollView", [] { Net().ShowBattleStatusHelpLayer(); });
    open(LayerType::UIBattleResultInfoLayer, "UI_Battle_ResultInfoLayer_Prefab", [&] {
      battle.CreateDefauleBattleShowLog();
      Net().ShowBattleResultInfoLayer(battle.battleType);
    });
    Wait(kUntilHeHesitates);
    Look look;
    // Each look starts with what the dialogs showed. They are closed by now, and Lost() counts a
    // thing as lasting when it is in all four.
    for (Sight& sight : look) {
      sight = dialogs;
      for (const engine::Object* root : world.Roots()) LookAt(*root, sight);
      Wait(30);
    }
    return look;
  }

  /// What stays in sight in `from`, and never shows in `to`.
  static std::string Lost(const Look& from, const Look& to) {
    // Makes the test for one thing, to be asked of each sight in a look.
    const auto shows = [](const auto& thing) {
      return [&](const Sight& sight) { return Shows(sight, thing); };
    };
    std::string lines;
    // The first sight is enough to start from, since what stays has to be in it. Being in all of
    // `from` leaves out what was fading anyway, and being in none of `to` allows for something
    // that comes and goes: one appearance in four is enough.
    for (const auto& thing : from.front())
      if (std::ranges::all_of(from, shows(thing)) && std::ranges::none_of(to, shows(thing)))
        lines += fmt::format("{} at {:.1f} {:.1f}\n", thing.first, thing.second.x, thing.second.y);
    return lines;
  }

  // Compares the screen before and after in both directions, so things that vanish and things that
  // are added are both reported. Odd seeds sign in again, even ones come back.
  void LoseLine(const std::string& when) {
    SCOPED_TRACE(when);
    // On the rival's turns he is made to aim at a random hero of the other team, so that the lost
    // line also has to keep that. Before the first turn and on the player's own there is no such
    // hero to pass.
    const bool may_aim = battle.halfRoundNum >= 0 && !battle.CheckTurnMe();
    theatre.Aim(may_aim ? battle.GetRandomRole(PVP::TeamType::Other)->CellId : "");
    const Look before = LookAround();
    GetParam() % 2 ? theatre.SignInAgain() : theatre.ComeBack();
    ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
    const Look after = LookAround();
    EXPECT_EQ(Lost(before, after), "") << "is gone " << when;
    EXPECT_EQ(Lost(after, before), "") << "is new " << when;
  }
};

TEST_P(LostLines, ChangeNothingInABattle) {
  ASSERT_TRUE(theatre.Begin(GetParam())) << theatre.Trouble();
  engine::World::Get().FindComponent<UIBattleEmojiView>()->OnEnemyEmojiToggleClicked();
  // Kept, because the same choice is used twice: marked on the screen first, so the marks have to
  // survive the lost line, and told to the client after the button has been pressed.
  const RefereedBattle::Intention mine = theatre.battle().AnyExchange(0);
  ASSERT_TRUE(theatre.Mark(mine));
  LoseLine("with cards to exchange");
  Tap("BtnOk");
  theatre.Tell(mine);
  LoseLine("while his rival exchanges his");
  theatre.Tell(theatre.battle().AnyExchange(1));
  ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
  // The line is lost at play 0 and at each tenth after it.
  for (int plays = 0; !theatre.battle().IsOver(); ++plays) {
    if (plays % 10 == 0) LoseLine("at play " + std::to_string(plays));
    ASSERT_TRUE(theatre.Play()) << theatre.Trouble();
  }
}

INSTANTIATE_TEST_SUITE_P(Battles, LostLines, testing::Range(0u, 4u));

// A hint and the moment it belongs to. `level` is the one tutorial that login reports, `type` the
// hint that has to appear then, and `round` the round in which it is awaited on the player's turn.
struct CutLesson {
  const char* name;
  int level;
  TutorialType type;
  int round;
};

class CutLessons : public Performance, public testing::WithParamInterface<CutLesson> {};

TEST_P(CutLessons, AreGivenAgain) {
  const CutLesson& lesson = GetParam();
  Protocol::response1002 login;
  login.mutable_pyr()->add_tutorials()->set_tutorialid(lesson.level);
  Singleton<TutorialModel>::Ref().InitTutorial(login.pyr().tutorials());
  // Waits up to 150 frames for the hint and stops as soon as it is there. One that is just leaving
  // does not count, or a closed hint could pass for a new one. When none is expected, the full 150
  // frames go by.
  const auto is_given = [&] {
    const auto told = [&] {
      const auto* hint = engine::World::Get().FindComponent<UITutorialLayer>();
      return hint && !hint->IsLeaving() && hint->GetType() == lesson.type;
    };
    for (int frames = 0; frames < 150 && !told(); ++frames) theatre.Frame();
    return told();
  };
  ASSERT_TRUE(theatre.Begin(1)) << theatre.Trouble();
  // The hint about the hand belongs to the choice of the opening hand, so nothing may be settled
  // before it; its `round` is not used.
  if (lesson.type != TutorialType::InitHandCards) {
    ASSERT_TRUE(theatre.SettleHands()) << theatre.Trouble();
    while (battle.RoundNum != lesson.round || !battle.CheckTurnMe())
      ASSERT_TRUE(theatre.Play()) << theatre.Trouble();
  }
  ASSERT_TRUE(is_given());
  theatre.ComeBack();
  ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
  EXPECT_TRUE(is_given());
  // So far the hint was merely cut off, and it had to return. Now it is closed, gets a frame to
  // go, and must not return after the same loss of the line.
  Singleton<TutorialController>::Ref().CloseTutorial(false);
  theatre.Frame();
  theatre.ComeBack();
  ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
  EXPECT_FALSE(is_given()) << "he has read it";
}

// "frames" and "deck" report the same level and differ in the round: one hint is due in round 0,
// the other in round 1.
INSTANTIATE_TEST_SUITE_P(
    Hints, CutLessons,
    testing::Values(CutLesson{"hand", TutorialModel::Count, TutorialType::InitHandCards, 0},
                    CutLesson{"frames", TutorialModel::Level3, TutorialType::ColoredCards, 0},
                    CutLesson{"mana", TutorialModel::Level2, TutorialType::ManaIncreased, 1},
                    CutLesson{"deck", TutorialModel::Level3, TutorialType::CardCount, 1}),
    [](const auto& row) { return std::string(row.param.name); });

TEST_P(Performances, GoOnWhateverHappens) {
  theatre.Haunt();
  // The same seeds as the undisturbed battles above, so a failure found just here points to the
  // haunting.
  for (unsigned i = 0; i < kBattles; ++i) See(GetParam() * kBattles + i);
}

TEST_P(Performances, SurviveWhateverTheServerSays) {
  // Set before Begin(), so the opening messages are garbled as well.
  theatre.Garble(true);
  ASSERT_TRUE(theatre.Begin(GetParam())) << theatre.Trouble();
  ASSERT_TRUE(theatre.SettleHands()) << theatre.Trouble();
  for (int plays = 1; !theatre.battle().IsOver(); ++plays) {
    ASSERT_TRUE(theatre.Play()) << theatre.Trouble();
    // `plays` starts at 1, so this goes on at 10, 20 and so forth. In between the client is not
    // compared with the server, since garbled messages may leave it behind; once it has come back
    // and watched, it has to agree again.
    if (plays % 10 || theatre.battle().IsOver()) continue;
    theatre.ComeBack();
    ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
    ASSERT_EQ(theatre.Trouble(), "") << "play " << plays;
  }
}

// Four parameters, 0 to 3, for each of the tests above that are written for Performances.
INSTANTIATE_TEST_SUITE_P(Battles, Performances, testing::Range(0u, 4u));

}  // namespace
