#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "sandbox/loop.h"

namespace sandbox {

/// The time of the game's world: the real one, and what a test has skipped. On the loop only.
class Clock {
 public:
  explicit Clock(Loop& loop) : timer_(loop.io) {}

  int64_t NowMs() const;
  int Now() const { return static_cast<int>(NowMs() / 1000); }
  /// Days begin at midnight in Greenwich, like those of the client's countdowns.
  int Today() const { return Now() / kDay; }
  int Midnight() const { return (Today() + 1) * kDay; }                                   // the next one
  int Monday() const { return (Today() + 7 - (Today() - kFirstMonday + 7) % 7) * kDay; }  // the next one, too
  int Month() const { return static_cast<int>(static_cast<unsigned>(Date().month())); }
  int NextMonth() const;  // its beginning
  /// "2026-12"; `ago`: so many months earlier.
  std::string Season(int ago = 0) const;

  void Later(float seconds, std::function<void()> action);
  /// Skips so much time. What was due on the way happens in its order and at its time.
  void Advance(int seconds);

  static constexpr int kDay = 24 * 60 * 60;

 private:
  static constexpr int kFirstMonday = 4;  // of 1970
  std::chrono::year_month_day Date() const { return std::chrono::sys_days(std::chrono::days(Today())); }
  void Wait();

  int64_t skipped_ = 0;  // milliseconds
  std::multimap<int64_t, std::function<void()>> due_;
  asio::steady_timer timer_;
};

}  // namespace sandbox
