#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/describe.h"

namespace Game {

enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

/// A moment and how the device's calendar shows it: the time zone's offset is the one of that moment.
struct DateTime {
  int Year = 1970, Month = 1, Day = 1;
  int Hour = 0, Minute = 0, Second = 0, Millisecond = 0;
  ::Game::DayOfWeek DayOfWeek = ::Game::DayOfWeek::Thursday;
  int64_t UnixMs = 0;

  static DateTime FromUnixMs(int64_t unix_ms);
  /// The moment at which the device's clock and calendar show this.
  static DateTime Local(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
  static DateTime Now();

  /// "yyyy-MM-dd HH:mm:ss", also yy, M, d, H, h and hh (12 hours), m, s and fff; everything else stands for
  /// itself.
  std::string ToString(std::string_view format) const;

  DESCRIBE_RECORD(DateTime, FIELDS(Year, Month, Day, Hour, Minute, Second, Millisecond, DayOfWeek),
                  METHODS(ToString))
};

/// The device's clock in Unix milliseconds.
int64_t DeviceTimeMs();
/// Another clock in its place, for tests; none brings the device's own back.
void SetDeviceClock(std::function<int64_t()> clock);

}  // namespace Game
