/*
 * Holds an exclusive `flock` on one file in the folder and uses the start of that file to tell
 * other processes the ports. A game port of zero means that the owner is not ready, and `Running`
 * goes on asking.
 */
#include "sandbox/servers/accounts_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <stdexcept>
#include <string>

namespace sandbox {

AccountsLock::AccountsLock(const std::filesystem::path& folder) {
  if (folder.empty()) {
    is_ours_ = true;
    return;
  }
  std::filesystem::create_directories(folder);
  const std::filesystem::path file = folder / "watch";
  file_ = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (file_ < 0) throw std::runtime_error("cannot open " + file.string() + ": " + std::strerror(errno));
  // Wipes ports left by an owner that ended without its destructor; `Running` elsewhere would take
  // them for current ones.
  if (Try(false)) Tell({});
}

AccountsLock::~AccountsLock() {
  if (file_ < 0) return;
  const Ports none;
  // Must come before the close: afterwards the file may belong to the next owner.
  if (is_ours_) [[maybe_unused]]
    const ssize_t ignored = pwrite(file_, &none, sizeof none, 0);
  close(file_);  // with it goes the lock
}

bool AccountsLock::Try(bool wait) {
  while (!is_ours_) {
    if (flock(file_, LOCK_EX | (wait ? 0 : LOCK_NB)) == 0)
      is_ours_ = true;
    else if (errno != EINTR)
      break;
  }
  return is_ours_;
}

std::optional<AccountsLock::Ports> AccountsLock::Running() {
  // Each round tries for the lock, so when this returns none, the caller owns the folder.
  while (!Try(false)) {
    Ports ports;
    if (pread(file_, &ports, sizeof ports, 0) == sizeof ports && ports.game) return ports;
    usleep(20'000);
  }
  return std::nullopt;
}

void AccountsLock::WaitForIt() {
  Try(true);
}

void AccountsLock::Tell(Ports ports) {
  if (file_ >= 0 && pwrite(file_, &ports, sizeof ports, 0) != sizeof ports)
    throw std::runtime_error(std::string("cannot say where the servers are: ") + std::strerror(errno));
}

}  // namespace sandbox
