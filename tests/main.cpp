#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/core/log.h"
#include "engine/services/crash_report.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "tests/clean_up.h"

/// For the thread sanitizer, which cannot see how the threads of the software renderer wait for each other.
extern "C" const char* __tsan_default_suppressions() {
  return "race:swrast_dri.so\n";
}

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
#if !__has_feature(address_sanitizer) && !__has_feature(thread_sanitizer)  // they tell more
  engine::LeaveCrashReport("", arguments[0]);
#endif
  engine::SetLogLevel(engine::LogLevel::Off);  // tests read the log through a LogRecorder
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  setenv("LANG", "zh", 1);  // the game begins in it
  // Nothing of the person who runs them is read or written, and several runs at once do not meet: whatever a
  // test writes below testing::TempDir() stands in a folder of this run.
  const auto folder =
      std::filesystem::path(testing::TempDir()) / ("wendmark_tests_" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  setenv("TEST_TMPDIR", folder.c_str(), 1);
  engine::Device::SetPersistentFolder(folder);
  engine::Settings::Open({});
  testing::UnitTest::GetInstance()->listeners().Append(new CleanUp(folder));
  const int result = RUN_ALL_TESTS();
  std::filesystem::remove_all(folder);
  return result;
}
