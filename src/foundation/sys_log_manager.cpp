/*
 * Copies recorded log lines into a shared list and hands out the newest, singly or joined.
 */
#include "foundation/sys_log_manager.h"

#include <algorithm>

#include "engine/core/log.h"

namespace Game {

void SysLogManager::Collect() {
  static const engine::LogRecorder recorder;
  // Counts the lines already looked at, including those below Info. ClearLog leaves it alone, so
  // cleared lines do not come back.
  static size_t taken = 0;
  const auto lines = recorder.Lines();
  for (; taken < lines.size(); ++taken)
    if (lines[taken].level >= engine::LogLevel::Info) SysLogList.push_back(lines[taken].text);
}

int SysLogManager::GetLogMaxNum() {
  return std::min<int>(static_cast<int>(SysLogList.size()), MaxLogCount);
}

std::string SysLogManager::GetLog(int index) {
  if (index < 0 || index >= GetLogMaxNum()) return "";
  // With 700 lines kept, 500 are visible and index 0 is element 200.
  return SysLogList[SysLogList.size() - GetLogMaxNum() + index];
}

std::string SysLogManager::BuildLogString(int LogMaxNum) {
  std::string text;
  const int size = static_cast<int>(SysLogList.size());
  for (int i = std::max(0, size - LogMaxNum); i < size; ++i) text += SysLogList[i];
  return text;
}

}  // namespace Game
