#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "sandbox/battle/room.h"

namespace sandbox {
class Running;
class Store;
}  // namespace sandbox

namespace sandbox::battle {

/// A battle or a draft that outlives the servers: how it began, then each step as it is done.
class Journal {
 public:
  /// Keeps nothing.
  Journal() = default;
  /// In place of what was kept under this name.
  Journal(Store& store, std::string name, const Running& beginning);

  void Add(const Running& step) const;
  /// It is over, and paid for.
  void Delete() const;

  struct Found;
  /// What former servers have left under names with this ending.
  static std::vector<Found> Find(Store& store, std::string_view ending);

 private:
  Store* store_ = nullptr;
  std::string name_;
};

struct Journal::Found {
  std::string id;  // the name without its ending
  std::shared_ptr<const Running> running;
  bool is_whole = true;  // else only its first steps can be read, if any
  Journal journal;
};

void Write(const std::array<Room::Guest, 2>& guests, Running& running);
std::array<Room::Guest, 2> GuestsOf(const Running& running);

void Write(const Intention& wish, Running& running);
std::vector<Intention> WishesOf(const Running& running);

}  // namespace sandbox::battle
