#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>

namespace sandbox {

/// Only one server may write to a folder of accounts. Whoever starts another one there gets a watch: he knows
/// where the running one is, and can take over when it ends.
///
///     Watch watch(folder);
///     if (!watch.IsOnDuty()) ... watch.Running() ...; watch.Relieve();
///     ... start the servers ...
///     watch.Tell({web, game});
class Watch {
 public:
  struct Ports {
    uint16_t web = 0, game = 0;
  };

  /// Without a folder there is nothing to guard.
  explicit Watch(const std::filesystem::path& folder);
  ~Watch();
  Watch(const Watch&) = delete;
  Watch& operator=(const Watch&) = delete;

  bool IsOnDuty() const { return is_on_duty_; }
  /// Where the others are. Waits until they have started; none when they have ended instead.
  std::optional<Ports> Running();
  /// Waits until the others have ended.
  void Relieve();
  void Tell(Ports ports);

 private:
  bool Try(bool wait);

  int file_ = -1;
  bool is_on_duty_ = false;
};

}  // namespace sandbox
