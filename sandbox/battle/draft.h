#pragma once

#include <array>
#include <map>
#include <random>
#include <vector>

#include "sandbox/battle/rules.h"

namespace sandbox::battle {

/// Two sides take turns in choosing their cards from one pool: four heroes of four classes, four pieces of
/// equipment and two items each.
class Draft {
 public:
  static constexpr int kLevel = 5;  // of all cards

  /// The pool of a day: twelve heroes, three of each of four classes, then eight pieces of equipment and four
  /// items. The same all day long.
  static std::vector<int> PoolOf(const Tables& tables, int day);

  /// The talent that goes with each hero of a pool, on the days when there are any.
  static std::map<int, int> TalentsOf(const Tables& tables, const std::vector<int>& pool, int day);
  static bool IsDayOfTalents(const Tables& tables, int day);

  Draft(const Tables& tables, std::vector<int> pool, int first);

  /// Whose turn it is; kNobody once both have all they need.
  int Turn() const;
  bool MayTake(int side, int card) const;
  void Take(int side, int card);
  /// Any card that may be taken now.
  int Any(int side, std::mt19937& random) const;

  const std::vector<int>& pool() const { return pool_; }
  int first() const { return first_; }

  struct Side {
    std::vector<int> heroes, equipment, items;
    std::map<int, int> skins, talents;  // of these heroes
    bool Has(int hero) const;
  };
  std::array<Side, 2> sides;

 private:
  enum class Kind { Hero, Equipment, Item };
  Kind KindOf(int card) const;

  std::vector<int> pool_;
  std::map<int, int> classes_;  // of the pool's heroes
  int first_;
  int taken_ = 0;
};

}  // namespace sandbox::battle
