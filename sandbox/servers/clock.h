#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "sandbox/servers/loop.h"

namespace sandbox {

/// The time of the game's world: the real one, and what a test has skipped. Every time that a client is told
/// comes from here; only waiting goes by real seconds. On the loop only.
class Clock {
 public:
  /// Where its days begin at midnight.
  enum class Place { Greenwich, Here };
  /// `stands_at`: seconds since 1970, at which it stands still until somebody advances it; 0: it goes.
  explicit Clock(Loop& loop, Place place = Place::Greenwich, int stands_at = 0)
      : place_(place), stands_at_(stands_at), timer_(loop.io) {}

  int64_t NowMs() const;
  int Now() const { return static_cast<int>(NowMs() / 1000); }
  /// Days are counted from the first one of 1970.
  int Today() const { return DayOf(Now()); }
  int DayOf(int time) const;
  int BeginOf(int day) const;
  int Midnight() const { return BeginOf(Today() + 1); }                      // the next one
  int Monday() const { return BeginOf(ThisMonday() + 7); }                   // the next one, too
  int ThisMonday() const { return Today() - (Today() - kFirstMonday) % 7; }  // a day
  int Month() const { return static_cast<int>(static_cast<unsigned>(Date().month())); }
  int Day() const { return static_cast<int>(static_cast<unsigned>(Date().day())); }  // of the month
  int NextMonth() const;                                                             // its beginning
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

  const Place place_;
  const int stands_at_;
  int64_t skipped_ = 0;  // milliseconds
  std::multimap<int64_t, std::function<void()>> due_;
  asio::steady_timer timer_;
};

}  // namespace sandbox
