#include "foundation/time_tools.h"
#include "sandbox/tables.h"
#include "tests/battle/battle_stage.h"
#include "tests/battle/theatre.h"

namespace {

using namespace Game;

/// Battles through the whole client, with every picture, motion and dialog. `bench/battle/replay.cpp` sees
/// hundreds of them.
class Performances : public BattleStage, public testing::WithParamInterface<unsigned> {
 protected:
  Performances() {
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/audio.bundle");
    Singleton<TimeTools>::Ref().UpdateServerTime(1'800'000'000'000);
  }

  static const sandbox::battle::Rules& Rules() {
    static const sandbox::battle::Rules rules{sandbox::Tables(Data())};
    return rules;
  }

  void See(unsigned seed) {
    SCOPED_TRACE("battle " + std::to_string(seed));
    ASSERT_TRUE(theatre.Begin(seed)) << theatre.Trouble();
    ASSERT_TRUE(theatre.SettleHands()) << theatre.Trouble();
    for (int plays = 0; !theatre.battle().IsOver(); ++plays) {
      ASSERT_TRUE(theatre.Play()) << theatre.Trouble();
      ASSERT_EQ(theatre.Trouble(), "") << "play " << plays;
    }
  }

  Theatre theatre{Rules()};
};

constexpr unsigned kBattles = 3;  // of each test: they run side by side

TEST_P(Performances, TellTheClientWhatTheServerKnows) {
  for (unsigned i = 0; i < kBattles; ++i) See(GetParam() * kBattles + i);
}

TEST_P(Performances, GoOnWhateverHappens) {
  theatre.Haunt();
  for (unsigned i = 0; i < kBattles; ++i) See(GetParam() * kBattles + i);
}

INSTANTIATE_TEST_SUITE_P(Battles, Performances, testing::Range(0u, 4u));

}  // namespace
