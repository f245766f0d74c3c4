#include "sandbox/servers/watch.h"

#include <gtest/gtest.h>

#include <thread>

namespace sandbox {
namespace {

TEST(Watch, OneServerAtATimeAndTheNextTakesOver) {
  const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "wendmark_watch";
  std::filesystem::remove_all(folder);
  auto first = std::make_unique<Watch>(folder);
  ASSERT_TRUE(first->IsOnDuty());
  Watch second(folder);
  EXPECT_FALSE(second.IsOnDuty());

  std::thread starts([&] { first->Tell({.web = 81, .game = 82}); });
  const auto running = second.Running();
  starts.join();
  ASSERT_TRUE(running);
  EXPECT_EQ(running->web, 81);
  EXPECT_EQ(running->game, 82);

  std::thread ends([&] { first.reset(); });
  second.Relieve();
  ends.join();
  EXPECT_TRUE(second.IsOnDuty());
  EXPECT_FALSE(Watch(folder).IsOnDuty());
}

}  // namespace
}  // namespace sandbox
