/*
 * Registers a type and two logout actions at file scope and checks through flags that the type was
 * built and that `StartUp::ClearModels` runs the actions, even when one throws.
 */
#include "foundation/start_up.h"

#include <gtest/gtest.h>

#include "tests/login/login_flow.h"

namespace Game {
namespace {

bool g_lives = false, g_forgot = false, g_stumbles = false;
struct Lively {
  Lively() { g_lives = true; }
};
const AtStart<Lively> kLivelyStarts("SomethingNew");
// The exchange lowers the flag before the throw, so each arming spoils one logout only.
const AtLogout kStumbles("SomethingBroken", [] {
  if (std::exchange(g_stumbles, false)) throw std::runtime_error("it cannot forget");
});
const AtLogout kLivelyForgets("SomethingNew", [] { g_forgot = true; });

TEST_F(LoginFlow, TakesAlongWhatHasNoPlaceInTheOrderOfStartAndLogout) {
  EXPECT_TRUE(g_lives);
  g_forgot = false;  // others may have logged out before
  StartUp::ClearModels();
  EXPECT_TRUE(g_forgot);
}

TEST_F(LoginFlow, LogsOutThoughOneCannotForget) {
  g_forgot = false;
  g_stumbles = true;
  StartUp::ClearModels();
  EXPECT_TRUE(g_forgot);
}

}  // namespace
}  // namespace Game
