#pragma once

#include <unordered_map>

#include "sandbox/battle/rules.h"

namespace sandbox::battle {

/// How long clients need to show what happens.
class Pace {
 public:
  explicit Pace(const Tables& tables);
  /// In seconds, one event after the other.
  float LengthOf(const Events& events) const;

  /// What a rival lets pass until his next wish, once all is seen: `luck` is between 0 and 1. Below 0 he has
  /// the next card in his fingers while the last one still strikes.
  static float Thinks(bool has_played, float luck);
  static constexpr float kHint = 0.5f;  // of it his hand already moves, when he is going to play

 private:
  std::unordered_map<int, float> steps_;  // by row of Cfg_SkillEffect_Json
};

}  // namespace sandbox::battle
