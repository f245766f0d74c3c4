/*
 * Reckons time as a base plus the milliseconds skipped, and runs delayed actions by it. `Later`
 * files an action under its due time, and one timer waits for the earliest. Both the timer and a
 * deliberate skip go through `Advance`; when the clock stands still there is no timer, so only a
 * skip runs actions.
 */
#include "sandbox/servers/clock.h"

#include <fmt/format.h>

#include <algorithm>
#include <ctime>

namespace sandbox {

int64_t Clock::NowMs() const {
  using namespace std::chrono;
  if (stands_at_) return int64_t{1000} * stands_at_ + skipped_;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count() + skipped_;
}

int Clock::DayOf(int time) const {
  if (place_ == Place::Greenwich) return time / kDay;
  const std::time_t seconds = time;
  std::tm here{};
  localtime_r(&seconds, &here);
  // The offset makes it the local day: at 23:30 on day 0 in Greenwich, one hour east, (84600 +
  // 3600) / 86400 gives day 1.
  return static_cast<int>((seconds + here.tm_gmtoff) / kDay);
}

int Clock::BeginOf(int day) const {
  if (place_ == Place::Greenwich) return day * kDay;
  const std::chrono::year_month_day date = std::chrono::sys_days(std::chrono::days(day));
  std::tm here{};
  here.tm_year = static_cast<int>(date.year()) - 1900;
  here.tm_mon = static_cast<int>(static_cast<unsigned>(date.month())) - 1;
  here.tm_mday = static_cast<int>(static_cast<unsigned>(date.day()));
  // Lets `mktime` find out whether summer time holds on that date.
  here.tm_isdst = -1;
  return static_cast<int>(std::mktime(&here));
}

int Clock::NextMonth() const {
  using namespace std::chrono;
  const sys_days next = sys_days((Date().year() / Date().month() + months(1)) / 1);
  return BeginOf(static_cast<int>(next.time_since_epoch().count()));
}

std::string Clock::Season(int ago) const {
  const std::chrono::year_month month = Date().year() / Date().month() - std::chrono::months(ago);
  return fmt::format("{}-{:02}", static_cast<int>(month.year()), static_cast<unsigned>(month.month()));
}

void Clock::Later(float seconds, std::function<void()> action) {
  due_.emplace(NowMs() + static_cast<int64_t>(seconds * 1000), std::move(action));
  Wait();
}

void Clock::Advance(int seconds) {
  const int64_t end = NowMs() + int64_t{seconds} * 1000;
  while (!due_.empty() && due_.begin()->first <= end) {
    // An action sees its own due time. On a standing clock, `Advance(10)` with an action due in 3
    // seconds skips 3000 ms, runs it, then skips 7000.
    skipped_ += std::max<int64_t>(0, due_.begin()->first - NowMs());
    const std::function<void()> action = std::move(due_.begin()->second);
    // Taken out before it runs, since the action may call `Later` and change the map.
    due_.erase(due_.begin());
    action();
  }
  skipped_ += std::max<int64_t>(0, end - NowMs());
  Wait();
}

void Clock::Wait() {
  if (stands_at_) return;
  if (due_.empty()) return void(timer_.cancel());
  // Setting a new expiry cancels the earlier wait, whose handler then gets an error and does
  // nothing.
  timer_.expires_after(std::chrono::milliseconds(std::max<int64_t>(0, due_.begin()->first - NowMs())));
  timer_.async_wait([this](const asio::error_code& error) {
    if (!error) Advance(0);
  });
}

}  // namespace sandbox
