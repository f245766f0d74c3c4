#include "sandbox/regular.h"

#include "sandbox/evenings.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

/// Prices and rewards, as somebody meets them who comes every evening and wins every second battle.
class NinetyEvenings : public testing::TestWithParam<bool> {};

TEST_P(NinetyEvenings, BringSomethingNewAgainAndAgain) {
  constexpr int kFourthRank = 4;
  const Evenings life(GameStage::Data(), {.buys = GetParam()}, 90);
  EXPECT_LE(life.LongestWait(), 2) << life.Text();
  EXPECT_GE(life.all[59].best_rank, kFourthRank) << life.Text();
  EXPECT_TRUE(life.refused.empty()) << life.Text();
}

INSTANTIATE_TEST_SUITE_P(Of, NinetyEvenings, testing::Bool(),
                         [](const auto& row) { return row.param ? "ABuyer" : "ASaver"; });

}  // namespace
}  // namespace sandbox
