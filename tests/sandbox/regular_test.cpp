#include "sandbox/evenings/regular.h"

#include "sandbox/evenings/evenings.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

/// Prices and rewards, as somebody meets them who pays nothing and wins every second battle.
TEST(Regulars, SeeSomethingNewForThreeMonthsAndReachTheFourthRankInTwo) {
  constexpr int kEvenings = 90, kDayOfTheRank = 60, kFourthRank = 4;
  const Evenings life(GameStage::Data(), {}, kEvenings);
  EXPECT_LE(life.LongestWait(), 2) << life.Text();
  EXPECT_GE(life.all[kDayOfTheRank - 1].best_rank, kFourthRank) << life.Text();
  EXPECT_TRUE(life.refused.empty()) << life.Text();
}

}  // namespace
}  // namespace sandbox
