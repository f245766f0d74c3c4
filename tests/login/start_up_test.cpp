#include "foundation/start_up.h"

#include <gtest/gtest.h>

#include "tests/login/login_flow.h"

namespace Game {
namespace {

int g_lives = 0;
struct Lively {
  Lively() { ++g_lives; }
};
const AtStart<Lively> kLivelyStarts("SomethingNew");
const AtLogout kLivelyForgets("SomethingNew", [] { g_lives = 0; });

TEST_F(LoginFlow, TakesAlongWhatHasNoPlaceInTheOrderOfStartAndLogout) {
  EXPECT_EQ(g_lives, 1);
  StartUp::ClearModels();
  EXPECT_EQ(g_lives, 0);
}

}  // namespace
}  // namespace Game
