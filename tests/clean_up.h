#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <optional>
#include <vector>

#include "engine/core/log.h"

/// Puts back after each test what the whole program shares: its singletons and settings, the device, the
/// screen, the sources of assets. So tests pass in any order, and no fixture has to tidy up after itself.
class CleanUp : public testing::EmptyTestEventListener {
 public:
  /// Remembers how everything stands when the program starts. `storage` is the folder of this run.
  explicit CleanUp(std::filesystem::path storage);

 private:
  template <class... T>
  void Keep(T&... variables) {
    (restore_.push_back([&variables, value = variables] { variables = value; }), ...);
  }

  void OnTestStart(const testing::TestInfo& info) override;
  void OnTestEnd(const testing::TestInfo& info) override;
  /// The folders of a device may belong to all tests of a suite.
  void OnTestSuiteEnd(const testing::TestSuite& suite) override;

  const std::filesystem::path storage_;
  std::optional<engine::LogRecorder> log_;  // shown when the test fails
  std::vector<std::function<void()>> restore_;
};
