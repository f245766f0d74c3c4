#pragma once

#include <unordered_map>
#include <unordered_set>

#include "sandbox/battle/rules.h"

namespace sandbox::battle {

/// How long clients need to show what happens.
class Pace {
 public:
  explicit Pace(const Tables& tables);
  /// In seconds.
  float LengthOf(const Events& events) const;

 private:
  std::unordered_map<int, float> steps_;  // by row of Cfg_SkillEffect_Json
  std::unordered_set<int> small_;         // cards that are shown for a moment only
};

}  // namespace sandbox::battle
