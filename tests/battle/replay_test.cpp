#include "foundation/time_tools.h"
#include "sandbox/tables.h"
#include "tests/battle/battle_stage.h"
#include "tests/battle/theatre.h"

namespace {

using namespace Game;

/// Battles through the whole client, with every picture, motion and dialog.
class Performance : public BattleStage {
 protected:
  Performance() {
    for (const char* bundle : {"audio"})
      AssetBundleManager::Instance().LoadAssetBundle(std::string("assets/hotres/") + bundle + ".bundle");
    Singleton<TimeTools>::Ref().UpdateServerTime(1'800'000'000'000);
  }

  std::string Tree() {
    std::string text = world.SceneName();
    for (auto* root : world.Roots()) { text += "\n" + root->Name(); for (auto* c : root->Children()) text += "\n  " + c->Name(); }
    for (auto& l : log.Lines()) text += "\n" + l.text;
    return text;
  }
  static const sandbox::battle::Rules& Rules() {
    static const sandbox::battle::Rules rules{sandbox::Tables(Data())};
    return rules;
  }

  Theatre theatre{Rules()};
};

TEST_F(Performance, TheClientKnowsWhatTheServerKnowsAfterEveryPlay) {
  for (unsigned seed = 1; seed <= 30; ++seed) {
    SCOPED_TRACE("battle " + std::to_string(seed));
    ASSERT_TRUE(theatre.Begin(seed)) << theatre.Trouble() << Tree();
    ASSERT_TRUE(theatre.SettleHands()) << theatre.Trouble();
    for (int plays = 0; !theatre.battle().IsOver(); ++plays) {
      ASSERT_TRUE(theatre.Play()) << theatre.Trouble();
      ASSERT_EQ(theatre.Trouble(), "") << "play " << plays;
    }
  }
}

}  // namespace
