/*
 * Converts between Unix milliseconds and the local calendar, and formats the result. Now and Local
 * both end in FromUnixMs, so the fields and UnixMs describe the same moment. Now takes its time
 * from DeviceTimeMs, which prefers a clock set by SetDeviceClock.
 */
#include "foundation/date_time.h"

#include <fmt/format.h>

#include <chrono>
#include <ctime>

namespace Game {

DESCRIBED(DateTime)

namespace {

// Made on first use, so it is ready even for callers that run during static initialisation.
std::function<int64_t()>& Clock() {
  static std::function<int64_t()> clock;
  return clock;
}

}  // namespace

int64_t DeviceTimeMs() {
  if (Clock()) return Clock()();
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

void SetDeviceClock(std::function<int64_t()> clock) {
  Clock() = std::move(clock);
}

DateTime DateTime::FromUnixMs(int64_t unix_ms) {
  int64_t seconds = unix_ms / 1000;
  int64_t rest = unix_ms % 1000;
  // Division rounds towards zero, so moments before 1970 need a borrow: -1 ms gives 0 and -1,
  // which become second -1 and 999 ms.
  if (rest < 0) rest += 1000, --seconds;
  const std::time_t time = seconds;
  std::tm local = {};
  localtime_r(&time, &local);
  DateTime date;
  date.Year = local.tm_year + 1900;
  date.Month = local.tm_mon + 1;
  date.Day = local.tm_mday;
  date.Hour = local.tm_hour;
  date.Minute = local.tm_min;
  date.Second = local.tm_sec;
  date.Millisecond = static_cast<int>(rest);
  // tm_wday counts from Sunday as 0, the order of the enum.
  date.DayOfWeek = static_cast<::Game::DayOfWeek>(local.tm_wday);
  date.UnixMs = unix_ms;
  return date;
}

DateTime DateTime::Local(int year, int month, int day, int hour, int minute, int second) {
  std::tm local = {};
  local.tm_year = year - 1900;
  local.tm_mon = month - 1;
  local.tm_mday = day;
  local.tm_hour = hour;
  local.tm_min = minute;
  local.tm_sec = second;
  // Lets mktime find out whether daylight saving applies on that date.
  local.tm_isdst = -1;
  return FromUnixMs(static_cast<int64_t>(std::mktime(&local)) * 1000);
}

DateTime DateTime::Now() {
  return FromUnixMs(DeviceTimeMs());
}

std::string DateTime::ToString(std::string_view format) const {
  std::string text;
  for (size_t i = 0; i < format.size();) {
    const char letter = format[i];
    // A run of one letter is one token and its length the width: "yyyy" is 4 wide.
    const size_t end = std::min(format.find_first_not_of(letter, i), format.size());
    const int width = static_cast<int>(end - i);
    const auto number = [&](int value) { text += fmt::format("{:0{}}", value, width); };
    switch (letter) {
      case 'y':
        number(width == 2 ? Year % 100 : Year);
        break;
      case 'M':
        number(Month);
        break;
      case 'd':
        number(Day);
        break;
      case 'H':
        number(Hour);
        break;
      case 'h':
        // Hours 0 and 12 both show as 12, and 13 as 1.
        number(Hour % 12 == 0 ? 12 : Hour % 12);
        break;
      case 'm':
        number(Minute);
        break;
      case 's':
        number(Second);
        break;
      case 'f':
        // Cuts from the left of three digits: 7 ms gives "007" for fff and "00" for ff.
        text += fmt::format("{:03}", Millisecond).substr(0, width);
        break;
      default:
        text += format.substr(i, width);
    }
    i = end;
  }
  return text;
}

}  // namespace Game
