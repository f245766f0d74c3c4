/*
 * Keeps two copies of the server's clock and turns Unix times into dates, remainders and "ago"
 * texts. An update stores the server's time beside a local reading, and a query adds what has
 * passed locally since then. One copy is advanced by the time since start-up, the other by the
 * device's clock, so changing the device's clock moves only the second. The static helpers that
 * need the current time ask the shared instance, so their answers mean something only after a
 * first update.
 */
#include "foundation/time_tools.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/world.h"
#include "engine/ui/text.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"

namespace Game {

DESCRIBED(TimeTools)

namespace {

/// Real time since start-up, in whole milliseconds.
int64_t StartUpMs() {
  return engine::World::Exists() ? static_cast<int64_t>(engine::World::Get().Time.real_now * 1000) : 0;
}

TimeTools& Times() {
  return Singleton<TimeTools>::Ref();
}

}  // namespace

void TimeTools::UpdateServerTime(int64_t nowtime) {
  serverTimeMs_ = nowtime;
  updateTimeMs_ = StartUpMs();
  // A full update sets both copies, whereas UpdateServerTimePb alone leaves the first as it was.
  UpdateServerTimePb(nowtime);
}

void TimeTools::UpdateServerTimePb(int64_t nowtime) {
  serverTimeMsPb_ = nowtime;
  updateTimeMsPb_ = CreateCurTimeMs();
}

int64_t TimeTools::GetServerTime() const {
  // Both parts are cut to seconds before they are added, so this can lag a second behind the
  // milliseconds: 600 ms after a server time of 1700 ms it gives 0 + 1 = 1, though 2300 ms have
  // been reached.
  return (StartUpMs() - updateTimeMs_) / 1000 + serverTimeMs_ / 1000;
}
int64_t TimeTools::GetServerTimeMs() const {
  return StartUpMs() - updateTimeMs_ + serverTimeMs_;
}
int32_t TimeTools::GetServerTimeMsTolua() const {
  // Wraps instead of saturating: 3000000000 comes out as -1294967296. Only differences between
  // near values are meaningful.
  return static_cast<int32_t>(static_cast<uint32_t>(GetServerTimeMs()));
}
DateTime TimeTools::GetServerDateTime() const {
  return ConvertToDateTime(GetServerTime());
}
int64_t TimeTools::GetServerTimePb() const {
  return CreateCurTime() - updateTimeMsPb_ / 1000 + serverTimeMsPb_ / 1000;
}
int64_t TimeTools::GetServerTimeMsPb() const {
  return CreateCurTimeMs() - updateTimeMsPb_ + serverTimeMsPb_;
}

bool TimeTools::IsEqualOrGreaterThan(int64_t time) const {
  return GetServerTime() >= time;
}
bool TimeTools::IsDuringPeriod(int64_t startTime, int64_t endTime) const {
  const int64_t now = GetServerTime();
  return startTime <= now && now <= endTime;
}
bool TimeTools::IsCurMonth(int64_t time) const {
  const DateTime date = ConvertToDateTime(time), now = GetServerDateTime();
  // The year counts too, or the same month of last year would pass.
  return date.Month == now.Month && date.Year == now.Year;
}

DateTime TimeTools::ConvertToDateTime(int64_t timeStamp) {
  constexpr int64_t kLatest = 253402300799;  // the last second of the year 9999
  // Clamped before the multiplication, so that a huge time stamp cannot overflow it.
  return DateTime::FromUnixMs(std::clamp(timeStamp, -kLatest, kLatest) * 1000);
}
DateTime TimeTools::ConvertMsToDateTime(int64_t timeStampMs) {
  return DateTime::FromUnixMs(timeStampMs);
}
int64_t TimeTools::ConvertDateTimeToInt(const DateTime& time) {
  return time.UnixMs / 1000;
}
int64_t TimeTools::ConvertDateTimeToIntMs(const DateTime& time) {
  return time.UnixMs;
}
int64_t TimeTools::CreateCurTime() {
  return DeviceTimeMs() / 1000;
}
int64_t TimeTools::CreateCurTimeMs() {
  return DeviceTimeMs();
}
std::string TimeTools::GetTimeStampMs() {
  return std::to_string(DeviceTimeMs());
}

int TimeTools::GetCurMonth() {
  return Times().GetServerDateTime().Month;
}
int TimeTools::GetCurDay() {
  return Times().GetServerDateTime().Day;
}
DayOfWeek TimeTools::GetCurWeek() {
  return Times().GetServerDateTime().DayOfWeek;
}

bool TimeTools::Convert(int64_t endTime, int& days, int& hours, int& minutes) {
  days = hours = minutes = 0;
  const int64_t left = endTime - Times().GetServerTime();
  if (left < 1) return false;
  // With 93784 seconds left this gives 1 day, 2 hours and 3 minutes; the remaining 4 seconds are
  // dropped.
  days = static_cast<int>(left / 86400);
  hours = static_cast<int>(left / 3600 % 24);
  minutes = static_cast<int>(left / 60 % 60);
  return true;
}

std::string TimeTools::TimeText(int64_t time) {
  const int64_t passed = Times().GetServerTime() - time;
  struct Unit {
    int64_t seconds;
    const char* key;
  };
  // The largest unit comes first, and the first that fits wins: 7300 seconds give 2 hours. Less
  // than a minute, or a time still to come, falls through to "just now".
  for (const Unit& unit :
       {Unit{86400, "common_time_format_a-few-days-ago"}, Unit{3600, "common_time_format_a-few-hours-ago"},
        Unit{60, "common_time_format_a-few-minutes-ago"}})
    if (passed >= unit.seconds) return Format(LanguageMgr::LanguageUI(unit.key), passed / unit.seconds);
  return LanguageMgr::LanguageUI("common_time_format_just-now");
}

void TimeTools::SetTimeText(engine::Text& txt, int64_t time) {
  txt.SetText(TimeText(time));
}

}  // namespace Game
