#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "tests/app/wander/sight.h"

namespace Game {

/// What somebody has tried on which screen, and where it led him.
class Memory {
 public:
  /// What he would try next; none when nothing here is worth it any more. `targets` may not be empty.
  const Target* Choose(const std::string& layer, const std::vector<Target>& targets);
  void Tried(const std::string& layer, const Target& target, const std::string& leads_to);

 private:
  struct Way {
    int taps = 0;
    std::string leads_to;  // another screen
  };
  using Ways = std::map<std::string, Way>;

  float Boredom(const std::string& layer, const Target& target) const;
  /// Whether something was never tried there, or behind it.
  bool HasNews(const std::string& layer, std::set<std::string>& passed) const;

  std::map<std::string, Ways> layers_;
};

}  // namespace Game
