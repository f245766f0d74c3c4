#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "sandbox/evenings/regular.h"

namespace sandbox {

/// What a regular gets out of his evenings, by which prices and rewards are judged.
class Evenings {
 public:
  /// The servers run in memory, on a clock of their own. The same habits always live the same life; each seed
  /// begins on another day of the month. With a folder for `accounts` the last evening is yesterday, and he
  /// can be met there: Ava.
  Evenings(const std::filesystem::path& data, const Regular::Habits& habits, int count,
           const std::filesystem::path& accounts = {});

  /// A table of what he owned on some days, when he got what, and which evenings brought nothing new.
  std::string Text() const;

  struct Evening {
    std::vector<std::string> news;   // what he had never owned, as Regular::Owned() calls it
    std::vector<std::string> cells;  // of the table
    int best_rank = 0;               // whose reward he has taken by then
  };
  std::vector<Evening> all;
  std::map<std::string, int> refused;  // see Regular
  /// The most evenings in a row that brought nothing new.
  int LongestWait() const;

 private:
  std::string summary_;
};

}  // namespace sandbox
