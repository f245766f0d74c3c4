#pragma once

#include <array>
#include <filesystem>
#include <string>
#include <vector>

#include "sandbox/battle/room.h"

namespace sandbox {
class Running;
}

namespace sandbox::battle {

/// A battle or a draft that outlives the servers: how it began, then each step as it is done. A readable
/// file, to which every step adds a line.
class Journal {
 public:
  /// Keeps nothing.
  Journal() = default;
  Journal(std::filesystem::path file, const Running& beginning);

  void Add(const Running& step) const;
  /// It is over, and paid for.
  void Delete() const;

  struct Found;
  /// What former servers have left in `folder`, in files with this ending, the oldest name first. What cannot
  /// be read is thrown away.
  static std::vector<Found> Find(const std::filesystem::path& folder, const std::string& ending);

 private:
  std::filesystem::path file_;
};

struct Journal::Found {
  std::string id;
  std::shared_ptr<const Running> running;
  Journal journal;
};

void Write(const std::array<Room::Guest, 2>& guests, Running& running);
std::array<Room::Guest, 2> GuestsOf(const Running& running);

void Write(const Intention& wish, Running& running);
std::vector<Intention> WishesOf(const Running& running);

}  // namespace sandbox::battle
