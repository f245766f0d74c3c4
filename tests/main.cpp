#include <gtest/gtest.h>

#include "engine/core/log.h"

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  engine::SetLogLevel(engine::LogLevel::Off);  // tests read the log through a LogRecorder
  return RUN_ALL_TESTS();
}
