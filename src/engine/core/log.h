#pragma once

#include <fmt/format.h>

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// The log of the whole program. Safe to use from every thread.

namespace engine {

enum class LogLevel { Debug, Info, Warning, Error, Off };

struct LogLine {
  LogLevel level = LogLevel::Info;
  std::string text;
  bool is_usual = false;  // see LogUsual

  bool Warns() const { return level >= LogLevel::Warning && !is_usual; }
};

void Log(const LogLine& line);
inline void Log(LogLevel level, std::string_view text) {
  Log({level, std::string(text)});
}
template <class... A>
void LogInfo(fmt::format_string<A...> format, A&&... args) {
  Log(LogLevel::Info, fmt::format(format, std::forward<A>(args)...));
}
template <class... A>
void LogWarning(fmt::format_string<A...> format, A&&... args) {
  Log(LogLevel::Warning, fmt::format(format, std::forward<A>(args)...));
}
/// As loud as a warning, though nothing is wrong: who reads a player's log finds his way by these lines.
template <class... A>
void LogUsual(fmt::format_string<A...> format, A&&... args) {
  Log({LogLevel::Warning, fmt::format(format, std::forward<A>(args)...), true});
}
template <class... A>
void LogError(fmt::format_string<A...> format, A&&... args) {
  Log(LogLevel::Error, fmt::format(format, std::forward<A>(args)...));
}

/// Only lines of this level and above are written; recorders see all of them.
void SetLogLevel(LogLevel level);
LogLevel GetLogLevel();

/// Collects what is logged while it lives; tests read it.
class LogRecorder {
 public:
  using Line = LogLine;
  LogRecorder();
  ~LogRecorder();
  LogRecorder(const LogRecorder&) = delete;
  std::vector<Line> Lines() const;
  bool Has(std::string_view part) const;
  int Count(LogLevel at_least) const;

 private:
  struct Sink;
  Sink* sink_;
};

}  // namespace engine
