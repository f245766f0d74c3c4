/*
 * Hands a logged line first to the living recorders, whatever its level, then to a coloured stderr
 * logger if the level reaches the threshold. A recorder puts the address of its own line vector
 * into a shared list when built and takes it out when destroyed. One mutex guards that list and
 * the vectors, while the threshold is an atomic read outside the lock.
 */
#include "engine/core/log.h"

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <algorithm>
#include <atomic>
#include <mutex>

namespace engine {

struct LogRecorder::Sink {
  std::vector<Line> lines;
};

namespace {

std::atomic<LogLevel> g_level{LogLevel::Info};
std::mutex g_mutex;  // guards the recorders and their lines

/// Where each recorder keeps its lines. Outlives them all, wherever the program ends.
std::vector<std::vector<LogRecorder::Line>*>& Recorders() {
  static auto& recorders = *new std::vector<std::vector<LogRecorder::Line>*>;
  return recorders;
}

spdlog::logger& Output() {
  static const std::shared_ptr<spdlog::logger> logger = [] {
    auto made = spdlog::stderr_color_mt("wendmark");
    made->set_pattern("%H:%M:%S.%e %^%L%$ %v");
    // spdlog's default level would drop debug lines; g_level alone decides what is written.
    made->set_level(spdlog::level::trace);
    return made;
  }();
  return *logger;
}

}  // namespace

void Log(const LogLine& line) {
  {
    const std::lock_guard lock(g_mutex);
    for (auto* lines : Recorders()) lines->push_back(line);
  }
  if (line.level < g_level.load()) return;
  // Indexed by LogLevel, so the order must follow the enum: Warning is 2 and picks warn.
  constexpr spdlog::level::level_enum levels[] = {
      spdlog::level::debug, spdlog::level::info, spdlog::level::warn, spdlog::level::err, spdlog::level::off};
  // Passed as an argument, so braces in the text are not taken for format fields.
  Output().log(levels[static_cast<int>(line.level)], "{}", line.text);
}

void SetLogLevel(LogLevel level) {
  g_level = level;
}
LogLevel GetLogLevel() {
  return g_level;
}

LogRecorder::LogRecorder() : sink_(new Sink) {
  const std::lock_guard lock(g_mutex);
  Recorders().push_back(&sink_->lines);
}

LogRecorder::~LogRecorder() {
  const std::lock_guard lock(g_mutex);
  std::erase(Recorders(), &sink_->lines);
  delete sink_;
}

std::vector<LogRecorder::Line> LogRecorder::Lines() const {
  const std::lock_guard lock(g_mutex);
  return sink_->lines;
}

bool LogRecorder::Has(std::string_view part) const {
  // Lines() locks and copies, so the search runs without holding the mutex.
  const auto lines = Lines();
  return std::any_of(lines.begin(), lines.end(),
                     [&](const Line& line) { return line.text.find(part) != std::string::npos; });
}

int LogRecorder::Count(LogLevel at_least) const {
  const auto lines = Lines();
  return static_cast<int>(
      std::count_if(lines.begin(), lines.end(), [&](const Line& line) { return line.level >= at_least; }));
}

}  // namespace engine
