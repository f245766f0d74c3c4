#pragma once

#include <cstdint>
#include <string>

#include "engine/core/describe.h"
#include "foundation/date_time.h"

namespace engine {
class Text;
}

namespace Game {

/// The server's clock, kept from the login and heartbeat replies and advanced by the time since start-up.
/// `Singleton<TimeTools>`. Times are Unix times in UTC, in seconds unless the name says Ms. Main thread only.
class TimeTools {
 public:
  /// Milliseconds, as the server sends them.
  void UpdateServerTime(int64_t nowtime);
  void UpdateServerTimePb(int64_t nowtime);

  int64_t GetServerTime() const;
  int64_t GetServerTimeMs() const;
  /// The low 32 bits, for the scripts.
  int32_t GetServerTimeMsTolua() const;
  DateTime GetServerDateTime() const;
  /// Advanced by the device's clock instead: what every outgoing message header carries.
  int64_t GetServerTimePb() const;
  int64_t GetServerTimeMsPb() const;
  /// The latest time the server has told, in milliseconds.
  int64_t serverTimeMs() const { return serverTimeMs_; }

  bool IsEqualOrGreaterThan(int64_t time) const;
  bool IsDuringPeriod(int64_t startTime, int64_t endTime) const;  // both ends included
  bool IsCurMonth(int64_t time) const;

  static DateTime ConvertToDateTime(int64_t timeStamp);
  static DateTime ConvertMsToDateTime(int64_t timeStampMs);
  static int64_t ConvertDateTimeToInt(const DateTime& time);
  static int64_t ConvertDateTimeToIntMs(const DateTime& time);
  static int64_t CreateCurTime();
  static int64_t CreateCurTimeMs();
  static std::string GetTimeStampMs();
  static int GetCurMonth();
  static int GetCurDay();
  static DayOfWeek GetCurWeek();

  /// What is left until `endTime`, cut into whole parts; false with zeros once it is over.
  static bool Convert(int64_t endTime, int& days, int& hours, int& minutes);
  /// "3 hours ago", in the player's language.
  static std::string TimeText(int64_t time);
  static void SetTimeText(engine::Text& txt, int64_t time);

 private:
  int64_t serverTimeMs_ = 0;
  int64_t updateTimeMs_ = 0;  // time since start-up when that came
  int64_t serverTimeMsPb_ = 0;
  int64_t updateTimeMsPb_ = 0;  // the device's clock when that came

  DESCRIBE_RECORD(TimeTools, METHODS(UpdateServerTime, GetServerTime, GetServerTimeMs, GetServerTimeMsTolua,
                                     GetServerDateTime, GetServerTimePb, GetServerTimeMsPb, serverTimeMs,
                                     IsEqualOrGreaterThan, IsDuringPeriod, IsCurMonth, ConvertToDateTime,
                                     ConvertMsToDateTime, ConvertDateTimeToInt, ConvertDateTimeToIntMs,
                                     CreateCurTime, CreateCurTimeMs, GetTimeStampMs, TimeText))
};

}  // namespace Game
