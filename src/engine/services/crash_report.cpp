#include "engine/services/crash_report.h"

#ifdef __GLIBC__
#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

#include <csignal>
#include <cstring>

namespace engine {
namespace {

// Made beforehand: a dying program must not ask for memory.
char g_path[1024], g_title[256], g_user[64];

void Write(int file, const char* text) {
  if (write(file, text, std::strlen(text)) < 0) return;
}

void Report(int signal) {
  const int file = *g_path ? open(g_path, O_CREAT | O_TRUNC | O_WRONLY, 0644) : STDERR_FILENO;
  if (file >= 0) {
    Write(file, g_title);
    Write(file, sigabbrev_np(signal) ? sigabbrev_np(signal) : "an unknown signal");
    Write(file, "\n");
    Write(file, g_user);
    void* callers[64];
    backtrace_symbols_fd(callers, backtrace(callers, 64), file);
    close(file);
  }
  raise(signal);  // dies of it now, as it would have
}

}  // namespace

void LeaveCrashReport(const std::string& path, const std::string& program) {
  if (path.size() >= sizeof(g_path)) return;
  path.copy(g_path, path.size());
  (program + " ended with ").copy(g_title, sizeof(g_title) - 1);
  void* one[1];
  backtrace(one, 1);  // loads what it needs
  // A stack that has run over leaves no room for its own report.
  static char room[64 << 10];
  const stack_t stack{room, 0, sizeof(room)};
  sigaltstack(&stack, nullptr);
  struct sigaction action{};
  action.sa_handler = Report;
  action.sa_flags = static_cast<int>(SA_RESETHAND) | SA_ONSTACK | SA_NODEFER;
  for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) sigaction(signal, &action, nullptr);
}

void SignCrashReport(const std::string& user) {
  g_user[("userID: " + user + "\n").copy(g_user, sizeof(g_user) - 1)] = 0;
}

}  // namespace engine
#else
namespace engine {
void LeaveCrashReport(const std::string&, const std::string&) {}
void SignCrashReport(const std::string&) {}
}  // namespace engine
#endif
