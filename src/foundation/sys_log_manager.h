#pragma once

#include <deque>
#include <string>

namespace Game {

/// The client's own log lines, for the log dialog of testers; only the latest 500 are seen.
struct SysLogManager {
  static constexpr int MaxLogCount = 500;
  inline static std::deque<std::string> SysLogList;  // oldest first

  /// Takes over what has been logged since the first call; debug builds only, since nothing is forgotten.
  static void Collect();
  static void ClearLog() { SysLogList.clear(); }
  static int GetLogMaxNum();
  /// Counted from the oldest visible line; empty behind the newest.
  static std::string GetLog(int index);
  static std::string BuildLogString(int LogMaxNum);  // the last lines, joined as they are
  static std::string BuildAllLogString() { return BuildLogString(MaxLogCount); }
};

}  // namespace Game
