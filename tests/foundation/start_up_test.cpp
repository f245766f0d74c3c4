#include "foundation/start_up.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

int g_lives = 0;
struct Lively {
  Lively() { ++g_lives; }
};
const AtStart<Lively> kLivelyStarts("SomethingNew");
const AtLogout kLivelyForgets("SomethingNew", [] { g_lives = 0; });

TEST(StartUp, TakesAlongWhatHasNoPlaceInTheOrder) {
  StartUp::TouchSingletons();
  EXPECT_EQ(g_lives, 1);
  StartUp::ClearModels();
  EXPECT_EQ(g_lives, 0);
}

}  // namespace
}  // namespace Game
