#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>

namespace sandbox {

/// Only one server may write to a folder of accounts. Another one that is started there learns where the
/// running one is, and can take over when it ends.
///
///     AccountsLock lock(folder);
///     if (!lock.IsOurs()) ... lock.Running() ...; lock.WaitForIt();
///     ... start the servers ...
///     lock.Tell({web, game});
class AccountsLock {
 public:
  struct Ports {
    uint16_t web = 0, game = 0;
  };

  /// Without a folder there is nothing to guard.
  explicit AccountsLock(const std::filesystem::path& folder);
  ~AccountsLock();
  AccountsLock(const AccountsLock&) = delete;
  AccountsLock& operator=(const AccountsLock&) = delete;

  bool IsOurs() const { return is_ours_; }
  /// Where the others are. Waits until they have started; none when they have ended instead.
  std::optional<Ports> Running();
  /// Waits until the others have ended.
  void WaitForIt();
  void Tell(Ports ports);

 private:
  bool Try(bool wait);

  int file_ = -1;
  bool is_ours_ = false;
};

}  // namespace sandbox
