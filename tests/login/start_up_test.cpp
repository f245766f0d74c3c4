#include "foundation/start_up.h"

#include <gtest/gtest.h>

#include "tests/login/login_flow.h"

namespace Game {
namespace {

bool g_lives = false, g_forgot = false;
struct Lively {
  Lively() { g_lives = true; }
};
const AtStart<Lively> kLivelyStarts("SomethingNew");
const AtLogout kLivelyForgets("SomethingNew", [] { g_forgot = true; });

TEST_F(LoginFlow, TakesAlongWhatHasNoPlaceInTheOrderOfStartAndLogout) {
  EXPECT_TRUE(g_lives);
  g_forgot = false;  // others may have logged out before
  StartUp::ClearModels();
  EXPECT_TRUE(g_forgot);
}

}  // namespace
}  // namespace Game
