#include "foundation/time_tools.h"
#include "model/tutorial_model.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "sandbox/battle/pace.h"
#include "sandbox/tables.h"
#include "tests/battle/battle_stage.h"
#include "tests/battle/theatre.h"
#include "ui/stack/game_scene_manager.h"

namespace {

using namespace Game;

/// Battles through the whole client, with every picture, motion and dialog. `bench/battle/replay.cpp` sees
/// hundreds of them.
class Performance : public BattleStage {
 protected:
  Performance() {
    GameSceneManager::Create();
    engine::SetLogLevel(engine::LogLevel::Off);  // which the manager has raised
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/audio.bundle");
    Singleton<TimeTools>::Ref().UpdateServerTime(1'800'000'000'000);
  }

  static const sandbox::battle::Rules& Rules() {
    static const sandbox::battle::Rules rules{sandbox::Tables(Data())};
    return rules;
  }

  /// Somebody else looks on.
  void LookOn() {
    Singleton<PlayerModel>::Ref().AccountInfo.userId = 77;
    battle.WatcherUserID = 10001;
  }
  void See(unsigned seed, bool (Theatre::*play)() = &Theatre::Play) {
    SCOPED_TRACE("battle " + std::to_string(seed));
    ASSERT_TRUE(theatre.Begin(seed, road)) << theatre.Trouble();
    ASSERT_TRUE((theatre.*settle)()) << theatre.Trouble();
    for (int plays = 0; !theatre.battle().IsOver(); ++plays) {
      ASSERT_TRUE((theatre.*play)()) << theatre.Trouble();
      ASSERT_EQ(theatre.Trouble(), "") << "play " << plays;
    }
  }

  bool (Theatre::*settle)() = &Theatre::SettleHands;
  Theatre::Road road = Theatre::Road::New;
  Theatre theatre{Rules()};
};

class Performances : public Performance, public testing::WithParamInterface<unsigned> {};

TEST_F(Performance, BeginsForBeginnersToo) {
  Singleton<TutorialModel>::Ref().InitTutorial({});
  See(1);
}

constexpr unsigned kBattles = 2;  // of each test: they run side by side

TEST_P(Performances, TellTheClientWhatTheServerKnows) {
  for (unsigned i = 0; i < kBattles; ++i) See(GetParam() * kBattles + i);
}

TEST_F(Performance, GoOnFromAnOpeningHandThatCameTwice) {
  ASSERT_TRUE(theatre.Begin(1)) << theatre.Trouble();
  theatre.ComeBack();
  ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
  ASSERT_TRUE(theatre.SettleHands()) << theatre.Trouble();
  ASSERT_TRUE(theatre.Play()) << theatre.Trouble();
  EXPECT_EQ(theatre.Trouble(), "");
}

TEST_F(Performance, TakeAboutAsLongAsTheServerBelieves) {
  const sandbox::battle::Pace pace{sandbox::Tables(Data())};
  ASSERT_TRUE(theatre.Begin(1) && theatre.SettleHands()) << theatre.Trouble();
  float believed = 0;
  double seen = 0;
  while (!theatre.battle().IsOver()) {
    const RefereedBattle::Intention wish = theatre.battle().AnyPlay();
    sandbox::battle::Events events;
    sandbox::battle::Apply(Rules(), theatre.battle().now, wish, &events);
    const double before = theatre.watched;
    theatre.Tell(wish);
    ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
    if (wish.side == 0 || wish.kind != sandbox::battle::Intention::Kind::Play) continue;
    believed += pace.LengthOf(events);
    seen += theatre.watched - before;
  }
  EXPECT_NEAR(believed / seen, 1, 0.25) << "a rival who waits too long is dull, one who hurries is not seen";
}

TEST_P(Performances, LetThePlayerDoWhateverIsAllowed) {
  settle = &Theatre::SettleByHand;
  See(GetParam(), &Theatre::PlayByHand);
}

TEST_P(Performances, LetThePlayerActWhateverHappens) {
  theatre.Haunt(Theatre::Ghosts::Life);
  See(GetParam(), &Theatre::PlayByHand);
}

TEST_P(Performances, CanBeWatched) {
  LookOn();
  road = Theatre::Road::Watched;
  See(GetParam());
}

TEST_P(Performances, CanBeSeenAgain) {
  LookOn();
  ASSERT_TRUE(theatre.SeeAgain(GetParam())) << theatre.Trouble();
  EXPECT_EQ(theatre.Trouble(), "");
}

TEST_P(Performances, GoOnWhateverHappens) {
  theatre.Haunt();
  for (unsigned i = 0; i < kBattles; ++i) See(GetParam() * kBattles + i);
}

TEST_P(Performances, SurviveWhateverTheServerSays) {
  theatre.Garble(true);
  ASSERT_TRUE(theatre.Begin(GetParam())) << theatre.Trouble();
  ASSERT_TRUE(theatre.SettleHands()) << theatre.Trouble();
  for (int plays = 1; !theatre.battle().IsOver(); ++plays) {
    ASSERT_TRUE(theatre.Play()) << theatre.Trouble();
    if (plays % 10 || theatre.battle().IsOver()) continue;
    theatre.ComeBack();
    ASSERT_TRUE(theatre.Watch()) << theatre.Trouble();
    ASSERT_EQ(theatre.Trouble(), "") << "play " << plays;
  }
}

INSTANTIATE_TEST_SUITE_P(Battles, Performances, testing::Range(0u, 4u));

}  // namespace
