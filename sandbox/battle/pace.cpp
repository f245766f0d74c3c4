#include "sandbox/battle/pace.h"

#include <algorithm>

#include "sandbox/tables.h"

namespace sandbox::battle {

namespace {

using What = Event::What;

/// What clients give to the plays of a rival, in seconds.
struct Lengths {
  float card;         // turned over, and read
  float super_skill;  // its card, and the portrait of its hero
  float step;         // until the next one: only the last is seen to its end
};
constexpr int kFirstPlays = 2;  // the later ones are faster
constexpr Lengths kFirst{.card = 0.85f, .super_skill = 1, .step = 0.25f};
constexpr Lengths kLater{.card = 0.3f, .super_skill = 0.75f, .step = 0.15f};

constexpr float kDrawnCard = 0.1f;
constexpr float kTurnBanner = 0.1f;  // nothing waits for it, but people look at it
constexpr float kLastBlow = 0.05f;   // still to be seen before his next card turns over

}  // namespace

Pace::Pace(const Tables& tables) {
  for (const nlohmann::json& row : tables.Rows("Cfg_SkillEffect_Json"))
    steps_[row.value("id", 0)] = row.value("showInterval", 0.0f);
}

float Pace::LengthOf(const Events& events, int plays) const {
  const Lengths& lengths = plays < kFirstPlays ? kFirst : kLater;
  float length = 0, step_length = 0;
  bool is_in_hit = false;  // all that a blow does is seen at once
  for (const Event& event : events) {
    if (event.what == What::UseBegins && event.by == Event::By::Card) length += lengths.card;
    if (event.what == What::UseBegins && event.by == Event::By::SuperSkill) length += lengths.super_skill;
    if (event.what == What::TurnOpen) length += kTurnBanner;
    if (event.what == What::Cards && !event.use)
      length += kDrawnCard * static_cast<float>(event.cards.size());
    if (event.what == What::HitBegins || event.what == What::HitEnds)
      is_in_hit = event.what == What::HitBegins;
    const bool is_alone = !is_in_hit && (event.what == What::Mana || event.what == What::Anger);
    if (event.what != What::HitBegins && !is_alone) continue;
    const auto step = steps_.find(event.step);
    if (step == steps_.end() || !event.step) continue;
    length += std::min(step_length, lengths.step);
    step_length = step->second;
  }
  return length + step_length;
}

float Pace::Thinks(bool has_played, float luck) {
  return has_played ? -0.4f : 0.4f + 0.3f * luck;
}

float Pace::ShowAfter(float show, const Events& events, int plays) const {
  if (!plays) return show + LengthOf(events);
  return std::min(show, kLastBlow) + LengthOf(events, plays);
}

}  // namespace sandbox::battle
