/*
 * Scores each target of a screen, lowest first, by how often it was tapped and whether untried
 * things lie behind it. Choose enters the targets, Tried records where a tap led, and HasNews
 * follows those records from screen to screen.
 */
#include "tests/app/wander/memory.h"

#include <algorithm>

namespace Game {

const Target* Memory::Choose(const std::string& layer, const std::vector<Target>& targets) {
  constexpr float kTooBored = 4;
  Ways& ways = layers_[layer];
  // Boredom reads with at(), which throws for a missing entry. Untried entries also make this
  // screen count as news when it is reached from another.
  for (const Target& target : targets) ways.try_emplace(target.name);
  const auto best =
      std::ranges::min_element(targets, {}, [&](const Target& target) { return Boredom(layer, target); });
  return Boredom(layer, *best) < kTooBored ? &*best : nullptr;
}

void Memory::Tried(const std::string& layer, const Target& target, const std::string& leads_to) {
  Way& way = layers_[layer][target.name];
  ++way.taps;
  way.leads_to = leads_to == layer ? "" : leads_to;
}

/// 0: new. What leads on to something new comes before what is only seldom tried.
float Memory::Boredom(const std::string& layer, const Target& target) const {
  const Way& way = layers_.at(layer).at(target.name);
  if (!way.taps) return target.leaves ? 0.5f : 0;  // once all else is seen
  std::set<std::string> passed{layer};
  const float taps = static_cast<float>(way.taps);
  // Ten taps give 1.6 while there is news behind it. One tap on a dead end gives 2, and three give
  // 4, where Choose stops.
  return !way.leads_to.empty() && HasNews(way.leads_to, passed) ? 0.6f + 0.1f * taps : taps + 1;
}

bool Memory::HasNews(const std::string& layer, std::set<std::string>& passed) const {
  const auto ways = layers_.find(layer);
  // The set ends circles: a screen already passed adds nothing.
  if (!passed.insert(layer).second || ways == layers_.end()) return false;
  return std::ranges::any_of(ways->second, [&](const auto& way) {
    return !way.second.taps || (!way.second.leads_to.empty() && HasNews(way.second.leads_to, passed));
  });
}

}  // namespace Game
