/*
 * Checks that of two locks on one folder the first one holds it, that the second learns the ports
 * from it, and that the second takes over once the first is gone.
 */
#include "sandbox/servers/accounts_lock.h"

#include <gtest/gtest.h>

#include <thread>

namespace sandbox {
namespace {

TEST(AccountsLock, OneServerAtATimeAndTheNextTakesOver) {
  const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "wendmark_lock";
  std::filesystem::remove_all(folder);
  auto first = std::make_unique<AccountsLock>(folder);
  ASSERT_TRUE(first->IsOurs());
  AccountsLock second(folder);
  EXPECT_FALSE(second.IsOurs());

  // Told from another thread, since Running may be called before the ports are known and still has
  // to return them.
  std::thread starts([&] { first->Tell({.web = 81, .game = 82}); });
  const auto running = second.Running();
  starts.join();
  ASSERT_TRUE(running);
  EXPECT_EQ(running->web, 81);
  EXPECT_EQ(running->game, 82);

  std::thread ends([&] { first.reset(); });
  second.WaitForIt();
  ends.join();
  EXPECT_TRUE(second.IsOurs());
  // A third lock on the folder is refused, so the second one really holds it now.
  EXPECT_FALSE(AccountsLock(folder).IsOurs());
}

}  // namespace
}  // namespace sandbox
